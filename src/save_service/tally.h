#pragma once

#include <chrono>
#include <string>
#include <unordered_map>
#include <utility>

/// The names seen last, with what is kept for each: an LRU cache. Its room is fixed: when it is full, the older half is
/// forgotten.
template <class value>
class lately {
public:
    value* find(const std::string& name) {
        if (const auto found = fresh.find(name); found != fresh.end())
            return &found->second;
        auto old = older.extract(name);
        return old.empty() ? nullptr : &(make_Room()[name] = std::move(old.mapped()));
    }
    value& operator[](const std::string& name) {
        value* known = find(name);
        return known ? *known : make_Room()[name];
    }
    void erase(const std::string& name) {
        fresh.erase(name);
        older.erase(name);
    }

private:
    using names = std::unordered_map<std::string, value>;

    names& make_Room() {
        constexpr std::size_t half = 50000;
        if (fresh.size() >= half)
            older = std::exchange(fresh, {});
        return fresh;
    }

    names fresh;
    names older;
};

/// Counts what happens to each of many names, and forgets it bit by bit: a rate limit for each.
class tally {
public:
    using clock = std::chrono::steady_clock;
    using seconds = std::chrono::duration<double>;

    /// One is forgotten in every `time`.
    explicit tally(seconds time) : fading(time) {}

    double get(const std::string& name);
    void add(const std::string& name, double howMuch);
    /// Until there is room for one more below `most`.
    seconds get_Wait(const std::string& name, double most);

private:
    struct count {
        double number = 0;
        clock::time_point at{};
    };
    const seconds fading;
    lately<count> counts;
};

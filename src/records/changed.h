#pragma once

#include <algorithm>
#include <functional>
#include <utility>
#include <vector>

/// A factor that several things change at once. Each leaves an entry of its own, and the value is worked out from those
/// that are left: whatever ends first, it comes back right.
class changed_factor {
public:
    operator double() const { return value; }

    /// `by` is whoever makes the change; a second change by the same takes the place of its first.
    void change(const void* by, double factor) {
        const auto found = std::ranges::find(entries, by, &entry::first);
        if (found == entries.end())
            entries.emplace_back(by, factor);
        else
            found->second = factor;
        work_Out();
    }
    void end(const void* by) {
        if (std::erase_if(entries, [by](const entry& e) { return e.first == by; }) > 0)
            work_Out();
    }
    void reset() {
        entries.clear();
        value = 1;
    }

private:
    using entry = std::pair<const void*, double>;

    void work_Out() {
        value = 1;
        for (const entry& e : entries)
            value *= e.second;
    }

    std::vector<entry> entries;
    double value = 1;
};

/// The same for a value that is replaced, in part or as a whole: each change is made to what the earlier ones have left
/// of it. A new value of its own ends them all.
template <class kind>
class changed_value {
public:
    using step = std::function<void(kind& now)>;

    const kind& get() const { return value; }
    void set_Base(kind what) {
        base = std::move(what);
        reset();
    }

    void change(const void* by, step how) {
        end(by);
        how(value);
        steps.emplace_back(by, std::move(how));
    }
    void end(const void* by) {
        if (std::erase_if(steps, [by](const auto& one) { return one.first == by; }) == 0)
            return;
        value = base;
        for (const auto& [source, how] : steps)
            how(value);
    }
    void reset() {
        steps.clear();
        value = base;
    }

private:
    kind base{};
    kind value{};
    std::vector<std::pair<const void*, step>> steps;
};

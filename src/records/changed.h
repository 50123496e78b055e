#pragma once

#include <algorithm>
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

/// The same for a value that is replaced as a whole: the latest change that has not ended counts. A new value of its
/// own ends them all.
template <class kind>
class changed_value {
public:
    const kind& get() const { return entries.empty() ? base : entries.back().second; }
    void set_Base(kind what) {
        entries.clear();
        base = std::move(what);
    }

    void change(const void* by, kind what) {
        end(by);
        entries.emplace_back(by, std::move(what));
    }
    void end(const void* by) {
        std::erase_if(entries, [by](const auto& e) { return e.first == by; });
    }
    void reset() { entries.clear(); }

private:
    kind base{};
    std::vector<std::pair<const void*, kind>> entries;
};

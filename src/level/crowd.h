#pragma once

#include "platform/geometry.h"
#include "platform/stage.h"

#include <algorithm>
#include <array>
#include <vector>

/// Rectangles on the stage, kept by the part of it in which they lie: whoever asks for room in a crowd of hundreds is
/// compared with its neighbours alone.
class crowd {
public:
    void clear() {
        for (auto& one : cells)
            one.clear();
    }

    void add(const rect& what, const void* whose) {
        if (what.empty())
            return;
        for_Cells(what, [&](auto& one) {
            one.push_back({what, whose});
            return false;
        });
    }

    /// True when somebody else has something there.
    bool is_Taken(const rect& wanted, const void* byWhom) const {
        return for_Cells(wanted, [&](const auto& one) {
            return std::ranges::any_of(
                one, [&](const entry& other) { return other.whose != byWhom && other.box.overlaps(wanted); });
        });
    }

private:
    struct entry {
        rect box;
        const void* whose;
    };
    static constexpr int side = 64;
    static constexpr int columns = stage::width / side + 1;
    static constexpr int rows = stage::height / side + 1;
    using cell = std::vector<entry>;

    /// Visits the cells until one answers true. What lies outside the stage belongs to the cells at its edge.
    template <class grid, class action>
    static bool visit(grid& all, const rect& what, action does) {
        const auto find = [](double at, int count) { return std::clamp(static_cast<int>(at / side), 0, count - 1); };
        for (int row = find(what.y, rows); row <= find(what.bottom(), rows); ++row)
            for (int column = find(what.x, columns); column <= find(what.right(), columns); ++column)
                if (does(all[static_cast<std::size_t>(row * columns + column)]))
                    return true;
        return false;
    }
    template <class action>
    bool for_Cells(const rect& what, action does) {
        return visit(cells, what, does);
    }
    template <class action>
    bool for_Cells(const rect& what, action does) const {
        return visit(cells, what, does);
    }

    std::array<cell, static_cast<std::size_t>(columns* rows)> cells;
};

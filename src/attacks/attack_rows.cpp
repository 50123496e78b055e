/*
 * Gathers the rows of the listed tables into one list in the order of their numbers and a second
 * one that is looked up by number. Both are built together at the first question and serve all
 * later ones.
 */
#include "attacks/rows.h"

#include <algorithm>
#include <vector>

namespace {
struct attack_index {
    std::vector<const attack_row*> all;
    std::vector<const attack_row*> byNumber;

    attack_index() {
        for (const auto& part :
             {rows_001, rows_101, rows_201, rows_301, rows_401, rows_501, rows_601, boss_candies, boss_gym, boss_marks,
              boss_phases, boss_rams, boss_roads, boss_storms, boss_throwers, boss_trees, boss_trio}) {
            for (const attack_row& row : part)
                all.push_back(&row);
        }
        std::ranges::stable_sort(all, {}, &attack_row::num);
        // Only after the sort does the last row have the highest number. The places of 0 and of
        // unused numbers stay null.
        byNumber.resize(static_cast<std::size_t>(all.back()->num) + 1);
        // Of two rows with one number the later one wins here, while both stay in `all`.
        for (const attack_row* row : all)
            byNumber[static_cast<std::size_t>(row->num)] = row;
    }
};

const attack_index& get_Index() {
    static const attack_index index;
    return index;
}
} // namespace

const attack_row* find_Attack_Row(int number) {
    const std::vector<const attack_row*>& rows = get_Index().byNumber;
    return number > 0 && static_cast<std::size_t>(number) < rows.size() ? rows[static_cast<std::size_t>(number)]
                                                                        : nullptr;
}

std::span<const attack_row* const> get_Attack_Rows() {
    return get_Index().all;
}

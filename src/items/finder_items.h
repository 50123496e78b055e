/*
 * Keeps the bag items in an ordered map that only the constructor fills; pointers from get_Items
 * point into it and last as long as the catalogue.
 */
#pragma once

#include "catalogue/item_utility.h"
#include "shell/check.h"

#include <map>

/// The bag-item catalogue, read from assets/data/items.txt.
class finder_Items : public _item_utility {
public:
    finder_Items();
    const bag_item* get_Items(int num) const override;
    const std::map<int, bag_item>& get_All() const { return items; }

private:
    std::map<int, bag_item> items;
};

void check_Items(fault_list& faults);

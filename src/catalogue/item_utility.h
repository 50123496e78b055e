#pragma once

#include <string>

/// A kind of bag item. Texts never change during a run.
struct bag_item {
    int num = 0;
    int category = 0;
    std::string name;
    std::string description;
};

/// The item that catches critters. It is never used up.
constexpr int ITEM_CRITTERBALL = 2;

enum item_category : int {
    CATEGORY_CRITTERBALL = 1,
    CATEGORY_MEDICINE = 2,
    CATEGORY_BERRIES = 3,
    CATEGORY_ITEMS = 4,
    CATEGORY_BATTLE = 5,
};

/// The bag-item catalogue. One instance lives for the whole run, in `ITEM_UTILITY`.
class _item_utility {
public:
    virtual ~_item_utility() = default;
    /// None for a number that is no item.
    virtual const bag_item* get_Items(int num) const = 0;
};

#pragma once

#include "level/popup_level.h"
#include "records/profile_story.h"

/// The bag: a page for each kind of item. A press on an item takes it into the hand.
class popups_Items : public popup_Level {
public:
    explicit popups_Items(screen_Level& level) : popup_Level(level) {}

    void init() override;
    void mouse_Down(const mouse_event& event) override;
    void key_Down(const key_event& event) override;

protected:
    std::string get_BG_GFX() const override { return "popup_items"; }
    /// Says what the item under the pointer does.
    void mouse_Move_Screen(const mouse_event& event) override;

private:
    static constexpr std::size_t TOTAL_ITEMS = 12;

    void show_Category(int category);
    void setItems();
    void turn_Page(std::size_t by);
    void turn_On() { turn_Page(1); }
    void turn_Back() { turn_Page((itemsInCategory.size() - 1) / TOTAL_ITEMS); }
    /// The item whose row is under the pointer, or none.
    const profile_story::inventory_entry* find_Item(const mouse_event& event) const;

    std::vector<profile_story::inventory_entry> itemsInCategory;
    /// The first item shown: a long list has several pages.
    std::size_t firstShown = 0;
};

/*
 * Turns one press on a popup into an order for the party screen. The setting it was made with
 * picks the frame of the art and decides what a press means: the two direction buttons sort by
 * level, number or name, a numbered button by rarity or type, and the others by a stat. The popup
 * keeps no result, since the party screen is told directly. The second popup only waits for its
 * close button.
 */
#include "menus/popup_party_filter.h"

#include "catalogue/constants.h"

void popup_Party_Filter::init() {
    screen_Popup::init();
    // The setting's value is also the frame number, so the enum and the frames must keep the same
    // order.
    myBG->stop_At(whichType);
    // Two buttons stand for a type on one page and for a variant on another.
    for (const char* shared : {"type_1_btn", "type_2_btn"})
        myBG->get_Clip(shared).stop_At(whichType == screen_Party_Select::RARITY_SETTING ? 2 : 1);
}

void popup_Party_Filter::mouse_Down_Screen(const mouse_event& event) {
    // A press beside all the buttons sorts nothing, yet the popup still closes.
    sort(event);
    remove_Me();
}

void popup_Party_Filter::key_Down(const key_event& event) {
    if (event.code == KEY_ESCAPE)
        remove_Me();
}

int popup_Party_Filter::find_Type(const mouse_event& event) const {
    for (int type = TYPE_NORMAL; type <= FAIRY; ++type) {
        if (event.is_Over(myBG->find("type_" + std::to_string(type) + "_btn")))
            return type;
    }
    return -1;
}

void popup_Party_Filter::sort(const mouse_event& event) {
    if (event.is_Over(myBG->find("asc_btn"))) {
        sort_Directed(false);
    } else if (event.is_Over(myBG->find("desc_btn"))) {
        sort_Directed(true);
    } else if (const int type = find_Type(event); type >= 0) {
        // The number alone does not tell a rarity from a type, since both settings share the first
        // buttons.
        if (whichType == screen_Party_Select::RARITY_SETTING)
            myScreen.sort_By_Rarity(type);
        else
            myScreen.sort_By_Type(type);
    } else {
        static constexpr struct {
            const char* button;
            screen_Party_Select::stat which;
        } stats[] = {
            {"hp_btn", screen_Party_Select::STAT_HP},           {"speed_btn", screen_Party_Select::STAT_SPEED},
            {"attack_btn", screen_Party_Select::STAT_ATTACK},   {"spattack_btn", screen_Party_Select::STAT_SPATTACK},
            {"defense_btn", screen_Party_Select::STAT_DEFENSE}, {"spdefense_btn", screen_Party_Select::STAT_SPDEFENSE}};
        for (const auto& stat : stats) {
            if (event.is_Over(myBG->find(stat.button)))
                myScreen.sort_By_Stat(stat.which);
        }
    }
}

// Every setting other than level and number ends up sorting by name, so a new one with these
// buttons needs its own branch.
void popup_Party_Filter::sort_Directed(bool descending) {
    if (whichType == screen_Party_Select::LEVEL_SETTING)
        myScreen.sort_By_Level(descending);
    else if (whichType == screen_Party_Select::NUMBER_SETTING)
        myScreen.sort_By_Num(descending);
    else
        myScreen.sort_By_Name(descending);
}

void popup_First_Time_Party_Select::mouse_Up_Screen(const mouse_event& event) {
    // Unlike with the filter, a click elsewhere leaves it open.
    if (event.is_Over(myBG->find("butt_close")))
        remove_Me();
}

#pragma once

#include "level/popup_level.h"

/// A placed critter from near: its attacks with their descriptions, and whom it is to attack first.
class popups_critter_check : public popup_Level {
public:
    /// `shownAt` is where on the stage the critter will be, so that the sheets stay out of its way.
    popups_critter_check(critter_Tower& who, point shownAt, screen_Level& level)
        : popup_Level(level), whichCritter(who), critterPlace(shownAt) {}

    void init() override;
    void mouse_Down(const mouse_event& event) override;
    void key_Down(const key_event& event) override;

protected:
    std::string get_BG_GFX() const override { return "gfx_popup_critter_check"; }

private:
    void run_Screen() override;
    void place_Sheets();
    void show_Attacks();
    void change_Attack(int slot);
    void change_Targeting(int type);
    void resume_Game();

    critter_Tower& whichCritter;
    point critterPlace;
    /// The sheets come in from the sides: where each of them ends, and how much of the way is left.
    double attacksAt = 0;
    double targetingAt = 0;
    tween away;
};

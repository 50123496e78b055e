#pragma once

#include "level/popup_level.h"

/// A critter changes before the player's eyes, unless the player stops it.
class popups_Evolve : public popup_Level {
public:
    /// `item` is the held item that brings it about, or 0.
    popups_Evolve(critter& who, int item, screen_Level& level) : popup_Level(level), evolveCritter(who), byItem(item) {}

    void init() override;
    void mouse_Down(const mouse_event& event) override;
    void key_Down(const key_event& event) override;
    void remove_Me() override;

protected:
    std::string get_BG_GFX() const override { return "focus_Evolve"; }
    void run_Screen() override;

private:
    static constexpr int TOTAL_FRAMES = 160;

    void choose_Branch();
    std::unique_ptr<clip> make_Picture(int number);
    void finish();
    void use_Up_Item(int before);
    bool is_Open() const { return myBG->get_Label() == "end_evolve"; }

    critter& evolveCritter;
    int byItem;
    std::unique_ptr<clip> originalGfx;
    std::unique_ptr<clip> newGfx;
    int currentFrame = 0;
    bool evolutionDone = false;
    /// What the record said before, for an evolution that is stopped.
    int stoneBefore = 0;
    bool dayBefore = false;
};

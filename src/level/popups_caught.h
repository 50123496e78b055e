/*
 * Declares the dialog that follows a catch: clicks and keys lead to the private close, and the
 * critter is held by reference, so it must outlive the dialog.
 */
#pragma once

#include "level/popup_level.h"

/// Shows the critter that has just been caught.
class popups_Caught : public popup_Level {
public:
    popups_Caught(const profile_critter& who, screen_Level& level) : popup_Level(level), capturedCritter(who) {}

    void init() override;
    void mouse_Down(const mouse_event&) override { close(); }
    void key_Down(const key_event& event) override;

protected:
    std::string get_BG_GFX() const override { return "focus_Caught"; }

private:
    void close();

    const profile_critter& capturedCritter;
};

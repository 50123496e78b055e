#pragma once

#include "shell/screen.h"

class profile_critter;
class screen_Critter_Select;

/// Asks whether a critter is to go for good.
class popup_Release_Confirm : public screen_Popup {
public:
    popup_Release_Confirm(screen_Critter_Select& owner, profile_critter& whichCritter);

    void init() override;
    /// Acts on the press.
    void mouse_Down(const mouse_event& event) override;

protected:
    std::string get_BG_GFX() const override { return "popup_Release"; }

private:
    void release();

    profile_critter& who;
};

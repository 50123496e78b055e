#pragma once

#include "level/popup_level.h"

/// The countdown before a battle. It takes no input.
class popups_Ready_Go : public popup_Level {
public:
    using popup_Level::popup_Level;

protected:
    std::string get_BG_GFX() const override { return "ready_go"; }
    void position_BG() override;
    void run_Screen() override;
};

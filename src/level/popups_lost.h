#pragma once

#include "level/popup_level.h"

/// All candies are gone, or the whole party has fainted. Its button leaves the level.
class popups_Lost : public popup_Level {
public:
    using popup_Level::popup_Level;

    void init() override;
    void mouse_Up(const mouse_event& event) override;
    void key_Down(const key_event& event) override;

protected:
    std::string get_BG_GFX() const override { return "popup_Lost"; }

private:
    void leave();
};

#pragma once

#include "level/screen_level.h"

/// A dialog over a level. While it is open the battle waits; most of them also hide the interface and the music.
class popup_Level : public screen_Popup {
public:
    explicit popup_Level(screen_Level& level) : screen_Popup(level), screenLevel(level) {}

protected:
    void quiet_Level() {
        screenLevel.hide_UI();
        screenLevel.pause_Level_Music();
    }
    void resume_Level() {
        screenLevel.show_UI();
        screenLevel.resume_Level_Music();
    }

    screen_Level& screenLevel;
};

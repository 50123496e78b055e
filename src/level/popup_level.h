#pragma once

#include "level/screen_level.h"
#include "platform/stage.h"

/// A dialog over a level. While it is open the battle waits; most of them also hide the interface and the music.
class popup_Level : public screen_Popup {
public:
    explicit popup_Level(screen_Level& level) : screen_Popup(level), screenLevel(level) {}

    void run() override {
        show_Opening();
        screen_Popup::run();
    }

protected:
    /// For dialogs whose art does not move by itself: they swell up from the middle.
    void pop_Up() {
        opening = tween(0.85, 1, 0.25);
        show_Opening();
    }
    void quiet_Level() {
        screenLevel.hide_UI();
        screenLevel.pause_Level_Music();
    }
    void resume_Level() {
        screenLevel.show_UI();
        screenLevel.resume_Level_Music();
    }

    screen_Level& screenLevel;

private:
    void show_Opening() {
        if (opening.is_Done())
            return;
        opening.run();
        const double scale = opening.get();
        myBG->scaleX = myBG->scaleY = scale;
        myBG->x = stage::width / 2.0 * (1 - scale);
        myBG->y = stage::height / 2.0 * (1 - scale);
    }

    tween opening;
};

#pragma once

#include "shell/screen.h"

/// A full-screen menu: its art is drawn round its middle.
class menu_screen : public gameObj_Screen {
public:
    using gameObj_Screen::gameObj_Screen;

protected:
    void position_BG() override {
        myBG->x = 400;
        myBG->y = 240;
    }
};

#pragma once

#include "shell/screen.h"

/// A full-screen menu: its art is drawn round its middle.
class menu_screen : public gameObj_Screen {
public:
    using gameObj_Screen::gameObj_Screen;

protected:
    void position_BG() override;
    /// Shows a page in the browser, or says where it is.
    void open_Page(const std::string& address);
};

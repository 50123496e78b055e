#pragma once

#include "platform/slider.h"

#include <memory>
#include <string>
#include <vector>

/// Takes the options over from the settings, and writes down those that were not there yet.
void read_Options();

/// The player's options on the sheet of a dialog: two volumes, and whether battles show their texts.
class options_sheet {
public:
    options_sheet() = default;
    /// Keeps all options for the next start, also when the window is closed over the dialog.
    ~options_sheet();
    /// What its drawing needs.
    static std::vector<std::string> get_Parts();
    /// Shows them as they are; a slider that has been moved since goes back.
    void show(clip& sheet);
    /// The volumes stand beside the sliders. To be called in each tick.
    void run();
    void set_Battle_Text(bool shown);
    /// What is played from now on has the new volumes.
    void take_Over() const;

private:
    clip* shownOn = nullptr;
    std::vector<std::unique_ptr<slider>> sliders;
};

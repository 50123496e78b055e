#pragma once

#include "platform/events.h"

#include <string>

/// The numbered buttons of a select, such as "level_1" to "level_5". Each can be entered, is still locked, or waits for
/// a part of the game that comes later.
class level_buttons {
public:
    level_buttons(clip& shownIn, std::string prefix, int firstNumber, int lastNumber)
        : background(shownIn), name(std::move(prefix)), first(firstNumber), last(lastNumber) {}

    /// Opens the buttons up to a number, as far as there are levels behind them.
    void set_Up(int unlocked, int playable) const;
    /// Gives a star to every button up to a number.
    void mark_Beaten(int beaten) const;
    /// The number of the open button that was clicked, or 0.
    int get_Clicked(const mouse_event& event, int unlocked, int playable) const;

private:
    clip* find(int number) const { return background.find_Clip(name + std::to_string(number)); }

    clip& background;
    std::string name;
    int first;
    int last;
};

#pragma once

#include "shell/screen.h"

#include <string>

/// A screen whose map has places for people: the player's own figure and two trainers, or a single one in the place of
/// both. A place is a clip of the map named after figure and posture, such as "trainer_Stand_left" (docs/maps.md).
class screen_wAvatar : public gameObj_Screen {
public:
    using gameObj_Screen::gameObj_Screen;

    /// Each puts its figure on the first of its places that the map has. Nobody comes without a number or a place.
    void changeAvatar() { put_Figure("avatar", whichAvatar); }
    void change_Trainer() { put_Figure("trainer", whichTrainer); }
    void change_Trainer2() { put_Figure("trainer2", whichTrainer2); }
    void change_Trainer3() { put_Figure("trainer3", whichTrainer); }
    /// The first two trainers, or else the single one.
    void showTwoTrainers(bool two = true);

protected:
    /// Numbers of assets/data/avatars.txt, -1 for nobody.
    int whichAvatar = -1;
    int whichTrainer = -1;
    int whichTrainer2 = -1;

private:
    clip* find_Place(const std::string& figure) const;
    void put_Figure(const std::string& figure, int number);
};

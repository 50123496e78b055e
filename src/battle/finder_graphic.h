#pragma once

#include "catalogue/graphic_utility.h"

/// Finds the picture of a critter by its number, its variant and what its record says of form, gender, held item and
/// mega evolution. Keeps nothing: every call gives a new clip.
class finder_Graphic : public _graphic_utility {
public:
    std::unique_ptr<clip> get_UI_Critter_Graphic(double btnMaxHeight, double btnMaxWidth, int who, int shiny = 0,
                                                 bool grow = false, const profile_critter* extra = nullptr) override;
    std::unique_ptr<clip> get_Critter_Graphic(const critter& who) override;
    std::unique_ptr<clip> get_Player_Graphic(int avatar, const std::string& direction, int action) override;
    std::unique_ptr<clip> get_Graphic_By_Num(int who, const clip* reference, int shiny = 0,
                                             const profile_critter* extra = nullptr) override;
};

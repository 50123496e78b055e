#pragma once

#include <string>

/// How an attack or an ability is called, and what the player reads about it.
struct numbered_text {
    std::string name;
    std::string description;
};

/// From assets/data/attacks.txt and abilities.txt. Numbers without a row have empty texts.
const numbered_text& get_Attack_Text(int number);
const numbered_text& get_Ability_Text(int number);

#pragma once

#include "platform/geometry.h"

// Numbers that stand in saved records and travel to the save service: they are never changed or used again.

enum level_cap : int { MAX_LEVEL = 100, MAX_LEVEL_2 = 110 };

enum variant_code : int { TYPE_NORMAL = 0, TYPE_SHINY = 1, TYPE_SHADOW = 2 };

enum type_code : int {
    GRASS = 1,
    POISON = 2,
    WATER = 3,
    FIRE = 4,
    NORMAL = 5,
    FLYING = 6,
    BUG = 7,
    GHOST = 8,
    STEEL = 9,
    ROCK = 10,
    ELECTRIC = 11,
    ICE = 12,
    FIGHT = 13,
    GROUND = 14,
    DRAGON = 15,
    DARK = 16,
    PHYSIC = 17,
    SHADOW = 18,
    FAIRY = 19,
};

/// 0xRRGGBB of a type, grey for any other code.
constexpr rgb get_Type_Color(int type) {
    constexpr rgb colours[] = {0xCCCCCC, 0x78C850, 0xA040A0, 0x6890F0, 0xF08030, 0xCCCCCC, 0xA890F0,
                               0xA8B820, 0x705898, 0xB8B8D0, 0xB8A038, 0xF8D030, 0x98D8D8, 0xC03028,
                               0xE0C068, 0x7038F8, 0x705848, 0xF85888, 0x604E82, 0xEE99AC};
    return colours[type >= 1 && type <= 19 ? type : 0];
}

enum special_critter : int {
    BOY_FISH = 2009,
    GENERATOR = 4000,
    BOULDER = 4001,
    TUNNEL = 4002,
    TREE = 4003,
};

enum story_version : int { VERSION_FIRST = 1, VERSION_SECOND = 2 };

/// The attack that does nothing.
enum special_attack : int { TEMP_ATTACK = 532 };

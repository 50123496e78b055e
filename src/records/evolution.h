#pragma once

#include <cstdint>
#include <span>

enum class hours : std::uint8_t { any, day, night };

/// One way in which a species evolves. A species without a row becomes the next number at the level that species.txt
/// names; to add another way, write its row into evolution.cpp.
struct evolution {
    int from;
    int to;
    /// What the record notes before it goes this way, usually the item that it takes; 0 for nothing.
    int stone = 0;
    /// Only boys or girls; 0 for everybody.
    int gender = 0;
    hours time = hours::any;

    // --- on gaining a level, besides the plain level: all that are filled must hold ----------------------------------
    int level = 0;
    int holds = 0;
    /// What it holds is used up.
    bool eats = false;
    int knows = 0;
    int withSpecies = 0;
    int withType = 0;
    bool inRain = false;
    /// Attack or defence has been raised or lowered so far.
    double stage = 0;

    /// It can go this way by gaining a level.
    bool is_By_Level() const {
        return level != 0 || holds != 0 || knows != 0 || withSpecies != 0 || withType != 0 || inRain || stage != 0;
    }
    bool is_Open_To(int itsGender) const { return gender == 0 || gender == itsGender; }
};

/// All ways of a species; of those that fit the first counts.
std::span<const evolution> get_Ways(int species);

#pragma once

#include "battle/ability.h"
#include "battle/attack.h"
#include "battle/critter.h"
#include "effects/effects.h"

// The tests that rows of the ability table share.

inline bool always(const ability&, const question&) {
    return true;
}

/// Its state holds.
inline bool held(const ability& my, const question&) {
    return my.held;
}

inline bool first_Time(const ability&, const question& about) {
    return about.first;
}

// --- the attack
// -------------------------------------------------------------------------------------------------------------

inline bool physical(const ability&, const question& about) {
    return about.with && about.with->is_Physical();
}

inline bool punch(const ability&, const question& about) {
    return about.with && about.with->isPunchAttack;
}

template <int Type>
bool type_Is(const ability&, const question& about) {
    return about.what == Type;
}

/// An attack of that type that would do damage.
template <int Type>
bool hurts_By(const ability&, const question& about) {
    return about.what == Type && about.value > 0;
}

inline bool physical_Hurt(const ability& my, const question& about) {
    return about.value > 0 && physical(my, about);
}

/// Damage arrives from another critter, by any attack or by contact.
inline bool struck(const ability& my, const question& about) {
    return !about.first && about.with && about.other && about.other != &my.critterParent;
}

inline bool touched(const ability& my, const question& about) {
    return struck(my, about) && about.with->makesContact;
}

// --- the holder
// -------------------------------------------------------------------------------------------------------------

/// At most one part in `Part` of its life is left.
template <int Part>
bool low_Life(const ability& my, const question&) {
    return my.critterParent.life <= my.critterParent.totalLife / Part;
}

inline bool sick(const ability& my, const question&) {
    return attack::have_Status(my.critterParent);
}

enum class weather { rain, sun, hail, sand, grass, mist };

inline bool is_Under_Weather(const critter& who, weather which) {
    constexpr const char* marks[] = {"rain_weather", "sun_weather", "hail_weather",
                                     "sand_weather", "grass_field", "mist_field"};
    return who.find_Effect<effects_stamp>(marks[static_cast<int>(which)]) != nullptr;
}

/// One of these weathers or terrains is over the holder.
template <weather... Which>
bool under(const ability& my, const question&) {
    return (is_Under_Weather(my.critterParent, Which) || ...);
}

template <aura Which>
bool is_Under(const ability& my, const question&) {
    return my.critterParent.under(Which);
}

#pragma once

#include "battle/ability.h"
#include "battle/attack.h"
#include "battle/conditions.h"
#include "battle/critter.h"
#include "field/weather.h"
#include "records/profile_critter.h"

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

// --- the attack ------------------------------------------------------------------------------------------------------

inline bool physical(const ability&, const question& about) {
    return about.with && about.with->is_Physical();
}

inline bool special(const ability& my, const question& about) {
    return about.with && !physical(my, about);
}

inline bool punch(const ability&, const question& about) {
    return about.with && about.with->isPunchAttack;
}

inline bool bite(const ability&, const question& about) {
    return about.with && about.with->isBittingAttack;
}

inline bool recoil(const ability&, const question& about) {
    return about.with && about.with->isRecoilAttack;
}

inline bool contact(const ability&, const question& about) {
    return about.with && about.with->makesContact;
}

inline bool has_Side_Effects(const ability&, const question& about) {
    return about.with && about.with->secondaryEffect;
}

/// A physical attack that does damage to somebody else.
inline bool physical_Blow(const ability& my, const question& about) {
    return physical(my, about) && !about.with->acts_On_Self() && about.with->get_Move_Power() != 0;
}

/// At most that powerful, whatever the target makes of it.
template <int Power>
bool power_To(const ability&, const question& about) {
    return about.with && about.with->get_Move_Power() <= Power;
}

template <int... Type>
bool type_Is(const ability&, const question& about) {
    return ((about.what == Type) || ...);
}

template <int Type>
bool type_Is_Not(const ability&, const question& about) {
    return about.what != Type;
}

/// An attack of that type, or of any, that would do damage.
template <int Type>
bool hurts_By(const ability&, const question& about) {
    return about.what == Type && about.value > 0;
}

inline bool hurts(const ability&, const question& about) {
    return about.value > 0;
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

/// Damage that carries an attack arrives, ticks of what it left included.
inline bool reached(const ability&, const question& about) {
    return !about.first && about.with;
}

/// Somebody is behind it, the holder itself perhaps.
inline bool by_Anybody(const ability&, const question& about) {
    return about.other != nullptr;
}

/// A stage of that value is to fall.
template <battle_stat Which>
bool stat_Is(const ability&, const question& about) {
    return about.what == Which;
}

/// Another critter does it, or the holder itself.
inline bool by_Other(const ability& my, const question& about) {
    return about.other && about.other != &my.critterParent;
}

inline bool by_Holder(const ability& my, const question& about) {
    return about.other == &my.critterParent;
}

// --- the holder ------------------------------------------------------------------------------------------------------

/// At most one part in `Part` of its life is left.
template <int Part>
bool low_Life(const ability& my, const question&) {
    return my.critterParent.life <= my.critterParent.totalLife / Part;
}

inline bool in_Play(const ability& my, const question&) {
    return my.critterParent.inPlay;
}

/// What held when its holder was last in play. Whoever falls starts anew.
template <ability_test State>
bool in_Play_Last(const ability& my, const question& about) {
    return my.critterParent.inPlay ? my.critterParent.alive && State(my, about) : my.held;
}

/// Its state holds, and the attack is of that type.
template <int Type>
bool held_Type(const ability& my, const question& about) {
    return my.held && about.what == Type;
}

/// It has been on the field before, and its steps have left a mark in `memory`.
inline bool once_Entered(const ability& my, const question&) {
    return my.hasEntered;
}

inline bool remembers(const ability& my, const question&) {
    return my.memory != 0;
}

/// Frost does not count.
inline bool sick(const ability& my, const question&) {
    return is_Ill(my.critterParent, STATUS - AIL_FROST);
}

template <class condition>
bool suffers(const ability& my, std::string_view key) {
    return my.critterParent.find_Effect<condition>(key) != nullptr;
}

inline bool poisoned(const ability& my, const question&) {
    return suffers<effects_Interval_Damage>(my, "poison");
}

inline bool burnt(const ability& my, const question&) {
    return suffers<effects_Interval_Damage>(my, "burn");
}

inline bool confused(const ability& my, const question&) {
    return suffers<effects_Confusion>(my, {});
}

/// One of these weathers or terrains is over the holder.
template <weather... Which>
bool under(const ability& my, const question&) {
    return (is_Under_Weather(my.critterParent, Which) || ...);
}

/// Nobody is scorched on the bench.
template <weather Which>
bool in_Play_Under(const ability& my, const question& about) {
    return in_Play(my, about) && under<Which>(my, about);
}

template <aura Which>
bool is_Under(const ability& my, const question&) {
    return my.critterParent.under(Which);
}

#pragma once

#include "platform/geometry.h"

#include <cstdint>

class attack;
class critter;

/// Whom something reaches, wherever they stand in play: with or without the user, on its side or the other.
enum class reach : std::uint8_t { aimed, side, allies, foes, others, everybody };

/// Whether somebody is among them; who is aimed at is known only to whoever aims.
constexpr bool reaches(reach whom, bool isUser, bool isFriend) {
    switch (whom) {
    case reach::aimed:
        return false;
    case reach::side:
        return isFriend;
    case reach::allies:
        return isFriend && !isUser;
    case reach::foes:
        return !isFriend;
    case reach::others:
        return !isUser;
    case reach::everybody:
        return true;
    }
    return false;
}

/// When a change of a delivered attack happens.
enum class moment : std::uint8_t { landing, launch, end };

/// One thing that an attack, an ability or an item does to a critter: a function and its numbers. The tables list them
/// in the order in which they act.
struct change {
    /// Acts in the name of the attack's user and answers whether anything changed.
    bool (*make)(attack& with, critter& who, const change& what) = nullptr;
    int amount = 0;
    int frames = 0;
    const char* key = "";
    rgb colour = 0;
    double strength = 0;
    moment when = moment::landing;

    explicit operator bool() const { return make != nullptr; }
    bool operator()(attack& with, critter& who) const { return make(with, who, *this); }
};

// The changes that attacks, abilities and items share. The conditions draw for the secondary chance of the attack, for
// 100 when it has none.
bool burn(attack& with, critter& who, const change& what);
bool poison(attack& with, critter& who, const change& what);
bool freeze(attack& with, critter& who, const change& what);
/// With an `amount` whatever the type of the attack.
bool paralyze(attack& with, critter& who, const change& what);
bool confuse(attack& with, critter& who, const change& what);
bool infatuate(attack& with, critter& who, const change& what);
bool drop_Candy(attack& with, critter& who, const change& what);
/// `frames` updates long; 36 and 360 when left out.
bool flinch(attack& with, critter& who, const change& what);
bool put_To_Sleep(attack& with, critter& who, const change& what);

/// By `amount` stages, without a draw.
bool atk(attack& with, critter& who, const change& what);
bool def(attack& with, critter& who, const change& what);
bool spatk(attack& with, critter& who, const change& what);
bool spdef(attack& with, critter& who, const change& what);
bool speed(attack& with, critter& who, const change& what);
bool acc(attack& with, critter& who, const change& what);
bool eva(attack& with, critter& who, const change& what);
bool crit(attack& with, critter& who, const change& what);

/// One of the eight above.
bool is_Stage_Change(const change& what);

/// `amount` points, or one part in `amount` of the critter's total life.
bool heal_Points(attack& with, critter& who, const change& what);
bool heal_Part(attack& with, critter& who, const change& what);
bool hurt_Part(attack& with, critter& who, const change& what);

enum ailment : int {
    AIL_BURN = 1,
    AIL_POISON = 2,
    AIL_PARALYSIS = 4,
    AIL_SLEEP = 8,
    AIL_FROST = 16,
    AIL_CONFUSION = 32
};
constexpr int ALL_AILMENTS = ~0;
/// Everything that a critter can have only one of.
constexpr int STATUS = ALL_AILMENTS - AIL_CONFUSION;
bool is_Ill(const critter& who, int ailments = STATUS);
bool end_Ailments(critter& who, int ailments = STATUS);
/// Ends the one that it has, and answers the change that gives it to somebody; none when there was nothing.
change take_Status(critter& who);
/// One that gives an ailment, or makes somebody flinch.
bool is_Condition(const change& what);

/// Ends the ailments that `amount` sums up; 0 means all but confusion.
bool cure(attack& with, critter& who, const change& what);
/// Ends the first that it finds, in the order of burn, frost, sleep, paralysis and poison.
bool cure_One(attack& with, critter& who, const change& what);

/// What the holder of an ability wears for as long as its state lasts: a light, or the form `amount` of its species.
bool wear_Glow(attack& with, critter& who, const change& what);
bool wear_Form(attack& with, critter& who, const change& what);

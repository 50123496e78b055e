#pragma once

#include <map>

/// What a player has learned about an attack by using it: measured on a plain field, with a plain user of level 50
/// without types against walkers without types.
struct known_attack {
    /// Life taken an update while a stream of walkers passes.
    double damage = 0;
    /// The same from a single one that stands there.
    double damageOne = 0;
    /// How fast the walkers come on, 1 being undisturbed.
    double pace = 1;
    bool special = false;
    int type = 0;
    /// Friends on the field are hurt as well.
    bool hurtsFriends = false;
    /// Part of its own life that the user pays in a thousand updates.
    double cost = 0;
    /// Part of its own life that it gets back in a thousand updates from a single foe.
    double healing = 0;
};

/// The pace from which on a player notices that an attack slows.
constexpr double clearlySlower = 0.8;

/// By number.
using attack_experience = std::map<int, known_attack>;

/// Tries every attack out; takes some ten seconds.
attack_experience learn_Attacks();

#pragma once

#include "attacks/row_attack.h"

// The functions that only rows of story attacks name; see rules.h.

/// Any attack that is not made for a scene.
std::shared_ptr<attack> any_Ordinary_Attack(row_attack& my, critter& target);

/// The target's attack takes the place of this one for good.
bool has_Attack_To_Teach(row_attack& my, critter& target);
bool learn_Attack(attack& with, critter& who, const change& what);

/// Whoever of the player's side has the smallest share of its life left, on some of the spots.
critter* get_Weakest_On(const row_attack& my, int first, int last);
/// Runs to a critter and gives it that many points.
void bring_Life(row_attack& my, critter& who, int points);

template <int First, int Last>
bool is_Anybody_On(row_attack& my, critter&) {
    return get_Weakest_On(my, First, Last) != nullptr;
}
template <int First, int Last, int Points>
void bring_Life_To(row_attack& my, critter&) {
    bring_Life(my, *get_Weakest_On(my, First, Last), Points);
}

bool has_Placed_Foe(row_attack& my, critter& target);
bool web_One(attack& with, critter& who, const change& what);

void speed_Up_Near_Friends(row_attack& my, critter& aimed);
/// Only critters of one species can take the current.
void charge_Batteries(row_attack& my, critter& aimed);

/// Gusts, leaves and fists that cross the field or come down on one place.
void drop_Gust(row_attack& my, critter& aimed);
void send_Three_Gusts(row_attack& my, critter& aimed);
void drop_Leaves(row_attack& my, critter& aimed);
void send_Fist_Along_Lane(row_attack& my, critter& aimed);
/// Wants somebody to stay near, and is much stronger when nobody does.
void blow_At_Healthiest(row_attack& my, int strongPower);
template <int StrongPower>
void blow_Or_Storm(row_attack& my, critter&) {
    blow_At_Healthiest(my, StrongPower);
}

bool has_Near_Foe(row_attack& my, critter& target);
void trap_And_Burn(row_attack& my, critter& aimed);
bool stands_On_Spot(row_attack& my, critter& target);
void crush_Spot(row_attack& my, critter& aimed);
/// Two species feed on the gas; all others fall asleep.
bool has_Gas_Eater(row_attack& my, critter& target);
void send_Sleepy_Gas(row_attack& my, critter& aimed);

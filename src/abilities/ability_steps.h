#pragma once

#include "battle/ability_row.h"
#include "battle/stat.h"
#include "field/weather.h"

// Steps and numbers of single abilities, named in their rows. `about.other` is the critter that the moment is about.

template <int Type>
bool trap_By(ability& my, const question& about);

bool notice_Item(ability& my, const question& about);
bool show_Next_Item(ability& my, const question& about);
bool disguise(ability& my, const question& about);
bool drop_Disguise(ability& my, const question& about);
template <weather Which>
bool bring_Weather(ability& my, const question& about);
/// Strong sun or heavy rain, which nobody else's weather can replace.
template <weather Which>
bool bring_Strong_Weather(ability& my, const question& about);
bool note_Leave(ability& my, const question& about);
bool heal_On_Return(ability& my, const question& about);
bool copy_Foe(ability& my, const question& about);
bool take_Over_Ability(ability& my, const question& about);
/// Whoever is taken off while the game pauses has not got it yet, and copies anew when it comes back.
bool forget_Ability(ability& my, const question& about);
bool spread_Ability(ability& my, const question& about);

bool strike_Back(ability& my, const question& about);
bool strike_Back_Falling(ability& my, const question& about);
bool give_Some_Status(ability& my, const question& about);
bool disable_Attack(ability& my, const question& about);
bool slow_Attacker(ability& my, const question& about);
bool steal_Item(ability& my, const question& about);
bool take_Type(ability& my, const question& about);
bool burn_Back(ability& my, const question& about);
bool poison_Back(ability& my, const question& about);
bool paralyze_Back(ability& my, const question& about);
/// True when the condition has come since the last question.
template <ability_test Condition>
bool falls_Ill(ability& my, const question& about) {
    const bool before = my.memory != 0;
    my.memory = Condition(my, about);
    return my.memory != 0 && !before;
}
/// True once for each attack that has a chance to lose.
bool give_Up_Side_Effects(ability& my, const question& about);

/// Answers a stage lost with two gained of this kind.
template <battle_stat Which>
bool raise_Twice(ability& my, const question& about);
bool raise_By_Weaker_Defense(ability& my, const question& about);
bool remember_Fire(ability& my, const question& about);

bool one_Up_Another_Down(ability& my, const question& about);
bool cure_Ally(ability& my, const question& about);
/// Everybody on its side is stronger until the sun ends, whoever has left by then.
bool share_Sun(ability& my, const question& about);
/// Status attacks, those that never miss, and those on the user itself wait less from now on.
bool shorten_Cooldowns(ability& my, const question& about);
bool hurt_Sleepers(ability& my, const question& about);
bool draw_Sword(ability& my, const question& about);
bool take_Weather_Form(ability& my, const question& about);

bool pick_Up_Item(ability& my, const question& about);
bool note_Berry(ability& my, const question& about);
bool grow_Berry(ability& my, const question& about);
bool hand_Over_Item(ability& my, const question& about);

/// What is worn in the first updates of a stay; it says when they are over.
bool wear_Slow_Start(attack& with, critter& who, const change& what);

double by_Gender(const ability& my, const question& about);
double keep_One_Life(const ability& my, const question& about);
double three_Quarters(const ability& my, const question& about);

#pragma once

#include "attacks/row_attack.h"

// The functions that rows of the attack table name. Each answers one question, or does one thing, in the way that its
// name says; `my` is the attack, its user is `my.myParent`.

// --- power, given the target or nobody; most change the power of the row
// ------------------------------------------------
int less_If_Walking_Back(row_attack& my, critter* target);
int by_Weight(row_attack& my, critter* target);
int double_Against_Half_Life(row_attack& my, critter* target);
int double_At_Own_Half_Life(row_attack& my, critter* target);
int double_Against_Status(row_attack& my, critter* target);
int double_Without_Item(row_attack& my, critter* target);

// --- the damage itself
// --------------------------------------------------------------------------------------------------
template <int Damage>
int always(row_attack&, int, critter&) {
    return Damage;
}
int all_Its_Life(row_attack& my, critter& target);

// --- whether it can do something
// ----------------------------------------------------------------------------------------
bool can_Be_Sown(row_attack& my, critter& target);
bool is_Higher_Level(row_attack& my, critter& target);
bool has_Half_Its_Life(row_attack& my, critter& target);

// --- changes, beside those of battle/change.h
// ---------------------------------------------------------------------------
/// Leaves a mark under the key, for so many updates or without end, coloured if the row gives a colour. Nobody carries
/// the same one twice.
bool mark(attack& with, critter& who, const change& what);
bool sow_Seed(attack& with, critter& who, const change& what);
bool take_Berry(attack& with, critter& who, const change& what);
bool drop_Item(attack& with, critter& who, const change& what);
/// Ends what keeps a critter above the ground.
bool bring_Down(attack& with, critter& who, const change& what);
/// At every so many uses.
bool confuse_At_Every(attack& with, critter& who, const change& what);

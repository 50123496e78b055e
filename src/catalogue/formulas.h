#pragma once

class profile_critter;

/// The experience that a critter gathers at a level before it reaches the next.
int get_Exp_To_Level(int level);

/// The total life of a record before its own life factor.
int calculate_HP(const profile_critter& who);

/// Cuts the fraction off. Defined for every value: what no int can hold becomes the nearest one, and no number 0.
int to_Int(double value);

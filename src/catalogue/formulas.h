#pragma once

/// The experience that a critter gathers at a level before it reaches the next.
int get_Exp_To_Level(int level);

/// Cuts the fraction off. Defined for every value: what no int can hold becomes the nearest one, and no number 0.
int to_Int(double value);

#pragma once

/// The experience that a critter gathers at a level before it reaches the next.
int get_Exp_To_Level(int level);

/// How high a species stands on the map, in units of the stage. Small ones are drawn larger and large ones smaller than
/// life.
double get_Height_On_Map(int num, double metres);

/// Cuts the fraction off. Defined for every value: what no int can hold becomes the nearest one, and no number 0.
int to_Int(double value);

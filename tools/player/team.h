#pragma once

#include "battle.h"

/// What a player does between two levels: chooses six of the storage, relearns attacks, lets the weakest go.
/// `regulars` are those who have fought lately.
void choose_Team(profile_story& story, const style& how, const memory& known, const attack_experience& attacks,
                 const std::vector<profile_critter*>& regulars, bool isPractice);
/// What the scenes of a level, and the one before, say that hurts most there.
bool is_Feared_Type(int type, int level);
bool is_Feared(int attack, int level);
void tidy_Storage(profile_story& story, const attack_experience& attacks);

#pragma once

#include "battle.h"

/// What a player does between two levels: chooses six of the storage, relearns attacks, lets the weakest go.
/// `regulars` are those who have fought lately.
void choose_Team(profile_story& story, const style& how, const memory& known, const attack_experience& attacks,
                 const std::vector<profile_critter*>& regulars, bool isPractice);
/// What the scene of a level, or the dialog after so many defeats there, says that hurts most.
bool is_Feared_Type(int type, int level, int defeats);
bool is_Feared(int attack, int level, int defeats);
/// Named by the dialog of a defeat.
bool is_Told(int attack, int level);
void tidy_Storage(profile_story& story, const attack_experience& attacks);

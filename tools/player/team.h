#pragma once

#include "battle.h"

/// What a player does between two levels: chooses six of the storage, relearns attacks, lets the weakest go.
/// `regulars` are those who have fought lately.
void choose_Team(profile_story& story, const style& how, const memory& known, const attack_experience& attacks,
                 const std::vector<profile_critter*>& regulars, bool isPractice);
/// What comes from the sea fears leaves and lightning.
bool hurts_Sea(int attack);
void tidy_Storage(profile_story& story, const attack_experience& attacks);

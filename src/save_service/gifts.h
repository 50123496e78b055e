#pragma once

#include "records/profile_critter.h"

#include <memory>

/// The daily gift: the number of a bag item.
int draw_Gift_Item();
/// The one with which every story begins. Two of them wake the secret of level 1, and none lives in the wild.
constexpr int firstFriend = 172;
/// The weekly gift: a young critter of a rare variant, with the attacks of its level. It wakes no secret wave in a
/// level that the story has not won yet, for newcomers would lose to it.
std::unique_ptr<profile_critter> draw_Gift_Critter(int levelsWon = 0, int firstFriends = 0);

#pragma once

#include "records/profile_critter.h"

#include <memory>
#include <set>
#include <vector>

/// The daily gift: a bag item that does something for one of these and that they do not have. Half of the gifts are
/// made for their species, as long as there are such: lockets, and what makes them evolve.
int draw_Gift_Item(const std::vector<profile_critter>& friends, const std::set<int>& had);
/// The one with which every story begins. Two of them wake the secret of level 1, and none lives in the wild.
constexpr int firstFriend = 172;
/// The weekly gift: a young critter of a rare variant, with the attacks of its level. It wakes no secret wave in a
/// level that the story has not won yet, for newcomers would lose to it.
std::unique_ptr<profile_critter> draw_Gift_Critter(int levelsWon = 0, int firstFriends = 0);

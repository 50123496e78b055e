#pragma once

#include <cstddef>

class boss;
class critter;
class row_attack;
class script;

// The scripts of the bosses, named in their rows. What a player sees and can do against them stands with each, in the
// `boss_*.cpp` files. boss.h has the words that they are written with.

/// Somebody is marked, and is struck a while later: take it off the field or out of the way. Whoever leaves at once is
/// struck where it stood.
struct marking {
    int first = 0;
    /// From the mark to the strike, and from there to the next mark.
    int hold = 0;
    int next = 0;
    /// The boss stands still meanwhile.
    bool stands = false;
    void (*strike)(boss& me, critter& who) = nullptr;
    /// How many are marked at a time; left out, one.
    std::size_t (*count)(const boss& me) = nullptr;
};
script mark_And_Strike(boss& me, marking how);

// 592 692 696 706
script fly_In_Eights(boss& me);
script mark_And_Sting(boss& me);
script mark_And_Beam(boss& me);
script mark_And_Burn_Line(boss& me);
script mark_And_Sting_Twice(boss& me);

// 469 669 672
script spin_And_Bind_All(boss& me);
script keep_The_First(boss& me);
script cut_At_Spots(boss& me);
script hurt_By_Thought(boss& me);
script offer_Orbs(boss& me);
script mark_And_Roll_Lava(boss& me);
script punch_The_Nearest(boss& me);

// 683 684 685
script send_Drills(boss& me);
script throw_Darts(boss& me);
script throw_Bursting_Rocks(boss& me);

// 699 to 704
script keep_And_Choose_One(boss& me);
script keep_Up_Guard(boss& me);
script throw_Fire_Rocks(boss& me);
script throw_Big_Rocks(boss& me);
script throw_Ice_Rocks(boss& me);
script throw_Mud(boss& me);
script throw_Poison_Rocks(boss& me);
script throw_Steel_Rocks(boss& me);
script share_Two_Resistances(boss& me);
script share_Three_Resistances(boss& me);
script keep_Two_On_Field(boss& me);
script keep_Three_On_Field(boss& me);
script keep_All_On_Field(boss& me);
script rage_For_Fallen_Friends(boss& me);

// 509 529 533 586 587 588 641
script torment(boss& me);
script mark_And_Roll(boss& me);
bool curl_Up_Or_Roll_Again(class attack& with, critter& who, const struct change& what);
script send_Life_Beams(boss& me);
script throw_Rock_At_Each(boss& me);
script toss_The_Small(boss& me);
script mark_And_Charge(boss& me);
script drop_Boulders(boss& me);
script spin_Up_A_Storm(boss& me);

// 567 582 583: what they need stands on no map, so they wait
script stand_By(boss& me);

// 568 to 571 573
script strike_Near_Or_Call_Back(boss& me);
script send_Clouds(boss& me);
script throw_Light(boss& me);
script take_Machines_Over(boss& me);
script redden_And_Burst(boss& me);
script speed_Up_Then_Trade(boss& me);

// 572 584 589 596 608 647 648
script pull_And_Push(boss& me);
script fly_To_A_Spot(boss& me);
script push_Friends_Back(boss& me);
script jump_To_Other_Roads(boss& me);
script throw_Shadows(boss& me);
script shine_In_Turn(boss& me);
script leave_After_The_Last(boss& me);
bool is_To_Be_Flung(row_attack& my, critter& target);
void fling(row_attack& my, critter& aimed);

// 592 593 594 598 607
script throw_Seeds(boss& me);
script grow_And_Bear_Fruit(boss& me);
script gain_Speed_By_Trees(boss& me);
script spin_And_Send_Blades(boss& me);
script spread_Scents(boss& me);
script let_Gust_Wander(boss& me);

// 597 606
script stare_At_All(boss& me);
script heal_Tenths(boss& me);
script thicken_Hide(boss& me);

// 609 705 707 to 714
script give_Back_Twice(boss& me);
script spin_And_Give_Back(boss& me);
script burst_At_Quarters(boss& me);
script speed_Up_At_Quarters(boss& me);
script harden_At_Quarters(boss& me);
script flash_At_Quarters(boss& me);
script hand_On_Strength(boss& me);
script swallow_And_Throw_Back(boss& me);
script change_The_Weather(boss& me);
script wash_The_Field(boss& me);

// 693 694: bites for a share of life
int three_Tenths(row_attack& my, critter& target);
int four_Tenths(row_attack& my, critter& target);

// 697 698
void send_Candy_Ball(row_attack& my, critter& aimed);
bool protect_One(class attack& with, critter& who, const struct change& what);

/*
 * Finds what an ability does in a table of rows and builds the ability from the row that fits its
 * number. A row ties hooks such as take_Damage_From_Attack to answers, guards and reactions. The
 * small tests at the top take the holder and the question at hand, both const, and decide whether
 * such an entry applies; the steps that change something come from ability_steps.h. Two helpers
 * fill rows that differ in a few values. Control enters through get_Ability, whose binary search
 * needs the rows sorted by number, and the static_asserts below the table check this while
 * compiling.
 */
#include "abilities/ability_steps.h"
#include "abilities/ability_tests.h"
#include "abilities/ability_utility.h"
#include "battle/held_item.h"
#include "catalogue/constants.h"
#include "catalogue/last_numbers.h"

#include <algorithm>

namespace {

// Compared with the holder's stay, so the slow phase covers the values 0 to 199 and is over at
// 200.
constexpr int updatesToStart = 200;

// Serves as the during of row 163: while it holds, the row has the effect from wear_Slow_Start on
// and its two answers, tested with held, carry the factor 0.5 for attack power and speed.
bool starts_Slowly(const ability& my, const question&) {
    // A negative stay would pass the upper bound by itself, so the lower one is needed to keep it
    // out. A stay of 199 still counts as slow, 200 no longer does, and a holder out of play is not
    // slowed whatever its count says.
    return my.critterParent.inPlay && my.stay >= 0 && my.stay < updatesToStart;
}

// The value is an effectiveness factor at this hook. Row 15 doubles what passes: 0.5 becomes 1 and
// 0.25 becomes 0.5. An effect of 0 passes too, but twice 0 is still 0, so an immune target stays
// immune.
bool weak_Effect(const ability&, const question& about) {
    return about.value < 1;
}

// Rows 136 and 143 multiply what passes by 0.75: a factor of 2 becomes 1.5 and 4 becomes 3. The
// bound is inclusive because 2 is the plain case of a strong attack; 1 and below stay as they are.
bool strong_Effect(const ability&, const question& about) {
    return about.value >= 2;
}

/// A ghost that the attack would pass through.
bool passes_Ghost(const ability&, const question& about) {
    // Multiplying cannot lift a 0, so row 137 answers with factor 0 and adds 1, which gives 0 * 0
    // + 1 = 1, a normal hit. The type test limits this to the two listed types; a 0 for another
    // type stays 0.
    return about.value == 0 && (about.what == NORMAL || about.what == FIGHT);
}

// Row 50 turns the effect of a passing attack into 0, which makes its holder immune to GROUND.
bool off_The_Ground(const ability& my, const question& about) {
    // The stamp lifts that immunity while it is worn. trap_By<GROUND> looks for the same stamp
    // under the same key on the critter it wants to hold, so a change of the text has to be made
    // in both places.
    return about.what == GROUND && !my.critterParent.find_Effect<effects_stamp>("knocked_down");
}

// Row 22 pairs this with keep_One_Life, which puts totalLife - 1 in place of the damage. That
// number leaves one life just because this test has made sure that life equals totalLife; with
// another test it could still fell a hurt holder.
bool fells_At_Full_Life(const ability& my, const question& about) {
    const critter& me = my.critterParent;
    // With 120 of 120 life, a blow of 150 passes and is cut to 119. A blow of 119 does not pass
    // and needs no help, since it leaves 1 by itself. At 119 of 120 life the test fails and the
    // blow lands in full. A question with first set is turned down, as in struck_Physically.
    return !about.first && me.life == me.totalLife && about.value >= me.life;
}

// Row 92 answers with factor 0 and adds 2, so a bonus of exactly 1.5 becomes 2 and any other
// value, such as the 1 of an attack without the bonus, is left as it is.
bool same_Type(const ability&, const question& about) {
    // The exact comparison works because 1.5 has an exact binary form. If the usual bonus were
    // ever set to another number, this would stop matching without any error, so the two must
    // change together.
    return about.value == 1.5;
}

// Row 128 takes the damage down to 0 for whatever passes, so its holder is hurt by another's
// attack just when the type is strong against it: a factor of 0.5 or 1 is blocked, 2 or 4 gets
// through.
bool not_Strong(const ability& my, const question& about) {
    // At this hook the value is the damage, not the effectiveness, so the factor has to be worked
    // out anew from the attack's type. by_Other stands first, and damage that fails it is neither
    // looked up nor blocked.
    return by_Other(my, about) && attack::check_Type_Weakness(about.what, my.critterParent, true) < 2;
}

// Row 158 sets the damage of a passing blow to 0.
bool is_Thrown(const ability&, const question& about) {
    // The attack is read without a null test, so whoever asks with a value above 0 must also
    // supply one. Damage of 0 ends the test before the attack is touched.
    return about.value > 0 && about.with->isThrownAttack;
}

// Row 108 uses it for a factor of 1.3. Equal speeds do not count, since the comparison is strict.
// Both sides are asked for their effective speed, so what changes a critter's speed in battle can
// turn the result. The question must name the other critter.
bool faster_Target(const ability& my, const question& about) {
    return about.other->get_Effective_Speed() > my.critterParent.get_Effective_Speed();
}

// Row 23 answers such a blow by lowering its holder's def one step and raising speed one step. The
// test does not look at the amount of damage.
bool struck_Physically(const ability& my, const question& about) {
    return !about.first && physical(my, about);
}

// The sand has to lie over the holder itself, and one of the three types is enough. Row 19 then
// gives a factor of 1.3; its other answer, for on_Sandstorm, has no test and so does not depend on
// this one.
bool in_Sand_By_Earth(const ability& my, const question& about) {
    return is_Under_Weather(my.critterParent, weather::sand) && type_Is<STEEL, ROCK, GROUND>(my, about);
}

// An entry in a row has room for one test, so two conditions that must hold together need a
// function of their own. Row 176 takes this one for its factor of 1.5.
bool special_And_Burnt(const ability& my, const question& about) {
    return special(my, about) && burnt(my, about);
}

// Row 3 uses it for its factor of 1.5, so a physical power of 80 becomes 120 while the holder is
// sick. The same row sets on_Burn_Attack_2_Change to 0 times its value plus 1, so that the factor
// there is 1 and a burn does not eat up the gain.
bool physical_And_Sick(const ability& my, const question& about) {
    return physical(my, about) && sick(my, about);
}

// The counterpart of physical_And_Sick for row 126, with the same factor of 1.5. Its reaction
// falls_Ill is given poisoned to match; if the condition here changes, that argument has to
// follow.
bool physical_And_Poisoned(const ability& my, const question& about) {
    return physical(my, about) && poisoned(my, about);
}

// Row 174 runs take_Type when this holds. A blow that does no damage does not change the holder's
// type, and neither does one of a type it already has. take_Type checks the second point again,
// because row 159 calls it without this test.
bool hurts_By_New_Type(const ability& my, const question& about) {
    return about.value > 0 && !my.critterParent.myProfile.is_Type(about.what);
}

// The memory is set by remember_Fire when a FIRE blow is taken, and neither that step nor this
// test clears it. From then on row 28 gives the holder's own FIRE attacks a factor of 1.5.
bool kindled_By_Fire(const ability& my, const question& about) {
    // The same memory field means something else in other rows, such as a countdown or the number
    // of a berry, so this test makes sense just for a row whose steps use it as a flag.
    return my.memory != 0 && about.what == FIRE;
}

/// The attack with which it takes its guarding form.
bool guards_Itself(const ability&, const question& about) {
    // The number must agree with the constant sheathes in draw_Sword. Row 154 calls that step from
    // two hooks: from on_Do_Damage without a test, and from on_Do_Attack through this one, so
    // other attacks change the form when they do damage, not when they are merely begun.
    return about.with->num == 576;
}

// For on_Item_Used the question's what is the number of the item, not a type. Row 120 notes the
// berry so that it can grow again, row 178 heals a third of the holder's life.
bool own_Berry(const ability& my, const question& about) {
    return by_Holder(my, about) && held_item::is_Berry(about.what);
}

/// Somebody else has used up an item that can be found.
bool left_Behind(const ability& my, const question& about) {
    // At on_Item_Used, first tells whether the item can be found again; note_Berry reads the flag
    // in the same way. Row 48 passes the item on to pick_Up_Item, which itself checks that the
    // holder's hand is empty.
    return by_Other(my, about) && about.first;
}

/// Only the player's own: what others get is gone after the level.
bool friend_With_Empty_Hands(const ability& my, const question& about) {
    // by_Other has to come before the lines that follow the pointer to the other critter. This
    // test looks at the hand of the one who receives; whether the holder has something to give is
    // left to hand_Over_Item, so row 186 needs both.
    return by_Other(my, about) && about.other->myProfile.yourCritter &&
           my.critterParent.myLevel.same_Side(my.critterParent, *about.other) && !about.other->get_Held_Item();
}

// Row 185 multiplies what passes by 0: a change of -2 becomes 0, while +1 does not pass and is
// kept. Row 149, by contrast, uses always with -1 and turns changes in both directions.
bool drops(const ability&, const question& about) {
    return about.value < 0;
}

/// The row of a light that shows while little life is left, and stronger attacks of one type.
constexpr ability_row pinch(int num, rgb colour, ability_test strongerType) {
    // Serves rows 13, 24, 25 and 26. It is constexpr because the table is, so the whole row is
    // built while compiling. The test is handed in ready made, since each of these rows needs it
    // for another type.
    ability_row row{.num = num, .during = low_Life<3>, .holds = {.make = wear_Glow, .colour = colour}};
    // The one answer takes slot 0 and the rest stay empty. A passing attack gets the factor 1.5,
    // so 60 becomes 90. Rows with a during name held or a held_Type in those answers that should
    // follow it; see row 20, where the speed asks held and on_Sandstorm has no test at all.
    row.answers[0] = {on_My_Attack, strongerType, 1.5};
    return row;
}

/// The row of an ability that starts a weather on entry and then looks every 201 updates whether it is gone.
constexpr ability_row weather_Maker(int num, ability_steps start) {
    // Serves rows 110, 127, 141 and 148. The step has to cope with being called again and again,
    // which bring_Weather does by keeping in memory whether it has succeeded once.
    ability_row row{.num = num, .during = once_Entered, .every = 201};
    // The entry hook lets the weather begin at once instead of at the next turn of on_Run.
    row.reacts[0].to = on_Added_To_Stage;
    // The repeated call also catches up on an entry that failed: if can_Start_Weather said no,
    // bring_Weather left the memory at 0, and a later run may still replace another weather as the
    // first one would have.
    row.reacts[1].to = on_Run;
    // Both slots get the same step. Which of the two called makes no difference to it, as it goes
    // by its memory and the present weather alone.
    row.reacts[0].act = row.reacts[1].act = start;
    return row;
}

/// To add one: a row in the order of the numbers. Words that several rows share stand in battle/ability_tests.h, steps
/// of their own in ability_steps.h. 130, 182 and 187 do nothing.
constexpr ability_row ability_rows[] = {
    {.num = 1, .guards = {{on_Lower, stat_Is<STAT_DEFENSE>}}},
    {.num = 2, .wait = 60, .answers = {{on_Move_Accuracy, always, 1.3}}},
    {.num = 3,
     .answers = {{on_Burn_Attack_2_Change, always, 0, 1, shown::quiet},
                 {on_Attack_Power_Change, physical_And_Sick, 1.5, 0, shown::quiet}},
     .reacts = {{.to = on_Attack_Power_Change, .when = physical, .act = falls_Ill<sick>}}},
    {.num = 4,
     .wait = 60,
     .answers = {{on_Attack_Power_Change, physical, 1.5}, {on_Accuracy_Change, physical_Blow, 1, -20}}},
    {.num = 5, .guards = {{on_Lower, stat_Is<STAT_ACCURACY>}}},
    {.num = 6,
     .reacts = {{.to = take_Damage_From_Attack, .when = touched, .does = {poison}, .chance = 30, .type = POISON}}},
    {.num = 7, .wait = 60, .answers = {{.to = on_Attack_Power_Change, .get = by_Gender}}},
    {.num = 8, .answers = {{do_TurnAround}, {can_Be_Trapped}}},
    {.num = 9, .every = 36, .reacts = {{.to = on_Run, .user = {{cure_One}}, .chance = 30}}},
    {.num = 10, .guards = {{on_Secondary_Effect}}},
    {.num = 11, .answers = {{change_Crit_Amount, always, 0, 3}}},
    {.num = 12,
     .reacts = {{.to = take_Damage_From_Attack, .when = touched, .does = {paralyze}, .chance = 30, .type = ELECTRIC}}},
    pinch(13, 0xA8B820, held_Type<BUG>),
    {.num = 14, .guards = {{evasion_Extra, confused, 1.2, 0, shown::quiet}}, .reacts = {{.to = on_Confusion}}},
    {.num = 15, .answers = {{on_Check_Weakness, weak_Effect, 2}}},
    {.num = 16,
     .answers = {{on_Filter_Me_To_Top, type_Is<ELECTRIC>}, {.to = on_ThunderWave, .name = shown::quiet}},
     .guards = {{take_Damage_From_Attack, hurts_By<ELECTRIC>, 0, 0, shown::quiet}},
     .reacts = {{.to = take_Damage_From_Attack,
                 .when = hurts_By<ELECTRIC>,
                 .user = {{spatk, 1}},
                 .type = ELECTRIC,
                 .name = shown::quiet}}},
    {.num = 17,
     .answers = {{.to = on_Sandstorm, .name = shown::first}},
     .guards = {{evasion_Extra, under<weather::sand>, 1.25, 0, shown::quiet}}},
    {.num = 18, .reacts = {{.to = on_Meeting, .act = trap_By<GROUND>}}},
    {.num = 19,
     .answers = {{.to = on_Sandstorm, .name = shown::quiet},
                 {on_Attack_Power_Change, in_Sand_By_Earth, 1.3, 0, shown::begins}}},
    {.num = 20, .during = under<weather::sand>, .answers = {{mod_Speed_2, held, 2}, {on_Sandstorm}}},
    {.num = 21, .answers = {{on_Recoil_Damage, hurts, 0}}},
    {.num = 22, .guards = {{.to = take_Damage_From_Attack, .when = fells_At_Full_Life, .get = keep_One_Life}}},
    {.num = 23,
     .reacts = {{.to = take_Damage_From_Attack,
                 .when = struck_Physically,
                 .user = {{def, -1}, {speed, 1}},
                 .type = NORMAL,
                 .name = shown::took}}},
    pinch(24, 0x009900, held_Type<GRASS>),
    pinch(25, 0xFF6600, held_Type<FIRE>),
    pinch(26, 0x0087E1, held_Type<WATER>),
    {.num = 27, .during = under<weather::sun>, .at = 35, .every = 36, .reacts = {{.to = on_Run, .user = {{cure_One}}}}},
    {.num = 28,
     .answers = {{on_My_Attack, kindled_By_Fire, 1.5, 0, shown::quiet}},
     .guards = {{take_Damage_From_Attack, hurts_By<FIRE>, 0}},
     .reacts = {{.to = take_Damage_From_Attack,
                 .when = hurts_By<FIRE>,
                 .act = remember_Fire,
                 .breakable = true,
                 .name = shown::quiet}}},
    {.num = 29,
     .answers = {{on_Attack_Power_Change, has_Side_Effects, 1.3, 0, shown::quiet}},
     .reacts = {{.to = on_Attack_Power_Change, .when = has_Side_Effects, .act = give_Up_Side_Effects}}},
    {.num = 30,
     .reacts = {{.to = on_Meeting, .when = first_Time, .act = notice_Item, .name = shown::quiet},
                {.to = on_Run, .act = show_Next_Item}}},
    {.num = 31, .answers = {{on_Sleep}}},
    {.num = 32, .during = under<weather::sun>, .answers = {{mod_Speed_2, held, 2}}},
    {.num = 33,
     .reacts = {{.to = take_Damage_From_Attack, .when = touched, .does = {infatuate}, .chance = 30, .type = NORMAL}}},
    {.num = 34, .wait = 60, .gives = {aura::friend_guard, reach::allies}},
    {.num = 35, .reacts = {{.to = on_Meeting, .does = {atk, -1}, .type = NORMAL}}},
    {.num = 36, .gives = {aura::berry_block, reach::foes}},
    {.num = 37,
     .reacts = {{.to = on_Added_To_Stage, .act = disguise},
                {.to = take_Damage_From_Attack, .when = hurts, .act = drop_Disguise, .name = shown::quiet},
                {.to = on_Removed_From_Stage, .act = drop_Disguise, .name = shown::quiet}}},
    {.num = 38, .answers = {{ignore_Shields}}},
    {.num = 39, .reacts = {{.to = on_Flinch, .user = {{speed, 1}}, .type = FIGHT}}},
    {.num = 40, .guards = {{on_Flinch}}},
    {.num = 41, .wait = 60, .at = 1, .reacts = {{.to = on_Run, .act = shorten_Cooldowns, .name = shown::quiet}}},
    {.num = 42, .answers = {{sleep_Duration, always, 0.5}}},
    {.num = 43, .reacts = {{.to = take_Damage_From_Attack, .when = type_Is<BUG, GHOST, DARK>, .user = {{speed, 1}}}}},
    {.num = 44, .answers = {{on_Hailstorm}}, .reacts = {{.to = on_Hailstorm, .user = {{heal_Part, 16}}}}},
    {.num = 45, .answers = {{on_Attack_Power_Change, punch, 1.2}}},
    {.num = 46, .answers = {{on_Try_Use_Item}}},
    {.num = 47, .wait = 60, .answers = {{is_No_Guard}}},
    {.num = 48, .reacts = {{.to = on_Item_Used, .when = left_Behind, .act = pick_Up_Item}}},
    {.num = 49, .answers = {{berry_Use_Percentage, always, 2, 0, shown::quiet}}, .reacts = {{.to = used_Berry}}},
    {.num = 50, .guards = {{on_Weakness_Against_Me, off_The_Ground, 0}}},
    {.num = 51, .reacts = {{.to = on_Added_To_Stage, .when = first_Time, .user = {{cure}}}}},
    {.num = 52, .gives = {aura::air_lock}},
    {.num = 53, .answers = {{change_My_Secondary_Chance, always, 2}}},
    {.num = 54, .answers = {{can_Opp_Crit}}},
    {.num = 55, .reacts = {{.to = on_Item_Used, .when = by_Holder, .user = {{speed, 2}}}}},
    {.num = 56, .wait = 75, .guards = {{.to = take_Damage_From_Attack, .when = hurts, .get = three_Quarters}}},
    {.num = 57, .guards = {{on_Lower, stat_Is<STAT_ATTACK>}}},
    {.num = 58,
     .answers = {{mod_Special_Attack_2, is_Under<aura::partner>, 1.5, 0, shown::quiet}},
     .gives = {aura::partner, reach::allies}},
    {.num = 59, .answers = {{canEnemyExplode}}},
    {.num = 60, .guards = {{water_absorb}}},
    {.num = 61, .wait = 60, .answers = {{ignore_Stat_Changes, first_Time}}, .guards = {{ignore_Stat_Changes}}},
    {.num = 62, .answers = {{can_Opp_Crit}}},
    {.num = 63, .answers = {{isMoldBreaker}}},
    {.num = 64,
     .reacts = {{.to = take_Damage_From_Attack, .when = hurts_By<DARK>, .user = {{atk, 1}}, .type = NORMAL}}},
    {.num = 65,
     .during = under<weather::rain>,
     .at = 35,
     .every = 36,
     .reacts = {{.to = on_Run, .user = {{cure_One}}}}},
    {.num = 66, .answers = {{on_Sandstorm}, {on_Hailstorm}}},
    {.num = 67, .answers = {{can_Steal_Item}}},
    {.num = 68, .gives = {aura::air_lock}},
    {.num = 69, .during = under<weather::rain>, .answers = {{mod_Speed_2, held, 2}}},
    {.num = 70, .reacts = {{.to = take_Damage_From_Attack, .when = touched, .act = strike_Back}}},
    {.num = 71, .reacts = {{.to = take_Damage_From_Attack, .when = reached, .act = slow_Attacker}}},
    {.num = 72,
     .reacts = {{.to = take_Damage_From_Attack, .when = touched, .does = {burn}, .chance = 30, .type = FIRE}}},
    {.num = 73, .reacts = {{.to = on_Meeting, .act = trap_By<PHYSIC>}}},
    {.num = 74,
     .during = under<weather::sun>,
     .at = 35,
     .every = 36,
     .answers = {{mod_Special_Attack_2, held, 1.5, 0, shown::quiet}},
     .reacts = {{.to = on_Run, .when = in_Play, .user = {{hurt_Part, 8}}}}},
    {.num = 75,
     .during = under<weather::rain>,
     .at = 35,
     .every = 36,
     .reacts = {{.to = on_Run, .user = {{heal_Part, 16}}}}},
    {.num = 76, .wait = 90, .answers = {{weightChange, always, 2}}},
    {.num = 77, .wait = 90, .answers = {{weightChange, always, 0.5}}},
    {.num = 78, .guards = {{on_Lower}}},
    {.num = 79, .answers = {{take_Damage_From_Attack, type_Is<FIRE, ICE>, 0.5}}},
    {.num = 80, .answers = {{hook::can_Infatuate}}},
    {.num = 81, .every = 501, .placed = true, .reacts = {{.to = on_Run, .act = one_Up_Another_Down}}},
    {.num = 82, .wait = 60, .answers = {{on_Attack_Power_Change, power_To<60>, 1.5}}},
    {.num = 83, .answers = {{on_Paralyze}}},
    {.num = 84, .during = once_Entered, .every = 101, .reacts = {{.to = on_Run, .act = copy_Foe}}},
    {.num = 85,
     .answers = {{.to = on_Hailstorm, .name = shown::first}},
     .guards = {{evasion_Extra, under<weather::hail>, 1.25, 0, shown::quiet}}},
    {.num = 86, .reacts = {{.to = take_Damage_From_Attack, .when = struck, .act = disable_Attack}}},
    {.num = 87, .answers = {{on_Sleep}}},
    {.num = 88, .wait = 80, .answers = {{evasion_Extra, always, 1.2}}},
    {.num = 89,
     .during = under<weather::sun, weather::rain>,
     .every = 36,
     .guards = {{take_Damage_From_Attack, hurts_By<FIRE>, 1.25}, {take_Damage_From_Attack, hurts_By<WATER>, 0}},
     .reacts = {{.to = take_Damage_From_Attack, .when = hurts_By<WATER>, .user = {{heal_Part, 4}}, .breakable = true},
                {.to = on_Run, .when = under<weather::rain>, .user = {{heal_Part, 8}}},
                {.to = on_Run, .when = in_Play_Under<weather::sun>, .user = {{hurt_Part, 8}}}}},
    {.num = 90, .at = 61, .placed = true, .reacts = {{.to = on_Run, .user = {{crit, 1}}}}},
    {.num = 91, .reacts = {{.to = I_Fainted_My_Target, .user = {{atk, 1}}}}},
    {.num = 92, .answers = {{change_Stab_Amount, same_Type, 0, 2, shown::begins}}},
    {.num = 93, .wait = 80, .answers = {{evasion_Extra, always, 1.2}}},
    {.num = 94,
     .reacts = {{.to = on_Burn, .when = by_Other, .act = burn_Back},
                {.to = on_Poison, .when = by_Other, .act = poison_Back},
                {.to = on_Paralyze, .when = by_Other, .act = paralyze_Back}}},
    {.num = 95, .during = in_Play_Last<low_Life<2>>, .holds = {.make = wear_Form, .amount = 2}},
    {.num = 96,
     .answers = {{on_ThunderWave}},
     .guards = {{volt_absorb}},
     .reacts = {{.to = on_ThunderWave, .user = {{heal_Part, 4}}}}},
    {.num = 97, .during = in_Play_Last<sick>, .answers = {{mod_Speed_2, held, 1.5}}},
    {.num = 98, .answers = {{is_Magic_Bounce}}},
    {.num = 99, .guards = {{on_Lower}}},
    {.num = 100, .every = 36, .reacts = {{.to = on_Run, .act = cure_Ally, .chance = 30}}},
    {.num = 101, .answers = {{on_Confusion}}},
    {.num = 102, .answers = {{allow_Indirect_Damage}}},
    {.num = 103, .answers = {{damage_On_Drain}}},
    {.num = 104,
     .reacts = {{.to = on_Added_To_Stage, .when = first_Time, .act = take_Over_Ability},
                {.to = on_Removed_From_Stage, .act = forget_Ability, .name = shown::quiet}}},
    {.num = 105, .answers = {{can_Be_Hit_By_Friendly}}},
    {.num = 106,
     .reacts = {{.to = on_Added_To_Stage, .act = heal_On_Return}, {.to = on_Removed_From_Stage, .act = note_Leave}}},
    {.num = 107, .guards = {{on_Lower, stat_Is<STAT_ACCURACY>}}},
    {.num = 108, .answers = {{on_Attack_Power_Change, faster_Target, 1.3}}},
    {.num = 109,
     .answers = {{mod_Special_Attack_2, is_Under<aura::partner>, 1.5, 0, shown::quiet}},
     .gives = {aura::partner, reach::allies}},
    weather_Maker(110, bring_Weather<weather::sun>),
    {.num = 111, .answers = {{flinch_Chance_On_Hit, always, 1, 0.1, shown::quiet}}},
    {.num = 112, .reacts = {{.to = take_Damage_From_Attack, .when = touched, .act = give_Some_Status}}},
    {.num = 113, .answers = {{is_Wonder_Skin}}},
    {.num = 114, .reacts = {{.to = got_Crit, .user = {{atk, 6}}}}},
    {.num = 115, .reacts = {{.to = on_Lower, .act = raise_Twice<STAT_ATTACK>}}},
    {.num = 116, .during = sick, .answers = {{mod_Defense_2, held, 1.5}}},
    {.num = 117, .answers = {{on_Burn}}},
    {.num = 118, .answers = {{on_Attack_Power_Change, recoil, 1.2}}},
    {.num = 119, .reacts = {{.to = take_Damage_From_Attack, .when = touched, .act = strike_Back}}},
    {.num = 120,
     .during = remembers,
     .every = 175,
     .reacts = {{.to = on_Item_Used, .when = own_Berry, .act = note_Berry, .name = shown::quiet},
                {.to = on_Run, .act = grow_Berry}}},
    {.num = 121, .during = low_Life<2>, .answers = {{mod_Attack_2, held, 0.5}, {mod_Special_Attack_2, held, 0.5}}},
    {.num = 122, .answers = {{is_Soundproof}}},
    {.num = 123, .reacts = {{.to = on_Do_Damage, .when = contact, .does = {poison}, .chance = 30, .type = POISON}}},
    {.num = 124, .wait = 60, .answers = {{add_Global_Cooldown, always, 0, 36, shown::each}}},
    {.num = 125, .answers = {{on_Poison}}},
    {.num = 126,
     .answers = {{on_Attack_Power_Change, physical_And_Poisoned, 1.5, 0, shown::quiet},
                 {on_Burn_Attack_2_Change, remembers, 0, 1, shown::quiet}},
     .reacts = {{.to = on_Attack_Power_Change, .when = physical, .act = falls_Ill<poisoned>}}},
    weather_Maker(127, bring_Weather<weather::rain>),
    {.num = 128, .answers = {{take_Damage_From_Attack, not_Strong, 0}}},
    {.num = 129, .at = 181, .every = 180, .placed = true, .reacts = {{.to = on_Run, .user = {{speed, 1}}}}},
    {.num = 131, .answers = {{stat_Change_Amount, always, 2}}},
    {.num = 132, .reacts = {{.to = on_Meeting, .act = trap_By<STEEL>}}},
    {.num = 133, .answers = {{change_My_Multi_Hit_Amount, always, 0, 5}}},
    {.num = 134, .gives = {aura::team_accuracy_aura, reach::side}},
    {.num = 135, .reacts = {{.to = take_Damage_From_Attack, .when = by_Anybody, .act = raise_By_Weaker_Defense}}},
    {.num = 136, .answers = {{on_Weakness_Against_Me, strong_Effect, 0.75}}},
    {.num = 137, .answers = {{on_Check_Weakness, passes_Ghost, 0, 1}}},
    {.num = 138, .reacts = {{.to = foe_fainted_Me, .when = touched, .act = strike_Back_Falling, .name = shown::quiet}}},
    {.num = 139, .reacts = {{.to = take_Damage_From_Attack, .when = touched, .act = spread_Ability}}},
    {.num = 140, .answers = {{on_Freeze}}},
    weather_Maker(141, bring_Weather<weather::sand>),
    {.num = 142,
     .answers = {{take_Damage_From_Attack, type_Is<ELECTRIC>, 0}, {on_ThunderWave}},
     .reacts = {{.to = take_Damage_From_Attack, .when = type_Is<ELECTRIC>, .user = {{speed, 1}}},
                {.to = on_ThunderWave, .user = {{speed, 1}}}}},
    {.num = 143, .answers = {{on_Weakness_Against_Me, strong_Effect, 0.75}}},
    {.num = 144,
     .answers = {{take_Damage_From_Attack, type_Is<GRASS>, 0}},
     .reacts = {{.to = take_Damage_From_Attack, .when = type_Is<GRASS>, .user = {{atk, 1}}}}},
    {.num = 145, .gives = {aura::dark_type_power_aura}},
    {.num = 146, .gives = {aura::fairy_type_power_aura}},
    {.num = 147, .wait = 60, .answers = {{add_Global_Cooldown, always, 0, 20, shown::each}}},
    weather_Maker(148, bring_Weather<weather::hail>),
    {.num = 149, .answers = {{stat_Change_Amount, always, -1}}},
    {.num = 150, .wait = 60, .answers = {{on_Attack_Power_Change, physical, 2}}},
    {.num = 151, .reacts = {{.to = take_Damage_From_Attack, .when = touched, .act = steal_Item}}},
    {.num = 152, .answers = {{do_TurnAround}, {can_Be_Removed}}},
    {.num = 153, .reacts = {{.to = on_Lower, .act = raise_Twice<STAT_SPECIAL_ATTACK>}}},
    {.num = 154,
     .reacts = {{.to = on_Do_Damage, .act = draw_Sword},
                {.to = on_Do_Attack, .when = guards_Itself, .act = draw_Sword}}},
    {.num = 155, .reacts = {{.to = on_Do_Damage, .act = steal_Item}}},
    {.num = 156, .every = 60, .reacts = {{.to = on_Run, .act = hurt_Sleepers}}},
    {.num = 157, .answers = {{poison_heal}}},
    {.num = 158, .guards = {{take_Damage_From_Attack, is_Thrown, 0}}},
    {.num = 159, .reacts = {{.to = on_Do_Attack, .act = take_Type}}},
    {.num = 160,
     .reacts =
         {{.to = take_Damage_From_Attack, .when = touched, .does = {speed, -1}, .type = DRAGON, .name = shown::took}}},
    {.num = 161, .answers = {{pulse_Increase, always, 1.5}, {aura_Increase, always, 1.5}}},
    {.num = 162, .reacts = {{.to = on_Do_Attack, .when = type_Is<FLYING>, .user = {{speed, 1}}}}},
    {.num = 163,
     .during = starts_Slowly,
     .holds = {wear_Slow_Start},
     .answers = {{on_Attack_Power_Change, held, 0.5}, {mod_Speed_2, held, 0.5}}},
    {.num = 164,
     .answers = {{on_My_Attack_Type, always, 0, NORMAL, shown::quiet},
                 {on_Attack_Power_Change, type_Is_Not<NORMAL>, 1.3}}},
    {.num = 165, .answers = {{on_Attack_Power_Change, contact, 1.33}}},
    {.num = 166, .gives = {aura::aura_reversal}},
    {.num = 167, .wait = 60, .answers = {{on_Attack_Power_Change, physical, 2}}},
    {.num = 168, .answers = {{isMoldBreaker}}},
    {.num = 169, .answers = {{isMoldBreaker}}},
    {.num = 170,
     .reacts = {{.to = on_Run, .when = once_Entered, .act = bring_Strong_Weather<weather::rain>}},
     .gives = {aura::strong_weather}},
    {.num = 171,
     .reacts = {{.to = on_Run, .when = once_Entered, .act = bring_Strong_Weather<weather::sun>}},
     .gives = {aura::strong_weather}},
    {.num = 172,
     .answers = {{on_Filter_Me_To_Top, type_Is<WATER>}},
     .guards = {{take_Damage_From_Attack, hurts_By<WATER>, 0, 0, shown::quiet}},
     .reacts = {{.to = take_Damage_From_Attack,
                 .when = hurts_By<WATER>,
                 .user = {{spatk, 1}},
                 .type = WATER,
                 .name = shown::quiet}}},
    {.num = 173,
     .answers = {{.to = on_Hailstorm, .name = shown::quiet}},
     .reacts = {{.to = on_Weather, .act = take_Weather_Form}, {.to = on_Hailstorm, .act = take_Weather_Form}}},
    {.num = 174, .reacts = {{.to = take_Damage_From_Attack, .when = hurts_By_New_Type, .act = take_Type}}},
    {.num = 175,
     .during = under<weather::sun>,
     .every = 1,
     .placed = true,
     .reacts = {{.to = on_Run, .act = share_Sun}}},
    {.num = 176,
     .answers = {{on_Attack_Power_Change, special_And_Burnt, 1.5, 0, shown::quiet}},
     .reacts = {{.to = on_Burn}}},
    {.num = 177, .answers = {{take_Damage_From_Attack, type_Is<FIRE>, 0.5}}},
    {.num = 178, .reacts = {{.to = on_Item_Used, .when = own_Berry, .user = {{heal_Part, 3}}}}},
    {.num = 179,
     .answers = {{on_My_Attack_Type, type_Is<NORMAL>, 0, FAIRY, shown::quiet},
                 {on_Attack_Power_Change, type_Is<NORMAL>, 1.3}}},
    {.num = 180, .during = under<weather::grass>, .answers = {{mod_Defense_2, held, 1.5}}},
    {.num = 181, .guards = {{take_Damage_From_Attack, physical_Hurt, 0.5}}},
    {.num = 183,
     .answers = {{on_My_Attack_Type, type_Is<NORMAL>, 0, ICE, shown::quiet},
                 {on_Attack_Power_Change, type_Is<NORMAL>, 1.3}}},
    {.num = 184, .answers = {{on_Attack_Power_Change, bite, 1.5}}},
    {.num = 185, .answers = {{stat_Change_Amount, drops, 0}}},
    {.num = 186, .reacts = {{.to = on_Item_Used, .when = friend_With_Empty_Hands, .act = hand_Over_Item}}},
    {.num = 188, .answers = {{on_Sleep}}},
    {.num = 189,
     .answers = {{on_My_Attack_Type, type_Is<NORMAL>, 0, FLYING, shown::quiet},
                 {on_Attack_Power_Change, type_Is<NORMAL>, 1.3}}},
    {.num = 190, .answers = {{on_My_Attack, always, 1.25}}},
};

// With less_equal the check is stricter than plain sorting: it fails as soon as a number is less
// than or equal to the one before. Two rows with 27 would pass under less, and the search would
// then find the first and leave the second without use.
static_assert(std::ranges::is_sorted(ability_rows, std::less_equal(), &ability_row::num));
// A new last ability needs its row and a higher LAST_ABILITY together. A number left out in the
// middle is not noticed here; it gets an ability without a row, as 130 does.
static_assert(std::rbegin(ability_rows)->num == LAST_ABILITY);

} // namespace

// The result is not null for any number, so callers get an ability even for one that has no row.
// The caller owns it. The table has static storage, so a row outlives each ability built from it.
std::unique_ptr<ability> ability_Utility::get_Ability(critter& who, int abilityNum) {
    // Gives the first row whose number is not below the one asked for, which need not be the same
    // number: 130 leads to row 131, 0 to row 1, and 191 to the end of the table.
    const auto* row = std::ranges::lower_bound(ability_rows, abilityNum, {}, &ability_row::num);
    // The end must be ruled out first, since there is no row to read there. The second half then
    // turns down the neighbours, such as 131 when 130 was asked for.
    if (row == std::end(ability_rows) || row->num != abilityNum)
        return std::make_unique<ability>(who);
    // Reached just for an exact match, so the ability gets the row that was written for its
    // number.
    return std::make_unique<ability>(who, *row);
}

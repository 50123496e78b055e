/*
 * Fires attacks by number in small battles and checks what becomes of life, stages, ailments,
 * items, records and cooldowns. Most tests share a fixture that is built anew for each of them,
 * with one user and one target in reach. Its use() sees a single throw through from teaching to
 * arrival, while tests that need a certain target or moment call do_Attack themselves and then run
 * the field. Where one case would disturb the next, a loop makes its own field.
 */
#include "arena.h"
#include "attacks/attack_row.h"
#include "attacks/rules.h"
#include "battle/conditions.h"
#include "battle/effects.h"
#include "battle/holds.h"
#include "battle/movement.h"
#include "battle/stages.h"
#include "catalogue/last_numbers.h"
#include "field/field_object.h"
#include "platform/own_folder.h"
#include "practice.h"
#include "root/assets.h"

#include <gmock/gmock.h>

namespace {

/// Fights with the real art: strikes and bites wait for its labels.
struct attacks : testing::Test {
    // The members below are built before this body runs, so the field and both critters exist
    // already, but no attack has been taught yet.
    attacks() { open_Assets(find_Own_Folder("assets")); }

    // The field has to stay first: the two references after it are made from it and point to
    // critters that it hands out.
    practice field;
    critter& user = field.add_Tower(0, 60, field.new_Record(51));
    critter& target = field.add_Standing(60);

    /// Uses the attack once, without a miss, and waits until all that it sent has arrived.
    void use(int number, int updates = 60) {
        user.add_Effect(std::make_unique<effects_CountDown>(user, "sure_hit_count", 1));
        const std::shared_ptr<attack> with = field.teach(user, number);
        // The cooldown starts with the throw, so waiting for it tells that the attack was really
        // used. Three updates are enough for one that is ready and has a target in reach.
        EXPECT_TRUE(field.run_Until([&] { return with->myCooldown > 0; }, 3)) << number;
        // Keeps the attack from being used again while the first throw is still on its way. With 0
        // updates the caller sees the very moment of the throw.
        with->disabled = 1;
        field.run(updates);
    }
    void set_Life(critter& who, int total, int now = 0) {
        who.totalLife = total;
        // A third argument of 0, or none, means full life, so this cannot set a critter to 0.
        who.life = now ? now : total;
    }
};

TEST_F(attacks, exist_by_number) {
    struct settings {
        int number, type, initial, regular, accuracy;
    };
    for (const settings& one : {settings{458, FLYING, 270, 54, 100},
                                {466, FLYING, 234, 36, 100},
                                {185, FLYING, 0, 36, 100},
                                {366, FIGHT, 0, 1800, 100},
                                {168, NORMAL, 0, 27, 100},
                                {698, NORMAL, 150, 486, 100},
                                {284, NORMAL, 0, 54, 30}}) {
        // No user is needed just to read the settings. The initial cooldown is the one a new
        // attack starts with, as in 270 against the regular 54 for number 458.
        const std::shared_ptr<attack> made = attack_Utility::get_Attack(one.number, nullptr);
        EXPECT_EQ(made->num, one.number);
        EXPECT_EQ(made->myType, one.type);
        EXPECT_EQ(made->myCooldown, one.initial);
        EXPECT_EQ(made->regularCooldown, one.regular);
        EXPECT_EQ(made->myAccuracy, one.accuracy);
    }
    // Below the first, past the last, and three gaps in between: each gives a null pointer.
    for (const int none : {-1, 0, 174, 426, 682, LAST_ATTACK + 1})
        EXPECT_FALSE(attack_Utility::get_Attack(none, nullptr)) << none;
    fault_list faults;
    check_Attacks(faults);
    EXPECT_THAT(faults.get(), testing::IsEmpty());
}

// The strengths asked for here run from 0, for what does no harm, to 3.
TEST_F(attacks, show_how_much_they_hurt) {
    // A charm, a stare with a power, a weak sting, a bite, claws that strike several times, a beam, and three kicks.
    const std::pair<int, int> cases[] = {{456, 0}, {30, 0}, {8, 1}, {13, 2}, {46, 2}, {265, 3}, {45, 3}};
    for (const auto& [number, strength] : cases)
        EXPECT_EQ(get_Attack_Strength(number), strength) << number;
}

TEST(attack_strength, calls_nothing_harmless_that_takes_life) {
    open_Assets(find_Own_Folder("assets"));
    for (const attack_row* row : get_Attack_Rows()) {
        // What is rated above 0 may hurt, and scripted ones are left out. The rest must leave
        // their target within 10 points of full life after 100 updates.
        if (row->scripted || get_Attack_Strength(row->num) > 0)
            continue;
        // A new field for each row, so that no ailment or lost life is carried over to the next
        // attack.
        practice field;
        critter& user = field.add_Tower();
        // Ghosts do more with one of theirs than others.
        user.myProfile.set_Types({row->type});
        const critter& target = field.add_Standing();
        field.teach(user, row->num);
        field.run(100);
        constexpr int scratch = 10;
        EXPECT_GE(target.life, target.totalLife - scratch) << row->num;
    }
}

TEST_F(attacks, hit_as_often_as_they_say) {
    struct blows {
        int number, hits;
        /// The player pauses after the first one.
        bool pauses = false;
    };
    for (const auto& [number, hits, pauses] :
         {blows{1, 1}, {45, 3}, {45, 3, true}, {34, 1}, {137, 1}, {313, 2}, {69, 4}, {193, 2}}) {
        // So much life that nobody faints before the last blow.
        set_Life(target, 100000);
        int count = 0;
        int last = target.life;
        user.add_Effect(std::make_unique<effects_CountDown>(user, "sure_hit_count", 1));
        const std::shared_ptr<attack> with = field.teach(user, number);
        for (int i = 0; i < 80; ++i) {
            field.run(1);
            // From here on only the blows of the first use can still land, or a quick attack would
            // be counted twice within the 80 updates.
            if (with->myCooldown > 0)
                with->disabled = 1;
            // Counts the updates in which life fell, so two blows in one update would count as
            // one.
            count += target.life < last;
            // True only in the update of the first blow, because last still holds the life from
            // before it. The pause must not swallow the two kicks that follow.
            if (pauses && count == 1 && target.life < last)
                field.pause(30);
            last = target.life;
        }
        EXPECT_EQ(count, hits) << number;
    }
}

TEST_F(attacks, take_as_long_as_their_user_is_quick_afterwards) {
    struct length {
        int number, own, of_Target, updates;
        int ability = 0;
    };
    for (const length& one : {length{145, 0, 0, 720},
                              {485, 0, 0, 86},
                              {221, 2, 0, 900},
                              {221, -2, 0, 900},
                              {644, 0, 2, 432},
                              {644, 0, -2, 864},
                              {304, 0, 0, 576},
                              {591, -2, 0, 1636},
                              // Whoever gets its own paralysis back is slowed down in the middle of its cooldown.
                              {23, 0, 0, 378, 94}}) {
        practice ground;
        critter& quick = ground.add_Tower(0, 60, ground.new_Record(51));
        critter& other = ground.add_Standing(60);
        // Stages and ability are set before the attack is taught, so they are in force when the
        // cooldown is worked out. For 644 the target's stage decides, 432 at +2 and twice that at
        // -2, while 221 takes 900 whether its user is at +2 or -2.
        new_Attack(quick)->do_Change_Speed(quick, one.own);
        new_Attack(other)->do_Change_Speed(other, one.of_Target);
        ground.give_Ability(other, one.ability);
        const std::shared_ptr<attack> with = ground.teach(quick, one.number);
        // Some attacks start with a cooldown of their own, hence the long wait.
        ground.run_Until([&] { return with->myCooldown > 0; }, 300);
        EXPECT_EQ(with->myCooldown, one.updates) << one.number;
    }
    // Paralysis that comes back from the target slows a cooldown that has begun already.
    field.give_Ability(target, 94);
    const std::shared_ptr<attack> shock = field.teach(user, 219);
    shock->set_Secondary_Chance(100);
    shock->do_Attack(&target);
    // No update runs after the throw, so the paralysis has come back and lengthened the cooldown
    // within do_Attack itself.
    EXPECT_EQ(shock->myCooldown, 378);
}

TEST_F(attacks, of_a_fixed_kind_do_not_ask_the_formula) {
    set_Life(target, 1000);
    use(29);
    // The amounts are fixed: 40 from 1000, then 20 more. The same 20 become nothing once the
    // target is a ghost.
    EXPECT_EQ(target.life, 960);
    use(231);
    EXPECT_EQ(target.life, 940);
    target.myProfile.set_Types({GHOST});
    use(231);
    EXPECT_EQ(target.life, 940);
    set_Life(user, 300, 100);
    target.myProfile.set_Types({NORMAL});
    use(136);
    // Takes 50 from 940 while the user has 100 of its 300 life left. The next attack ends the
    // remaining 890 at once.
    EXPECT_EQ(target.life, 890);
    use(275);
    EXPECT_FALSE(target.alive);
}

TEST_F(attacks, that_could_do_nothing_stay_ready_and_look_for_nobody_else) {
    critter& behind = field.add_Standing(40);
    behind.add_Effect(std::make_unique<effects_Sleep>(behind, 1000));
    // Nor do they ask how well they would do.
    field.give_Ability(target, 136);
    target.myProfile.set_Types({GHOST});
    field.teach(user, 254);
    field.run(1);
    // Not even the name of ability 136 may appear, as nobody was attacked.
    EXPECT_TRUE(target.get_Effect_List().empty());
    const std::shared_ptr<attack> dream = field.teach(user, 309);
    field.run(100);
    // Number 309 needs a sleeper. The one behind sleeps, but the attack stays with its awake
    // target and keeps its cooldown at 0 instead of turning to the other.
    EXPECT_EQ(dream->myCooldown, 0);
    EXPECT_TRUE(user.get_Effect_List().empty()) << "something flickers";
    EXPECT_EQ(behind.life, behind.totalLife);
    target.add_Effect(std::make_unique<effects_Sleep>(target, 100));
    field.run(1);
    EXPECT_GT(dream->myCooldown, 0);

    // A miss costs them as much as any other.
    target.myProfile.set_Level(60);
    const std::shared_ptr<attack> blade = field.teach(user, 284);
    EXPECT_TRUE(field.run_Until([&] { return blade->myCooldown > 0; }, 100));
    // Number 284 has an accuracy of 30. The target outlives it, yet the cooldown has begun, so a
    // miss is paid for where a useless attack is not.
    EXPECT_TRUE(target.alive);
}

TEST_F(attacks, that_wait_shake_their_user_and_heap_nothing_up) {
    for (const auto& [number, mark, shakes] :
         {std::tuple{187, "flying_grounded", true}, {577, "lock_trap", true}, {676, "moves_electrified", false}}) {
        target.add_Effect(std::make_unique<effects_stamp>(target, mark));
        field.teach(user, number);
        bool shook = false;
        for (int i = 0; i < 30; ++i) {
            field.run(1);
            // A shake may be over before the loop ends, so it is noted in every update.
            shook |= user.find_Effect<effects_Quick_Shake>() != nullptr;
            // Waiting goes on for 30 updates, and each new shake has to replace the last one
            // instead of joining it.
            EXPECT_LE(user.get_Effect_List().size(), 1);
        }
        EXPECT_EQ(shook, shakes) << number;
        // Clears what the last attack left on the user, or the next case would see its shake.
        user.end_All_Effects();
    }
}

TEST_F(attacks, of_a_spider_look_for_whoever_is_in_its_web) {
    critter& webbed = field.add_Standing(40);
    // The one in the web stands apart from the fixture's target, which must come away unhurt
    // although it is in reach too.
    webbed.add_Effect(std::make_unique<effects_Trap_Critter>(webbed, &user, "web_trap"));
    use(516);
    EXPECT_LT(webbed.life, webbed.totalLife);
    EXPECT_EQ(target.life, target.totalLife);
}

TEST_F(attacks, that_nobody_needs_do_not_spare_the_confused) {
    target.add_Effect(std::make_unique<effects_stamp>(target, "flying_grounded"));
    user.add_Effect(std::make_unique<effects_Confusion>(user, 10, 1000, nullptr, 1));
    field.teach(user, 187);
    // On a grounded target 187 has nothing to do and would wait. The confusion still has to make
    // the user hurt itself, so it must be asked before the attack is given up.
    EXPECT_TRUE(field.run_Until([&] { return user.life < user.totalLife; }, 100));
}

TEST_F(attacks, earn_by_whom_they_aim_at) {
    struct aimed {
        int number;
        bool target, other;
    };
    critter& other = field.add_Standing(80);
    for (const aimed& one : {aimed{678, true, false}, {193, true, true}, {686, true, true}}) {
        for (critter* who : {&target, &other}) {
            set_Life(*who, 100000);
            // Whoever was hit stays in this list, so it is emptied before each attack. Otherwise
            // the second case would pass on the hits of the first.
            who->hit_Me_List.clear();
        }
        use(one.number);
        // Number 678 counts only for the one it aims at. The other two count for both critters.
        EXPECT_EQ(target.check_If_He_Hit_Me(user), one.target) << one.number;
        EXPECT_EQ(other.check_If_He_Hit_Me(user), one.other) << one.number;
    }
}

TEST_F(attacks, grow_whenever_somebody_asks) {
    const std::pair<int, std::vector<int>> cases[] = {{435, {40, 80, 120, 160, 200, 40}},
                                                      {487, {60, 120, 240, 480, 960, 60}},
                                                      {68, {60, 90, 120, 150, 180, 60}},
                                                      {333, {40, 40, 50, 60, 80, 200, 40}},
                                                      {528, {10, 20, 30, 10}}};
    user.add_Effect(std::make_unique<effects_stamp>(user, "curled_up"));
    for (const auto& [number, powers] : cases) {
        const std::shared_ptr<attack> with = field.teach(user, number);
        // Asking is what makes the power grow, so get_Move_Power is called exactly once for each
        // expected value. Number 528 gives 10, 20, 30 and then starts again at 10.
        for (const int power : powers)
            EXPECT_EQ(with->get_Move_Power(), power) << number;
    }
    // Who strikes first with somebody else's has asked once.
    target.myProfile.move1 = 528;
    row_attack first(*find_Attack_Row(350), &user);
    // The borrowed 528 was asked once while being chosen, which used up its 10, so the next answer
    // is 20.
    EXPECT_EQ(stronger_Attack_Of_Target(first, target)->get_Move_Power(), 20);
}

TEST_F(attacks, feed_whoever_lives_on_them) {
    field.give_Ability(target, 96);
    // Only what flies to it leaves it well.
    for (const int number : {219, 232, 336}) {
        set_Life(target, 1000, 100);
        const std::shared_ptr<attack> with = field.teach(user, number);
        // With a certain side effect the status check no longer depends on luck.
        with->set_Secondary_Chance(100);
        // Only the direct throw below may count, not one that the user would make by itself during
        // the 60 updates.
        with->disabled = 1;
        with->do_Attack(&target);
        field.run(60);
        EXPECT_GT(target.life, 100) << number;
        EXPECT_EQ(take_Status(target).make, number == 232 ? nullptr : paralyze) << number;
    }
    // Poison that heals comes from the floor as often as any other.
    field.give_Ability(target, 157);
    use(94, 100);
    // One healing effect after 100 updates: stepping on the floor again must not add a second.
    EXPECT_EQ(target.check_Effects<effects_Interval_Healing>("poison").size(), 1);
}

TEST_F(attacks, that_cure_hurt_whoever_is_well_again) {
    // Only then is the target faster than its attacker, who strikes harder for that.
    field.give_Ability(user, 108);
    // A critical hit would make the two amounts below differ by chance.
    user.myProfile.crit_Chance = 0;
    target.myProfile.speed = 80;
    set_Life(target, 1000);
    // Worked out while the target is still well, with the power that 540 has against the ill. The
    // blow has to match it exactly, so the cure must come before the damage is reckoned.
    const int well = field.teach(user, 540)->get_Damage(target, {.movePower = 120});
    new_Attack(user)->do_Paralyze(target, 100, false);
    use(540);
    EXPECT_EQ(target.life, 1000 - well);
    EXPECT_FALSE(attack::have_Status(target));
}

TEST_F(attacks, that_hand_over_an_ailment_care_for_no_type) {
    target.myProfile.set_Types({DARK});
    for (const change& ail : {change{burn}, {poison}, {paralyze}, {put_To_Sleep}, {freeze}}) {
        // The user has to be ill before it can hand anything on, and the test stops here if it is
        // not. Afterwards the user is well and the target has that same ailment, whichever of the
        // five it was.
        ASSERT_TRUE(ail(*new_Attack(user), user));
        field.teach(user, 436)->do_Attack(&target);
        EXPECT_FALSE(is_Ill(user));
        EXPECT_EQ(take_Status(target).make, ail.make);
    }
}

TEST_F(attacks, keep_the_chance_with_which_they_were_sent) {
    set_Life(target, 1000);
    const std::shared_ptr<attack> slow = field.teach(user, 226);
    slow->do_Attack(&target);
    // The shot is still in the air when its chance falls to 0. It lowers speed by one stage all
    // the same, as the chance was fixed at the throw.
    slow->set_Secondary_Chance(0);
    field.run(60);
    EXPECT_EQ(target.get_Stage(STAT_SPEED), -1);
}

TEST_F(attacks, lose_their_side_effects_to_an_ability_with_the_first_damage) {
    field.give_Ability(user, 29);
    use(226);
    // Without ability 29 the same attack lowers speed. Putting to sleep by 340 is no side effect
    // of a blow and still works.
    EXPECT_EQ(target.get_Stage(STAT_SPEED), 0);
    use(340);
    EXPECT_TRUE(target.find_Effect<effects_Sleep>());
}

TEST_F(attacks, drain_and_cost_their_user) {
    set_Life(target, 1000);
    set_Life(user, 1000, 500);
    use(54);
    const int taken = 1000 - target.life;
    // Half of what was taken comes back, rounded down: 101 would give 50.
    EXPECT_EQ(user.life, 500 + taken / 2);
    // Who drinks from this one is poisoned by it, whatever becomes of its ability after the throw.
    field.give_Ability(target, 103);
    const int before = user.life;
    attack_Utility::get_Attack(54, &user)->do_Attack(&target);
    // The ability goes while the drain is under way. The loss of life below shows that it was
    // asked at the throw.
    field.give_Ability(target, 0);
    field.run(60);
    EXPECT_LT(user.life, before);
    field.give_Ability(target, 103);
    // Of those in a beam only the one that it is aimed at decides.
    critter& behind = field.add_Standing(120);
    const int sick = user.life;
    attack_Utility::get_Attack(555, &user)->do_Attack(&behind);
    field.run(20);
    EXPECT_GT(user.life, sick);
    // Takes the second target away, so that the uses below aim at the first one again.
    behind.inPlay = false;
    // But not by this one, which drinks even what a shield keeps back, or what the target lives on.
    target.add_Effect(std::make_unique<effects_Protect>(target));
    for (const int ability : {103, 96}) {
        field.give_Ability(target, ability);
        const int thirsty = user.life;
        use(666);
        EXPECT_GT(user.life, thirsty) << ability;
    }

    critter& other = field.add_Standing();
    // Far out of reach, to show that 238 takes life wherever somebody stands, its user's included.
    other.x = 2000;
    set_Life(other, 10);
    use(238);
    EXPECT_FALSE(other.alive);
    EXPECT_FALSE(user.alive);
}

TEST_F(attacks, leave_only_a_shadow_of_who_is_on_the_way) {
    // Also of those that change first and then dash.
    for (const auto& [number, alpha] : {std::pair{1, 0.2}, {40, 0.2}, {556, 0.1}}) {
        // Returning at the throw leaves the user in the middle of its dash. After 60 updates it
        // must be fully visible again.
        use(number, 0);
        EXPECT_EQ(user.myGfx->alpha, alpha) << number;
        field.run(60);
        EXPECT_EQ(user.myGfx->alpha, 1) << number;
    }
}

TEST_F(attacks, of_a_blast_wait_for_nobody) {
    // With the only target out of play the blast still goes off and costs its user its life.
    target.inPlay = false;
    use(144);
    EXPECT_FALSE(user.alive);
}

TEST_F(attacks, of_a_blast_cost_their_user_its_life_only_once) {
    target.add_Effect(std::make_unique<effects_stamp>(target, "return_damage_any"));
    use(144);
    ASSERT_FALSE(user.alive);
    // The damage that the target sends back may arrive later. It must not charge the price a
    // second time to a user who has been revived.
    user.revive(1);
    field.run(60);
    EXPECT_TRUE(user.alive);
}

TEST_F(attacks, count_what_their_user_carries) {
    struct load {
        int number, item, power;
    };
    constexpr int candle = 17;
    for (const load& one : {load{162, 0, 110}, {162, candle, 55}, {494, 0, 100}, {494, candle, 10}, {494, 25, 50}}) {
        practice ground;
        critter& who = ground.add_Tower();
        // Item 0 stands for empty hands. The candle halves 162 from 110 to 55 and brings 494 down
        // from 100 to 10.
        who.add_Held_Item(who.find_Held_Item(one.item));
        EXPECT_EQ(ground.teach(who, one.number)->get_Move_Power(), one.power) << one.number << " with " << one.item;
    }
}

TEST_F(attacks, of_a_plate_keep_its_type_from_the_second_blow_on) {
    constexpr int sea = 136;
    target.myProfile.set_Types({FIRE});
    user.add_Held_Item(user.find_Held_Item(sea));
    const std::shared_ptr<attack> with = field.teach(user, 675);
    const auto strike = [&] {
        // The type is settled by get_Damage, so it can be read only afterwards. The first blow
        // still has type 1 and the second has 2.
        with->get_Damage(target);
        return with->attackType;
    };
    EXPECT_EQ(strike(), 1);
    EXPECT_EQ(strike(), 2);
    user.remove_Held_Item(*user.get_Held_Item());
    // Losing the plate changes nothing any more: the type once taken stays with the attack.
    EXPECT_EQ(strike(), 2);
}

TEST_F(attacks, bind_until_the_binder_is_gone) {
    set_Life(target, 1000);
    use(198, 40);
    EXPECT_EQ(target.trapped, 1);
    EXPECT_LT(target.life, 1000);
    user.inPlay = false;
    // Read before the next update, so that not even one more bite of the binding is allowed once
    // the binder has left.
    const int left = target.life;
    field.run(100);
    EXPECT_EQ(target.trapped, 0);
    EXPECT_EQ(target.life, left);
}

TEST_F(attacks, trap_a_user_who_gets_them_back_until_the_other_one_is_gone) {
    target.add_Effect(std::make_unique<effects_stamp>(target, "status_bounce"));
    use(513);
    // The trap went back to its sender, so now the target is the one who holds it, and the user is
    // free one update after the target leaves.
    EXPECT_EQ(user.trapped, 1);
    target.inPlay = false;
    field.run(1);
    EXPECT_EQ(user.trapped, 0);
}

TEST(traps, let_go_on_the_bench_where_they_would_never_end_there) {
    for (const auto& [number, letsGo] : {std::pair{513, false}, {198, true}}) {
        arena field;
        critter& held = field.place(1);
        critter& trapper = field.add_Standing();
        attack_Utility::get_Attack(number, &trapper)->do_Attack(&held);
        field.run(40);
        // A trapped critter cannot change its spot, but it can be sent to the bench. There 198
        // lets go, while 513 holds on until the trapper is out of play.
        EXPECT_FALSE(field.move_To_Spot(held, 2)) << number;
        field.send_To_Bench(held);
        EXPECT_EQ(field.move_To_Spot(held, 2), letsGo) << number;
        trapper.inPlay = false;
        field.run(1);
        // After 198 the critter is on spot 2 already, and the second move is not tried.
        EXPECT_TRUE(held.inPlay || field.move_To_Spot(held, 2)) << number;
    }
}

TEST_F(attacks, that_were_learned_in_battle_rest_until_they_are_chosen) {
    constexpr int learner = 560;
    constexpr int blow = 1;
    target.myProfile.move1 = blow;
    user.myProfile.move1 = learner;
    field.teach(user, learner);
    field.run(200);
    EXPECT_EQ(user.get_Attack(1)->num, blow);
    // The new attack lies in slot 1, but 200 updates pass without a blow. It is used only after
    // select_Attack.
    EXPECT_EQ(target.life, target.totalLife);
    EXPECT_TRUE(user.select_Attack(1));
    EXPECT_TRUE(field.run_Until([&] { return target.life < target.totalLife; }, 200));
}

TEST_F(attacks, bring_somebody_down_once_for_each_rock) {
    critter& other = field.add_Tower(0, -60);
    field.teach(user, 90);
    field.teach(other, 90);
    field.run(20);
    // Two throwers leave two stamps. A second rock does not merge with the first, so each can end
    // by itself.
    EXPECT_EQ(target.check_Effects<effects_stamp>("knocked_down").size(), 2);
}

TEST_F(attacks, trade_and_give_items_for_good) {
    // Gives the item in the hand and the one in the record, with 0 for none. Both must agree when
    // a change is for good.
    const auto get_Items = [](const critter& who) {
        return std::pair{who.get_Held_Item() ? who.get_Held_Item()->myNum : 0, who.myProfile.get_HeldItem()};
    };
    constexpr int berry = 11;
    user.add_Held_Item(user.find_Held_Item(36));
    target.add_Held_Item(target.find_Held_Item(berry));
    use(502);
    EXPECT_EQ(get_Items(user), std::pair(berry, berry));
    EXPECT_TRUE(target.get_Held_Item()->dropped);
    use(502);
    // The target holds only a dropped item now, so a second trade must leave the user with its
    // berry.
    EXPECT_EQ(get_Items(user), std::pair(berry, berry)) << "for nothing";

    critter& other = field.add_Standing(70);
    critter& friendly = field.add_Tower(20, 60);
    friendly.add_Held_Item(friendly.find_Held_Item(37));
    attack_Utility::get_Attack(492, &friendly)->do_Attack(&other);
    field.run(60);
    EXPECT_EQ(get_Items(friendly), std::pair(0, 0));
    EXPECT_EQ(get_Items(other), std::pair(37, 37));
    critter& thief = field.add_Tower(40, 60);
    attack_Utility::get_Attack(632, &thief)->do_Attack(&other);
    field.run(60);
    // The record follows the theft here, since neither side is marked as yours. The old holder's
    // record has to be emptied with it.
    EXPECT_EQ(get_Items(thief), std::pair(37, 37));
    EXPECT_EQ(other.myProfile.get_HeldItem(), 0) << "there would be two of it";
}

TEST_F(attacks, steal_by_knocking_off) {
    target.add_Held_Item(target.find_Held_Item(39));
    use(632);
    EXPECT_EQ(user.get_Held_Item()->myNum, 39);
    // The robbed one keeps a dropped item in its place while the thief holds one that works.
    EXPECT_TRUE(target.get_Held_Item()->dropped);

    // Whoever is caught after a theft brings no second one.
    for (const bool isRobbed : {false, true}) {
        critter& friendly = field.add_Tower(20, 60);
        friendly.myProfile.yourCritter = true;
        critter& enemy = field.add_Standing(70);
        critter& owner = isRobbed ? friendly : enemy;
        critter& thief = isRobbed ? enemy : friendly;
        owner.add_Held_Item(owner.find_Held_Item(39));
        ASSERT_TRUE(owner.get_Held_Item()->go_To(thief));
        EXPECT_EQ(thief.get_Held_Item()->myNum, 39);
        // Whichever of the two was robbed, the friendly critter's record ends with the item and
        // the enemy's with none, so catching that enemy yields no copy.
        EXPECT_EQ(friendly.myProfile.get_HeldItem(), 39) << isRobbed;
        EXPECT_EQ(enemy.myProfile.get_HeldItem(), 0) << isRobbed;
    }
}

TEST_F(attacks, knock_off_what_is_held_on_arrival_where_they_saw_a_berry_at_the_throw) {
    constexpr int berry = 11;
    constexpr int scarf = 39;
    for (const auto& [before, after] : {std::pair{berry, scarf}, {scarf, berry}}) {
        practice ground;
        critter& who = ground.add_Standing(60);
        who.add_Held_Item(who.find_Held_Item(before));
        ground.teach(ground.add_Tower(), 353);
        ground.run(1);
        // The item is exchanged while the attack is on its way. With a berry seen at the throw the
        // scarf is knocked off, but with a scarf seen first the berry stays.
        who.remove_Held_Item(*who.get_Held_Item());
        who.add_Held_Item(who.find_Held_Item(after));
        ground.run(30);
        EXPECT_EQ(who.get_Held_Item()->dropped, before == berry);
    }
}

TEST_F(attacks, strike_on_when_their_user_is_called_back) {
    // A dash, a volley and a beam, with the second of its pulses.
    for (const int number : {1, 29, 193}) {
        const auto get_Damage = [number](int staysFor) {
            practice ground;
            critter& who = ground.add_Tower(0, 60);
            critter& enemy = ground.add_Standing(60);
            enemy.totalLife = enemy.life = 1000;
            // Longer than the 120 updates that the longest run takes, so both runs compare a
            // single use.
            ground.teach(who, number)->regularCooldown = 1000;
            ground.run(staysFor);
            ground.send_To_Bench(who);
            ground.run(60);
            return 1000 - enemy.life;
        };
        EXPECT_GT(get_Damage(60), 0) << number;
        // Called back after 2 updates or only after 60, the user must have done the same damage in
        // the end. The line above makes sure that it was not 0 both times.
        EXPECT_EQ(get_Damage(2), get_Damage(60)) << number;
    }
}

TEST_F(attacks, cost_nothing_when_their_user_is_caught) {
    field.teach(user, 320);
    field.run(2);
    // The user must be halfway through the attack when it is caught, or the test would prove
    // nothing.
    ASSERT_LT(user.myGfx->alpha, 1);
    field.catch_Enemy(user);
    EXPECT_THAT(field.fainted, testing::IsEmpty());
}

TEST_F(attacks, exchange_and_turn_stages) {
    new_Attack(user)->do_Change_Attack(user, 3);
    new_Attack(target)->do_Change_Attack(target, -2);
    use(259);
    // The stages 3 and -2 change places. Number 673 then turns the target's 3 into -3.
    EXPECT_EQ(user.get_Stage(STAT_ATTACK), -2);
    EXPECT_EQ(target.get_Stage(STAT_ATTACK), 3);
    use(673);
    EXPECT_EQ(target.get_Stage(STAT_ATTACK), -3);
}

TEST_F(attacks, that_break_walls_leave_none_to_be_seen) {
    for (const int wall : {146, 212})
        field.teach(target, wall)->do_Attack(nullptr);
    // The target would put up its last wall again after 270 had broken it.
    target.myAttack->disabled = 1;
    use(270);
    EXPECT_FALSE(target.find_Effect<effects_simple_ani>());
}

TEST_F(attacks, hang_one_thread_more_on_their_target_with_each_stage) {
    const std::shared_ptr<attack> with = field.teach(user, 7);
    const auto count_Threads = [&] {
        return std::ranges::count_if(target.get_Stack(STAT_SPEED)->get_Stacking_Effects(), [](const auto& one) {
            // Threads that were taken away may still be in the list, marked as removed, and must
            // not be counted.
            return !one->removed && one->myType.starts_with("stackGfx_");
        });
    };
    for (int uses = 1; uses <= 3; ++uses) {
        with->do_Attack(&target);
        EXPECT_EQ(count_Threads(), uses);
    }
    with->do_Change_Speed(target, 1);
    // Raising speed by one stage takes one of the three threads off again.
    EXPECT_EQ(count_Threads(), 2);
}

TEST_F(attacks, borrow_each_other_only_so_deep) {
    user.myProfile.move1 = 637;
    critter& ally = field.add_Tower(-40, 60);
    ally.myProfile.move1 = 78;
    // The three borrow in a circle: 637 takes from the ally, whose 78 takes from the target, whose
    // 637 begins anew. Without a limit this would never return.
    target.myProfile.move1 = 637;
    set_Life(target, 1000);
    use(637);
    EXPECT_TRUE(target.alive);
}

TEST_F(attacks, leave_a_curl_to_whoever_knows_them_not_to_borrowers) {
    field.add_Tower(-40, 60).myProfile.move1 = 25;
    for (const int number : {637, 25}) {
        use(number);
        // Only the one who uses 25 itself gets the stamp. Defense rises both times, which makes
        // the 2 below.
        EXPECT_EQ(user.find_Effect<effects_stamp>("curled_up") != nullptr, number == 25);
    }
    EXPECT_EQ(user.get_Stage(STAT_DEFENSE), 2);
}

TEST_F(attacks, of_sleepers_are_of_no_use_to_the_wakeful) {
    user.attack2 = attack_Utility::get_Attack(1, &user);
    const int before = target.life;
    for (const int number : {341, 342}) {
        target.myProfile.move1 = number;
        use(78);
        // Number 78 borrows what the target knows. Those two work only for a sleeping user, as the
        // last use shows.
        EXPECT_EQ(target.life, before) << number;
    }
    user.add_Effect(std::make_unique<effects_Sleep>(user, 100));
    use(342);
    EXPECT_LT(target.life, before);
}

TEST_F(attacks, that_cost_life_cost_a_borrower_none_when_they_do_nothing) {
    set_Life(user, 1000, 400);
    target.myProfile.move1 = 152;
    use(78);
    // The borrowed attack achieved nothing, so its price of life is not taken and the 400 stay.
    EXPECT_EQ(user.life, 400);
}

/// A place whose party stands on spots, numbered in the order of coming.
struct spots : practice {
    int get_Spot_Number(const critter& who) const override {
        const auto found = std::ranges::find(towerList, &who);
        // The position in the list plus one, so the second to come stands on spot 2. Whoever is
        // not in the party gets 0.
        return found == towerList.end() ? 0 : static_cast<int>(found - towerList.begin()) + 1;
    }
};

TEST_F(attacks, that_cross_the_field_hit_in_full_then_a_quarter_then_not_at_all) {
    // These two hide the fixture's pair of the same names, which takes no part in the count.
    critter& user = field.add_Tower(0, 0);
    critter& target = field.add_Standing(100);
    target.totalLife = target.life = 1000000;
    field.teach(user, 332)->disabled = 1;
    user.myAttack->do_Attack(&target);
    auto& shot = dynamic_cast<path_effect_object&>(*field.pathEffectList.at(0));
    // Slowed down so that the blows fall into different updates and are listed one by one.
    shot.speed = 1;
    std::vector<int> hits;
    for (int i = 0; i < 300; ++i) {
        const int before = target.life;
        field.run(1);
        if (target.life != before)
            hits.push_back(before - target.life);
    }
    ASSERT_EQ(hits.size(), 2);
    EXPECT_LT(hits[1], hits[0] / 2);
    // In 500 more updates life must stay at what the first two blows have left.
    EXPECT_FALSE(field.run_Until([&] { return target.life != 1000000 - hits[0] - hits[1]; }, 500));
}

TEST_F(attacks, that_cross_the_field_count_for_each_friend_who_has_them) {
    const auto get_Damage = [](int friends) {
        practice ground;
        critter& enemy = ground.add_Standing(80);
        enemy.totalLife = enemy.life = 100000;
        // The cooldowns start 13 updates apart, so two friends do not throw in the same moment.
        // Together they must do clearly more than one, though not exactly double.
        for (int i = 0; i < friends; ++i)
            ground.teach(ground.add_Tower(0, 20), 421)->myCooldown = 13 * i;
        ground.run(600);
        return enemy.totalLife - enemy.life;
    };
    EXPECT_GT(get_Damage(2), 1.6 * get_Damage(1));
}

TEST_F(attacks, of_a_scene_can_be_borrowed) {
    critter& plain = field.add_Standing(20);
    plain.myProfile.moveSelected = 1;
    // A bite, and gusts that cross the field.
    for (const int number : {693, 460}) {
        plain.life = plain.totalLife;
        plain.myProfile.move1 = number;
        // The owner knows the attack but cannot use it, so the life it loses comes from the user
        // who borrowed it.
        field.teach(plain, number)->disabled = 1;
        field.teach(user, 78)->do_Attack(&plain);
        EXPECT_TRUE(field.run_Until([&] { return plain.life < plain.totalLife; }, 300)) << number;
    }
}

TEST_F(attacks, are_its_own_again_when_the_first_of_two_copies_ends) {
    critter& other = field.add_Standing(0);
    critter& plain = field.add_Standing(20);
    user.myProfile.move1 = 7;
    other.myProfile.move1 = 697;
    plain.myProfile.move1 = 2;
    user.add_Effect(new_Timer(user, 10, std::make_unique<effects_transform>(user, plain)));
    EXPECT_EQ(user.myProfile.tmove1, 2);
    user.add_Effect(new_Timer(user, 5, std::make_unique<effects_transform>(user, other)));
    EXPECT_EQ(user.attack1->num, 697);
    // The second copy ends after 5 updates, while the first still has 3 to go. The user must be
    // itself again already, and the end of the first must not change that.
    field.run(7);
    EXPECT_FALSE(user.myProfile.transformed);
    field.run(5);
    EXPECT_FALSE(user.myProfile.transformed);
}

TEST_F(attacks, haunt_whoever_changes_its_type_as_well) {
    constexpr int haunting = 680;
    constexpr int takesTypes = 174;
    field.give_Ability(target, takesTypes);
    use(haunting);
    EXPECT_THAT(target.myProfile.get_Type_List(), testing::ElementsAre(NORMAL, GHOST));
    field.arm(user, WATER, 10).do_Attack(&target);
    field.run(1);
    // Ability 174 replaces the whole list with the type of the blow, the added GHOST included. The
    // effect behind it remains.
    EXPECT_THAT(target.myProfile.get_Type_List(), testing::ElementsAre(WATER));
    EXPECT_NE(target.find_Effect<effects>("type_added_ghost"), nullptr);
}

TEST_F(attacks, haunt_a_resting_bird_that_flies_again) {
    constexpr int resting = 158;
    constexpr int haunting = 680;
    target.myProfile.set_Types({NORMAL, FLYING});
    set_Life(target, 1000, 500);
    field.teach(target, resting);
    field.run(2);
    target.myAttack->disabled = 1;
    use(haunting);
    // While resting, FLYING is replaced by NORMAL in its own place. It comes back there after the
    // rest, and the GHOST added meanwhile is kept.
    EXPECT_THAT(target.myProfile.get_Type_List(), testing::ElementsAre(NORMAL, NORMAL, GHOST));
    field.run(180);
    EXPECT_THAT(target.myProfile.get_Type_List(), testing::ElementsAre(NORMAL, FLYING, GHOST));
}

TEST_F(attacks, that_change_an_ability_spare_whoever_is_sending_one) {
    constexpr int wakeful = 31;
    const auto throw_At = [](critter& from, critter& to) { attack_Utility::get_Attack(149, &from)->do_Attack(&to); };
    throw_At(user, target);
    // Both throws are made before any update. The target is changed on arrival, but the user is
    // spared because it has sent one itself. A later throw does change it.
    throw_At(target, user);
    field.run(60);
    EXPECT_EQ(target.myAbility->get_Num(), wakeful);
    EXPECT_NE(user.myAbility->get_Num(), wakeful);
    throw_At(target, user);
    field.run(60);
    EXPECT_EQ(user.myAbility->get_Num(), wakeful);
}

TEST_F(attacks, of_a_thief_spare_the_candies_of_its_own_side) {
    arena ground;
    critter& copy = ground.place(1);
    critter& thief = ground.add_Standing(0);
    attack_Utility::get_Attack(697, &copy)->do_Attack(nullptr);
    // On the party's side nothing is sent out. The same attack from an enemy puts one object on
    // the field.
    EXPECT_TRUE(ground.pathEffectList.empty());
    attack_Utility::get_Attack(697, &thief)->do_Attack(nullptr);
    EXPECT_EQ(ground.pathEffectList.size(), 1);
}

TEST(story_attacks, strike_at_spots) {
    open_Assets(find_Own_Folder("assets"));
    spots field;
    critter& boss = field.add_Standing(0);
    critter& placed = field.add_Tower(0, 60);
    critter& away = field.add_Tower(0, 300);
    boss.totalLife = boss.life = 100000;
    boss.myProfile.canAttackTowers = true;

    field.teach(boss, 559);
    field.run(80);
    // The strike needs more than 80 updates and has landed by 100. It reaches the nearer spot and
    // leaves the one at y = 300 alone.
    EXPECT_TRUE(placed.alive);
    field.run(20);
    EXPECT_FALSE(placed.alive);
    EXPECT_TRUE(away.alive);

    // Only the ball frees whom the fire holds.
    away.totalLife = away.life = 100000;
    field.teach(boss, 488);
    field.run(20);
    EXPECT_EQ(away.trapped, 1);
    // After 20 updates the fire only holds. The damage comes later, together with the release.
    EXPECT_EQ(away.life, 100000);
    field.run(140);
    EXPECT_LT(away.life, 100000);
    EXPECT_EQ(away.trapped, 0);
}

TEST_F(attacks, of_the_same_seed_fight_the_same_battle) {
    const auto fight = [] {
        practice ground(77);
        critter& one = ground.add_Tower(0, 60);
        critter& two = ground.add_Standing(40);
        one.life = one.totalLife = two.life = two.totalLife = 3000;
        ground.teach(one, 61);
        ground.run(600);
        // The state of the dice is compared as well, as it shows a differing number of draws even
        // where life happens to agree.
        return std::pair{two.life, Rndm::currentSeed()};
    };
    EXPECT_EQ(fight(), fight());
}

} // namespace

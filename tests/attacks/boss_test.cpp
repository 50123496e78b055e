/*
 * Runs scripted attacks on a simulated field, update by update, and checks at which update they
 * mark, throw, strike or change somebody. The fixture sets up a field with two placed critters; a
 * test adds a boss with an attack number, advances the field with run, and reads life, stages,
 * effects and the field's path effects. Many moments are pinned by checking just before and again
 * one update later, so the counts in a test add up and changing one shifts what follows. Tests
 * that need spots or roads use an arena instead. The closing test runs each scripted attack under
 * random disturbance.
 */
#include "arena.h"
#include "attacks/attack_row.h"
#include "battle/conditions.h"
#include "battle/holds.h"
#include "field/field_object.h"

#include <map>
#include <set>

#include <gmock/gmock.h>

namespace {

/// A boss that stands at the start of the path, and two placed critters some way off.
class bosses : public testing::Test {
protected:
    critter& add_Boss(int number) {
        critter& who = field.add_Standing();
        who.totalLife = who.life = 1000;
        who.myProfile.canAttackTowers = true;
        field.teach(who, number);
        return who;
    }
    int lost(const critter& who) const { return who.totalLife - who.life; }
    // Looks for the picture effect named lockName. Being static, it can be called from lambdas
    // without captures, which have_three_kinds_of_time stores as plain function pointers.
    static bool is_Marked(const critter* who) { return who->find_Effect<effects_simple_ani>("lockName") != nullptr; }

    practice field{3};
    critter_Tower& one = field.add_Tower(200, 0);
    critter_Tower& two = field.add_Tower(0, 200);
};

TEST_F(bosses, mark_somebody_and_sting_it_where_it_stands) {
    add_Boss(692);
    field.run(180);
    EXPECT_FALSE(is_Marked(&one) || is_Marked(&two));
    field.run(1);
    ASSERT_NE(is_Marked(&one), is_Marked(&two));
    critter& victim = is_Marked(&one) ? one : two;
    critter& other = is_Marked(&one) ? two : one;
    field.run(200);
    EXPECT_TRUE(is_Marked(&victim));
    ASSERT_TRUE(field.run_Until([&] { return lost(victim) > 0; }, 200));
    EXPECT_EQ(lost(victim), victim.totalLife * 6 / 10);
    EXPECT_EQ(lost(other), 0);
}

TEST_F(bosses, charge_out_of_reach_at_each_quarter_of_life_lost) {
    critter& boss = add_Boss(707);
    critter& friendly = field.add_Standing(50);
    field.run(100);
    EXPECT_EQ(boss.myProfile.cantSelect, 0);
    // A quarter of 1000 is gone, which sets the boss off on the very next update; it can be
    // selected again 101 updates after that.
    boss.life = 750;
    field.run(1);
    EXPECT_EQ(boss.myProfile.cantSelect, 1);
    field.run(100);
    EXPECT_EQ(lost(one), 0);
    field.run(1);
    EXPECT_EQ(boss.myProfile.cantSelect, 0);
    // The boss's friend is struck like the two placed ones. The type of the list is spelled out
    // because pointers to critter_Tower and to critter would not deduce to one type.
    for (const critter* who : std::initializer_list<const critter*>{&one, &two, &friendly})
        EXPECT_EQ(lost(*who), who->totalLife * 4 / 10);
}

TEST_F(bosses, give_hits_back_behind_their_shield_only) {
    critter& boss = add_Boss(705);
    attack& blow = field.arm(one);
    // Without a selected attack it does not strike on its own, so each loss measured comes from
    // the blow given back.
    one.myAttack = nullptr;
    // Refills the life first, so that the result is what this single blow of 10 costs the one who
    // deals it: 20 behind the shield, 0 otherwise.
    const auto hit = [&] {
        one.life = one.totalLife;
        boss.take_Damage(&one, 10, nullptr, 1, &blow);
        return lost(one);
    };
    // The shield is found up at update 496 and down again by 797, which is 496 + 301.
    field.run(395 + 100);
    EXPECT_EQ(hit(), 0);
    field.run(1);
    EXPECT_EQ(hit(), 20);
    field.run(301);
    EXPECT_EQ(hit(), 0);
}

TEST_F(bosses, let_go_of_everybody_when_they_fall) {
    critter& boss = add_Boss(712);
    critter& guest = field.add_Standing(50);
    field.run(220);
    EXPECT_GT(guest.stopped, 0);
    EXPECT_GT(guest.myProfile.cantSelect, 0);
    // More than its life of 1000. Nothing is run afterwards, so the letting go has to happen
    // within this call.
    boss.take_Damage(&one, 9999, nullptr, 1);
    EXPECT_EQ(guest.stopped, 0);
    EXPECT_EQ(guest.myProfile.cantSelect, 0);
}

TEST_F(bosses, hand_their_stages_on) {
    critter& boss = add_Boss(711);
    critter& guest = field.add_Standing(50);
    field.run(151);
    EXPECT_EQ(boss.get_Stage(STAT_SPEED), 6);
    field.run(1301);
    EXPECT_EQ(boss.get_Stage(STAT_SPEED), 0);
    EXPECT_EQ(guest.get_Stage(STAT_SPEED), 6);
}

TEST_F(bosses, change_what_can_be_changed_back) {
    add_Boss(597);
    critter& thick = add_Boss(606);
    critter& quick = add_Boss(573);
    field.run(60);
    EXPECT_EQ(thick.get_Stage(STAT_DEFENSE), 0);
    field.run(1);
    EXPECT_EQ(thick.get_Stage(STAT_DEFENSE), 6);
    field.run(166);
    EXPECT_EQ(one.get_Stage(STAT_ATTACK), -1);
    EXPECT_EQ(two.get_Stage(STAT_SPECIAL_ATTACK), -1);
    // 61 + 166 = 227 updates have passed, so this stops at 502, twice 251; the next 251 lead to
    // 753.
    field.run(2 * 251 - 227);
    EXPECT_EQ(quick.get_Stage(STAT_SPEED), 2);
    field.run(251);
    EXPECT_EQ(quick.get_Stage(STAT_SPEED), 0);
    EXPECT_EQ(thick.get_Stage(STAT_SPEED), 2);
    EXPECT_EQ(one.get_Stage(STAT_SPEED), -2);
}

TEST_F(bosses, wash_whoever_stands_on_the_bank_of_a_channel_and_nobody_behind) {
    add_Boss(714);
    one.x = 337;
    two.x = 362;
    // The raised speed works as a dye: whoever is washed goes back to 0, whoever is not keeps 6.
    for (critter* who : {&one, &two})
        new_Attack(*who)->do_Change_Speed(*who, 6);
    field.run(200);
    EXPECT_EQ(one.get_Stage(STAT_SPEED), 0);
    EXPECT_EQ(two.get_Stage(STAT_SPEED), 6);
}

TEST_F(bosses, burn_whoever_stands_between_them_and_the_marked_one) {
    critter& boss = add_Boss(696);
    critter& inLine = field.add_Standing(300);
    critter& beyond = field.add_Standing(300);
    // inLine at 300, 300 lies on the same diagonal as one at 700, 700, and beyond at 300, 900 does
    // not. With two benched, one is left to be marked.
    inLine.y = 300;
    beyond.y = 900;
    one.x = one.y = 700;
    field.send_To_Bench(two);
    field.run(362);
    EXPECT_EQ(lost(one), 0);
    field.run(15);
    // Two hits of a fifth each within 15 updates. The division is done before the doubling, as
    // each hit is rounded down by itself.
    EXPECT_EQ(lost(one), 2 * (one.totalLife / 5));
    EXPECT_FALSE(inLine.alive);
    EXPECT_EQ(lost(beyond), 0);
    EXPECT_EQ(lost(boss), 0);
}

TEST_F(bosses, spare_their_partners_with_what_they_throw) {
    constexpr struct {
        int number;
        int spared;
        int share;
    } cases[] = {{683, 31, 100}, {684, 112, 20}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.number);
        practice place(3);
        critter& boss = place.add_Standing();
        boss.myProfile.canAttackTowers = true;
        critter& partner = place.add_Standing(60);
        critter& bystander = place.add_Standing(120);
        critter& target = place.add_Tower(200, 0);
        partner.myProfile.num = c.spared;
        place.teach(boss, c.number);
        ASSERT_TRUE(place.run_Until([&] { return bystander.life < bystander.totalLife; }, 900));
        EXPECT_EQ(bystander.totalLife - bystander.life, bystander.totalLife * c.share / 100);
        EXPECT_EQ(partner.life, partner.totalLife);
        EXPECT_EQ(target.life, target.totalLife);
    }
}

TEST_F(bosses, throw_far_away_at_whoever_has_left) {
    add_Boss(685);
    field.run(501);
    critter& marked = is_Marked(&one) ? one : two;
    field.send_To_Bench(marked);
    field.run(334);
    ASSERT_FALSE(field.pathEffectList.empty());
    // A benched critter has its x at -1000, so the throw still goes after the one that was marked.
    // If the effect is of another type, the cast throws and the test fails.
    EXPECT_EQ(dynamic_cast<path_effect_object&>(*field.pathEffectList.front()).goal.x, -1000);
}

TEST_F(bosses, mark_more_the_weaker_they_are_and_strike_who_leaves_at_once) {
    critter& boss = add_Boss(672);
    boss.life = 500;
    critter& three = field.add_Tower(-200, 0);
    const auto marks = [&] { return std::ranges::count_if(critter_list{&one, &two, &three}, is_Marked); };
    const auto rocks = [&] {
        return std::ranges::count_if(field.pathEffectList, [](const path_effect* one) {
            return one->moveUser && one->get_Gfx() && one->get_Gfx()->get_Art()->name == "do_lava_rock";
        });
    };
    field.run(261);
    EXPECT_EQ(marks(), 2);
    critter& leaving = is_Marked(&one) ? one : two;
    field.send_To_Bench(leaving);
    // Leaving sets off the strike: one update later that mark is gone and a rock is on the field,
    // without waiting for the regular strike.
    field.run(1);
    EXPECT_EQ(marks(), 1);
    EXPECT_EQ(rocks(), 1);
    // The other one is left in peace until the next strike.
    field.run(599);
    EXPECT_EQ(marks(), 1);
    // Update 862, from 261 + 1 + 599 + 1: a second mark appears again, and 201 updates later both
    // are cleared and two rocks are out.
    field.run(1);
    EXPECT_EQ(marks(), 2);
    field.run(201);
    EXPECT_EQ(marks(), 0);
    EXPECT_EQ(rocks(), 2);
}

TEST_F(bosses, strike_a_marked_one_that_is_left_alone_with_the_next) {
    add_Boss(672).life = 500;
    field.run(261);
    // This leaves a marked critter with nobody beside it. Its mark outlasts 1000 updates, and only
    // after next arrives are the two dealt with together.
    field.send_To_Bench(one);
    field.run(1000);
    EXPECT_TRUE(is_Marked(&two));
    critter& next = field.add_Tower(-200, 0);
    field.run(1);
    EXPECT_TRUE(is_Marked(&next));
    field.run(201);
    EXPECT_FALSE(is_Marked(&two) || is_Marked(&next));
}

TEST_F(bosses, burst_when_they_are_hit_once_too_often) {
    critter& boss = add_Boss(571);
    const auto hit = [&](int times) {
        for (int i = 0; i < times; ++i)
            boss.take_Damage(&one, 1, nullptr, 1);
        field.run(1);
    };
    hit(30);
    EXPECT_GT(boss.stopped, 0);
    EXPECT_EQ(lost(two), 0);
    // One hit is forgiven in each calm while.
    field.run(201);
    hit(1);
    EXPECT_EQ(lost(two), 0);
    // Called directly and not through hit, which would run an update: two has to lose its half
    // during this call. The boss has taken 30 + 1 + 1 = 32 of its 1000 by now, so it is the burst
    // and not the damage that fells it.
    boss.take_Damage(&one, 1, nullptr, 1);
    EXPECT_EQ(lost(two), two.totalLife / 2) << "at once, before anything else can fell it";
    EXPECT_TRUE(boss.alive);
    EXPECT_TRUE(field.run_Until([&] { return !boss.alive; }, 50));
    EXPECT_EQ(lost(two), two.totalLife / 2);
}

TEST_F(bosses, roll_on_until_they_meet_nobody_and_then_curl_up) {
    critter& boss = field.add_Standing();
    boss.myProfile.canAttackTowers = true;
    // Two moves are needed, so add_Boss with its single attack will not do. The profile is filled
    // in before reset_Attack, so that the choice made here takes effect.
    boss.myProfile.move1 = 529;
    boss.myProfile.move2 = 533;
    boss.myProfile.moveSelected = 1;
    boss.reset_Attack();
    field.send_To_Bench(two);
    one.totalLife = one.life = 100000;
    const auto isRolling = [&] { return boss.myProfile.cantSelect > 0; };
    ASSERT_TRUE(field.run_Until(isRolling, 400));
    ASSERT_TRUE(field.run_Until([&] { return !isRolling(); }, 400));
    EXPECT_GT(lost(one), 0);
    EXPECT_EQ(boss.x, one.x);
    EXPECT_EQ(boss.myAttack->num, 529);
    // Whoever is moved in time makes it curl up, and that takes two turns.
    ASSERT_TRUE(field.run_Until(isRolling, 400));
    // Moved away while the boss is under way, so that it meets nobody: attack 533 takes over,
    // raises defence by 1 and hands back to 529.
    one.x = 5000;
    ASSERT_TRUE(field.run_Until([&] { return boss.myAttack->num == 533; }, 400));
    ASSERT_TRUE(field.run_Until([&] { return boss.myAttack->num == 529; }, 400));
    EXPECT_EQ(boss.get_Stage(STAT_DEFENSE), 1);
}

TEST(bosses_with_roads, take_others_and_themselves_to_other_places) {
    arena field;
    critter& jumper = field.add_Enemy();
    jumper.myProfile.speed = 1;
    field.teach(jumper, 596);
    field.run(200);
    ASSERT_NE(jumper.whichPath, "p");
    const double from = jumper.y;
    field.run(100);
    EXPECT_GT(jumper.y, from);

    critter& guest = field.place(1);
    critter& settler = field.add_Standing();
    field.teach(settler, 584);
    field.run(400);
    const int taken = field.get_Spot_Number(settler);
    ASSERT_GT(taken, 1);
    EXPECT_TRUE(field.is_Enemy(settler));
    EXPECT_FALSE(field.move_To_Spot(guest, taken));
    settler.change_Path(field.get_Walk_Points("2"), "2");
    EXPECT_TRUE(field.move_To_Spot(guest, taken));

    // The guest now stands on the spot that the settler had, known only to be above 1, so it
    // leaves before spot 3 is filled.
    field.send_To_Bench(guest);
    critter& ball = field.place(3);
    ball.myProfile.num = 121;
    critter& flinger = field.add_Standing();
    flinger.myProfile.canAttackTowers = true;
    field.teach(flinger, 648);
    ASSERT_TRUE(field.run_Until([&] { return ball.whichPath == "2"; }, 100));
    EXPECT_TRUE(field.move_To_Spot(guest, 3)) << "nobody stands there any more";

    field.teach(field.add_Standing(), 587);
    critter& small = field.add_Standing();
    small.myProfile.num = 74;
    field.run(1);
    EXPECT_NE(small.whichPath, "p") << "it is there before its picture";
    EXPECT_GT(small.myProfile.cantSelect, 0);
    field.run(100);
    EXPECT_EQ(small.myProfile.cantSelect, 0);
}

TEST(bosses_with_roads, throw_at_any_near_spot_when_their_target_is_gone) {
    arena field;
    for (const int spot : {3, 2, 1})
        field.place(spot);
    critter& boss = field.add_Standing();
    field.teach(boss, 699);
    // The last of the party is the one that they are after.
    critter& target = *field.get_Friendly_List().back();
    target.totalLife = target.life = 1000000;
    // Copied while the target is alive, because it falls later and the place is still needed as a
    // key.
    const std::pair<double, double> there{target.x, target.y};
    std::map<std::pair<double, double>, int> goals;
    // Collects the goals of the rocks now in flight, expects three different ones, and moves on
    // 201 updates to the next volley. A set holds a goal once, so a volley adds at most 1 to each
    // place in goals.
    const auto volley = [&] {
        std::set<std::pair<double, double>> now;
        for (const path_effect* one : field.pathEffectList) {
            const auto* rock = dynamic_cast<const path_effect_object*>(one);
            if (rock && rock->with)
                now.emplace(rock->goal.x, rock->goal.y);
        }
        EXPECT_EQ(now.size(), 3);
        for (const auto& goal : now)
            ++goals[goal];
        field.run(201);
    };
    field.run(261);
    volley();
    EXPECT_EQ(goals[there], 1);
    goals.clear();
    target.take_Damage(&boss, target.totalLife, nullptr, 1);
    // The volley already in flight was aimed while the target lived, so it is let go by uncounted.
    field.run(201);
    for (int i = 0; i < 20; ++i)
        volley();
    // Twenty volleys of three make 60 goals over four places, about 15 for each. Below 20 means
    // that some volley left the old place out. The size is checked first, since goals[there] could
    // add a key of its own.
    EXPECT_EQ(goals.size(), 4);
    EXPECT_GT(goals[there], 5);
    EXPECT_LT(goals[there], 20);
}

TEST(bosses_with_roads, throw_at_nobody_of_their_own_side) {
    arena field;
    critter& copier = field.place(1);
    const critter& mate = field.place(2);
    field.teach(copier, 699);
    field.run(600);
    EXPECT_EQ(mate.life, mate.totalLife);
}

TEST_F(bosses, have_three_kinds_of_time) {
    // What stands in the way: nobody to aim at or sleep, both for the first 100 updates, or, for
    // unselected, no current attack at all.
    enum hindrance { nothing, nobody, sleep, unselected };
    const auto hasThrown = [](const practice& place, const critter&) { return !place.pathEffectList.empty(); };
    const auto isStronger = [](const practice&, const critter& boss) { return boss.get_Stage(STAT_DEFENSE) > 0; };
    const auto hasMarked = [](const practice& place, const critter&) {
        return is_Marked(place.get_Friendly_List().front());
    };
    const auto isSpinning = [](const practice&, const critter& boss) { return boss.myGfx->alpha < 1; };
    constexpr int never = 2000;
    const struct {
        int number;
        bool (*isDone)(const practice&, const critter&);
        hindrance by;
        int update;
    } cases[] = {
        // by the clock
        {701, hasThrown, nothing, 311},
        {701, hasThrown, sleep, 311},
        {701, hasThrown, unselected, 311},
        // in its turns
        {606, isStronger, nothing, 61},
        {606, isStronger, sleep, 61},
        {606, isStronger, unselected, never},
        // in turns that are aimed at somebody
        {685, hasMarked, nothing, 501},
        {685, hasMarked, sleep, 501},
        {685, hasMarked, nobody, 601},
        // like any other attack
        {469, isSpinning, nothing, 1},
        {469, isSpinning, sleep, 101},
        {469, isSpinning, nobody, 1},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(std::to_string(c.number) + ", " + std::to_string(c.by));
        practice place(3);
        critter& boss = place.add_Standing();
        boss.myProfile.canAttackTowers = true;
        critter& target = place.add_Tower(100000, 0);
        // Holding the pointer keeps the attack alive when boss.myAttack is emptied for unselected.
        const std::shared_ptr<attack> taught = place.teach(boss, c.number);
        if (c.by == unselected)
            boss.myAttack = nullptr;
        if (c.by == sleep)
            boss.add_Effect(std::make_unique<effects_Sleep>(boss, 100));
        if (c.by == nobody)
            target.myProfile.cantSelect = 1;
        int update = 0;
        while (update < never && !c.isDone(place, boss)) {
            place.run(1);
            // From here on the target can be chosen, which is why 685 marks at 601 in place of
            // 501.
            if (++update == 100)
                target.myProfile.cantSelect = 0;
        }
        EXPECT_EQ(update, c.update);
    }
}

TEST_F(bosses, lose_turns_to_confusion_but_not_the_clock) {
    critter& thick = add_Boss(606);
    critter& thrower = add_Boss(701);
    for (critter* who : {&thick, &thrower}) {
        who->totalLife = who->life = 1000000;
        new_Attack(one)->do_confusion(*who, 100, false);
    }
    // The turn at 61 is lost to confusion and the next, 60 later at 121, succeeds. The throw of
    // 701 still comes at 311, as it does without confusion.
    field.run(61);
    EXPECT_EQ(thick.get_Stage(STAT_DEFENSE), 0);
    field.run(60);
    EXPECT_EQ(thick.get_Stage(STAT_DEFENSE), 6);
    field.run(311 - 121);
    EXPECT_EQ(field.pathEffectList.size(), 1);
}

TEST_F(bosses, may_fall_by_their_own_hand) {
    const critter* const friends[] = {&field.add_Standing(), &field.add_Standing()};
    critter& boss = add_Boss(589);
    boss.life = 1;
    field.run(1);
    EXPECT_FALSE(boss.alive);
    // Everybody whom it touched is pushed all the same.
    for (const critter* who : friends)
        EXPECT_TRUE(who->find_Effect<effects_wTimer>("boulder_pushed"));
}

TEST_F(bosses, throw_sooner_when_they_are_weak) {
    // The second number falls in step with life, as in 600 * 750 / 1000 = 450, but no lower than
    // 120: a life of 50 would otherwise give 30.
    for (const auto& [life, next] : {std::pair{1000, 600}, {750, 450}, {500, 300}, {250, 150}, {50, 120}}) {
        SCOPED_TRACE(life);
        practice place(5);
        critter& boss = place.add_Standing();
        boss.totalLife = 1000;
        boss.life = life;
        place.teach(boss, 701);
        critter& target = place.add_Tower(100000, 0);
        target.totalLife = target.life = 1000000;
        place.run(311);
        ASSERT_EQ(place.pathEffectList.size(), 1);
        // The period of this one is 250 in place of 600.
        const int period = next * 250 / 600;
        // Integer division has dropped the halves: 450 * 250 / 600 is 187 and 150 * 250 / 600 is
        // 62. The next throw is due one update after the period.
        place.run(period);
        EXPECT_EQ(place.pathEffectList.size(), 1);
        place.run(1);
        EXPECT_EQ(place.pathEffectList.size(), 2);
    }
}

TEST_F(bosses, of_the_players_side_do_nothing_but_what_suits_both) {
    critter& enemy = field.add_Standing();
    critter& three = field.add_Tower(-200, 0);
    field.teach(one, 714);
    field.teach(two, 683);
    field.teach(three, 692);
    field.run(501);
    EXPECT_NE(three.x, -200);
    EXPECT_FALSE(is_Marked(&one) || is_Marked(&two) || is_Marked(&three));
    // Benched while its own script has it away from its place: five updates later it must still be
    // at -1000, so the script no longer moves it.
    field.send_To_Bench(three);
    field.run(5);
    EXPECT_EQ(three.x, -1000);
    ASSERT_EQ(field.pathEffectList.size(), 1);
    EXPECT_EQ(field.pathEffectList.front()->moveUser, &two);
    EXPECT_TRUE(field.run_Until([&] { return lost(enemy) > 0; }, 400));
}

TEST_F(bosses, of_a_kind_protect_the_same_two_of_the_players) {
    // Four to choose from: if the two bosses picked independently, three or four could end up
    // protected, whereas the count has to stay 2.
    const critter* all[] = {&one, &two, &field.add_Tower(-200, 0), &field.add_Tower(0, -200)};
    add_Boss(700);
    add_Boss(700);
    field.run(2);
    EXPECT_EQ(std::ranges::count_if(all,
                                    [](const critter* who) {
                                        return who->find_Effect<effects_stamp>("resistIce") ||
                                               who->find_Effect<effects_stamp>("resistRock");
                                    }),
              2);
}

TEST(swallowers, leave_whom_another_one_has_swallowed) {
    arena field;
    critter& meal = field.place(3);
    critter& friendly = field.add_Standing(50);
    field.teach(field.add_Standing(), 712);
    field.teach(field.add_Standing(), 712);
    field.run(210);
    EXPECT_EQ(meal.myProfile.cantSelect, 1);
    EXPECT_EQ(friendly.myProfile.cantSelect, 1) << "the second one takes a friend instead";
}

TEST(copies, of_a_boss_in_the_party_keep_enemies_and_no_friends) {
    practice field;
    critter& copier = field.add_Tower();
    critter& friendly = field.add_Tower(40, 60);
    critter& enemy = field.add_Standing();
    field.teach(copier, 699);
    field.run(100);
    EXPECT_EQ(enemy.specialTrapped, 1);
    EXPECT_EQ(copier.specialTrapped + friendly.specialTrapped, 0);
}

TEST(copies, of_a_boss_that_flies_land_on_their_spot_also_when_they_have_just_been_moved) {
    arena field;
    critter& one = field.place(1);
    critter& queen = field.add_Standing();
    queen.myProfile.move1 = 692;
    one.add_Effect(new_Timer(one, 100, std::make_unique<effects_transform>(one, queen)));
    field.run(50);
    EXPECT_NE(one.x, one.currentSpot->gfx.x);
    field.run(50);
    // The transformation ends with its timer of 100 updates, so this move comes just before the
    // end. currentSpot is then the new spot, and that is where the landing is checked.
    field.move_To_Spot(one, 2);
    field.run(1);
    EXPECT_FALSE(one.myProfile.transformed);
    EXPECT_EQ(one.x, one.currentSpot->gfx.x);
}

/// Everything that can cross a script: whoever it is after is moved, benched, felled, put to sleep or replaced, and so
/// is the boss itself.
void disturb(arena& field, critter& boss, int number) {
    static const std::vector<int> species = {74, 121, 246, GENERATOR, TREE};
    critter_list all = field.get_Everybody_List();
    critter& who = *Rndm::one_Of(all);
    // Cases 0 to 7 have one chance in ten each; 8 and 9 both reach default, so ending the effects
    // comes up twice as often.
    switch (Rndm::integer(0, 9)) {
    case 0:
        field.send_To_Bench(who);
        break;
    case 7:
        if (who.alive && field.is_Enemy(who))
            field.catch_Enemy(who);
        break;
    case 1:
        if (!field.is_Enemy(who))
            field.move_To_Spot(who, Rndm::integer(1, 6));
        break;
    case 2:
        // Up to twice the full life, so about half the draws are enough to fell even an unhurt
        // one.
        who.take_Damage(&boss, Rndm::integer(1, 2 * who.totalLife), nullptr, 1);
        break;
    case 3:
        new_Attack(boss)->do_confusion(who, 100, false);
        break;
    case 4:
        new_Attack(boss)->do_Sleep(who, 100, false);
        break;
    case 5:
        field.add_Standing(Rndm::integer(-200, 200)).myProfile.num = Rndm::one_Of(species);
        break;
    case 6:
        // Sets the same attack anew while the earlier one may be halfway through its script.
        boss.set_Attack(1, number);
        break;
    default:
        who.end_All_Effects();
    }
}

// No value is compared: what is tested is that each script runs on to the end while its targets,
// its user and their effects change or vanish under it.
TEST(bosses_in_disorder, leave_nothing_behind_that_somebody_else_uses) {
    for (const attack_row* row : get_Attack_Rows()) {
        if (!row->scripted)
            continue;
        SCOPED_TRACE(row->num);
        arena field;
        // Run it with --gtest_repeat, and each time is another one; they begin at --gtest_random_seed.
        static auto seed = static_cast<std::uint32_t>(testing::GTEST_FLAG(random_seed)) * 1000;
        // The seed is static and grows by 1 for each scripted row, so repeats in one process go on
        // counting: a random seed of 5 gives 5001 for the first row.
        Rndm::seed(++seed);
        for (const int spot : {1, 2, 3, 4})
            field.place(spot);
        critter& boss = field.add_Standing();
        boss.myProfile.canAttackTowers = true;
        boss.totalLife = boss.life = 100000;
        field.teach(boss, row->num);
        // Somebody of the party has copied it.
        field.teach(*field.get_Friendly_List().front(), row->num);
        // Stretches of random length let the disturbance hit a script at differing stages, over 20
        // to 2400 updates in all.
        for (int i = 0; i < 20; ++i) {
            field.run(Rndm::integer(1, 120));
            disturb(field, boss, row->num);
        }
    }
}

} // namespace

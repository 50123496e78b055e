/*
 * Follows an attack from the choice of a target to the wait for the next one. A tower is armed
 * with a plain_attack, enemies are placed on the field, and then either one step is called
 * directly (filter, get_Near_Targets, checkEnemy) or field.run drives the whole sequence. Uses,
 * struck targets, cooldowns and path effects tell what happened. The last tests turn to the
 * critter itself, with effects that end during an update and tints that compete for one picture.
 */
#include "battle/conditions.h"
#include "battle/movement.h"
#include "battle/stages.h"
#include "battle/test_field.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {

// The four enemies differ in one trait or another: the second has speed 90 and a candy, the third
// has taken nine tenths of its life, the fourth has speed 5 and is GRASS against a FIRE attack.
// Order 3 sorts by rising speed, for example, giving 3, 0, 2, 1. Enemies that tie keep their place
// in the list. Order 7 is the one that also drops somebody, the third.
TEST(targets, are_tried_in_the_order_the_player_chose) {
    const std::pair<int, std::vector<int>> cases[] = {
        {1, {0, 1, 2, 3}}, {2, {1, 0, 2, 3}}, {3, {3, 0, 2, 1}}, {4, {2, 0, 1, 3}}, {5, {0, 1, 3, 2}},
        {6, {3, 0, 1, 2}}, {7, {0, 1, 3}},    {8, {1, 0, 2, 3}}, {9, {0, 2, 3, 1}},
    };
    test_field field;
    std::vector<critter*> all;
    for (int i = 0; i < 4; ++i)
        all.push_back(&field.add_Standing());
    all[1]->myProfile.speed = 90;
    all[3]->myProfile.speed = 5;
    all[2]->take_Damage(nullptr, all[2]->totalLife * 9 / 10, nullptr, 1);
    all[3]->myProfile.set_Types({GRASS});
    clip gfx;
    candy sweet(gfx);
    all[1]->myCandy = &sweet;
    critter& tower = field.add_Tower();
    field.arm(tower, FIRE);
    for (const auto& [order, expected] : cases) {
        SCOPED_TRACE(order);
        tower.myProfile.targetingType = order;
        // A fresh copy for each order, since filter rearranges and shortens the list it is given.
        critter_list list = field.enemyList;
        tower.filter(list);
        critter_list wanted;
        for (const int i : expected)
            wanted.push_back(all[static_cast<std::size_t>(i)]);
        EXPECT_EQ(list, wanted);
    }
    // Whoever draws attention comes before any order; of two the later one.
    for (critter* who : {all[0], all[2]}) {
        // The name in myType is what draws attention here; the jump merely carries it.
        auto jump = std::make_unique<effects_Jump>(*who);
        jump->myType = "draw_attention";
        who->add_Effect(std::move(jump));
    }
    critter_list list = field.enemyList;
    tower.myProfile.targetingType = 1;
    tower.filter(list);
    EXPECT_THAT(list, ElementsAre(all[2], all[0], all[1], all[3]));
    // The candy is declared after the field and so is destroyed before it. Without this the
    // critter would be left pointing at a dead candy while the field is torn down.
    all[1]->myCandy = nullptr;
}

TEST(targets, are_those_in_reach_or_open_to_the_spot) {
    test_field field;
    critter& near = field.add_Standing(100);
    critter& far = field.add_Standing(400);
    critter& open = field.add_Standing(400);
    open.myProfile.canHitMeFromAnyRange = true;
    critter& otherSpots = field.add_Standing(400);
    otherSpots.myProfile.canHitMeFromAnyRange = true;
    // A list of spots narrows the permission: this one is open only to towers in those spots,
    // whereas the critter before it, with no list, is open to any.
    otherSpots.myProfile.canHitMeFromAnyRangeInTheseSpots = {5, 6};
    critter& unseen = field.add_Standing(100);
    unseen.myProfile.cantSelect = 1;
    critter& tower = field.add_Tower();
    field.arm(tower);
    critter_list list = field.enemyList;
    tower.get_Near_Targets(list);
    EXPECT_THAT(list, ElementsAre(&near, &open));
    // Ignoring range brings in the far ones, but a critter that can't be selected stays out.
    field.arm(tower, NORMAL, 80, 36, {.ignoreRange = true});
    list = field.enemyList;
    tower.get_Near_Targets(list);
    EXPECT_THAT(list, ElementsAre(&near, &far, &open, &otherSpots));
}

TEST(attacking, hits_by_accuracy_and_evasion) {
    struct accuracy_case {
        int accuracy;
        int accuracyStage;
        int evasionStage;
        // For example, accuracy 50 raised by two stages hits 83 times of 99, and 90 against six
        // stages of evasion only 30 times.
        int hits; // of 99
    };
    for (const accuracy_case& one :
         {accuracy_case{100, 0, 0, 99}, {50, 0, 0, 50}, {50, 2, 0, 83}, {90, 0, 6, 30}, {100, -6, 0, 33}}) {
        SCOPED_TRACE(one.accuracy);
        test_field field;
        critter& target = field.add_Standing();
        critter& tower = field.add_Tower();
        // No power and no cooldown, so that every call of checkEnemy is free to try again.
        plain_attack& blow = field.arm(tower, NORMAL, 0, 0);
        blow.accuracy = one.accuracy;
        blow.do_Change_Accuracy(tower, one.accuracyStage);
        blow.do_Change_Evasion(target, one.evasionStage);
        constexpr int tries = 9900;
        for (int i = 0; i < tries; ++i) {
            target.life = target.totalLife;
            tower.checkEnemy(field.enemyList);
        }
        // With 50 of 99 about 5000 uses are expected. The standard deviation of 9900 even tries is
        // about 50, so 150 leaves room for three of them.
        EXPECT_NEAR(blow.uses, tries / 99 * one.hits, 150);
    }
}

TEST(attacking, tries_one_or_all_and_stops_at_a_bounce) {
    // Aims at all enemies instead of one and records whom it is told to strike, without doing
    // damage, so the order of the calls can be compared.
    struct all_attack : plain_attack {
        using plain_attack::plain_attack;
        bool single_Target() override { return false; }
        void do_Attack(critter* target) override { struck.push_back(target); }
        critter_list struck;
    };
    test_field field;
    critter& one = field.add_Standing();
    critter& two = field.add_Standing();
    critter& three = field.add_Standing();
    critter& tower = field.add_Tower();
    auto wave = std::make_shared<all_attack>(&tower, WATER, 50);
    tower.myAttack = wave;
    tower.checkEnemy(field.enemyList);
    EXPECT_THAT(wave->struck, ElementsAre(&one, &two, &three));

    wave = std::make_shared<all_attack>(&tower, WATER, 50, 36, attack_traits{.affectedByMagicCoat = true});
    tower.myAttack = wave;
    two.add_Effect(std::make_unique<effects_stamp>(two, "status_bounce"));
    tower.checkEnemy(field.enemyList);
    // The second critter throws the attack back, so the tower itself is struck in its place and
    // the third is never reached. The one that bounced it still counts the tower as having hit it.
    EXPECT_THAT(wave->struck, ElementsAre(&one, &tower));
    EXPECT_TRUE(two.check_If_He_Hit_Me(tower));
}

TEST(attacking, waits_for_cooldowns_and_conditions) {
    test_field field;
    critter& target = field.add_Standing();
    // Enough life to outlast all the attacks below, so that a missing use can't come from a
    // missing target.
    target.totalLife = target.life = 1000000;
    critter& tower = field.add_Tower();
    plain_attack& blow = field.arm(tower, NORMAL, 10, 36);
    field.run(37);
    EXPECT_EQ(blow.uses, 2); // at once, and 36 updates later

    tower.add_Effect(std::make_unique<effects_Sleep>(tower, 100));
    // One update short of the sleep's 100, so the tower is still asleep when the next attack,
    // which works asleep, goes off on the following update.
    field.run(99);
    EXPECT_EQ(blow.uses, 2);
    plain_attack& dream = field.arm(tower, NORMAL, 10, 36, {.worksAsleep = true});
    field.run(1);
    EXPECT_EQ(dream.uses, 1);

    ++tower.disabled;
    field.run(100);
    EXPECT_EQ(dream.uses, 1);
    plain_attack& reflex = field.arm(tower, NORMAL, 10, 36, {.alwaysAttack = true});
    field.run(5);
    // One use per update: this trait passes over both the disabled count and the cooldown of 36.
    EXPECT_EQ(reflex.uses, 5);
}

TEST(attacking, loses_half_the_attacks_when_infatuated_even_with_nobody_near) {
    test_field field;
    critter& tower = field.add_Tower();
    field.arm(tower, NORMAL, 10, 0);
    ++tower.infatuated;
    int missed = 0;
    for (int i = 0; i < 990; ++i) {
        const std::size_t before = field.pathEffectList.size();
        tower.checkEnemy(field.enemyList);
        // There is no enemy whose life could tell, so a lost attack is recognised by the path
        // effect it leaves. The comparison adds 1 or 0, and about half of 990 is expected.
        missed += field.pathEffectList.size() > before;
    }
    EXPECT_NEAR(missed, 500, 60);
}

// The speed factor of a tower and what its cooldown is multiplied by, normally and while
// reverseRooms is set. At factor 4 a cooldown of 1000 becomes 500, or 2500 when reversed.
struct speed_case {
    double factor;
    double attackSpeed;
    double reversed;
};

TEST(cooldowns, follow_the_speed_in_bands) {
    // Most rows sit on the lower edge of a band, which belongs to the band: 0.25 still gives 2.3,
    // while 0.2499 falls to 2.5.
    const speed_case cases[] = {{4, 0.5, 2.5},    {3.5, 0.55, 2.3},  {3, 0.6, 2},       {2.5, 0.7, 1.8},
                                {2, 0.8, 1.7},    {1.5, 0.9, 1.6},   {1.34, 1, 1},      {1, 1, 1},
                                {0.67, 1.5, 1.5}, {0.5, 1.6, 0.9},   {0.4, 1.7, 0.8},   {0.33, 1.8, 0.7},
                                {0.29, 2, 0.6},   {0.25, 2.3, 0.55}, {0.2499, 2.5, 0.5}};
    for (const speed_case& one : cases) {
        SCOPED_TRACE(one.factor);
        test_field field;
        critter& tower = field.add_Tower();
        attack& blow = field.arm(tower, NORMAL, 10, 1000);
        tower.add_Factor(&field, STAT_SPEED, one.factor);
        EXPECT_EQ(tower.modAttackSpeed, one.attackSpeed);
        EXPECT_EQ(blow.get_coolDown(), 1000 * one.attackSpeed);
        field.reverseRooms = 1;
        EXPECT_EQ(blow.get_coolDown(), 1000 * one.reversed);
    }
}

TEST(cooldowns, that_run_are_scaled_along) {
    test_field field;
    critter& tower = field.add_Tower();
    attack& blow = field.arm(tower, NORMAL, 10, 36);
    blow.reset_Cooldown();
    blow.myCooldown = 26;
    tower.add_Factor(&field, STAT_SPEED, 1.5);
    // A factor of 1.5 multiplies cooldowns by 0.9, and 36 * 0.9 = 32.4 is kept as 32. The part
    // already running has to change too, not just the next cooldown.
    EXPECT_EQ(blow.lastCooldown, 32);
    EXPECT_EQ(blow.myCooldown, 20);
    // The address given to add_Factor serves as the key, so the same one must be given here to
    // take the factor back.
    tower.remove_Factors(&field);
    EXPECT_EQ(blow.lastCooldown, 36);
}

TEST(held_effects, each_gets_its_turn_whatever_ends_meanwhile) {
    // Removes itself in the middle of its own run once the count reaches last. A last of 0 is
    // never met, because the count is raised before it is compared. The counter belongs to the
    // test and survives the effect.
    struct counted : effects {
        counted(critter& who, int& runs, int last) : effects(who), count(runs), end(last) {}
        void run() override {
            if (++count == end)
                remove_Me();
        }
        int& count;
        int end;
    };
    test_field field;
    critter& who = field.add_Enemy();
    int first = 0;
    int second = 0;
    who.add_Effect(std::make_unique<counted>(who, first, 2));
    who.add_Effect(std::make_unique<counted>(who, second, 0));
    field.run(3);
    EXPECT_EQ(first, 2);
    // Three runs in three updates: the neighbour must not lose its turn in the update in which the
    // first effect ends.
    EXPECT_EQ(second, 3);
}

TEST(tints, a_lasting_one_waits_for_a_brief_one) {
    test_field field;
    critter& who = field.add_Enemy();
    const auto colour = [&] { return who.myGfx->colour.colour; };
    who.add_Effect(std::make_unique<effects_Color_Change>(who, 1, 0.5, true));
    who.add_Effect(new_Tint(who, 5, 2, 0.5));
    EXPECT_EQ(colour(), 2);
    // Arrives while the brief tint still shows and has to wait behind it. Once that one ends, the
    // latest lasting colour appears, 3 and not 1.
    who.add_Effect(std::make_unique<effects_Color_Change>(who, 3, 0.5, true));
    EXPECT_EQ(colour(), 2);
    field.run(6);
    EXPECT_EQ(colour(), 3);
    who.end_All_Effects();
    EXPECT_EQ(who.myGfx->colour, tint{});
}

} // namespace

/*
 * Checks what attacks leave behind on a critter: stat stages, burns and the other conditions,
 * infatuation and confusion. The tests build a test_field, arm a critter with arm() and call the
 * do_ methods on the target directly, without waiting for an attack to be used. The bool that
 * comes back says whether anything took hold, and the critter's own stages, factors or effects are
 * compared with it. Time passes just where a test runs the field.
 */
#include "battle/conditions.h"
#include "battle/stages.h"
#include "battle/test_field.h"

#include <gmock/gmock.h>

namespace {

TEST(stages, stop_at_their_limits) {
    test_field field;
    critter& who = field.add_Enemy();
    attack& act = field.arm(field.add_Tower());
    EXPECT_TRUE(act.do_Change_Attack(who, 5));
    // From 5, two more would make 7, but the stage ends at 6. One step was still gained, so the
    // call counts as a success; the next one gains nothing and returns false.
    EXPECT_TRUE(act.do_Change_Attack(who, 2));
    EXPECT_EQ(who.get_Stage(STAT_ATTACK), 6);
    EXPECT_EQ(who.get_Factor(STAT_ATTACK), 4);
    EXPECT_FALSE(act.do_Change_Attack(who, 1));
    // What only makes good what was lost counts as nothing: it costs no item.
    EXPECT_TRUE(act.do_Change_Speed(who, -1));
    EXPECT_FALSE(act.do_Change_Speed(who, 1));
    EXPECT_EQ(who.get_Stage(STAT_SPEED), 0);
    // The crit factor does not rest at 1 like the attack factor: it goes from 6.25 to 50 here and
    // is back at 6.25 once the effects end.
    EXPECT_TRUE(act.do_Change_Crit(who, 9));
    EXPECT_EQ(who.get_Factor(STAT_CRIT), 50);
    who.end_All_Effects();
    EXPECT_EQ(who.get_Factor(STAT_ATTACK), 1);
    EXPECT_EQ(who.get_Factor(STAT_CRIT), 6.25);
}

TEST(stages, drops_are_guarded) {
    test_field field;
    critter& who = field.add_Enemy();
    attack& act = field.arm(field.add_Tower());
    attack& own = field.arm(who);
    // The veil turns away a drop that comes from the tower, but lets a rise through, and also a
    // drop that the holder brings on itself.
    who.add_Effect(std::make_unique<effects_stamp>(who, "stat_drop_veil"));
    EXPECT_FALSE(act.do_Change_Speed(who, -1));
    EXPECT_TRUE(act.do_Change_Speed(who, 1));
    EXPECT_TRUE(own.do_Change_Defense(who, -1));
    // This guard is stricter than the veil: the critter's own drop, which passed a moment ago, is
    // now refused too.
    who.add_Effect(new_Timer(who, 900, nullptr, "team_stat_guard"));
    EXPECT_FALSE(own.do_Change_Defense(who, -1));
}

TEST(stages, of_the_fallen_wait_until_they_are_revived) {
    test_field field;
    critter& who = field.add_Tower();
    critter& enemy = field.add_Enemy();
    who.take_Damage(&enemy, who.life, nullptr, 1);
    // The drop is accepted while the tower lies fallen, and the stage is read after the revival,
    // so reviving must not wipe it.
    EXPECT_TRUE(field.arm(enemy).do_Change_Speed(who, -1));
    who.revive(1);
    EXPECT_EQ(who.get_Stage(STAT_SPEED), -1);
}

TEST(conditions, a_burn_hurts_six_times_by_the_strength_of_its_maker) {
    // A maker of level 50 costs the victim 45 a time, 270 in all; one of level 10 costs 10 a time,
    // 60 in all.
    for (const auto& [level, tick] : {std::pair{50, 45}, {10, 10}}) {
        test_field field;
        critter& who = field.add_Standing();
        who.totalLife = who.life = 1000;
        critter& maker = field.add_Tower(0, 60, field.new_Record(level));
        attack& act = field.arm(maker);
        // arm() also made this the attack in use. Without clearing it the tower would strike the
        // victim itself, and the burn would not be the sole loss of life.
        maker.myAttack = nullptr;
        ASSERT_TRUE(act.do_Burn(who, 100, false));
        EXPECT_EQ(who.get_Factor(STAT_ATTACK), 0.5);
        field.run(35);
        EXPECT_EQ(who.life, 1000);
        field.run(1);
        EXPECT_EQ(who.life, 1000 - tick);
        // This makes 336 updates. At one loss in 36 there would be room for nine, so exactly six
        // show that the burn ends by itself and gives the attack factor back.
        field.run(300);
        EXPECT_EQ(who.life, 1000 - 6 * tick);
        EXPECT_EQ(who.get_Factor(STAT_ATTACK), 1);
    }
}

TEST(conditions, keep_away_from_some) {
    using condition = bool (*)(attack&, critter&);
    struct immune_case {
        const char* what;
        // A plain function pointer is enough because the lambdas below capture nothing.
        condition make;
        int immuneType;
    };
    const immune_case cases[] = {
        {"burn", [](attack& a, critter& c) { return a.do_Burn(c, 100, false); }, FIRE},
        {"poison", [](attack& a, critter& c) { return a.do_Poison(c, 100, false); }, STEEL},
        {"frost", [](attack& a, critter& c) { return a.do_Freeze(c, 100, false); }, ICE},
        {"paralysis", [](attack& a, critter& c) { return a.do_Paralyze(c, 100, false); }, GROUND},
    };
    for (const immune_case& one : cases) {
        SCOPED_TRACE(one.what);
        test_field field;
        // One ELECTRIC attack makes all four conditions, so a FIRE critter is kept from a burn
        // even when the attack is not of fire.
        attack& act = field.arm(field.add_Tower(), ELECTRIC);
        critter& immune = field.add_Enemy();
        immune.myProfile.set_Types({one.immuneType});
        EXPECT_FALSE(one.make(act, immune));
        critter& misty = field.add_Enemy();
        misty.add_Effect(std::make_unique<effects_stamp>(misty, "mist_field"));
        EXPECT_FALSE(one.make(act, misty));
        // The same attack must work on an ordinary critter, or the refusals above would prove
        // nothing about types and mist.
        critter& other = field.add_Enemy();
        EXPECT_TRUE(one.make(act, other));
        // Nobody suffers from two of them; a moment of fright is another matter.
        for (const immune_case& second : cases)
            EXPECT_FALSE(second.make(act, other)) << second.what;
        EXPECT_FALSE(act.do_Sleep(other, 100, false));
        EXPECT_TRUE(act.do_Flinch(other, 36, 100, false));
    }
}

TEST(conditions, love_needs_two) {
    test_field field;
    critter& user = field.add_Tower();
    critter& who = field.add_Enemy();
    attack& act = field.arm(user);
    // Of these pairs just 1 with 2 works; equal values are refused, and so is 3 on either side.
    for (const auto& [mine, its, works] :
         {std::tuple{1, 2, true}, {2, 2, false}, {3, 1, false}, {1, 3, false}, {0, 0, false}}) {
        user.myProfile.gender = mine;
        who.myProfile.gender = its;
        EXPECT_EQ(act.can_Infatuate(who), works);
    }
    user.myProfile.gender = 1;
    who.myProfile.gender = 2;
    ASSERT_TRUE(act.do_Infatuate(who, 100, false));
    EXPECT_EQ(who.infatuated, 1);
    // The loved one falls, and one update later the count on the other critter must be back at 0.
    user.take_Damage(nullptr, 9999, nullptr, 1);
    field.run(1);
    EXPECT_EQ(who.infatuated, 0);
}

TEST(conditions, confusion_strikes_with_the_stats_of_its_beginning) {
    test_field field;
    critter& who = field.add_Enemy();
    attack& act = field.arm(field.add_Tower());
    act.do_confusion(who, 100, false);
    auto* confusion = who.find_Effect<effects_Confusion>();
    ASSERT_TRUE(confusion);
    EXPECT_EQ(confusion->totalDamage, 19);
    // Six stages less defense would change the damage if it were worked out at each strike; 19
    // must stand because it was fixed when the confusion began.
    act.do_Change_Defense(who, -6);
    EXPECT_EQ(confusion->totalDamage, 19);
    EXPECT_FALSE(act.do_confusion(who, 100, false));
}

} // namespace

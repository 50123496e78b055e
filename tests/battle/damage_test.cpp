/*
 * Pins down what a hit does, from the damage an attack works out to the experience its victim
 * leaves behind. Each test, or each row of a table, sets up a fresh field, arms a critter and then
 * either asks the attack for a figure or hands a hit straight to take_Damage. Handing it over
 * directly keeps weather, shields, decoys and fainting apart from the damage formula. The expected
 * numbers are exact, so the order of the steps and the place where fractions are cut are part of
 * what is checked.
 */
#include "battle/holds.h"
#include "battle/test_field.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {

// One row of the table: the blow, the types of the target, the stages given to attack and defence,
// and the damage expected. The user is a DRAGON in every row, so only DRAGON blows gain from its
// own type.
struct damage_case {
    const char* what;
    int power;
    int type;
    std::vector<int> target;
    int attackStage;
    int defenseStage;
    int damage;
};

TEST(damage, follows_its_steps_to_the_last_cut_fraction) {
    // The type factors work on a plain 37: 37 * 1.5 is cut to 55, doubled to 110; 37 * 4 is 148;
    // 37 / 2 is cut to 18. The stages work earlier, on a part of 35 to which 2 is added: 2 * 35 +
    // 2 gives 72, not 74, and 35 / 4, cut to 8, gives 10. The last row fits as well: nothing but
    // the 2 remains, and FIRE against FIRE halves it to 1.
    const damage_case cases[] = {
        {"plain", 80, FIRE, {NORMAL}, 0, 0, 37},
        {"its own type", 80, DRAGON, {NORMAL}, 0, 0, 55},
        {"its own type, very effective", 80, DRAGON, {DRAGON}, 0, 0, 110},
        {"twice very effective", 80, ICE, {DRAGON, FLYING}, 0, 0, 148},
        {"not very effective", 80, NORMAL, {ROCK}, 0, 0, 18},
        {"no effect", 80, NORMAL, {GHOST}, 0, 0, 0},
        {"raised attack", 80, FIRE, {NORMAL}, 2, 0, 72},
        {"raised defence", 80, FIRE, {NORMAL}, 0, 6, 10},
        {"least of all", 1, FIRE, {FIRE}, -6, 6, 1},
    };
    for (const damage_case& one : cases) {
        SCOPED_TRACE(one.what);
        test_field field;
        critter& user = field.add_Tower();
        critter& target = field.add_Enemy();
        target.myProfile.set_Types(one.target);
        user.myProfile.set_Types({DRAGON});
        plain_attack& blow = field.arm(user, one.type, one.power);
        blow.do_Change_Attack(user, one.attackStage);
        blow.do_Change_Defense(target, one.defenseStage);
        // Without critical hits there is no chance of a doubled figure, so one call is enough.
        EXPECT_EQ(blow.get_Damage(target, {.canCrit = false}), one.damage);
    }
}

TEST(damage, draws_once_for_a_critical_hit_and_doubles) {
    test_field field;
    critter& target = field.add_Enemy();
    plain_attack& blow = field.arm(field.add_Tower(), FIRE);
    int critical = 0;
    for (int i = 0; i < 990; ++i) {
        const std::uint32_t before = Rndm::currentSeed();
        const int damage = blow.get_Damage(target);
        const std::uint32_t after = Rndm::currentSeed();
        EXPECT_EQ(damage, blow.isCrit ? 74 : 37);
        critical += blow.isCrit;
        // Goes back to the state before the call and draws once by hand. The states agree only if
        // get_Damage drew exactly once; a further draw would shift all the chance that follows. It
        // also leaves the generator where the call left it, so the next round sees new draws.
        Rndm::seed(before);
        Rndm::random();
        EXPECT_EQ(Rndm::currentSeed(), after);
    }
    // 990 * 6 / 99 is 60, and anything from 35 to 85 passes, which leaves room for luck.
    EXPECT_NEAR(critical, 60, 25); // 6 of 99
}

TEST(damage, types_meet_as_the_chart_has_them) {
    // The attacking type comes first: ELECTRIC does nothing to GROUND.
    EXPECT_EQ(attack::check_Types(BUG, FAIRY), 0.5);
    EXPECT_EQ(attack::check_Types(ELECTRIC, GROUND), 0);
    EXPECT_EQ(attack::check_Types(SHADOW, STEEL), 2);
    EXPECT_EQ(attack::check_Types(GRASS, SHADOW), 1);
    EXPECT_EQ(attack::check_Types(0, GRASS), 2);
    EXPECT_EQ(attack::get_Resistant_Type(ELECTRIC), GROUND);
    EXPECT_EQ(attack::get_Resistant_Type(SHADOW), SHADOW);
    // A number without a type of its own, such as 77, still gets an answer.
    EXPECT_EQ(attack::get_Resistant_Type(77), NORMAL);
}

TEST(damage, marks_open_and_close_whom_an_attack_reaches) {
    test_field field;
    critter& bird = field.add_Enemy();
    bird.myProfile.set_Types({FLYING, STEEL});
    attack& quake = field.arm(field.add_Tower(), GROUND);
    // FLYING makes the product 0 whatever STEEL adds. Once the mark lifts that, the 2 of STEEL is
    // left.
    EXPECT_EQ(quake.check_Weakness(GROUND, bird), 0);
    bird.add_Effect(std::make_unique<effects_stamp>(bird, "knocked_down"));
    EXPECT_EQ(quake.check_Weakness(GROUND, bird), 2);

    critter& ghost = field.add_Enemy();
    ghost.myProfile.set_Types({NORMAL, GHOST});
    // The type is passed in, so the GROUND attack can be asked about FIGHT as well.
    EXPECT_EQ(quake.check_Weakness(FIGHT, ghost), 0);
    ghost.add_Effect(std::make_unique<effects_stamp>(ghost, "ghost_exposed"));
    EXPECT_EQ(quake.check_Weakness(FIGHT, ghost), 1);
}

// The marks are stamped on the target, hit is what take_Damage is given, and taken is what must be
// lost. The trace reads the first mark, so a row needs at least one.
struct intake_case {
    int type;
    std::vector<const char*> marks;
    int hit;
    int taken;
};

TEST(intake, weather_and_marks_change_a_hit_by_its_type) {
    // Marks multiply, and fractions are cut: rain and sun together make 100 * 0.5 * 1.5 = 75, and
    // WATER in the sun takes 3 from 7. The last row shows that marks meant for other types leave a
    // hit alone.
    const intake_case cases[] = {
        {FIRE, {"rain_weather"}, 100, 50},
        {FIRE, {"sun_weather"}, 100, 150},
        {FIRE, {"rain_weather", "sun_weather"}, 100, 75},
        {FIRE, {"resistFire"}, 100, 0},
        {ELECTRIC, {"electric_damped"}, 10, 3},
        {WATER, {"sun_weather"}, 7, 3},
        {GRASS, {"grass_field"}, 7, 14},
        {NORMAL, {"rain_weather", "resistFire"}, 9, 9},
    };
    for (const intake_case& one : cases) {
        SCOPED_TRACE(std::to_string(one.type) + " " + one.marks.front());
        test_field field;
        critter& target = field.add_Enemy();
        for (const char* mark : one.marks)
            target.add_Effect(std::make_unique<effects_stamp>(target, mark));
        attack& blow = field.arm(field.add_Tower(), one.type);
        EXPECT_EQ(target.take_Damage(blow.myParent, one.hit, nullptr, 1, &blow), one.taken);
        // The answer of take_Damage and the life really lost have to agree.
        EXPECT_EQ(target.life, target.totalLife - one.taken);
    }
}

TEST(intake, heavy_rain_puts_fire_out) {
    test_field field;
    critter& target = field.add_Enemy();
    field.give_Ability(field.add_Tower(), 170);
    // The ability gets one update to take effect before the hit. The whole 100 must go, where the
    // mark rain_weather would let 50 through.
    field.run(1);
    attack& blow = field.arm(field.add_Tower(), FIRE);
    EXPECT_EQ(target.take_Damage(blow.myParent, 100, nullptr, 1, &blow), 0);
}

TEST(intake, sounds_follow_the_effectiveness) {
    test_field field;
    critter& target = field.add_Enemy();
    for (const double effectiveness : {1.0, 2.0, 0.5, 1.5, std::numeric_limits<double>::quiet_NaN(), -1.0})
        target.take_Damage(nullptr, 1, nullptr, effectiveness);
    // Six hits but four sounds: factors that are no sensible effectiveness must not bring further
    // ones.
    EXPECT_THAT(field.sounds,
                ElementsAre("regularHitSound", "superEffectiveSound", "ineffectiveHitSound", "ineffectiveHitSound"));
}

TEST(intake, a_shield_is_spent_by_every_hit_but_stops_only_some) {
    test_field field;
    critter& target = field.add_Enemy();
    // The shield lasts for three hits. The first is stopped, the second goes through because its
    // attack is not affected by shields, the third because the target hurts itself, yet each uses
    // up one.
    target.add_Effect(std::make_unique<effects_Protect>(target, 3));
    critter& user = field.add_Tower();
    attack& stopped = field.arm(user, NORMAL, 80, 36, {.affectedByProtect = true});
    EXPECT_EQ(target.take_Damage(&user, 10, nullptr, 1, &stopped), 0);
    attack& blow = field.arm(user);
    EXPECT_EQ(target.take_Damage(&user, 10, nullptr, 1, &blow), 10);
    EXPECT_EQ(target.take_Damage(&target, 5, nullptr, 1), 5);
    EXPECT_EQ(target.find_Effect<effects_Protect>(), nullptr);
}

TEST(intake, a_shield_answers_who_touches_it_and_no_burn) {
    for (const char* key : {"shield_contact_weaken", "shield_contact_spikes"}) {
        SCOPED_TRACE(key);
        test_field field;
        critter& target = field.add_Enemy();
        field.arm(target);
        auto shield = std::make_unique<effects_Protect>(target);
        shield->myType = key;
        target.add_Effect(std::move(shield));
        critter& user = field.add_Tower();
        attack& touch = field.arm(user, NORMAL, 80, 36, {.makesContact = true, .affectedByProtect = true});
        // One kind of shield takes life, the other lowers attack by two stages; either counts as
        // an answer.
        const auto is_Answered = [](const critter& who) {
            return who.life < who.totalLife || who.get_Stage(STAT_ATTACK) == -2;
        };
        // Here the target is named as the source of its own hit. The shield stops it but must not
        // turn on its bearer, although the attack makes contact.
        EXPECT_EQ(target.take_Damage(&target, 10, nullptr, 1, &touch), 0);
        EXPECT_FALSE(is_Answered(target));
        EXPECT_EQ(target.take_Damage(&user, 10, nullptr, 1, &touch), 0);
        EXPECT_TRUE(is_Answered(user));
    }
}

TEST(intake, a_decoy_takes_the_damage_until_it_breaks) {
    test_field field;
    critter& target = field.add_Enemy();
    auto made = std::make_unique<effects_substitute>(target);
    // The reference is taken before ownership passes to the target, so that the test can still set
    // the values of the decoy.
    effects_substitute& decoy = *made;
    target.add_Effect(std::move(made));
    decoy.currentHealth = 100;
    decoy.endHealth = 76;
    target.life = 101;
    target.take_Damage(nullptr, 10, nullptr, 1);
    EXPECT_EQ(target.life, 101);
    target.take_Damage(nullptr, 20, nullptr, 1);
    // After 10 the decoy has 90 left, above its end of 76, and life stays. After 20 more it would
    // have 70, so it breaks and life drops to 76, not to the 71 that 30 points would leave.
    EXPECT_EQ(target.life, 76);
    EXPECT_EQ(target.find_Effect<effects_substitute>(), nullptr);
}

TEST(intake, three_lives_more) {
    test_field field;
    critter& target = field.add_Enemy();
    target.add_Effect(std::make_unique<effects_CountDown>(target, "survive_lethal_count", 3));
    // The second and third hits find a life of 1 already and must still be survived; the fourth
    // finds the count used up.
    for (int i = 0; i < 3; ++i) {
        target.take_Damage(nullptr, 999, nullptr, 1);
        EXPECT_EQ(target.life, 1);
    }
    target.take_Damage(nullptr, 999, nullptr, 1);
    EXPECT_FALSE(target.alive);
}

TEST(intake, gives_hits_back) {
    test_field field;
    critter& target = field.add_Enemy();
    critter& user = field.add_Tower();
    for (const char* mark : {"return_damage_any", "return_damage_physical", "return_damage_special"})
        target.add_Effect(std::make_unique<effects_stamp>(target, mark));
    attack& blow = field.arm(user);
    target.take_Damage(&user, 33, nullptr, 1, &blow);
    // Three marks, but only two parts come back: 33 * 1.5, cut to 49, and 33 * 2. Though hit back
    // twice, the user lists the target once.
    EXPECT_EQ(user.totalLife - user.life, 49 + 66);
    EXPECT_THAT(user.hit_Me_List, ElementsAre(&target));
}

TEST(fainting, two_that_fall_together_fall_once) {
    test_field field;
    critter& one = field.add_Enemy();
    critter& other = field.add_Tower();
    for (critter* who : {&one, &other})
        who->add_Effect(std::make_unique<effects_stamp>(*who, "fall_together"));
    one.take_Damage(&other, 9999, nullptr, 1);
    // The one dragged along is reported first, as it falls while the other is still falling. Its
    // own mark must not start the round again, so each name appears once.
    EXPECT_THAT(field.fainted, ElementsAre(&other, &one));
    EXPECT_EQ(one.take_Healing(nullptr, 50), 0);
    // What comes later waits until it is revived.
    other.add_Effect(new_Timer(other, 1, std::make_unique<effects_stamp>(other, "late")));
    field.run(5);
    other.revive(1);
    // The timer was set for one update, yet five have passed, so it stood still while its bearer
    // was down. A single entry also means that fall_together did not outlast the fainting.
    EXPECT_EQ(other.get_Effect_List().size(), 1);
    field.run(5);
    EXPECT_TRUE(other.get_Effect_List().empty());
}

TEST(fainting, who_falls_by_its_own_blow_takes_the_target_along_once) {
    test_field field;
    critter& target = field.add_Enemy();
    critter& user = field.add_Tower();
    target.add_Effect(std::make_unique<effects_stamp>(target, "return_damage_any"));
    user.add_Effect(std::make_unique<effects_stamp>(user, "fall_together"));
    // The blow of 120 comes back as 180 and fells the user, whose mark then pulls down the target
    // in the middle of its own take_Damage. It must not be reported a second time.
    target.take_Damage(&user, 120, nullptr, 1, &field.arm(user));
    EXPECT_THAT(field.fainted, ElementsAre(&target, &user));
}

TEST(fainting, a_higher_level_does_not_fall_along) {
    test_field field;
    critter& weak = field.add_Enemy(10);
    critter& strong = field.add_Tower();
    weak.add_Effect(std::make_unique<effects_stamp>(weak, "fall_together"));
    weak.take_Damage(&strong, 9999, nullptr, 1);
    EXPECT_EQ(strong.life, strong.totalLife);
}

struct experience_case {
    const char* what;
    int hitters;
    bool wild;
    int bonusLevel;
    int variant;
    const char* sponsor;
    int gained;
};

TEST(experience, is_shared_by_those_who_hit) {
    // A share of 91.4 is cut to 91, and half of that to 45. The tenfold row keeps the fraction
    // until later and gives 914, while the hundredfold one starts from 91. With both extras the
    // bonus comes first: 91 * 1.3 is cut to 118, and 118 * 1.5 is 177; the other way round would
    // give 176.
    const experience_case cases[] = {
        {"alone", 1, true, 0, 0, "main", 91},
        {"two", 2, true, 0, 0, "main", 45},
        {"not to be caught", 1, false, 0, 0, "main", 914},
        {"bonus level", 1, true, 50, 0, "main", 118},
        {"variant", 1, true, 0, 1, "main", 136},
        {"variant with bonus", 1, true, 50, 1, "main", 177},
        {"edition", 1, true, 0, 0, "hacked", 9100},
    };
    for (const experience_case& one : cases) {
        SCOPED_TRACE(one.what);
        test_field field;
        field.bonusLevel = one.bonusLevel;
        field.sponsor = one.sponsor;
        profile_critter& record = field.new_Record(10);
        record.base_Experience = 64;
        record.canCapture = one.wild;
        critter& enemy = field.add_Enemy(record);
        for (int i = 0; i < one.hitters; ++i) {
            critter& hitter = field.add_Tower();
            hitter.myProfile.shiny = one.variant;
            enemy.new_Hit_Me(hitter);
        }
        // One that has fallen meanwhile neither gains nor counts.
        critter& fallen = field.add_Tower();
        // Listed while still standing, then felled before the enemy. If it counted, the row with
        // two hitters would give 30 instead of 45.
        enemy.new_Hit_Me(fallen);
        fallen.take_Damage(nullptr, 9999, nullptr, 1);
        enemy.take_Damage(nullptr, 9999, nullptr, 1);
        EXPECT_EQ(field.get_Tower_List().front()->myProfile.experience, one.gained);
        EXPECT_EQ(fallen.myProfile.experience, 0);
    }
}

TEST(experience, is_for_whoever_takes_aim_on_either_side) {
    test_field field;
    critter& fallen = field.add_Standing();
    critter& careless = field.add_Standing();
    critter& tower = field.add_Tower();
    fallen.take_Damage(&field.add_Tower(), 1, nullptr, 1);
    for (critter* who : {&careless, &tower}) {
        field.arm(*who);
        who->myCooldown = 0;
        who->myProfile.canAttackTowers = true;
        who->checkEnemy({&fallen});
    }
    // Taking aim is enough to be listed, even for careless, who stands on the same side as fallen.
    // The tower that dealt the 1 point is not listed, as it never aimed.
    EXPECT_THAT(fallen.hit_Me_List, ElementsAre(&careless, &tower));
}

TEST(experience, levels_up_to_the_cap) {
    test_field field;
    critter_Tower& who = field.add_Tower(0, 60, field.new_Record(99));
    // Starting from 1 makes it visible that a new level fills life up again.
    who.life = 1;
    who.receive_Experience(700000);
    EXPECT_EQ(who.myProfile.get_Level(), 100);
    EXPECT_EQ(who.life, who.totalLife);
    EXPECT_THAT(field.get_Growing(), ElementsAre(testing::Pair(&who, 0)));
    who.receive_Experience(900000);
    EXPECT_EQ(who.myProfile.get_Level(), 100);
    // At the cap further experience is dropped, not stored, and no second entry for growing
    // appears.
    EXPECT_EQ(who.myProfile.experience, 700000);
    EXPECT_EQ(field.get_Growing().size(), 1);
}

} // namespace

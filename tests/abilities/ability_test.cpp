/*
 * Checks abilities and weathers by playing short scenes on fields made for the test. A scene
 * places critters, gives them abilities by number, lets a counted number of updates pass with run,
 * and then compares damage, stages, factors, marks or names. Many counts sit right at a border,
 * one update before and one after, so they change with the timing of the game. Names are read with
 * take_Name, which also takes them off, so asking twice in a row gives a different answer the
 * second time.
 */
#include "attacks/arena.h"
#include "battle/becomes.h"
#include "battle/holds.h"
#include "battle/test_field.h"
#include "field/weather.h"

#include <gmock/gmock.h>

namespace {

// Puts a bare stamp on a critter, so that a test can set a state such as "knocked_down" or
// "sun_weather" without playing what leads to it.
void mark(critter& who, const char* key) {
    who.add_Effect(std::make_unique<effects_stamp>(who, key));
}

// One blow and its two results. `mine` is the ability of the user and `its` that of the target, 0
// for none. The two figures are kept apart because an ability can act while the damage is worked
// out, when it arrives, or at both points.
struct blow_case {
    const char* what;
    int mine;
    int its;
    int type;
    bool physical;
    int figure; // what the attack works out
    int taken;  // what is left when it arrives
    std::function<void(critter& user, critter& target, plain_attack& with)> prepare = {};
    attack_traits traits = {};
};

// The plain blow of 37 is the measure for the other rows. Ability 181 shows both points: 37 is
// halved to 18 in the figure, and 18 to 9 on arrival. Fire on grass doubles 37 to 74, and ability
// 136 leaves three quarters of that, 55. Fire on water is halved, and ability 15 doubles it back
// to 37.
TEST(abilities, change_blows_on_both_sides) {
    const blow_case cases[] = {
        {"nobody answers", 0, 0, FIRE, true, 37, 37},
        {"a punch", 45, 0, FIRE, true, 43, 43, {}, {.isPunchAttack = true}},
        {"no punch", 45, 0, FIRE, true, 37, 37},
        {"twice as strong", 150, 0, FIRE, true, 70, 70},
        {"twice as strong, but special", 150, 0, FIRE, false, 37, 37},
        {"halved at both points", 0, 181, FIRE, true, 18, 9},
        {"halved, but broken through", 63, 181, FIRE, true, 37, 37},
        {"absorbed", 0, 28, FIRE, true, 0, 0},
        {"not absorbed", 0, 28, WATER, true, 37, 37},
        {"normal turned to ice", 183, 0, NORMAL, true, 94, 94,
         [](auto&, auto& target, auto&) { target.myProfile.set_Types({GRASS}); }},
        {"off the ground", 0, 50, GROUND, true, 0, 0},
        {"off the ground, knocked down", 0, 50, GROUND, true, 37, 37,
         [](auto&, auto& target, auto&) { mark(target, "knocked_down"); }},
        {"less of what is strong", 0, 136, FIRE, true, 55, 55,
         [](auto&, auto& target, auto&) { target.myProfile.set_Types({GRASS}); }},
        {"more of what is weak", 15, 0, FIRE, true, 37, 37,
         [](auto&, auto& target, auto&) { target.myProfile.set_Types({WATER}); }},
        {"blind to stages", 61, 0, FIRE, true, 37, 37,
         [](auto&, auto& target, auto& with) { with.do_Change_Defense(target, 6); }},
        {"sick and angry", 3, 0, FIRE, true, 53, 53,
         [](auto& user, auto&, auto& with) { with.do_Burn(user, 100, false); }},
    };
    for (const blow_case& one : cases) {
        SCOPED_TRACE(one.what);
        test_field field;
        critter& user = field.add_Tower();
        critter& target = field.add_Standing();
        field.give_Ability(user, one.mine);
        field.give_Ability(target, one.its);
        plain_attack& with = field.arm(user, one.type, 80, 36, one.traits);
        with.physical = one.physical;
        // None of the rows strikes with a dragon attack, so no bonus for sharing the user's type
        // gets into the figures.
        user.myProfile.set_Types({DRAGON});
        // Comes last, because a row may need the armed attack, or set types and stages on the
        // finished scene.
        if (one.prepare)
            one.prepare(user, target, with);
        // Critical hits are off, as luck would make the exact figures fail now and then.
        const int figure = with.get_Damage(target, {.canCrit = false});
        EXPECT_EQ(figure, one.figure);
        EXPECT_EQ(with.do_Damage(target, figure), one.taken);
    }
}

// The border is a third of 100: 34 is above it and 33 below. The life goes back to 34 at the end
// to show that both the stronger blow and the glow are taken away again, not just added. The
// update between lets the ability notice the new life.
TEST(abilities, a_pinch_makes_stronger_for_as_long_as_it_lasts) {
    test_field field;
    critter& user = field.add_Tower();
    critter& target = field.add_Standing();
    field.give_Ability(user, 25);
    attack& with = field.arm(user, FIRE);
    user.totalLife = 100;
    for (const auto& [life, damage] : {std::pair{34, 37}, {33, 54}, {34, 37}}) {
        user.life = life;
        field.run(1);
        EXPECT_EQ(with.get_Damage(target, {.canCrit = false}), damage) << life;
        EXPECT_EQ(user.myGfx->glows.size(), damage == 54 ? 1 : 0);
    }
}

// Ability 110 brings sun, 170 a rain that sun cannot replace, and 52 keeps any weather from being
// felt. Ability 32 doubles the walker's speed in the sun, so its factor shows whether a change of
// weather also reaches the abilities that depend on it.
TEST(weathers, give_way_and_end_with_whoever_holds_them) {
    test_field field;
    critter& walker = field.add_Standing();
    critter& sunny = field.add_Tower();
    critter& strong = field.add_Tower();
    critter& lock = field.add_Tower();
    // Asks through the walker and not the field, so it tells what a critter feels, which ability
    // 52 can change.
    const auto over = [&](weather which) { return is_Under_Weather(walker, which); };
    field.give_Ability(walker, 32);
    field.give_Ability(sunny, 110);
    field.run(1);
    EXPECT_TRUE(over(weather::sun));
    EXPECT_EQ(walker.get_Factor(STAT_SPEED), 2);

    field.give_Ability(strong, 170);
    field.run(2);
    EXPECT_TRUE(over(weather::rain) && !over(weather::sun));
    EXPECT_EQ(walker.get_Factor(STAT_SPEED), 1);
    EXPECT_TRUE(field.is_PrimordialSea());
    field.run(300);
    EXPECT_TRUE(over(weather::rain)); // the sun cannot come back against it

    field.give_Ability(lock, 52);
    field.run(1);
    EXPECT_FALSE(over(weather::rain));
    field.give_Ability(lock, 0);
    strong.inPlay = false;
    strong.remove_Graphic();
    // Asked without an update between: the sea has to end together with its holder's stay. The sun
    // of the one still standing there needs longer, and is back after 201 updates.
    EXPECT_FALSE(field.is_PrimordialSea());
    field.run(201);
    EXPECT_TRUE(over(weather::sun));
    field.run(1801);
    // Does not ask whether the sun is over, only that the mark on the walker and the weather on
    // the field agree. A mark left behind without a weather would fail here.
    EXPECT_EQ(over(weather::sun), find_Weather(field) != nullptr);
}

// The one with ability 52 stands on spot 1, and the bringer of sun comes in from the bench to that
// same spot. For 200 updates there must be no weather, and with the next one it must be there.
TEST(weathers, wait_for_whoever_makes_room_to_be_gone) {
    arena field;
    field.give_Ability(field.place(1), 52);
    critter& sunny = field.place(2);
    field.send_To_Bench(sunny);
    sunny.put_Ability(nullptr, ability_Utility::get_Ability(sunny, 110));
    field.move_To_Spot(sunny, 1);
    field.run(200);
    EXPECT_FALSE(find_Weather(field));
    field.run(1);
    EXPECT_TRUE(find_Weather(field));
}

// An ability put on somebody who already stands on the field brings no weather, however long one
// waits; here 250 updates. Moving to another spot counts as an entry and brings it. Each step
// names a spot other than the present one, 2 and then 1, and clears the weather for the next
// maker.
TEST(weathers, wait_for_the_next_entry_of_whoever_can_bring_them_only_now) {
    arena field;
    critter& who = field.place(1);
    for (const auto& [maker, next] : {std::pair{110, 2}, {171, 1}}) {
        who.put_Ability(nullptr, ability_Utility::get_Ability(who, maker));
        field.run(250);
        EXPECT_FALSE(find_Weather(field)) << maker;
        field.move_To_Spot(who, next);
        field.run(2);
        EXPECT_TRUE(find_Weather(field)) << maker;
        field.remove_Weathers();
    }
}

TEST(weathers, hail_strikes_five_times_and_spares_ice) {
    test_field field;
    critter& maker = field.add_Tower();
    critter& victim = field.add_Standing();
    critter& icy = field.add_Standing();
    icy.myProfile.set_Types({ICE});
    start_Weather(maker, weather::hail, new_Attack(maker, ICE).get());
    field.run(300);
    // The division is one of whole numbers, as in the game: 360 / 16 is 22 and not 22.5, so five
    // strikes take 110 life.
    EXPECT_EQ(victim.totalLife - victim.life, 5 * (360 / 16));
    EXPECT_EQ(icy.life, icy.totalLife);
    EXPECT_FALSE(is_Under_Weather(victim, weather::hail));
}

// The rain is stopped from outside at 1799 updates, just before its own end. The mark must go at
// once, with no further update to tidy it up.
TEST(weathers, take_their_marks_along_also_when_they_are_about_to_clear_up) {
    test_field field;
    critter& who = field.add_Tower();
    start_Weather(who, weather::rain);
    field.run(1799);
    EXPECT_TRUE(is_Under_Weather(who, weather::rain));
    field.remove_Weathers();
    EXPECT_FALSE(is_Under_Weather(who, weather::rain));
}

// Mist and rain are started one after the other and must both hold, so a terrain does not push out
// a weather. The flying one feels the rain but not the mist.
TEST(weathers, terrains_reach_the_ground) {
    test_field field;
    critter& maker = field.add_Tower();
    critter& bird = field.add_Standing();
    bird.myProfile.set_Types({FLYING});
    start_Weather(maker, weather::mist);
    start_Weather(maker, weather::rain);
    field.run(1);
    EXPECT_TRUE(is_Under_Weather(maker, weather::mist) && is_Under_Weather(maker, weather::rain));
    EXPECT_TRUE(!is_Under_Weather(bird, weather::mist) && is_Under_Weather(bird, weather::rain));
}

// A factor must be undone exactly once, whichever of the ability, its cover and the sun ends
// first. The speed is 4 without help and 8 in the sun; a factor taken off twice would leave 2, and
// one forgotten 8.
TEST(abilities, factors_come_back_right_whatever_ends_first) {
    test_field field;
    critter& who = field.add_Enemy();
    field.give_Ability(who, 32);
    mark(who, "sun_weather");
    // The stamp alone does not wake the ability, so it is told of the weather by hand.
    who.myAbility->tell(on_Weather);
    EXPECT_EQ(who.xSpeed, 8);
    // Another ability lies over it for a while, and the sun goes meanwhile.
    wear_Ability(who, 0, "", "other");
    field.run(1);
    EXPECT_EQ(who.xSpeed, 4);
    // The sun goes while ability 32 lies covered. When the cover goes too, 32 is back but must
    // find no sun to double the speed for.
    who.find_Effect<effects_stamp>("sun_weather")->remove_Me();
    who.find_Effect<effects_change_ability>()->remove_Me();
    EXPECT_EQ(who.xSpeed, 4);
    EXPECT_EQ(who.myAbility->get_Num(), 32);

    // With another form comes an ability that nothing lies over.
    wear_Ability(who, 0, "", "other");
    field.run(1);
    who.put_Ability(nullptr, ability_Utility::get_Ability(who, 50));
    EXPECT_EQ(who.myAbility->get_Num(), 50);
    who.find_Effect<effects_change_ability>()->remove_Me();
    EXPECT_EQ(who.myAbility->get_Num(), 50);

    // One that ends beneath another takes nothing along that belongs to that one.
    wear_Ability(who, 0, "", "ability_suppressed");
    wear_Ability(who, 163, "");
    field.run(1);
    ASSERT_TRUE(who.find_Effect<effects>(ability::wornMark));
    who.find_Effect<effects_change_ability>("ability_suppressed")->remove_Me();
    EXPECT_TRUE(who.find_Effect<effects>(ability::wornMark));
}

// Ability 35 lowers the attack of opponents by one stage, both of the one already there and of the
// one that comes later, but not of a partner.
TEST(abilities, act_on_opponents_that_are_there_and_that_come) {
    test_field field;
    critter& first = field.add_Enemy();
    critter& owner = field.add_Tower();
    critter& partner = field.add_Tower();
    field.give_Ability(owner, 35);
    critter& second = field.add_Enemy();
    EXPECT_EQ(first.get_Stage(STAT_ATTACK), -1);
    EXPECT_EQ(second.get_Stage(STAT_ATTACK), -1);
    EXPECT_EQ(partner.get_Stage(STAT_ATTACK), 0);

    // What somebody gets on the field begins when it is moved there, and only once.
    wear_Ability(partner, 35, "");
    field.run(1);
    EXPECT_EQ(second.get_Stage(STAT_ATTACK), -1);
    // The first move sets the partner's worn ability off and takes the second enemy from -1 to -2.
    // The second move must not add another stage.
    for (int moves = 0; moves < 2; ++moves) {
        partner.set_Graphic();
        EXPECT_EQ(second.get_Stage(STAT_ATTACK), -2);
    }

    field.give_Ability(owner, 18);
    critter& bird = field.add_Enemy();
    EXPECT_TRUE(bird.find_Effect<effects_Trap_Critter>());
    // The trap hangs on its owner: once the owner has fallen and an update has passed, the
    // newcomer has to be free.
    owner.take_Damage(nullptr, 9999, nullptr, 1);
    field.run(1);
    EXPECT_FALSE(bird.find_Effect<effects_Trap_Critter>());
}

// Ability 34 takes a quarter off the damage of friends but not of its own holder: 100 becomes 75
// for the other. With two holders they guard each other, and 10 becomes 7.5, cut to 7. When the
// second leaves, the first still has the ability but is unguarded again and takes the full 10.
TEST(abilities, auras_last_until_the_last_holder_leaves) {
    test_field field;
    critter& one = field.add_Tower();
    critter& two = field.add_Tower();
    critter& enemy = field.add_Standing();
    field.give_Ability(one, 34);
    EXPECT_EQ(one.take_Damage(&enemy, 100, nullptr, 1), 100); // guards its friends, not itself
    EXPECT_EQ(two.take_Damage(&enemy, 100, nullptr, 1), 75);
    EXPECT_EQ(enemy.take_Damage(&one, 100, nullptr, 1), 100);
    field.give_Ability(two, 34);
    EXPECT_EQ(one.take_Damage(&enemy, 10, nullptr, 1), 7);
    two.remove_Graphic();
    EXPECT_EQ(one.take_Damage(&enemy, 10, nullptr, 1), 10);
}

// Ability 175 shares its factor of 1.5 in the sun. Who leaves while the holder stays loses it, but
// after the holder has left, it stays with those who had it, the holder included. A tower that
// comes later gets none, nor does the enemy.
TEST(abilities, share_the_sun_until_it_sets) {
    test_field field;
    critter_Tower& owner = field.add_Tower();
    critter& ally = field.add_Tower();
    critter_Tower& leaving = field.add_Tower();
    critter& enemy = field.add_Standing();
    field.give_Ability(owner, 175);
    start_Weather(enemy, weather::sun);
    field.run(3);
    field.remove_Tower_From_Level(leaving);
    field.run(1);
    EXPECT_EQ(leaving.get_Factor(STAT_ATTACK), 1);
    field.remove_Tower_From_Level(owner);
    critter& late = field.add_Tower();
    // 3 + 1 + 1700 updates are 1704, still within the roughly 1800 that a sun lasts; the 110
    // further down lead to 1814, past its end.
    field.run(1700);
    for (const auto& [who, factor] : {std::pair{&ally, 1.5}, {&owner, 1.5}, {&late, 1.0}, {&enemy, 1.0}}) {
        EXPECT_EQ(who->get_Factor(STAT_ATTACK), factor);
        EXPECT_EQ(who->get_Factor(STAT_SPECIAL_DEFENSE), factor);
    }
    field.run(110);
    EXPECT_EQ(ally.get_Factor(STAT_ATTACK), 1);
}

/// Who wears a name now; it is taken off.
bool take_Name(critter& who) {
    bool isNamed = false;
    for (effects* one : who.check_Effects<effects_wTimer>()) {
        // Other effects with a timer are no names and stay where they are. Taking the name off
        // lets the next call tell a new greeting from an old one.
        if (!one->myType.starts_with("name: "))
            continue;
        isNamed = true;
        one->remove_Me();
    }
    return isNamed;
}

// The flags say who shows a name in two later moments: the second holder on getting the ability,
// and then the first and the second when somebody new comes. The first must never greet again just
// because a friend got the same ability.
TEST(abilities, greet_only_whom_they_are_news_for) {
    struct greeting {
        int ability;
        bool secondHolder;
        bool newcomer;
        bool newcomerBySecond;
    };
    for (const greeting& one : {greeting{134, true, true, false}, {145, true, false, false}, {36, true, true, true}}) {
        SCOPED_TRACE(one.ability);
        test_field field;
        critter& first = field.add_Tower();
        critter& second = field.add_Tower();
        field.add_Standing();
        field.give_Ability(first, one.ability);
        EXPECT_TRUE(take_Name(first));
        field.give_Ability(second, one.ability);
        EXPECT_EQ(take_Name(second), one.secondHolder);
        EXPECT_FALSE(take_Name(first));
        // Ability 36 is about opponents, so its newcomer must be one; for the others it is another
        // tower.
        if (one.ability == 36)
            field.add_Standing();
        else
            field.add_Tower();
        EXPECT_EQ(take_Name(first), one.newcomer);
        EXPECT_EQ(take_Name(second), one.newcomerBySecond);
    }
    // Nobody walks under its own sign.
    test_field field;
    critter& lonely = field.add_Standing();
    field.give_Ability(lonely, 145);
    EXPECT_FALSE(take_Name(lonely));
}

// Ability 30 tells of items that opponents hold when they meet its holder. The bearer's item is
// there for both holders, so it is told twice in all. The fallen one no longer counts, and the
// poor one gets its item only after both holders have theirs, so it is never told of.
TEST(abilities, tell_each_item_that_was_there_when_somebody_met) {
    test_field field;
    critter& owner = field.add_Tower();
    critter& other = field.add_Tower();
    critter& bearer = field.add_Standing();
    critter& fallen = field.add_Standing();
    critter& poor = field.add_Standing();
    for (critter* who : {&bearer, &fallen})
        who->add_Held_Item(who->find_Held_Item(12));
    field.give_Ability(owner, 30);
    field.run(1);
    int told = take_Name(bearer);
    EXPECT_TRUE(take_Name(owner));
    fallen.take_Damage(&owner, 9999, nullptr, 1);
    field.give_Ability(other, 30);
    poor.add_Held_Item(poor.find_Held_Item(12));
    // Names are taken off in each update, so one that stays up for a while is not counted again.
    // The long run leaves time for names that come late.
    for (int i = 0; i < 1000; ++i) {
        field.run(1);
        told += take_Name(bearer);
        EXPECT_FALSE(take_Name(poor));
        EXPECT_FALSE(take_Name(owner)); // nothing is left to tell
    }
    EXPECT_EQ(told, 2);
}

// Each attempt is made on a plain critter first. It has to work there, or the refusal by the
// guarded one would prove nothing about the ability.
TEST(abilities, guard_against_conditions_and_drops) {
    struct guard_case {
        int ability;
        std::function<bool(attack&, critter&)> try_It;
    };
    const guard_case cases[] = {
        {31, [](attack& a, critter& c) { return a.do_Sleep(c, 100, false); }},
        {125, [](attack& a, critter& c) { return a.do_Poison(c, 100, false); }},
        {117, [](attack& a, critter& c) { return a.do_Burn(c, 100, false); }},
        {40, [](attack& a, critter& c) { return a.do_Flinch(c, 36, 100, false); }},
        {10, [](attack& a, critter& c) { return a.do_Burn(c, 100, true); }},
        {1, [](attack& a, critter& c) { return a.do_Change_Defense(c, -1); }},
        {78, [](attack& a, critter& c) { return a.do_Change_Speed(c, -1); }},
    };
    for (const guard_case& one : cases) {
        SCOPED_TRACE(one.ability);
        test_field field;
        attack& act = field.arm(field.add_Tower());
        critter& plain = field.add_Standing();
        critter& guarded = field.add_Standing();
        field.give_Ability(guarded, one.ability);
        EXPECT_TRUE(one.try_It(act, plain));
        EXPECT_FALSE(one.try_It(act, guarded));
    }
}

// Ability 119 answers only to touch: the first blow makes no contact and costs the user nothing,
// the second costs an eighth of the target's full life. Ability 139 passes itself on by touch, as
// an effect, so ending the user's effects brings back its own, 0.
TEST(abilities, strike_back_and_spread_by_touch) {
    test_field field;
    critter& user = field.add_Tower();
    critter& target = field.add_Standing();
    field.give_Ability(target, 119);
    field.arm(user).do_Attack(&target);
    EXPECT_EQ(user.life, user.totalLife);
    attack& with = field.arm(user, NORMAL, 80, 36, {.makesContact = true});
    with.do_Attack(&target);
    EXPECT_EQ(user.life, user.totalLife - target.totalLife / 8);

    field.give_Ability(target, 139);
    with.do_Attack(&target);
    field.run(1);
    EXPECT_EQ(user.myAbility->get_Num(), 139);
    user.end_All_Effects();
    EXPECT_EQ(user.myAbility->get_Num(), 0);
}

TEST(abilities, disguise_as_the_last_of_the_party) {
    test_field field;
    critter& owner = field.add_Tower();
    critter& last = field.add_Tower();
    critter& caught = field.add_Tower();
    // Whoever comes later can fill a slot before the last one.
    last.partySlot = 6;
    last.myProfile.num = 7;
    caught.myProfile.num = 8;
    field.give_Ability(owner, 37);
    EXPECT_EQ(owner.myProfile.illusionNum, 7);
    owner.take_Damage(&field.add_Standing(), 1, nullptr, 1, &field.arm(field.add_Enemy()));
    EXPECT_EQ(owner.myProfile.illusion, 0);
}

// Ability 104 copies the opponent's 70. Who leaves before the first update has copied nothing yet,
// and the copy must then follow on the next entry. Once made, going and coming must neither drop
// it nor lay a second one over it.
TEST(abilities, are_copied_anew_by_whoever_was_put_back_at_once) {
    test_field field;
    critter& owner = field.add_Tower();
    critter& model = field.add_Standing();
    const auto get_Copies = [&] { return owner.check_Effects<effects_change_ability>().size(); };
    model.myProfile.abilityList = {70};
    field.give_Ability(owner, 104);
    field.tell_Left(owner);
    EXPECT_EQ(get_Copies(), 0);
    field.tell_Entered(owner);
    field.run(1);
    // Once it is there, it stays through the bench.
    field.tell_Left(owner);
    field.tell_Entered(owner);
    EXPECT_EQ(get_Copies(), 1);
    EXPECT_EQ(owner.myAbility->get_Num(), 70);
}

TEST(abilities, tell_their_names_once_in_each_stay) {
    test_field field;
    critter_Tower& who = field.add_Tower();
    field.give_Ability(who, 47);
    const auto names = [&] {
        int shown = 0;
        bool before = false;
        for (int i = 0; i < 300; ++i) {
            field.run(1);
            const bool now = who.find_Effect<effects_wTimer>() != nullptr;
            // Counts only the updates in which a name appears, not those in which it goes on
            // standing there, so one long name is 1 and not hundreds.
            shown += now && !before;
            before = now;
        }
        return shown;
    };
    EXPECT_EQ(names(), 1);
    field.remove_Tower_From_Level(who);
    // Off the field nothing may be shown, though the ability is still there. The return is played
    // by hand: graphic, play flag, then word of the entry.
    EXPECT_EQ(names(), 0);
    who.set_Graphic();
    who.inPlay = true;
    field.tell_Entered(who);
    EXPECT_EQ(names(), 1);
}

TEST(abilities, start_anew_after_a_fall) {
    test_field field;
    critter_Tower& who = field.add_Tower();
    const auto fall_And_Return = [&] {
        // Damage of exactly the life that is left makes it fall. The update after it lets the fall
        // be dealt with before the revival; the last one lets the ability start.
        who.take_Damage(nullptr, who.life, nullptr, 1);
        field.run(1);
        who.revive(0.5);
        who.inPlay = true;
        field.tell_Entered(who);
        field.run(1);
    };
    field.give_Ability(who, 95);
    // Ability 95 changes the form at half life. Coming back with 0.5, the critter has to reach
    // form 2 again after its fall.
    who.life = who.totalLife / 2;
    field.run(1);
    EXPECT_EQ(who.myProfile.form, 2);
    fall_And_Return();
    EXPECT_EQ(who.myProfile.form, 2);

    // Another one lies over it when its holder falls.
    field.give_Ability(who, 47);
    field.run(61);
    EXPECT_TRUE(take_Name(who));
    // The cover must not outlast the fall. If it did, ability 47 would stay hidden and its name
    // would not show again. The 60 updates after the return and the one within it match the 61 of
    // the first time.
    wear_Ability(who, 0, "", "other");
    field.run(1);
    fall_And_Return();
    field.run(60);
    EXPECT_TRUE(take_Name(who));
}

// The sound attack of the tower asks in each update whether the deaf one can be hit. The sign with
// the ability's name has to come fully into view all the same, instead of starting anew at each
// question and staying faint.
TEST(abilities, can_be_read_while_somebody_asks_in_every_update) {
    test_field field;
    critter& deaf = field.add_Standing();
    field.give_Ability(deaf, 122);
    field.arm(field.add_Tower(), NORMAL, 80, 36, {.soundBased = true});
    field.run(10);
    const auto* name = deaf.find_Effect<effects_simple_ani>();
    ASSERT_TRUE(name);
    EXPECT_EQ(name->get_Gfx()->get_Clip("actual").alpha, 1);
}

TEST(abilities, count_their_own_time) {
    test_field field;
    critter& quick = field.add_Standing();
    field.give_Ability(quick, 129);
    // The first stage comes with update 181, the next 180 later, so one more update goes into the
    // start than into each round after it.
    field.run(180);
    EXPECT_EQ(quick.get_Stage(STAT_SPEED), 0);
    field.run(1);
    EXPECT_EQ(quick.get_Stage(STAT_SPEED), 1);
    field.run(180);
    EXPECT_EQ(quick.get_Stage(STAT_SPEED), 2);

    critter& slow = field.add_Enemy();
    field.give_Ability(slow, 163);
    // Half the speed holds from the moment the ability is given, without an update, up to and
    // including update 200; the 201st lifts it.
    EXPECT_EQ(slow.get_Factor(STAT_SPEED), 0.5);
    field.run(200);
    EXPECT_EQ(slow.get_Factor(STAT_SPEED), 0.5);
    field.run(1);
    EXPECT_EQ(slow.get_Factor(STAT_SPEED), 1);

    // While the game is paused, one that has fallen can be back before its next update.
    critter_Tower& back = field.add_Tower();
    field.give_Ability(back, 163);
    // Unlike in the other falls, no update runs between the fall and the return, so whatever is
    // left from before must not keep the ability from starting again. The mark has to be there at
    // once.
    back.take_Damage(nullptr, back.life, nullptr, 1);
    back.revive(1);
    back.inPlay = true;
    field.tell_Entered(back);
    EXPECT_TRUE(back.find_Effect<effects>(ability::wornMark)) << "it starts without a word";
}

} // namespace

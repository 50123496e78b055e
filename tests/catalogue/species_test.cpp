/*
 * Checks what the species records write into a critter and which attacks they return. A test sets
 * the number and whatever else matters, such as form, gender, item or level, and then calls
 * get_Critter_Info, which fills the same object and returns a list of attacks; the needs choose
 * what is worked out. The finder is a global shared by all helpers, so the fixture makes a new one
 * for each test and seeds the random numbers. Several tests fill one object repeatedly, because
 * some values start afresh and others survive.
 */
#include "catalogue/constants.h"
#include "catalogue/utilities.h"
#include "platform/data_file.h"
#include "platform/own_folder.h"
#include "records/finder_critter_info.h"
#include "records/profile_critter.h"
#include "shell/rndm.h"

#include <functional>

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class species_Catalogue : public testing::Test {
protected:
    species_Catalogue() {
        // The asset folder is set before the finder is made, and the seed comes last so that
        // nothing drawn during the set-up can shift the numbers a test gets.
        set_Asset_Folder(find_Own_Folder("assets"));
        utilities::CRITTER_INFO_UTILITY = std::make_unique<finder_Critter_Info>();
        Rndm::seed(3);
    }
    ~species_Catalogue() override { utilities::CRITTER_INFO_UTILITY.reset(); }

    static _critter_utility& get() { return *utilities::CRITTER_INFO_UTILITY; }

    // The preparation has to run before the filling, since form, gender and the like decide what
    // is filled in. The attacks that the call returns are dropped here.
    static profile_critter fill(int num, const std::function<void(profile_critter&)>& prepare = nullptr) {
        profile_critter who;
        who.num = num;
        if (prepare)
            prepare(who);
        get().get_Critter_Info(who, {.abilities = true, .nameCost = true});
        return who;
    }
    // The critter is passed by reference because the call also fills it, so later calls with the
    // same object build on what earlier ones left.
    static std::vector<int> get_Attacks(profile_critter& who, const critter_info_needs& needs) {
        std::vector<int> attacks;
        for (const learned_attack& one : get().get_Critter_Info(who, needs))
            attacks.push_back(one.atk);
        return attacks;
    }
};

} // namespace

TEST_F(species_Catalogue, forms_change_what_they_say) {
    // The inner function keeps its own copy of the number, so it can sit in the table after this
    // call is over.
    const auto mega = [](int which) {
        return [which](profile_critter& who) {
            who.megaEvolve = true;
            who.megaWhich = which;
        };
    };
    const auto form = [](int which) { return [which](profile_critter& who) { who.form = which; }; };
    const auto gender = [](int which) { return [which](profile_critter& who) { who.gender = which; }; };
    const auto charged = [](profile_critter& who) {
        who.megaEvolve = true;
        // From 2 upwards shiny carries a type: 2 + WATER makes WATER the third type of 127, behind
        // BUG and FLYING.
        who.shiny = 2 + WATER;
    };
    const struct {
        int num;
        std::function<void(profile_critter&)> prepare;
        // Where a row calls fill, the expectation is another filling instead of fixed values: 310
        // has to keep the types of its plain form while its abilities change.
        std::vector<int> types;
        std::vector<int> abilities;
    } cases[] = {
        {150, nullptr, {PHYSIC}, {71, 36}},
        {150, mega(1), {PHYSIC, FIGHT}, {39, 39}},
        {15000, mega(2), {PHYSIC}, {31, 31}},
        {127, charged, {BUG, FLYING, WATER}, {189, 189, 189}},
        {306, mega(1), {STEEL}, fill(306, mega(1)).abilityList},
        {310, mega(1), fill(310).get_Type_List(), {12, 35, 109}},
        {351, form(4), {ICE}, {173}},
        {555, form(2), {FIRE, PHYSIC}, {29, 95}},
        {678, gender(profile_critter::BOY), fill(678).get_Type_List(), {5, 38, 41}},
        {678, gender(profile_critter::GIRL), fill(678).get_Type_List(), {5, 38, 153}},
        // Whoever has no such form stays as it is.
        {351, mega(1), {NORMAL}, {173}},
    };
    for (const auto& c : cases) {
        const profile_critter who = fill(c.num, c.prepare);
        EXPECT_EQ(who.get_Type_List(), c.types) << c.num;
        EXPECT_EQ(who.abilityList, c.abilities) << c.num;
    }
}

TEST_F(species_Catalogue, a_refill_brings_the_species_back) {
    profile_critter who = fill(282, [](profile_critter& fresh) { fresh.shiny = 2 + GRASS; });
    // This copy keeps the first filling, against which the second is measured.
    const profile_critter before = who;
    who.base_HP *= 10;
    who.nickname = "Bo";
    get().get_Critter_Info(who, {.nameCost = true});
    EXPECT_EQ(who.base_HP, before.base_HP);
    // A filling that appended types without clearing the list first would make it longer on the
    // second call.
    EXPECT_EQ(who.get_Type_List(), before.get_Type_List());
    EXPECT_EQ(who.nickname, "Bo");
    EXPECT_DOUBLE_EQ(who.base_Height, 1.58);

    // Some species say nothing about the reward.
    who.reward = 20;
    // The same object becomes another species. As nothing overwrites the reward, the 20 stays, so
    // whoever reuses an object takes such values along.
    who.num = 179;
    get().get_Critter_Info(who, {.nameCost = true});
    EXPECT_EQ(who.reward, 20);
}

TEST_F(species_Catalogue, the_item_in_hand_chooses_the_shape) {
    profile_critter who = fill(720);
    EXPECT_EQ(who.base_Attack, 110);
    EXPECT_EQ(who.base_Experience, 270) << "the same in both shapes, whatever the others give";
    who.set_HeldItem(84);
    // The form follows the item at once, while the values wait for a filling.
    EXPECT_EQ(who.form, 1);
    EXPECT_EQ(who.base_Attack, 110) << "only the next filling brings the values";
    get().get_Critter_Info(who, {.nameCost = true, .heldItem = true});
    // The values are read while the form is still 1, which gives 160. Only then does the request
    // for an item empty the hand and with it set the form back to 0, so the critter ends up in the
    // first shape with the values of the second.
    EXPECT_EQ(who.base_Attack, 160);
    EXPECT_EQ(who.get_HeldItem(), 0);
    EXPECT_EQ(who.form, 0);
}

TEST_F(species_Catalogue, variants_learn_more) {
    profile_critter who = fill(130, [](profile_critter& shadow) { shadow.shiny = TYPE_SHADOW; });
    // Even an empty request returns the attacks of the variant: they depend on shiny and level,
    // not on the needs.
    EXPECT_THAT(get_Attacks(who, {}), ElementsAre(510, 511, 626));
    who.set_Level(MAX_LEVEL_2);
    // At MAX_LEVEL_2 two more are appended, and the first three keep their places.
    EXPECT_THAT(get_Attacks(who, {}), ElementsAre(510, 511, 626, 612, 616));
    who.set_Level(MAX_LEVEL_2 - 1);
    who.shiny = 1;
    EXPECT_THAT(get_Attacks(who, {}), IsEmpty());
}

TEST_F(species_Catalogue, teaches_by_kind) {
    const struct {
        int num;
        int gender;
        // Only the end of the list is given. What comes before it differs by species and is not
        // compared.
        std::vector<int> last;
    } cases[] = {
        // Those that all learn come last; some critters have no love, some no sleep, some no patience at all.
        {616, profile_critter::GIRL, {476, 111, 213, 79, 354, 480, 143, 83, 481, 415}},
        {486, profile_critter::GENDERLESS, {213, 79, 354, 480, 415}},
        {120, profile_critter::GENDERLESS, {143, 83, 481, 415}},
        {1010, profile_critter::GENDERLESS, {244, 332, 220, 507, 476, 411, 111, 194, 213, 79, 354, 480, 143, 83, 415}},
    };
    for (const auto& c : cases) {
        profile_critter who;
        who.num = c.num;
        who.gender = c.gender;
        std::vector<int> taught = get_Attacks(who, {.TM = true});
        // Without this a list shorter than the expected one would put the iterator below in front
        // of the beginning. With 30 taught and 5 expected, the first 25 are erased.
        ASSERT_GE(taught.size(), c.last.size());
        taught.erase(taught.begin(), taught.end() - static_cast<std::ptrdiff_t>(c.last.size()));
        EXPECT_EQ(taught, c.last) << c.num;
    }
    profile_critter stubborn;
    stubborn.num = 374;
    EXPECT_THAT(get_Attacks(stubborn, {.TM = true}), IsEmpty());
}

TEST_F(species_Catalogue, nobody_changes_sides_by_growing) {
    for (int num = 1; num <= 721; ++num) {
        if (get().get_Evolve_Level(num) > MAX_LEVEL_2)
            continue;
        profile_critter who = fill(num);
        // The chance is copied first because evolving changes the same object. The comparison is
        // exact, so both species must hold the very same number.
        const double before = who.boyChance;
        who.evolve();
        EXPECT_EQ(who.boyChance, before) << num;
    }
    // What 291 leaves behind is neither, and some of these learn to love all the same.
    for (const int num : {120, 121, 151, 292, 486, 615})
        EXPECT_EQ(get().get_Gender(fill(num).boyChance), profile_critter::GENDERLESS) << num;
}

TEST_F(species_Catalogue, whoever_evolves_by_an_attack_can_learn_it) {
    for (const auto& [num, attack] :
         {std::pair{133, 456}, {439, 214}, {438, 214}, {108, 68}, {221, 296}, {114, 296}, {193, 296}, {190, 293}}) {
        profile_critter who;
        who.num = num;
        // The attack may stand anywhere in the list, at whatever level it is learned.
        EXPECT_THAT(get_Attacks(who, {.moves = true}), testing::Contains(attack)) << num;
    }
}

TEST_F(species_Catalogue, whoever_comes_to_the_woods_can_grow_once) {
    // The secret waves of level 11 bring these at levels 30 to 34, some of them grown by one step.
    for (const int num : {252, 261, 270, 273, 283, 285}) {
        profile_critter who;
        who.num = num;
        // At most 30 means that even the lowest level of these waves is enough for the first step.
        // More than 34 for the next shape means that the highest is not enough for a second.
        EXPECT_LE(get().get_Evolve_Level(who.num), 30) << num;
        who.num = who.get_Evolution();
        EXPECT_GT(get().get_Evolve_Level(who.num), 34) << num;
    }
}

TEST_F(species_Catalogue, only_the_first_attack_of_a_level_is_offered) {
    profile_critter who;
    who.num = 379;
    who.set_Level(41);
    const std::vector<learned_attack> all = get().get_Critter_Info(who, {.moves = true});
    std::vector<int> now;
    for (const learned_attack& one : all) {
        if (one.lvl == 41)
            now.push_back(one.atk);
    }
    // Exactly two attacks at this level are needed, or the choice between them would prove
    // nothing.
    ASSERT_EQ(now.size(), 2U);
    EXPECT_EQ(get().get_Move_Level(who), now[0]);
    who.move2 = now[0];
    // Knowing the first does not bring the second forward: the answer is 0, as when there is
    // nothing to learn.
    EXPECT_EQ(get().get_Move_Level(who), 0);
}

TEST_F(species_Catalogue, draws_only_for_what_is_asked) {
    // With the same seed, the number after a filling shows whether the filling has drawn any
    // itself. If it has, the sequence has moved on and another number comes out.
    const auto next = [](int num, const critter_info_needs& needs) {
        Rndm::seed(77);
        profile_critter who;
        who.num = num;
        get().get_Critter_Info(who, needs);
        return Rndm::integer(1, 1000000);
    };
    // This filling is the yardstick. Species 19 must differ from it only when an item is asked
    // for, and 201 only with nameCost.
    const int untouched = next(1, {.abilities = true, .nameCost = true, .heldItem = true});
    EXPECT_EQ(next(19, {.abilities = true, .nameCost = true}), untouched);
    EXPECT_NE(next(19, {.heldItem = true}), untouched);
    EXPECT_EQ(next(201, {.moves = true}), untouched);
    EXPECT_NE(next(201, {.nameCost = true}), untouched);
}

TEST_F(species_Catalogue, describes_each_form) {
    const auto describe = [](int num, int item = 0) {
        profile_critter who;
        who.num = num;
        // The item is set after the number because it can change the form, as with 720 and item
        // 84. The critter is not filled before it is described.
        who.set_HeldItem(item);
        return static_cast<const finder_Critter_Info&>(get()).get_Description(who);
    };
    // 722 is the first number past the 721 that the growth test goes through, and it gives a text
    // rather than a failure.
    EXPECT_EQ(describe(722), "Not Available.");
    EXPECT_EQ(describe(15000), describe(150));
    EXPECT_NE(describe(720), describe(720, 84));
}

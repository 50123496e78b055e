/*
 * Plays small battles in which critters hold numbered items, and checks when an item acts, when it
 * is used up and whom it belongs to afterwards. Two places are compared throughout: the item held
 * in battle, which can be eaten, stolen or knocked off, and the number in the holder's record,
 * which tells what stays for good. A test sets life, ability or record first and lets updates run,
 * or asks for the item directly through use_Held_Item.
 */
#include "battle/effects.h"
#include "battle/test_field.h"
#include "catalogue/texts.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::Pair;

namespace {

// A failed assertion leaves only this helper, so the calling test goes on without the item.
void hold(critter& who, int number) {
    ASSERT_TRUE(who.add_Held_Item(who.find_Held_Item(number)));
}

TEST(held_items, a_berry_heals_once_at_a_third_of_life) {
    test_field field;
    critter& who = field.add_Tower();
    who.totalLife = 300;
    hold(who, 11);
    // A third of 300 is 100, so 101 is one point too many and the berry must wait through all 40
    // updates.
    who.life = 101;
    field.run(40);
    EXPECT_EQ(who.life, 101);
    // Exactly a third counts already. The berry adds 100 once, empties both the hand and the
    // record, and leaves its number in recycleItem.
    who.life = 100;
    field.run(31);
    EXPECT_EQ(who.life, 200);
    EXPECT_EQ(who.get_Held_Item(), nullptr);
    EXPECT_EQ(who.myProfile.get_HeldItem(), 0);
    EXPECT_EQ(who.recycleItem, 11);
}

TEST(held_items, a_blocked_or_useless_berry_is_kept) {
    test_field field;
    critter& who = field.add_Tower();
    hold(who, 11);
    who.life = 1;
    who.add_Effect(std::make_unique<effects_stamp>(who, "berry_block"));
    field.give_Ability(who, 49);
    field.run(40);
    EXPECT_EQ(who.life, 1);
    // The shown name proves that ability 49 was at work, so the untouched life is not merely a
    // berry that nobody tried.
    EXPECT_TRUE(who.find_Effect<effects>("name: " + get_Ability_Text(49).name)) << "it would eat";
    who.end_All_Effects();
    field.give_Ability(who, 46);
    EXPECT_FALSE(who.use_Held_Item());
    // With ability 46 gone, full life is the one reason left to refuse. The -1 below shows that
    // none of the refusals used up the berry.
    field.give_Ability(who, 0);
    who.life = who.totalLife;
    EXPECT_FALSE(who.use_Held_Item());
    EXPECT_EQ(who.recycleItem, -1);
}

TEST(held_items, a_berry_is_eaten_also_while_healing_is_blocked) {
    test_field field;
    critter& who = field.add_Tower();
    hold(who, 11);
    who.life = 1;
    auto block = std::make_unique<effects_Color_Change>(who, 0x333333, 0.5, true);
    // The block is known by this key, which has to be set before the move, as the pointer is empty
    // afterwards.
    block->myType = "healing_blocked";
    who.add_Effect(std::move(block));
    EXPECT_TRUE(who.use_Held_Item());
    // The berry is spent although it heals nothing: use succeeds, life stays at 1 and the hand is
    // empty.
    EXPECT_EQ(who.life, 1);
    EXPECT_EQ(who.get_Held_Item(), nullptr);
}

TEST(held_items, what_is_left_goes_to_whoever_finds_it) {
    test_field field;
    critter& eater = field.add_Tower();
    critter& finder = field.add_Tower();
    field.give_Ability(finder, 48);
    hold(eater, 11);
    eater.life = 1;
    EXPECT_TRUE(eater.use_Held_Item());
    ASSERT_TRUE(finder.get_Held_Item());
    EXPECT_EQ(finder.get_Held_Item()->myNum, 11);
    // The number has moved to the finder within the same call, so it must not remain with the
    // eater, or the berry could exist twice.
    EXPECT_EQ(eater.recycleItem, -1);
}

TEST(held_items, of_a_giver_are_for_good) {
    test_field field;
    critter& giver = field.add_Tower();
    critter& eater = field.add_Tower();
    eater.myProfile.yourCritter = true;
    field.give_Ability(giver, 186);
    hold(giver, 12);
    hold(eater, 11);
    // At 1 life the eater's own berry goes in the first update, which makes room for the giver's
    // item 12.
    eater.life = 1;
    field.run(1);
    ASSERT_TRUE(eater.get_Held_Item());
    EXPECT_EQ(eater.get_Held_Item()->myNum, 12);
    EXPECT_EQ(eater.myProfile.get_HeldItem(), 12);
    EXPECT_EQ(giver.myProfile.get_HeldItem(), 0);
    // Item 12 halves this blow from 10 to 5. That holds for the new holder and also for the giver,
    // whose hand and record are empty by now.
    for (critter* who : {&giver, &eater}) {
        attack& plain = field.arm(field.add_Standing(), NORMAL);
        EXPECT_EQ(who->take_Damage(plain.myParent, 10, nullptr, 1, &plain), 5) << "what it did stays for the level";
    }
}

TEST(held_items, that_were_stolen_are_their_owners_again_and_nobody_elses) {
    constexpr int berry = 11;
    // What becomes of the berry while the thief has it.
    using turn = void (*)(test_field&, critter&, critter&);
    // The lambdas capture nothing, as they must turn into plain function pointers. What they need
    // comes in as arguments.
    const std::pair<const char*, turn> turns[] = {
        {"eaten, for others to find",
         [](test_field& field, critter& thief, critter& other) {
             // Ability 48 lets the other one pick up what was eaten. Its record must still say 0
             // at the end, since the berry is only on loan.
             field.give_Ability(other, 48);
             thief.life = 1;
             EXPECT_TRUE(thief.use_Held_Item());
             EXPECT_EQ(thief.recycleItem, -1);
         }},
        {"eaten, to grow again",
         [](test_field& field, critter& thief, critter&) {
             field.give_Ability(thief, 120);
             thief.life = 1;
             EXPECT_TRUE(thief.use_Held_Item());
             field.run(2000);
         }},
        {"taken back", [](test_field&, critter& thief, critter& other) { thief.get_Held_Item()->go_To(other); }},
        {"given back", [](test_field&, critter& thief, critter& other) { thief.get_Held_Item()->give_To(other); }},
        {"taken back by its owner",
         [](test_field& field, critter& thief, critter&) {
             // The owner is not among the arguments. It is the first tower the loop below adds, so
             // that order must stay.
             critter& owner = *field.get_Tower_List()[0];
             EXPECT_TRUE(thief.get_Held_Item()->go_To(owner));
             EXPECT_FALSE(owner.get_Held_Item()->dropped);
         }},
    };
    for (const auto& [what, happens] : turns) {
        test_field field;
        critter& owner = field.add_Tower();
        critter& other = field.add_Tower();
        critter& thief = field.add_Standing();
        owner.myProfile.yourCritter = other.myProfile.yourCritter = true;
        hold(owner, berry);
        // This is the theft: the berry changes hands, while the owner's record goes on naming it.
        EXPECT_TRUE(owner.get_Held_Item()->go_To(thief));
        ASSERT_TRUE(thief.get_Held_Item()) << what;
        happens(field, thief, other);
        EXPECT_EQ(owner.myProfile.get_HeldItem(), berry) << what;
        EXPECT_EQ(other.myProfile.get_HeldItem(), 0) << what;
        EXPECT_EQ(thief.myProfile.get_HeldItem(), 0) << what;
    }
}

TEST(held_items, that_make_evolve_ask_until_the_level_has_time) {
    test_field field;
    profile_critter& record = field.new_Record();
    record.num = 25;
    critter& who = field.add_Tower(0, 0, record);
    hold(who, 20);
    field.run(200);
    // Exactly one entry is expected, however many of the 200 updates have asked. The item is kept
    // meanwhile.
    EXPECT_THAT(field.get_Growing(), ElementsAre(Pair(&who, 20)));
    EXPECT_TRUE(who.get_Held_Item());
}

TEST(held_items, that_make_evolve_do_nothing_for_what_their_holder_has_become) {
    test_field field;
    profile_critter& record = field.new_Record();
    record.num = 133;
    critter& who = field.add_Tower(0, 0, record);
    hold(who, 18);
    EXPECT_TRUE(who.get_Held_Item()->evolves_Holder());
    who.drop_Held_Item();
    // A dropped item can still be reached through its holder, but no longer makes it evolve.
    EXPECT_FALSE(who.get_Held_Item()->evolves_Holder());

    profile_critter& other = field.new_Record();
    other.num = 133;
    critter& grown = field.add_Tower(0, 0, other);
    hold(grown, 18);
    // Evolving by other means comes first, so the item finds a holder for which it has nothing
    // left to do.
    grown.evolve();
    EXPECT_FALSE(grown.use_Held_Item());
    field.run(40);
    EXPECT_TRUE(field.get_Growing().empty());
}

TEST(held_items, a_locket_is_opened_by_hand_on_the_bench_too) {
    test_field field;
    profile_critter& record = field.new_Record();
    record.num = 310;
    critter_Tower& who = field.add_Tower(0, 60, record);
    field.remove_Tower_From_Level(who);
    hold(who, 53);
    field.run(100);
    // Waiting alone does nothing on the bench. Only after use_Held_Item do the next 100 updates
    // change the record.
    EXPECT_FALSE(record.megaEvolve);
    EXPECT_TRUE(who.use_Held_Item());
    field.run(100);
    EXPECT_TRUE(record.megaEvolve);
}

TEST(held_items, knocked_off_they_stay_but_help_less) {
    test_field field;
    critter& user = field.add_Tower();
    critter& target = field.add_Standing();
    attack& with = field.arm(user, FIRE);
    hold(user, 39);
    EXPECT_EQ(with.get_Damage(target, {.canCrit = false}), 44);
    hold(target, 12);
    attack& plain = field.arm(user, NORMAL);
    EXPECT_EQ(target.take_Damage(&user, 100, nullptr, 1, &plain), 50);
    EXPECT_TRUE(target.drop_Held_Item());
    EXPECT_FALSE(target.drop_Held_Item());
    EXPECT_EQ(target.take_Damage(&user, 100, nullptr, 1, &plain), 100);
    // A knocked off item still fills the place, so no other can be taken, and the record keeps 12.
    EXPECT_FALSE(target.add_Held_Item(target.find_Held_Item(11)));
    EXPECT_EQ(target.myProfile.get_HeldItem(), 12);

    critter& aiming = field.add_Tower();
    hold(aiming, 37);
    EXPECT_EQ(aiming.get_Factor(STAT_ACCURACY), 1.2);
    const std::shared_ptr<attack> change = new_Attack(aiming);
    change->do_Change_Accuracy(aiming, 1);
    // The stage does not multiply with the item, which would give about 1.6.
    EXPECT_EQ(aiming.get_Factor(STAT_ACCURACY), 1.33);
    // Back to stage 0, so that the last value shows the drop alone: 1 / 1.2 is about 0.83, less
    // than with no item.
    change->do_Change_Accuracy(aiming, -1);
    aiming.drop_Held_Item();
    EXPECT_EQ(aiming.get_Factor(STAT_ACCURACY), 1 / 1.2);
}

TEST(held_items, a_plate_makes_its_one_holder_what_it_is) {
    test_field field;
    profile_critter& record = field.new_Record();
    record.num = 493;
    critter& who = field.add_Tower(0, 60, record);
    critter& target = field.add_Standing();
    hold(who, 128);
    EXPECT_THAT(record.get_Type_List(), ElementsAre(FIRE));
    EXPECT_FALSE(who.get_Held_Item()->can_Lose_Item(true));
    const auto isNamed = [&] { return !who.check_Effects<effects_wTimer>().empty(); };
    // The wrong type has to come first, since the name shown for a FIRE attack would still be
    // there and spoil this check.
    field.arm(who, WATER).get_Damage(target);
    EXPECT_FALSE(isNamed());
    field.arm(who, FIRE).get_Damage(target);
    EXPECT_TRUE(isNamed());
}

} // namespace

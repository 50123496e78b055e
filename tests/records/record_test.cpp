/*
 * Checks the text blocks in which saves are written, the formulas for experience and hit points,
 * evolution, and how a story reports its changed critters. The story tests read back the block
 * that save_Critter returns, value by value in the order of writing. A change stays pending until
 * successful_Save is called, so the tests call it where a save is meant to have arrived.
 */
#include "catalogue/formulas.h"
#include "records/data_extracter.h"
#include "records/profile_story.h"
#include "records/saved_critter.h"

#include <gtest/gtest.h>

namespace {

TEST(data_extracter, counts_the_header_of_a_block_in_its_length) {
    // The header grows with the total it states: 6 and 7 need two characters more, 8 needs three
    // and makes 11, and 97 needs four and makes 101. The first value read back is this total,
    // header included.
    for (const auto& [content, whole] : {std::pair{6, 8}, {7, 9}, {8, 11}, {97, 101}}) {
        dataExtracter block(std::string(static_cast<std::size_t>(content), 'w'));
        block.close_Block();
        EXPECT_EQ(block.data.size(), static_cast<std::size_t>(whole));
        dataExtracter read(block.data);
        EXPECT_EQ(read.get_Next_Value(), whole);
    }
}

TEST(data_extracter, ends_rubbish_with_a_failure) {
    dataExtracter written;
    written.create_Value(1);
    written.create_Value(2147483647, true);
    written.close_Block();
    // Each beginning of the block is tried, from nothing to the whole. A cut one must still let
    // the reads run through, yielding 0 for the last number and a block that does not count as
    // closed.
    for (std::size_t cut = 0; cut <= written.data.size(); ++cut) {
        dataExtracter read(written.data.substr(0, cut));
        read.open_Block();
        read.get_Next_Value();
        const int number = read.get_Next_Value_Double();
        EXPECT_EQ(read.is_Closed(), cut == written.data.size());
        EXPECT_EQ(number, cut == written.data.size() ? 2147483647 : 0);
    }
}

TEST(formulas, grow_as_the_saves_expect) {
    // At 70, 90 and 110 the product falls just below a whole number.
    for (const auto& [level, experience] :
         {std::pair{0, 0}, {1, 0}, {2, 5}, {5, 87}, {70, 240099}, {90, 510299}, {100, 700000}, {110, 931699}})
        EXPECT_EQ(get_Exp_To_Level(level), experience) << level;
    profile_critter who;
    who.base_HP = 45;
    who.set_Level(5);
    // The three results fit twice the base times the level over 100, plus the level, plus 10: for
    // level 5 that is 4.5 + 5 + 10, cut to 19. At level 50 with a cap of 20 it is 18 + 20 + 10 =
    // 48.
    EXPECT_EQ(calculate_HP(who), 19);
    who.set_Level(50);
    who.effectiveLevel = 20;
    EXPECT_EQ(calculate_HP(who), 48) << "a capped level counts";
    who.effectiveLevel = 60;
    EXPECT_EQ(calculate_HP(who), 105) << "a cap raises nobody";
}

TEST(evolution, follows_its_line) {
    struct {
        int from;
        int stone;
        bool day;
        // With stone 17 critter 133 becomes 197 by night and 196 by day, and without a stone it
        // stays 133.
        int to;
    } const cases[] = {{1, 0, false, 2},      {133, 17, false, 197}, {133, 17, true, 196}, {133, 0, false, 133},
                       {361, 26, false, 478}, {361, 0, false, 362},  {44, 27, false, 182}, {236, 0, false, 237}};
    for (const auto& c : cases) {
        profile_critter who;
        who.num = c.from;
        who.shiny = 7;
        // The extra value is the number plus the variant, so it has to move along: 1 + 7 = 8
        // before evolving, 2 + 7 = 9 after.
        who.saveInfo.extra = c.from + 7;
        who.whichStone = c.stone;
        who.evolvedDay = c.day;
        who.abilitySelected = 1;
        who.evolve();
        EXPECT_EQ(who.num, c.to);
        EXPECT_EQ(who.saveInfo.extra, c.to + 7);
        EXPECT_TRUE(who.saveInfo.needEvolve) << "also when it stays what it is";
        EXPECT_EQ(who.abilitySelected, 0);
    }
}

TEST(profile_story, writes_each_change_once) {
    profile_story story(1);
    auto known = std::make_unique<profile_critter>();
    known->num = 25;
    known->set_Level(9);
    known->saveID = 77;
    profile_critter& who = story.add_Critter(std::move(known));
    // Adding the critter leaves marks of its own; clearing them makes sure that only the level and
    // the attack below are written.
    who.saveInfo.reset();
    who.level_Up();
    who.add_Attack(12);

    dataExtracter read(story.save_Critter().block);
    read.open_Block();
    EXPECT_EQ(read.get_Count(), 1);
    // Three changes follow for this critter, each a code with its values: experience, level and
    // moves. The moves fill four places, with 0 for an empty one.
    EXPECT_EQ(read.get_Next_Value(), 3);
    EXPECT_EQ(read.get_Next_Value_Double(), 77);
    EXPECT_EQ(read.get_Next_Value(), EXP);
    EXPECT_EQ(read.get_Next_Value_Double(), 0);
    EXPECT_EQ(read.get_Next_Value(), LEVEL_UP);
    EXPECT_EQ(read.get_Next_Value(), 10);
    EXPECT_EQ(read.get_Next_Value(), MOVES);
    for (const int move : {12, 0, 0, 0})
        EXPECT_EQ(read.get_Next_Value(), move);
    EXPECT_TRUE(read.is_Closed());

    story.successful_Save();
    EXPECT_FALSE(story.need_Critter_Save());
}

TEST(profile_story, tells_of_a_released_critter_once_or_never) {
    profile_story story(1);
    // Each call also confirms the save, so it counts only what changed since the call before.
    const auto count = [&story] {
        dataExtracter read(story.save_Critter().block);
        read.open_Block();
        const int written = read.get_Count();
        story.successful_Save();
        return written;
    };
    profile_critter& who = story.add_Critter(std::make_unique<profile_critter>());
    EXPECT_EQ(count(), 1);
    profile_critter& brief = story.add_Critter(std::make_unique<profile_critter>());
    for (profile_critter* gone : {&who, &brief})
        gone->release();
    // Only the first critter was ever saved, so only its release is news to the service.
    EXPECT_EQ(count(), 1) << "the second came and went between two saves";
    // Their places in the list may still change.
    std::swap(story.critterList[0], story.critterList[1]);
    EXPECT_EQ(count(), 0);
}

} // namespace

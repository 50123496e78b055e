/*
 * Checks how finder_Graphic turns a species number, a variant and a record into a picture, by the
 * name of the art that comes back. The table in the first test goes through get_Name, which builds
 * the record from a case. The other tests look at the height on the map and in the menus, at tint
 * and glow taken over from an earlier clip, and at the pictures of people.
 */
#include "battle/finder_graphic.h"
#include "catalogue/constants.h"
#include "catalogue/formulas.h"
#include "catalogue/utilities.h"
#include "platform/clip.h"
#include "platform/own_folder.h"
#include "records/profile_critter.h"
#include "root/assets.h"
#include "shell/rndm.h"

#include <gtest/gtest.h>

namespace {

// The cases name their members, which C++ allows only in the order of declaration, so a new member
// must keep to the order the cases use.
struct picture_case {
    int num;
    int variant;
    std::string name;
    // False hands over no record at all, which is not the same as an empty one.
    bool hasRecord = true;
    int form = 0;
    int gender = 0;
    int heldItem = 0;
    // 0 for none, otherwise which of the two mega evolutions.
    int mega = 0;
    /// The species of the record, where it shows another.
    int ownNum = 0;
};

std::string get_Name(finder_Graphic& finder, const picture_case& c) {
    profile_critter record;
    record.num = c.ownNum ? c.ownNum : c.num;
    record.gender = c.gender;
    record.set_HeldItem(c.heldItem);
    record.form = c.form;
    record.megaEvolve = c.mega != 0;
    // Set to 1 even without a mega evolution, as megaEvolve alone tells whether there is one.
    record.megaWhich = c.mega == 2 ? 2 : 1;
    // The name is copied into the result before the temporary clip goes away.
    return finder.get_Graphic_By_Num(c.num, nullptr, c.variant, c.hasRecord ? &record : nullptr)->get_Art()->name;
}

} // namespace

TEST(graphic, records_choose_the_picture) {
    open_Assets(find_Own_Folder("assets"));
    finder_Graphic finder;
    // What decides differs by species: for 493 the held item (129 gives "_ice", 123 the plain
    // picture), for 668 and 678 the gender, for 201 the form. The variant matters as well: 19 has
    // "_2" in the regular picture but not in the shiny one.
    const picture_case cases[] = {
        {.num = 7, .variant = 0, .name = "critter_007"},
        {.num = 19, .variant = 0, .name = "critter_019_2"},
        {.num = 19, .variant = TYPE_SHINY, .name = "critter_s_019"},
        {.num = 152, .variant = TYPE_SHADOW, .name = "critter_ss_152_2"},
        {.num = 201, .variant = 0, .name = "critter_201_10", .form = 10},
        {.num = 493, .variant = 0, .name = "critter_493_ice", .heldItem = 129},
        {.num = 493, .variant = 0, .name = "critter_493", .heldItem = 123},
        {.num = 555, .variant = 0, .name = "critter_555_1", .hasRecord = false},
        {.num = 668, .variant = 0, .name = "critter_668_m", .gender = 1},
        {.num = 678, .variant = 0, .name = "critter_678_f", .gender = 3},
        {.num = 681, .variant = TYPE_SHINY, .name = "critter_s_681_1", .form = 1},
        {.num = 720, .variant = 0, .name = "critter_720_t", .form = 1},
        {.num = 150, .variant = TYPE_SHADOW, .name = "critter_ss_150_m_2", .mega = 2},
        {.num = 2009, .variant = 0, .name = "critter_2009"},
        // One that has taken another's shape lends it its form and mega evolution, where there is such a picture.
        {.num = 555, .variant = TYPE_SHADOW, .name = "critter_ss_555_2", .form = 2, .ownNum = 351},
        {.num = 6, .variant = 0, .name = "critter_006_m", .mega = 1, .ownNum = 127},
        {.num = 25, .variant = 0, .name = "critter_025", .form = 2, .mega = 1, .ownNum = 3},
        // What nobody has drawn: the plain picture stands in.
        {.num = 351, .variant = 0, .name = "critter_351", .form = 1},
        {.num = 25, .variant = TYPE_SHINY, .name = "critter_s_025", .mega = 1},
        {.num = 15000, .variant = 0, .name = "critter_ss_15000"},
        {.num = 9999, .variant = 0, .name = "critter"},
    };
    // All cases share one finder, so none may leave anything behind for the next.
    for (const picture_case& c : cases)
        EXPECT_EQ(get_Name(finder, c), c.name);
}

TEST(graphic, size_follows_the_species) {
    // The height does not simply grow with the metres: for species 1, ten times the metres (0.3 to
    // 3) gives about 3.4 times the height, and 3.5 metres give less than 3. Species 24 comes out
    // lower than species 1 at the same 3.5.
    const struct {
        int num;
        double metres, height;
    } cases[] = {{1, 0.3, 34.6}, {1, 3, 118.975}, {1, 3.5, 111.341}, {24, 3.5, 79.9125}, {1, 14.5, 163.371}};
    for (const auto& c : cases)
        EXPECT_NEAR(get_Height_On_Map(c.num, c.metres), c.height, 0.001);

    open_Assets(find_Own_Folder("assets"));
    finder_Graphic finder;
    profile_critter species;
    species.num = 25;
    // Fills in base_Height, which the expected height below is worked out from.
    utilities::CRITTER_INFO_UTILITY->get_Critter_Info(species, {.nameCost = true});
    const auto shown = finder.get_Graphic_By_Num(25, nullptr);
    EXPECT_EQ(shown->get_Label(), "front");
    EXPECT_TRUE(shown->is_Playing());
    // Held on one frame, so that the measured height belongs to a known picture.
    shown->stop_At("left");
    EXPECT_NEAR(shown->get_Height(), get_Height_On_Map(25, species.base_Height), 0.01);

    const auto small = finder.get_UI_Critter_Graphic(20, 300, 25);
    EXPECT_NEAR(small->get_Height(), 20, 0.01);
    EXPECT_FALSE(small->is_Playing());
    // Without the last argument the picture stays below 200 although 500 is offered; with it, it
    // grows to the full 500.
    EXPECT_LT(finder.get_UI_Critter_Graphic(500, 500, 25)->get_Height(), 200);
    EXPECT_NEAR(finder.get_UI_Critter_Graphic(500, 5000, 25, 0, true)->get_Height(), 500, 0.01);
    EXPECT_LT(finder.get_UI_Critter_Graphic(40, 40, 61, 4, true)->get_Height(), 30) << "its wisps need room, too";
}

TEST(graphic, a_new_picture_takes_over_the_tint_but_charged_ones_shine_in_their_own_colour) {
    open_Assets(find_Own_Folder("assets"));
    finder_Graphic finder;
    clip old;
    old.colour = {0x123456, 0.5};
    // One glow in a colour that no charged picture below is expected to have, so that a copied
    // glow cannot be mistaken for an own one.
    old.glows = {{0x00FF00, 6, 1}};
    EXPECT_EQ(finder.get_Graphic_By_Num(25, &old)->glows, old.glows);
    // A charged variant is 2 plus the number of the type. The tint still comes from the old clip,
    // but its glow is replaced, not joined, hence exactly one.
    const auto charged = finder.get_Graphic_By_Num(25, &old, 2 + ICE);
    EXPECT_EQ(charged->colour, old.colour);
    ASSERT_EQ(charged->glows.size(), 1U);
    EXPECT_EQ(charged->glows[0].colour, 0x98D8D8U);
    // Without an old clip the glow comes from the type alone.
    EXPECT_EQ(finder.get_Graphic_By_Num(25, nullptr, 2 + SHADOW)->glows[0].colour, 0xCCCCCCU);
}

TEST(graphic, people_turn_by_mirroring) {
    open_Assets(find_Own_Folder("assets"));
    finder_Graphic finder;
    const auto right = finder.get_Player_Graphic(1, "right", 50);
    EXPECT_EQ(right->get_Art()->name, "char_keeper_boy_walk_left");
    // There is no picture for "right": the left one is shown with its width turned round.
    EXPECT_EQ(right->scaleX, -1);
    EXPECT_EQ(finder.get_Player_Graphic(46, "back", 201)->get_Art()->name, "char_hall_feather_stand_back");
}

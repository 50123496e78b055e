/*
 * Checks the creature and person clips that the library makes from their names: which names exist,
 * which frames a direction runs through, and how a shadow's outer clip steers the inner one called
 * "actual". The last test feeds the parts reader a broken text and compares its list of faults.
 * The assets must be open before the library is asked, so each test that asks it opens them,
 * directly or through get_Clip.
 */
#include "painter/kit.h"
#include "platform/clip.h"
#include "platform/library.h"
#include "platform/own_folder.h"
#include "root/assets.h"

#include <map>
#include <set>

#include <gmock/gmock.h>

namespace {

std::unique_ptr<clip> get_Clip(const std::string& name) {
    open_Assets(find_Own_Folder("assets"));
    // An ASSERT cannot stand in a function that returns a value, so after a failure the clip is
    // asked for all the same.
    EXPECT_TRUE(library::get().find(name)) << name;
    return new_Clip(name);
}

void advance(clip& shown, int ticks) {
    for (int i = 0; i < ticks; ++i)
        shown.advance();
}

} // namespace

TEST(critter_clip, each_of_the_cast_has_the_pictures_of_its_forms_and_no_others) {
    open_Assets(find_Own_Folder("assets"));
    // The second list holds near misses: 003 has "_m" but no "_m_2", and 019 has no picture under
    // its bare number. For these the library must answer null instead of offering something
    // similar.
    const std::pair<std::vector<const char*>, bool> cases[] = {
        {{"critter_025", "critter_s_025", "critter_ss_025", "critter_006_m", "critter_006_m_2", "critter_003_m",
          "critter_720_t", "critter_493_fire", "critter_ss_019", "critter_776", "critter_2009", "critter_4000",
          "critter_ss_15000", "critter_2500"},
         true},
        {{"critter_000", "critter_019", "critter_025_m", "critter_003_m_2", "critter_668", "critter_722",
          "critter_s_776", "critter_s_2009", "critter_2009_m", "critter_2011", "critter_15000"},
         false}};
    for (const auto& [names, isThere] : cases) {
        for (const char* name : names)
            EXPECT_EQ(library::get().find(name) != nullptr, isThere) << name;
    }
}

TEST(critter_clip, walks_in_the_direction_it_is_sent) {
    const auto shown = get_Clip("critter_025");
    EXPECT_EQ(shown->get_Total_Frames(), 65);
    // The four segments cover all 65 frames without a gap.
    const std::map<std::string, std::pair<int, int>> segments = {
        {"front", {1, 17}}, {"left", {18, 33}}, {"back", {34, 49}}, {"right", {50, 65}}};
    for (const auto& [label, frames] : segments) {
        shown->play_From(label);
        EXPECT_EQ(shown->get_Frame(), frames.first);
        // The longest segment has 17 frames, so 50 ticks run past its end at least twice.
        for (int i = 0; i < 50; ++i) {
            shown->advance();
            ASSERT_GE(shown->get_Frame(), frames.first) << label;
            ASSERT_LE(shown->get_Frame(), frames.second) << label;
        }
        EXPECT_GT(shown->get_Height(), 0);
    }
}

TEST(critter_clip, has_as_many_faces_as_its_row_says) {
    open_Assets(find_Own_Folder("assets"));
    // The letter at the end picks the face: 025 goes as far as d, while 026 has not even a b.
    EXPECT_TRUE(library::get().find("critter_025d"));
    EXPECT_FALSE(library::get().find("critter_025e"));
    EXPECT_FALSE(library::get().find("critter_026b"));
}

TEST(critter_clip, shadows_move_inside_a_clip_that_loops_holds_or_starts_late) {
    const auto loops = get_Clip("critter_ss_025");
    const auto holds = get_Clip("critter_ss_242");
    const auto isLate = get_Clip("critter_ss_249");
    const auto isMega = get_Clip("critter_ss_003_m");
    for (clip* shown : {loops.get(), holds.get(), isLate.get(), isMega.get()}) {
        shown->play_From("front");
        // The inner clip is sent to "front" as well, so that a later "back" can only have come
        // from the outer one.
        shown->get_Clip("actual").play_From("front");
        advance(*shown, 20);
        shown->play_From("back");
    }
    EXPECT_EQ(loops->get_Clip("actual").get_Label(), "back");
    EXPECT_EQ(holds->get_Clip("actual").get_Label(), "back");
    // Here the inner clip turns one tick after the outer one; the others have turned at once.
    EXPECT_EQ(isLate->get_Clip("actual").get_Label(), "front");
    isLate->advance();
    EXPECT_EQ(isLate->get_Clip("actual").get_Label(), "back");

    // From 34, 15 ticks lead to 49, and that frame sends the clip back to 34 within the same tick.
    advance(*loops, 15);
    EXPECT_EQ(loops->get_Frame(), 34);
    // This one stays on the last frame of its segment, while the clip inside goes on moving.
    advance(*holds, 40);
    EXPECT_EQ(holds->get_Frame(), 49);
    EXPECT_FALSE(holds->is_Playing());
    EXPECT_TRUE(holds->get_Clip("actual").is_Playing());
    advance(*isMega, 40);
    // Had it looped every 15 ticks like the first, it would be at 44 after 40 of them.
    EXPECT_EQ(isMega->get_Frame(), 49);

    // A still picture: the outer clip first, since its first frame starts the inner one.
    holds->stop_At(1);
    holds->get_Clip("actual").stop_At(1);
    // Some ticks more, to show that neither clip sets the other going again.
    advance(*holds, 5);
    EXPECT_EQ(holds->get_Clip("actual").get_Frame(), 1);
}

TEST(avatar_clip, every_person_has_its_pictures) {
    open_Assets(find_Own_Folder("assets"));
    // "right" is not among the directions, because people turn right by mirroring the left
    // picture.
    for (const char* direction : {"front", "left", "back"}) {
        for (const char* name :
             {"char_keeper_boy_bike_", "char_keeper_girl_surf_", "char_monk_walk_", "char_figure_in_the_dark_stand_"})
            EXPECT_TRUE(library::get().find(std::string(name) + direction)) << name << direction;
    }
    EXPECT_FALSE(library::get().find("char_monk_fish_left"));
    EXPECT_FALSE(library::get().find("char_figure_in_the_dark_walk_left"));
}

TEST(kit, says_which_entry_cannot_be_read) {
    const painting::kit broken(R"([shapes]
cat: 0,0 10,50! 0,x
[parts]
horn: H2 bone tube .6,.5,0,.28 1,1,two,.2
tusk: Q1 bone ball 0,0,0 1
// what follows is whole
ear: H2 main/accent cat .5,.5,0 .5,1,0 1 ; H1 bone ball 0,1,0 .2
[muzzles]
nose: ball 0,0,1)");
    EXPECT_THAT(broken.get_Faults(), testing::ElementsAre("creature-parts.txt:2: \"cat\": \"x\" is no number",
                                                          "creature-parts.txt:4: \"horn\": \"two\" is no number",
                                                          "creature-parts.txt:5: \"tusk\": there is no anchor \"Q1\"",
                                                          "creature-parts.txt:9: \"nose\": lacks its size"));
    // An entry with a fault is dropped, but reading goes on: "ear" comes after two broken parts
    // and is whole. Its use of the broken shape "cat" brings no fifth fault.
    EXPECT_EQ(broken.find_Part("horn"), nullptr);
    ASSERT_NE(broken.find_Part("ear+"), nullptr);
    // The semicolon separates the two rows of the part.
    EXPECT_EQ(broken.find_Part("ear+")->rows.size(), 2u);
}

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
    EXPECT_TRUE(library::get().find(name)) << name;
    return new_Clip(name);
}

void advance(clip& shown, int ticks) {
    for (int i = 0; i < ticks; ++i)
        shown.advance();
}

} // namespace

TEST(critter_clip, all_names_of_the_cast_exist_and_no_others) {
    open_Assets(find_Own_Folder("assets"));
    std::vector<std::string> forms{"", "_m", "_m_2", "_f", "_t", "_fire", "_shadow", "_normal", "_electric"};
    for (const char* word : {"bug", "dark", "dragon", "fairy", "fighting", "flying", "ghost", "grass", "ground", "ice",
                             "poison", "psychic", "rock", "steel", "water"})
        forms.push_back(std::string("_") + word);
    for (int i = 0; i <= 11; ++i)
        forms.push_back("_" + std::to_string(i));
    const auto count = [&forms](const std::string& kind) {
        int found = 0;
        for (const auto& [first, last] :
             {std::pair{0, 800}, {1000, 1012}, {1998, 2012}, {2498, 2510}, {3998, 4005}, {14999, 15001}}) {
            for (int num = first; num <= last; ++num) {
                const std::string text = std::to_string(num);
                const std::string padded = std::string(text.size() < 3 ? 3 - text.size() : 0, '0') + text;
                for (const std::string& form : forms)
                    found += library::get().find("critter_" + kind + padded + form) != nullptr;
            }
        }
        return found;
    };
    EXPECT_EQ(count(""), 831);
    EXPECT_EQ(count("s_"), 815);
    EXPECT_EQ(count("ss_"), 816);
    EXPECT_FALSE(library::get().find("critter_019"));
    EXPECT_TRUE(library::get().find("critter_ss_019"));
    EXPECT_FALSE(library::get().find("critter_2009_m"));
}

TEST(critter_clip, walks_in_the_direction_it_is_sent) {
    const auto shown = get_Clip("critter_025");
    EXPECT_EQ(shown->get_Total_Frames(), 65);
    const std::map<std::string, std::pair<int, int>> segments = {
        {"front", {1, 17}}, {"left", {18, 33}}, {"back", {34, 49}}, {"right", {50, 65}}};
    for (const auto& [label, frames] : segments) {
        shown->play_From(label);
        EXPECT_EQ(shown->get_Frame(), frames.first);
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
        shown->get_Clip("actual").play_From("front");
        advance(*shown, 20);
        shown->play_From("back");
    }
    EXPECT_EQ(loops->get_Clip("actual").get_Label(), "back");
    EXPECT_EQ(holds->get_Clip("actual").get_Label(), "back");
    EXPECT_EQ(isLate->get_Clip("actual").get_Label(), "front");
    isLate->advance();
    EXPECT_EQ(isLate->get_Clip("actual").get_Label(), "back");

    advance(*loops, 15);
    EXPECT_EQ(loops->get_Frame(), 34);
    advance(*holds, 40);
    EXPECT_EQ(holds->get_Frame(), 49);
    EXPECT_FALSE(holds->is_Playing());
    EXPECT_TRUE(holds->get_Clip("actual").is_Playing());
    advance(*isMega, 40);
    EXPECT_EQ(isMega->get_Frame(), 49);

    // A still picture: the outer clip first, since its first frame starts the inner one.
    holds->stop_At(1);
    holds->get_Clip("actual").stop_At(1);
    advance(*holds, 5);
    EXPECT_EQ(holds->get_Clip("actual").get_Frame(), 1);
}

TEST(avatar_clip, every_person_has_its_pictures) {
    open_Assets(find_Own_Folder("assets"));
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
    EXPECT_EQ(broken.find_Part("horn"), nullptr);
    ASSERT_NE(broken.find_Part("ear+"), nullptr);
    EXPECT_EQ(broken.find_Part("ear+")->rows.size(), 2u);
}

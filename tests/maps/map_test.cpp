/*
 * Checks the way of a map from its written lines to a finished picture, with a small kit of
 * drawings in place of the real scenery. The text is read into a map source, and whatever cannot
 * be read is reported and skipped. The source is then either searched for things that get in each
 * other's way or painted as SVG, which some tests read back as a clip. Moving parts take a path of
 * their own: the painted map only names them, and that name is enough to draw them.
 */
#include "maps/check_map.h"
#include "maps/map_life.h"
#include "maps/map_painter.h"
#include "platform/clip.h"
#include "platform/svg_art.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

/// A tree, a tower with a lamp, a raft, a field and two lights.
scenery draw_Scenery() {
    scenery kit;
    // The oak gives a data-size, while the tower, raft and mill give a data-room, the box around
    // the foot that the thing takes up. The leaf has neither and serves only as a part of the oak,
    // and only the mill has a group with frames.
    kit.add(R"svg(<svg xmlns="http://www.w3.org/2000/svg"><style>.cast{fill:#000}</style><defs>
        <path id="leaf" fill="#1F7467" d="M0,0h9v9z"/>
        <g id="oak" data-size="20,56"><use xlink:href="#leaf"/></g>
        <g id="tower" data-room="-40,-100,40,0" data-lamp="0,-90"><path d="M0,0h9v-9z"/></g>
        <g id="raft" data-flat="yes" data-room="-30,-20,30,20"><path d="M0,0h9v-9z"/></g>
        <g id="mill" data-room="-9,-9,9,9"><path d="M0,0h9v-9z"/>
            <g data-frames="11" transform="translate(0,-40)"><g data-keys="1: turn=0; 11: turn=90">
            <path fill="#FF8040" d="M0,0h9v9z"/></g></g></g>
        <pattern id="g_wheat" width="9" height="9"><path d="M0,0h9v-9z"/></pattern>
        <linearGradient id="day"><stop offset="0" stop-color="#808080"/></linearGradient>
        <linearGradient id="dusk" x2="1" y2="0">
            <stop offset="0" stop-color="#FFFFFF"/><stop offset="1" stop-color="#0080FF"/></linearGradient>
        </defs></svg>)svg");
    return kit;
}

// Puts the faults of reading before those of the finished map, so an empty result means that both
// steps found nothing.
std::vector<std::string> find_Faults(const std::string& text) {
    const scenery kit = draw_Scenery();
    std::vector<std::string> faults;
    const map_source map = read_Map(text, kit, faults);
    for (const std::string& line : find_Map_Faults(map, kit))
        faults.push_back(line);
    return faults;
}

} // namespace

TEST(maps, a_wrong_line_is_named_and_left_out) {
    const std::vector<std::pair<std::string, std::string>> lines = {
        {"land desert", "there is no land \"desert\""},
        {"light noon", "there is no light \"noon\""},
        {"barrel 10,10", "there is no word or thing \"barrel\""},
        {"leaf 10,10", "there is no word or thing \"leaf\""},
        {"ground moss 0,0 9,0 9,9", "there is no ground \"moss\""},
        {"plants 1 oak tower", "there is no plant \"tower\""},
        {"spots ice 10,10", "there is no type \"ice\""},
        {"oak 1.5x 10,10", "\"oak\" cannot be read"},
        {"pond 0,0 10,x 9,9", "\"pond\" cannot be read"},
        {"path p 0,0", "\"path\" cannot be read"},
        {"size 800", "\"size\" cannot be read"},
        // Each of these would keep the painter at work for hours.
        {"size 800 1e6", "1e+06 is not between 100 and 4000"},
        {"growth 1e6", "1e+06 is not between 0 and 4"},
        {"plants 0.001 oak", "0.001 is not between 0.7 and 10"},
        {"row 0.00001 oak 1 0,0 300,0", "1e-05 is not between 10 and 4000"},
        {"river 1e6 0,0 300,0", "1e+06 is not between 1 and 4000"},
    };
    const scenery kit = draw_Scenery();
    // The wrong line stands between two good ones, so the checks also show that reading goes on
    // after it. The note behind the light must not become part of its name.
    for (const auto& [line, fault] : lines) {
        std::vector<std::string> faults;
        const map_source map = read_Map("light dusk // late\n" + line + "\noak 2 10,20 30,40\n", kit, faults);
        EXPECT_THAT(faults, ElementsAre("line 2: " + fault)) << line;
        EXPECT_EQ(map.light, "dusk");
        // A line is dropped whole: the pond with a bad second point must not leave a water made of
        // its first.
        EXPECT_TRUE(map.paths.empty() && map.waters.empty() && map.grounds.empty() && map.spots.empty());
        // Both come from the oak line. One more would be left of a wrong line such as "oak 1.5x
        // 10,10".
        ASSERT_EQ(map.things.size(), 2U) << line;
        EXPECT_EQ(map.things[1].scale, 2);
        EXPECT_EQ(map.things[1].written, 3);
    }
}

TEST(maps, nothing_stands_in_the_way) {
    const std::string road = "path p -400,0 right 800\ncandies 100,0\n";
    // The road runs along y 0. The tower's room reaches 100 up from its foot and 40 to either
    // side, so at 200,-30 it ends above the road, and at 0,220 it covers y 120 to 220 and leaves
    // the spot at 0,60 free.
    EXPECT_THAT(find_Faults(road + "spots 0,60\ntower 200,-30 0,220\n"), IsEmpty());
    // Here the room spans y -40 to 60, right across the road.
    EXPECT_THAT(find_Faults(road + "tower 250,60\n"), ElementsAre("line 3: the tower at 250,60 hides path p"));
    // At half size the room spans y 75 to 125: clear of the road, but over the spot.
    EXPECT_THAT(find_Faults(road + "spots 0,100\ntower .5 0,125\n"),
                ElementsAre("line 4: the tower at 0,125 hides the spot at 0,100"));
    EXPECT_THAT(find_Faults(road + "spots 0,20 300,60 300,110 0,275\ncandies 0,-90\n"),
                ElementsAre("the spot at 0,20 lies on the road", "the spots at 300,110 and 300,60 are too close",
                            "the spot at 0,275 sticks out of the picture", "no path reaches the candy at 0,-90"));
    // The first spot is saved by the raft, whose room covers it without hiding it because the raft
    // is flat. The third may lie in the water since its type is water.
    const std::string pond = "pond -300,60 300,60 300,250 -300,250\nspots -100,150 100,150\nspots water 0,200\n";
    EXPECT_THAT(find_Faults(road + pond + "raft -100,150\n"),
                ElementsAre("the spot at 100,150 lies in the water, with no raft under it"));
}

TEST(maps, a_picture_carries_only_what_it_shows) {
    const scenery kit = draw_Scenery();
    std::vector<std::string> faults;
    // With growth 0 nothing is planted, so the oak added further down is the only reason for a
    // leaf in the picture.
    const std::string text = "land snow\ngrowth 0\nlight dusk\ntower 0,-100\n"
                             "path p through -400,0 right 300 front 100 right 500\nspots -200,100\n";
    const std::string bare = paint_Map(read_Map(text, kit, faults), kit);
    EXPECT_THAT(bare, HasSubstr("id=\"tower\""));
    EXPECT_THAT(bare, Not(HasSubstr("id=\"leaf\"")));
    const std::string grown = paint_Map(read_Map(text + "oak 100,-80\n", kit, faults), kit);
    // In the colours of the land, with the parts of which it is made.
    EXPECT_THAT(grown, HasSubstr("<path id=\"leaf\" fill=\"#2F6E86\""));

    const auto art = read_Svg_Clip("map", grown, faults);
    EXPECT_THAT(faults, IsEmpty());
    clip map(art);
    // The path starts at -400 and goes 300 to the right, so its first corner is at x -100, in the
    // same coordinates as the map text.
    EXPECT_EQ(map.get_Clip("wp_1_front_left").x, -100);
    EXPECT_EQ(map.get_Clip("spot_1").y, 100);
}

TEST(maps, what_moves_is_drawn_by_itself_in_the_light_of_its_place) {
    const scenery kit = draw_Scenery();
    std::vector<std::string> faults;
    const std::string map = paint_Map(read_Map("growth 0\nlight dusk\nmill 2 350,0\n", kit, faults), kit);
    EXPECT_THAT(map, Not(HasSubstr("data-frames")));
    const std::size_t at = map.find(lifePrefix);
    ASSERT_NE(at, std::string::npos);
    EXPECT_THAT(map.substr(at), HasSubstr("translate(350.0,0.0) scale(2.00) translate(0,-40)"));

    // The text from the prefix up to the closing quote holds the place, scale and part, which is
    // all that is passed on besides the kit.
    const std::string sails = draw_Life(map.substr(at, map.find('"', at) - at), kit);
    // Near the right end, where little red is left.
    EXPECT_THAT(sails, HasSubstr("fill=\"#10443E\""));
    const auto art = read_Svg_Clip("sails", sails, faults);
    EXPECT_THAT(faults, IsEmpty());
    ASSERT_NE(art, nullptr);
    EXPECT_GE(art->frames, 11);
}

TEST(maps, trees_of_a_scene_stand_under_its_sky_and_beside_its_stage) {
    const scenery kit = draw_Scenery();
    std::vector<std::string> faults;
    const std::string scene = paint_Map(read_Map("size 800 480\nsky 200\ngrowth 4\nplants 1 oak\n", kit, faults), kit);
    const std::string tree = "<use xlink:href=\"#oak\" transform=\"translate(";
    int trees = 0;
    for (std::size_t at = 0; (at = scene.find(tree, at)) != std::string::npos; ++trees) {
        at += tree.size();
        point foot;
        ASSERT_EQ(std::sscanf(scene.c_str() + at, "%lf,%lf", &foot.x, &foot.y), 2);
        // The picture is 480 high around 0, so its top is at -240 and a sky of 200 ends at -40.
        EXPECT_GT(foot.y, -40);
        EXPECT_TRUE(foot.y < 80 || std::abs(foot.x) > 300) << foot.x << ',' << foot.y;
    }
    // Without this the test would also pass on a scene with no tree in it.
    EXPECT_GT(trees, 20);
}

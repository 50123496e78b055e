/*
 * Reads SVG text into a clip and checks where its parts land, how its frames play and which fault
 * a bad drawing gives; the last test measures path outlines on their own. The two tests of a good
 * drawing share one text but build a clip each, so playing in one leaves the other untouched.
 * Trouble is reported through a list of strings that the caller hands in, so the tests look at
 * this list and not only at the clip.
 */
#include "platform/clip.h"
#include "platform/svg_art.h"
#include "platform/text_field.h"

#include <gmock/gmock.h>

namespace {

// The marks of the root drive the playing: frame 1 is main, frame 5 is login, playing halts at 4,
// and reaching 12 leads back to login. The group that holds both hs_ parts is tied to login, while
// spark lies outside it.
constexpr const char* form = R"svg(
<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" data-frames="12"
     data-labels="main:1 login:5" data-stops="4" data-loops="12:login">
  <style>.ink{stroke:#33194A;stroke-width:2} .show text, text.show{font-family:'Cherry Bomb';fill:#FFFAEF}</style>
  <defs><g id="btn"><rect class="ink" width="100" height="30"/></g></defs>
  <rect width="800" height="480"/>
  <g transform="translate(100,50)" data-on="login">
    <g data-name="hs_back" data-button="yes" transform="translate(10,20) scale(2)" opacity=".5">
      <use xlink:href="#btn" data-look="up hot"/><use xlink:href="#btn" y="4" data-look="down"/>
      <text class="show" data-name="label" data-box="0 0 100 30" x="50" y="20" font-size="17">Back</text>
    </g>
    <rect data-name="hs_news" data-hit="yes" x="300" width="40" height="20"/>
  </g>
  <path data-name="spark" data-keys="1: x=0; 11: x=100 turn=90 alpha=0" transform="translate(5,5)" d="M0,0h10v10h-10z"/>
</svg>)svg";

TEST(svg_art, becomes_a_clip_with_its_parts_in_place) {
    std::vector<std::string> faults;
    clip shown(read_Svg_Clip("form", form, faults));
    EXPECT_THAT(faults, testing::IsEmpty());

    clip& back = shown.get_Clip("hs_back");
    // The button can be found and held by reference while its group is not on the frame yet.
    EXPECT_FALSE(back.is_On_Frame());
    shown.play_From("login");
    EXPECT_TRUE(back.is_On_Frame());
    EXPECT_TRUE(back.isButton);
    EXPECT_EQ(back.alpha, 0.5);
    // The line reaches one unit out of the button, at both ends, and all is twice as large.
    const rect box = back.get_Stage_Bounds();
    // Both moves add up to 110 and 70. The scale doubles the stroke's reach, so 110 - 2 = 108 and
    // 70 - 2 = 68, and the width is (100 + 2) * 2 = 204.
    EXPECT_EQ(box.x, 108);
    EXPECT_EQ(box.y, 68);
    EXPECT_EQ(box.width, 204);

    const text_field& label = shown.get_Text("hs_back/label");
    EXPECT_EQ(label.text, "Back");
    // Font and colour come from the style rules of the class, the size from the attribute of the
    // text itself.
    EXPECT_EQ(label.style.font, "Cherry Bomb");
    EXPECT_EQ(label.style.colour, 0xFFFAEFu);
    EXPECT_EQ(label.style.size, 17);

    // On the stage hs_news spans 400 to 440 across and 50 to 70 down. The second point is 10, 5 in
    // the button's own units.
    EXPECT_EQ(shown.find_Under({410, 60}), &shown.get_Clip("hs_news"));
    EXPECT_EQ(shown.find_Under({130, 80}), &back);

    shown.stop_At(6);
    const clip& spark = shown.get_Clip("spark");
    // Frame 6 lies halfway between the keys at 1 and 11, so x is 50 from the keys plus 5 from the
    // transform, and the turn is half of 90.
    EXPECT_DOUBLE_EQ(spark.x, 55);
    EXPECT_DOUBLE_EQ(spark.rotation, 45);
}

TEST(svg_art, plays_as_the_file_says) {
    std::vector<std::string> faults;
    clip shown(read_Svg_Clip("form", form, faults));
    for (int tick = 0; tick < 20; ++tick)
        shown.advance();
    EXPECT_EQ(shown.get_Frame(), 4);
    // One step from 11 arrives at 12, whose loop leads on within the same step.
    shown.play_From(11);
    shown.advance();
    EXPECT_EQ(shown.get_Label(), "login");
    EXPECT_EQ(shown.get_Frame(), 5);
}

TEST(svg_art, names_its_faults_with_the_file) {
    const std::pair<const char*, const char*> cases[] = {
        {"<svg><g></svg>", "is no drawing"},
        {R"svg(<svg data-labels="end:9"/>)svg", "no frame \"9\""},
        {R"svg(<svg><g data-on="login"/></svg>)svg", "no frame \"login\""},
        {R"svg(<svg><g data-name="a" data-buton="yes"/></svg>)svg", "unknown or misplaced mark data-buton"},
        {R"svg(<svg><g data-name="a"/><g data-name="a"/></svg>)svg", "two children \"a\""},
        {R"svg(<svg><g data-name="a" data-clip="nowhere"/></svg>)svg", "shows a clip that does not exist"},
        {R"svg(<svg><g data-name="a" transform="skewX(20)"/></svg>)svg", "is skewed"},
        {R"svg(<svg><g data-name="a" transform="turn(20)"/></svg>)svg", "transform cannot be read"},
    };
    for (const auto& [text, expected] : cases) {
        std::vector<std::string> faults;
        read_Svg_Clip("broken", text, faults);
        // With a fresh list for each drawing, this demands exactly one fault, so a reader that
        // adds follow-up faults fails too.
        EXPECT_THAT(faults, testing::ElementsAre(
                                testing::AllOf(testing::StartsWith("broken.svg"), testing::HasSubstr(expected))))
            << text;
    }
}

TEST(outline, reads_paths_and_bounds_them_closely) {
    // Curves count by where they really run, not by their control points: the Q pulls to 20 but
    // peaks at 10, the C peaks at three quarters of 20, and T and S mirror the control before them
    // to the other side. The second path also packs numbers: "-4.5.5" is -4.5 and .5, and pairs
    // after m are relative lines, giving 3,4 and then -1.5,4.5.
    const std::tuple<const char*, rect> cases[] = {
        {"M10,10h20v-5z", {10, 5, 20, 5}},
        {"m1 1 2 3-4.5.5", {-1.5, 1, 4.5, 3.5}},
        {"M0,0a10,10 0 0 1 20,0a10 10 0 01-20 0z", {0, -10, 20, 20}},
        {"M0,0Q10,20 20,0T40,0", {0, -10, 40, 20}},
        {"M0,0C0,20 20,20 20,0S40-20 40,0", {0, -15, 40, 30}},
    };
    for (const auto& [path, expected] : cases) {
        outline line;
        ASSERT_TRUE(line.add_Path(path)) << path;
        const rect box = line.get_Bounds();
        EXPECT_NEAR(box.x, expected.x, 0.01) << path;
        EXPECT_NEAR(box.y, expected.y, 0.01) << path;
        EXPECT_NEAR(box.width, expected.width, 0.01) << path;
        EXPECT_NEAR(box.height, expected.height, 0.01) << path;
    }
    outline broken;
    // A lone x without its y fails, and so do numbers before any command.
    EXPECT_FALSE(broken.add_Path("M10"));
    EXPECT_FALSE(broken.add_Path("10,10"));
}

} // namespace

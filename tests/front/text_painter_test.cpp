/*
 * Lays out text fields and checks the painted result by where its ink lies, or by the caret and
 * the letter found at a point. The rasters carry their own place on the stage, which the tests
 * compare with the box after scaling. Line breaking is judged by the width of the whole block and
 * of its last line.
 */
#include "front/text_painter.h"

#include <gtest/gtest.h>

namespace {

text_field make_Text(const std::string& text, const rect& box, bool wraps) {
    art_item::text_place place;
    place.text = text;
    place.box = box;
    place.style.wraps = wraps;
    return text_field(place);
}

TEST(text_painter, keeps_every_text_inside_its_box) {
    text_painter painter;
    const std::string longText = "Wolfgangina learned Chalkboard in the old forest cave";
    for (const text_align align : {text_align::left, text_align::middle, text_align::right}) {
        for (const bool wraps : {false, true}) {
            for (const double scale : {1.0, 2.5}) {
                // One letter, the first word with the space after it, and the whole text, which is
                // far too long for one line of the box.
                for (const std::size_t length : {1UL, 12UL, longText.size()}) {
                    text_field field = make_Text(longText.substr(0, length), {10, 20, 70, 36}, wraps);
                    field.style.align = align;
                    const raster drawn = painter.draw(field, {scale, 0, 0, scale, 0, 0});
                    ASSERT_FALSE(drawn.pixels.empty());
                    // The box reaches from 10 to 80 and from 20 to 56; at scale 2.5 that is 25 to
                    // 200 and 50 to 140. One pixel of play allows for rounding at the edges.
                    EXPECT_GE(drawn.left, 10 * scale - 1);
                    EXPECT_LE(drawn.left + drawn.width, 80 * scale + 1);
                    EXPECT_GE(drawn.top, 20 * scale - 1);
                    EXPECT_LE(drawn.top + drawn.height, 56 * scale + 1);
                }
            }
        }
    }
}

TEST(text_painter, gives_lines_in_the_middle_about_one_length) {
    text_painter painter;
    text_field field =
        make_Text("One lost glove that has learned to fly. It is looking for the other.", {10, 0, 300, 60}, true);
    const raster begunAtTheEdge = painter.draw(field, {1, 0, 0, 1, 0, 0});
    field.style.align = text_align::middle;
    const raster drawn = painter.draw(field, {1, 0, 0, 1, 0, 0});
    // The middle of the box is 10 + 300 / 2 = 160.
    EXPECT_NEAR(drawn.left + drawn.width / 2.0, 160, 2);
    // From the edge, the first line takes all the words that fit. In the middle, the words are
    // shared out more evenly, so the widest line is shorter.
    EXPECT_LT(drawn.width, begunAtTheEdge.width - 30);
}

TEST(text_painter, ends_no_sentence_with_a_short_word_alone) {
    text_painter painter;
    for (int width = 120; width < 320; width += 8) {
        const raster drawn = painter.draw(
            make_Text("Tinkles when it is happy, and then the lights go on.", {0, 0, 1.0 * width, 90}, true),
            {1, 0, 0, 1, 0, 0});
        const auto is_Ink = [&drawn](int x, int y) {
            return drawn.pixels[static_cast<std::size_t>(y * drawn.width + x)] != 0;
        };
        int bottom = drawn.height - 1;
        const auto is_Empty = [&](int y) {
            for (int x = 0; x < drawn.width; ++x) {
                if (is_Ink(x, y))
                    return false;
            }
            return true;
        };
        // Climbs to the lowest row with ink. It relies on there being some, as nothing else stops
        // it.
        while (is_Empty(bottom))
            --bottom;
        // Starting from the wrong ends, min and max close in on the first and last inked column of
        // the bottom seven rows.
        int left = drawn.width, right = 0;
        for (int y = bottom - 6; y <= bottom; ++y) {
            for (int x = 0; x < drawn.width; ++x) {
                left = is_Ink(x, y) ? std::min(left, x) : left;
                right = is_Ink(x, y) ? std::max(right, x) : right;
            }
        }
        EXPECT_GT(right - left, 50) << "the last line in a box of " << width;
    }
}

TEST(text_painter, finds_the_letter_under_the_pointer) {
    text_painter painter;
    // The literal is split because c is a hexadecimal digit and would otherwise be read as part of
    // the escape before it.
    text_field field = make_Text("m\xC3\xB6"
                                 "chte",
                                 {0, 0, 100, 20}, false);
    field.isInput = true;
    // Places count bytes: the second letter takes bytes 1 and 2, so 2 lies inside it and is left
    // out, and 7 is the end of the text.
    for (const std::size_t place : {0UL, 1UL, 3UL, 7UL}) {
        field.caret = place;
        const rect caret = painter.get_Caret(field);
        EXPECT_EQ(painter.find_Letter(field, {caret.x + 0.5, 10}), place);
    }
    field.isPassword = true;
    field.caret = 3;
    // For a password too, the place counts bytes of the real text: 3 comes after two letters.
    EXPECT_EQ(painter.find_Letter(field, {painter.get_Caret(field).x + 0.5, 10}), 3u);
}

} // namespace

/*
 * Draws small trees of clips with SDL's software renderer into a surface in memory and reads the
 * pixels back, so no window is needed. note_Places records where everything stands in a tick; a
 * draw for that tick then shows a state between the last two records, with part 0 for the earlier
 * and 1 for the later. Expected colours are worked out by hand, except in the canvas test, which
 * compares two ways of drawing the same scene.
 */
#include "front/view.h"
#include "platform/drawing.h"
#include "platform/svg_art.h"

#include <random>
#include <thread>
#include <vector>

#include <gtest/gtest.h>

namespace {

std::shared_ptr<const picture> make_Box(const rect& box, rgb colour) {
    // Box and colour are captured by value, because the function may run long after make_Box has
    // returned, and on another thread.
    return std::make_shared<drawn_picture>(box, [box, colour] {
        drawing made;
        made.fill(outline::box(box), colour);
        return made;
    });
}

/// A stage drawn into memory, on white.
struct screen {
    screen(int width, int height, bool waits)
        : surface(SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_ARGB8888)),
          renderer(SDL_CreateSoftwareRenderer(surface.get())), view(renderer.get(), 0xFFFFFF, waits) {}

    /// The parts that it has laid anew.
    std::vector<SDL_Rect> draw(const clip& root, std::uint32_t tick, double part) {
        std::vector<SDL_Rect> changed = view.draw(root, {}, tick, part);
        // SDL collects drawing commands; without the flush the surface might not hold them yet
        // when its pixels are read.
        SDL_RenderFlush(renderer.get());
        return changed;
    }
    std::vector<std::uint32_t> get_Pixels() const {
        const auto* const first = static_cast<const std::uint32_t*>(surface->pixels);
        // The pitch counts bytes, so a quarter of it is the length of a row in pixels, including
        // any padding at its end.
        return {first, first + surface->pitch / 4 * surface->h};
    }

    // The order of these three is needed: each is made from the one before, and they are destroyed
    // the other way round, so the surface outlives the renderer and the renderer the view.
    sdl_ptr<SDL_Surface> surface;
    sdl_ptr<SDL_Renderer> renderer;
    stage_view view;
};

class views : public testing::Test {
protected:
    // Part 1 shows the places as last noted, which is what tests without motion want.
    void draw(std::uint32_t tick = 1, double part = 1) { shown.draw(root, tick, part); }
    rgb get_Pixel(int x, int y) const {
        // The mask drops the alpha byte, so that colours compare as plain RGB.
        return static_cast<const std::uint32_t*>(shown.surface->pixels)[y * shown.surface->pitch / 4 + x] & 0xFFFFFF;
    }

    screen shown{100, 60, false};
    clip root;
};

TEST_F(views, lays_tint_alpha_and_place_of_all_holders_together) {
    clip& outer = root.add_Child(std::make_unique<clip>());
    clip& inner = outer.add_Child(std::make_unique<clip>());
    inner.add_Child(std::make_unique<shape>(make_Box({0, 0, 10, 10}, 0xFF0000)));
    outer.x = 20;
    inner.scaleX = 2;
    // The inner clip doubles the width from 10 to 20 and the outer one moves it by 20, so red
    // covers 20 to 40.
    draw();
    EXPECT_EQ(get_Pixel(19, 5), 0xFFFFFFu);
    EXPECT_EQ(get_Pixel(21, 5), 0xFF0000u);
    EXPECT_EQ(get_Pixel(38, 5), 0xFF0000u);
    EXPECT_EQ(get_Pixel(41, 5), 0xFFFFFFu);

    inner.colour = {0x0000FF, 0.5};
    outer.colour = {0x00FF00, 1};
    draw();
    // The outer tint has full strength and so hides whatever the inner one has mixed.
    EXPECT_EQ(get_Pixel(25, 5), 0x00FF00u);
    outer.colour = {};
    outer.alpha = 0.5;
    draw();
    // Half blue over red gives about 127, 0, 127. At half alpha on white that becomes (127 + 255)
    // / 2 = 191 for red and blue, and 127 for green.
    const rgb pixel = get_Pixel(25, 5);
    EXPECT_NEAR(pixel >> 16, 191, 2);
    EXPECT_NEAR(pixel >> 8 & 255, 127, 2);
    EXPECT_NEAR(pixel & 255, 191, 2);
}

TEST_F(views, darkens_what_lies_under_a_veil_also_while_that_fades_or_grows) {
    const rect whole{0, 0, 100, 60};
    clip& veil = root.add_Child(std::make_unique<clip>());
    veil.add_Child(std::make_unique<shape>(std::make_shared<drawn_picture>(whole, [whole] {
        drawing made;
        made.fill(outline::box(whole), {0x000000, 0.6});
        return made;
    })));
    note_Places(root, 1);
    draw();
    // Black at 0.6 leaves 0.4 * 255 = 102 of the white.
    EXPECT_NEAR(get_Pixel(50, 30) & 255, 102, 2);
    veil.alpha = 0.5;
    draw();
    // Half of 0.6 is 0.3, which leaves 0.7 * 255, about 178.
    EXPECT_NEAR(get_Pixel(50, 30) & 255, 178, 2);
    veil.scaleX = veil.scaleY = 1.5;
    note_Places(root, 2);
    draw(2, 0.5);
    // Halfway between the scales 1 and 1.5 the veil still covers this point, and growing must not
    // change how dark it is.
    EXPECT_NEAR(get_Pixel(50, 30) & 255, 178, 2);
}

TEST_F(views, mixes_half_transparent_parts_of_a_drawing_wherever_they_lie) {
    std::vector<std::string> faults;
    // The two paths of the group overlap from 10 to 40, but its opacity applies to the group as a
    // whole, so x = 25 must be no darker than x = 5. The third path has its own opacity and
    // adjoins them at 50.
    const auto art = read_Svg_Clip("signs", R"svg(<svg xmlns="http://www.w3.org/2000/svg">
        <g transform="translate(-900,-500)" opacity=".5"><path d="M0,0h40v20h-40z"/><path d="M10,0h40v20h-40z"/></g>
        <path opacity=".5" d="M-850-500h20v20h-20z"/></svg>)svg",
                                   faults);
    // Drawn once as it is and once mirrored. The art begins at -900: moved by 900 it starts at 0,
    // while mirrored and moved by -800 it starts at 100 and runs to the left, hence 100 - x below.
    for (const double side : {1.0, -1.0}) {
        clip& drawn = root.add_Child(std::make_unique<clip>(art));
        drawn.scaleX = side;
        drawn.x = side > 0 ? 900 : -800;
        drawn.y = 500;
        draw();
        for (const int x : {5, 25, 45, 60})
            EXPECT_NEAR(get_Pixel(side > 0 ? x : 100 - x, 10) & 255, 127, 2) << x;
        root.remove_Child(drawn);
    }
}

TEST_F(views, shows_what_moves_between_its_last_two_places) {
    clip& walker = root.add_Child(std::make_unique<clip>());
    walker.add_Child(std::make_unique<shape>(make_Box({0, 0, 10, 10}, 0x0000FF)));
    note_Places(root, 1);
    walker.x = 40;
    note_Places(root, 2);
    // Between 0 and 40, half the way is 20, so the box covers 20 to 30.
    draw(2, 0.5);
    EXPECT_EQ(get_Pixel(25, 5), 0x0000FFu);
    EXPECT_EQ(get_Pixel(45, 5), 0xFFFFFFu);
    // What the pointer drags since the last tick is there at once.
    walker.x = 70;
    // The new x was not noted, so the box must stand at 70 to 80 and not somewhere on the way
    // there.
    draw(2, 0.5);
    EXPECT_EQ(get_Pixel(75, 5), 0x0000FFu);
}

TEST_F(views, is_exact_again_when_growing_and_turning_end) {
    clip& sign = root.add_Child(std::make_unique<clip>());
    sign.add_Child(std::make_unique<shape>(make_Box({-10, -5, 20, 10}, 0xFF0000)));
    sign.colour = {0x0000FF, 0.5};
    sign.x = 50;
    sign.y = 30;
    std::uint32_t tick = 1;
    for (; tick <= 20; ++tick) {
        sign.scaleX = sign.scaleY = 0.5 + tick * 0.1;
        sign.rotation = tick * 4.5;
        note_Places(root, tick);
        draw(tick, 0.5);
        // In motion as well, the middle is there and the corners are free.
        EXPECT_NEAR(get_Pixel(50, 30) & 255, 127, 3);
        EXPECT_EQ(get_Pixel(2, 2), 0xFFFFFFu);
    }
    // Nothing has changed since the last note, so the motion is over. At scale 2.5 the box of 20
    // by 10 measures 50 by 25, and after the quarter turn it covers x from 37.5 to 62.5 and y from
    // 5 to 55. The points below lie just inside and just outside these edges.
    note_Places(root, tick);
    draw(tick);
    // Two and a half times as large and turned by a quarter.
    for (const auto& [x, y, isInside] : {std::tuple{50, 6, true},
                                         {50, 53, true},
                                         {38, 6, true},
                                         {61, 53, true},
                                         {36, 30, false},
                                         {63, 30, false},
                                         {50, 3, false},
                                         {50, 57, false}})
        EXPECT_EQ(get_Pixel(x, y) != 0xFFFFFF, isInside) << x << ' ' << y;
}

TEST_F(views, glows_around_the_outside_only) {
    clip& lit = root.add_Child(std::make_unique<clip>());
    lit.add_Child(std::make_unique<shape>(make_Box({30, 20, 20, 20}, 0x0000FF)));
    lit.glows.push_back({0xFF0000, 16, 2});
    draw();
    EXPECT_EQ(get_Pixel(40, 30), 0x0000FFu);
    // Three pixels outside the box. On white, a red glow leaves red high and takes blue away, so
    // the difference measures its strength.
    EXPECT_GT((get_Pixel(27, 30) >> 16) - (get_Pixel(27, 30) & 255), 40u);
    EXPECT_EQ(get_Pixel(10, 30), 0xFFFFFFu);
}

TEST(tiles, turn_pictures_as_large_as_the_window_without_a_graphics_card) {
    const sdl_ptr<SDL_Surface> surface(SDL_CreateRGBSurfaceWithFormat(0, 1500, 1000, 32, SDL_PIXELFORMAT_ARGB8888));
    const sdl_ptr<SDL_Renderer> renderer(SDL_CreateSoftwareRenderer(surface.get()));
    raster halves = raster::around({-600, -350, 1200, 700});
    // The left 600 columns are red and the others blue, so the seam runs through x = 0 of the
    // picture's own coordinates.
    for (int i = 0; i < halves.width * halves.height; ++i)
        halves.pixels[static_cast<std::size_t>(i)] = i % halves.width < 600 ? 0xFFFF0000 : 0xFF0000FF;
    const matrix place = matrix::from_Pose(750, 500, 1.1, 1.1, 20);
    tiles(renderer.get(), halves).stretch(renderer.get(), place, 1, {0, 0, 1500, 1000});
    SDL_RenderFlush(renderer.get());
    // Steps of 40 from -580 pass from -20 to 20, so no sample falls on the seam, where the colours
    // may mix; the outermost ones also stay clear of the picture's edge.
    for (int x = -580; x <= 580; x += 40) {
        for (int y = -340; y <= 340; y += 40) {
            const point at = place.apply(point{1.0 * x, 1.0 * y});
            // Enlarged and turned, the picture reaches beyond the surface in places, and there is
            // no pixel to read there.
            if (at.x < 0 || at.x >= 1500 || at.y < 0 || at.y >= 1000)
                continue;
            const auto* line = static_cast<const std::uint32_t*>(surface->pixels) + int(at.y) * surface->pitch / 4;
            ASSERT_EQ(line[int(at.x)] & 0xFFFFFF, x < 0 ? 0xFF0000u : 0x0000FFu) << x << ' ' << y;
        }
    }
}

TEST(canvas, shows_the_same_when_it_lays_only_what_has_changed) {
    constexpr int width = 400, height = 300, walkers = 12, ticks = 80;
    // Both get the same scene. The first keeps its picture from draw to draw, while the second is
    // made to forget it before each one and serves as the measure.
    screen sparing(width, height, true), laidWhole(width, height, true);
    clip root;
    // The ground ends 20 rows above the bottom, so the bare stage has to be restored correctly as
    // well.
    root.add_Child(std::make_unique<shape>(make_Box({0, 0, width, height - 20}, 0x8ECF63)));
    std::vector<clip*> shown;
    for (int i = 0; i < walkers; ++i) {
        shown.push_back(&root.add_Child(std::make_unique<clip>()));
        // Widths run from 30 to 129 and each walker has its own colour, so a wrong order or a
        // leftover edge shows up in the pixels.
        shown.back()->add_Child(std::make_unique<shape>(make_Box({-15, -10, 30.0 + 9 * i, 20}, 0x102030u * (i + 1u))));
    }
    // The fixed seed repeats the same course of changes in each run, so a failure can be
    // reproduced.
    std::minstd_rand chance(5);
    const auto draw_Lot = [&chance](int from, int to) { return std::uniform_int_distribution(from, to)(chance); };
    std::size_t spared = 0;
    for (std::uint32_t tick = 1; tick <= ticks; ++tick) {
        // Each time somebody goes, grows, turns, fades, comes or steps in front of the others.
        clip& one = *shown[static_cast<std::size_t>(draw_Lot(0, walkers - 1))];
        // Five of the seven numbers pick a case of their own; 5 and 6 both fall to the default, so
        // moving is twice as likely as each other change.
        switch (draw_Lot(0, 6)) {
        case 0:
            one.scaleX = one.scaleY = draw_Lot(5, 30) / 10.0;
            break;
        case 1:
            one.rotation = draw_Lot(0, 3) * 31;
            break;
        case 2:
            one.alpha = draw_Lot(2, 10) / 10.0;
            break;
        case 3:
            one.visible = !one.visible;
            break;
        case 4:
            // It is already a child of root; adding it again brings it to the front.
            root.add_Child(one);
            break;
        default:
            one.x = draw_Lot(-10, width);
            one.y = draw_Lot(-10, height);
        }
        note_Places(root, tick);
        for (const double part : {0.0, 0.4, 1.0}) {
            const std::vector<SDL_Rect> changed = sparing.draw(root, tick, part);
            laidWhole.view.forget_Picture();
            laidWhole.draw(root, tick, part);
            ASSERT_EQ(sparing.get_Pixels(), laidWhole.get_Pixels()) << "in tick " << tick << " at " << part;
            // Counts the draws in which nothing had to be laid, as can happen when a tick brings
            // no motion and its three parts look alike.
            spared += changed.empty();
        }
    }
    // Without this, a view that laid everything anew each time would pass as well. Of the 240
    // draws, more than 40 must have been spared.
    EXPECT_GT(spared, ticks / 2);
}

TEST_F(views, draws_what_is_expected_beside_the_rest) {
    const rect whole{0, 0, 1000, 800};
    // Filled by the drawing function on whichever thread runs it, and read only after the picture
    // has been seen on the stage.
    std::vector<std::thread::id> drawnBy;
    clip& coming = root.add_Child(std::make_unique<clip>());
    coming.add_Child(std::make_unique<shape>(std::make_shared<drawn_picture>(whole, [&drawnBy, whole] {
        drawnBy.push_back(std::this_thread::get_id());
        drawing made;
        made.fill(outline::box(whole), 0x00FF00);
        return made;
    })));
    coming.visible = false;
    // Still hidden but announced: the view may prepare the picture, and the white pixel below
    // shows that it does not display it yet.
    coming.isExpected = true;
    draw();
    draw();
    EXPECT_EQ(get_Pixel(50, 30), 0xFFFFFFu);
    coming.visible = true;
    draw();
    EXPECT_EQ(get_Pixel(50, 30), 0x00FF00u);
    // Drawn exactly once: becoming visible must use the prepared picture instead of drawing it
    // again on this thread.
    ASSERT_EQ(drawnBy.size(), 1U);
    EXPECT_NE(drawnBy[0], std::this_thread::get_id());
}

} // namespace

// A busy battle picture: 200 clips that walk, play and change their tint over a full background, against the bare
// copies of the same pictures. The ratio tells what the display list costs; it should stay below 1.2.

#include "front/sdl_ptr.h"
#include "front/view.h"

#include <chrono>
#include <cmath>
#include <memory>

#include <benchmark/benchmark.h>

namespace {

constexpr int walkers = 200;
// A walk has 8 different bodies. Both sides of the comparison use this number, so they show the
// same poses.
constexpr int steps = 8;

// The body squashes and stretches: the radii go from 16 by 16 at step 0 to 13 by 19 at step 3,
// then start again at step 4. The eyes move half a unit to the right with each step. The lambda
// captures by copy, so it stays valid after this function returns.
std::shared_ptr<const picture> make_Body(rgb colour, int step) {
    const rect box{-20, -40, 40, 40};
    return std::make_shared<drawn_picture>(box, [=] {
        drawing made;
        made.fill(outline::ellipse({0, -18}, 16 - step % 4, 16 + step % 4), colour);
        made.stroke(outline::ellipse({0, -18}, 16 - step % 4, 16 + step % 4), 0x33194A, 2);
        made.fill(outline::circle({-5 + step * 0.5, -22}, 3), 0xFFFFFF);
        made.fill(outline::circle({5 + step * 0.5, -22}, 3), 0xFFFFFF);
        return made;
    });
}

std::shared_ptr<const clip_art> make_Walker(rgb colour) {
    auto art = std::make_shared<clip_art>();
    art->frames = steps * 3;
    for (int step = 0; step < steps; ++step) {
        art_item item;
        item.drawn = make_Body(colour, step);
        // Clip frames count from 1 and each step holds for three: step 0 covers frames 1 to 3,
        // step 7 covers 22 to 24.
        item.frames = {{step * 3 + 1, step * 3 + 3}};
        art->items.push_back(std::move(item));
    }
    return art;
}

std::shared_ptr<const picture> make_Ground() {
    const rect box{0, 0, 800, 480};
    return std::make_shared<drawn_picture>(box, [box] {
        drawing made;
        made.fill(outline::box(box), 0x8ECF63);
        return made;
    });
}

// The order of the members matters: the renderer is made from the surface and has to be destroyed
// before it.
struct target {
    sdl_ptr<SDL_Surface> surface{SDL_CreateRGBSurfaceWithFormat(0, 800, 480, 32, SDL_PIXELFORMAT_XRGB8888)};
    sdl_ptr<SDL_Renderer> renderer{SDL_CreateSoftwareRenderer(surface.get())};
};

// Walkers drift right by 0.7 a picture and wrap at 800, while their height stays fixed. Walker 10
// at picture 100 stands at x = 370 + 70 = 440 and y = 60 + 530 mod 400 = 190.
point get_Place(int walker, int frame) {
    return {std::fmod(walker * 37.0 + frame * 0.7, 800), 60 + std::fmod(walker * 53.0, 400)};
}

/// The same pictures as textures, copied one after the other.
class bare_copies {
public:
    bare_copies() {
        add(make_Ground());
        for (int step = 0; step < steps; ++step)
            add(make_Body(0xF08030, step));
    }

    void draw(int frame) {
        copy(0, {});
        // Texture 0 is the ground, so bodies start at 1. A step lasts three ticks of two pictures,
        // hence the division by 6: walker 10 at picture 13 shows texture 1 + (10 + 2) % 8 = 5.
        for (int walker = 0; walker < walkers; ++walker)
            copy(1 + static_cast<std::size_t>((walker + frame / 6) % steps), get_Place(walker, frame));
        // SDL may queue copies; flushing makes the drawing happen inside the measured time.
        SDL_RenderFlush(onto.renderer.get());
    }

private:
    void add(const std::shared_ptr<const picture>& look) {
        raster drawn = pictures.draw(*look, {});
        SDL_Texture* texture = SDL_CreateTexture(onto.renderer.get(), SDL_PIXELFORMAT_ARGB8888,
                                                 SDL_TEXTUREACCESS_STATIC, drawn.width, drawn.height);
        SDL_UpdateTexture(texture, nullptr, drawn.pixels.data(), drawn.width * 4);
        SDL_SetTextureBlendMode(texture, drawn.get_Alpha() == 255 ? SDL_BLENDMODE_NONE : SDL_BLENDMODE_BLEND);
        textures.emplace_back(texture);
        // Kept in step with the textures, under the same index. Left and top are the offset of the
        // pixels from the picture's own origin, to which copy() adds the place.
        boxes.push_back({drawn.left, drawn.top, drawn.width, drawn.height});
    }

    void copy(std::size_t which, point at) {
        SDL_Rect to = boxes[which];
        to.x += static_cast<int>(std::lround(at.x));
        to.y += static_cast<int>(std::lround(at.y));
        SDL_RenderCopy(onto.renderer.get(), textures[which].get(), nullptr, &to);
    }

    rasteriser pictures;
    // Declared before the textures, so that they are destroyed while their renderer still exists.
    target onto;
    std::vector<sdl_ptr<SDL_Texture>> textures;
    std::vector<SDL_Rect> boxes;
};

class battle_picture {
public:
    battle_picture() : view(onto.renderer.get()) {
        root.add_Child(std::make_unique<shape>(make_Ground()));
        const std::shared_ptr<const clip_art> art = make_Walker(0xF08030);
        for (int walker = 0; walker < walkers; ++walker) {
            clip& added = root.add_Child(std::make_unique<clip>(art));
            // Staggers the walkers as the bare copies do: walker 10 starts at frame 1 + 2 * 3 = 7,
            // the first of step 2.
            added.play_From(1 + walker % steps * 3);
            shown.push_back(&added);
        }
    }

    /// Two pictures a tick, as on a display with 60 a second.
    void draw(int frame) {
        if (frame % 2 == 0) {
            root.advance();
            for (int walker = 0; walker < walkers; ++walker) {
                clip& one = *shown[static_cast<std::size_t>(walker)];
                const point at = get_Place(walker, frame);
                one.x = at.x;
                one.y = at.y;
                // The tint's second value changes each tick and runs from 0 to 15/32.
                one.colour = {0x5CC4FF, (walker + frame / 2) % 16 / 32.0};
            }
            note_Places(root, static_cast<std::uint32_t>(frame / 2 + 1));
        }
        // Both pictures of a tick pass the same tick number, with 0 and then 0.5 as the part of
        // the tick gone by: pictures 6 and 7 both belong to tick 4.
        view.draw(root, {}, static_cast<std::uint32_t>(frame / 2 + 1), frame % 2 / 2.0);
        SDL_RenderFlush(onto.renderer.get());
    }

private:
    target onto;
    stage_view view;
    clip root;
    // Borrowed pointers to clips that the root owns.
    std::vector<clip*> shown;
};

template <class drawn>
double measure(drawn& what, int& frame) {
    const auto start = std::chrono::steady_clock::now();
    what.draw(frame++);
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

/// Both take turns, so that whatever else the machine does slows down both.
void Frame(benchmark::State& state) {
    bare_copies bare;
    battle_picture battle;
    int bareFrame = 0, battleFrame = 0;
    // These first 300 pictures of each kind are drawn without counting their times.
    for (int i = 0; i < 300; ++i) {
        measure(bare, bareFrame);
        measure(battle, battleFrame);
    }
    double bareTime = 0, battleTime = 0;
    for (auto _ : state) {
        bareTime += measure(bare, bareFrame);
        const double time = measure(battle, battleFrame);
        battleTime += time;
        state.SetIterationTime(time);
    }
    state.counters["ratio"] = battleTime / bareTime;
}
// Manual time makes the reported figure that of the battle picture alone, without the bare copies
// drawn in the same iteration.
BENCHMARK(Frame)->UseManualTime()->Unit(benchmark::kMillisecond);

} // namespace

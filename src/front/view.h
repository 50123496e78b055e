#pragma once

#include "front/raster.h"
#include "front/text_painter.h"
#include "platform/clip.h"

#include <memory>
#include <string>
#include <unordered_map>

#include <SDL.h>

/// Shows a display list with an SDL renderer. Every picture is drawn once for each size and tint in which it is seen,
/// and kept as long as it is in use.
class stage_view {
public:
    explicit stage_view(SDL_Renderer* onto) : renderer(onto) {}

    /// Draws one picture of the clip. `part` says how far the time between the last two ticks has run, from 0 to 1:
    /// what moves is shown that far between its two places.
    void draw(const clip& root, const matrix& place, std::uint32_t tick, double part);

    text_painter& get_Texts() { return texts; }

private:
    /// How a picture is seen: its size and turn, in steps too small to notice, and its colours.
    struct appearance {
        std::shared_ptr<const void> what;
        int a = 0, b = 0, c = 0, d = 0;
        tint colour;
        glow shine;
        bool isGlow = false;
        bool operator==(const appearance&) const = default;
    };
    struct hash {
        std::size_t operator()(const appearance& seen) const;
    };
    struct texture_release {
        void operator()(SDL_Texture* texture) const { SDL_DestroyTexture(texture); }
    };
    struct sprite {
        std::unique_ptr<SDL_Texture, texture_release> texture;
        SDL_Rect box{};
        bool isOpaque = false;
        std::uint32_t lastUse = 0;
    };
    /// What the nodes above pass on.
    struct passed {
        matrix place;
        double alpha = 1;
        tint colour;
        pointer_look look = pointer_look::up;
        const glow* shine = nullptr;
    };

    void draw_Node(const node& what, const passed& outer);
    void draw_Children(const clip& what, const passed& inner);
    void draw_Shape(const shape& what, const passed& inner);
    void draw_Text(const text_field& what, const passed& inner);
    void show(const sprite& what, const passed& inner);
    sprite make_Sprite(raster drawn, const appearance& seen) const;
    matrix find_Place(const node& what) const;
    void forget_Unused();

    SDL_Renderer* renderer;
    rasteriser pictures;
    text_painter texts;
    std::unordered_map<appearance, sprite, hash> sprites;
    std::unordered_map<std::string, sprite> writings;
    SDL_Rect window{};
    std::uint32_t frame = 0;
    std::uint32_t now = 0;
    double between = 1;
};

/// Remembers where everything stands, once after each tick, for smooth motion between two ticks.
void note_Places(const clip& root, std::uint32_t tick);

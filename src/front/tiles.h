#pragma once

#include "front/raster.h"
#include "front/sdl_ptr.h"

#include <cstdint>
#include <vector>

/// False when SDL draws by itself.
bool has_Card(SDL_Renderer* renderer);

/// A picture as textures, ready to be laid on the screen. Graphics cards limit the size of a texture, so a large
/// picture is laid from several.
class tiles {
public:
    tiles() = default;
    tiles(SDL_Renderer* onto, raster drawn);

    bool is_Empty() const { return all.empty(); }
    bool is_Opaque() const { return isOpaque; }
    /// No other picture has ever had it.
    std::uint64_t get_Number() const { return number; }
    /// What it covers, before it is placed.
    const SDL_Rect& get_Box() const { return whole; }
    std::size_t count_Pixels() const { return std::size_t(whole.w) * std::size_t(whole.h); }
    /// As large as it was drawn, with its origin on that pixel, as far as it lies in that part of the window.
    void copy(SDL_Renderer* onto, int x, int y, double alpha, const SDL_Rect& part) const;
    /// In another size or turn. `window` is what can be seen.
    void stretch(SDL_Renderer* onto, const matrix& place, double alpha, const SDL_Rect& window) const;

private:
    struct tile {
        sdl_ptr<SDL_Texture> texture;
        SDL_Rect box{};
    };

    std::vector<tile> all;
    std::uint64_t number = 0;
    SDL_Rect whole{};
    bool isOpaque = false;
    /// What the textures leave out, where it is the same for every pixel.
    double alphaOfAll = 1;
    bool hasCard = true;
};

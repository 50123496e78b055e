#pragma once

#include "front/raster.h"
#include "front/sdl_ptr.h"

#include <vector>

/// A picture as textures, ready to be laid on the screen. Graphics cards limit the size of a texture, so a large
/// picture is laid from several.
class tiles {
public:
    tiles() = default;
    tiles(SDL_Renderer* onto, raster drawn);

    bool is_Empty() const { return all.empty(); }
    /// What it covers, before it is placed.
    SDL_Rect get_Box() const;
    /// As large as it was drawn, with its origin on that pixel. `window` is what can be seen.
    void copy(SDL_Renderer* onto, int x, int y, double alpha, const SDL_Rect& window) const;
    /// In another size or turn.
    void stretch(SDL_Renderer* onto, const matrix& place, double alpha, const SDL_Rect& window) const;

private:
    struct tile {
        sdl_ptr<SDL_Texture> texture;
        SDL_Rect box{};
    };

    std::vector<tile> all;
    bool isOpaque = false;
};

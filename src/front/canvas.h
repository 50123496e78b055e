#pragma once

#include "front/tiles.h"

#include <optional>
#include <vector>

/// What can be seen, laid from pictures one over the other. It remembers them, and lays anew only where something has
/// changed since the last time: what rests costs nothing.
class canvas {
public:
    /// The ground is seen where nothing lies.
    canvas(SDL_Renderer* onto, rgb ground);

    /// Begins anew, as large as the viewport is now.
    void start();
    /// A picture as large as it was drawn, with its origin on that pixel. It has to last until the end.
    void copy(const tiles& what, int x, int y, double alpha);
    /// The same in another size or turn.
    void stretch(const tiles& what, const matrix& place, double alpha);
    void fill(const SDL_Rect& box, rgb colour);
    /// Shows what has been laid since the start. Says which parts differ from before: none when nothing does.
    const std::vector<SDL_Rect>& finish();

    /// What was on the screen is gone.
    void forget() { isFresh = true; }

private:
    struct layer {
        /// None for a plain colour.
        const tiles* what = nullptr;
        std::uint64_t number = 0;
        rgb colour = 0;
        double alpha = 1;
        bool isStretched = false;
        /// A plain colour lies on the unit square.
        matrix place;
        /// What it covers, which follows from the rest.
        SDL_Rect box{};
        bool operator==(const layer& other) const;
    };
    class cells;

    void add(const layer& made);
    void mark_Changes(cells& changed) const;
    std::optional<std::size_t> find_Cover(const SDL_Rect& part) const;
    void lay(const layer& one, const std::vector<SDL_Rect>& where) const;

    SDL_Renderer* renderer;
    rgb ground;
    /// A graphics card forgets what it has shown, and is quicker than any search for changes.
    bool keepsPicture;
    bool isFresh = true;
    SDL_Rect window{};
    std::vector<layer> layers, layersBefore;
    std::vector<SDL_Rect> parts;
};

/*
 * Lets std::unique_ptr release SDL things: the pointer's type picks the matching SDL call among
 * the overloads, and std::unique_ptr makes no call when it holds null.
 */
#pragma once

#include <memory>

#include <SDL.h>

struct sdl_release {
    void operator()(SDL_Window* window) const { SDL_DestroyWindow(window); }
    void operator()(SDL_Renderer* renderer) const { SDL_DestroyRenderer(renderer); }
    void operator()(SDL_Texture* texture) const { SDL_DestroyTexture(texture); }
    void operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }
    void operator()(SDL_Cursor* cursor) const { SDL_FreeCursor(cursor); }
};

/// Owns a thing of SDL, such as sdl_ptr<SDL_Surface>.
template <class kind>
using sdl_ptr = std::unique_ptr<kind, sdl_release>;

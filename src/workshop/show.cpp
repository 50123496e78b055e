/*
 * Turns a clip into a PNG picture without a window. show_Clip puts a new clip into an empty outer
 * one, stops it on the wanted frame, measures it with get_Drawn_Bounds and hands that box with a
 * border to write_Shot, which draws into memory and saves. The frame is set before measuring,
 * since children that are not on the frame do not count.
 */
#include "workshop/show.h"

#include "front/sdl_ptr.h"
#include "front/view.h"
#include "platform/library.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

rect get_Drawn_Bounds(const clip& shown, const matrix& place) {
    rect all;
    for (const node* child : shown.get_Children()) {
        if (!child->is_On_Frame() || !child->visible)
            continue;
        // The matrix is carried down from holder to child, so shapes deep inside are measured in
        // the coordinates that `place` leads to.
        const matrix inside = child->get_Matrix().inside(place);
        const clip* const inner = child->as_Clip();
        all = all.joined(inner ? get_Drawn_Bounds(*inner, inside) : inside.apply(child->get_Content_Bounds()));
    }
    return all;
}

bool write_Shot(const clip& what, const rect& part, double scale, const std::string& file, rgb ground) {
    // Rounded up, and at least one pixel even for an empty part: 100.2 units at scale 2 give 201
    // pixels.
    const int width = std::max(1, static_cast<int>(std::ceil(part.width * scale)));
    const int height = std::max(1, static_cast<int>(std::ceil(part.height * scale)));
    const sdl_ptr<SDL_Surface> picture(SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_ARGB8888));
    if (!picture) {
        std::fprintf(stderr, "kova3: a picture of %d x %d cannot be made: %s\n", width, height, SDL_GetError());
        return false;
    }
    const sdl_ptr<SDL_Renderer> renderer(SDL_CreateSoftwareRenderer(picture.get()));
    stage_view view(renderer.get(), ground, true);
    // The shift brings the part's upper left corner to pixel 0,0: an x of -12 at scale 2 moves the
    // drawing by +24.
    view.draw(what, {scale, 0, 0, scale, -part.x * scale, -part.y * scale}, what.now.tick, 1);
    SDL_RenderFlush(renderer.get());

    // Cairo reads the very pixels that SDL drew, without a copy, so `picture` must outlive this
    // surface, and queued drawing must be flushed before.
    const surface_ptr pixels(cairo_image_surface_create_for_data(static_cast<unsigned char*>(picture->pixels),
                                                                 CAIRO_FORMAT_RGB24, width, height, picture->pitch));
    const cairo_status_t status = cairo_surface_write_to_png(pixels.get(), file.c_str());
    if (status != CAIRO_STATUS_SUCCESS)
        std::fprintf(stderr, "kova3: %s cannot be written: %s\n", file.c_str(), cairo_status_to_string(status));
    return status == CAIRO_STATUS_SUCCESS;
}

bool show_Clip(const std::string& name, const std::string& frame, double scale, const std::string& file) {
    if (!library::get().find(name)) {
        std::fprintf(stderr, "kova3: there is no clip \"%s\"\n", name.c_str());
        return false;
    }
    clip outside;
    clip& shown = outside.add_Child(new_Clip(name));
    // "12" is a frame number and "front" a label; an empty text passes as a number too, and gives
    // 0.
    if (std::ranges::all_of(frame, [](char c) { return c >= '0' && c <= '9'; }))
        shown.stop_At(std::atoi(frame.c_str()));
    else
        shown.stop_At(frame);
    const rect part = get_Drawn_Bounds(outside);
    constexpr double border = 12;
    return write_Shot(outside, {part.x - border, part.y - border, part.width + 2 * border, part.height + 2 * border},
                      scale, file, 0xCFE3B4);
}

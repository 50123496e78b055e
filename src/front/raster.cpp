/*
 * Turns pictures into premultiplied pixels with cairo and librsvg. rasteriser::draw takes one of
 * two ways: an SVG layer goes through draw_Svg, draw_Upright and draw_Rows, while a list of acts
 * is measured by get_Extent and painted by act_painter. Both ways size a raster with
 * raster::around, draw straight into its memory and end in trim, after which left and top still
 * tell where the pixels belong. divide_By_Alpha gives up the premultiplied form, so it has to come
 * after all work by cairo.
 */
#include "front/raster.h"

#include "platform/report.h"

#include <algorithm>
#include <cmath>
#include <future>
#include <iterator>
#include <thread>
#include <utility>

// Cairo's order is xx, yx, xy, yy, x0, y0: a step along x becomes (a, b), one along y (c, d).
cairo_matrix_t to_Cairo(const matrix& m) {
    return {m.a, m.b, m.c, m.d, m.tx, m.ty};
}

// Rounds outwards, so that partly covered pixels are held too: x from 0.5 to 2.5 gives left 0 and
// width 3. A side that comes out as 0 leaves pixels empty.
raster raster::around(const rect& box) {
    raster made;
    made.left = static_cast<int>(std::floor(box.x));
    made.top = static_cast<int>(std::floor(box.y));
    made.width = std::clamp(static_cast<int>(std::ceil(box.right())) - made.left, 0, 16384);
    made.height = std::clamp(static_cast<int>(std::ceil(box.bottom())) - made.top, 0, 16384);
    made.pixels.resize(static_cast<std::size_t>(made.width) * static_cast<std::size_t>(made.height));
    return made;
}

surface_ptr raster::as_Surface() {
    // Nothing is copied: cairo writes into the vector itself, so pixels must not be resized while
    // the surface lives.
    return surface_ptr(cairo_image_surface_create_for_data(reinterpret_cast<unsigned char*>(pixels.data()),
                                                           CAIRO_FORMAT_ARGB32, width, height, width * 4));
}

context_ptr raster::draw_Into() {
    const surface_ptr surface = as_Surface();
    context_ptr context(cairo_create(surface.get()));
    cairo_translate(context.get(), -left, -top);
    return context;
}

// Finds the rows to keep first, then narrows the columns over those rows alone. Empty means that
// the whole value is 0, which holds for premultiplied pixels; after divide_By_Alpha an empty pixel
// may carry a colour and would count as taken. If nothing is drawn, width and height become 0.
void raster::trim() {
    const auto row = [this](int y) { return pixels.begin() + static_cast<std::ptrdiff_t>(y) * width; };
    const auto is_Empty = [](std::uint32_t pixel) { return pixel == 0; };
    int first = 0, last = height;
    while (first < last && std::all_of(row(first), row(first + 1), is_Empty))
        ++first;
    while (first < last && std::all_of(row(last - 1), row(last), is_Empty))
        --last;
    int from = width, to = 0;
    for (int y = first; y < last; ++y) {
        const auto begin = row(y), end = row(y + 1);
        // Only columns left of from are searched, so it can only shrink: with from at 5, a row
        // starting at 3 sets 3, and one starting at 8 leaves 5.
        from = static_cast<int>(std::find_if_not(begin, begin + from, is_Empty) - begin);
        const auto last_Taken = std::make_reverse_iterator(begin + to);
        // The same from the right, back to column to. base() points one past the pixel found, so
        // to is an exclusive end.
        to = static_cast<int>(std::find_if_not(std::make_reverse_iterator(end), last_Taken, is_Empty).base() - begin);
    }
    if (first == 0 && last == height && from == 0 && to == width)
        return;
    raster smaller;
    smaller.left = left + from;
    smaller.top = top + first;
    smaller.width = std::max(0, to - from);
    smaller.height = last - first;
    smaller.pixels.reserve(static_cast<std::size_t>(smaller.width) * static_cast<std::size_t>(smaller.height));
    for (int y = first; y < last; ++y)
        smaller.pixels.insert(smaller.pixels.end(), row(y) + from, row(y) + std::max(from, to));
    *this = std::move(smaller);
}

std::optional<std::uint8_t> raster::get_Alpha() const {
    const auto get = [](std::uint32_t pixel) { return static_cast<std::uint8_t>(pixel >> 24); };
    if (pixels.empty() ||
        !std::ranges::all_of(pixels, [&](std::uint32_t pixel) { return get(pixel) == get(pixels[0]); }))
        return {};
    return get(pixels[0]);
}

namespace {

void add_Outline(cairo_t* context, const outline& line) {
    cairo_new_path(context);
    for (const outline::step& step : line.steps) {
        switch (step.kind) {
        case outline::step_kind::move:
            cairo_move_to(context, step.to.x, step.to.y);
            break;
        case outline::step_kind::line:
            cairo_line_to(context, step.to.x, step.to.y);
            break;
        case outline::step_kind::curve:
            cairo_curve_to(context, step.control1.x, step.control1.y, step.control2.x, step.control2.y, step.to.x,
                           step.to.y);
            break;
        case outline::step_kind::close:
            cairo_close_path(context);
            break;
        }
    }
}

/// Draws the acts of a drawing. What a shape clips is drawn apart and then laid on through the shape: that looks the
/// same and is several times as fast as a clip with a long line.
class act_painter {
public:
    explicit act_painter(cairo_t* onto) : context(onto) {
        cairo_set_line_cap(context, CAIRO_LINE_CAP_ROUND);
        cairo_set_line_join(context, CAIRO_LINE_JOIN_ROUND);
        // A quarter of a pixel off is still smooth, and saves a fifth of the time.
        cairo_set_tolerance(context, 0.25);
    }

    void draw(const drawing& drawn) {
        // The lowest level belongs to no push; it takes the clips that stand outside any.
        windows.emplace_back();
        for (const drawing::act& act : drawn.acts)
            draw(act);
        while (!windows.empty())
            end_Level();
    }

private:
    void draw(const drawing::act& act) {
        const cairo_matrix_t place = to_Cairo(act.place);
        switch (act.kind) {
        case drawing::act_kind::fill:
        case drawing::act_kind::fill_even_odd:
            add_Outline(context, act.shape);
            set_Paint(context, act.colour);
            cairo_set_fill_rule(context, act.kind == drawing::act_kind::fill ? CAIRO_FILL_RULE_WINDING
                                                                             : CAIRO_FILL_RULE_EVEN_ODD);
            cairo_fill(context);
            break;
        case drawing::act_kind::stroke:
            add_Outline(context, act.shape);
            set_Paint(context, act.colour);
            cairo_set_line_width(context, act.width);
            cairo_stroke(context);
            break;
        case drawing::act_kind::push:
            windows.emplace_back();
            cairo_save(context);
            cairo_transform(context, &place);
            break;
        case drawing::act_kind::clip:
            // Only a pointer is kept, so the drawing has to stay as it is until draw returns. From
            // here on cairo draws into a group, until end_Level pops it.
            windows.back().push_back(&act.shape);
            cairo_push_group(context);
            break;
        case drawing::act_kind::pop:
            if (windows.size() > 1) {
                // The groups were opened after cairo_save, so they must be popped before
                // cairo_restore.
                end_Level();
                cairo_restore(context);
            }
            break;
        }
    }

    /// Lays on what was drawn behind the windows that were opened since the last push.
    void end_Level() {
        // Backwards, because groups nest: the clip opened last is popped first, and its result
        // falls into the group before it.
        for (auto open = windows.back().rbegin(); open != windows.back().rend(); ++open) {
            cairo_pop_group_to_source(context);
            add_Outline(context, **open);
            cairo_set_fill_rule(context, CAIRO_FILL_RULE_WINDING);
            cairo_fill(context);
        }
        windows.pop_back();
    }

    cairo_t* context;
    /// One list for each open push.
    std::vector<std::vector<const outline*>> windows;
};

rect grown(const rect& box, double by) {
    return {box.x - by, box.y - by, box.width + 2 * by, box.height + 2 * by};
}

/// Round what was measured: letters stick out of it.
constexpr double air = 3;

/// What the acts reach at most; flames and sparks stick out of the bounds that the game counts with.
rect get_Extent(const drawing& drawn) {
    rect all;
    // A stack of transforms follows push and pop as act_painter does with cairo_save and
    // cairo_restore. Clips are passed over: they only take away, so the result may be larger than
    // what shows. A stroke of width 4 reaches 2.01 beyond its bounds on each side.
    std::vector<matrix> places{{}};
    for (const drawing::act& act : drawn.acts) {
        if (act.kind == drawing::act_kind::push)
            places.push_back(act.place.inside(places.back()));
        else if (act.kind == drawing::act_kind::pop && places.size() > 1)
            places.pop_back();
        else if (act.kind != drawing::act_kind::clip)
            all = all.joined(places.back().apply(grown(act.shape.get_Bounds(), act.width / 2 + 0.01)));
    }
    return all;
}

} // namespace

// The transform starts from the coordinates in which the first pixel of the source lies at (left,
// top). One more source pixel on each side makes room for the rim that the filter softens.
raster redraw(raster& from, const matrix& change, cairo_filter_t how) {
    raster made =
        raster::around(change.apply(grown({1.0 * from.left, 1.0 * from.top, 1.0 * from.width, 1.0 * from.height}, 1)));
    if (made.pixels.empty() || from.pixels.empty())
        return {};
    const surface_ptr source = from.as_Surface();
    const context_ptr context = made.draw_Into();
    const cairo_matrix_t turned = to_Cairo(change);
    cairo_transform(context.get(), &turned);
    cairo_set_source_surface(context.get(), source.get(), from.left, from.top);
    cairo_pattern_set_filter(cairo_get_source(context.get()), how);
    cairo_paint(context.get());
    // Ends cairo's pending drawing, so that the vector holds the finished pixels before anyone
    // reads them.
    cairo_surface_flush(cairo_get_target(context.get()));
    return made;
}

void set_Paint(cairo_t* context, const paint& colour) {
    const auto part = [](rgb value, int shift) { return (value >> shift & 255) / 255.0; };
    if (colour.stops.empty()) {
        cairo_set_source_rgba(context, part(colour.colour, 16), part(colour.colour, 8), part(colour.colour, 0),
                              colour.alpha);
        return;
    }
    cairo_pattern_t* blend = cairo_pattern_create_linear(colour.from.x, colour.from.y, colour.to.x, colour.to.y);
    // The alpha of a stop counts within that of the whole paint: 0.5 and 0.5 make 0.25.
    for (const paint::stop& stop : colour.stops)
        cairo_pattern_add_color_stop_rgba(blend, stop.at, part(stop.colour, 16), part(stop.colour, 8),
                                          part(stop.colour, 0), stop.alpha * colour.alpha);
    cairo_set_source(context, blend);
    cairo_pattern_destroy(blend);
}

void divide_By_Alpha(raster& drawn) {
    std::uint32_t beside = 0;
    for (std::uint32_t& pixel : drawn.pixels) {
        const std::uint32_t alpha = pixel >> 24;
        if (alpha == 0) {
            // Alpha stays 0. The colour is that of the last visible pixel before, even one at the
            // end of the row above.
            pixel = beside;
            continue;
        }
        if (alpha != 255) {
            const auto part = [&](int shift) {
                // Half of alpha is added to round to the nearest: 64 at alpha 128 becomes (16320 +
                // 64) / 128 = 128. The limit keeps a part from spilling into its neighbour's bits.
                return std::min<std::uint32_t>(255, ((pixel >> shift & 255) * 255 + alpha / 2) / alpha) << shift;
            };
            pixel = alpha << 24 | part(16) | part(8) | part(0);
        }
        beside = pixel & 0xFFFFFF;
    }
}

namespace {

svg_ptr load(const svg_drawing& drawn) {
    GError* error = nullptr;
    svg_ptr handle(
        rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(drawn.text.data()), drawn.text.size(), &error));
    if (error) {
        report_Once(drawn.name + ".svg: " + error->message);
        g_error_free(error);
    }
    return handle;
}

} // namespace

// The entry owns the handle, so the raw pointer holds only until forget_Unused erases that entry.
// After a failed load the handle stays empty, and the next call tries again.
RsvgHandle* rasteriser::get_Handle(const std::shared_ptr<const svg_drawing>& drawn) {
    loaded& own = handles[drawn];
    own.isNeeded = true;
    if (!own.handle)
        own.handle = load(*drawn);
    return own.handle.get();
}

raster rasteriser::draw_Svg(const svg_picture& what, const matrix& size) {
    RsvgHandle* handle = get_Handle(what.drawn);
    if (!handle)
        return {};
    const std::string layer = "#" + what.layer;
    const rect& whole = what.drawn->page;
    const RsvgRectangle page{whole.x, whole.y, whole.width, whole.height};
    RsvgRectangle ink{};
    GError* error = nullptr;
    if (!rsvg_handle_get_geometry_for_layer(handle, layer.c_str(), &page, &ink, nullptr, &error)) {
        report_Once(what.drawn->name + ".svg: " + (error ? error->message : "a layer cannot be measured"));
        g_clear_error(&error);
        return {};
    }
    // What the library finds lacks half-transparent groups; what the game found lacks markers and has texts roughly.
    const rect found{ink.x + page.x, ink.y + page.y, ink.width, ink.height};
    const rect extent = grown(found.joined(what.place.inverse().apply(what.bounds)), air);
    const matrix place = what.place.inside(size);
    if (place.b == 0 && place.c == 0 && place.a > 0 && place.d > 0)
        return draw_Upright(handle, what, extent, place);

    // The library mixes half-transparent groups wrongly when they are turned or mirrored: they are drawn upright, and
    // finer where they are turned.
    const double finer = place.b == 0 && place.c == 0 ? 1 : 2;
    // The lengths of the turned axes are the scales without the turn. A quarter turn at double
    // size has a = 0, b = 2, c = -2, d = 0: both lengths are 2, and finer makes them 4.
    const double scaleX = std::hypot(place.a, place.b) * finer, scaleY = std::hypot(place.c, place.d) * finer;
    if (scaleX == 0 || scaleY == 0)
        return {};
    raster upright = draw_Upright(handle, what, extent, {scaleX, 0, 0, scaleY, 0, 0});
    // First takes back the upright scale, then applies the whole placement with its move, which is
    // why the upright picture was drawn without one.
    return redraw(upright, matrix{1 / scaleX, 0, 0, 1 / scaleY, 0, 0}.inside(place),
                  finer > 1 ? CAIRO_FILTER_GOOD : CAIRO_FILTER_BILINEAR);
}

raster rasteriser::draw_Upright(RsvgHandle* handle, const svg_picture& what, const rect& extent, const matrix& place) {
    raster made = raster::around(grown(place.apply(extent), 1));
    if (made.pixels.empty())
        return {};
    // Large pictures are drawn in bands, each by a thread with a copy of the drawing.
    constexpr double pixelsOfBand = 600'000;
    const int most = std::clamp(static_cast<int>(std::thread::hardware_concurrency()), 1, 8);
    // 1500 by 1200 pixels are 1.8 million and give 3 bands if the machine has the threads: rows 0
    // to 400, 400 to 800 and 800 to 1200. get_Row multiplies before it divides, so that the last
    // band ends exactly at the height.
    const int bands = std::clamp(static_cast<int>(1.0 * made.width * made.height / pixelsOfBand), 1, most);
    const auto get_Row = [&](int band) { return made.height * band / bands; };
    std::vector<std::future<void>> others;
    for (int band = 1; band < bands; ++band) {
        // from and to are taken by value because band moves on while the thread runs. The rest may
        // be references, since every future is waited for. No two bands share a row, so the pixels
        // need no lock.
        others.push_back(std::async(std::launch::async, [&, from = get_Row(band), to = get_Row(band + 1)] {
            if (const svg_ptr copy = load(*what.drawn))
                draw_Rows(copy.get(), what, place, made, from, to);
        }));
    }
    draw_Rows(handle, what, place, made, 0, get_Row(1));
    // Before the pixels go anywhere.
    for (std::future<void>& other : others)
        other.get();
    return made;
}

// Draws the rows from the first up to, but not including, the last. It divides by a and d, which
// draw_Svg keeps above 0, and does not look at b and c.
void rasteriser::draw_Rows(RsvgHandle* handle, const svg_picture& what, const matrix& place, raster& into, int from,
                           int to) {
    const surface_ptr surface(cairo_image_surface_create_for_data(
        reinterpret_cast<unsigned char*>(into.pixels.data() + std::size_t(from) * std::size_t(into.width)),
        CAIRO_FORMAT_ARGB32, into.width, to - from, into.width * 4));
    const context_ptr context(cairo_create(surface.get()));
    cairo_scale(context.get(), place.a, place.d);
    const rect& whole = what.drawn->page;
    // The context only scales, so the move goes into the page, divided by the scale: at scale 2,
    // with tx 10 and left 4, the page moves by 3 units, which are 6 pixels. A band further down
    // moves the page up by its first row.
    const RsvgRectangle page{whole.x + (place.tx - into.left) / place.a,
                             whole.y + (place.ty - into.top - from) / place.d, whole.width, whole.height};
    GError* error = nullptr;
    if (!rsvg_handle_render_layer(handle, context.get(), ("#" + what.layer).c_str(), &page, &error)) {
        report_Once(what.drawn->name + ".svg: " + (error ? error->message : "a layer cannot be drawn"));
        g_clear_error(&error);
    }
    cairo_surface_flush(surface.get());
}

// Takes back each mark and erases the entries that had none. A drawing used since the last call
// survives this one and goes at the next, unless get_Handle marks it again.
void rasteriser::forget_Unused() {
    for (auto entry = handles.begin(); entry != handles.end();)
        entry = std::exchange(entry->second.isNeeded, false) ? std::next(entry) : handles.erase(entry);
}

raster rasteriser::draw(const picture& what, const matrix& size) {
    const matrix unmoved{size.a, size.b, size.c, size.d, 0, 0};
    raster made;
    if (const auto* layer = dynamic_cast<const svg_picture*>(&what)) {
        made = draw_Svg(*layer, unmoved);
    } else if (const auto* drawn = dynamic_cast<const drawn_picture*>(&what)) {
        const drawing acts = drawn->draw();
        made = raster::around(grown(unmoved.apply(get_Extent(acts)), 1));
        if (made.pixels.empty())
            return {};
        const context_ptr context = made.draw_Into();
        const cairo_matrix_t toPixels = to_Cairo(unmoved);
        // Comes after the move in draw_Into, so points are first turned into pixels and then
        // shifted into the raster.
        cairo_transform(context.get(), &toPixels);
        act_painter(context.get()).draw(acts);
        cairo_surface_flush(cairo_get_target(context.get()));
    }
    // A picture of neither kind arrives here as an empty raster, which trim leaves alone.
    made.trim();
    return made;
}

/*
 * Lays out text with Pango so that it fits a field's box, and paints it with Cairo into a raster.
 * Drawing, placing the caret and finding the letter under a point all go through the same layout
 * step, made anew for each call, so the three agree on where letters stand. Ordinary text that
 * does not fit is squeezed and then cut, while an input field scrolls instead. Places in a field's
 * text are turned into places in the shown text before Pango sees them, because a password is
 * shown as dots.
 */
#include "front/text_painter.h"

#include "platform/report.h"
#include "platform/text_input.h"

#include <algorithm>
#include <cmath>

namespace {

/// Text that is too wide is made this much narrower at most; after that it is cut.
constexpr double narrowest = 0.8;

// The factor 1.0 keeps the fraction that a division of whole numbers would drop: half of
// PANGO_SCALE becomes 0.5, not 0.
double to_Units(int pango) {
    return 1.0 * pango / PANGO_SCALE;
}

point get_Size(PangoLayout* layout) {
    int width = 0, height = 0;
    pango_layout_get_size(layout, &width, &height);
    return {to_Units(width), to_Units(height)};
}

// Three bytes in UTF-8, so places in a shown password are multiples of three.
constexpr const char* dot = "\u2022";

/// What an input field shows: dots in place of a password.
std::string get_Shown(const text_field& field) {
    if (!field.isPassword)
        return field.text;
    std::string dots;
    // Bytes inside a letter add nothing, so a letter of several bytes gives a single dot.
    for (const char c : field.text) {
        if (is_Letter_Start(c))
            dots += dot;
    }
    return dots;
}

/// From a place in the text to the same place in what is shown.
std::size_t to_Shown(const text_field& field, std::size_t place) {
    // A place behind the end of the text counts as its end.
    const auto end = field.text.begin() + static_cast<std::ptrdiff_t>(std::min(place, field.text.size()));
    if (!field.isPassword)
        return static_cast<std::size_t>(end - field.text.begin());
    // Counts the letters before the place, then the bytes of their dots: behind four letters, the
    // place in the dots is 12.
    return static_cast<std::size_t>(std::count_if(field.text.begin(), end, is_Letter_Start)) *
           std::char_traits<char>::length(dot);
}

/// The longest beginning of the text that fits, with two dots behind it.
template <class test>
std::string cut(const std::string& text, test fits) {
    // Halves the range between a length taken to fit and one known not to, so the caller must have
    // found the whole text too long. With 10 bytes it tries 5, then 7 or 2. Length 0 is not
    // tested: if nothing fits, the two dots remain.
    std::size_t good = 0, bad = text.size();
    const auto shorten = [&text](std::size_t length) {
        // Steps back to the start of a letter, since half a UTF-8 letter would be invalid text.
        while (length > 0 && !is_Letter_Start(text[length]))
            --length;
        while (length > 0 && text[length - 1] == ' ')
            --length;
        return text.substr(0, length) + "..";
    };
    while (bad - good > 1) {
        const std::size_t middle = (good + bad) / 2;
        (fits(shorten(middle)) ? good : bad) = middle;
    }
    // Made again from the good length, because the last one tried may have been too long.
    return shorten(good);
}

/// A sentence never ends with a short word or two alone on a line.
std::string keep_Company(std::string text) {
    // Counted in bytes from the space to the end of the text. In "Go to it now." the last two
    // spaces are 5 and 8 bytes from the end and become no-break spaces; the first is 11 away and
    // may still break.
    constexpr std::size_t shortest = 10;
    if (text.empty() || std::string_view(".!?").find(text.back()) == std::string_view::npos)
        return text;
    // Stays valid although each replacement adds a byte: the search runs backwards, and what lies
    // before the replaced space does not shift.
    const std::size_t end = text.size();
    for (std::size_t space = text.rfind(' '); space != std::string::npos && end - space <= shortest;
         space = text.rfind(' ', space)) {
        text.replace(space, 1, "\u00A0");
    }
    return text;
}

/// Makes the lines about equally long: the layout becomes as narrow as its words allow without one more line.
void balance(PangoLayout* layout) {
    const int lines = pango_layout_get_line_count(layout);
    const int widest = pango_layout_get_width(layout);
    // Each trial leaves its width set on the layout. The second condition is needed because
    // whole-word wrapping lets a long word stick out instead of adding a line.
    const auto holds = [&](int width) {
        pango_layout_set_width(layout, width);
        return pango_layout_get_line_count(layout) <= lines && get_Size(layout).x <= to_Units(width);
    };
    if (lines < 2)
        return;
    // Otherwise a word could be broken to keep the number of lines.
    pango_layout_set_wrap(layout, PANGO_WRAP_WORD);
    // When words alone cannot keep the count at full width, breaking inside words is allowed
    // again; the failed trial has already put the full width back.
    if (!holds(widest)) {
        pango_layout_set_wrap(layout, PANGO_WRAP_WORD_CHAR);
        return;
    }
    // The lower end is not tried, so the lines keep at least half the width. The search ends when
    // the two are one unit apart or less.
    int good = widest, bad = widest / 2;
    while (good - bad > PANGO_SCALE) {
        const int middle = (good + bad) / 2;
        (holds(middle) ? good : bad) = middle;
    }
    // The last trial may have been too narrow, so the good width is set once more.
    pango_layout_set_width(layout, good);
}

} // namespace

// The default font map belongs to Pango; only the new context is owned here.
text_painter::text_painter() : context(pango_font_map_create_context(pango_cairo_font_map_get_default())) {
    // Letters keep their places at every size of the window.
    cairo_font_options_t* options = cairo_font_options_create();
    cairo_font_options_set_antialias(options, CAIRO_ANTIALIAS_GRAY);
    // Hinting would fit letters and their widths to the pixel grid, and the same text could then
    // break differently at another scale.
    cairo_font_options_set_hint_style(options, CAIRO_HINT_STYLE_NONE);
    cairo_font_options_set_hint_metrics(options, CAIRO_HINT_METRICS_OFF);
    // The context takes its own copy, so the options can be destroyed at once.
    pango_cairo_context_set_font_options(context.get(), options);
    cairo_font_options_destroy(options);
    pango_context_set_round_glyph_positions(context.get(), FALSE);
    for (const char* name : {"Cabin", "Cherry Bomb"})
        look_For(name);
}

/// Another font takes the place of a missing one, and then many texts do not fit.
void text_painter::look_For(const std::string& name) const {
    // Pango answers with a substitute rather than a failure, so the font found is asked for its
    // family and that is compared with the name.
    PangoFontDescription* wanted = pango_font_description_from_string(name.c_str());
    const std::unique_ptr<PangoFont, release> found(pango_context_load_font(context.get(), wanted));
    pango_font_description_free(wanted);
    PangoFontDescription* taken = found ? pango_font_describe(found.get()) : nullptr;
    const char* family = taken ? pango_font_description_get_family(taken) : nullptr;
    if (!family || name != family)
        report_Once("the font \"" + name + "\" is not installed; texts look plain");
    // Only now, because the family name compared above is memory of this description. Null is
    // allowed here.
    pango_font_description_free(taken);
}

// A width of -1 tells Pango not to wrap. Alignment then has no room to work in, which is why
// lay_Out shifts single lines itself.
void text_painter::set_Text(PangoLayout* layout, const text_field& field, const std::string& text, double width) {
    pango_layout_set_text(layout, text.data(), static_cast<int>(text.size()));
    pango_layout_set_width(layout, field.style.wraps ? static_cast<int>(width * PANGO_SCALE) : -1);
}

// Sets the font, fits the text, balances the lines and then works out the place. Squeezing is held
// in that matrix and not in the font, so layout and place must be used together.
text_painter::setting text_painter::lay_Out(const text_field& field) {
    setting made{std::unique_ptr<PangoLayout, release>(pango_layout_new(context.get())), {}};
    PangoLayout* layout = made.layout.get();
    const text_style& style = field.style;
    PangoFontDescription* font = pango_font_description_from_string(style.font.c_str());
    // The dots of a password are small letters.
    const double letters = style.size * (field.isPassword ? 1.6 : 1);
    // An absolute size is not in points, so the resolution of the screen does not change it.
    pango_font_description_set_absolute_size(font, letters * PANGO_SCALE);
    pango_layout_set_font_description(layout, font);
    pango_font_description_free(font);
    pango_layout_set_wrap(layout, PANGO_WRAP_WORD_CHAR);
    pango_layout_set_alignment(layout, style.align == text_align::left     ? PANGO_ALIGN_LEFT
                                       : style.align == text_align::middle ? PANGO_ALIGN_CENTER
                                                                           : PANGO_ALIGN_RIGHT);

    // Input text gets no no-break spaces: they take more bytes than the spaces they replace, and
    // places from to_Shown would no longer match.
    const std::string text = field.isInput ? get_Shown(field) : style.wraps ? keep_Company(field.text) : field.text;
    // Half the outline sticks out on either side of the letters, so one whole outline width is
    // taken off.
    const double room = std::max(1.0, field.box.width - style.outlineWidth);
    // Half a line more than the box is tolerated: the air above and below the letters may stick out.
    const double height = field.box.height + style.size * 0.5;
    double scaleX = 1, scaleY = 1;
    set_Text(layout, field, text, room);
    if (!field.isInput) {
        // Leaves the tried text in the layout, so the last call decides what is shown. The
        // wrapping width grows as the scale shrinks: at 0.8, a room of 100 wraps at 125 and is
        // drawn 100 wide.
        const auto fits = [&](const std::string& tried) {
            set_Text(layout, field, tried, room / scaleX);
            const point size = get_Size(layout);
            return size.x * scaleX <= room + 0.5 && size.y * scaleY <= height;
        };
        if (!fits(text)) {
            const point size = get_Size(layout);
            const double tooHigh = height / size.y;
            scaleX = std::clamp(style.wraps ? std::sqrt(tooHigh) : room / size.x, narrowest, 1.0);
            // A single line that is only too wide keeps its height: 120 in a room of 100 is drawn
            // at 0.83 of its width. Wrapped or too high text shrinks alike in both directions.
            if (style.wraps || tooHigh < 1)
                scaleX = scaleY = std::min(scaleX, std::clamp(tooHigh, narrowest, 1.0));
            // Tries the scale just found, then the narrowest one for wrapped text, and cuts last.
            // Both scales are set before the second trial because the lambda reads them; the outer
            // call puts the cut text into the layout.
            if (!fits(text) && !(style.wraps && (scaleX = scaleY = narrowest, fits(text))))
                fits(cut(text, fits));
        }
    }

    const bool isBalanced = style.wraps && !field.isInput && style.align == text_align::middle;
    if (isBalanced)
        balance(layout);
    // Measured only now, since cutting and balancing both change the size.
    const point size = get_Size(layout);
    double x = field.box.x + style.outlineWidth / 2;
    // Balancing made the layout narrower than the room, so half of what is left over moves it back
    // to the middle: 30 for a width of 140 in 200.
    if (isBalanced)
        x += (room - to_Units(pango_layout_get_width(layout)) * scaleX) / 2;
    if (!style.wraps && !field.isInput && style.align != text_align::left)
        x += (room - size.x * scaleX) / (style.align == text_align::middle ? 2 : 1);
    if (field.isInput) {
        // A long text moves along under the caret.
        PangoRectangle caret;
        pango_layout_get_cursor_pos(layout, static_cast<int>(to_Shown(field, field.caret)), &caret, nullptr);
        // Nothing moves until the caret nears the right edge. A caret at 230 in a room of 200
        // shifts the text by 31, which leaves one unit for the caret itself.
        x -= std::max(0.0, to_Units(caret.x) - room + 1);
    }
    const double line = size.y * scaleY / pango_layout_get_line_count(layout);
    // From the top of the box to the first baseline. When centred, half the distance between first
    // and last baseline is taken off: two lines of 20 in a box of 60 start at 30 - 10, plus 0.35
    // of the letter size.
    const double above = style.centredDown
                             ? field.box.height / 2 - (size.y * scaleY - line) / 2 + 0.35 * letters * scaleY
                             : 0.95 * style.size * scaleY;
    // Pango measures from the top of the layout, so its own baseline is subtracted to bring the
    // first line exactly to the height chosen above.
    made.place = {scaleX, 0, 0, scaleY, x, field.box.y + above - to_Units(pango_layout_get_baseline(layout)) * scaleY};
    return made;
}

raster text_painter::draw(const text_field& field, const matrix& size) {
    if (field.text.empty() && !field.hasFocus)
        return {};
    const setting laid = lay_Out(field);
    // Without the shift, the raster does not depend on where the field stands.
    const matrix unmoved{size.a, size.b, size.c, size.d, 0, 0};
    // Room for outlines and for letters that stick out: size 20 with an outline of 4 adds 12 on
    // every side. An input field gets none, so text scrolled out of its box is clipped.
    const double air = field.style.outlineWidth + field.style.size * 0.4;
    const rect box = field.isInput ? field.box
                                   : rect{field.box.x - air, field.box.y - air, field.box.width + 2 * air,
                                          field.box.height + 2 * air};
    raster made = raster::around(unmoved.apply(box));
    if (made.pixels.empty())
        return {};
    const context_ptr target = made.draw_Into();
    // Leads from the layout through the field to pixels; what is drawn below uses the layout's own
    // coordinates.
    const cairo_matrix_t toPixels = to_Cairo(laid.place.inside(unmoved));
    cairo_transform(target.get(), &toPixels);
    // Painted before the text so that it lies beneath. The anchor may stand before or behind the
    // caret, so the two are put in order first.
    if (field.isInput && field.hasFocus && field.caret != field.anchor) {
        PangoRectangle from, to;
        const auto [first, last] = std::minmax(field.caret, field.anchor);
        pango_layout_get_cursor_pos(laid.layout.get(), static_cast<int>(to_Shown(field, first)), &from, nullptr);
        pango_layout_get_cursor_pos(laid.layout.get(), static_cast<int>(to_Shown(field, last)), &to, nullptr);
        cairo_rectangle(target.get(), to_Units(from.x), to_Units(from.y), to_Units(to.x - from.x),
                        to_Units(from.height));
        set_Paint(target.get(), paint(0x3CC9AE, 0.5));
        cairo_fill(target.get());
    }
    cairo_move_to(target.get(), 0, 0);
    if (field.style.outlineWidth > 0) {
        pango_cairo_layout_path(target.get(), laid.layout.get());
        cairo_set_line_join(target.get(), CAIRO_LINE_JOIN_ROUND);
        cairo_set_line_width(target.get(), field.style.outlineWidth);
        set_Paint(target.get(), field.style.outlineColour);
        // The path is kept for the fill, which goes over the inner half of the stroke; of an
        // outline of 4, 2 remain outside the letters.
        cairo_stroke_preserve(target.get());
        set_Paint(target.get(), field.style.colour);
        cairo_fill(target.get());
    } else {
        set_Paint(target.get(), field.style.colour);
        pango_cairo_show_layout(target.get(), laid.layout.get());
    }
    // Cairo may hold drawing back, so it must be flushed before the pixels are used directly.
    cairo_surface_flush(cairo_get_target(target.get()));
    made.trim();
    return made;
}

// Uses the same layout as draw, scrolling included, and gives the caret in the field's
// coordinates. Pango's caret has no width, so one is set here.
rect text_painter::get_Caret(const text_field& field) {
    const setting laid = lay_Out(field);
    PangoRectangle caret;
    pango_layout_get_cursor_pos(laid.layout.get(), static_cast<int>(to_Shown(field, field.caret)), &caret, nullptr);
    rect line = laid.place.apply(rect{to_Units(caret.x), to_Units(caret.y), 0, to_Units(caret.height)});
    line.width = 1.5;
    return line;
}

// Takes the point back into the layout, asks Pango for the place in the shown text, then walks
// through the real text until to_Shown reaches that place. On the second dot of a password, Pango
// says 3 and the walk stops behind the first letter.
std::size_t text_painter::find_Letter(const text_field& field, point at) {
    const setting laid = lay_Out(field);
    const point inside = laid.place.inverse().apply(at);
    int index = 0, behind = 0;
    pango_layout_xy_to_index(laid.layout.get(), static_cast<int>(inside.x * PANGO_SCALE),
                             static_cast<int>(inside.y * PANGO_SCALE), &index, &behind);
    const std::size_t shown = static_cast<std::size_t>(index);
    std::size_t place = 0;
    const auto move_On = [&] {
        do
            ++place;
        while (place < field.text.size() && !is_Letter_Start(field.text[place]));
    };
    while (place < field.text.size() && to_Shown(field, place) < shown)
        move_On();
    // Pango names the start of the letter and how many letters to add when the point is in its far
    // half, so the caret lands behind it.
    for (; behind > 0 && place < field.text.size(); --behind)
        move_On();
    return place;
}

/*
 * Builds clips in code whose frame number is the number of an attack or ability, so a menu shows
 * an entry by going to its frame. The library gets make() as a maker, which picks a recipe by clip
 * name. Each recipe starts from start_Clip() and then appends items for text, type colour,
 * strength and button looks. Items are listed from back to front, so the order of the calls
 * decides what covers what. Drawing is put off: the items keep functions, which must own copies of
 * what they use.
 */
#include "menus/text_clips.h"

#include "attacks/attack_utility.h"
#include "catalogue/constants.h"
#include "catalogue/last_numbers.h"
#include "catalogue/texts.h"
#include "platform/drawing.h"
#include "platform/library.h"

#include <string_view>

namespace {

constexpr rect rowBox{0, 0, 240, 28};
constexpr rect slimBox{0, 0, 164, 28};
constexpr rgb ink = 0x33194A;
constexpr rgb cream = 0xFFF3DC;

using text_of = std::string (*)(int number);

std::string get_Attack_Name(int number) {
    return get_Attack_Text(number).name;
}
std::string get_Ability_Name(int number) {
    return get_Ability_Text(number).name;
}
std::string get_Ability_Description(int number) {
    return get_Ability_Text(number).description;
}

art_item make_Text(const rect& box, double size, bool wraps, int last, text_of get) {
    auto place = std::make_shared<art_item::text_place>();
    place->box = box;
    place->style.size = size;
    place->style.wraps = wraps;
    // A single line sits in the middle of its box, while wrapped text begins at the top.
    place->style.centredDown = !wraps;
    // The frame after the last number has no entry to look up, so it gets an empty text without a
    // call to get.
    place->byFrame = [last, get](int frame) { return frame > last ? std::string() : get(frame); };
    art_item item;
    item.text = std::move(place);
    return item;
}

art_item make_Picture(const rect& box, std::function<drawing()> draw) {
    art_item item;
    item.drawn = std::make_shared<drawn_picture>(box, std::move(draw));
    return item;
}

// Adds one frame beyond the numbers for an unfilled place. With last at 100 there are 101 frames,
// and frame 101 is labelled "empty". The clip does not play by itself, as its frame is a choice
// and not a moment in time.
std::shared_ptr<clip_art> start_Clip(std::string_view name, int last) {
    auto art = std::make_shared<clip_art>();
    art->name = name;
    art->frames = last + 1;
    art->labels[last + 1] = "empty";
    art->playsAtStart = false;
    return art;
}

/// A text that lets the pointer through.
std::shared_ptr<clip_art> make_Plain(std::string_view name, int last, const rect& box, double size, bool wraps,
                                     text_of get) {
    auto art = start_Clip(name, last);
    art->takesMouse = false;
    art->items.push_back(make_Text(box, size, wraps, last, get));
    return art;
}

constexpr auto whileUp = static_cast<std::uint8_t>(pointer_look::up);
constexpr auto whileHot = static_cast<std::uint8_t>(pointer_look::hot);
constexpr auto whileDown = static_cast<std::uint8_t>(pointer_look::down);

/// Adds a picture for each type, which stands on the frames of its attacks.
void add_For_Types(clip_art& art, const rect& box, std::uint8_t looks, drawing (*draw)(const rect& box, rgb colour)) {
    for (int type = GRASS; type <= FAIRY; ++type) {
        // The function runs later, so it copies box, colour and the draw pointer; a reference to
        // the parameter would be dead by then.
        art_item item = make_Picture(box, [=, colour = get_Type_Color(type)] { return draw(box, colour); });
        for (int number = 1; number <= LAST_ATTACK; ++number) {
            // Frames are ranges from first to last. Attacks of one type need not be neighbours, so
            // each gets a range of one frame.
            if (get_Attack_Type(number) == type)
                item.frames.emplace_back(number, number);
        }
        item.looks = looks;
        // An empty list of frames does not mean nowhere: the texts leave theirs empty and show on
        // every frame. A type without attacks must therefore add no item.
        if (!item.frames.empty())
            art.items.push_back(std::move(item));
    }
}

/// Lays the colour of each type over the rows of its attacks, strong at their left end. That end is hollow where the
/// attack does no damage.
void add_Types(clip_art& art, const rect& box) {
    add_For_Types(art, box, whileUp | whileHot, [](const rect& row, rgb colour) {
        drawing d;
        // Keeps the colour one unit inside the row, because the ink outline is two wide and
        // reaches that far inwards.
        d.clip(outline::box({1, 1, row.width - 2, row.height - 2}, 8));
        d.fill(outline::box(row), paint(colour, 0.42));
        d.fill(outline::box({0, 0, 9, row.height}), colour);
        return d;
    });
    art_item hollow = make_Picture(box, [box] {
        drawing d;
        // A cream bar within the nine units of strong colour, from 3 to 7 across, makes the end
        // look hollow. In a row 28 high it is 16 tall.
        d.fill(outline::box({3, 6, 4, box.height - 12}, 2), cream);
        return d;
    });
    for (int number = 1; number <= LAST_ATTACK; ++number) {
        if (get_Attack_Strength(number) == 0)
            hollow.frames.emplace_back(number, number);
    }
    hollow.looks = whileUp | whileHot;
    art.items.push_back(std::move(hollow));
}

/// One to three dots at the right end tell how much an attack hurts.
void add_Strength(clip_art& art, const rect& box, std::uint8_t looks) {
    for (int strength = 1; strength <= 3; ++strength) {
        art_item item = make_Picture(box, [box, strength] {
            drawing d;
            for (int dot = 0; dot < strength; ++dot)
                d.fill(outline::circle({box.right() - 10 - 8.0 * dot, box.middle().y}, 2.7), 0xE4572E);
            return d;
        });
        for (int number = 1; number <= LAST_ATTACK; ++number) {
            // Strength 0 matches no round of the loop, so such attacks get no dots.
            if (get_Attack_Strength(number) == strength)
                item.frames.emplace_back(number, number);
        }
        item.looks = looks;
        art.items.push_back(std::move(item));
    }
}

/// A button with the name in it; an empty place is plain sand.
std::shared_ptr<clip_art> make_Row(std::string_view name, int last, text_of get, const rect& box) {
    auto art = start_Clip(name, last);
    art->isButton = true;
    // The face is shifted down by 3 for the shadow, and its outline adds 1 on each side. For a
    // height of 28 the area runs from -1 to 32, just enough for a lower edge at 31 plus that 1.
    const rect whole{-1, -1, box.width + 2, box.height + 5};
    const auto add = [&](std::uint8_t looks, int from, int to, std::function<drawing()> draw) {
        art_item item = make_Picture(whole, std::move(draw));
        item.looks = looks;
        item.frames = {{from, to}};
        art->items.push_back(std::move(item));
    };
    // The raised button: a shadow 3 lower, then the cream face over it. It must come before the
    // colours and dots, which would otherwise be covered.
    add(whileUp | whileHot, 1, last, [box] {
        drawing d;
        d.fill(outline::box({0, 3, box.width, box.height}, 9), 0x8E6A9E);
        d.stroke(outline::box({0, 3, box.width, box.height}, 9), ink, 2);
        d.fill(outline::box(box, 9), cream);
        d.stroke(outline::box(box, 9), ink, 2);
        return d;
    });
    // Only attacks have a type and a strength to show; with ability numbers the same lookups would
    // mark the wrong rows.
    if (get == get_Attack_Name) {
        add_Types(*art, box);
        add_Strength(*art, box, whileUp | whileHot);
    }
    add(whileHot, 1, last, [box] {
        drawing d;
        d.stroke(outline::box({3, 3, box.width - 6, box.height - 6}, 7), 0x3CC9AE, 2);
        return d;
    });
    // The pressed button is just the face at the shadow's place, so it seems to sink by 3. Colours
    // and dots are left out in this look.
    add(whileDown, 1, last, [box] {
        drawing d;
        d.fill(outline::box({0, 3, box.width, box.height}, 9), 0xF0E2F2);
        d.stroke(outline::box({0, 3, box.width, box.height}, 9), ink, 2);
        return d;
    });
    // Stands on the "empty" frame alone, where the other pictures, all held to 1 to last, do not
    // appear.
    add(7, last + 1, last + 1, [box] {
        drawing d;
        d.fill(outline::box({0, 1, box.width, box.height}, 9), 0xEFDDBE);
        return d;
    });
    // The name starts at 16, clear of the coloured end, and stops 8 before the right edge. Two
    // copies are needed, since the pressed one has to sink by 3 with its face.
    art_item raised = make_Text({16, 0, box.width - 24, box.height}, 13, false, last, get);
    raised.looks = whileUp | whileHot;
    art_item pressed = make_Text({16, 3, box.width - 24, box.height}, 13, false, last, get);
    pressed.looks = whileDown;
    art->items.push_back(std::move(raised));
    art->items.push_back(std::move(pressed));
    return art;
}

std::shared_ptr<const clip_art> make(std::string_view name) {
    if (name == "attack_name") {
        auto art = make_Plain(name, LAST_ATTACK, {8, 0, 104, 22}, 13, false, get_Attack_Name);
        // A narrow bar that starts left of the clip's origin, so it stays clear of the name, which
        // begins at 8.
        add_For_Types(*art, {-2, 2, 6, 18}, whileUp | whileHot | whileDown, [](const rect& bar, rgb colour) {
            drawing d;
            d.fill(outline::box(bar, 3), colour);
            return d;
        });
        // This box is wider than that of the name, which ends at 112: the dots stand at 128, 120
        // and 112.
        add_Strength(*art, {0, 0, 138, 22}, whileUp | whileHot | whileDown);
        return art;
    }
    if (name == "attack_text")
        return make_Plain(name, LAST_ATTACK, {0, 0, 220, 72}, 12, true, get_Attack_Description);
    if (name == "ability_text")
        return make_Plain(name, LAST_ABILITY, {0, 0, 220, 72}, 12, true, get_Ability_Description);
    if (name == "attack_row")
        return make_Row(name, LAST_ATTACK, get_Attack_Name, rowBox);
    if (name == "attack_row_slim")
        return make_Row(name, LAST_ATTACK, get_Attack_Name, slimBox);
    if (name == "attack_text_slim")
        return make_Plain(name, LAST_ATTACK, {0, 0, 148, 110}, 12, true, get_Attack_Description);
    if (name == "ability_row")
        return make_Row(name, LAST_ABILITY, get_Ability_Name, rowBox);
    // A name that matches none of the recipes gets no clip from here.
    return nullptr;
}

} // namespace

// Has to run before a menu asks the library for one of these clips by name.
void add_Text_Clips() {
    library::get().add_Maker(make);
}

#include "battle/battle_text.h"

#include "battle/critter.h"
#include "battle/critter_block.h"
#include "platform/services.h"
#include "platform/stage.h"
#include "platform/text_field.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace {

/// It jumps out: its size in the first ticks.
constexpr std::array hop{0.6, 1.25, 1.1, 1.0};
constexpr int rising = 8;
constexpr double fading = 1.0 / 6;
constexpr double smallestLetters = 11;
constexpr int panelLetters = 16;
/// Of words, and of experience, which whole parties gain at once.
constexpr int wordLetters = 18;
/// Between the numbers of two creatures, so that a heap of them is seen and not its numbers.
constexpr double air = 16;
/// So many of one creature stand above each other.
constexpr int mostRows = 3;
/// No text is cut off by the edge, nor lost under the plates above; who is under the panels has none.
constexpr double top = 58;
constexpr double bottom = 376;

bool is_Experience(const std::string& text) {
    return text.ends_with("xp");
}
bool is_Word(const std::string& text) {
    return text.front() >= 'A';
}

/// Over the head, so that the face and the blow stay to be seen. What a friend has learned rises from its feet: its
/// life matters more.
point get_Place(const critter& who, const std::string& text) {
    const double half = who.myGfx ? who.myGfx->get_Height() / 2 : 0;
    return {who.x, who.y + who.figure.y + (is_Experience(text) ? 1.2 : -0.8) * half * who.figure.scaleY};
}

} // namespace

path_effect_simple_text::path_effect_simple_text(critter& who, const std::string& text, int letterSize, rgb colour,
                                                 bool isCrit, bool onPanel)
    : path_effect(who.myLevel, std::make_unique<clip>(), -1), whose(&who), overPanel(onPanel),
      place(onPanel ? who.myBlock->get_Text_Place() : get_Place(who, text)),
      matters(isCrit && (onPanel || !is_Experience(text))), standing(isCrit ? 6 : 3) {
    art_item::text_place line;
    line.style.font = "Cherry Bomb";
    line.style.size = onPanel ? panelLetters : is_Experience(text) || is_Word(text) ? wordLetters : letterSize;
    line.style.colour = colour;
    line.style.align = text_align::middle;
    line.style.outlineWidth = 4;
    // Wide enough for any of these texts; the letters stand in the middle.
    line.box = {-90, -line.style.size * 0.75, 180, line.style.size * 1.5};
    letters = &effectGfx->add_Child(std::make_unique<text_field>(line));
    letters->text = text;
    // It finds its place with its first tick.
    visible = false;
}

bool path_effect_simple_text::run() {
    if (ended)
        remove_Me();
    return !ended;
}

void path_effect_simple_text::end() {
    ended = true;
    visible = false;
}

bool path_effect_simple_text::join_Another() {
    if (letters->text.front() != '+')
        return false;
    for (node* other : get_Holder()->get_Children()) {
        auto* shown = dynamic_cast<path_effect_simple_text*>(other);
        if (!shown || shown == this || shown->ended || shown->whose != whose || shown->overPanel != overPanel ||
            shown->letters->style.colour != letters->style.colour || shown->age == 0 ||
            shown->age > shown->standing + rising)
            continue;
        const int sum = std::stoi(shown->letters->text) + std::stoi(letters->text);
        shown->letters->text = "+" + std::to_string(sum) + (is_Experience(letters->text) ? "xp" : "");
        shown->age = 1;
        shown->speed = shown->drift = 0;
        return true;
    }
    return false;
}

rect path_effect_simple_text::get_Box() const {
    const double high = letters->style.size * size;
    const double wide = 0.6 * high * static_cast<double>(letters->text.size());
    return {x - wide / 2, y - high / 2, wide, high};
}

path_effect_simple_text* path_effect_simple_text::find_In_Way() const {
    const rect own = get_Box();
    for (node* other : get_Holder()->get_Children()) {
        auto* shown = dynamic_cast<path_effect_simple_text*>(other);
        if (!shown || shown == this || shown->ended || shown->age == 0 || shown->age > shown->standing + rising)
            continue;
        const double around = shown->whose == whose ? 0 : air;
        const rect box = shown->get_Box();
        if (own.overlaps({box.x - around, box.y - around, box.width + 2 * around, box.height + 2 * around}))
            return shown;
    }
    return nullptr;
}

bool path_effect_simple_text::take_Room() {
    path_effect_simple_text* other = find_In_Way();
    // A crowd that misses says so once.
    const int rows = is_Word(letters->text) ? 1 : mostRows;
    const double high = letters->style.size * size;
    for (int row = 1; row < rows && other && other->whose == whose && y - high >= top; ++row) {
        y -= high;
        other = find_In_Way();
    }
    // What matters takes the place of the rest.
    for (; other; other = find_In_Way()) {
        if (!matters || other->matters)
            return false;
        other->end();
    }
    return true;
}

void path_effect_simple_text::appear() {
    if (!myParent || letters->text == "+0" || join_Another()) {
        end();
        return;
    }
    visible = true;
    x = place.x;
    y = place.y;
    if (!overPanel) {
        const point onStage = myParent->getGlobal(place);
        const double zoom = myParent->getGlobal({place.x + 1, place.y}).x - onStage.x;
        auto& looks = get_Services().random_For_Looks;
        x = onStage.x + looks() * 6 - 3;
        y = onStage.y;
        // Numbers shrink half as much as the map.
        size = 0.5 + 0.5 * zoom;
    }
    const double half = get_Box().width / 2;
    x = std::clamp(x, half, stage::width - half);
    y = std::max(y, top);
    if ((!overPanel && y > bottom) || !take_Room())
        end();
}

void path_effect_simple_text::advance() {
    if (ended)
        return;
    if (age == 0)
        appear();
    if (age == standing) {
        speed = overPanel ? 1.5 : 3.5 * size;
        drift = overPanel ? 0 : get_Services().random_For_Looks() * 2 - 1;
    }
    double shown = size * hop[std::min<std::size_t>(static_cast<std::size_t>(age), hop.size() - 1)];
    if (age > standing) {
        const double shrunk = size * std::max(overPanel ? 0.85 : 0.7, 1 - 0.06 * (age - standing));
        shown = std::max(shrunk, smallestLetters / letters->style.size);
    }
    effectGfx->scaleX = effectGfx->scaleY = shown;
    effectGfx->alpha = std::min(1.0, 1 - fading * (age - standing - rising));
    if (effectGfx->alpha <= 0) {
        end();
        return;
    }
    x += drift;
    y -= speed;
    speed = std::max(0.0, speed - (overPanel ? 0.1 : 0.3));
    ++age;
}

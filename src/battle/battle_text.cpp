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
/// Whole parties gain experience at once, and their panels say it too.
constexpr int experienceLetters = 18;
/// No text is cut off by the edge, nor lost under the plates above.
constexpr double top = 58;

/// Over the head, so that the face and the blow stay to be seen.
point get_Head(const critter& who) {
    const double half = who.myGfx ? who.myGfx->get_Height() / 2 : 0;
    return {who.x, who.y + who.figure.y - 0.8 * half * who.figure.scaleY};
}

} // namespace

path_effect_simple_text::path_effect_simple_text(critter& who, const std::string& text, int letterSize, rgb colour,
                                                 bool isCrit, bool onPanel)
    : path_effect(who.myLevel, std::make_unique<clip>(), -1), whose(&who), overPanel(onPanel),
      place(onPanel ? who.myBlock->get_Text_Place() : get_Head(who)), standing(isCrit ? 6 : 3) {
    art_item::text_place line;
    line.style.font = "Cherry Bomb";
    line.style.size = onPanel ? panelLetters : text.ends_with("xp") ? experienceLetters : letterSize;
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
        const bool isExperience = letters->text.ends_with("xp");
        const int sum = std::stoi(shown->letters->text) + std::stoi(letters->text);
        shown->letters->text = "+" + std::to_string(sum) + (isExperience ? "xp" : "");
        shown->age = 1;
        shown->speed = shown->drift = 0;
        return true;
    }
    return false;
}

bool path_effect_simple_text::is_Crowded() const {
    return std::ranges::any_of(get_Holder()->get_Children(), [this](const node* other) {
        const auto* shown = dynamic_cast<const path_effect_simple_text*>(other);
        return shown && shown != this && !shown->ended && shown->age > 0 && shown->age <= shown->standing + rising &&
               std::abs(shown->x - x) < 34 * size && std::abs(shown->y - y) < 16 * size;
    });
}

void path_effect_simple_text::appear() {
    if (!myParent || join_Another()) {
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
        // A crowd that misses says so once.
        const bool isWord = letters->text.front() >= 'A';
        if (isWord && is_Crowded()) {
            end();
            return;
        }
        // Three find room above each other; of more, only what matters is shown.
        for (int row = 0; row < 3 && is_Crowded(); ++row)
            y -= 17 * size;
        if (standing <= 3 && is_Crowded()) {
            end();
            return;
        }
    }
    const double half = 0.3 * letters->style.size * size * static_cast<double>(letters->text.size());
    x = std::clamp(x, half, stage::width - half);
    y = std::max(y, top);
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

#include "battle/path_effect.h"

#include "battle/critter.h"
#include "battle/effects.h"
#include "platform/library.h"
#include "platform/services.h"
#include "platform/text_field.h"

path_effect::path_effect(_battle_field& level, std::unique_ptr<clip> picture, int updates, critter* user)
    : myLevel(level), moveUser(user), duration(updates), effectGfx(std::move(picture)) {
    takesMouse = false;
    if (effectGfx) {
        effectGfx->takesMouse = false;
        add_Child(*effectGfx);
    }
}

path_effect::~path_effect() = default;

bool path_effect::isCollision(const critter& who) const {
    return !effectGfx || get_Body().overlaps(who.get_Body());
}

void path_effect::find_Body() const {
    body = {step, x, y, get_Bounds()};
}

bool path_effect::run() {
    if (step == duration) {
        remove_Me();
        return false;
    }
    ++step;
    return true;
}

void path_effect::remove_Me() {
    if (!removed && myParent) {
        removed = true;
        myParent->remove_path_effect(*this);
    }
}

void path_effect::touch_Opponents() {
    if (moveUser && myLevel.is_Enemy(*moveUser))
        affectTower = affectTowerOnly = true;
}

void path_effect::remove_Other_Weather_Stamps(const std::string& key, critter& who) {
    for (const char* other : {"rain_weather", "hail_weather", "sun_weather", "sand_weather"})
        if (effects_stamp* stamp = key == other ? nullptr : who.find_Effect<effects_stamp>(other))
            stamp->remove_Me();
}

path_effect_simple_text::path_effect_simple_text(_battle_field& level, const std::string& text, int size, rgb colour,
                                                 double onMapX, double onMapY, bool isCrit)
    : path_effect(level, std::make_unique<clip>(), -1), place{onMapX, onMapY}, bigTime(isCrit ? 6 : 3) {
    art_item::text_place line;
    line.style.font = "Cherry Bomb";
    line.style.size = size;
    line.style.colour = colour;
    line.style.align = text_align::middle;
    line.style.outlineWidth = 4;
    // Wide enough for any of these texts; the letters stand in the middle.
    line.box = {-90, -size * 0.75, 180, size * 1.5};
    text_field& shown = effectGfx->add_Child(std::make_unique<text_field>(line));
    shown.text = text;
}

bool path_effect_simple_text::run() {
    auto& looks = get_Services().random_For_Looks;
    if (step == 0 && myParent) {
        const point onScreen = myParent->getGlobal(place);
        x = onScreen.x + (looks() * 6 - 3);
        y = onScreen.y + (looks() * 6 - 3);
    }
    if (step == bigTime) {
        velX = (looks() < 0.5 ? -1 : 1) * (1 + 4 * looks());
        velY = -7;
        accY = 1;
        effectGfx->scaleX = effectGfx->scaleY = 0.5;
        effectGfx->alpha = 0.7;
    }
    if (step > bigTime && !fadeOut) {
        if (effectGfx->alpha < 1)
            effectGfx->alpha += 0.1;
        else
            fadeOut = true;
    } else if (fadeOut) {
        if (effectGfx->alpha <= 0) {
            remove_Me();
            return false;
        }
        effectGfx->alpha -= 0.1;
    }
    ++step;
    x += velX;
    y += velY;
    velY += accY;
    return true;
}

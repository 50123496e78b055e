/*
 * Counts the updates of an object on the field until its duration is reached, then has its parent
 * take it off.
 */
#include "battle/path_effect.h"

#include "battle/critter.h"
#include "battle/effects.h"

path_effect::path_effect(_battle_field& level, std::unique_ptr<clip> picture, int updates, critter* user)
    : myLevel(level), moveUser(user), duration(updates), effectGfx(std::move(picture)) {
    takesMouse = false;
    if (effectGfx) {
        effectGfx->takesMouse = false;
        add_Child(*effectGfx);
    }
}

path_effect::~path_effect() = default;

void path_effect::find_Body() const {
    // Stored with step and place, by which get_Body sees when the box is out of date.
    body = {step, x, y, effectGfx ? get_Matrix().apply(effectGfx->get_Bounds()) : get_Bounds()};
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
        // Set before the parent is told, so that a repeated call does nothing.
        removed = true;
        myParent->remove_path_effect(*this);
    }
}

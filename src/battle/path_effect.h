#pragma once

#include "battle/battle_field.h"
#include "platform/clip.h"

#include <memory>
#include <string>

class attack;
class critter;
class path_effect;

/// What a battle does for the objects that lie on its field.
class _path_effects_enabled {
public:
    /// Lists the object and shows it: on the map, or with `front` before it on the screen, where it does not scroll. An
    /// index of -1 means on top. Sets its `myParent`. A weather takes the place of the one before it.
    virtual void add_path_effect(std::unique_ptr<path_effect> which, bool front = false, int index = -1) = 0;
    /// Takes it off the field; it is freed after the update. One that is not listed is left alone.
    virtual void remove_path_effect(path_effect& which) = 0;
    /// Each object removes itself, so that it can take back what it changed.
    virtual void remove_all_path_effect() = 0;
    /// Where a place of the map is on the screen.
    virtual point getGlobal(point onMap) const = 0;

protected:
    ~_path_effects_enabled() = default;
};

/// An object that lies on the field or flies over it: a shot, a weather, a hazard, a floating text. Every critter in
/// play meets those that touch it, in each update right after its own turn; then each object runs once. Its maker
/// places it and hands it over with `add_Path_Effect` (battle/battle_messages.h).
class path_effect : public clip {
public:
    /// Without a picture it touches everybody. A duration of -1 has no end.
    path_effect(_battle_field& level, std::unique_ptr<clip> picture, int duration, critter* user = nullptr);
    ~path_effect() override;

    _battle_field& myLevel;
    /// Set when the object comes on the field.
    _path_effects_enabled* myParent = nullptr;
    /// Whose attack, ability or item made it; none for what belongs to the place.
    critter* const moveUser;
    int duration;
    int step = 0;
    /// Whom it touches: the enemies; with `affectTower` both sides; with both flags the player's side only.
    bool affectTower = false;
    bool affectTowerOnly = false;
    /// Off the field; it neither runs nor touches anybody.
    bool removed = false;

    /// It has come on the field; `myParent` is set.
    virtual void enter_Field() {}
    /// True when it touches that critter, whose body is there now. Everybody in play asks in every update: most are far
    /// away, which costs least to see.
    bool isCollision(const critter& who, const rect& there) const {
        return (everywhere || !effectGfx || get_Body().overlaps(there)) && meets(who);
    }
    /// One update; false when the object has removed itself.
    virtual bool run();
    virtual void onCollision(critter&) {}
    /// One of the four weathers, of which there is one at a time.
    virtual bool isWeather() const { return false; }
    virtual void remove_Me();

    clip* get_Gfx() const { return effectGfx.get(); }
    /// What it touches with, in coordinates of the map.
    const rect& get_Body() const {
        if (body.step != step || body.x != x || body.y != y)
            find_Body();
        return body.box;
    }

protected:
    /// False for whom it passes by, however near.
    virtual bool meets(const critter&) const { return true; }

    std::unique_ptr<clip> effectGfx;
    /// Touches wherever one is, as it does without a picture.
    bool everywhere = false;

private:
    /// The body as long as the object has not moved or run.
    struct known_body {
        int step = -1;
        double x = 0;
        double y = 0;
        rect box;
    };
    mutable known_body body;
    void find_Body() const;
};

inline bool is_Weather(const path_effect& which) {
    return which.isWeather();
}

#pragma once

#include "battle/path_effect.h"
#include "battle/weather_mark.h"

/// A weather or terrain over the whole field. A weather marks everybody in play, a terrain those who stand on the
/// ground; hail and sand also hurt five times. When it ends, whatever ends it, its marks go with it, from those who
/// have left the field meanwhile as well.
class path_effect_weather : public path_effect {
public:
    /// The damage is measured by the user's life; without an attack it is of no type.
    path_effect_weather(_battle_field& level, weather which, critter& user, attack* with = nullptr);

    const weather myWeather;

    bool isWeather() const override;
    void onCollision(critter& who) override;
    bool run() override;
    void remove_Me() override;

protected:
    /// What each of its five blows takes.
    int totalDamage = 0;

private:
    bool reaches(const critter& who) const;
    bool clears_Up() const;
    /// Comes down in blows.
    bool falls() const;
    bool strikes() const;
    void hurt(critter& who);

    std::shared_ptr<attack> myAttack;
};

/// False for those that fly or float by nature: what lies on the ground does not touch them.
bool is_Grounded(const critter& who);

enum class room : std::uint8_t {
    /// Fast is slow and slow is fast.
    reverse,
    /// The two defences are exchanged.
    swap,
    idle
};

/// Changes a rule of the battle while it lies on the field; each further one only lasts longer.
class path_effect_room : public path_effect {
public:
    path_effect_room(_battle_field& level, room which, critter& user);

    /// Whoever lays it is the first to feel it.
    void enter_Field() override { count(1); }
    void remove_Me() override;

private:
    bool meets(const critter&) const override { return false; }
    void count(int change);

    const room myRoom;
};

/// False while an ability keeps the weather away or a stronger one holds.
bool can_Start_Weather(const _battle_field& field);
/// The weather that lies on the field, or none; terrains are no weathers.
path_effect_weather* find_Weather(const _battle_field& field);
/// Puts a weather on the field in place of the present one, or a terrain beside everything else.
void start_Weather(critter& user, weather which, attack* with = nullptr);

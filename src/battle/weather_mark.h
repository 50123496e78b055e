#pragma once

#include "battle/effects.h"

/// What can lie over a critter: four weathers, of which there is one at a time, and two terrains.
enum class weather : std::uint8_t { rain, sun, hail, sand, grass, mist };

/// The key of the mark on every critter that it reaches, such as "rain_weather".
const char* get_Weather_Key(weather which);
bool is_Under_Weather(const critter& who, weather which);

/// The mark of a weather or terrain on one critter. Its ability hears when the mark comes and goes.
class effects_weather : public effect_kind<effects_weather, effects_stamp> {
public:
    effects_weather(critter& host, weather which);

    void init() override;

protected:
    void do_At_Remove() override;

private:
    const weather myWeather;
};

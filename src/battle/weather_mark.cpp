/*
 * Marks a critter as standing under a weather or terrain, with the key of the mark as the way to
 * find it again. The ability is told after the mark is set up and again after its factors are
 * gone.
 */
#include "battle/weather_mark.h"

#include "battle/ability.h"
#include "battle/critter.h"
#include "catalogue/constants.h"
#include "records/profile_critter.h"

const char* get_Weather_Key(weather which) {
    // In the order of the enum, which is the index.
    constexpr const char* keys[] = {"rain_weather", "sun_weather", "hail_weather",
                                    "sand_weather", "grass_field", "mist_field"};
    return keys[static_cast<std::size_t>(which)];
}

bool is_Under_Weather(const critter& who, weather which) {
    return who.find_Effect<effects_stamp>(get_Weather_Key(which)) != nullptr;
}

effects_weather::effects_weather(critter& host, weather which)
    : effect_kind(host, get_Weather_Key(which)), myWeather(which) {}

void effects_weather::init() {
    // The factor is filed under this mark, so that do_At_Remove can take it back.
    if (myWeather == weather::sand && critterParent.myProfile.is_Type(ROCK))
        critterParent.add_Factor(this, STAT_SPECIAL_DEFENSE, 1.5);
    effects_stamp::init();
    critterParent.myAbility->tell(on_Weather);
}

void effects_weather::do_At_Remove() {
    critterParent.remove_Factors(this);
    critterParent.myAbility->tell(on_Weather);
}

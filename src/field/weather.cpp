/*
 * Runs weathers, terrains and rooms as path effects. For a weather or terrain, onCollision hangs
 * an effects_weather mark on whoever is reached and, on the steps in damageSteps, goes on to hurt;
 * remove_Me takes the marks away again. How long each lasts and which types it spares comes from
 * rows. Rooms mark nobody and only raise and lower counters of the field. start_Weather does not
 * ask can_Start_Weather, so that is left to its callers.
 */
#include "field/weather.h"

#include "battle/ability.h"
#include "battle/attack.h"
#include "battle/battle_messages.h"
#include "battle/critter.h"
#include "catalogue/constants.h"
#include "catalogue/formulas.h"
#include "records/profile_critter.h"

#include <algorithm>
#include <array>

namespace {

struct weather_row {
    const char* clip;
    int duration;
    /// From this step on it lets go of everybody.
    int clearsUp;
    /// Types that its damage spares.
    std::array<int, 3> immune = {};
};
/// In the order of `weather`.
constexpr weather_row rows[] = {
    {"gfx_rain", 1800, 1799},        {"gfx_sun", 1800, 1799},
    {"gfx_hail", 271, 269, {ICE}},   {"gfx_sand", 271, 269, {ROCK, GROUND, STEEL}},
    {"gfx_grass_field", 1800, 1799}, {"gfx_mist_field", 1800, 1799},
};
// The value of the enum is the index, unchecked: a new weather needs its row at the same place.
const weather_row& get_Row(weather which) {
    return rows[static_cast<std::size_t>(which)];
}

// Compared with step exactly. The last one, 216, lies below the 269 at which hail and sand clear
// up, so no call both lets go of somebody and hurts.
constexpr int damageSteps[] = {1, 54, 108, 162, 216};
constexpr int roomUpdates = 1800;
/// Its holder never touches the ground, whatever else lies over the ability.
constexpr int floatingAbility = 50;

bool is_Terrain(weather which) {
    return which == weather::grass || which == weather::mist;
}

} // namespace

// --- weathers and terrains -------------------------------------------------------------------------------------------

path_effect_weather::path_effect_weather(_battle_field& level, weather which, critter& user, attack* with)
    : path_effect(level, new_Clip(get_Row(which).clip), get_Row(which).duration, &user), myWeather(which),
      myAttack(with ? with->shared_from_this() : nullptr) {
    affectTower = everywhere = true;
    // A totalLife of 320 makes each blow of sand 20. For everything but hail and sand the damage
    // stays 0.
    if (which == weather::hail)
        totalDamage = to_Int(attack::get_Total_Life(user) / 16.0);
    else if (which == weather::sand)
        totalDamage = to_Int(user.totalLife / 16.0);
}

bool path_effect_weather::isWeather() const {
    return !is_Terrain(myWeather);
}

bool path_effect_weather::clears_Up() const {
    return step >= get_Row(myWeather).clearsUp;
}

bool path_effect_weather::falls() const {
    return myWeather == weather::hail || myWeather == weather::sand;
}

bool path_effect_weather::strikes() const {
    return falls() && std::ranges::find(damageSteps, step) != std::end(damageSteps);
}

// Asked anew at each collision, so whoever is no longer grounded loses the mark of a terrain at
// the next one.
bool path_effect_weather::reaches(const critter& who) const {
    return !is_Terrain(myWeather) || is_Grounded(who);
}

void path_effect_weather::onCollision(critter& who) {
    if (clears_Up() || !reaches(who)) {
        if (auto* mark = who.find_Effect<effects_weather>(get_Weather_Key(myWeather)))
            mark->remove_Me();
    } else if ((!falls() || strikes()) && !is_Under_Weather(who, myWeather)) {
        // Hail and sand only reach those who are there when they strike.
        who.add_Effect(std::make_unique<effects_weather>(who, myWeather));
    }
    if (strikes())
        hurt(who);
}

// myAttack shares the ownership of the attack, which therefore still exists at the last blow. Both
// it and moveUser may be null.
void path_effect_weather::hurt(critter& who) {
    const question about{.other = moveUser, .with = myAttack.get(), .first = step == damageSteps[0]};
    const auto& immune = get_Row(myWeather).immune;
    // One reason is enough, and the asking stops at the first: the answer to the storm itself, a
    // ban on indirect damage, or the type. Hail lists one type in an array of three, so the zeros
    // that fill it up are skipped.
    const bool spared = who.ask(myWeather == weather::hail ? on_Hailstorm : on_Sandstorm, about) ||
                        !who.ask(allow_Indirect_Damage, about) ||
                        std::ranges::any_of(immune, [&](int type) { return type && who.myProfile.is_Type(type); });
    if (moveUser)
        who.new_Hit_Me(*moveUser);
    // The spared go through here too, with a damage of 0.
    who.take_Damage(moveUser, spared ? 0 : totalDamage, new_Hit_Effect(who), 1, myAttack.get(), false, false);
}

bool path_effect_weather::run() {
    constexpr int sunBeams = 90;
    if (effectGfx && strikes() && effectGfx->has_Label("storm") && effectGfx->get_Frame() == 1)
        effectGfx->play_From("storm");
    // Steps 89, 179, 269 and so on send the sun back to frame 1.
    if (effectGfx && myWeather == weather::sun && (step + 1) % sunBeams == 0)
        effectGfx->play_From(1);
    return path_effect::run();
}

void path_effect_weather::remove_Me() {
    // A second call must not reach the loop: it would take marks that a later weather of the same
    // kind has set.
    if (removed)
        return;
    path_effect::remove_Me();
    // The exception below needs clears_Up: a terrain that is ended before step 1799 has let go of
    // nobody yet and must clear everybody here.
    for (critter* who : myLevel.get_Everybody_List()) {
        // Whoever a terrain still meets at its end it has let go already, and another one of its kind may lie there.
        if (!isWeather() && clears_Up() && who->is_There() && who->myProfile.cantSelect == 0)
            continue;
        if (auto* mark = who->find_Effect<effects_weather>(get_Weather_Key(myWeather)))
            mark->remove_Me();
    }
}

bool is_Grounded(const critter& who) {
    const profile_critter& record = who.myProfile;
    return !record.is_Type(FLYING) && record.get_Ability() != floatingAbility;
}

// --- rooms -----------------------------------------------------------------------------------------------------------

path_effect_room::path_effect_room(_battle_field& level, room which, critter& user)
    : path_effect(level, new_Clip(which == room::idle ? "gfx_idle_room" : "gfx_room"), roomUpdates, &user),
      myRoom(which) {}

// Counters rather than flags, as rooms of one kind may overlap: when the first of two ends, 2
// becomes 1 and not 0. An idle room changes neither.
void path_effect_room::count(int change) {
    if (myRoom == room::reverse)
        myLevel.reverseRooms += change;
    else if (myRoom == room::swap)
        myLevel.swapRooms += change;
}

void path_effect_room::remove_Me() {
    // Takes back the one that enter_Field added. removed has to be read before the base call, so
    // that a repeated call does not subtract again.
    if (!removed)
        count(-1);
    path_effect::remove_Me();
}

// --- who may start one -----------------------------------------------------------------------------------------------

bool can_Start_Weather(const _battle_field& field) {
    return !field.has_Aura(aura::air_lock) && !field.get_Strong_Weather();
}

// The cast is unchecked: is_Weather may accept nothing but a path_effect_weather. Null stays null.
path_effect_weather* find_Weather(const _battle_field& field) {
    return static_cast<path_effect_weather*>(field.find_Path_Effect(&is_Weather));
}

// The old weathers go before the new one is added, or remove_Weathers would take that one as well.
void start_Weather(critter& user, weather which, attack* with) {
    if (!is_Terrain(which))
        user.myLevel.remove_Weathers();
    add_Path_Effect(user, std::make_unique<path_effect_weather>(user.myLevel, which, user, with), true);
}

#include "attacks/rules.h"
#include "battle/battle_messages.h"
#include "battle/conditions.h"
#include "battle/critter.h"
#include "battle/effects.h"
#include "battle/holds.h"
#include "catalogue/formulas.h"
#include "field/hazards.h"
#include "field/weather.h"
#include "records/profile_critter.h"
#include "shell/rndm.h"

#include <algorithm>

namespace {
constexpr int brief = 17;
constexpr int longer = 53;

/// Objects lie under the critters.
void lay_Hazard(row_attack& my, critter& aimed, hazard_kind what) {
    auto hazard = std::make_unique<path_effect_hazard>(*my.myParent, what, my);
    hazard->x = aimed.x;
    hazard->y = aimed.y;
    add_Path_Effect(*my.myParent, std::move(hazard), false, 3);
}

void flash(row_attack& my, const char* clipName, int duration, int when = 0,
           std::function<void(critter&)> what = nullptr, bool touchesAll = false) {
    add_Path_Effect(
        *my.myParent,
        std::make_unique<path_effect_flash>(*my.myParent, clipName, duration, when, std::move(what), touchesAll), true);
}

void strike(row_attack& my, critter& who, double share) {
    const int damage = to_Int(my.get_Damage(who) * share);
    who.new_Hit_Me(*my.myParent);
    my.do_Damage(who, damage, new_Hit_Effect(who));
}

template <class kind>
void end_One(critter& who, const char* key) {
    if (kind* found = who.find_Effect<kind>(key))
        found->remove_Me();
}

template <hazard_kind What>
bool is_Hazard(const path_effect& which) {
    const auto* hazard = dynamic_cast<const path_effect_hazard*>(&which);
    return hazard && hazard->kind == What;
}
} // namespace

namespace {
/// The one that is there already is not renewed.
void start_Other(row_attack& my, weather which) {
    const _battle_field& field = my.myParent->myLevel;
    const path_effect_weather* now = find_Weather(field);
    if (can_Start_Weather(field) && (!now || now->myWeather != which))
        start_Weather(*my.myParent, which, &my);
}

void open_Room(row_attack& my, room which) {
    add_Path_Effect(*my.myParent, std::make_unique<path_effect_room>(my.myParent->myLevel, which, *my.myParent), true);
}
} // namespace

void rain(row_attack& my, critter&) {
    start_Other(my, weather::rain);
}
void sunshine(row_attack& my, critter&) {
    start_Other(my, weather::sun);
}
void hail(row_attack& my, critter&) {
    start_Other(my, weather::hail);
}
void sandstorm(row_attack& my, critter&) {
    start_Other(my, weather::sand);
}
void grass_Field(row_attack& my, critter&) {
    start_Weather(*my.myParent, weather::grass, &my);
}
void mist_Field(row_attack& my, critter&) {
    start_Weather(*my.myParent, weather::mist, &my);
}
void speed_Room(row_attack& my, critter&) {
    open_Room(my, room::reverse);
}
void defense_Room(row_attack& my, critter&) {
    open_Room(my, room::swap);
}
void idle_Room(row_attack& my, critter&) {
    open_Room(my, room::idle);
}

void spikes(row_attack& my, critter& aimed) {
    lay_Hazard(my, aimed, hazard_kind::spikes);
}
void pointed_Stones(row_attack& my, critter& aimed) {
    lay_Hazard(my, aimed, hazard_kind::stones);
}
void toxic_Floor(row_attack& my, critter& aimed) {
    lay_Hazard(my, aimed, hazard_kind::toxic);
}

void blinding_Flash(row_attack& my, critter&) {
    flash(my, "gfx_flash", brief, 1,
          [&my, me = my.shared_from_this()](critter& who) { my.do_Change_Accuracy(who, -1); });
}

void burning_Flash(row_attack& my, critter&) {
    flash(my, "gfx_flash", brief, 1, [&my, me = my.shared_from_this()](critter& who) { strike(my, who, 1); });
}

void clear_Fog(row_attack& my, critter&) {
    critter& user = *my.myParent;
    // What lies there against the user's side goes.
    const bool againstParty = !user.myLevel.is_Enemy(user);
    for (const path_effect_test test :
         {&is_Hazard<hazard_kind::toxic>, &is_Hazard<hazard_kind::stones>, &is_Hazard<hazard_kind::spikes>})
        if (path_effect* hazard = user.myLevel.find_Path_Effect(test); hazard && hazard->affectTower == againstParty)
            hazard->remove_Me();
    flash(my, "gfx_clearing_cloud", brief, 8, [&user](critter& who) {
        new_Attack(user, FLYING)->do_Change_Evasion(who, -1);
        end_One<effects_stamp>(who, "special_screen");
        end_One<effects_stamp>(who, "special_screen");
        end_One<effects_stamp>(who, "physical_screen");
        end_One<effects_safeguard>(who, "status_veil");
        end_One<effects_stamp>(who, "stat_drop_veil");
    });
}

void clearing_Cloud(row_attack& my, critter&) {
    flash(my, "gfx_clearing_cloud", brief);
}

void cure_Cloud(row_attack& my, critter&) {
    flash(my, "gfx_cure_cloud", brief);
}

void guarding_Cloud(row_attack& my, critter&) {
    flash(my, "gfx_mist_field", longer);
}

void petal_Storm(row_attack& my, critter&) {
    flash(
        my, "gfx_area_storm", longer, 1,
        [&my, me = my.shared_from_this()](critter& who) {
            strike(my, who, my.myParent->myLevel.is_Enemy(who) ? 1 : 0.3);
        },
        true);
}

void falling_Wish(row_attack& my, critter&) {
    add_Path_Effect(*my.myParent, std::make_unique<path_effect_delayed_heal>(*my.myParent));
}

// --- places of the user ----------------------------------------------------------------------------------------------

bool move_To_Any_Spot(attack& with, critter&, const change&) {
    critter& user = *with.myParent;
    const int own = user.myLevel.get_Spot_Number(user);
    const int others = user.myLevel.get_Spot_Count() - 1;
    if (others < 1)
        return false;
    const int drawn = Rndm::integer(1, others + 1);
    return user.myLevel.move_To_Spot(user, drawn >= own ? drawn + 1 : drawn);
}

namespace {
/// The party critters that stand on other spots.
critter_list get_Placed_Allies(const critter& user) {
    critter_list allies = user.myLevel.get_Friendly_List();
    std::erase_if(allies, [&](const critter* who) {
        return who == &user || !who->alive || !who->inPlay || user.myLevel.get_Spot_Number(*who) == 0;
    });
    return allies;
}
} // namespace

bool move_To_Ally(attack& with, critter&, const change&) {
    critter& user = *with.myParent;
    const critter_list allies = get_Placed_Allies(user);
    if (allies.empty())
        return false;
    const critter& ally = *allies[static_cast<std::size_t>(Rndm::integer(0, static_cast<double>(allies.size())))];
    return user.myLevel.move_To_Spot(user, user.myLevel.get_Spot_Number(ally));
}

bool trade_Places(attack& with, critter&, const change&) {
    critter& user = *with.myParent;
    if (auto* held = user.find_Effect<effects_Trap_Critter>())
        held->remove_Me();
    if (user.myLevel.is_Enemy(user) || user.myLevel.get_Spot_Number(user) == 0)
        return false;
    const critter_list allies = get_Placed_Allies(user);
    return !allies.empty() && user.myLevel.move_To_Spot(user, user.myLevel.get_Spot_Number(*allies[0]));
}

bool leave_Field(attack& with, critter&, const change&) {
    critter& user = *with.myParent;
    // Enemies have no bench to go to.
    if (user.myLevel.is_Enemy(user))
        return false;
    user.myLevel.send_To_Bench(user);
    return true;
}

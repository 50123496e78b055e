#pragma once

#include <algorithm>
#include <concepts>
#include <string>
#include <string_view>

/// The keys under which effects leave word for others. Whoever looks for a name that does not stand here does not
/// compile, and the check at the start finds it in the rows of attacks: a slip of the pen would be a silence in the
/// game.
inline constexpr std::string_view marks[] = {
    // conditions
    "burn", "poison", "frozen", "flinch",
    // what stops or weakens attacks, items, healing and changes
    "shield_plain", "shield_damage_only", "shield_contact_weaken", "shield_contact_spikes", "physical_screen",
    "special_screen", "status_veil", "stat_drop_veil", "team_stat_guard", "status_bounce", "electric_damped",
    "fire_damped", "resistFire", "resistGrass", "resistGround", "resistPoison", "resistSteel", "resistRock",
    "resistIce", "resistWater", "healing_blocked", "item_use_blocked", "berry_block", "ballProtection",
    // what gives blows back, or takes the attacker along
    "return_damage_any", "return_damage_physical", "return_damage_special", "BossCounter", "boss_return_spin",
    "fall_together", "spite_on_fall", "survive_lethal_count",
    // what changes the reckoning of an attack
    "sure_hit_count", "charged_next_electric", "curled_up", "shrunk", "enraged", "attack_defense_swapped",
    "ghost_exposed", "dark_exposed", "flying_grounded", "knocked_down", "levitating", "draw_attention", "turned",
    "move_locked_in", "moves_electrified",
    // weathers and fields
    "rain_weather", "sun_weather", "hail_weather", "sand_weather", "mist_field", "grass_field",
    // whose types and abilities are not their own
    "type_copied", "type_added_ghost", "type_set_water", "type_set_normal_self", "ability_made_wakeful",
    "ability_simplified", "ability_suppressed",
    // what holds its critter, feeds it or feeds on it: one of each at a time
    "bind_squeeze", "bind_fire", "bind_magma", "bind_sand", "bind_shell", "bind_water", "web_trap", "lock_trap",
    "fire_trap", "drain_seed", "rooted_regen", "ring_regen", "perch_regen", "vacuum_hold",
    // whom something has just hit or aims at
    "floor_hazard_cooldown", "lockName", "boulder_pushed", "boss_ram_hit", "lavaRock", "smallRock", "scent",
    "scentPoison", "scentSleep", "shot_hit_459", "shot_hit_460", "shot_hit_617",
    // what has grown up
    "complete"};

constexpr bool is_Mark(std::string_view key) {
    return std::ranges::find(marks, key) != std::end(marks);
}

/// The key of an effect: a name of the list above, or a value that holds one.
class mark_key {
public:
    constexpr mark_key() = default;
    template <std::size_t size>
    consteval mark_key(const char (&name)[size]) : key(name) {
        if (!key.empty() && !is_Mark(key))
            throw "There is no such mark!";
    }
    template <class text>
    requires std::same_as<text, const char*> || std::same_as<text, std::string> || std::same_as<text, std::string_view>
    constexpr mark_key(const text& name) : key(name) {}

    constexpr operator std::string_view() const { return key; }

private:
    std::string_view key;
};

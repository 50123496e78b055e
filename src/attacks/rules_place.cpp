/*
 * Puts things on the battlefield: weather, rooms, floor hazards, flashes that fill the field and a
 * delayed healing; the last part moves the user between spots. Objects are described by constant
 * object_row values, sent with send_Object, and act through their touch function, which finds the
 * attack in me.with and the user in me.moveUser. The rules for places draw on spot numbers, where
 * 0 means that a critter stands on none.
 */
#include "attacks/rules.h"
#include "battle/ability.h"
#include "battle/battle_messages.h"
#include "battle/conditions.h"
#include "battle/critter.h"
#include "battle/effects.h"
#include "battle/holds.h"
#include "catalogue/formulas.h"
#include "field/field_object.h"
#include "field/weather.h"
#include "shell/rndm.h"

#include <algorithm>

namespace {
constexpr int brief = 17;
constexpr int longer = 53;
constexpr int minute = 1800;

// The levitating stamp lifts even a critter that is_Grounded would call grounded.
bool is_Above_Ground(const critter& who) {
    return !is_Grounded(who) || who.find_Effect<effects_stamp>("levitating");
}

/// Each victim once in a while.
void prick(path_effect_object& me, critter& who) {
    // The key is shared by spikes and stones, so a critter just hurt by one is spared by the other
    // as well.
    if (!begin_Sparing(who, "floor_hazard_cooldown", 2 * attack::ATTACK_TIME))
        return;
    const int damage = me.with->get_Damage(who);
    who.new_Hit_Me(*me.moveUser);
    // A critter that refuses indirect damage still goes through do_Damage, with 0 instead of the
    // computed amount.
    me.with->do_Damage(who, who.ask(allow_Indirect_Damage) ? damage : 0);
}

void prick_Walker(path_effect_object& me, critter& who) {
    if (!is_Above_Ground(who))
        prick(me, who);
}

// Unlike the other two hazards this one does not ask whether the critter is above the ground, so
// fliers are hurt too.
void prick_Or_Be_Swept_Away(path_effect_object& me, critter& who) {
    constexpr int sweeper = 32;
    // A critter in the middle of attack 32 removes the stones and is not hurt by them.
    if (who.myAttack && who.myAttack->num == sweeper)
        me.remove_Me();
    else
        prick(me, who);
}

void poison_Walker(path_effect_object& me, critter& who) {
    // Poison that heals does not keep the next one away by itself.
    if (!is_Above_Ground(who) && !who.find_Effect<effects>("poison"))
        me.with->do_Poison(who, 100, false);
}

// The hazards differ only in clip and touch function. Each needs a touch function of its own,
// because is_Object tells them apart by it.
constexpr object_row hazard(const char* clip, void (*touch)(path_effect_object& me, critter& who)) {
    return {.clip = clip, .way = course::lies, .lasts = minute, .under = true, .touch = touch};
}
constexpr object_row floor_spikes = hazard("gfx_floor_spikes", prick_Walker);
constexpr object_row floor_stones = hazard("gfx_pointed_stones", prick_Or_Be_Swept_Away);
constexpr object_row floor_toxin = hazard("gfx_toxic_floor", poison_Walker);

// The row is a template argument, so each instance is a plain function whose address can be handed
// to find_Path_Effect.
template <const object_row& Row>
bool is_Object(const path_effect& which) {
    // Weather and rooms are path effects too; for them the cast gives null and the answer is
    // false.
    const auto* object = dynamic_cast<const path_effect_object*>(&which);
    return object && object->row.touch == Row.touch;
}

// The place is copied once, so the hazard stays where the aimed critter stood and does not follow
// it.
void lay(row_attack& my, critter& aimed, const object_row& what) {
    path_effect_object& laid = send_Object(my, what, {});
    laid.x = aimed.x;
    laid.y = aimed.y;
}

/// Fills the whole field for a moment, and acts once on everybody whom it touches.
constexpr object_row flash(const char* clip, int lasts, int acts = 0,
                           void (*touch)(path_effect_object& me, critter& who) = nullptr, reach meets = reach::foes) {
    // Setting from and until to the same step confines the touching to that one moment. Without a
    // touch function the object is only a picture, and meets falls back to aimed.
    return {.clip = clip,
            .way = course::lies,
            .meets = touch ? meets : reach::aimed,
            .from = acts,
            .until = acts,
            .lasts = lasts,
            .loops = false,
            .everywhere = true,
            .touch = touch};
}

/// The one that is there already is not renewed.
void start_Other(row_attack& my, weather which) {
    const _battle_field& field = my.myParent->myLevel;
    const path_effect_weather* now = find_Weather(field);
    // With no weather at all, now is null and the new one may start, provided can_Start_Weather
    // agrees.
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
// Calls start_Weather directly, so the two tests in start_Other do not apply to the fields of
// grass and mist.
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
    lay(my, aimed, floor_spikes);
}
void pointed_Stones(row_attack& my, critter& aimed) {
    lay(my, aimed, floor_stones);
}
void toxic_Floor(row_attack& my, critter& aimed) {
    lay(my, aimed, floor_toxin);
}

void blinding_Flash(row_attack& my, critter&) {
    // The lambda captures nothing, so it converts to the plain function pointer that the constant
    // row needs. Whatever it uses has to come through me.
    constexpr object_row light = flash(
        "gfx_flash", brief, 1, [](path_effect_object& me, critter& who) { me.with->do_Change_Accuracy(who, -1); });
    send_Object(my, light, {});
}

void burning_Flash(row_attack& my, critter&) {
    constexpr object_row light = flash("gfx_flash", brief, 1, [](path_effect_object& me, critter& who) {
        who.new_Hit_Me(*me.moveUser);
        me.with->do_Damage(who, me.with->get_Damage(who), new_Hit_Effect(who));
    });
    send_Object(my, light, {});
}

void clear_Fog(row_attack& my, critter&) {
    critter& user = *my.myParent;
    // What lies there against the user's side goes.
    const bool againstParty = !user.myLevel.is_Enemy(user);
    // At most one object of each kind goes: the one the search returns, and only if its
    // affectTower matches the side worked out above.
    for (const auto test : {&is_Object<floor_toxin>, &is_Object<floor_stones>, &is_Object<floor_spikes>})
        if (path_effect* hazard = user.myLevel.find_Path_Effect(test); hazard && hazard->affectTower == againstParty)
            hazard->remove_Me();
    constexpr object_row wind = flash("gfx_clearing_cloud", brief, 8, [](path_effect_object& me, critter& who) {
        // The evasion drops through a fresh FLYING attack of the user, not through the attack that
        // sent the wind.
        new_Attack(*me.moveUser, FLYING)->do_Change_Evasion(who, -1);
        who.end_Effect<effects_stamp>("special_screen");
        who.end_Effect<effects_stamp>("special_screen");
        who.end_Effect<effects_stamp>("physical_screen");
        who.end_Effect<effects_safeguard>("status_veil");
        who.end_Effect<effects_stamp>("stat_drop_veil");
    });
    send_Object(my, wind, {});
}

void clearing_Cloud(row_attack& my, critter&) {
    // No touch function is given, so this cloud is only seen and changes nobody.
    send_Object(my, flash("gfx_clearing_cloud", brief), {});
}

void cure_Cloud(row_attack& my, critter&) {
    send_Object(my, flash("gfx_cure_cloud", brief), {});
}

void guarding_Cloud(row_attack& my, critter&) {
    // It is the other side that it guards.
    constexpr object_row mist = flash("gfx_mist_field", longer, 10, [](path_effect_object& me, critter& who) {
        me.with->do_Change_Special_Defense(who, 1);
    });
    send_Object(my, mist, {});
}

void petal_Storm(row_attack& my, critter&) {
    constexpr object_row storm = flash(
        "gfx_area_storm", longer, 1,
        [](path_effect_object& me, critter& who) {
            // The share depends on the side of the critter that is hit, not on the user's: of 50
            // damage an enemy takes 50 and one of the party 15.
            const double share = me.myLevel.is_Enemy(who) ? 1 : 0.3;
            who.new_Hit_Me(*me.moveUser);
            // So many are hit at once that it tells of none of them.
            who.take_Damage(me.moveUser, to_Int(me.with->get_Damage(who) * share), new_Hit_Effect(who), 1,
                            me.with.get(), false, false);
        },
        reach::everybody);
    send_Object(my, storm, {});
}

void falling_Wish(row_attack& my, critter&) {
    // It rises, hovers and sinks again; then it heals the first one that touches it.
    constexpr int landed = 251;
    constexpr object_row wish{.clip = "gfx_delayed_heal",
                              .way = course::lies,
                              .meets = reach::everybody,
                              .from = landed,
                              .lasts = 260,
                              .touch =
                                  [](path_effect_object& me, critter& who) {
                                      // Half of the toucher's own total life, whatever the user
                                      // has. Removing the object right after keeps a second
                                      // critter from being healed.
                                      who.take_Healing(me.moveUser, who.totalLife / 2);
                                      me.remove_Me();
                                  },
                              .each =
                                  [](path_effect_object& me) {
                                      if (me.step < landed)
                                          me.get_Gfx()->rotation += 10;
                                      // It climbs by 1 a step below step 100, hangs still until
                                      // 150, then sinks by 1 a step up to 249. The size gained on
                                      // the way up is kept.
                                      if (me.step < 100) {
                                          me.y -= 1;
                                          me.scaleX = me.scaleY += 0.01;
                                      } else if (me.step >= 150 && me.step < 250) {
                                          me.y += 1;
                                      }
                                      return false;
                                  }};
    send_Object(my, wish, {});
}

// --- places of the user ----------------------------------------------------------------------------------------------

namespace {
/// Only the party changes places.
bool is_Placed(const critter& user) {
    // Enemies fail here, and so does a party critter on spot 0; the rules for moving to a spot
    // depend on both.
    return !user.myLevel.is_Enemy(user) && user.myLevel.get_Spot_Number(user) != 0;
}

/// The party critters that stand on other spots.
critter_list get_Placed_Allies(const critter& user) {
    if (!is_Placed(user))
        return {};
    critter_list allies = user.myLevel.get_Friendly_List();
    // Drops the user, those that are not there and those on spot 0, so every spot number read from
    // the result is a real one.
    std::erase_if(allies, [&](const critter* who) {
        return who == &user || !who->is_There() || user.myLevel.get_Spot_Number(*who) == 0;
    });
    return allies;
}
} // namespace

bool move_To_Any_Spot(attack& with, critter&, const change&) {
    critter& user = *with.myParent;
    const int own = user.myLevel.get_Spot_Number(user);
    const int others = user.myLevel.get_Spot_Count() - 1;
    if (!is_Placed(user) || others < 1)
        return false;
    const int drawn = Rndm::integer(1, others + 1);
    // Skips the user's own spot without drawing again. On spot 3 of 5 the draw runs from 1 to 4: 1
    // and 2 stay, 3 and 4 become 4 and 5.
    return user.myLevel.move_To_Spot(user, drawn >= own ? drawn + 1 : drawn);
}

bool move_To_Ally(attack& with, critter&, const change&) {
    critter& user = *with.myParent;
    const critter_list allies = get_Placed_Allies(user);
    if (allies.empty())
        return false;
    // The list was found not empty just before, so there is somebody to draw.
    const critter& ally = *Rndm::one_Of(allies);
    return user.myLevel.move_To_Spot(user, user.myLevel.get_Spot_Number(ally));
}

bool trade_Places(attack& with, critter&, const change&) {
    critter& user = *with.myParent;
    // The trap goes first, before the move is tried, and it goes even when no ally is found.
    user.end_Effect<effects_Trap_Critter>();
    const critter_list allies = get_Placed_Allies(user);
    // Takes the first ally in the list, where move_To_Ally draws one. The test for an empty list
    // must stay in front of allies[0].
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

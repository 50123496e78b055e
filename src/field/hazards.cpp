/*
 * Runs three effects that act on whoever touches them: a floor hazard, a flash over the field and
 * a heal that comes down late. They differ in when a touch counts: spikes and stones go by a stamp
 * on the victim, the flash by a single step, and the heal by a flag that run() raises after the
 * descent.
 */
#include "field/hazards.h"

#include "battle/ability.h"
#include "battle/attack.h"
#include "battle/critter.h"
#include "battle/effects.h"
#include "field/weather.h"

namespace {
constexpr int hazardDuration = 1800;
constexpr int spared = 2 * attack::ATTACK_TIME;
/// The attack that sweeps stones away.
constexpr int sweeper = 32;

const char* get_Clip_Name(hazard_kind what) {
    return what == hazard_kind::spikes   ? "gfx_floor_spikes"
           : what == hazard_kind::stones ? "gfx_pointed_stones"
                                         : "gfx_toxic_floor";
}

bool is_Above_Ground(const critter& who) {
    return !is_Grounded(who) || who.find_Effect<effects_stamp>("levitating");
}
} // namespace

path_effect_hazard::path_effect_hazard(critter& user, hazard_kind what, attack& by)
    : path_effect(user.myLevel, new_Clip(get_Clip_Name(what)), hazardDuration, &user), kind(what),
      whichAttack(by.shared_from_this()) {
    touch_Opponents();
}

void path_effect_hazard::onCollision(critter& who) {
    // Comes before any damage is worked out, so whoever sweeps the stones away is not hurt by
    // them.
    if (kind == hazard_kind::stones && who.myAttack && who.myAttack->num == sweeper) {
        remove_Me();
        return;
    }
    // Stones are left out here, so they also strike those who fly or levitate.
    if (kind != hazard_kind::stones && is_Above_Ground(who))
        return;
    // Returns ahead of the cooldown, so poison is tried again at each touch.
    if (kind == hazard_kind::toxic) {
        whichAttack->do_Poison(who, 100, false);
        return;
    }
    if (who.find_Effect<effects_stamp>("floor_hazard_cooldown"))
        return;
    const int damage = whichAttack->get_Damage(who);
    who.new_Hit_Me(*moveUser);
    // The stamp goes along even when the ability turns the damage to 0.
    whichAttack->do_Damage(who, who.myAbility->ask(allow_Indirect_Damage) ? damage : 0,
                           new_Timer(who, spared, std::make_unique<effects_stamp>(who, "floor_hazard_cooldown")));
}

path_effect_flash::path_effect_flash(critter& user, std::string_view clipName, int updates, int when,
                                     std::function<void(critter&)> what, bool touchesAll)
    : path_effect(user.myLevel, new_Clip(clipName), updates, &user), actsAt(when), act(std::move(what)) {
    if (touchesAll)
        affectTower = true;
    else
        touch_Opponents();
    effectGfx->play_From("storm");
}

void path_effect_flash::onCollision(critter& who) {
    // If the effect ends before this step is reached, nothing happens to anybody.
    if (step == actsAt)
        act(who);
}

path_effect_delayed_heal::path_effect_delayed_heal(critter& user)
    : path_effect(user.myLevel, new_Clip("gfx_delayed_heal"), -1, &user) {
    affectTower = true;
    x = user.x;
    y = user.y;
}

bool path_effect_delayed_heal::run() {
    if (doHeal) {
        // This run() does not call the base one and counts step itself. If nobody takes the heal,
        // it ends in the tenth update after it was armed.
        if (++step == 10)
            remove_Me();
        return !removed;
    }
    if (myTravelStep < 100) {
        y -= 1;
        scaleX = scaleY += 0.01;
    } else if (myTravelStep >= 150 && myTravelStep < 250) {
        y += 1;
    }
    effectGfx->rotation += 10;
    // Steps 0 to 99 rise by 100 pixels, 100 to 149 hover, 150 to 249 sink by the same 100, and
    // step 250 arms the heal.
    doHeal = myTravelStep++ == 250;
    return true;
}

void path_effect_delayed_heal::onCollision(critter& who) {
    if (!doHeal)
        return;
    who.take_Healing(moveUser, who.totalLife / 2);
    remove_Me();
}

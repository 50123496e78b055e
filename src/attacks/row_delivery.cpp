/*
 * Brings a worked-out attack to those it reaches. `deliver` settles the figure, makes the changes
 * due at launch and hands over to the one way of delivery that the row names. A plain hit or an
 * area does its damage at once, while what flies, falls or passes over the field carries callbacks
 * that act when it arrives. Such a callback has to bring along whatever was settled at the throw,
 * because the members of the attack may have changed by then. The changes on whoever is reached go
 * through `land`, or through `do_Changes` at the end of a flight.
 */
#include "attacks/row_attack.h"
#include "battle/ability.h"
#include "battle/beam.h"
#include "battle/conditions.h"
#include "battle/critter.h"
#include "battle/flight.h"
#include "battle/holds.h"
#include "battle/movement.h"
#include "battle/then.h"
#include "catalogue/formulas.h"
#include "field/field_object.h"
#include "shell/rndm.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
// Serves as the interval of the delayed damage, whose length is one update more: 73 updates have
// room for one interval of 72, but not for two.
constexpr int laterUpdates = 72;
// A bind lasts five or four of these intervals, so ten or eight times `ATTACK_TIME`.
constexpr int bindEvery = 2 * attack::ATTACK_TIME;

/// The directions of several field shots, from the line to the target.
std::vector<double> get_Angles(int clips) {
    // In degrees. Any count other than 3, 8 and `SCATTER` gets this single shot straight at the
    // target.
    std::vector<double> angles = {0};
    if (clips == 3)
        angles = {0, 22.5, -22.5};
    else if (clips == 8)
        angles = {0, 45, 90, 135, 180, 225, 270, 315};
    else if (clips == SCATTER) {
        // The number of shots is drawn anew for each use, and each angle by itself, so shots may
        // overlap and none need go straight.
        angles.resize(static_cast<std::size_t>(Rndm::integer(1, 16)));
        for (double& angle : angles)
            angle = Rndm::Float(-22.5, 22.6);
    }
    return angles;
}
} // namespace

// Of the ways below only `hit` fills in `how.dealt`. The others either act later or keep an
// outcome of their own for each critter.
void row_attack::deliver(critter& aimed, outcome& how) {
    // These two work out a figure for each critter they meet, so none is worked out against the
    // aimed one here.
    const bool eachHasItsOwn = row.by == delivery::path || row.by == delivery::area;
    // A row that does no damage but brings its own `get_Figure` is still asked for it, since its
    // changes may need the number. Otherwise 1 stands in.
    how.figure = (does_Damage() || row.get_Figure) && !eachHasItsOwn ? get_Figure(aimed) : 1;
    // Comes after the figure, so what changes on the user here does not touch that figure. A path
    // or an area works out its damage later and does see the change.
    change_User(moment::launch);
    switch (row.by) {
    case delivery::none:
        break;
    case delivery::hit:
        // A tremor lifts only those whom it hurts.
        how.dealt =
            do_Damage(aimed, how.figure,
                      how.figure == 0 && row.struck.as == form::nod ? nullptr : get_Target_Hit_Animation(aimed));
        break;
    case delivery::after:
        fall_After(aimed, how.figure);
        break;
    // The damage travels in the interval effect, while the hit animation is an effect of its own
    // that is put on right away.
    case delivery::later:
        aimed.add_Effect(std::make_unique<effects_Interval_Damage>(aimed, laterUpdates + 1, laterUpdates, how.figure,
                                                                   get_Clip_Name("hit"), this, attackType));
        aimed.add_Effect(get_Target_Hit_Animation(aimed));
        break;
    case delivery::dash:
    case delivery::shot:
        fly(aimed, how.figure);
        break;
    case delivery::beam:
        send_Beam(aimed, how.figure);
        break;
    case delivery::path:
        send_Path(aimed);
        break;
    case delivery::area:
        strike_Area(aimed);
        break;
    case delivery::bind:
        bind(aimed, how.figure);
        break;
    }
}

// The damage hangs on the end of the hit animation, so a row delivered this way needs a `struck`
// whose form gives an effect. `isCrit` and `attackType` are copied now, because another blow may
// change them before the animation ends, and `me` keeps the attack alive until then.
void row_attack::fall_After(critter& aimed, int figure) {
    std::unique_ptr<effects> shown = get_Target_Hit_Animation(aimed);
    const auto fall = [this, me = shared_from_this(), &aimed, figure, critical = isCrit, effectiveness = attackType] {
        aimed.take_Damage(myParent, figure, nullptr, effectiveness, this, critical);
    };
    shown->add_End_Effect(std::make_unique<effects_then>(aimed, fall));
    aimed.add_Effect(std::move(shown));
}

// Chooses who is seen flying: the target for `target` and `thrown`, otherwise the user, who for
// `both` carries the target along.
std::unique_ptr<clip> row_attack::copy_Picture(critter& aimed, const flight& way) const {
    if (way.copy == copied::target)
        return new_Flying_Copy(aimed, "left");
    if (way.copy == copied::thrown)
        return new_Flying_Copy(aimed, "front");
    std::unique_ptr<clip> made = new_Flying_Copy(*myParent, way.copy == copied::both ? "left" : myParent->dir);
    if (way.copy == copied::both) {
        // As a child the target moves and turns with the user's picture, which owns it from here
        // on.
        clip& carried = made->add_Child(new_Flying_Copy(aimed, "right"));
        carried.x = -10;
        add_In_Own_Size(*made, carried);
    }
    return made;
}

void row_attack::set_Looks(effects_projectile& shot, critter& aimed, const flight& way, bool dashes) const {
    shot.riseSpeed = way.rise;
    shot.needAngle = way.aimed;
    shot.doSpin = way.rolls;
    shot.doRandomProjectile = way.scattered;
    shot.startAbove = way.above;
    shot.dirOpposite = way.away;
    shot.rotationAmount = way.spins ? 30 : 0;
    shot.loopGfx = !way.once;
    shot.projectileTint = {way.colour, way.strength};
    shot.projectileAlpha = way.alpha;
    shot.isBite = way.arrive == arrival::bite;
    shot.isScratch = way.arrive == arrival::strike;

    shot.needDirection = dashes && way.turns;
    shot.dontScale = dashes;
    // A negative `dim` means that the row names none. The test is on `row.by` and not on `dashes`,
    // so a dash that flies as a clip of its own still gets 0.2.
    shot.alphaAmount = way.dim >= 0 ? way.dim : row.by == delivery::dash ? 0.2 : 1;
    if (way.copy == copied::thrown)
        shot.alphaTarget = &aimed;
    // The role matters only where `rider` is empty or "own"; a bite without a named clip thus
    // shows the attack's own "bite" clip.
    const char* const role = shot.isBite ? "bite" : shot.isScratch ? "strike" : "rider";
    if (way.arrive != arrival::plain || *way.rider)
        shot.extraMC = new_Picture(way.rider, role, dashes ? way.scale : 1);
}

void row_attack::fly(critter& aimed, int figure) {
    // A copy, so that `dress` can alter this one throw without touching the row.
    flight way = row.fly;
    if (row.dress)
        row.dress(*this, aimed, way);
    // Hits and blows are drawn separately when both are `MULTI`. Everything below has to use these
    // results, since a second draw could differ.
    const int hits = way.hits == MULTI ? random_5() : way.hits;
    const int blows = way.blows == MULTI ? random_5() : way.blows;
    const int clips = std::max(way.clips, hits);
    // With a figure of 50 and three hits, `up` gives 52 / 3 = 17 for each and the other split
    // gives 16. Undivided, every hit carries the full 50.
    if (way.share != split::whole)
        figure = way.share == split::up ? (figure + hits - 1) / hits : figure / hits;

    // A dash that names a clip flies as that clip; only one without a name sends a copy of a
    // critter.
    const bool dashes = row.by == delivery::dash && !*way.clip;
    auto shot = std::make_unique<effects_projectile>(
        aimed, *myParent, *this, figure,
        [this, me = shared_from_this(), &aimed, way, dashes] {
            return dashes ? copy_Picture(aimed, way) : new_Picture(way.clip, "shot", way.scale);
        },
        way.speed);
    set_Looks(*shot, aimed, way, dashes);
    shot->numProjectile = clips;
    // Five clips with two hits give 2 here. Where every clip is a hit, -1 stands for no such
    // limit.
    shot->numberOfProjectilesHit = clips > hits ? hits : -1;
    shot->doMultiple = blows;
    shot->doDamage = does_Damage();
    shot->recoilPercent = row.recoil / 100.0;
    // Asked once, at the throw, so that the payload and the end of the flight go by the same
    // answer.
    const bool isLoaded = is_Loaded(aimed);
    // Chance and bitterness are settled here as well. `absorbs` refers to a member of the shot
    // itself, which stays valid because the shot owns this callback and only its pointer is moved
    // below.
    shot->payload = [this, me = shared_from_this(), figure, chance = get_Change_Chance(), isBitter = is_Bitter(aimed),
                     isLoaded, &absorbs = shot->absorbs](critter& who) {
        // Happens even when the attack is not loaded, and before anything lands.
        if (row.place)
            row.place(*this, who);
        if (isLoaded)
            land(who, {.figure = figure, .absorbed = absorbs, .chance = chance, .isBitter = isBitter});
    };
    // The closing picture needs a living target. The changes get an empty outcome, so no figure
    // and no chance from the throw reach them.
    shot->atEnd = [this, me = shared_from_this(), &aimed, isLoaded] {
        if (aimed.alive && row.after.as != form::none)
            aimed.add_Effect(new_Show(*this, row.after, aimed, "after"));
        if (isLoaded)
            do_Changes(aimed, moment::end, {});
    };
    // Has to be arranged before the shot is handed over in the next step.
    pay_After(*shot);
    myParent->add_Effect(std::move(shot));
}

void row_attack::send_Beam(critter& aimed, int figure) {
    // The figure belongs to the aimed critter, yet the payload below passes the same one to `land`
    // for whoever the beam meets.
    auto beam = std::make_unique<effects_beam>(aimed, *myParent, *this, figure,
                                               new_Picture(row.fly.clip, "beam", row.fly.scale));
    beam->targetAll = row.on == reach::everybody;
    // Nothing that the row says about its target counts against those who merely stand in the way.
    beam->figure = [this](critter& who) { return get_By_Formula(who, get_Move_Power()); };
    // Whoever merely stands in the beam has no say in how it tastes.
    beam->payload = [this, figure, isBitter = is_Bitter(aimed)](critter& who) {
        land(who, {.figure = figure, .isBitter = isBitter});
    };
    myParent->add_Effect(std::move(beam));
}

// Sends one field object for each angle. With "user" as the clip the user's own picture runs over
// the field, always aimed and playing.
void row_attack::send_Path(critter& aimed) {
    flight way = row.fly;
    if (row.dress)
        row.dress(*this, aimed, way);
    const bool itself = std::string_view(way.clip) == "user";
    // `touch` captures nothing, so it gets the attack back from the object's `with`.
    const object_row shot{.way = course::along,
                          .speed = 1.0 * way.speed,
                          .aimed = itself || way.aimed,
                          .loops = false,
                          .plays = itself,
                          .touch = [](path_effect_object& me, critter& who) {
                              static_cast<row_attack&>(*me.with).strike_Passing(me, who);
                          }};
    for (const double angle : get_Angles(way.clips)) {
        std::unique_ptr<clip> picture =
            itself ? new_Copy(*myParent, "right") : new_Picture(way.clip, "field", way.scale);
        path_effect_object& sent = send_Object(*this, shot, {aimed.x, aimed.y}, &aimed, std::move(picture));
        if (itself)
            sent.figure.scaleX = sent.figure.scaleY = get_Shown_Size(*myParent);
        // An offset in degrees from the line to the target; the check below turns it into radians.
        sent.angle = angle;
        // Percent becomes a fraction, 30 giving 0.3, and `strike_Passing` draws with it. It is
        // fixed when the shot is sent.
        sent.value = get_Change_Chance() / 100;
        // No critter flies head down.
        if (itself && std::cos(std::atan2(aimed.y - sent.y, aimed.x - sent.x) + angle * std::numbers::pi / 180) < 0)
            sent.get_Gfx()->scaleY = -sent.get_Gfx()->scaleY;
    }
}

void row_attack::strike_Passing(path_effect_object& shot, critter& who) {
    if (shot.is_Spared(who))
        return;
    // In full at the first touch, at a quarter when it still touches later, and then no more.
    const auto hits = std::ranges::count(shot.struck, &who);
    int percent = hits == 0 ? 100 : 25;
    // A fading shot goes by how many strikes it has made, whoever took them: the first does 100
    // percent, the fourth 70, and from the tenth on 10. The limit on touching the same critter
    // again does not apply to it.
    if (row.fly.fades) {
        const int before = static_cast<int>(shot.struck.size());
        percent = 10 * std::max(10 - before, 1);
        if (before < 9)
            shot.get_Gfx()->scaleX = shot.get_Gfx()->scaleY *= 0.95;
    } else if (hits > 1) {
        return;
    }
    // Multiplying before dividing keeps the precision: 45 at 25 percent is 1125 / 100, so 11.
    const int damage = get_Figure(who);
    who.new_Hit_Me(*myParent);
    shot.hurt(who, damage * percent / 100, attackType, isCrit);
    // Where nothing changes on those whom it meets, the chance was for its user.
    if (!row.does[0] || (row.chance > 0 && !Rndm::boolean(shot.value)))
        return;
    // A change that hangs on the damage works it out once more.
    land(who, {.figure = row.effectsNeed == need::figure ? get_Figure(who) : damage, .chance = 100});
}

// The foes are dealt with first, then the allies, and the user pays last.
void row_attack::strike_Area(critter& aimed) {
    critter& user = *myParent;
    critter_list foes = get_Reached(row.on, aimed);
    // Must come before the question below, so that those on whom the attack does not work have no
    // say in it.
    std::erase_if(foes, [this](critter* who) { return !works_On(*who); });
    // One refusal calls off everything, the payment included. With no foes left nobody refuses,
    // and the user still pays.
    if (row.cost == 100 && !std::ranges::all_of(foes, [&](critter* who) {
            return who->ask(canEnemyExplode, {.other = &user, .with = this});
        }))
        return;
    for (critter* who : foes) {
        outcome how{.figure = get_Figure(*who)};
        // The damage comes before `land`, which needs what the critter really lost.
        how.dealt = do_Damage(*who, how.figure, get_Target_Hit_Animation(*who), false);
        land(*who, how);
    }
    // Allies take a share of a figure worked out against themselves, 40 at 50 percent being 20,
    // and none of the changes.
    if (row.friendly > 0) {
        for (critter* who : get_Reached(reach::allies, aimed)) {
            if (!works_On(*who))
                continue;
            const int figure = to_Int(get_Figure(*who) * row.friendly / 100.0);
            do_Damage(*who, figure, get_Target_Hit_Animation(*who), false);
        }
    }
    // Whoever fell by what came back has paid, and would pay again when it is revived.
    if (row.cost > 0 && user.alive) {
        std::unique_ptr<effects> blast = new_Clip_Timer(user, new_Picture("own", "cast", row.fly.scale));
        pay_After(*blast);
        user.add_Effect(std::move(blast));
    }
}

void row_attack::bind(critter& aimed, int figure) {
    critter& user = *myParent;
    int amount = figure;
    // With hits in the row the figure falls at once as a blow, and each interval takes a share of
    // life instead. Without them there is no first blow, and the figure itself falls at every
    // interval.
    if (row.fly.hits > 0) {
        do_Damage(aimed, figure, nullptr);
        amount = to_Int(user.totalLife / 16.0);
    }
    // A fixed chance is exactly a half, any other a little more.
    const int length = (Rndm::integer(1, row.fixedChance ? 101 : 100) <= 50 ? 5 : 4) * bindEvery;
    // The first change of the row lends its key, which marks the held critter, so a binding row
    // needs one.
    const char* const key = row.does[0].key;
    std::unique_ptr<effects> held;
    // Whoever absorbs water is healed by a quarter of its life at each interval, 50 out of 200,
    // and is not trapped. The picture and the stamp are added in both cases.
    if (row.type == WATER && aimed.ask(water_absorb, {.other = &user, .with = this})) {
        held =
            std::make_unique<effects_Interval_Healing>(aimed, length, bindEvery, to_Int(aimed.totalLife / 4.0), this);
    } else {
        held = std::make_unique<effects_Interval_Damage>(aimed, length, bindEvery, amount, "gfx_hit", this, attackType);
        held->add_Stacking_Effect(std::make_unique<effects_Trap_Critter>(aimed, &user));
    }
    held->add_Stacking_Effect(std::make_unique<effects_simple_ani>(aimed, new_Picture(row.fly.clip, "bind")));
    held->add_Stacking_Effect(std::make_unique<effects_stamp>(aimed, key));
    aimed.add_Effect(std::move(held));
}

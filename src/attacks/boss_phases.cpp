/*
 * Coroutine scripts for bosses, and the table that ties them to attack numbers. A script waits
 * with `co_await` for turns, for uses of the attack or for a condition, acts through `me`, and
 * goes round again; only the charges at quarters come to an end. What a script must remember
 * between steps, such as whose turn in a cycle it is or whom it has swallowed, lives in its local
 * variables. A stance kept in a local `held` lasts until the script ends it, hands it on or is
 * itself destroyed. `charge_At_Quarters` and `give_Back` carry the timing for several bosses,
 * which differ in what they pass in.
 */
#include "attacks/boss.h"
#include "attacks/rows.h"
#include "attacks/rules.h"
#include "catalogue/constants.h"
#include "records/profile_critter.h"

#include <algorithm>
#include <iterator>

// Bosses that charge, turn hits back, or change themselves and others.

namespace {

/// Only a picture that flies to a friend.
constexpr object_row gift{.clip = "proj_buff_throw",
                          .way = course::after,
                          .speed = 15,
                          .meets = reach::aimed,
                          .from = forever,
                          .each = has_Lost_Either};

/// At each quarter of life lost it cannot be reached for a while, and then something happens.
script charge_At_Quarters(boss& me, void (*let_Go)(boss& me)) {
    co_await turns(75);
    // Three charges, at 0.75, 0.5 and 0.25; these steps are exact in binary, so the loop stops at
    // exactly 0. A blow that skips a threshold skips no charge: from 0.8 down to 0.4 the boss
    // charges for 0.75 and, once that round is over, for 0.5.
    for (double share = 0.75; share > 0; share -= 0.25) {
        co_await once([&me, share] { return me.owner().get_Life_Share() <= share; });
        // Some of them are red by nature: the glow round them tells.
        held charge = me.put(
            me.owner(), {.clip = "do_charge_glow", .red = 0.6, .still = true, .shakes = true, .untouchable = true});
        co_await turns(100);
        // Ended before `let_Go`, so that the boss can be reached again when the effect comes. The
        // 150 turns afterwards leave a gap even if the next quarter is already lost.
        charge.end();
        let_Go(me);
        co_await turns(150);
    }
}

/// It stops, and then wears something for a while in which each hit comes back twice: take the hardest hitter off.
script give_Back(boss& me, stance how) {
    for (co_await turns(394);; co_await turns(1000)) {
        critter& owner = me.owner();
        std::unique_ptr<effects> pause = new_Timer(owner, 100, new_Stance(me, owner, {.still = true}));
        // Hung on the end of the pause, so the stance that turns hits back starts only after the
        // 100 of standing still. Both belong to the owner from here on; the script keeps no hold
        // on them and merely counts to its next round.
        pause->add_End_Effect(new_Timer(owner, 300, new_Stance(me, owner, how)));
        owner.add_Effect(std::move(pause));
    }
}

void burst(boss& me) {
    // Both lists are made before the first blow, so whoever falls meanwhile does not change what
    // the loops walk through. The boss is in neither and takes nothing from its own burst.
    for (const critter_list& side : {me.foes(), me.friends()}) {
        for (critter* who : side)
            me.hurt(*who, 0.4);
    }
    me.show(me.owner(), "do_volcano_explosion");
}

void speed_Up(boss& me) {
    me.do_Change_Evasion(me.owner(), 1);
    me.do_Change_Speed(me.owner(), 12);
    me.shake();
}

void harden(boss& me) {
    me.do_Change_Defense(me.owner(), 12);
    me.do_Change_Special_Defense(me.owner(), 12);
    me.show(me.owner(), "do_shell_boss");
}

void flash(boss& me) {
    blinding_Flash(me, me.owner());
}

/// They take the stages off whomever they meet.
constexpr object_row wave{.clip = "atk_425_field",
                          .way = course::along,
                          .speed = 15,
                          .meets = reach::everybody,
                          .high = 1500,
                          .aimed = true,
                          .touch = [](path_effect_object& me, critter& who) {
                              if (me.is_Spared(who))
                                  return;
                              me.mark(who);
                              who.new_Hit_Me(*me.moveUser);
                              // The stages are simply lost here, whereas `hand_On_Strength` keeps
                              // the answer of the same call to pass them on.
                              take_Off_Stages(who);
                          }};

script give_Back_Twice(boss& me) {
    return give_Back(me, {.clip = "do_counter_shield", .loops = false, .key = "BossCounter", .still = true});
}

script spin_And_Give_Back(boss& me) {
    // Its own picture is at 0, so that only the turning copy is seen.
    return give_Back(me, {.key = "boss_return_spin", .still = true, .spins = true, .shows = 0});
}

script spin_And_Bind_All(boss& me) {
    // Take them off the field while it spins.
    constexpr int pause = 360;
    constexpr int spinning = 126;
    // Uses go in pairs: one starts the spin, the next ends it and binds. The cooldown is shortened
    // to 126 between the two and set back to 360 after the second, so the player has the short one
    // to react.
    for (;; me.regularCooldown = pause) {
        co_await uses();
        held spin = me.put(me.owner(), {.spins = true, .shows = 0.2});
        me.regularCooldown = spinning;
        co_await uses();
        spin.end();
        me.show(me.owner(), "atk_469_cast");
        // The list is taken only now, so whoever left during the spin is not bound, and whoever
        // came in during it is.
        for (critter* who : me.foes())
            me.put_For(*who, {.clip = "atk_469_bind", .key = "bind_squeeze", .stamp = "bind_squeeze", .trapped = true},
                       252);
    }
}

script thicken_Hide(boss& me) {
    // Lower its defences again: the next ones are long in coming.
    for (co_await turns(60);; co_await turns(1000)) {
        me.do_Change_Defense(me.owner(), 6);
        me.do_Change_Special_Defense(me.owner(), 6);
    }
}

script stare_At_All(boss& me) {
    for (co_await turns(226);; co_await turns(500)) {
        // With nobody there the stare is put off, not wasted, and the next 500 turns count from
        // when it happens. The loop below asks for the foes afresh.
        co_await once([&me] { return !me.foes().empty(); });
        for (critter* who : me.foes()) {
            me.do_Change_Attack(*who, -1);
            me.do_Change_Special_Attack(*who, -1);
            me.show(*who, "do_stare_boss");
        }
        me.show(me.owner(), "do_stare_boss");
    }
}

script heal_Tenths(boss& me) {
    // Falls between the stares of the same row: those are due at 226, 726 and 1226 if foes are
    // there, the healing at 560 and 1060.
    for (co_await turns(560);; co_await turns(500)) {
        critter& owner = me.owner();
        owner.take_Healing(&owner, owner.totalLife / 10, &me);
        owner.add_Effect(new_Tint(owner, 18, 0xFFFFCC, 0.9));
    }
}

// A row takes scripts that need nothing but the boss, so this one and the next three each fix what
// the charge lets go.
script burst_At_Quarters(boss& me) {
    return charge_At_Quarters(me, burst);
}

script speed_Up_At_Quarters(boss& me) {
    return charge_At_Quarters(me, speed_Up);
}

script harden_At_Quarters(boss& me) {
    return charge_At_Quarters(me, harden);
}

script flash_At_Quarters(boss& me) {
    return charge_At_Quarters(me, flash);
}

script hand_On_Strength(boss& me) {
    bool fast = true;
    for (co_await turns(150);; co_await turns(300)) {
        if (fast) {
            me.do_Change_Speed(me.owner(), 6);
            me.shake();
        } else {
            me.do_Change_Special_Defense(me.owner(), 6);
            me.show(me.owner(), "do_shell_boss");
        }
        fast = !fast;
        // Take its stages off before it gives them away.
        co_await turns(1300);
        // This empties the boss even if no friend is there to receive anything. It takes whatever
        // stages the boss has by now, not just those gained above; if all are 0, nothing is sent
        // and the next gain follows after 300 turns.
        const auto had = take_Off_Stages(me.owner());
        if (std::ranges::all_of(had, [](int stage) { return stage == 0; }))
            continue;
        for (critter* who : me.friends()) {
            me.send(gift, who->get_Place(), who);
            // Takes effect at once; the gift sent above is still on its way.
            hand_On_Stages(me, *who, had);
        }
    }
}

// Somebody swallowed, with the hold that keeps it hidden and out of reach. Dropping a captive
// whose hold was not moved elsewhere lets it out.
struct captive {
    critter* who;
    held inside;
};

/// Whoever of the player's stands on the third spot; without one, a friend of the boss.
critter* find_Meal(const boss& me) {
    constexpr int tastySpot = 3;
    critter_list all = me.foes();
    std::erase_if(all, [&me](const critter* who) { return me.field().get_Spot_Number(*who) != tastySpot; });
    // Friends are appended behind the foes, so one of the player's on the spot goes first. Those
    // already swallowed wear the stamp and are passed over, which is why repeated calls get on to
    // the next one.
    std::ranges::copy(me.friends(), std::back_inserter(all));
    const auto found =
        std::ranges::find_if(all, [](const critter* who) { return !who->find_Effect<effects_stamp>("vacuum_hold"); });
    return found == all.end() ? nullptr : *found;
}

void strengthen(critter& who) {
    // The raise goes through an attack of the critter's own, so it needs nothing of the boss by
    // the time the copy lands.
    const std::shared_ptr<attack> own = new_Attack(who);
    for (const battle_stat stat : {STAT_SPEED, STAT_ATTACK, STAT_SPECIAL_ATTACK, STAT_DEFENSE, STAT_SPECIAL_DEFENSE})
        own->do_Change(stat, who, 6);
}

script swallow_And_Throw_Back(boss& me) {
    // They come back much stronger: keep your best on that spot. The player can still take them away.
    constexpr std::size_t most = 20;
    const auto tumble_After = [](critter& whom) { return passage{.speed = 15, .turnsRound = true, .after = &whom}; };
    const stance inside{.stamp = "vacuum_hold", .still = true, .untouchable = true, .hidden = true};
    for (co_await turns(100);; co_await turns(200)) {
        held mouth = me.put(me.owner(), {.clip = "do_vacuum_boss"});
        co_await turns(100);
        std::vector<captive> belly;
        for (bool isDone = false; !isDone;) {
            critter* const who = belly.size() < most ? find_Meal(me) : nullptr;
            // One of the player's is the last to be swallowed. With three friends and an empty
            // spot, the three go in ten turns apart and the fourth search finds nobody; if the
            // player fills the spot after the second, that critter goes third and the mouth
            // closes.
            isDone = !who || !me.field().is_Enemy(*who);
            if (who) {
                fly_Copy(me, *who, who->get_Place(), {}, tumble_After(me.owner()));
                belly.push_back({who, me.put(*who, inside)});
            }
            co_await turns(who ? 10 : 0);
        }
        mouth.end();
        co_await turns(200);
        while (!belly.empty()) {
            critter* who = belly.front().who;
            // A hold that is off means that the critter got out some other way: it is neither
            // thrown nor strengthened, and its pointer is not followed.
            if (belly.front().inside.is_On()) {
                path_effect_object& way = fly_Copy(me, *who, me.owner().get_Place(), {}, tumble_After(*who));
                // The copy takes over the hold, so the critter stays hidden during the flight.
                // Left in `belly`, the hold would end with the `erase` below, before the copy has
                // landed.
                way.worn = std::move(belly.front().inside);
                way.landed = [who] { strengthen(*who); };
            }
            belly.erase(belly.begin());
            co_await turns(10);
        }
    }
}

script change_The_Weather(boss& me) {
    struct season {
        /// The attack that calls it.
        int call;
        /// The shape that the boss has under it.
        int form;
        int favours;
        battle_stat better;
    };
    static constexpr season seasons[] = {
        {411, 2, FIRE, STAT_SPEED}, {111, 3, WATER, STAT_SPEED}, {409, 4, ICE, STAT_SPECIAL_DEFENSE}};
    constexpr int usesEach = 5;
    int use = 0;
    for (;;) {
        co_await uses();
        // Only the first of five uses goes by its own calendar, the others by the weather that is there: change it.
        const season* now = nullptr;
        if (use % usesEach == 0) {
            // Uses 0, 5 and 10 call the first, second and third season, and use 15 the first
            // again. The season called counts at once, whatever shape the boss has at that moment.
            now = &seasons[use / usesEach % 3];
            me.borrow(now->call);
        } else {
            // Null if the boss's shape belongs to none of the three; then no stages change.
            const auto* const found = std::ranges::find(seasons, me.owner().myProfile.form, &season::form);
            now = found == std::end(seasons) ? nullptr : found;
        }
        ++use;
        for (critter* who : me.friends()) {
            me.send(gift, who->get_Place(), who);
            if (!now)
                break;
            // Friends of the favoured type gain one stage, and the others lose one in both speed
            // and special defence, so a changed weather also changes which friends suffer.
            if (who->myProfile.is_Type(now->favours)) {
                me.do_Change(now->better, *who, 1);
            } else {
                me.do_Change_Speed(*who, -1);
                me.do_Change_Special_Defense(*who, -1);
            }
        }
    }
}

script wash_The_Field(boss& me) {
    // Five waves take the stages off both sides: raise yours right after them.
    for (co_await turns(100);; co_await turns(301)) {
        // All five leave in the same turn, side by side and 300 apart.
        for (const int across : {600, 300, 0, -300, -600}) {
            path_effect_object& water = me.send(wave, {1.0 * across, 800});
            // `send` starts it at the boss; moved here, it has the same x as its goal and a
            // straight way of 1800 from -1000 to 800.
            water.x = across;
            water.y = -1000;
        }
    }
}

// clang-format off
constexpr attack_row table[] = {
    {.num = 469, .type = GRASS, .initialCooldown = 216, .regularCooldown = 360, .protect = true, .scripted = true,
     .scripts = {spin_And_Bind_All}, .tires = true, .forAll = true},
    {.num = 597, .type = GRASS, .regularCooldown = 72, .protect = true, .scripted = true, .art = look::eye,
     .scripts = {stare_At_All, heal_Tenths}},
    {.num = 606, .type = NORMAL, .regularCooldown = 72, .scripted = true, .scripts = {thicken_Hide}},
    {.num = 609, .type = FIGHT, .regularCooldown = 72, .scripted = true, .scripts = {spin_And_Give_Back}},
    {.num = 705, .type = GRASS, .initialCooldown = 200, .regularCooldown = 72,
     .scripted = true, .scripts = {give_Back_Twice}},
    {.num = 707, .type = FIRE, .initialCooldown = 200, .scripted = true, .scripts = {burst_At_Quarters}},
    {.num = 708, .type = FIRE, .initialCooldown = 200, .scripted = true, .scripts = {speed_Up_At_Quarters}},
    {.num = 709, .type = FIRE, .initialCooldown = 200, .scripted = true, .scripts = {harden_At_Quarters}},
    {.num = 710, .type = FIRE, .initialCooldown = 200, .scripted = true, .scripts = {flash_At_Quarters}},
    {.num = 711, .type = POISON, .initialCooldown = 200, .scripted = true, .scripts = {hand_On_Strength}},
    {.num = 712, .type = GHOST, .initialCooldown = 200, .scripted = true, .scripts = {swallow_And_Throw_Back}},
    {.num = 713, .type = NORMAL, .initialCooldown = 30, .regularCooldown = 144, .steady = true,
     .scripted = true, .scripts = {change_The_Weather}, .tires = true},
    {.num = 714, .type = WATER, .initialCooldown = 30, .scripted = true, .scripts = {wash_The_Field}},
};
// clang-format on

} // namespace

// The span only points at the table, which lasts as long as the program.
const std::span<const attack_row> boss_phases = table;

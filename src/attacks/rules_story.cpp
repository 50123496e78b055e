/*
 * Holds the tests, choices and actions of attacks made for story scenes. Tests tell whether an
 * attack has somebody to act on, and the matching actions choose their critters anew when they
 * run. Several actions send objects described by the constant rows here, and some then set the
 * start, the spot or the worn hold on the object that send_Object returns. What has to last from
 * one use to the next is kept in the attack's memory.
 */
#include "attacks/rules_story.h"

#include "attacks/attack_utility.h"
#include "attacks/rules.h"
#include "battle/battle_messages.h"
#include "battle/critter.h"
#include "battle/effects.h"
#include "battle/flight.h"
#include "battle/holds.h"
#include "battle/spot.h"
#include "catalogue/formulas.h"
#include "field/field_object.h"
#include "records/profile_critter.h"
#include "shell/rndm.h"

#include <algorithm>
#include <functional>

namespace {
constexpr const char* web = "web_trap";
constexpr int ballSpeed = 14;

/// Its opponents on spots.
critter_list get_Placed_Foes(const row_attack& my) {
    // Spot number 0 means that a critter stands on no spot.
    critter_list list = my.get_Reached(reach::foes, *my.myParent);
    std::erase_if(list, [&](const critter* who) { return my.myParent->myLevel.get_Spot_Number(*who) == 0; });
    return list;
}

/// The enemies within its range, whichever side it is on.
critter_list get_Near_Enemies(const row_attack& my) {
    critter_list list = my.myParent->myLevel.get_Enemy_List();
    my.myParent->get_Near_Targets(list);
    return list;
}

/// The number of the spot on which it stands; 0 on one that is meant for a type, which is none of those that are named.
int get_Plain_Spot(const critter& who) {
    return who.currentSpot && who.currentSpot->limited ? 0 : who.myLevel.get_Spot_Number(who);
}

// Only spots 1 to 8 count, so a critter on a limited spot, which get_Plain_Spot reports as 0,
// isn't near.
bool is_Near(const critter* who) {
    const int spot = get_Plain_Spot(*who);
    return spot >= 1 && spot <= 8;
}
} // namespace

// Draws evenly among the rows that aren't scripted by counting them first and then walking to the
// drawn one. With five such rows, left starts at 0 to 4, and a 2 skips two of them and takes the
// third. Scripted rows don't lower left. Without a usable row the result is null.
std::shared_ptr<attack> any_Ordinary_Attack(row_attack& my, critter&) {
    const std::span<const attack_row* const> rows = get_Attack_Rows();
    const auto is_Usable = [](const attack_row* row) { return !row->scripted; };
    const auto count = std::ranges::count_if(rows, is_Usable);
    auto left = Rndm::integer(0, static_cast<double>(count));
    for (const attack_row* row : rows)
        if (is_Usable(row) && left-- == 0)
            return attack_Utility::get_Attack(row->num, my.myParent);
    return nullptr;
}

bool has_Attack_To_Teach(row_attack&, critter& target) {
    // What came after the first scenes can be learned by anybody, but for what bosses play or send.
    constexpr int lastKept = 692;
    // Null when no row has the selected number; there is nothing to teach then.
    const attack_row* row = find_Attack_Row(get_Selected_Number(target));
    // Row 692 itself still belongs to those held back. A scripted row 700 passes if its first
    // script and its place are both empty.
    return row && (!row->scripted || (row->num > lastKept && !row->scripts[0] && !row->place));
}

// Replaces the first of the four slots that holds this attack, both in the record and on the
// critter. Returns false and changes nothing when no slot holds it.
bool learn_Attack(attack& with, critter& who, const change&) {
    critter& user = *with.myParent;
    profile_critter& record = user.myProfile;
    const int number = get_Selected_Number(who);
    for (int slot = 1; slot <= 4; ++slot) {
        if (record.get_Move(slot) != with.num)
            continue;
        // get_Move gives a reference, so this writes into the record itself.
        record.get_Move(slot) = number;
        record.saveInfo.needMoves = true;
        // It rests until it is told to use what it has learned.
        const std::shared_ptr<attack> before = user.myAttack;
        // May change the attack in use, which is why it is remembered above and put back below.
        user.set_Attack(slot, number);
        user.myAttack = before;
        user.reset_Block_Attacks();
        return true;
    }
    return false;
}

// Null when nobody who is there stands on spots first to last; of equal shares the first in the
// list stays. bring_Life_To dereferences the result at once, so is_Anybody_On has to hold for the
// same spots beforehand.
critter* get_Weakest_On(const row_attack& my, int first, int last) {
    critter* weakest = nullptr;
    for (critter* who : my.myParent->myLevel.get_Friendly_List()) {
        const int spot = get_Plain_Spot(*who);
        if (who->is_There() && spot >= first && spot <= last &&
            (!weakest || who->get_Life_Share() < weakest->get_Life_Share()))
            weakest = who;
    }
    return weakest;
}

void bring_Life(row_attack& my, critter& who, int points) {
    critter& user = *my.myParent;
    std::unique_ptr<effects_projectile> dash = new_Dash(who, user, my, points);
    // The dash is built with the points as its damage; they are to arrive as healing through the
    // payload instead.
    dash->doDamage = false;
    // The copied shared pointer keeps the attack alive until the dash arrives, since the healing
    // names it as its source.
    dash->payload = [&user, points, me = my.shared_from_this()](critter& weak) {
        weak.take_Healing(&user, points, me.get());
    };
    user.add_Effect(std::move(dash));
}

bool has_Placed_Foe(row_attack& my, critter&) {
    return !get_Placed_Foes(my).empty();
}

// The critter that is passed in isn't used; a foe on a spot is drawn instead. Without one the
// result is false.
bool web_One(attack& with, critter&, const change& what) {
    critter* who = row_attack::draw(get_Placed_Foes(get_Row_Attack(with)));
    if (!who)
        return false;
    // One timer carries both the trap and its threads, so that they share the same number of
    // frames.
    auto held = std::make_unique<effects_wTimer>(*who, what.frames);
    held->add_Stacking_Effect(std::make_unique<effects_Trap_Critter>(*who, with.myParent, web));
    std::unique_ptr<clip> threads = new_Own_Clip(with, "bind");
    threads->scaleX = threads->scaleY = 2;
    held->add_Stacking_Effect(std::make_unique<effects_simple_ani>(*who, std::move(threads), false));
    who->add_Effect(std::move(held));
    return true;
}

void speed_Up_Near_Friends(row_attack& my, critter&) {
    critter& user = *my.myParent;
    for (critter* who : get_Near_Enemies(my)) {
        auto ball = std::make_unique<effects_projectile>(
            *who, user, my, 1, [&my] { return new_Own_Clip(my, "shot"); }, ballSpeed);
        ball->doDamage = false;
        // The speed rises by 2 when the ball arrives, not when it is thrown. my is only a
        // reference, so me has to be kept along with it.
        ball->payload = [&my, me = my.shared_from_this()](critter& quick) { my.do_Change_Speed(quick, 2); };
        user.add_Effect(std::move(ball));
    }
}

// Each near enemy of the one species gets half of its total life, for instance 150 of 300; the
// others get nothing.
void charge_Batteries(row_attack& my, critter&) {
    constexpr int battery = 25;
    for (critter* who : get_Near_Enemies(my))
        if (who->myProfile.num == battery)
            who->take_Healing(my.myParent, who->totalLife / 2, &my);
}

namespace {
// Sent by drop_Gust and also by blow_At_Healthiest, so a change here alters both attacks.
constexpr object_row falling_gust{
    .clip = "atk_459_field", .speed = 2, .byAxis = true, .load = {.key = "shot_hit_459"}, .lies = 100};
constexpr object_row falling_leaves{.clip = "atk_470_field", .speed = 2, .byAxis = true, .lies = 50, .scale = 1.5};
// Starts slowly: from 0.1 up to 6 in steps of 0.01 takes 590 steps.
constexpr object_row sweeping_gust{
    .clip = "atk_460_field", .speed = 0.1, .gain = 0.01, .top = 6, .byAxis = true, .load = {.key = "shot_hit_460"}};
// Needs 745 steps of 0.02 to get from 0.1 to its top of 15.
constexpr object_row long_fist{
    .clip = "atk_558_field", .speed = 0.1, .gain = 0.02, .top = 15, .byAxis = true, .spin = 5};
/// Whoever it meets first takes it; the one that it is meant for is free then, or where it comes down.
constexpr object_row fireball{.clip = "atk_488_field",
                              .speed = 2,
                              .byAxis = true,
                              .once = true,
                              .from = 100,
                              .growth = 0.02,
                              .touch =
                                  [](path_effect_object& me, critter& who) {
                                      // Ends the hold that trap_And_Burn hung on the fireball,
                                      // whoever was met. The one it was meant for is then struck
                                      // with 2, anybody else with 0.1.
                                      me.worn.end();
                                      me.strike(who, &who == me.target ? 2 : 0.1);
                                  },
                              .each = [](path_effect_object& me) { return me.arrived; }};
/// Lies on a spot, and crushes whoever stands there when it closes.
constexpr object_row slide{.clip = "do_steel_slide",
                           .way = course::lies,
                           .from = 89,
                           .lasts = 0,
                           .loops = false,
                           .touch = [](path_effect_object& me, critter& who) {
                               // The value is the spot number that crush_Spot stored when the
                               // slide was sent. Whoever has left that spot by now is spared, and
                               // whoever has stepped onto it is hit.
                               if (me.myLevel.get_Spot_Number(who) != to_Int(me.value))
                                   return;
                               who.new_Hit_Me(*me.moveUser);
                               // Measured by the total life, not by what is left of it.
                               who.take_Damage(me.moveUser, who.totalLife, nullptr, 1);
                           }};
} // namespace

// Aims at the place of the foe with the largest share of life. The list has to be checked first,
// because max_element of an empty one gives its end, which must not be dereferenced.
void drop_Gust(row_attack& my, critter&) {
    const critter_list foes = get_Placed_Foes(my);
    if (!foes.empty())
        send_Object(my, falling_gust, (*std::ranges::max_element(foes, {}, &critter::get_Life_Share))->get_Place());
}

// All three goals lie 800 to the right. From 400, 300 they are 1200, 300, then 1200, 400 and 1200,
// 200.
void send_Three_Gusts(row_attack& my, critter&) {
    const point from = my.myParent->get_Place();
    for (const double aside : {0, 100, -100})
        send_Object(my, sweeping_gust, {from.x + 800, from.y + aside});
}

// Takes the first foe within reach, whether or not it stands on a spot.
void drop_Leaves(row_attack& my, critter&) {
    if (const critter_list foes = my.get_Reached(reach::foes, *my.myParent); !foes.empty())
        send_Object(my, falling_leaves, foes.front()->get_Place());
}

void send_Fist_Along_Lane(row_attack& my, critter&) {
    constexpr int lanes = 6;
    // The lanes are 126 apart and come round after six uses: the first use gives -368, the second
    // -242, the sixth 262 and the seventh -368 again.
    const double lane = -368 + 126 * ((my.uses - 1) % lanes);
    // All of them start beneath each other, wherever their thrower has gone since.
    if (my.memory == 0)
        my.memory = to_Int(my.myParent->x);
    // The goal is 2000 to the right at the height of the lane, and the start is set to the same
    // height below, so both ends are level.
    path_effect_object& fist = send_Object(my, long_fist, {my.memory + 2000.0, lane});
    fist.x = my.memory;
    fist.y = lane;
}

namespace {
constexpr int firstFar = 10;
constexpr int lastFar = 12;
/// A species that takes no part in the fight.
constexpr int bystander = 2000;

// The damage is worked out when the shot is thrown, not when it lands.
void blow_At(row_attack& my, critter& who, int power) {
    const int damage = my.get_Damage(who, {.movePower = power});
    my.myParent->add_Effect(std::make_unique<effects_projectile>(
        who, *my.myParent, my, damage, [] { return new_Clip("atk_15_shot"); }, 8));
}
} // namespace

// Strikes the healthiest foe that isn't on the far spots 10 to 12. If all of them are far, every
// one is struck with strongPower.
void blow_At_Healthiest(row_attack& my, int strongPower) {
    // While somebody stays close, memory counts 1, 2 and 3 with a blow each; the fourth turn drops
    // a gust and starts again from 0.
    constexpr int turns = 4;
    critter_list foes = get_Placed_Foes(my);
    std::erase_if(foes, [](const critter* who) { return who->myProfile.num == bystander; });
    critter* healthiest = nullptr;
    for (critter* who : foes) {
        const int spot = get_Plain_Spot(*who);
        // A limited spot is reported as 0 and so counts as close here, unlike in is_Near.
        if ((spot < firstFar || spot > lastFar) &&
            (!healthiest || who->get_Life_Share() > healthiest->get_Life_Share()))
            healthiest = who;
    }
    if (!healthiest) {
        // Turns before everybody went far don't count towards the next gust.
        my.memory = 0;
        for (critter* who : foes)
            blow_At(my, *who, strongPower);
        if (!foes.empty())
            my.show_Dialog("NO! You must stay close!");
    } else if (++my.memory == turns) {
        my.memory = 0;
        send_Object(my, falling_gust, healthiest->get_Place());
        my.show_Dialog("You must stop me!");
    } else {
        blow_At(my, *healthiest, 0);
    }
}

// Uses the same choice as trap_And_Burn, so that one finds somebody as long as nobody has moved in
// between.
bool has_Near_Foe(row_attack& my, critter&) {
    return std::ranges::any_of(get_Placed_Foes(my), is_Near);
}

void trap_And_Burn(row_attack& my, critter&) {
    critter_list near = get_Placed_Foes(my);
    std::erase_if(near, std::not_fn(is_Near));
    critter* const who = row_attack::draw(near);
    if (!who)
        return;
    auto hold = std::make_unique<effects_Trap_Critter>(*who, my.myParent, "fire_trap");
    hold->add_Stacking_Effect(std::make_unique<effects_simple_ani>(*who, new_Own_Clip(my, "bind")));
    // The hold is handed to the fireball as what it wears, so the strike can end it. The critter
    // is also named as the target, which decides how hard the strike is.
    send_Object(my, fireball, who->get_Place(), who).worn = held(*who, std::move(hold));
}

// Limited spots count as well, because this asks for the real number and not for get_Plain_Spot.
bool stands_On_Spot(row_attack& my, critter& target) {
    return my.myParent->myLevel.get_Spot_Number(target) != 0;
}

void crush_Spot(row_attack& my, critter& aimed) {
    critter& user = *my.myParent;
    // Sent without a goal; its place is set by hand from the aimed critter.
    path_effect_object& block = send_Object(my, slide, {});
    block.x = aimed.x;
    block.y = aimed.y;
    // Fixed now, so the slide belongs to the spot and doesn't follow the critter.
    block.value = user.myLevel.get_Spot_Number(aimed);
    // It rests for a moment when it has closed.
    block.duration += 2;
}

namespace {
constexpr int gasEater = 89;
constexpr int gasEaterBefore = 88;
constexpr int gasProof = 110;

/// Flies past its goal and on, to the edge of the field.
constexpr object_row gas{.clip = "atk_658_field",
                         .way = course::along,
                         .speed = 5,
                         .meets = reach::others,
                         .load = {.key = "shot_hit_617", .spares = {gasProof}},
                         .loops = false,
                         .touch = [](path_effect_object& me, critter& who) {
                             // A spared species neither falls asleep nor uses up the gas, which
                             // flies on.
                             if (me.is_Spared(who))
                                 return;
                             const int species = who.myProfile.num;
                             if (species == gasEater || species == gasEaterBefore)
                                 who.take_Healing(me.moveUser, who.totalLife / 2, me.with.get());
                             else
                                 me.with->do_Sleep(who, 100, false);
                             // The first critter that isn't spared takes all of it.
                             me.remove_Me();
                         }};

// Lists only species 89. Species 88 is healed by the gas too, but the gas is never aimed at it.
critter_list get_Gas_Eaters(const row_attack& my) {
    critter_list list = my.myParent->myLevel.get_Enemy_List();
    std::erase_if(list, [](const critter* who) { return !who->is_There() || who->myProfile.num != gasEater; });
    return list;
}
} // namespace

bool has_Gas_Eater(row_attack& my, critter&) {
    return !get_Gas_Eaters(my).empty();
}

void send_Sleepy_Gas(row_attack& my, critter&) {
    // Aims at one eater drawn by chance, but anybody in the way may meet the gas first. Nothing is
    // sent if no eater is left.
    if (const critter* eater = row_attack::draw(get_Gas_Eaters(my)))
        send_Object(my, gas, eater->get_Place());
}

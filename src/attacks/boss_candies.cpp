#include "attacks/boss.h"
#include "attacks/rows.h"
#include "battle/battle_messages.h"
#include "battle/candy.h"
#include "catalogue/formulas.h"
#include "records/profile_critter.h"
#include "shell/rndm.h"

#include <algorithm>

// The thieves: bites for a share of life, a ball that fetches candies, and the bubble that stops it.

namespace {

void meet_Ball(path_effect_object& me, critter& who) {
    constexpr int protector = 131;
    if (who.myProfile.num == protector && who.myProfile.myScale == 2)
        return;
    if (auto* shield = who.find_Effect<effects_simple_ani>("ballProtection")) {
        shield->remove_Me();
        me.remove_Me();
    } else {
        me.strike(who);
    }
}

/// Where it comes down it is gone at once, with a candy or without.
bool fetch_Candy(path_effect_object& me) {
    const std::vector<candy*>* all = me.step + 1 < me.row.from ? nullptr : get_Candy_List(me.myLevel.get_Bus());
    if (!all)
        return me.arrived;
    for (candy* one : *all) {
        if (one->captured || one->taken || !me.get_Body().overlaps(one->get_Body()))
            continue;
        one->taken = one->captured = true;
        // The map owns the picture: taken off it, it would be gone while the level still looks for it.
        one->gfx.visible = false;
        return true;
    }
    return me.arrived;
}

constexpr object_row candy_ball{.clip = "do_electric_ball",
                                .speed = 0.02,
                                .gain = 0.02,
                                .top = 6,
                                .byAxis = true,
                                .load = {.share = 1, .resisted = 0.5, .immune = 0.4},
                                .once = true,
                                .from = 200,
                                .growth = 0.01,
                                .fullSize = 2.5,
                                .aim = "do_landing_mark",
                                .touch = meet_Ball,
                                .each = fetch_Candy};

int three_Tenths(row_attack&, critter& target) {
    return to_Int(target.totalLife * 0.3);
}

int four_Tenths(row_attack&, critter& target) {
    return to_Int(target.totalLife * 0.4);
}

void send_Candy_Ball(row_attack& my, critter&) {
    // Also to one that somebody carries: it flies to where that one is now.
    const std::vector<candy*>* all = get_Candy_List(*my.myParent);
    std::vector<candy*> left = all ? *all : std::vector<candy*>();
    std::erase_if(left, [](const candy* one) { return one->captured; });
    // Whoever has copied the thief has no use for the candies of its own side.
    if (left.empty() || !my.myParent->myLevel.is_Enemy(*my.myParent))
        return;
    const candy* const aim = Rndm::one_Of(left);
    const critter_list enemies = my.myParent->myLevel.get_Enemy_List();
    const auto thief = std::ranges::find(enemies, aim, &critter::myCandy);
    send_Object(my, candy_ball, thief == enemies.end() ? point{aim->gfx.x, aim->gfx.y} : (*thief)->get_Place());
}

bool protect_One(attack& with, critter& who, const change&) {
    critter_list open = who.myLevel.get_Friendly_List();
    std::erase_if(open, [&](const critter* one) {
        return one == &who || !one->is_There() || one->find_Effect<effects_simple_ani>("ballProtection");
    });
    critter* chosen = boss::draw(open);
    if (!chosen)
        return false;
    auto bubble = std::make_unique<effects_simple_ani>(*chosen, new_Clip("do_ball_protection"), false, 1, &with);
    bubble->myType = "ballProtection";
    chosen->add_Effect(std::move(bubble));
    return true;
}

// clang-format off
constexpr attack_row table[] = {
    {.num = 693, .type = POISON, .regularCooldown = 126, .power = 50, .contact = true, .bite = true,
     .scripted = true, .by = delivery::dash, .fly = {.arrive = arrival::bite}, .get_Figure = three_Tenths},
    {.num = 694, .type = POISON, .regularCooldown = 126, .power = 50, .contact = true, .bite = true,
     .scripted = true, .by = delivery::dash, .fly = {.arrive = arrival::bite}, .get_Figure = four_Tenths},
    {.num = 697, .type = ELECTRIC, .initialCooldown = 200, .regularCooldown = 450, .special = true, .target = aim::self,
     .steady = true, .scripted = true, .place = send_Candy_Ball},
    {.num = 698, .type = NORMAL, .initialCooldown = 150, .regularCooldown = 486, .special = true, .target = aim::self,
     .steady = true, .scripted = true, .user = {{protect_One}}, .cast = {form::shake}},
};
// clang-format on

} // namespace

const std::span<const attack_row> boss_candies = table;

#include "attacks/rules_story.h"

#include "battle/battle_messages.h"
#include "battle/critter.h"
#include "battle/critter_block.h"
#include "effects/conditions.h"
#include "effects/effects.h"
#include "effects/flight.h"
#include "effects/holds.h"
#include "records/profile_critter.h"
#include "shell/rndm.h"

#include <algorithm>

namespace {
constexpr const char* web = "web_trap";
constexpr int ballSpeed = 14;

critter* draw(const critter_list& from) {
    return from.empty() ? nullptr : from[static_cast<std::size_t>(Rndm::integer(0, static_cast<double>(from.size())))];
}

/// Its opponents on spots.
critter_list get_Placed_Foes(const row_attack& my) {
    critter_list list = my.get_Reached(reach::foes, *my.myParent);
    std::erase_if(list, [&](const critter* who) { return my.myParent->myLevel.get_Spot_Number(*who) == 0; });
    return list;
}

/// Its friends within its range.
critter_list get_Near_Friends(const row_attack& my) {
    critter_list list = my.get_Reached(reach::allies, *my.myParent);
    my.myParent->get_Near_Targets(list);
    return list;
}

int get_Selected_Number(const critter& who) {
    const int slot = who.myProfile.moveSelected;
    return slot >= 1 && slot <= 4 ? who.myProfile.get_Move(slot) : 0;
}
} // namespace

borrowed any_Ordinary_Attack(row_attack&, critter&) {
    const std::span<const attack_row* const> rows = get_Attack_Rows();
    const auto is_Usable = [](const attack_row* row) { return !row->scripted; };
    const auto count = std::ranges::count_if(rows, is_Usable);
    auto left = Rndm::integer(0, static_cast<double>(count));
    for (const attack_row* row : rows)
        if (is_Usable(row) && left-- == 0)
            return {row->num};
    return {};
}

bool has_Attack_To_Teach(row_attack&, critter& target) {
    const attack_row* row = find_Attack_Row(get_Selected_Number(target));
    return row && !row->scripted;
}

bool learn_Attack(attack& with, critter& who, const change&) {
    critter& user = *with.myParent;
    profile_critter& record = user.myProfile;
    const int number = get_Selected_Number(who);
    for (int slot = 1; slot <= 4; ++slot) {
        if (record.get_Move(slot) != with.num)
            continue;
        record.get_Move(slot) = number;
        record.saveInfo.needMoves = true;
        user.set_Attack(slot, number);
        user.reset_Block_Attacks();
        return true;
    }
    return false;
}

critter* get_Weakest_On(const row_attack& my, int first, int last) {
    critter* weakest = nullptr;
    const auto share = [](const critter& who) { return 1.0 * who.life / who.totalLife; };
    for (critter* who : my.myParent->myLevel.get_Friendly_List()) {
        const int spot = my.myParent->myLevel.get_Spot_Number(*who);
        if (who->alive && who->inPlay && spot >= first && spot <= last && (!weakest || share(*who) < share(*weakest)))
            weakest = who;
    }
    return weakest;
}

void bring_Life(row_attack& my, critter& who, int points) {
    critter& user = *my.myParent;
    auto dash = std::make_unique<effects_projectile>(who, user, my, points, [&user] {
        std::unique_ptr<clip> made = new_Copy(user);
        made->stop_At(user.dir);
        return made;
    });
    dash->dontScale = true;
    dash->doDamage = false;
    dash->alphaAmount = 0.2;
    dash->payload = [&user, points, me = my.shared_from_this()](critter& weak, bool) {
        weak.take_Healing(&user, points, me.get());
    };
    user.add_Effect(std::move(dash));
}

bool is_In_Web(row_attack&, critter& target) {
    return target.find_Effect<effects_Trap_Critter>(web) != nullptr;
}

bool has_Placed_Foe(row_attack& my, critter&) {
    return !get_Placed_Foes(my).empty();
}

bool web_One(attack& with, critter&, const change& what) {
    critter* who = draw(get_Placed_Foes(static_cast<row_attack&>(with)));
    if (!who)
        return false;
    auto held = std::make_unique<effects_wTimer>(*who, what.frames);
    held->add_Stacking_Effect(std::make_unique<effects_Trap_Critter>(*who, with.myParent, web));
    std::unique_ptr<clip> threads = new_Clip(static_cast<row_attack&>(with).get_Clip_Name("bind"));
    threads->scaleX = threads->scaleY = 2;
    held->add_Stacking_Effect(std::make_unique<effects_simple_ani>(*who, std::move(threads)));
    who->add_Effect(std::move(held));
    return true;
}

void speed_Up_Near_Friends(row_attack& my, critter&) {
    critter& user = *my.myParent;
    for (critter* who : get_Near_Friends(my)) {
        auto ball = std::make_unique<effects_projectile>(
            *who, user, my, 1, [name = my.get_Clip_Name("shot")] { return new_Clip(name); }, ballSpeed);
        ball->alphaAmount = 1;
        ball->doDamage = false;
        ball->payload = [&my, me = my.shared_from_this()](critter& quick, bool) { my.do_Change_Speed(quick, 2); };
        user.add_Effect(std::move(ball));
    }
}

void charge_Batteries(row_attack& my, critter&) {
    constexpr int battery = 25;
    for (critter* who : get_Near_Friends(my))
        if (who->myProfile.num == battery)
            who->take_Healing(my.myParent, who->totalLife / 2, &my);
}

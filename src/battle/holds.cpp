#include "battle/holds.h"

#include "battle/ability.h"
#include "battle/attack.h"
#include "battle/critter.h"
#include "catalogue/critter_utility.h"
#include "records/profile_critter.h"

namespace {
bool is_Gone(const critter* who) {
    return who && (!who->alive || !who->inPlay);
}
} // namespace

effects_substitute::effects_substitute(critter& host, attack* by) : effect_kind(host, by) {
    add_Stacking_Effect(std::make_unique<effects_simple_ani>(host, new_Clip("gfx_decoy")));
}

void effects_substitute::init() {
    const int price = critterParent.totalLife / 4;
    if (critterParent.life <= price) {
        remove_Me();
        return;
    }
    const int before = critterParent.life;
    // Nobody finds the decoy before it has started, so the critter itself pays the price.
    critterParent.take_Damage(&critterParent, price, nullptr, attackType, myAttack.get());
    if (removed)
        return;
    currentHealth = before;
    endHealth = before + 1 - price;
    effects::init();
}

effects_transform::effects_transform(critter& host, critter& into)
    : effect_kind(host), taken{into.myProfile.num, into.myProfile.shiny, into.myProfile.gender, {}} {
    for (int slot = 1; slot <= 4; ++slot) {
        const attack* copied = into.get_Attack(slot);
        const profile_critter& from = copied && copied->belongs_To_Scene() ? host.myProfile : into.myProfile;
        taken.moves[static_cast<std::size_t>(slot - 1)] = from.get_Move(slot);
    }
}

void effects_transform::show() {
    profile_critter& p = critterParent.myProfile;
    // First, since it may draw a flag, which all pictures are to show.
    critter::CRITTER_INFO_UTILITY->get_Critter_Info(p, {.nameCost = true, .useTransform = true});
    critterParent.reset_Graphic();
    critterParent.reset_Attack();
    critterParent.set_Speed();
    critterParent.reset_Block_Attacks();
    critterParent.set_CritterStats();
}

void effects_transform::take_Shape() {
    profile_critter& p = critterParent.myProfile;
    p.transformed = true;
    p.tnum = taken.num;
    p.tmove1 = taken.moves[0];
    p.tmove2 = taken.moves[1];
    p.tmove3 = taken.moves[2];
    p.tmove4 = taken.moves[3];
    p.tshiny = taken.shiny;
    p.tgender = taken.gender;
    p.tmoveSelected = 1;
    show();
}

void effects_transform::init() {
    for (effects_transform* other : critterParent.check_Effects<effects_transform>())
        other->covered = other != this;
    take_Shape();
    effects::init();
}

void effects_transform::do_At_Remove() {
    if (covered)
        return;
    const auto others = critterParent.check_Effects<effects_transform>();
    if (!others.empty()) {
        others.back()->covered = false;
        others.back()->take_Shape();
        return;
    }
    critterParent.myProfile.transformed = false;
    show();
}

effects_Trap_Critter::effects_Trap_Critter(critter& host, critter* by, std::string_view key)
    : effect_kind(host), attacker(by) {
    myType = key;
}

void effects_Trap_Critter::init() {
    effects::init();
    ++critterParent.trapped;
}

void effects_Trap_Critter::run() {
    effects::run();
    if (removed)
        return;
    if (!critterParent.ask(can_Be_Trapped) || is_Gone(attacker))
        remove_Me();
}

void effects_Trap_Critter::do_At_Remove() {
    --critterParent.trapped;
}

effects_Special_Trap_Critter::effects_Special_Trap_Critter(critter& host, critter* by)
    : effect_kind(host), attacker(by) {}

void effects_Special_Trap_Critter::init() {
    effects::init();
    ++critterParent.specialTrapped;
}

void effects_Special_Trap_Critter::run() {
    effects::run();
    if (!removed && is_Gone(attacker))
        remove_Me();
}

void effects_Special_Trap_Critter::do_At_Remove() {
    --critterParent.specialTrapped;
}

effects_Disable::effects_Disable(critter& host, int endTime) : effect_kind(host, endTime) {
    myType = "disable";
    add_Stacking_Effect(std::make_unique<effects_simple_ani>(host, new_Clip("gfx_disable")));
}

void effects_Disable::init() {
    myTargetAttack = critterParent.myAttack;
    if (myTargetAttack)
        myTargetAttack->add_Disable();
    effects::init();
}

void effects_Disable::do_At_Remove() {
    if (myTargetAttack)
        myTargetAttack->remove_Disable();
}

effects_disable_attacks::effects_disable_attacks(critter& host) : effect_kind(host) {}

void effects_disable_attacks::init() {
    ++critterParent.disabled;
    effects::init();
}

void effects_disable_attacks::do_At_Remove() {
    --critterParent.disabled;
}

effects_can_select_critter::effects_can_select_critter(critter& host) : effect_kind(host) {}

void effects_can_select_critter::init() {
    ++critterParent.myProfile.cantSelect;
    effects::init();
}

void effects_can_select_critter::do_At_Remove() {
    --critterParent.myProfile.cantSelect;
}

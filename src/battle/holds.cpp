/*
 * Effects that hold or change a critter while they last: a decoy, a copied shape, two kinds of
 * trap, and bans on attacking or being aimed at. The work is done in init, and do_At_Remove takes
 * back what must not stay. The traps and the bans on all attacks or on aiming count up and down
 * instead of setting a flag, so that effects may overlap and one that ends leaves the others in
 * force.
 */
#include "battle/holds.h"

#include "battle/ability.h"
#include "battle/attack.h"
#include "battle/conditions.h"
#include "battle/critter.h"
#include "catalogue/critter_utility.h"
#include "catalogue/utilities.h"
#include "records/profile_critter.h"

namespace {
// No attacker at all does not count as gone, so a trap without one is not ended by this.
bool is_Gone(const critter* who) {
    return who && !who->is_There();
}
} // namespace

effects_substitute::effects_substitute(critter& host, attack* by) : effect_kind(host, by) {
    add_Stacking_Effect(std::make_unique<effects_simple_ani>(host, new_Clip("gfx_decoy")));
}

void effects_substitute::init() {
    // A quarter of the full life, rounded down; the critter must have more than that left. With
    // 100 in full and 80 left the price is 25, currentHealth starts at 80 and endHealth is 80 + 1
    // - 25 = 56.
    const int price = critterParent.totalLife / 4;
    if (critterParent.life <= price) {
        remove_Me();
        return;
    }
    const int before = critterParent.life;
    // Nobody finds the decoy before it has started, so the critter itself pays the price.
    critterParent.take_Damage(&critterParent, price, nullptr, attackType, myAttack.get());
    // The damage may already have ended this effect, which then must not start.
    if (removed)
        return;
    currentHealth = before;
    endHealth = before + 1 - price;
    effects::init();
}

// Works in both directions: the caller sets or clears the transformed flag first, since the info
// is read again by it.
void effects_transform::show() {
    profile_critter& p = critterParent.myProfile;
    // First, since it may draw a flag, which all pictures are to show.
    utilities::CRITTER_INFO_UTILITY->get_Critter_Info(p, {.nameCost = true, .useTransform = true});
    critterParent.reset_Graphic();
    critterParent.reset_Attack();
    critterParent.set_Speed();
    critterParent.reset_Block_Attacks();
    critterParent.set_CritterStats();
}

void effects_transform::init() {
    // The target is read only here, so the copy does not follow its later changes.
    const profile_critter& other = target.myProfile;
    profile_critter& p = critterParent.myProfile;
    p.transformed = true;
    p.tnum = other.num;
    p.tmove1 = other.move1;
    p.tmove2 = other.move2;
    p.tmove3 = other.move3;
    p.tmove4 = other.move4;
    p.tshiny = other.shiny;
    p.tgender = other.gender;
    p.tmoveSelected = 1;
    show();
    effects::init();
}

void effects_transform::do_At_Remove() {
    // Of two copies the first to end turns it back into itself.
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
    // Asked again in each update, so that an answer that changes later still frees the critter.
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
    add_Stacking_Effect(new_Mark(host, "gfx_disable"));
}

void effects_Disable::init() {
    // Kept for the end: the critter may have selected another attack by then, and the ban must be
    // lifted from the one that got it.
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
    // The same counter is raised by effects_hide_critter.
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

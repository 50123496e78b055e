/*
 * Changes a critter's types, attacks, ability, form or mega state for as long as an effect lasts,
 * and undoes that in do_At_Remove(). The form changes in init(); the others wait for the first
 * run() and then act once. Types, attacks and abilities are changed under the effect's own
 * address, by which the same change is ended later. Forms have no such key, so those effects look
 * at each other to find out which form is to be shown.
 */
#include "battle/becomes.h"

#include "battle/ability.h"
#include "battle/attack.h"
#include "battle/battle_messages.h"
#include "battle/critter.h"
#include "catalogue/utilities.h"

effects_change_type::effects_change_type(critter& host, profile_critter::type_list::step how, std::string_view key)
    : effect_kind(host), change(std::move(how)) {
    myType = key;
}

effects_change_type::effects_change_type(critter& host, std::vector<int> types, std::string_view key)
    : effects_change_type(
          host, [only = std::move(types)](std::vector<int>& all) { all = only; }, key) {}

void effects_change_type::run() {
    // Emptying change while handing it over keeps later updates from applying it again.
    if (change)
        critterParent.myProfile.change_Types(this, std::exchange(change, nullptr));
    effects::run();
}

void effects_change_type::do_At_Remove() {
    critterParent.myProfile.end_Types(this);
}

effects_move_type::effects_move_type(critter& host, int type) : effect_kind(host), newType(type) {}

void effects_move_type::run() {
    for (int slot = 1; slot <= 4 && step == 0; ++slot) {
        attack* const one = critterParent.get_Attack(slot);
        if (!one)
            continue;
        one->change_Type(this, newType);
        // The shared pointer keeps the attack alive, so that its type can be given back even if
        // the critter has another one in that slot by then.
        changed.push_back(one->shared_from_this());
    }
    ++step;
    effects::run();
}

void effects_move_type::do_At_Remove() {
    for (const std::shared_ptr<attack>& one : changed)
        one->end_Type(this);
}

effects_change_ability::effects_change_ability(critter& host, int number, std::string text, std::string_view key)
    : effect_kind(host), newAbility(get_Critter_Ability_By_Num(host, host, number)), abilityName(std::move(text)) {
    myType = key;
}

// Defaulted here because the header only declares ability, and unique_ptr needs the complete class
// to delete it.
effects_change_ability::~effects_change_ability() = default;

void effects_change_ability::run() {
    if (newAbility) {
        critterParent.put_Ability(this, std::move(newAbility));
        // The move has left newAbility empty, so the text goes through myAbility, and later
        // updates skip this block.
        critterParent.myAbility->show_Ability_Name(abilityName);
    }
    effects::run();
}

void effects_change_ability::do_At_Remove() {
    critterParent.take_Ability(this);
}

void wear_Ability(critter& who, int number, std::string text, std::string_view key) {
    who.add_Effect(std::make_unique<effects_change_ability>(who, number, std::move(text), key));
}

effects_change_form::effects_change_form(critter& host, int form, std::string_view key)
    : effect_kind(host), newForm(form) {
    myType = key;
}

void effects_change_form::init() {
    // Another one may have changed the form already; its own is what that one remembers.
    ownForm = critterParent.myProfile.form;
    // With an own form of 0, a first effect to 1 and a second to 2 both remember 0. If the second
    // ends first, 1 comes back; if the first ends first, 2 stays.
    for (const auto* other : critterParent.check_Effects<effects_change_form>()) {
        if (other != this) {
            ownForm = other->ownForm;
            break;
        }
    }
    take_Form(newForm);
    effects::init();
}

void effects_change_form::do_At_Remove() {
    const auto others = critterParent.check_Effects<effects_change_form>();
    // Counts on check_Effects() no longer listing this effect, or it would find its own form
    // again.
    take_Form(others.empty() ? ownForm : others.back()->newForm);
}

void effects_change_form::take_Form(int form) {
    if (critterParent.myProfile.form == form)
        return;
    // The form has to be in the profile before the record, the graphic and the speed are worked
    // out anew.
    critterParent.myProfile.form = form;
    utilities::CRITTER_INFO_UTILITY->get_Critter_Info(critterParent.myProfile, {.nameCost = true});
    critterParent.reset_Graphic();
    critterParent.set_Speed();
}

effects_mega_evolve::effects_mega_evolve(critter& host) : effect_kind(host) {}

void effects_mega_evolve::run() {
    if (!std::exchange(done, true))
        critterParent.do_Mega_Evolve(true);
    effects::run();
}

void effects_mega_evolve::do_At_Remove() {
    // An effect that ends before its first update has nothing to take back.
    if (done)
        critterParent.do_Mega_Evolve(false);
}

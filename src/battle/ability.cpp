#include "battle/ability_row.h"
#include "battle/attack.h"
#include "battle/battle_field.h"
#include "battle/critter.h"
#include "catalogue/texts.h"
#include "effects/effects.h"
#include "platform/library.h"
#include "platform/text_field.h"
#include "shell/rndm.h"

#include <algorithm>

namespace {
constexpr ability_row neutral{};

/// The key of whatever the holder wears while the state lasts.
constexpr const char* wornMark = "ability_mark";

bool breaks_Through(const question& about) {
    return about.other && about.other->myAbility->ask(isMoldBreaker, {.with = about.with});
}
} // namespace

ability::ability(critter& holder) : ability(holder, neutral) {}

ability::ability(critter& holder, const ability_row& answers) : critterParent(holder), row(answers) {
    const auto listen = [&](hook which) {
        if (which != hook_Count)
            asks.set(which);
    };
    for (const ability_answer& one : row.answers)
        listen(one.to);
    for (const ability_answer& one : row.guards)
        listen(one.to);
    for (const ability_reaction& one : row.reacts)
        listen(one.to);
    if (row.wait || row.during)
        listen(on_Run);
    if (row.during)
        listen(on_Weather);
}

ability::~ability() = default;

int ability::get_Num() const {
    return row.num;
}

// --- questions
// --------------------------------------------------------------------------------------------------------------

const ability_answer* ability::find_Answer(hook which, const question& about) {
    const auto fits = [&](const ability_answer& one) {
        return one.to == which && (!one.when || one.when(*this, about));
    };
    if (const auto* open = std::ranges::find_if(row.answers, fits); open != row.answers.end())
        return open;
    const auto* guard = std::ranges::find_if(row.guards, fits);
    if (guard == row.guards.end())
        return nullptr;
    if (breaks_Through(about)) {
        about.other->myAbility->show_Ability_Name();
        show_Ability_Name();
        return nullptr;
    }
    return guard;
}

void ability::show_Answer(hook which, shown name, bool applies) {
    const bool before = lastAnswers[which];
    lastAnswers[which] = applies;
    // Abilities that introduce themselves after a while need not do so again.
    if (applies && row.wait == 0 && (name == shown::always || (name == shown::begins && !before)))
        show_Ability_Name();
}

bool ability::answer_Yes_No(hook which, const question& about) {
    const bool neutralAnswer = which < first_No;
    const ability_answer* found = find_Answer(which, about);
    show_Answer(which, found ? found->name : shown::quiet, found != nullptr);
    react(which, about);
    return found ? !neutralAnswer : neutralAnswer;
}

double ability::answer_Number(hook which, double x, const question& about) {
    const ability_answer* found = find_Answer(which, about);
    show_Answer(which, found ? found->name : shown::quiet, found != nullptr);
    if (found)
        x = found->get ? found->get(*this, about) : x * found->times + found->plus;
    react(which, about);
    return x;
}

// --- reactions
// --------------------------------------------------------------------------------------------------------------

void ability::react(hook which, const question& about) {
    bool first = about.first;
    if (which == on_Weather || which == on_Run)
        look_At_State();
    if (which == on_Run && !count_Update(first))
        return;
    question asked = about;
    asked.first = first;
    for (const ability_reaction& one : row.reacts) {
        if (one.to == which && (!one.when || one.when(*this, asked)))
            do_Reaction(one, asked);
    }
}

bool ability::count_Update(bool& first) {
    const bool inPlay = critterParent.inPlay;
    if (row.wait != 0 && inPlay && !introduced && ++myTimer > row.wait) {
        introduced = true;
        show_Ability_Name();
    }
    if (row.at == 0 && row.every == 0)
        return true;
    if (row.placed && !inPlay)
        return false;
    if (row.during && !held) {
        updates = 0;
        return false;
    }
    const int start = row.at ? row.at : row.every;
    ++updates;
    first = updates == start;
    return first || (row.every != 0 && updates > start && (updates - start) % row.every == 0);
}

void ability::do_Reaction(const ability_reaction& what, const question& about) {
    if (what.breakable && breaks_Through(about))
        return;
    bool happened = !what.does && !what.user[0] && !what.act;
    const std::shared_ptr<attack> with = new_Attack(critterParent, what.type);
    with->set_Secondary_Chance(what.chance);
    if (what.does && about.other)
        happened |= what.does(*with, *about.other);
    if (what.user[0] && (what.does || what.chance == 0 || Rndm::integer(1, 100) <= what.chance)) {
        for (const change& one : what.user)
            happened |= one && (one(*with, critterParent) || what.name != shown::took);
    }
    if (what.act)
        happened |= what.act(*this, about);
    if (happened && what.name != shown::quiet)
        show_Ability_Name();
}

// --- state and auras
// --------------------------------------------------------------------------------------------------------

void ability::look_At_State() {
    const bool now = row.during && row.during(*this, {});
    if (now == held)
        return;
    held = now;
    if (held) {
        if (row.holds) {
            change worn = row.holds;
            worn.key = wornMark;
            worn(*new_Attack(critterParent), critterParent);
        }
        if (row.at == 0 && row.every == 0 && row.wait == 0)
            show_Ability_Name();
    } else {
        end_Marks();
    }
    // Its holder may be faster or slower now.
    if (asks[mod_Speed_2])
        critterParent.set_Speed();
}

void ability::put_Aside() {
    held = false;
    end_Marks();
}

void ability::end_Marks() {
    while (effects* worn = critterParent.find_Effect<effects>(wornMark))
        worn->remove_Me();
}

bool ability::gives_Aura() const {
    return row.gives.what != aura::none;
}

bool ability::gives(aura which) const {
    return row.gives.what == which && (!row.gives.when || row.gives.when(*this, {}));
}

bool ability::reaches(const critter& who) const {
    const auto mySide = [&] { return critterParent.myLevel.same_Side(critterParent, who); };
    switch (row.gives.on) {
    case reach::aimed:
        return false;
    case reach::side:
        return mySide();
    case reach::allies:
        return &who != &critterParent && mySide();
    case reach::foes:
        return !mySide();
    case reach::others:
        return &who != &critterParent;
    case reach::everybody:
        return true;
    }
    return false;
}

void ability::show_Ability_Name(const std::string& whichName) {
    show_Name_Over(critterParent, whichName.empty() ? get_Ability_Text(row.num).name : whichName);
}

void show_Name_Over(critter& who, const std::string& text) {
    const std::string key = "name: " + text;
    if (who.find_Effect<effects_wTimer>(key))
        return;
    std::unique_ptr<clip> shownName = new_Clip("do_ability");
    shownName->get_Text("actual/abilityName").text = text;
    who.add_Effect(new_Clip_Timer(who, std::move(shownName), key));
}

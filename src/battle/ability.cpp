/*
 * Turns the fixed row of an ability into behaviour: the constructor marks each hook that the row
 * deals with, and ask, scale and tell look further only for marked ones. A question finds its
 * answer, may show the name, and then runs the reactions to the same hook; tell runs the reactions
 * alone. Rows that live by a state rely on look_At_State, which renews held and must come before
 * the counting in count_Update. Auras are described by gives and reaches, and welcome announces
 * them when somebody enters.
 */
#include "battle/ability_row.h"
#include "battle/attack.h"
#include "battle/battle_field.h"
#include "battle/critter.h"
#include "battle/effects.h"
#include "catalogue/texts.h"
#include "platform/library.h"
#include "platform/text_field.h"

#include <algorithm>

namespace {
constexpr ability_row neutral{};

// The question passes on the attack but no other critter, so an ability that answers it finds
// nobody to ask in turn.
bool breaks_Through(const question& about) {
    return about.other && about.other->ask(isMoldBreaker, {.with = about.with});
}

/// Counts as done even where nothing could move.
bool is_Sure(const change& what) {
    return is_Stage_Change(what) || what.make == heal_Part;
}
} // namespace

ability::ability(critter& holder) : ability(holder, neutral) {}

// Keeps a reference to the row, which must outlive the ability. Unused entries of the fixed arrays
// still carry hook_Count, and setting that bit would throw, as it lies past the end of the set.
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

// --- questions -------------------------------------------------------------------------------------------------------

const ability_answer* ability::find_Answer(hook which, const question& about) {
    const auto fits = [&](const ability_answer& one) {
        return one.to == which && (!one.when || one.when(*this, about));
    };
    if (const auto* open = std::ranges::find_if(row.answers, fits); open != std::end(row.answers))
        return open;
    // Guards come after open answers, and only the first that fits is tried: once it is broken
    // through, the question gets the neutral answer.
    const auto* guard = std::ranges::find_if(row.guards, fits);
    if (guard == std::end(row.guards))
        return nullptr;
    if (breaks_Through(about)) {
        if (guard->name != shown::quiet && row.wait == 0)
            show_Ability_Name();
        return nullptr;
    }
    return guard;
}

bool ability::shows_With_Answers() const {
    return row.wait == 0 && (!row.during || row.at != 0 || row.every != 0);
}

void ability::show_Answer(hook which, shown name, const question* about) {
    // The bit is renewed even without an answer; otherwise `begins` would stay silent when the
    // answer comes back after a pause.
    const bool before = lastAnswers[which];
    lastAnswers[which] = about != nullptr;
    if (!about)
        return;
    if (name == shown::each || (shows_With_Answers() && (name == shown::always || (name == shown::begins && !before) ||
                                                         (name == shown::first && about->first))))
        show_Ability_Name();
}

bool ability::answer_Yes_No(hook which, const question& about) {
    // Hooks below first_No are answered yes by default, so an entry there means no; from first_No
    // on it is the other way round.
    const bool neutralAnswer = which < first_No;
    const ability_answer* found = find_Answer(which, about);
    show_Answer(which, found ? found->name : shown::quiet, found ? &about : nullptr);
    const bool acted = react(which, about);
    // Whoever does something with a used item has it.
    if (which == on_Item_Used)
        return acted;
    return found ? !neutralAnswer : neutralAnswer;
}

double ability::answer_Number(hook which, double x, const question& about) {
    const ability_answer* found = find_Answer(which, about);
    show_Answer(which, found ? found->name : shown::quiet, found ? &about : nullptr);
    // A get replaces x altogether. Otherwise times comes before plus: 50 with times 2 and plus 10
    // gives 110. Reactions still see the question as it was asked, not the new number.
    if (found)
        x = found->get ? found->get(*this, about) : x * found->times + found->plus;
    react(which, about);
    return x;
}

// --- reactions -------------------------------------------------------------------------------------------------------

bool ability::react(hook which, const question& about) {
    // A copy, because count_Update rewrites first: for on_Run with a period it then marks the
    // first due update of the count.
    question asked = about;
    if (which == on_Weather || which == on_Run)
        look_At_State();
    if (which == on_Run && !count_Update(asked.first))
        return false;
    bool happened = false;
    for (const ability_reaction& one : row.reacts) {
        if (one.to == which && (!one.when || one.when(*this, asked)))
            happened |= do_Reaction(one, asked);
    }
    return happened;
}

// A move keeps stay and the count of the name. If the ability has never entered before, even a
// move is told as an entry, foes included.
void ability::enter_Field(bool isMove) {
    const bool comesFirst = !std::exchange(hasEntered, true);
    if (!isMove) {
        stay = 0;
        // A stay that ended before the name could show leaves its count to this one.
        if (std::exchange(introduced, false))
            myTimer = 0;
    }
    // One that came into force on the field hears of its entry with the first move there.
    const bool enters = !isMove || comesFirst;
    tell(on_Added_To_Stage, {.first = enters});
    if (!enters)
        return;
    for (critter* foe : critterParent.myLevel.get_Other_Side(critterParent)) {
        if (foe->is_There())
            tell(on_Meeting, {.other = foe, .first = comesFirst});
    }
}

void ability::leave_Field() {
    stay = -1;
    // Nothing begins any more for one that falls, but it may end.
    if (critterParent.alive || held)
        look_At_State();
}

// Returns whether reactions are due. The name shows once the timer exceeds wait, so a wait of 30
// shows it in the 31st update in play.
bool ability::count_Update(bool& first) {
    const bool inPlay = critterParent.inPlay;
    stay += inPlay;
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
    // With at 10 and every 5, reactions are due at 10, 15, 20 and so on; with at 10 alone only at
    // 10; with every 5 alone at 5, 10, 15 and so on.
    const int start = row.at ? row.at : row.every;
    ++updates;
    first = updates == start;
    return first || (row.every != 0 && updates > start && (updates - start) % row.every == 0);
}

bool ability::do_Reaction(const ability_reaction& what, const question& about) {
    if (what.breakable && breaks_Through(about))
        return false;
    const bool draws = what.chance != 0 && !what.does;
    if (draws && !attack::roll(what.chance))
        return false;
    std::shared_ptr<attack> with;
    // A reaction with nothing to do counts as happened, so an entry can serve just to show the
    // name.
    bool happened = !what.does && !what.user[0] && !what.act;
    const auto act = [&](const change& one, critter& who) {
        if (!with) {
            with = new_Attack(critterParent, what.type);
            with->set_Secondary_Chance(what.chance);
        }
        // The change runs first, so it is tried even where is_Sure would settle the result. For
        // `took` only what the change itself reports counts.
        happened |= one(*with, who) || (is_Sure(one) && what.name != shown::took);
    };
    if (what.does && about.other && about.other->alive)
        act(what.does, *about.other);
    for (const change& one : what.user) {
        if (one)
            act(one, critterParent);
    }
    if (what.act)
        happened |= what.act(*this, about);
    if (happened && what.name != shown::quiet && (what.name != shown::first || about.first))
        show_Ability_Name();
    return happened;
}

// --- state and auras -------------------------------------------------------------------------------------------------

void ability::look_At_State() {
    const bool now = row.during && row.during(*this, {});
    if (now == held)
        return;
    held = now;
    if (held) {
        if (row.holds) {
            // Copied so that its key can be replaced: end_Marks finds what the holder wears by
            // this key alone.
            change worn = row.holds;
            worn.key = wornMark;
            worn(*new_Attack(critterParent), critterParent);
        }
        if (!shows_With_Answers() && row.wait == 0)
            show_Ability_Name();
    } else {
        updates = 0;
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

// Each remove_Me must make the effect unfindable at once, for the loop ends only when nothing with
// the key is left.
void ability::end_Marks() {
    while (effects* worn = critterParent.find_Effect<effects>(wornMark))
        worn->remove_Me();
}

void ability::welcome(const critter& who) {
    const aura what = row.gives.what;
    // Strong weather tells its own start.
    if (what == aura::none || what == aura::strong_weather || row.wait != 0 || !gives(what))
        return;
    const bool mine = &who == &critterParent;
    const critter_list all = critterParent.myLevel.get_Everybody_List();
    const auto found = std::ranges::count_if(
        all, [&](const critter* other) { return other->is_There() && is_News_For(*other, mine); });
    // What lies on everybody is announced once; what is meant for one side greets each newcomer, and partners find each
    // other once.
    const bool greets = what == aura::partner ? found == 1 : row.gives.on != reach::everybody;
    // For its own holder the name shows if anybody is newly reached, and for air_lock even if
    // nobody is. For another newcomer the aura must both greet and be news to that one.
    if (mine ? what == aura::air_lock || found > 0 : greets && is_News_For(who, false))
        show_Ability_Name();
}

bool ability::is_News_For(const critter& who, bool comesNow) const {
    const aura what = row.gives.what;
    if (!reaches(who))
        return false;
    if (what == aura::partner)
        return who.myAbility->gives(what);
    // Who is kept from berries twice is told twice.
    if (what == aura::berry_block || &who == &critterParent)
        return true;
    const auto gives_It = [&](const ability* one) { return one != this && one->gives(what) && one->reaches(who); };
    const std::vector<ability*>& all = critterParent.myLevel.get_Auras();
    // All others were there before a holder that comes now. A newcomer has felt its own ability and those that come
    // before this one in the order of the field.
    const auto end = comesNow ? all.end() : std::ranges::find(all, this);
    // If A and B, in this order, give the same aura to a newcomer without it, A finds nobody ahead
    // and counts the newcomer as news; B finds A ahead and does not.
    return std::find_if(all.begin(), end, gives_It) == end && (comesNow || !gives_It(who.myAbility));
}

// True even while the condition of the aura fails; gives tests that too.
bool ability::gives_Aura() const {
    return row.gives.what != aura::none;
}

bool ability::gives(aura which) const {
    return row.gives.what == which && (!row.gives.when || row.gives.when(*this, {}));
}

bool ability::reaches(const critter& who) const {
    // Whoever walks does not feel its own.
    if (&who == &critterParent && !who.is_Tower())
        return false;
    return ::reaches(row.gives.on, &who == &critterParent, critterParent.myLevel.same_Side(critterParent, who));
}

void ability::show_Ability_Name(const std::string& whichName) {
    show_Name_Over(critterParent, whichName.empty() ? get_Ability_Text(row.num).name : whichName);
}

void show_Name_Over(critter& who, const std::string& text) {
    // The text is part of the key, so different names can float over one critter together, while a
    // repeated one only restarts.
    const std::string key = "name: " + text;
    if (effects_wTimer* shown = who.find_Effect<effects_wTimer>(key)) {
        shown->reset();
        // Without fading in: some are called in every update, and would never be seen.
        shown->check_Me<effects_simple_ani>()->get_Gfx()->stop_At("again");
        return;
    }
    std::unique_ptr<clip> shownName = new_Clip("do_ability");
    shownName->get_Text("actual/abilityName").text = text;
    who.add_Effect(new_Clip_Timer(who, std::move(shownName), key));
}

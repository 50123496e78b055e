/*
 * Works through the growth entries queued in the battle's `checkLevelUpList` and brings new
 * critters into the story and the party. An entry stays at the front of the queue over several
 * calls of `do_Check_Level_Up_List`: it first offers a new attack, then an evolution, then an
 * attack of the new species, and is removed at the end. Captured critters and the one left behind
 * by a split evolution both go through `own_Critter`, which gives the record an id, hands it to
 * the story and puts it on a free party place with a panel.
 */
#include "battle/attack.h"
#include "battle/battle_messages.h"
#include "battle/critter_tower.h"
#include "battle/held_item.h"
#include "catalogue/constants.h"
#include "catalogue/utilities.h"
#include "field/weather.h"
#include "level/popups_caught.h"
#include "level/popups_evolve.h"
#include "level/popups_learn_move.h"
#include "level/screen_level.h"
#include "records/evolution.h"
#include "records/profile_critter.h"
#include "records/profile_story.h"
#include "shell/messages.h"

#include <algorithm>

// --- levels and evolutions ------------------------------------------------------------------------------------------

bool screen_Level::do_Check_Level_Up_List() {
    auto& waiting = myBattle.checkLevelUpList;
    if (waiting.empty())
        return false;
    // A reference into the queue: the next state is written there before a dialog opens, so the
    // following call goes on from that state instead of showing the same dialog again.
    growth_entry& entry = waiting.front();
    critter& who = *entry.who;
    const int item = entry.item;
    // Each dialog holds the battle; the next step comes when it has closed.
    switch (entry.times) {
    case growth::levelled:
        entry.times = growth::learned;
        if (check_Learn_Move(who))
            return true;
        [[fallthrough]];
    case growth::learned:
        entry.times = growth::evolved;
        // Who may not evolve is finished here: the entry leaves the queue without passing through
        // `evolved`.
        if (!may_Evolve(who))
            break;
        show_Evolve(who, 0);
        return true;
    case growth::by_Item:
        entry.times = growth::evolved;
        show_Evolve(who, item);
        return true;
    case growth::evolved:
        // A new species may learn something else at the same level.
        check_Learn_Move(who);
        break;
    }
    waiting.pop_front();
    return true;
}

// True if a dialog was opened. Attack 0 means there is nothing to learn, and a critter without a
// panel is not asked either.
bool screen_Level::check_Learn_Move(critter& who) {
    const int attack = utilities::CRITTER_INFO_UTILITY->get_Move_Level(who.myProfile);
    if (attack == 0 || !who.myBlock)
        return false;
    play_Sound(*this, "levelUpSound", "levelUp", SOUND_EFFECT_TYPE);
    show_Learn_Move(who, attack);
    return true;
}

// An answer of 0 from `add_Attack` means that the attack was not taken in. The second dialog
// therefore also gets the number of the attack and the critter, to go on from there.
void screen_Level::show_Learn_Move(critter& who, int attack) {
    const auto named = get_Critter_Attack(*this, attack, nullptr);
    const std::string name = named ? named->myName : std::string();
    if (who.add_Attack(attack) != 0)
        add_Popup(std::make_unique<popups_Learned_New_Move>(name, who.myProfile, *this));
    else
        add_Popup(std::make_unique<popups_Trying_New_Move>(name, attack, &who, who.myProfile, *this));
}

void screen_Level::show_Replace_Move(critter* who, profile_critter& record, int attack) {
    add_Popup(std::make_unique<popups_Replace_Move>(attack, who, record, *this));
}

void screen_Level::show_Evolve(critter& who, int item) {
    add_Popup(std::make_unique<popups_Evolve>(who, item, *this));
}

// Two things forbid it outright: an effect that stops evolution, or a list of ways of which none
// is open to this gender. After that the plain evolution level is enough by itself, and the
// special ways are tried when it is not reached.
bool screen_Level::may_Evolve(critter& who) const {
    profile_critter& record = who.myProfile;
    const std::span<const evolution> ways = get_Ways(record.num);
    const auto isOpen = [&](const evolution& way) { return way.is_Open_To(record.gender); };
    if (who.ask(stops_Evolution) || (!ways.empty() && std::ranges::none_of(ways, isOpen)))
        return false;
    const int level = record.get_Level(true);
    if (utilities::CRITTER_INFO_UTILITY->get_Evolve_Level(record.num) <= level)
        return true;

    const held_item* held = who.get_Held_Item();
    const int item = held ? held->myNum : 0;
    const hours now = is_Night() ? hours::night : hours::day;
    // A zero in a way asks for nothing, so each condition counts only where it is filled in. With
    // level 20, `hours::night` and the rest empty, a critter of level 20 passes at night and fails
    // by day. For `stage`, either attack or defence is enough.
    const auto holds = [&](const evolution& way) {
        return way.is_By_Level() && level >= way.level && (way.time == hours::any || way.time == now) &&
               (way.holds == 0 || item == way.holds) &&
               (way.knows == 0 || utilities::CRITTER_INFO_UTILITY->check_If_Critter_Has_Move(way.knows, record)) &&
               (way.withSpecies == 0 || have_In_Party(way.withSpecies)) &&
               (way.withType == 0 || have_In_Party_Type(way.withType)) &&
               (!way.inRain || is_Under_Weather(who, weather::rain)) &&
               (way.stage == 0 || record.mod_Attack >= way.stage || record.mod_Defense >= way.stage);
    };
    return std::ranges::any_of(ways, holds) || level_Evolve_Conditions(who);
}

// --- party ----------------------------------------------------------------------------------------------------------

bool screen_Level::have_Space_In_Party() const {
    return std::ranges::find(currentProfile->partyList, nullptr) != currentProfile->partyList.end();
}

bool screen_Level::have_In_Party(int number) const {
    return std::ranges::any_of(currentProfile->partyList, [=](const auto* one) { return one && one->num == number; });
}

bool screen_Level::have_In_Party_Type(int type) const {
    return std::ranges::any_of(currentProfile->partyList, [=](const auto* one) { return one && one->is_Type(type); });
}

// The first null in the party list is the free place. In a full party nothing happens, and the
// critter is then found in the story's own list alone. Index 2 leads to panel 3; the critter
// commanded so far stays selected.
void screen_Level::add_To_Party(profile_critter& record) {
    const auto free = std::ranges::find(currentProfile->partyList, nullptr);
    if (free == currentProfile->partyList.end())
        return;
    *free = &record;
    add_Critter_To_UI(static_cast<std::size_t>(free - currentProfile->partyList.begin()), record, false);
}

// The story becomes the owner, and the party keeps a plain pointer to the same record. That is why
// the party gets the reference returned by `add_Critter` and not the moved pointer.
profile_critter& screen_Level::own_Critter(std::unique_ptr<profile_critter> record) {
    record->id = ++currentProfile->latestID;
    if (sponsor == "hacked")
        record->myTag = "h";
    profile_critter& owned = currentProfile->add_Critter(std::move(record));
    add_To_Party(owned);
    return owned;
}

// The wave is told first, while the record still belongs to the enemy; `catch_Enemy` then hands
// that record over. It is in the story and, if there is room, in the party before the dialog
// opens.
void screen_Level::capture_Critter(critter& who) {
    if (currentWave)
        currentWave->capture_Critter(who.myProfile);
    returnEnemyToBG();
    std::unique_ptr<profile_critter> record = myBattle.catch_Enemy(who);
    utilities::CRITTER_INFO_UTILITY->get_Critter_Info(*record, {.abilities = true, .nameCost = true});
    // The ball stays in the hand until this dialog closes.
    gameObj_Screen::add_Popup(std::make_unique<popups_Caught>(own_Critter(std::move(record)), *this));
}

// Checks for a free place beforehand, so that `own_Critter` surely finds one; with a full party no
// second critter comes into being. The new one starts at level 1 with the four attacks of the
// other, but its gender is drawn from its own `boyChance`.
void screen_Level::check_For_Split_Evolution(critter& who) {
    constexpr int splitting = 291;
    constexpr int left = 292;
    const profile_critter& from = who.myProfile;
    if (from.num != splitting || !have_Space_In_Party())
        return;
    auto record = std::make_unique<profile_critter>();
    record->num = left;
    record->set_Level(1);
    for (int slot = 1; slot <= 4; ++slot)
        record->get_Move(slot) = from.get_Move(slot);
    utilities::CRITTER_INFO_UTILITY->get_Critter_Info(*record, {.abilities = true, .nameCost = true});
    record->gender = utilities::CRITTER_INFO_UTILITY->get_Gender(record->boyChance);
    record->shiny = from.shiny;
    constexpr int shadowProof = 5;
    // Gives 0 for a normal one, 292 for a shiny one and 292 + 5 = 297 for a shadow; any other kind
    // adds its own number to 292.
    record->saveInfo.extra = from.shiny == TYPE_NORMAL   ? 0
                             : from.shiny == TYPE_SHINY  ? left
                             : from.shiny == TYPE_SHADOW ? left + shadowProof
                                                         : left + from.shiny;
    own_Critter(std::move(record));
}

/*
 * Lets the player put the party together by dragging critters between the party slots and a paged
 * grid of all they own, and then starts the level. The profile's critterList owns the critters,
 * while partyList and storageCritter only point at them; storageCritter leaves out the released
 * ones and gives the grid its order. A press finds the critter, a move beyond a threshold picks it
 * up, and the release drops it or, without a drag, opens its page. Drops, sorting and page turns
 * end in reset_All, which draws the slots, the grid and the advice afresh.
 */
#include "menus/screen_party_select.h"

#include "attacks/attack_utility.h"
#include "campaign/level_utility.h"
#include "campaign/scene_level.h"
#include "catalogue/texts.h"
#include "menus/popup_party_filter.h"
#include "menus/popup_relearn.h"
#include "menus/screen_critter_select.h"
#include "menus/slot_picture.h"
#include "platform/library.h"
#include "platform/text_field.h"
#include "records/account.h"
#include "shell/messages.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <functional>
#include <vector>

namespace {

/// The weakest of the party, and the strongest of those at home if that one is clearly stronger.
std::pair<const profile_critter*, const profile_critter*> find_Better(const std::vector<profile_critter*>& owned,
                                                                      std::span<profile_critter* const> party) {
    constexpr int clearly = 3;
    const profile_critter* weak = nullptr;
    const profile_critter* strong = nullptr;
    // Whoever is not in the given span counts as being at home. On equal levels the first one
    // found stays, for the weakest as well as for the strongest.
    for (const profile_critter* who : owned) {
        if (std::ranges::find(party, who) == party.end())
            strong = strong && strong->get_Level() >= who->get_Level() ? strong : who;
        else
            weak = weak && weak->get_Level() <= who->get_Level() ? weak : who;
    }
    // With the weakest at level 10, a critter of level 12 is not reported but one of level 13 is.
    // A strongest in the result means that there is a weakest too, which the caller relies on.
    const bool isClear = weak && strong && strong->get_Level() >= weak->get_Level() + clearly;
    return {weak, isClear ? strong : nullptr};
}

std::string write_Name_And_Level(const profile_critter& who) {
    return who.name + " Lvl" + std::to_string(who.get_Level());
}

} // namespace

screen_Party_Select::screen_Party_Select(_obj* parent, int page)
    : gameObj_Screen(parent), currentProfile(*account::playerProfile) {
    // Pages count from 1. The current profile is bound by reference when the screen is made, so it
    // has to exist and stay for as long as the screen does.
    pages.page = std::max(1, page);
}

screen_Party_Select::~screen_Party_Select() = default;

clip& screen_Party_Select::get_Slot(int index) const {
    return myBG->get_Clip("block_" + std::to_string(index + 1));
}

void screen_Party_Select::init() {
    gameObj_Screen::init();
    const party_rule rule = levelUtility::get_Party_Rule(currentProfile);
    // clearParty and reset_All both go by this number, so it is set before them.
    partySize = rule.size;
    clearParty();
    // The members who stay at home are those in the first slots, which get_Awake leaves out in the
    // same way.
    for (int index = 0; index < rule.staysHome; ++index)
        get_Slot(index).get_Clip("bed").visible = true;
    reset_All();
    if (currentProfile.get_Level_Attempted() == 0)
        add_Popup(std::make_unique<popup_First_Time_Party_Select>(*this));
}

void screen_Party_Select::run() {
    // One after the other, and not before this screen itself is seen. Whoever reads the help gives it time, too.
    ++ticks;
    // Testing for equality makes each of these calls happen once. A training level starts without
    // a scene, as get_Level shows, so none is expected for it.
    if (ticks == 3 && !currentProfile.playingTrainingLevel)
        movieSceneUtility::expect_Intro(*myBG);
    if (ticks == 12)
        levelUtility::expect_Level(*myBG);
    gameObj_Screen::run();
}

void screen_Party_Select::run_Screen() {
    // Helps a beginner with the first drag: it points from the first block of the grid to the
    // first slot until somebody is in the party. With nobody owned the grid has no blocks, and
    // taking the front of it would be undefined.
    if (currentProfile.get_Level_Completed() == 0 && !has_Party() && !storageCritter.empty() && !draggingCritter)
        guide.run(*myBG, grid->get_Children().front()->get_Stage_Bounds().middle(),
                  get_Slot(0).get_Stage_Bounds().middle());
    else
        guide.hide();
}

void screen_Party_Select::clearParty() {
    static constexpr const char* counts[] = {"one", "two", "three", "four", "five"};
    // A size of 4 gives "Only four may come along." and a full party of 6 gives no text. The list
    // of words is read at size - 1, so the size has to be at least 1.
    myBG->get_Text("company").text =
        partySize < 6 ? std::string("Only ") + counts[partySize - 1] + " may come along." : "";
    for (int index = partySize; index < 6; ++index) {
        // Members beyond the allowed size leave the party in the profile itself, not just on the
        // screen.
        currentProfile.partyList[static_cast<std::size_t>(index)] = nullptr;
        get_Slot(index).visible = false;
    }
}

void screen_Party_Select::reset_All() {
    // Released members go first, since everything below reads the party. The slot stays empty and
    // nobody moves up.
    for (profile_critter*& member : currentProfile.partyList) {
        if (member && member->released)
            member = nullptr;
    }
    // Has to come before find_Called, whose advice depends on the list built here.
    set_Your_Critter();
    const profile_critter* const called = find_Called();
    for (int index = 0; index < partySize; ++index) {
        clip& slot = get_Slot(index);
        const profile_critter* member = currentProfile.partyList[static_cast<std::size_t>(index)];
        // A click opens whoever is there, and nobody else.
        slot.isButton = member;
        if (member) {
            set_Block(slot, *member);
            // get_Advice(nullptr) starts from find_Called as well, so the mark and the text below
            // always mean the same critter.
            slot.get_Clip("recall").visible = member == called;
            continue;
        }
        for (const char* mark : {"hitem", "myGender", "upgrade_bg", "recall"})
            slot.get_Clip(mark).visible = false;
        slot.stop_At("empty");
    }
    myBG->get_Clip("start_butt").alpha = has_Party() ? 1 : 0.3;
    myBG->get_Text("advice").text = get_Advice(nullptr);
}

std::span<profile_critter* const> screen_Party_Select::get_Awake() const {
    const int inBed = levelUtility::get_Party_Rule(currentProfile).staysHome;
    // With six places and two in bed this covers the indices 2 to 5. Empty places are included as
    // null, so whoever goes through it has to test for that.
    return std::span(currentProfile.partyList)
        .subspan(static_cast<std::size_t>(inBed), static_cast<std::size_t>(partySize - inBed));
}

// Finds a critter that should light another of its attacks, together with the number of that
// attack. Attacks that the level asks for come first, then plain strength. Null and 0 mean that
// there is nothing to change.
std::pair<const profile_critter*, int> screen_Party_Select::find_Unlit() const {
    const party_rule rule = levelUtility::get_Party_Rule(currentProfile);
    const auto awake = get_Awake();
    const auto get_Lit = [](const profile_critter* who) { return who->get_Move(who->moveSelected); };
    for (const asked_attack& one : rule.asks) {
        if (!levelUtility::is_Missing(one, currentProfile))
            continue;
        const auto found = std::ranges::find_if(awake, [&](const profile_critter* who) {
            // Somebody who is needed for what is already lit is passed over, since switching would
            // open a new gap.
            return who && !levelUtility::is_Needed(*who, currentProfile) &&
                   std::ranges::count(std::array{who->move1, who->move2, who->move3, who->move4}, one.number) > 0;
        });
        if (found != awake.end())
            return {*found, one.number};
    }
    // Wild ones often come with an attack lit that hurts less than another, or nobody, and what was just remembered is
    // not lit yet. Later some fight so on purpose: the strongest may not reach what flies in level 7.
    for (const profile_critter* who : has_To_Beat(6) ? awake : awake.first(0)) {
        // Whoever could remember a better one does so first.
        if (!who || rule.asks_For(get_Lit(who)) || find_Forgotten_Attack(*who) > 0)
            continue;
        const int best = std::max({who->move1, who->move2, who->move3, who->move4}, [](int one, int other) {
            return get_Attack_Strength(one) < get_Attack_Strength(other);
        });
        // Has to be truly stronger: an attack of equal strength gives no advice.
        if (get_Attack_Strength(best) > get_Attack_Strength(get_Lit(who)))
            return {who, best};
    }
    return {};
}

const profile_critter* screen_Party_Select::find_Called() const {
    // Advice about the party as a whole comes first, and then no single critter is marked. Next
    // comes an attack to be lit, and last one that could be remembered.
    if (!get_Party_Advice().empty())
        return nullptr;
    if (const profile_critter* const unlit = find_Unlit().first)
        return unlit;
    const auto awake = get_Awake();
    const auto forgetful =
        std::ranges::find_if(awake, [](const auto* who) { return who && find_Forgotten_Attack(*who) > 0; });
    return forgetful == awake.end() ? nullptr : *forgetful;
}

// The checks run from the most pressing to the least, and the first that applies decides. An empty
// result leaves room for advice about a single critter.
std::string screen_Party_Select::get_Party_Advice() const {
    if (storageCritter.empty())
        return "Nobody is here. The gift of the week brings somebody new.";
    // After sorting, the top of the list may lie on another page than the one shown. Turning the
    // page or dropping a critter ends this advice.
    if (isSorted && pages.page > 1)
        return "Sorted! The first ones are on page 1.";
    if (!has_Party())
        return "Your party is empty: drag a Critter into it!";
    const auto awake = get_Awake();
    // The first time the story tells it by itself.
    const auto child = std::ranges::find_if(
        awake, [this](const auto* who) { return who && levelUtility::grows_Up(currentProfile, *who); });
    std::string advice;
    // Applies when a level already beaten is played again. The text is kept and not returned yet,
    // because advice about free places may follow it.
    if (child != awake.end() && currentProfile.get_Level_Completed() >= currentProfile.currentPlayingLevel)
        advice = (*child)->name + " grows up for good on this way. At home it stays small. ";
    const auto coming = awake.size() - static_cast<std::size_t>(std::ranges::count(awake, nullptr));
    // Asks for no more than the player owns: with six places and three critters, two in the party
    // bring the advice and three do not.
    if (coming < std::min(awake.size(), storageCritter.size()))
        advice += levelUtility::get_Party_Rule(currentProfile).staysHome > 0
                      ? "Who lies in bed stays at home this time: fill the other places too!"
                      : "Your party has room: drag another Critter into it!";
    if (!advice.empty())
        return advice;
    // Whoever is caught with a full party goes home, where nobody looks at first. From level 5 on it also matters who
    // fits together.
    if (has_To_Beat(4)) {
        // The weakest is looked for among those who really come along, not among those in bed.
        if (const auto [weak, strong] = find_Better(storageCritter, awake); strong) {
            // The place in storageCritter is also the place in the grid across all pages, so the
            // page follows from it. The page is named only if it is not the one shown.
            const auto place = std::ranges::find(storageCritter, strong) - storageCritter.begin();
            const int page = pages.find_Page(static_cast<int>(place));
            return write_Name_And_Level(*strong) + " at home is stronger. Drag it up " +
                   (page == pages.page ? "" : "from page " + std::to_string(page) + " ") + "onto " +
                   write_Name_And_Level(*weak) + "!";
        }
    }
    return "";
}

// With a critter under the pointer the text is about that one; with null it is about whoever is
// called, or else about the party. Someone called is named with the level, so that the player can
// find them.
std::string screen_Party_Select::get_Advice(const profile_critter* under) const {
    const bool isPointedAt = under;
    if (!under)
        under = find_Called();
    if (!under)
        return get_Party_Advice();
    // The attack belongs to the critter found with it, so it is mentioned only if that is the one
    // spoken of. For others a forgotten attack may still be worth telling.
    const auto [unlit, asked] = find_Unlit();
    const int attack = find_Forgotten_Attack(*under);
    std::string advice = isPointedAt ? under->name : write_Name_And_Level(*under);
    if (under == unlit)
        advice += " knows " + get_Attack_Text(asked).name + ": click it, light it!";
    else if (attack != 0)
        advice += " could remember " + get_Attack_Text(attack).name + ": click it!";
    // If nothing has been added to the name, the sentence goes on from it with "'s star means";
    // otherwise a new one begins with "Its star means". If get_Level(true) gives 12, the text
    // promises level 13.
    if (isPointedAt && under->ready_To_Level())
        advice += std::string(advice == under->name ? "'s" : " Its") + " star means: Lv. " +
                  std::to_string(under->get_Level(true) + 1) + " in the next battle.";
    return advice;
}

bool screen_Party_Select::has_To_Beat(int level) const {
    return currentProfile.get_Level_Completed() < level;
}

bool screen_Party_Select::has_Party() const {
    return std::ranges::any_of(currentProfile.partyList, [](const profile_critter* member) { return member; });
}

void screen_Party_Select::set_Your_Critter() {
    storageCritter.clear();
    for (const auto& owned : currentProfile.critterList) {
        // Released critters stay in critterList but not here, so a position in one list need not
        // be the same in the other.
        if (!owned->released)
            storageCritter.push_back(owned.get());
    }
    const int count = static_cast<int>(storageCritter.size());
    pages.show_Arrows(*myBG, count);

    // Replacing the pointer deletes the previous grid together with its blocks.
    grid = std::make_unique<clip>();
    myBG->get_Clip("bg_your_critter").add_Child(*grid);
    for (int index = pages.get_First(); index < pages.get_End(count); ++index) {
        // find_Pressed and drop get from a block to its critter by adding its depth to the first
        // index of the page. The blocks therefore have to be added in the order of storageCritter,
        // with nothing else between them.
        clip& block = grid->add_Child(new_Clip("btn_critter"));
        const int place = index - pages.get_First();
        block.name = "block_storage_" + std::to_string(index);
        // Seven in a row, 87 apart, with rows 80 apart: place 9 is the third of the second row, at
        // x = 114 + 174 = 288 and y = 40 + 80 = 120.
        block.x = 114 + 87 * (place % 7);
        block.y = 40 + 80 * (place / 7);
        set_Block(block.get_Clip("actual"), *storageCritter[static_cast<std::size_t>(index)]);
    }
}

void screen_Party_Select::set_Block(clip& block, const profile_critter& who) {
    // Draws the cards of the party, those of the grid and the one being dragged; frame 2 marks a
    // member of the party.
    block.stop_At(is_In_Party(who) ? 2 : 1);
    show_Critter(block, who);
    clip& badge = block.get_Clip("upgrade_bg");
    badge.visible = who.ready_To_Level();
    // The cards of the party live on, and may have shown somebody dearer before.
    if (currentProfile.getMoney() < 5 * (who.get_Level() + 1))
        badge.stop_At(1);
    else
        badge.play();
}

bool screen_Party_Select::is_In_Party(const profile_critter& who) const {
    return std::ranges::find(currentProfile.partyList, &who) != currentProfile.partyList.end();
}

// --- pointer --------------------------------------------------------------------------------------------------------

profile_critter* screen_Party_Select::find_Pressed(const mouse_event& event) const {
    // The slots are looked at before the grid. An empty slot ends the search with null, and hidden
    // slots beyond the size are not tested.
    for (int index = 0; index < partySize; ++index) {
        if (event.is_Over(&get_Slot(index)))
            return currentProfile.partyList[static_cast<std::size_t>(index)];
    }
    for (const node* block : grid->get_Children()) {
        if (event.is_Over(block))
            return storageCritter[static_cast<std::size_t>(pages.get_First()) + grid->get_Depth(*block)];
    }
    return nullptr;
}

void screen_Party_Select::mouse_Down_Screen(const mouse_event& event) {
    draggingCritter.reset();
    pressedAt = event.at;
    currentPressedCritter = find_Pressed(event);
    // On a critter the press waits for the move or the release. Arrows and sort buttons get their
    // turn only if nobody was hit.
    if (currentPressedCritter)
        return;
    if (pages.click(*myBG, event)) {
        // Once the player turns pages the hint about page 1 has done its work. It has to be
        // cleared before reset_All writes the advice.
        isSorted = false;
        reset_All();
        return;
    }
    static constexpr struct {
        const char* button;
        setting which;
    } sorts[] = {{"num_btn", NUMBER_SETTING},    {"name_btn", NAME_SETTING}, {"level_btn", LEVEL_SETTING},
                 {"rarity_btn", RARITY_SETTING}, {"type_btn", TYPE_SETTING}, {"stats_btn", STATS_SETTING}};
    for (const auto& sort : sorts) {
        if (event.is_Over(myBG->find(sort.button))) {
            add_Popup(std::make_unique<popup_Party_Filter>(*this, sort.which));
            return;
        }
    }
}

void screen_Party_Select::mouse_Move_Screen(const mouse_event& event) {
    constexpr double threshold = 40;
    // The advice follows the pointer only while no critter is held, so it stays readable during a
    // drag.
    if (!currentPressedCritter)
        myBG->get_Text("advice").text = get_Advice(find_Pressed(event));
    // More than 40 in either direction makes a drag: pressed at x = 100, it starts at 141 but not
    // at 140. Anything less remains a click, which opens the critter on release.
    if (currentPressedCritter && !draggingCritter &&
        (std::abs(event.at.x - pressedAt.x) > threshold || std::abs(event.at.y - pressedAt.y) > threshold))
        start_Drag(event.at);
    if (draggingCritter) {
        draggingCritter->x = event.at.x;
        draggingCritter->y = event.at.y;
    }
}

void screen_Party_Select::start_Drag(point at) {
    draggingCritter = new_Clip("btn_critter");
    // The picture lies right under the pointer and must not catch the events meant for what is
    // beneath it.
    draggingCritter->takesMouse = false;
    draggingCritter->x = at.x;
    draggingCritter->y = at.y;
    set_Block(draggingCritter->get_Clip("actual"), *currentPressedCritter);
    add_Child(*draggingCritter);
}

void screen_Party_Select::let_Go() {
    // Ends a press without its effect: the critter is neither dropped nor opened.
    draggingCritter.reset();
    currentPressedCritter = nullptr;
}

void screen_Party_Select::mouse_Up_Screen(const mouse_event& event) {
    if (draggingCritter) {
        // drop still needs the pressed critter, so both are cleared only afterwards.
        drop({draggingCritter->x, draggingCritter->y});
        draggingCritter.reset();
        currentPressedCritter = nullptr;
    } else if (currentPressedCritter) {
        // The page goes along with the critter, so the place in the list is not lost.
        change_Screen(*this, std::make_unique<screen_Critter_Select>(myParent, *currentPressedCritter, pages.page));
    } else if (event.is_Over(myBG->find("back_btn"))) {
        go_Back();
    } else if (event.is_Over(myBG->find("start_butt"))) {
        start();
    }
}

// --- moving critters ------------------------------------------------------------------------------------------------

void screen_Party_Select::drop(point at) {
    profile_critter& who = *currentPressedCritter;
    isSorted = false;
    bool intoParty = false;
    for (int index = 0; index < partySize && !intoParty; ++index) {
        if (get_Slot(index).get_Stage_Bounds().contains(at)) {
            swap_Critter(static_cast<std::size_t>(index), who);
            intoParty = true;
        }
    }
    for (const node* block : grid->get_Children()) {
        if (!block->get_Stage_Bounds().contains(at))
            continue;
        const profile_critter* there =
            storageCritter[static_cast<std::size_t>(pages.get_First()) + grid->get_Depth(*block)];
        // The position is looked up by pointer, because released critters count here but not in
        // the grid. With A, a released B, and C, the grid has C at 1 while critterList has it at
        // 2.
        const auto& owned = currentProfile.critterList;
        const auto found = std::ranges::find(owned, there, &std::unique_ptr<profile_critter>::get);
        swap_Storage_Critter(static_cast<std::size_t>(found - owned.begin()), who);
        break;
    }
    // Dropping a member anywhere but on a slot takes it out of the party, also over the grid. For
    // somebody who was not in it this changes nothing.
    if (!intoParty)
        removeFromParty(who);
    reset_All();
}

void screen_Party_Select::swap_Critter(std::size_t slot, profile_critter& who) {
    auto& party = currentProfile.partyList;
    if (party[slot] == &who)
        return;
    // If the critter was already in the party, the two members change places: with A, B, C,
    // dropping C on the first slot gives A, B, A here and C, B, A after the next line. If it came
    // from home, nothing is replaced and the former member leaves.
    std::ranges::replace(party, &who, party[slot]);
    party[slot] = &who;
    // The list of owned critters follows, so that whoever goes into a slot also stands at the same
    // index there.
    swap_Storage_Critter(slot, who);
}

void screen_Party_Select::swap_Storage_Critter(std::size_t position, profile_critter& who) {
    auto& owned = currentProfile.critterList;
    // A slot can lie beyond the end of the list, as the fifth does for a player with three
    // critters. The order then stays as it is.
    if (position >= owned.size())
        return;
    const auto from = std::ranges::find(owned, &who, &std::unique_ptr<profile_critter>::get);
    owned[position]->saveInfo.posChange = true;
    who.saveInfo.posChange = true;
    // Only the owning pointers change places and the critters stay where they are in memory, so
    // the pointers in partyList remain valid. The critter has to be in the list, since the result
    // of the search is used without a test.
    std::swap(owned[position], *from);
}

void screen_Party_Select::removeFromParty(const profile_critter& who) {
    // The place becomes null and the others keep theirs. The cast serves only to compare with the
    // pointers of the list; the critter itself is not changed.
    std::ranges::replace(currentProfile.partyList, const_cast<profile_critter*>(&who),
                         static_cast<profile_critter*>(nullptr));
}

// --- leaving --------------------------------------------------------------------------------------------------------

void screen_Party_Select::go_Back() {
    // Without a screen to go to, this one stays.
    if (auto select = get_Level_Select_Screen(*this))
        change_Screen(*this, std::move(select));
}

void screen_Party_Select::start() {
    if (auto next = get_Level())
        change_Screen(*this, std::move(next));
}

std::unique_ptr<gameObj_Screen> screen_Party_Select::get_Level() {
    if (currentProfile.playingTrainingLevel)
        return get_Level_Screen(*this);
    // Only story levels prepare the party and begin with a scene, which is named after the level:
    // level 7 starts with "7_start".
    levelUtility::prepare_Party(currentProfile);
    return get_Movie_Scene(*this, std::to_string(currentProfile.currentPlayingLevel) + "_start");
}

// --- sorting --------------------------------------------------------------------------------------------------------

template <class value_of>
void screen_Party_Select::sort(value_of get_Value, bool descending) {
    auto& owned = currentProfile.critterList;
    // Any of them may move, so all are marked, without comparing old and new places.
    for (const auto& who : owned)
        who->saveInfo.posChange = true;
    // Of those who are equal the strongest comes first.
    std::ranges::stable_sort(owned, std::greater(), [](const auto& who) { return who->get_Level(); });
    // Being stable, this keeps the order by level among equals: two of the same name at levels 5
    // and 9 end up as 9, 5 in either direction. For descending order the two sides are exchanged;
    // negating the comparison instead would make equals count as smaller than each other, which
    // sorting does not allow.
    std::ranges::stable_sort(owned, [&](const auto& a, const auto& b) {
        return descending ? get_Value(*b) < get_Value(*a) : get_Value(*a) < get_Value(*b);
    });
    // Set before reset_All, whose advice depends on it. The party keeps its slots, since only the
    // list of owned critters is sorted.
    isSorted = true;
    reset_All();
}

void screen_Party_Select::sort_By_Num(bool descending) {
    sort([](const profile_critter& who) { return who.num; }, descending);
}

void screen_Party_Select::sort_By_Name(bool descending) {
    sort([](const profile_critter& who) -> const std::string& { return who.name; }, descending);
}

void screen_Party_Select::sort_By_Level(bool descending) {
    sort([](const profile_critter& who) { return who.get_Level(); }, descending);
}

void screen_Party_Select::sort_By_Rarity(int variant) {
    // The value is true or false, and descending order puts the true ones first. All others
    // follow, the strongest leading.
    sort([variant](const profile_critter& who) { return who.shiny == variant; }, true);
}

void screen_Party_Select::sort_By_Type(int type) {
    sort(
        [type](const profile_critter& who) {
            const std::vector<int>& types = who.get_Type_List();
            // Critters whose first type matches come first with 2, then those whose second does
            // with 1, then the rest with 0. The list of types may be empty or hold just one, so
            // its size is tested before each access.
            return !types.empty() && types[0] == type ? 2 : types.size() > 1 && types[1] == type ? 1 : 0;
        },
        true);
}

void screen_Party_Select::sort_By_Stat(stat which) {
    sort(
        [which](const profile_critter& who) {
            switch (which) {
            case STAT_HP:
                return who.base_HP;
            case STAT_ATTACK:
                return who.base_Attack;
            case STAT_DEFENSE:
                return who.base_Defense;
            case STAT_SPATTACK:
                return who.base_Special_Attack;
            case STAT_SPDEFENSE:
                return who.base_Special_Defense;
            case STAT_SPEED:
                return who.speed;
            }
            // Reached only by a value outside the listed ones. All critters are then equal, which
            // leaves them in order of level.
            return 0;
        },
        true);
}

/*
 * Offers a critter attacks to remember or to be taught, and points out one that is worth taking.
 * The two popups differ in their heading and in get_Moves; the rest is shared. refresh takes the
 * known attacks out of that list, works out the advice, fills the slots and chooses the first
 * entry of the page. learn hands the chosen attack to the critter or opens a further popup when
 * that does not succeed. Whatever changes the critter's attacks must end in refresh, which is what
 * changed_Move_Update does.
 */
#include "menus/popup_relearn.h"

#include "attacks/attack_utility.h"
#include "campaign/level_utility.h"
#include "catalogue/constants.h"
#include "catalogue/texts.h"
#include "catalogue/utilities.h"
#include "level/popups_learn_move.h"
#include "menus/screen_critter_select.h"
#include "platform/text_field.h"
#include "records/account.h"
#include "records/profile_critter.h"
#include "shell/hot_spots.h"

#include <algorithm>
#include <array>
#include <utility>

namespace {
/// Of equally strong attacks one of its user's own types is worth more: it hurts more, and that type is why the player
/// has taken it along. Normal is no reason, since nobody fears it.
std::pair<int, bool> get_Worth(const profile_critter& who, int move) {
    const int type = get_Attack_Type(move);
    // Pairs compare the strength first and the type only on a tie: 60 with its own type beats 60
    // without, but loses to 70 without.
    return {get_Attack_Strength(move), type != NORMAL && who.is_Type(type)};
}
} // namespace

// Goes from the needs of the level to plain strength. An attack that the level asks for comes
// first; if the critter already knows one of those asked for, there is no advice at all; only then
// does the strongest count. Without a story profile the level is left out, and without the critter
// data the answer is 0.
int find_Forgotten_Attack(const profile_critter& who) {
    if (!utilities::CRITTER_INFO_UTILITY)
        return 0;
    const std::vector<int> possible = utilities::CRITTER_INFO_UTILITY->relearn_Moves(who);
    const std::array known{who.move1, who.move2, who.move3, who.move4};
    const auto is_In = [](const auto& moves, int move) { return std::ranges::find(moves, move) != moves.end(); };
    if (const profile_story* const story = account::playerProfile) {
        if (levelUtility::is_Needed(who, *story))
            return 0;
        const party_rule rule = levelUtility::get_Party_Rule(*story);
        for (const asked_attack& one : rule.asks) {
            // The attack must be one it can relearn, not known yet and still missing for the
            // level. The first that fits wins, so the order of the asks matters.
            if (is_In(possible, one.number) && !is_In(known, one.number) && levelUtility::is_Missing(one, *story))
                return one.number;
        }
        // A stronger attack, once learned and lit, would take the place of what the level asks for.
        if (std::ranges::any_of(known, [&](int move) { return rule.asks_For(move); }))
            return 0;
    }
    const int strongest = std::ranges::max(known, {}, get_Attack_Strength);
    int best = 0;
    for (const int move : possible) {
        // Only a strictly stronger attack counts: if the best known one has 60, another of 60 is
        // never advised, whatever its type. Among candidates of equal worth the earlier stays. The
        // test of best keeps get_Worth from being asked about attack 0.
        if (get_Attack_Strength(move) > get_Attack_Strength(strongest) &&
            (!best || get_Worth(who, move) > get_Worth(who, best)))
            best = move;
    }
    return best;
}

popup_Relearn::popup_Relearn(profile_critter& whichCritter, screen_Critter_Select& owner)
    : screen_Popup(owner), who(whichCritter), checkScreen(owner) {}

void popup_Relearn::init() {
    screen_Popup::init();
    // The heading and the list come from virtual methods. In the constructor these calls would
    // still reach the base class, and popup_TM would say "Remember".
    get_Actual().get_Text("heading").text = get_Heading();
    refresh();
}

std::vector<int> popup_Relearn::get_Moves() const {
    return utilities::CRITTER_INFO_UTILITY ? utilities::CRITTER_INFO_UTILITY->relearn_Moves(who) : std::vector<int>();
}

// Keeps the order of the player's list and drops what this critter cannot be taught. Without the
// critter data nothing is teachable, so the result is empty.
std::vector<int> popup_TM::get_Moves() const {
    std::vector<learned_attack> teachable;
    if (utilities::CRITTER_INFO_UTILITY)
        teachable = utilities::CRITTER_INFO_UTILITY->get_Critter_Info(who, {.TM = true});
    std::vector<int> found;
    for (const int move : TMList) {
        const auto match = std::ranges::find(teachable, move, &learned_attack::atk);
        if (match == teachable.end())
            continue;
        found.push_back(move);
        // Struck off once found, so that a repeated number is not offered again: a list of 5, 9, 5
        // against teachable 5 and 7 gives just one 5.
        teachable.erase(match);
    }
    return found;
}

void popup_Relearn::refresh() {
    moves = get_Moves();
    // Known attacks go before anything is counted, so the pages and slots fit what is left.
    std::erase_if(moves, [this](int move) {
        return move == who.move1 || move == who.move2 || move == who.move3 || move == who.move4;
    });
    // This comes from the attacks it can remember, also in popup_TM, so it need not be in moves.
    // The hopping and the advice then simply find no match.
    advised = find_Forgotten_Attack(who);
    clip& actual = get_Actual();
    const int count = static_cast<int>(moves.size());
    // Learning an attack shortens the list: from 21 entries to 20, page 2 is gone and becomes 1.
    pages.page = std::min(pages.page, pages.get_Last(count));
    pages.show_Arrows(actual, count);
    for (int place = 0; place < TOTAL_PER_PAGE; ++place) {
        clip& slot = actual.get_Clip("attack_" + std::to_string(place + 1));
        const int index = pages.get_First() + place;
        slot.visible = index < count;
        if (slot.visible)
            slot.get_Clip("attack_name").stop_At(moves[static_cast<std::size_t>(index)]);
    }
    choose(count > 0 ? pages.get_First() : -1);
}

void popup_Relearn::run_Screen() {
    for (int place = 0; place < TOTAL_PER_PAGE; ++place) {
        const auto entry = static_cast<std::size_t>(pages.get_First() + place);
        // The size is tested before moves is read, since the last page may fill fewer than 20
        // slots. Empty slots are run as well, with false.
        hops[static_cast<std::size_t>(place)].run(get_Actual().get_Clip("attack_" + std::to_string(place + 1)),
                                                  advised > 0 && entry < moves.size() && moves[entry] == advised);
    }
}

// Takes an index into the whole list, while currentMove keeps the attack's number. With -1 the
// number is 0, which hides the description and the learn button and shows the "nothing" clip
// instead.
void popup_Relearn::choose(int entry) {
    currentMove = entry < 0 ? 0 : moves[static_cast<std::size_t>(entry)];
    clip& actual = get_Actual();
    for (const char* part : {"attack_name", "attack_description"}) {
        actual.get_Clip(part).visible = currentMove > 0;
        actual.get_Clip(part).stop_At(std::max(1, currentMove));
    }
    for (int index = pages.get_First(); index < pages.get_End(static_cast<int>(moves.size())); ++index)
        actual.get_Clip("attack_" + std::to_string(index - pages.get_First() + 1)).stop_At(index == entry ? 2 : 1);
    actual.get_Clip("relearn_butt").visible = currentMove > 0;
    actual.get_Text("advice").text = get_Advice();
    actual.get_Clip("places").visible = currentMove > 0;
    actual.get_Clip("nothing").visible = currentMove == 0;
}

/// The first attack of a page is always chosen, and the large button would teach it.
std::string popup_Relearn::get_Advice() const {
    // No hint is needed when the advised attack is not on offer or is already the chosen one.
    const auto named = std::ranges::find(moves, advised);
    if (named == moves.end() || advised == currentMove)
        return "";
    // Index 23 gives 23 / 20 + 1, so page 2.
    const auto page = (named - moves.begin()) / TOTAL_PER_PAGE + 1;
    return get_Attack_Text(advised).name +
           (page == pages.page ? " hops: click it first!" : " is on page " + std::to_string(page) + ".");
}

void popup_Relearn::mouse_Up_Screen(const mouse_event& event) {
    static constexpr hot_spot<popup_Relearn> spots[] = {
        {"done_butt", &popup_Relearn::close},
        {"relearn_butt", &popup_Relearn::learn},
    };
    // The click that puts away what has just been learned must not teach the next attack.
    if (!take_Press())
        return;
    const clip& actual = get_Actual();
    if (click_Hot_Spots(*this, actual, event, spots))
        return;
    if (pages.click(actual, event))
        refresh();
    else if (const int entry = pages.find_Clicked(actual, event, "attack_"); entry >= 0)
        choose(entry);
}

void popup_Relearn::learn() {
    // refresh chooses another entry and so changes currentMove, but the popup after it must still
    // name the attack just learned.
    const int move = currentMove;
    const std::string& name = get_Attack_Text(move).name;
    // Only a result above 0 counts as learned; otherwise the list stays as it is and the next
    // popup takes over.
    if (who.add_Attack(move) > 0) {
        refresh();
        add_Popup(std::make_unique<popups_Learned_New_Move>(name, who, *this));
    } else {
        add_Popup(std::make_unique<popups_Trying_New_Move>(name, move, nullptr, who, *this));
    }
}

void popup_Relearn::show_Replace_Move(critter* whoFights, profile_critter& record, int attack) {
    add_Popup(std::make_unique<popups_Replace_Move>(attack, whoFights, record, *this));
}

void popup_Relearn::close() {
    remove_Me();
    checkScreen.show_Changes();
}

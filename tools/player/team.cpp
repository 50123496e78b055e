#include "team.h"

#include "attacks/attack_utility.h"
#include "battle/critter.h"
#include "campaign/level_utility.h"
#include "catalogue/constants.h"
#include "catalogue/texts.h"
#include "catalogue/utilities.h"
#include "menus/popup_relearn.h"
#include "platform/data_file.h"
#include "records/account.h"
#include "records/profile_critter.h"
#include "shell/rndm.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <iterator>
#include <utility>

namespace {

std::vector<int> get_Possible(const profile_critter& who) {
    std::vector<int> all = utilities::CRITTER_INFO_UTILITY->relearn_Moves(who);
    for (int slot = 1; slot <= 4; ++slot) {
        if (const int own = who.get_Move(slot); own != 0 && std::ranges::find(all, own) == all.end())
            all.push_back(own);
    }
    return all;
}

struct plan {
    profile_critter* who;
    std::vector<int> moves;
    double damage = 0;
    double pace = 1;
    /// What it can do beyond that with an attack that hurts friends as well: one may use such.
    double wild = 0;
};

plan make_Plan(profile_critter& who, const memory& known, const attack_experience& attacks) {
    plan made{&who, {}};
    std::vector<int> possible = get_Possible(who);
    const auto take = [&](auto rate) {
        int best = 0;
        double most = 0;
        for (const int one : possible) {
            const double worth = rate(one);
            if (worth > most) {
                most = worth;
                best = one;
            }
        }
        if (best != 0) {
            made.moves.push_back(best);
            std::erase(possible, best);
        }
        return most;
    };
    const auto pace_Of = [&](int one) {
        const auto found = attacks.find(one);
        return found == attacks.end() ? 1 : found->second.pace;
    };
    const double crowd = known.is_Duel() ? 1 : known.crowd;
    const auto hurts_Friends = [&](int one) {
        const auto found = attacks.find(one);
        return found != attacks.end() && found->second.hurtsFriends;
    };
    for (const int one : possible) {
        if (hurts_Friends(one))
            made.wild = std::max(made.wild, rate_Attack(who, one, known.types, attacks, crowd));
    }
    made.damage =
        take([&](int one) { return hurts_Friends(one) ? 0 : rate_Attack(who, one, known.types, attacks, crowd); });
    // The tall ones cannot get out of the way of what bosses throw.
    if (known.is_Duel() && who.base_Height > 1.8)
        made.damage *= 0.6;
    if (made.wild > 0)
        take([&](int one) { return hurts_Friends(one) ? rate_Attack(who, one, known.types, attacks, crowd) : 0; });
    const double slowed = take([&](int one) { return std::max(0.0, clearlySlower - pace_Of(one)); });
    if (slowed > 0)
        made.pace = clearlySlower - slowed;
    // Others for the day when their type is the better one.
    while (made.moves.size() < 4 && !possible.empty()) {
        const auto isNew = [&](int one) {
            const auto found = attacks.find(one);
            return found != attacks.end() && std::ranges::none_of(made.moves, [&](int had) {
                       const auto other = attacks.find(had);
                       return other != attacks.end() && other->second.type == found->second.type &&
                              other->second.damage > 0;
                   });
        };
        if (take([&](int one) { return isNew(one) ? rate_Attack(who, one, {}, attacks) : 0; }) <= 0 &&
            take([&](int one) { return rate_Attack(who, one, {}, attacks); }) <= 0)
            break;
    }
    return made;
}

void teach(const plan& what) {
    profile_critter& who = *what.who;
    for (int slot = 1; slot <= 4; ++slot)
        who.get_Move(slot) = slot <= std::ssize(what.moves) ? what.moves[static_cast<std::size_t>(slot - 1)] : 0;
    who.moveSelected = 1;
    who.saveInfo.needMoves = true;
}

/// Lights an attack, which takes the place of the weakest one if it is not known.
void use_Attack(profile_critter& who, int attack) {
    int place = 1;
    for (int slot = 1; slot <= 4 && who.get_Move(place) != attack; ++slot) {
        if (who.get_Move(slot) == attack ||
            get_Attack_Strength(who.get_Move(slot)) < get_Attack_Strength(who.get_Move(place)))
            place = slot;
    }
    who.get_Move(place) = attack;
    who.moveSelected = place;
}

/// The end of a level speaks of the next one.
bool is_Named_Before(int level, int attack) {
    const std::string scene = level == 19 ? "temp" : std::to_string(level - 1) + "_end";
    const std::string said = read_Asset("art/scenes/cutscene_" + scene + ".svg");
    return said.find(get_Attack_Text(attack).name) != std::string::npos;
}

/// What the level asks some to remember, as far as it has been said: all of it after a defeat.
std::vector<asked_attack> get_Asked(const profile_story& story, int defeats) {
    std::vector<asked_attack> asked;
    for (const asked_attack& one : levelUtility::get_Party_Rule(story).asks) {
        if (one.friends > 0 && (defeats > 0 || is_Named_Before(story.get_Story_Level(), one.number)))
            asked.push_back(one);
    }
    return asked;
}

/// The first one of these attacks for which friends are still looked for, one fewer from now on; else 0.
int take_Asked(const std::vector<int>& attacks, std::vector<asked_attack>& asked) {
    for (asked_attack& one : asked) {
        if (one.friends > 0 && std::ranges::find(attacks, one.number) != attacks.end()) {
            --one.friends;
            return one.number;
        }
    }
    return 0;
}

/// By its description.
int find_Slowing_Attack(const std::vector<int>& attacks) {
    const auto found = std::ranges::find_if(attacks, [](int one) {
        return get_Attack_Text(one).description.find("everybody in reach: lowers speed") != std::string::npos;
    });
    return found == attacks.end() ? 0 : *found;
}

int find_Feared_Attack(const std::vector<int>& attacks, int level) {
    int best = 0;
    for (const int one : attacks) {
        if (is_Feared(one, level) && get_Attack_Strength(one) > std::max(1, get_Attack_Strength(best)))
            best = one;
    }
    return best;
}

/// Sort by Type finds them.
bool has_Feared_Type(const profile_critter& who, int level) {
    return std::ranges::any_of(who.get_Type_List(), [=](int type) { return is_Feared_Type(type, level); });
}

/// How many shall slow everybody down on the beach: "Click attacks that hurt and make them slow, ..."
int count_Slowing(int level) {
    return level == 6 ? 4 : 0;
}

/// The number beside the name is all that somebody new goes by, until the beach: its scene speaks of slowing, and the
/// one before of leaves and lightning. From then on whoever can do what a level fears is worth more.
void choose_Party(profile_story& story, std::size_t first, int size, int level, int defeats) {
    std::vector<profile_critter*> all;
    for (const auto& one : story.critterList) {
        if (!one->released)
            all.push_back(one.get());
    }
    // Whoever goes alone, or almost, has to be strong.
    const bool wantsFists = level == 10 && defeats > 0; // "Fists dent the tin one, ..."
    const double worth = size < 4 && !wantsFists ? 1.15 : 2;
    std::ranges::stable_sort(all, std::greater(), [=](const profile_critter* one) {
        return one->get_Level(true) * (level > 6 && has_Feared_Type(*one, level) ? worth : 1);
    });
    const auto take_Who_Remembers = [&](std::string_view species) {
        std::vector<asked_attack> asked = get_Asked(story, defeats);
        std::ranges::stable_partition(all, [&](const profile_critter* one) {
            return one->get_Own_Name().starts_with(species) && take_Asked(get_Possible(*one), asked) != 0;
        });
    };
    take_Who_Remembers("");
    if (level == 19) // "Take three Wharfskips from here: two who remember ..."
        take_Who_Remembers("Wharfskip");
    if (level == 14) // "Now it gets steep: bring your Cinderpits again, ..."
        std::ranges::stable_partition(all, [](const auto* one) { return one->get_Own_Name() == "Cinderpit"; });
    // "Take your oldest friend along: it grows up on the way."
    if (level == 11)
        std::ranges::stable_partition(all, [&story](const auto* one) { return one == story.critterList[0].get(); });
    if (level == 17) { // "Next bring Fire, Water, Ice if you have any, ..."
        std::array left{FIRE, WATER, ICE};
        std::ranges::stable_partition(all, [&left](const profile_critter* one) {
            const auto served = std::ranges::find_if(left, [one](int type) { return type && one->is_Type(type); });
            return served != left.end() && std::exchange(*served, {});
        });
    }
    if (int left = count_Slowing(level)) {
        // Those of both kinds first.
        std::ranges::stable_partition(all, [=](const auto* one) { return has_Feared_Type(*one, level); });
        std::ranges::stable_partition(all, [&left](const profile_critter* one) {
            return left > 0 && find_Slowing_Attack(get_Possible(*one)) && left-- > 0;
        });
    }
    all.resize(std::min(all.size(), static_cast<std::size_t>(size)));
    story.reset_Party_List();
    std::ranges::copy(all, story.partyList.begin() + static_cast<std::ptrdiff_t>(first));
}

/// The party screen names who could remember what. Then everybody lights what the scenes and lessons ask for.
void remember_Attacks(const profile_story& story, int level, int defeats) {
    int slowing = count_Slowing(level);
    std::vector<asked_attack> asked = get_Asked(story, defeats);
    for (profile_critter* who : story.partyList) {
        if (!who)
            continue;
        if (const int named = find_Forgotten_Attack(*who))
            use_Attack(*who, named);
        const std::vector<int> known{who->move1, who->move2, who->move3, who->move4};
        if (const int best = find_Feared_Attack(known, level))
            use_Attack(*who, best);
        if (const int named = take_Asked(known, asked))
            use_Attack(*who, named);
        if (const int slow = slowing > 0 ? find_Slowing_Attack(known) : 0) {
            use_Attack(*who, slow);
            --slowing;
        }
    }
}

} // namespace

bool is_Feared_Type(int type, int level) {
    static constexpr struct {
        int level;
        int types[2];
    } all[] = {
        {6, {GRASS, ELECTRIC}},  // "The sea fears leaves and lightning. Bring both!"
        {7, {ROCK, ELECTRIC}},   // "Take stones and lightning!"
        {8, {WATER, GROUND}},    // "Earth and water put out what burns."
        {9, {STEEL, FIGHT}},     // "Iron and fists crack ice and stone alike."
        {10, {FIGHT, PHYSIC}},   // "For round three take fists or mind tricks ..."
        {11, {ICE, ELECTRIC}},   // "Small wings hum there, and those fear frost and lightning."
        {13, {WATER, GROUND}},   // "Whoever knows attacks of water or earth: light those!"
        {18, {GRASS, ELECTRIC}}, // "It fears leaves, lightning, and four ..."
        {19, {WATER}},           // "Take three Wharfskips ..."
    };
    return std::ranges::any_of(all, [=](const auto& row) {
        return row.level == level && std::ranges::find(row.types, type) != std::end(row.types);
    });
}

bool is_Feared(int attack, int level) {
    return is_Feared_Type(get_Attack_Type(attack), level);
}

void choose_Team(profile_story& story, const style& how, const memory& known, const attack_experience& attacks,
                 const std::vector<profile_critter*>& regulars, bool isPractice) {
    const int level = story.get_Story_Level();
    const party_rule rule = levelUtility::get_Party_Rule(story);
    const int size = rule.size - rule.staysHome;
    const auto first = static_cast<std::size_t>(rule.staysHome);
    if (how.isBeginner) {
        // The party screen speaks of the story that is played.
        account::playerProfile = &story;
        choose_Party(story, first, size, level, known.tries);
        remember_Attacks(story, level, known.tries);
        return;
    }
    std::vector<plan> all;
    for (const auto& one : story.critterList) {
        if (!one->released)
            all.push_back(make_Plan(*one, known, attacks));
    }
    // Nobody judges quite right, and after a defeat others get their chance.
    for (plan& one : all) {
        one.damage *= Rndm::Float(0.85, 1.15);
        if (known.tries > 0 && std::ranges::find(known.bestParty, one.who) != known.bestParty.end())
            one.damage *= Rndm::boolean(0.8) ? 1.5 : 1;
        // People stay with those whom they know.
        if (std::ranges::find(regulars, one.who) != regulars.end())
            one.damage *= 1.35;
    }
    std::ranges::sort(all, std::greater(), &plan::damage);
    if (isPractice && all.size() > 7) {
        // Who is far ahead of the others rests, so that they catch up.
        std::vector<int> levels;
        for (std::size_t i = 0; i < 6; ++i)
            levels.push_back(all[i].who->get_Level(true));
        std::ranges::sort(levels);
        const int middle = levels[2];
        for (plan& one : all)
            one.damage *= one.who->get_Level(true) > middle + 6 ? 0.01 : 1;
        std::ranges::sort(all, std::greater(), &plan::damage);
    }
    std::vector<plan> team;
    // Whoever slows down must live long enough to matter, but need not be strong.
    for (int i = 0; i < how.controllers && size > 2 && !known.is_Duel(); ++i) {
        const auto best = std::ranges::min_element(all, {}, [](const plan& one) { return one.pace; });
        if (best == all.end() || best->pace > 0.75)
            break;
        team.push_back(*best);
        all.erase(best);
    }
    // Whoever is to deal with a standing boss has to be good at that.
    for (int i = 0; i < how.hunters; ++i) {
        const auto duel = [&](const plan& one) {
            double best = 0;
            for (const int move : get_Possible(*one.who))
                best = std::max(best, rate_Attack(*one.who, move, known.types, attacks, 1));
            return best;
        };
        const auto best = std::ranges::max_element(all, {}, duel);
        if (best == all.end())
            break;
        plan hunter = *best;
        all.erase(best);
        // It takes along what serves there.
        const std::vector<int> possible = get_Possible(*hunter.who);
        const auto bestMove = std::ranges::max_element(
            possible, {}, [&](int move) { return rate_Attack(*hunter.who, move, known.types, attacks, 1); });
        std::erase(hunter.moves, *bestMove);
        hunter.moves.insert(hunter.moves.begin(), *bestMove);
        hunter.moves.resize(std::min<std::size_t>(hunter.moves.size(), 4));
        team.push_back(hunter);
    }
    // One of a kind is enough, unless there is nobody else.
    const auto count_Kind = [&](const plan& one) {
        return std::ranges::count_if(team, [&](const plan& other) { return other.who->num == one.who->num; });
    };
    const auto get_Worth = [&](const plan& one) {
        const bool isFirst = std::ranges::none_of(team, [](const plan& other) { return other.wild > other.damage; });
        return (isFirst ? std::max(one.damage, one.wild * 0.7) : one.damage) * std::pow(0.75, count_Kind(one));
    };
    while (std::ssize(team) < size && !all.empty()) {
        const auto best = std::ranges::max_element(all, {}, get_Worth);
        team.push_back(*best);
        all.erase(best);
    }
    story.reset_Party_List();
    for (std::size_t i = 0; i < team.size(); ++i) {
        teach(team[i]);
        story.partyList[first + i] = team[i].who;
    }
}

void tidy_Storage(profile_story& story, const attack_experience& attacks) {
    constexpr std::size_t most = 45;
    std::vector<std::pair<double, profile_critter*>> all;
    for (const auto& one : story.critterList) {
        if (one->released)
            continue;
        const plan best = make_Plan(*one, {}, attacks);
        double duel = 0;
        for (const int move : get_Possible(*one))
            duel = std::max(duel, rate_Attack(*one, move, {}, attacks, 1));
        all.push_back({(best.damage + duel) * (1 + 2 * (1 - best.pace)) * (one->shiny > 0 ? 1.5 : 1), one.get()});
    }
    std::ranges::stable_sort(all, std::greater(), &std::pair<double, profile_critter*>::first);
    for (std::size_t i = most; i < all.size(); ++i)
        all[i].second->release();
    story.successful_Save();
}

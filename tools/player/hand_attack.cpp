/*
 * Decides which attack each party critter uses, whom it aims at and which wild ones are caught.
 * All of it rests on rate_Attack, which turns a known attack, its user and the foes into one
 * number that is good for comparing only. For attacks in play it is fed with the foes in reach,
 * for catches with no foes at all, so that a critter is judged by itself. The choices in play use
 * the foes that look has copied, so they have to run after that.
 */
#include "catalogue/utilities.h"
#include "hand.h"

#include <functional>

void hand::choose_Attacks() {
    // The party critter that slows best does so, as long as there is somebody to be slowed.
    int left = 3;
    // Each one's pace is the lowest among its known attacks, or 1 if none slows. The stable sort
    // keeps equals in their order, so the same ones are chosen look after look.
    std::vector<std::pair<double, critter_Tower*>> slowest;
    for (critter_Tower* who : get_Ready()) {
        double pace = 1;
        for (int slot = 1; slot <= 4; ++slot) {
            if (const auto one = attacks.find(who->myProfile.get_Move(slot)); one != attacks.end())
                pace = std::min(pace, one->second.pace);
        }
        slowest.push_back({pace, who});
    }
    std::ranges::stable_sort(slowest, {}, &std::pair<double, critter_Tower*>::first);
    int place = 0;
    // Places are counted for everybody, also for those who are not in play, so somebody further
    // down doesn't move up to slowing in their stead.
    for (const auto& [pace, who] : slowest) {
        // Somebody else has to do the damage.
        const bool controls =
            place++ < how.controllers && std::ssize(slowest) > 1 && pace < clearlySlower && !known.is_Duel();
        if (!who->inPlay || left <= 0)
            continue;
        // Foes in reach, counted by their types. These counts are the weights with which
        // rate_Attack averages the effectiveness.
        std::map<std::vector<int>, double> near;
        int free = 0;
        int walkers = 0;
        for (const critter* foe : foes) {
            if (strikes_Boss_Only(who) && !foe->is_Still())
                continue;
            if (foe->is_There() && who->currentSpot && reaches(*who->currentSpot, *foe)) {
                near[get_Look(*foe)] += 1;
                walkers += !foe->is_Still();
                free += !is_Slowed(*foe) && !foe->is_Still();
            }
        }
        if (near.empty())
            continue;
        // Ten foes on the field and three walkers in reach give 0.5 * (10 + 12) = 11. With only
        // standing foes in reach it is 1, and then the damage to a single foe alone counts.
        const double crowd = walkers == 0 ? 1 : 0.5 * (static_cast<double>(foes.size()) + 4 * walkers);
        int wanted = 0;
        double most = 0;
        for (int slot = 1; slot <= 4; ++slot) {
            const int number = who->myProfile.get_Move(slot);
            const auto one = attacks.find(number);
            if (number == 0 || one == attacks.end())
                continue;
            double worth = rate_Attack(who->myProfile, number, near, attacks, crowd);
            if (one->second.hurtsFriends)
                worth *= get_Patience(*who);
            // Replaces the damage altogether while a walker in reach is still unslowed: a pace of
            // 0.4 gives 60000, a pace of 1 gives 0. Once all are slowed, damage decides again.
            if (controls && free > 0)
                worth = 100000 * (1 - one->second.pace);
            if (worth > most) {
                most = worth;
                wanted = slot;
            }
        }
        if (wanted == 0 || wanted == who->myProfile.moveSelected)
            continue;
        const int used = who->myProfile.get_Move(who->myProfile.moveSelected);
        double now = rate_Attack(who->myProfile, used, near, attacks, crowd);
        if (const auto one = attacks.find(used); one != attacks.end() && one->second.hurtsFriends)
            now *= get_Patience(*who);
        // Without this margin two attacks of nearly the same worth would take turns and eat up the
        // three switches: if the present one rates 100, another needs 120. Whoever slows has to
        // change at once, so it doesn't hold there.
        if (!controls && most < now * 1.2)
            continue;
        const auto at = std::ranges::find(story.partyList, &who->myProfile);
        if (at == story.partyList.end())
            continue;
        // The digit picks the critter by its place in the party, the letter its attack: the first
        // one's third attack is 1, then C.
        key(static_cast<int>('1' + (at - story.partyList.begin())));
        key("ZXCV"[wanted - 1]);
        ++out.switches;
        --left;
    }
}

// An attack that hurts friends keeps a twentieth of its worth, 5 instead of 100, as soon as
// another one in play is below half its life or uses such an attack already. The user's own life
// doesn't matter here.
double hand::get_Patience(const critter_Tower& user) const {
    for (const critter_Tower* who : get_Ready()) {
        const auto uses = attacks.find(who->myProfile.get_Move(who->myProfile.moveSelected));
        if (who != &user && who->inPlay &&
            (who->get_Life_Share() < 0.5 || (uses != attacks.end() && uses->second.hurtsFriends)))
            return 0.05;
    }
    return 1;
}

void hand::choose_Targets() {
    constexpr int candyFirst = 8;
    for (critter_Tower* who : get_Ready()) {
        // Whoever came first stands there still.
        const int wanted = strikes_Boss_Only(who) ? 1 : candyFirst;
        if (who->inPlay && who->myProfile.targetingType != wanted) {
            // Set in the profile without a key, but counted as a switch, so that it costs hand
            // time as well.
            who->myProfile.targetingType = wanted;
            who->myProfile.saveInfo.needTarget = true;
            ++out.switches;
        }
    }
}

void hand::catch_Some() {
    critter* best = nullptr;
    double most = 0;
    // With 60 critters kept, nothing more is caught, not even a shiny one. Released ones take no
    // room.
    const auto room = std::ranges::count_if(story.critterList, [](const auto& one) { return !one->released; }) < 60;
    if (!room)
        return;
    for (critter* foe : foes) {
        if (!foe->alive || !foe->inPlay || !foe->weakened || !foe->myProfile.canCapture)
            continue;
        double worth = 0;
        if (foe->myProfile.shiny > 0)
            worth = 2000;
        else if (foe->myCandy)
            worth = 1000;
        else
            worth = get_Wish(foe->myProfile);
        // Starting from 0, this passes over all that get_Wish turns down. Among equals the first
        // in the list wins.
        if (worth > most) {
            most = worth;
            best = foe;
        }
    }
    if (!best)
        return;
    ++out.catches;
    level->capture_Critter(*best);
}

// The best attack for a crowd and the best for a single foe are added, and they may be two
// different ones. Whoever is good at both beats a specialist.
double hand::get_Worth(const profile_critter& who) const {
    double crowd = 0;
    double duel = 0;
    for (const int one : utilities::CRITTER_INFO_UTILITY->relearn_Moves(who)) {
        crowd = std::max(crowd, rate_Attack(who, one, {}, attacks));
        duel = std::max(duel, rate_Attack(who, one, {}, attacks, 1));
    }
    return crowd + duel;
}

double hand::get_Wish(const profile_critter& wild) const {
    int same = 0;
    std::vector<double> owned;
    for (const auto& one : story.critterList) {
        if (one->released)
            continue;
        // For a wild one at level 20, those of its kind from level 17 up count. Two of them are
        // enough to want no more.
        same += one->num == wild.num && one->get_Level(true) >= wild.get_Level(true) - 3;
        owned.push_back(get_Worth(*one));
    }
    if (same > 1)
        return 0;
    std::ranges::sort(owned, std::greater());
    // The sixth best is the one a newcomer has to beat. With fewer than six this is 0, so anybody
    // who can do some damage is welcome.
    const double sixth = owned.size() < 6 ? 0 : owned[5];
    const double worth = get_Worth(wild);
    // If the sixth is worth 100, 104 gives 0 and 106 gives 107.
    return worth > sixth * 1.05 ? 1 + worth : 0;
}

// An unknown attack is worth 0, so it never wins a comparison that asks for more.
double rate_Attack(const profile_critter& who, int number, const std::map<std::vector<int>, double>& foes,
                   const attack_experience& attacks, double crowd) {
    const auto found = attacks.find(number);
    if (found == attacks.end())
        return 0;
    const known_attack& with = found->second;
    double sum = 0;
    double all = 0;
    for (const auto& [types, count] : foes) {
        sum += count * get_Effectiveness(with.type, types);
        all += count;
    }
    // Three foes at double effect and one at half give 6.5 / 4 = 1.625. Without foes the types
    // don't matter.
    const double factor = all > 0 ? sum / all : 1;
    const int level = who.get_Level(true);
    const double base = with.special ? who.base_Special_Attack : who.base_Attack;
    // Scaled to be 1 for a base of 80 at level 50: (80 + 5) / 85 * 22 / 22.
    const double growth = (base * 2 * level / 100 + 5) / 85 * (2.0 * level / 5 + 2) / 22;
    // Slides from a single foe to a full crowd: 1 gives 0, 11 gives 0.67, and from 16 on it stays
    // 1.
    const double share = std::clamp((crowd - 1) / 15, 0.0, 1.0);
    // Nobody likes to hurt himself for it.
    const double health = with.cost > 0.05 ? 0.3 : 1;
    // With 10 damage to one foe, 40 to a crowd and a share of 0.5, the middle part is 25 before
    // the other factors.
    return health * (with.damageOne + share * (with.damage - with.damageOne)) * factor *
           (who.is_Type(with.type) ? 1.5 : 1) * growth;
}

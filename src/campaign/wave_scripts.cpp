/*
 * Turns the rows of a script into critters on the field. make_Wave picks one of three waves:
 * groups in order, a boss with growing turns, or a trial of swarms. Each call of do_Wave sends
 * what is due and sets currentSetTime for the next call, while reports of fallen or caught
 * critters release waiting groups, guards or the boss. All three send through the same method and
 * make their critters from the same recipes. The script is kept by reference, so its tables must
 * outlive the wave.
 */
#include "campaign/wave_scripts.h"

#include "battle/critter.h"
#include "campaign/wave_rows.h"
#include "catalogue/constants.h"
#include "catalogue/formulas.h"
#include "catalogue/utilities.h"
#include "level/wave.h"
#include "records/profile_critter.h"
#include "shell/rndm.h"

#include <algorithm>
#include <numeric>
#include <string>

namespace {

/// A wild one from a draw that has no row of its own.
constexpr enemy_row wild = {.who = drawn, .life = 10, .roams = true, .startMoves = true};

/// Sends the groups of a row one after the other.
class row_Wave : public wave {
public:
    row_Wave(_waves_enabled& level, const script_row& script) : wave(level), row(script) {}

    // A last group with wave 5 that comes 3 times gives 7. There has to be at least one group.
    int get_Total_Waves() const override { return row.groups.back().wave + row.groups.back().waves - 1; }

    void defeated_Critter(const profile_critter& who) override {
        // The address is only compared, never followed, so it doesn't matter whether that profile
        // still exists.
        if (&who == awaited) {
            awaited = nullptr;
            go_On();
        }
        count_Guard(who);
    }
    void capture_Critter(const profile_critter& who) override { count_Guard(who); }

protected:
    // A call normally sends one critter, or two with a besidePath. For a count of 3, every 100 and
    // then 200, the times set are 100, 100 and 200. The loop goes round again only for a group
    // that follows at once.
    void do_Wave() override {
        while (true) {
            const group_row& now = row.groups[group];
            // The second, fourth and further even repeats take the other path.
            const bool isOther = now.otherPath && repeat % 2 == 1;
            send(now, isOther ? now.otherPath : now.path);
            if (now.besidePath)
                send(now, now.besidePath);
            if (++turn < now.count) {
                currentSetTime = now.every;
                return;
            }
            turn = 0;
            // A `then` of 0 means the usual distance, which is why coming at once needs a number
            // of its own.
            pause = now.then != 0 ? now.then : now.every;
            if (++repeat == now.waves) {
                repeat = 0;
                ++group;
            }
            if (group == row.groups.size()) {
                wave_Finished();
                return;
            }
            // `now` still refers to the group just sent, though `group` may have moved on. No time
            // is set here; the fall of the awaited one does that through go_On. With a besidePath,
            // that is the one sent there, as it went last.
            if (now.waits) {
                awaited = lastSent;
                return;
            }
            // For a group that comes together with this one, go_On is passed over, so the wave
            // shown stays until the next pause.
            if (pause != together) {
                go_On();
                return;
            }
        }
    }

    /// Puts one of a group on the field.
    critter* send(const group_row& now, const std::string& path) {
        // The time of such a group passes with nobody on the field, and lastSent keeps the one
        // before.
        if (now.who == nobody)
            return nullptr;
        auto made = create_Critter_Profile(now.who == drawn ? draw(row.draw) : now.who);
        // Taken before the move, after which `made` is empty.
        lastSent = made.get();
        if (now.isFriend)
            return myParent.add_Friendly_Critter_on_Path(std::move(made), path, 0, now.scale);
        return myParent.add_Enemy_Critter(std::move(made), now.scale, path);
    }

    static int draw(std::span<const draw_row> from) {
        const int whole =
            std::accumulate(from.begin(), from.end(), 0, [](int sum, const draw_row& one) { return sum + one.chance; });
        // The upper limit is exclusive. With chances 35, 35, 15 and 15, a roll of 50 leaves 15
        // after the first row and -20 after the second, so the second is chosen. The draw must not
        // be empty.
        int left = Rndm::integer(1, whole + 1);
        return std::ranges::find_if(from, [&](const draw_row& one) { return (left -= one.chance) <= 0; })->species;
    }

    std::unique_ptr<profile_critter> get_Critter_Profile(int who, int, int) override {
        const auto found = std::ranges::find(row.enemies, who, &enemy_row::who);
        // A drawn species without a row gets the wild recipe. A row may also name a species of its
        // own, so that one script can hold two different enemies of the same species.
        const enemy_row& recipe = found != row.enemies.end() ? *found : wild;
        auto made = std::make_unique<profile_critter>();
        made->num = recipe.species != 0 ? recipe.species : who;
        // Both ends are included. A level in the recipe takes precedence over this one.
        const int level = row.highest != 0 ? Rndm::integer(row.lowest, row.highest + 1) : 0;
        // The starting moves are chosen while `num` is still the species sent; the change and the
        // evolution below may replace it, but the moves remain.
        if (recipe.startMoves)
            get_Starting_Moves(*made);
        for (int slot = 1; slot <= 4 && !recipe.startMoves; ++slot)
            made->get_Move(slot) = recipe.moves[static_cast<std::size_t>(slot - 1)];
        made->set_Level(recipe.level != 0 ? recipe.level : level);
        if (row.change)
            made->num = row.change(made->num);
        if (row.evolves)
            get_Evolution(*made);
        made->moveSelected = recipe.selected;
        made->abilitySelected = recipe.ability;
        set_Manners(*made, recipe);
        if (recipe.element != 0)
            Set_Element(*made, recipe.element);

        // Asked for once `num` is final; gender, HP and speed are worked out from the result, so
        // this can't move below them.
        utilities::CRITTER_INFO_UTILITY->get_Critter_Info(*made,
                                                          {.abilities = true, .nameCost = true, .heldItem = true});
        made->gender = utilities::CRITTER_INFO_UTILITY->get_Gender(made->boyChance);
        // A base of 30 with life 4 becomes 120. Speed is halved unless the recipe says otherwise.
        made->base_HP = to_Int(made->base_HP * recipe.life);
        made->speed = to_Int(made->speed * recipe.speed);
        made->reward = 0;
        if (recipe.playerElement)
            Set_Element(*made, get_Trainer_Specific_Elemental());
        else
            get_Value(*made);
        return made;
    }

    const script_row& row;

private:
    static void set_Manners(profile_critter& made, const enemy_row& recipe) {
        made.canCapture = recipe.canCapture;
        made.stayInPlace = recipe.stays;
        made.freeRoam = recipe.roams;
        // One word in the recipe sets all three: it attacks towers, among friends only those that
        // are not towers, and passes candies by.
        made.canAttackTowers = made.onlyAttackNonTowerFriendly = made.ignoreCandy = recipe.hunts;
        made.runAway = !recipe.neverLeaves;
        made.cantConfuse = recipe.cantConfuse;
        made.takeNoDamage = recipe.takesOne;
        made.canHitMeFromAnyRange = recipe.isInSight;
        // The array has eight fixed places, and 0 marks an unused one: 3, 5 and six zeros add just
        // 3 and 5.
        std::ranges::copy_if(recipe.fromSpots, std::back_inserter(made.canHitMeFromAnyRangeInTheseSpots),
                             [](int spot) { return spot != 0; });
    }

    /// The next group is due after the pause, and its wave is shown.
    void go_On() {
        // Needs group and repeat to be moved on already: wave 4 at repeat 2 is shown as 6. Several
        // groups of one wave announce it only once.
        if (const int next = row.groups[group].wave + repeat; next != currentWave)
            update_Wave(next);
        currentSetTime = pause;
    }

    /// New guards come when all four have gone, but not for ever.
    void count_Guard(const profile_critter& who) {
        // The fourth guard gone brings one from each group that names the guard, whatever its
        // count, and after 11 such rounds none follow. The number is compared both with the
        // species and with `who`, so these must be the same for guards.
        constexpr int four = 4;
        constexpr int most = 11;
        if (row.guards == 0 || who.num != row.guards || ++guardsGone < four || guardRounds == most)
            return;
        guardsGone = 0;
        ++guardRounds;
        for (const group_row& one : row.groups) {
            if (one.who == row.guards)
                send(one, one.path);
        }
    }

    // Equals the number of groups once the last is sent; do_Wave must not be called after that.
    std::size_t group = 0;
    /// How many waves of the group have been sent.
    int repeat = 0;
    // Kept because an awaited critter may fall long after its group was sent.
    int pause = 0;
    const profile_critter* lastSent = nullptr;
    const profile_critter* awaited = nullptr;
    int guardsGone = 0;
    int guardRounds = 0;
};

/// A boss who holds the field while others come in turns, more of them each time round. Only its fall ends them.
class boss_Wave : public row_Wave {
public:
    using row_Wave::row_Wave;

    // Wave 1 is the boss, wave 2 all the turns, and wave 3 whoever comes last, if anybody does.
    int get_Total_Waves() const override { return row.last == nobody ? 2 : 3; }

    void defeated_Critter(const profile_critter& who) override {
        // Told by species, and only the first fall counts.
        if (who.num != row.boss || bossGone)
            return;
        bossGone = true;
        // Whoever comes last does so when the next one would have come.
        if (row.last == nobody)
            wave_Finished();
    }

protected:
    void do_Wave() override {
        if (currentWave == 1) {
            // Sends one critter for each group, whatever its count, all in the same call.
            for (const group_row& one : row.groups)
                send(one, one.path);
            update_Wave(2);
            currentSetTime = row.groups.back().then;
            return;
        }
        if (bossGone) {
            send({.wave = 3, .count = 1, .who = row.last, .every = 0}, row.lastPath);
            wave_Finished();
            return;
        }
        const round_row& now = row.rounds[round];
        // Each critter is drawn anew. The count plays no part in sending; `turn` and `size` do the
        // counting. With two rounds, one comes on each path, then two on each, then three, without
        // an upper limit.
        send({.wave = 2, .count = size, .who = draw(now.draw), .every = row.every}, now.path);
        currentSetTime = row.every;
        if (++turn < size)
            return;
        // Replaces the short distance set above, as the turn is complete.
        currentSetTime = row.then;
        turn = 0;
        if (++round == row.rounds.size()) {
            round = 0;
            ++size;
        }
    }

private:
    int size = 1;
    std::size_t round = 0;
    bool bossGone = false;
};

/// A trial: swarms on many lanes, and a boss who leaves when the last of them has gone.
class trial_Wave : public row_Wave {
public:
    trial_Wave(_waves_enabled& level, const script_row& script) : row_Wave(level, script) { change_Lane(); }

    int get_Total_Waves() const override { return row.swarms.back().lastWave; }

    void defeated_Critter(const profile_critter&) override { count_Gone(); }
    void capture_Critter(const profile_critter&) override { count_Gone(); }

protected:
    void do_Wave() override {
        if (currentWave == 1) {
            boss = send(row.groups.front(), row.groups.front().path);
            update_Wave(2);
            currentSetTime = row.groups.front().then;
            return;
        }
        // The rows must rise by lastWave. With 5 and 10, wave 6 takes the second. The last row
        // also sets the total, so one is found for each wave up to the end.
        const swarm_row& now =
            *std::ranges::find_if(row.swarms, [this](const swarm_row& one) { return currentWave <= one.lastWave; });
        // Even waves use the paths with "p", odd ones those with "2": lane "3" is "p3" in wave 4
        // and "23" in wave 5.
        send({.wave = currentWave, .count = swarm, .who = now.who, .every = row.every},
             (currentWave % 2 == 0 ? "p" : "2") + lanes[lane]);
        change_Lane();
        currentSetTime = row.every;
        if (++turn < swarm)
            return;
        currentSetTime = row.then;
        turn = 0;
        if (currentWave == get_Total_Waves())
            wave_Finished();
        else
            update_Wave(currentWave + 1);
    }

private:
    static constexpr int swarm = 20;
    const std::array<std::string, 4> lanes = {"", "2", "3", "4"};

    // Rolls until the lane differs, so two in a row never share one.
    void change_Lane() {
        const std::size_t before = lane;
        while (lane == before)
            lane = static_cast<std::size_t>(Rndm::integer(0, static_cast<int>(lanes.size())));
    }

    void count_Gone() {
        // Wave 1 has no swarm, so 10 waves make 20 * 9 = 180. Testing for the exact number
        // releases the boss just once.
        if (++gone != swarm * (get_Total_Waves() - 1) || !boss)
            return;
        boss->myProfile.stayInPlace = false;
        boss->set_Speed();
    }

    critter* boss = nullptr;
    std::size_t lane = 0;
    int gone = 0;
};

} // namespace

std::unique_ptr<wave> make_Wave(_waves_enabled& level, const script_row& row) {
    // Rounds are tested first, so a script with both rounds and swarms becomes a boss fight.
    if (!row.rounds.empty())
        return std::make_unique<boss_Wave>(level, row);
    if (!row.swarms.empty())
        return std::make_unique<trial_Wave>(level, row);
    return std::make_unique<row_Wave>(level, row);
}

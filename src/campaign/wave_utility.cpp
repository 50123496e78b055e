#include "campaign/wave_utility.h"

#include "attacks/attack_utility.h"
#include "battle/attack.h"
#include "campaign/wave_rows.h"
#include "catalogue/formulas.h"
#include "catalogue/utilities.h"
#include "level/wave.h"
#include "records/account.h"
#include "records/profile_critter.h"
#include "shell/rndm.h"

#include <algorithm>
#include <numeric>
#include <set>

namespace {

/// Reads the species into a new enemy and takes the factors of its level over.
void fill(profile_critter& who, double life, double speed) {
    utilities::CRITTER_INFO_UTILITY->get_Critter_Info(who, {.abilities = true, .nameCost = true, .heldItem = true});
    who.gender = utilities::CRITTER_INFO_UTILITY->get_Gender(who.boyChance);
    who.base_HP = to_Int(who.base_HP * life);
    who.speed = to_Int(who.speed * speed);
    who.reward = 0;
}

/// Sends the groups of a row one after the other.
class row_Wave : public wave {
public:
    row_Wave(_waves_enabled& level, const script_row& script) : wave(level), row(script) {}

    int get_Total_Waves() const override { return row.groups.back().wave; }

protected:
    void do_Wave() override {
        const group_row& now = row.groups[group];
        const bool isLastOfGroup = ++turn == now.count;
        currentSetTime = isLastOfGroup && now.then != 0 ? now.then : now.every;
        myParent.add_Enemy_Critter(create_Critter_Profile(now.who), now.scale, now.path);
        if (!isLastOfGroup)
            return;
        turn = 0;
        if (++group == row.groups.size())
            wave_Finished();
        else if (row.groups[group].wave != now.wave)
            update_Wave(row.groups[group].wave);
    }

    std::unique_ptr<profile_critter> get_Critter_Profile(int who, int, int) override {
        const enemy_row& recipe = *std::ranges::find(row.enemies, who, &enemy_row::who);
        auto made = std::make_unique<profile_critter>();
        made->num = recipe.species != 0 ? recipe.species : recipe.who;
        made->set_Level(recipe.level);
        for (int slot = 1; slot <= 4; ++slot)
            made->get_Move(slot) = recipe.moves[static_cast<std::size_t>(slot - 1)];
        made->moveSelected = recipe.selected;
        made->canCapture = recipe.canCapture;
        made->stayInPlace = recipe.stays;
        fill(*made, recipe.life, recipe.speed);
        made->freeRoam = recipe.roams;
        get_Value(*made);
        return made;
    }

private:
    const script_row& row;
    std::size_t group = 0;
};

/// Forty waves of ten wild critters, drawn anew each time.
class wave_level_training : public wave {
public:
    wave_level_training(_waves_enabled& level, const training_row& wild) : wave(level), row(wild) {}

    int get_Total_Waves() const override { return 40; }

protected:
    static constexpr int TOTAL_PER_WAVE = 10;
    static constexpr int TIME_BETWEEN_ENEMY = 40;
    static constexpr int TIME_BETWEEN_WAVES = 130;

    void do_Wave() override {
        const bool isLastOfWave = ++turn == TOTAL_PER_WAVE;
        currentSetTime = isLastOfWave ? TIME_BETWEEN_WAVES : TIME_BETWEEN_ENEMY;
        myParent.add_Enemy_Critter(create_Critter_Profile(get_Random_Critter()));
        if (!isLastOfWave)
            return;
        turn = 0;
        if (currentWave == get_Total_Waves())
            wave_Finished();
        else
            update_Wave(currentWave + 1);
    }

    int get_Random_Critter() const {
        int left = Rndm::integer(1, 101);
        for (const draw_row& one : row.draw) {
            left -= one.chance;
            if (left <= 0)
                return one.species;
        }
        return row.draw.back().species;
    }

    std::unique_ptr<profile_critter> get_Critter_Profile(int who, int, int) override {
        auto made = std::make_unique<profile_critter>();
        made->num = who;
        const int level = Rndm::integer(row.lowest, row.highest + 1);
        // An evolved one still fights like the species that it was.
        get_Starting_Moves(*made);
        made->set_Level(level);
        get_Evolution(*made);
        fill(*made, 10, 0.5);
        made->freeRoam = true;
        get_Value(*made);
        return made;
    }

private:
    const training_row& row;
};

const script_row* find_Script(int level, bool secret) {
    const auto found = std::ranges::find_if(
        get_Scripts(), [=](const script_row& one) { return one.level == level && one.secret == secret; });
    return found == get_Scripts().end() ? nullptr : &*found;
}

const training_row* find_Training(int level) {
    const auto found = std::ranges::find(get_Trainings(), level, &training_row::level);
    return found == get_Trainings().end() ? nullptr : &*found;
}

} // namespace

std::unique_ptr<wave> waveUtility::get_Wave(_waves_enabled& level) {
    const profile_story& story = *account::playerProfile;
    if (story.playingTrainingLevel) {
        const training_row* row = find_Training(story.currentPlayingLevel);
        return row ? std::make_unique<wave_level_training>(level, *row) : nullptr;
    }
    const script_row* row = find_Script(story.currentPlayingLevel, false);
    return row ? std::make_unique<row_Wave>(level, *row) : nullptr;
}

std::unique_ptr<wave> waveUtility::get_Secret_Wave(_waves_enabled& level) {
    const script_row* row = find_Script(account::playerProfile->currentPlayingLevel, true);
    return row ? std::make_unique<row_Wave>(level, *row) : nullptr;
}

std::vector<std::string> get_Wave_Paths(int level, bool training) {
    if (training)
        return {"p"};
    std::set<std::string> paths;
    for (const bool secret : {false, true}) {
        if (const script_row* row = find_Script(level, secret)) {
            for (const group_row& group : row->groups)
                paths.insert(group.path);
        }
    }
    return {paths.begin(), paths.end()};
}

void check_Waves(fault_list& faults) {
    for (const script_row& row : get_Scripts()) {
        const std::string where = (row.secret ? "secret wave " : "wave ") + std::to_string(row.level);
        for (const group_row& group : row.groups) {
            if (std::ranges::find(row.enemies, group.who, &enemy_row::who) == row.enemies.end())
                faults.add(where, "there is no enemy " + std::to_string(group.who));
        }
        for (const enemy_row& enemy : row.enemies) {
            for (const int move : enemy.moves) {
                if (move != 0 && !attack_Utility::get_Attack(move, nullptr))
                    faults.add(where, "there is no attack " + std::to_string(move));
            }
        }
    }
    for (const training_row& row : get_Trainings()) {
        const auto add = [](int sum, const draw_row& one) { return sum + one.chance; };
        if (std::accumulate(row.draw.begin(), row.draw.end(), 0, add) != 100)
            faults.add("training " + std::to_string(row.level), "the chances do not make 100");
    }
}

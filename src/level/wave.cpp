/*
 * Runs the clock that calls a script's `do_Wave` and offers the tools from which scripts build
 * their enemies. The clock is off after each step, so a step that wants a successor has to set
 * `currentSetTime` again. Enemies come through `create_Critter_Profile`, which asks the script's
 * recipe and then counts rare variants; `get_Value` holds its rolls against that count.
 * `shinyCounting` and `account::totalShiny` outlive a single wave.
 */
#include "level/wave.h"

#include "battle/battle_messages.h"
#include "catalogue/constants.h"
#include "catalogue/utilities.h"
#include "records/account.h"
#include "records/profile_critter.h"
#include "records/profile_story.h"
#include "shell/rndm.h"

#include <array>

wave::wave(_waves_enabled& level) : myParent(level), trainerPass(get_Trainer_Pass(level.get_Bus())) {}

// --- the clock ------------------------------------------------------------------------------------------------------

void wave::run() {
    if (currentSetTime <= 0 || ++currentTime < currentSetTime)
        return;
    // The clock is switched off before the script runs, so that a time set in `do_Wave` lasts.
    // Done afterwards, it would wipe that time out and end the schedule.
    currentSetTime = -1;
    currentTime = 0;
    do_Wave();
}

void wave::start_Wave() {
    update_Wave();
    currentSetTime = 60;
}

void wave::update_Wave(int which) {
    currentWave = which;
    myParent.update_Wave_Info(currentWave, get_Total_Waves());
}

void wave::wave_Finished() {
    finished = true;
    destroy_Wave();
}

void wave::destroy_Wave() {
    currentSetTime = -1;
}

std::unique_ptr<profile_critter> wave::create_Critter_Profile(int who, int randomNum, int whichLevel) {
    std::unique_ptr<profile_critter> made = get_Critter_Profile(who, randomNum, whichLevel);
    if (made->shiny != TYPE_NORMAL && made->canCapture) {
        ++shinyCount;
        myParent.show_Shiny_Popup(*made);
    }
    return made;
}

// --- recipes --------------------------------------------------------------------------------------------------------

namespace {

/// The elemental types of each version of the story: the rarest last.
const std::array<int, 9>& get_Elements() {
    static constexpr std::array<int, 9> first = {BUG, FLYING, GROUND, GRASS, WATER, ELECTRIC, ICE, PHYSIC, FAIRY};
    static constexpr std::array<int, 9> second = {NORMAL, POISON, ROCK, FIRE, FIGHT, GHOST, STEEL, DARK, DRAGON};
    return account::playerProfile && account::playerProfile->currentVersion == VERSION_SECOND ? second : first;
}

constexpr int firstElement = 2;

} // namespace

void wave::Set_Element(profile_critter& who, int element) {
    // Num 25 and element 3 give shiny 5 and extra 30. The sum does not follow a later change of
    // `num`, so the species has to be settled first.
    who.shiny = element + firstElement;
    who.saveInfo.extra = who.num + who.shiny;
}

int wave::get_Trainer_Specific_Elemental() {
    const std::string& id = account::playerAccount ? account::playerAccount->myId : std::string();
    const char last = id.empty() ? '0' : id.back();
    // There are nine types for ten digits: a final 9 counts as 0, as does a letter. An id ending
    // in 4 gives WATER or FIGHT, depending on the version.
    const int digit = last >= '0' && last <= '8' ? last - '0' : 0;
    return get_Elements()[static_cast<std::size_t>(digit)];
}

void wave::get_Value(profile_critter& who) {
    if (!who.canCapture)
        return;
    int range = 6000;
    // With a pass the first range is 1500, the next 374, then one less each time down to 10, until
    // a variant is granted. The winning values stay 2 to 8.
    if (trainerPass) {
        if (shinyCounting == 0) {
            range = 1500;
            shinyCounting = 375;
        } else {
            if (shinyCounting > 10)
                --shinyCounting;
            range = shinyCounting;
        }
    }
    const int roll = Rndm::integer(1, range + 1);
    int position = -1;
    if (roll == 2)
        position = Rndm::integer(6, 9);
    else if (roll == 3 || roll == 4)
        position = Rndm::integer(3, 6);
    else if (roll >= 5 && roll <= 8)
        position = Rndm::integer(0, 3);
    if (position < 0 || shinyCount >= MAX_SHINY_PER_LEVEL || account::totalShiny >= MAX_SHINY_PER_RUN)
        return;
    if (trainerPass)
        shinyCounting = 0;
    Set_Element(who, get_Elements()[static_cast<std::size_t>(position)]);
    ++account::totalShiny;
}

void wave::get_Evolution(profile_critter& who) {
    profile_critter scratch;
    scratch.num = who.num;
    scratch.set_Level(who.get_Level(true));
    for (int i = 0; i < 2; ++i) {
        const bool wants = Rndm::boolean(0.4);
        // The first miss, or a level too low for the next stage, ends the climb, so a second stage
        // needs two wins in a row.
        if (!wants || utilities::CRITTER_INFO_UTILITY->get_Evolve_Level(scratch.num) > scratch.get_Level(true))
            break;
        scratch.evolve();
    }
    who.num = scratch.num;
}

void wave::get_Starting_Moves(profile_critter& who) {
    profile_critter scratch;
    scratch.num = who.num;
    scratch.set_Level(1);
    const std::vector<int> known = utilities::CRITTER_INFO_UTILITY->relearn_Moves(scratch);
    // A species with nothing to learn gets 0 here; further slots that the list does not reach keep
    // what they had.
    who.move1 = known.empty() ? 0 : known.front();
    for (std::size_t i = 1; i < known.size() && i < 4; ++i)
        who.get_Move(static_cast<int>(i) + 1) = known[i];
}

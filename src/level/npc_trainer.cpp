/*
 * Lets a trainer act at intervals: he sends a critter, waits while it is on the field, sends the
 * next, and ends the wave when none is left. `run` counts the updates down and `do_Actual_Run`
 * answers with the next wait, while `state` leads from the first critter to the defeat.
 */
#include "level/npc_trainer.h"

#include "battle/critter.h"
#include "level/screen_level.h"
#include "records/profile_critter.h"

#include <algorithm>
#include <stdexcept>

npcTrainer::npcTrainer(int trainer, bool friendly, screen_Level& level,
                       std::vector<std::unique_ptr<profile_critter>> records, std::string path, int point)
    : myParent(level), trainerID(trainer), isFriendly(friendly), whichPath(std::move(path)), whichPoint(point) {
    for (std::unique_ptr<profile_critter>& record : records)
        add_Critter(level.myBattle.make_Critter(std::move(record)));
}

bool npcTrainer::all_Critter_Fainted() const {
    return std::ranges::none_of(critterList, &critter::alive);
}

void npcTrainer::run() {
    // An answer of 36 means 36 updates that merely count, and an action in the one after.
    if (count == 0)
        count = do_Actual_Run();
    else
        --count;
}

int npcTrainer::do_Actual_Run() {
    switch (state) {
    case STARTING:
        if (!send_Next())
            throw std::logic_error("A trainer needs somebody who can fight, and a path!");
        state = BATTLING;
        break;
    case BATTLING:
        // One that was caught or has run away does not come back either.
        if (currentCritter->is_There())
            return more_Battling(COUNT_TIME);
        if (send_Next())
            return 2 * COUNT_TIME;
        myParent.end_Wave();
        state = LOST;
        break;
    default:
        break;
    }
    return COUNT_TIME;
}

critter* npcTrainer::get_Next_Creature() const {
    const auto found = std::ranges::find_if(critterList, [this](const critter* who) {
        // An empty `walkList` marks one that has not been sent onto a path yet.
        return who->alive && who != currentCritter && who->walkList.empty();
    });
    return found == critterList.end() ? nullptr : *found;
}

bool npcTrainer::send_Next() {
    critter* next = get_Next_Creature();
    if (!next)
        return false;
    // Set before the field accepts it. If the field refuses, the answer is false: an error for the
    // first critter, the end of the wave for a later one.
    currentCritter = next;
    return myParent.myBattle.add_Enemy_Critter_From_Critter(*next, 1, whichPath, whichPoint) != nullptr;
}

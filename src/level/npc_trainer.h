#pragma once

#include "battle/battle_field.h"

#include <memory>
#include <string>
#include <vector>

class screen_Level;

/// An opponent with critters of his own. He sends them onto a path one at a time, the next one when the last has
/// fallen, and ends the level's wave when nobody is left. A level adds its trainers in `init_NPCTrainers` and owns
/// them; on the field their critters are enemies like all others. The levels of the story do without him.
class npcTrainer {
public:
    enum state_code : int { THINKING, STARTING, BATTLING, LOST, BATTLING_2, BATTLING_3 };
    /// Battle updates between two of his actions.
    static constexpr int COUNT_TIME = 36;

    /// `friendly` is only remembered: his critters always come as enemies.
    npcTrainer(int trainer, bool friendly, screen_Level& level, std::vector<std::unique_ptr<profile_critter>> records,
               std::string path = "p", int point = 0);
    virtual ~npcTrainer() = default;
    npcTrainer(const npcTrainer&) = delete;
    npcTrainer& operator=(const npcTrainer&) = delete;

    bool is_Friendly() const { return isFriendly; }
    int get_ID() const { return trainerID; }
    const critter_list& get_CritterList() const { return critterList; }
    void add_Critter(critter& who) { critterList.push_back(&who); }
    /// True without any critter as well.
    bool all_Critter_Fainted() const;

    /// One battle update.
    void run();

protected:
    /// One action; the answer is how many updates lie before the next.
    virtual int do_Actual_Run();
    /// What he does while his critter fights, and how long he then waits.
    virtual int more_Battling(int value) { return value; }
    /// The first one that can fight and has not been sent yet, or none.
    critter* get_Next_Creature() const;

    screen_Level& myParent;
    int state = STARTING;
    critter* currentCritter = nullptr;

private:
    bool send_Next();

    const int trainerID;
    const bool isFriendly;
    critter_list critterList;
    const std::string whichPath;
    const int whichPoint;
    int count = COUNT_TIME;
};

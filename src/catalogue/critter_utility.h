#pragma once

#include <string>
#include <vector>

class profile_critter;

/// What is to be read from the catalogue into a record.
struct critter_info_needs {
    /// The attacks of the species by level; the answer holds them.
    bool moves = false;
    bool abilities = false;
    /// Name, stats, types, size and all other values of the species.
    bool nameCost = false;
    /// Of the species whose shape the record has taken, where it has.
    bool useTransform = false;
    /// The attacks that can be taught; the answer holds them, with level 0.
    bool TM = false;
    /// Draws the item that a wild one carries, and gives it to the record.
    bool heldItem = false;
};

struct learned_attack {
    int atk = 0;
    /// 0 means known from the start.
    int lvl = 0;
};

/// The critter catalogue. One instance lives for the whole run, in `CRITTER_INFO_UTILITY`.
class _critter_utility {
public:
    virtual ~_critter_utility() = default;
    virtual std::vector<learned_attack> get_Critter_Info(profile_critter& who, const critter_info_needs& needs) = 0;
    virtual bool check_If_Critter_Has_Move(int moveNum, const profile_critter& who) = 0;
    /// The attacks of its level-up list up to its level, in the order of the list.
    virtual std::vector<int> relearn_Moves(const profile_critter& who) = 0;
    /// The attack that it learns on reaching its level, or 0.
    virtual int get_Move_Level(const profile_critter& who) = 0;
    /// 1 boy, 2 girl, 3 none; draws only where both exist.
    virtual int get_Gender(double boyChance) = 0;
    /// What somebody who has met it says about it.
    virtual std::string get_Description(const profile_critter&) const { return {}; }
    /// The level from which a species evolves by itself.
    virtual int get_Evolve_Level(int /*species*/) { return NEVER_EVOLVES; }

    static constexpr int NEVER_EVOLVES = 10000;
};

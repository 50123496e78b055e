#pragma once

#include "catalogue/critter_utility.h"

#include <array>
#include <map>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

/// What a critter looks and fights like in one form; a form names only what it changes.
struct species_body {
    std::vector<int> types;
    /// Attack, defence, special attack, special defence, speed.
    std::optional<std::array<int, 5>> stats;
    double height = 0;
    double weight = 0;
    std::vector<int> abilities;
};

struct species {
    std::string name;
    /// Some leave the reward of a record as it is.
    std::optional<int> reward;
    int experience = 0;
    int life = 0;
    double boyChance = 0;
    int catchRate = 0;
    int breedCycle = 0;
    int evolveLevel = _critter_utility::NEVER_EVOLVES;
    species_body body;
    std::vector<learned_attack> learned;
    std::vector<int> taught;

    /// By "mega", "mega2", "form1" and so on, and "notboy".
    std::map<std::string, species_body, std::less<>> forms;
    std::map<std::string, std::vector<learned_attack>, std::less<>> learnedByForm;
};

/// The critter catalogue, read from assets/data; docs/species.md explains the files.
class finder_Critter_Info : public _critter_utility {
public:
    finder_Critter_Info();

    std::vector<learned_attack> get_Critter_Info(profile_critter& who, const critter_info_needs& needs) override;
    bool check_If_Critter_Has_Move(int moveNum, const profile_critter& who) override;
    std::vector<int> relearn_Moves(const profile_critter& who) override;
    int get_Move_Level(const profile_critter& who) override;
    int get_Gender(double boyChance) override;
    int get_Evolve_Level(int which) override;

    /// Read from its file at every call.
    std::string get_Description(const profile_critter& who) const override;

    /// None for a number that means no critter.
    const species* find(int num) const;
    const std::unordered_map<int, species>& get_All() const { return all; }

private:
    void read_Species();
    void read_Forms();
    void read_Attacks();
    std::vector<learned_attack> get_Learned(const profile_critter& who) const;
    /// What shadows, charged critters and those of the highest level learn on top.
    void add_Learned_By_Variant(const profile_critter& who, std::vector<learned_attack>& to) const;
    void add_Taught_To_Many(const profile_critter& who, std::vector<learned_attack>& to) const;

    std::unordered_map<int, species> all;
    /// What a charged critter learns on top, by type code.
    std::map<int, std::vector<learned_attack>> charged;

    struct taught_group {
        int attack = 0;
        std::vector<bool> has;
    };
    std::vector<taught_group> taughtGroups;
};

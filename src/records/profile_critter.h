#pragma once

#include "records/changed.h"

#include <array>
#include <string>
#include <vector>

/// What has changed in a record since the last save; each mark becomes an entry of the change log.
struct critter_save_info {
    bool posChange = false;
    bool needEvolve = false;
    bool needLevel = false;
    bool needExp = false;
    bool needMoves = false;
    bool needCaptured = false;
    bool needTag = false;
    bool needTarget = false;
    bool needAbility = false;
    bool needNickname = false;
    bool needMoveSelected = false;
    bool needItem = false;
    bool needExtra1 = false;
    bool needExtra2 = false;
    bool needTrade = false;
    bool needRelease = false;
    /// Proves the variant of a new record: 0 regular, the number for shiny, the number + 5 for shadow, the number + the
    /// variant code for an elemental one.
    int extra = 0;

    bool need_Save() const;
    void reset() { *this = {}; }
};

/// What one battle makes of a critter, and how it behaves there. Nothing of it outlives the level.
struct battle_state {
    /// Factors of the stat stages, each written by its one stage effect.
    double mod_Attack = 1;
    double mod_Defense = 1;
    double mod_Special_Attack = 1;
    double mod_Special_Defense = 1;
    double mod_Speed = 1;
    double mod_Accuracy = 1;
    double mod_Evasion = 1;
    double crit_Chance = 6.25;
    /// What a hit of the type Normal takes, and whether its own hits make others flinch now and then.
    double mod_Normal_Damage = 1;
    int causeFlinch = 0;
    /// Factors of abilities, status conditions and other effects, which may hold at the same time.
    changed_factor mod_Attack_2;
    changed_factor mod_Defense_2;
    changed_factor mod_Special_Attack_2;
    changed_factor mod_Special_Defense_2;
    changed_factor mod_Speed_2;
    changed_factor mod_Accuracy_2;
    changed_factor mod_Weight;
    double change_Weight = 0;
    /// Factors of the species' life and of the total life.
    int lifeBoost = 1;
    double mod_HP = 1;
    double myScale = 1;
    int effectiveLevel = -1;

    /// The critter whose shape it has taken, for picture, attacks and gender.
    bool transformed = false;
    int tnum = 0;
    int tmove1 = 0;
    int tmove2 = 0;
    int tmove3 = 0;
    int tmove4 = 0;
    int tmoveSelected = 1;
    int tshiny = 0;
    int tgender = 0;
    /// Another critter's picture shown by an ability.
    int illusion = 0;
    int illusionNum = 0;
    int illusionShiny = 0;
    int illusionGender = 0;
    bool megaEvolve = false;
    int megaWhich = 1;

    // --- how it behaves on the field ---------------------------------------------------------------------------------
    bool yourCritter = false;
    bool canCapture = true;
    bool runAway = true;
    bool freeRoam = false;
    bool stayInPlace = false;
    bool loopPath = false;
    bool ignoreCandy = false;
    /// How many effects make it drop its candy.
    int dropCandy = 0;
    bool canAttackTowers = false;
    bool onlyAttackNonTowerFriendly = false;
    /// How many things keep it from being targeted.
    int cantSelect = 0;
    bool noLifeBar = false;
    bool canHitMeFromAnyRange = false;
    /// When filled, the rule above holds only for critters on these spots.
    std::vector<int> canHitMeFromAnyRangeInTheseSpots;
    bool cantConfuse = false;
    bool takeNoDamage = false;
};

/// All that is known of one critter, owned by the player or met as an enemy: what is saved, what its species gives, and
/// what a level changes in it. The story profile or the level owns it; a critter on the field works on it in place.
class profile_critter : public battle_state {
public:
    enum gender_code : int { BOY = 1, GIRL = 2, GENDERLESS = 3 };

    // --- saved ------------------------------------------------------------------------------------------------------
    int num = 0;
    int experience = 0;
    int move1 = 0;
    int move2 = 0;
    int move3 = 0;
    int move4 = 0;
    int moveSelected = 1;
    int gender = 0;
    /// Variant code: 0 regular, 1 shiny, 2 shadow, 2 + t elemental of type t.
    int shiny = 0;
    int targetingType = 1;
    std::string nickname;
    std::string myTag = "n";
    int saveID = 0;
    int pos = 0;
    int abilitySelected = 0;
    critter_save_info saveInfo;

    // --- from the species -------------------------------------------------------------------------------------------
    std::string name;
    int reward = 0;
    int base_Experience = 0;
    int base_HP = 0;
    int base_Attack = 0;
    int base_Defense = 0;
    int base_Special_Attack = 0;
    int base_Special_Defense = 0;
    int speed = 0;
    double boyChance = 0;
    double base_Weight = 0;
    double base_Height = 0;
    int catchRate = 0;
    int breedCycle = 0;
    std::vector<int> abilityList;
    int form = 0;

    /// Counts those of this run.
    int id = 0;

    // --- for menus and evolution -------------------------------------------------------------------------------------
    int whichStone = 0;
    bool evolvedDay = false;
    bool released = false;

    /// The player lets it go, and the next save tells of it.
    void release() { released = saveInfo.needRelease = true; }

    using type_list = changed_value<std::vector<int>>;
    const std::vector<int>& get_Type_List() const { return types.get(); }
    void set_Types(std::vector<int> which) { types.set_Base(std::move(which)); }
    /// An effect changes the types until it ends.
    void change_Types(const void* by, type_list::step how) { types.change(by, std::move(how)); }
    void end_Types(const void* by) { types.end(by); }
    bool is_Type(int which) const;
    /// The names joined by "/".
    std::string get_Types() const;

    /// The number of the chosen ability, 0 for none.
    int get_Ability() const;

    int& get_Move(int slot);
    int get_Move(int slot) const { return const_cast<profile_critter*>(this)->get_Move(slot); }

    /// The level, or the cap of a level screen when that is lower.
    int get_Level(bool ignoreEffective = false) const;
    /// "Lv. 20", or "Lv. 20 (27)" under such a cap.
    std::string describe_Level() const;
    void set_Level(int newLevel) { level = newLevel; }
    void level_Up();
    double get_Exp_Scale() const;
    bool ready_To_Level() const;

    int get_HeldItem() const { return myHeldItem; }
    void set_HeldItem(int which, bool save = false);

    /// Learns an attack into the first free slot and tells which, or 0 when there is none. The moves are marked either
    /// way: whoever replaces one after a 0 relies on it.
    int add_Attack(int which);
    /// Becomes the next member of its line. Whether it may is for the caller to know.
    void evolve();
    /// What it would become; its own number when nothing follows.
    int get_Evolution() const;
    /// The name of its own species, also while it has another's shape and name.
    std::string get_Own_Name() const;
    /// Whose picture it shows: its own, that of the shape that it has taken, or that of its disguise.
    struct looks {
        int num;
        int shiny;
    };
    looks get_Looks() const;
    /// Takes back whatever a battle has changed.
    void reset_Critter_Stats();

private:
    friend class saved_critter;

    int level = 0;
    int myHeldItem = 0;
    type_list types;
};

/// "Grass" to "Fairy", "Invalid" for any other code.
const std::string& get_Type_Name(int type);

/// The total life of a record before its own life factor.
int calculate_HP(const profile_critter& who);

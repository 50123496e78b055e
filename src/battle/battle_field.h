#pragma once

#include "battle/walk_point.h"
#include "platform/geometry.h"
#include "shell/game_obj.h"

#include <functional>
#include <vector>

class ability;
class critter;
class critter_Tower;
class path_effect;
class profile_critter;
enum class aura : int;

using critter_list = std::vector<critter*>;

/// Tells whether a field object is the one that is looked for, such as one of a class (or of one below it).
using path_effect_test = std::function<bool(const path_effect& which)>;

template <class kind>
bool is_Path_Effect(const path_effect& which) {
    return dynamic_cast<const kind*>(&which) != nullptr;
}

/// What critters, attacks and abilities need of the battle in which they fight (battle/battle.h).
class _battle_field {
public:
    /// How large marks on the ground are drawn: larger where the map is small.
    double labelSize = 1;

    /// The object through which messages of the field climb.
    virtual _obj& get_Bus() = 0;

    // --- sides: the player's critters, level friends and friendly walkers against the enemies ----------------------
    virtual bool is_Enemy(const critter& who) const = 0;
    /// New lists, in the order in which everything is asked: party, level friends, friendly walkers, enemies by
    /// arrival. Benched and fainted critters are in them.
    virtual critter_list get_Friendly_List() const = 0;
    virtual critter_list get_Enemy_List() const = 0;
    critter_list get_Everybody_List() const;
    /// The one of the two to which a critter belongs, and the one of its opponents.
    critter_list get_Own_Side(const critter& who) const {
        return is_Enemy(who) ? get_Enemy_List() : get_Friendly_List();
    }
    critter_list get_Other_Side(const critter& who) const {
        return is_Enemy(who) ? get_Friendly_List() : get_Enemy_List();
    }
    bool same_Side(const critter& one, const critter& other) const { return is_Enemy(one) == is_Enemy(other); }

    // --- field objects --------------------------------------------------------------------------------------------
    /// The first one of a class, or none.
    template <class kind>
    kind* check_Path_Effects() const {
        return static_cast<kind*>(find_Path_Effect(&is_Path_Effect<kind>));
    }
    virtual path_effect* find_Path_Effect(const path_effect_test& test) const = 0;
    /// How many rooms lie on the field in which fast and slow, or the two defences, are exchanged.
    int reverseRooms = 0;
    int swapRooms = 0;
    /// Ends the weather that is there.
    void remove_Weathers();
    /// Strong sun and heavy rain hold as long as the ability that brought them is in force on the field: nobody starts
    /// another weather, and what they put out does no damage at all.
    void set_Strong_Weather(const ability& holder, bool isRain);
    const ability* get_Strong_Weather() const { return strongWeather; }
    bool is_DesolateLand() const { return strongWeather && !strongIsRain; }
    bool is_PrimordialSea() const { return strongWeather && strongIsRain; }

    // --- the way through the level --------------------------------------------------------------------------------
    /// Empty where the map has no such path.
    virtual walk_points get_Walk_Points(const std::string& path) const = 0;
    /// All enemies of the level have been sent.
    bool waveOver = false;

    // --- the party ------------------------------------------------------------------------------------------------
    /// The number of the spot on which a placed critter stands, 0 for none.
    virtual int get_Spot_Number(const critter&) const { return 0; }
    /// The spots are numbered from 1 on.
    virtual int get_Spot_Count() const { return 0; }
    /// Moves a party critter there; whoever stands there takes its place. False when one of both is held.
    virtual bool move_To_Spot(critter&, int /*number*/) { return false; }
    /// Sends a placed party critter back to the bench.
    virtual void send_To_Bench(critter&) {}
    /// Where the spots are, in the order of the map.
    virtual std::vector<point> get_Spot_Places() const { return {}; }
    /// The highest level that experience brings a party critter to; -1 for none.
    virtual int get_Level_Cap() const { return -1; }
    /// Queues what a level-up brings, or the evolution by a held item, which is used up then. False when the critter
    /// waits already.
    virtual bool check_Level_Up(critter&, int /*item*/ = 0) { return false; }
    /// Shows the change and gives the critter its mega form until the level ends.
    virtual void do_Mega_Evolve(critter&) {}

    // --- abilities ------------------------------------------------------------------------------------------------
    /// To be called whenever a critter has entered the field (a walker on its path, a party critter from the bench),
    /// after its own list holds it; a mere move to another spot enters nobody.
    void tell_Entered(critter& who);
    /// To be called when one has left, whatever took it off; the critter does so itself when it faints, escapes or is
    /// put away (`remove_Graphic`). A second call changes nothing.
    void tell_Left(critter& who);
    /// Looks anew which abilities in play act on others: whenever a critter enters, leaves, faints or changes its
    /// ability.
    void reset_Auras();
    /// The abilities in play that act on others.
    const std::vector<ability*>& get_Auras() const { return auras; }
    /// True when somebody in play gives the aura to that critter.
    bool is_Under(const critter& who, aura which) const;
    /// True when anybody in play gives it.
    bool has_Aura(aura which) const;

protected:
    ~_battle_field() = default;

private:
    std::vector<ability*> auras;
    const ability* strongWeather = nullptr;
    bool strongIsRain = false;
};

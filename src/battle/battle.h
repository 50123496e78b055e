#pragma once

#include "battle/battle_field.h"
#include "battle/candy.h"
#include "battle/path_effect.h"
#include "battle/spot.h"
#include "battle/walk_point.h"

#include <cstdint>
#include <deque>
#include <memory>
#include <string>
#include <vector>

class critter_Tower;

/// What one critter still has to be shown.
enum class growth : std::uint8_t { levelled, learned, evolved, by_Item };
struct growth_entry {
    critter* who;
    growth times;
    /// By which it evolves, 0 for none.
    int item;
};

/// A battle: the critters of both sides, the map's paths, spots and candies, whatever lies on the field, and the update
/// in which all of them have their turns. A level puts a screen round it; tests play it as it is.
///
/// It owns whoever has been on the field until it ends, also those that have fainted, left or been caught: what still
/// flies may point at them. Messages that it does not answer climb on, and its parent hears of every faint and escape.
class battle : public _obj, public _battle_field, public _path_effects_enabled {
public:
    explicit battle(_obj* parent);
    ~battle() override;

    /// Finds paths, spots and candies on the map, and hides what only marks places. The screen holds what does not
    /// scroll with the map.
    void init_Map(clip& map, clip& screen, int totalCandy);
    /// One battle update.
    void run() override;
    /// Takes back whatever the battle has changed of the party.
    void end();

    _obj& get_Bus() override { return *this; }
    _obj* get_Parent() const override { return myParent; }
    void init() override {}
    bool send_Message(message& what) override;

    // --- the sides and what lies about ------------------------------------------------------------------------------
    bool is_Enemy(const critter& who) const override;
    critter_list get_Friendly_List() const override;
    critter_list get_Enemy_List() const override { return enemyList; }
    /// What `get_Everybody_List` answers, for those who ask in every tick and keep the list.
    void fill_Everybody_List(critter_list& list) const;
    std::size_t get_Enemy_Count() const { return enemyList.size(); }
    /// The party critters: filled party slots in their order, then those that joined during the level.
    const std::vector<critter_Tower*>& get_Tower_List() const { return towerList; }
    const std::vector<candy*>& get_Candy_List() const { return candyList; }
    critter_Tower* get_Critter_From_Profile(const profile_critter& record) const;
    bool candyCaptured() const;
    /// At least one enemy has entered.
    bool enemyHasCome = false;

    // --- critters that come and go ----------------------------------------------------------------------------------
    /// Whoever stands on spots has so many times the life of a wild one of its kind.
    int HP_Boost = 10;
    /// A party critter, on the bench at first. Its record stays with the player.
    critter_Tower& add_Tower(profile_critter& record, int slot);
    /// A friend on a spot, which the player cannot move; none when the spot is taken.
    critter_Tower* add_Friendly_Critter(std::unique_ptr<profile_critter> who, int spotNumber);
    /// A friend that walks a path and is defended like the candies; none when the map has no such path.
    critter* add_Friendly_Critter_on_Path(std::unique_ptr<profile_critter> who, const std::string& path = "p",
                                          int point = 0, double scale = 1);
    critter* add_Enemy_Critter(std::unique_ptr<profile_critter> who, double scale = 1, const std::string& path = "p",
                               int point = 0);
    /// The same with somebody who waits beside the field.
    critter* add_Enemy_Critter_From_Critter(critter& who, double scale = 1, const std::string& path = "p",
                                            int point = 0);
    critter& make_Critter(std::unique_ptr<profile_critter> record);
    /// The same with a record that stays with somebody else.
    critter& make_Critter(profile_critter& record);
    /// Takes somebody who walks off the field; everybody in play is told. A friend stays in the list of its side.
    void remove_Enemy(critter& who);
    /// The player has caught an enemy: it leaves, and this is its new record, without a trace of the battle.
    std::unique_ptr<profile_critter> catch_Enemy(critter& who);
    walk_points get_Walk_Points(const std::string& path) const override;

    // --- spots ------------------------------------------------------------------------------------------------------
    const std::vector<std::unique_ptr<spot>>& get_Spot_List() const { return spotList; }
    /// The free-for-all spot of that number, or none.
    spot* get_Spot_By_Num(int number) const;
    int get_Spot_Number(const critter& who) const override;
    int get_Spot_Count() const override { return static_cast<int>(spotList.size()); }
    std::vector<point> get_Spot_Places() const override;
    bool move_To_Spot(critter& who, int number) override;
    void send_To_Bench(critter& who) override { remove_Tower_From_Level(who); }
    /// A trap keeps a party critter where it is, on the field or on the bench.
    static bool is_Held(const critter& who);
    /// Places a party critter. Whoever stood there swaps with it or goes to the bench. False when one of both is held
    /// there or the spot is taken by somebody else.
    bool put_In_Spot(critter& who, spot& where);
    /// Sends a placed critter to the bench.
    void remove_Tower_From_Level(critter& who);

    // --- objects on the field ---------------------------------------------------------------------------------------
    path_effect* find_Path_Effect(const path_effect_test& test) const override;
    void add_path_effect(std::unique_ptr<path_effect> which, bool front = false, int index = -1) override;
    void remove_path_effect(path_effect& which) override;
    void remove_all_path_effect() override;
    point getGlobal(point onMap) const override;

    // --- growth -----------------------------------------------------------------------------------------------------
    int levelCap = -1;
    int get_Level_Cap() const override { return levelCap; }
    bool check_Level_Up(critter& who, int item = 0) override;
    /// Whoever holds the battle shows it, one entry after the other, and lets the updates wait meanwhile.
    std::deque<growth_entry> checkLevelUpList;
    void do_Mega_Evolve(critter& who) override;

protected:
    std::vector<critter_Tower*> towerList;
    std::vector<critter_Tower*> friendTowerList;
    critter_list friendWalkList;
    critter_list enemyList;
    std::vector<candy*> candyList;
    std::vector<path_effect*> pathEffectList;

private:
    template <class kind>
    void run_Friends(const std::vector<kind*>& list);
    void run_Enemies();
    void run_Path_Effects();
    void sweep();
    void fill_Friendly_List(critter_list& list) const;

    critter* add_Walker(critter& who, double scale, const std::string& path, int point, critter_list& side);
    void remove_Critter_From_Spot(critter& who);
    bool used_Held_Item(int item, critter& user, bool canPickup);

    _obj* const myParent;
    clip* myMap = nullptr;
    clip* myScreen = nullptr;
    std::vector<clip*> walkPointList;
    std::vector<std::unique_ptr<spot>> spotList;

    // Everything that has been on the field.
    std::vector<std::unique_ptr<profile_critter>> records;
    std::vector<std::unique_ptr<critter>> critters;
    std::vector<std::unique_ptr<candy>> candies;
    std::vector<std::unique_ptr<path_effect>> pathEffects;

    /// Whom enemies may attack in this update; kept so that no update makes it anew.
    critter_list friendlyNow;
};

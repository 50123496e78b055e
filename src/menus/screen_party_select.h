#pragma once

#include "level/drag_guide.h"
#include "menus/list_pages.h"
#include "shell/screen.h"

#include <memory>
#include <span>
#include <string>
#include <utility>
#include <vector>

class profile_critter;
class profile_story;

/// Where the player puts the party together before a level: six slots, and all owned critters below.
/// The party stands at the front of the owned list, since a loaded story takes its first six as the party.
class screen_Party_Select : public gameObj_Screen {
public:
    /// What the sort dialog sorts by, and its frames.
    enum setting : int {
        LEVEL_SETTING = 1,
        NUMBER_SETTING,
        NAME_SETTING,
        TYPE_SETTING,
        RARITY_SETTING,
        STATS_SETTING,
    };
    enum stat : int { STAT_HP = 1, STAT_ATTACK, STAT_DEFENSE, STAT_SPATTACK, STAT_SPDEFENSE, STAT_SPEED };

    explicit screen_Party_Select(_obj* parent, int page = 1);
    ~screen_Party_Select() override;

    void init() override;
    void run() override;
    void let_Go() override;

    // The sorts reorder all owned critters. The party stays as it is until the story is loaded again.
    void sort_By_Num(bool descending = true);
    void sort_By_Name(bool descending = true);
    void sort_By_Level(bool descending = true);
    void sort_By_Rarity(int variant);
    void sort_By_Type(int type);
    void sort_By_Stat(stat which);

protected:
    std::string get_BG_GFX() const override { return "gfx_screen_party_select_popup"; }
    void run_Screen() override;
    void mouse_Down_Screen(const mouse_event& event) override;
    void mouse_Move_Screen(const mouse_event& event) override;
    void mouse_Up_Screen(const mouse_event& event) override;

private:
    int ticks = 0;

    clip& get_Slot(int index) const;
    void clearParty();
    void reset_All();
    void set_Your_Critter();
    void set_Block(clip& block, const profile_critter& who);
    bool is_In_Party(const profile_critter& who) const;
    bool has_Party() const;
    /// A line below the storage: who is under the pointer, or what there is to say about the party.
    std::string get_Advice(const profile_critter* under) const;
    /// What comes before all that a single member has to do, or nothing.
    std::string get_Party_Advice() const;
    /// The places of the party whose owners do not stay in bed.
    std::span<profile_critter* const> get_Awake() const;
    /// Somebody who should fight with another attack that it knows, and that attack: one that the level asks for and
    /// too few use, or for newcomers one that hurts more.
    std::pair<const profile_critter*, int> find_Unlit() const;
    /// The one member that has something to light or to remember first: one errand at a time.
    const profile_critter* find_Called() const;
    /// Until that level is won. The line below the party helps newcomers more than others.
    bool has_To_Beat(int level) const;

    profile_critter* find_Pressed(const mouse_event& event) const;
    void start_Drag(point at);
    void drop(point at);
    void swap_Critter(std::size_t slot, profile_critter& who);
    void swap_Storage_Critter(std::size_t position, profile_critter& who);
    void removeFromParty(const profile_critter& who);

    void go_Back();
    void start();
    std::unique_ptr<gameObj_Screen> get_Level();

    template <class value_of>
    void sort(value_of get_Value, bool descending);

    profile_story& currentProfile;
    int partySize = 6;
    list_pages pages{21, "butt_"};
    /// A sort leaves the open page as it is, and what was looked for may lie on the first one.
    bool isSorted = false;
    std::vector<profile_critter*> storageCritter;
    std::unique_ptr<clip> grid;

    profile_critter* currentPressedCritter = nullptr;
    point pressedAt;
    std::unique_ptr<clip> draggingCritter;
    /// Shows a new player how somebody gets into the party.
    drag_Guide guide;
};

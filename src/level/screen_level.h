#pragma once

#include "battle/battle.h"
#include "level/critter_move_learn_parent.h"
#include "level/drag_guide.h"
#include "level/npc_trainer.h"
#include "level/screen_w_avatar.h"
#include "level/wave.h"
#include "platform/tween.h"

#include <algorithm>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

class critter_Block;
class critter_Tower;
class critterDrag;
class items;
class level_looks;
class level_map;
class profile_story;
class sound_channel;

/// The screen on which a battle is fought: the map, the player's party with its panels, the wave script that sends the
/// enemies, the bag and everything that the player's hand does. Each level is a class of its own that fills the hooks.
/// It is used for one attempt.
class screen_Level : public screen_wAvatar, public _waves_enabled, public _critter_move_learn_parent {
public:
    explicit screen_Level(_obj* parent);
    ~screen_Level() override;

    static constexpr int PAUSE_KEY = 'P';

    /// Reads the map, builds interface and party, and opens the first dialog.
    void init() override;

    /// Critters, spots, candies and whatever lies on the map, and the rules by which they fight.
    battle myBattle{this};

    wave* get_Wave() const { return currentWave.get(); }
    bool is_Secret() const { return isSecret; }
    profile_story& get_Profile() const { return *currentProfile; }
    /// What the dialog of a lost level says.
    virtual std::string say_Why_Lost() const;
    /// So many friends should fight here with the attacks that a lesson names; 0 where the level does not say.
    virtual int count_Asked(std::string_view /*lesson*/) const { return 0; }

    _obj& get_Bus() override { return *this; }
    bool send_Message(message& what) override;

    // --- party ------------------------------------------------------------------------------------------------------
    void capture_Critter(critter& who);
    /// What the evolution dialog calls when a critter has evolved: some leave a second one behind.
    void check_For_Split_Evolution(critter& who);
    bool have_In_Party(int number) const;
    bool have_In_Party_Type(int type) const;
    bool have_Space_In_Party() const;
    void receive_Money(int amount);

    // --- wave script ------------------------------------------------------------------------------------------------
    critter* add_Enemy_Critter(std::unique_ptr<profile_critter> who, double scale = 1, const std::string& path = "p",
                               int point = 0) override;
    critter* add_Friendly_Critter_on_Path(std::unique_ptr<profile_critter> who, const std::string& path, int point,
                                          double scale = 1) override;
    void update_Wave_Info(int current, int total) override;
    void show_Shiny_Popup(const profile_critter& who) override;
    std::string get_Current_Time_Name() const override { return get_Time_Name(get_Time()); }
    /// The script has nobody more to send.
    void end_Wave();

    // --- time of day ------------------------------------------------------------------------------------------------
    /// 0 to 240 from 3 AM on, ten for an hour: morning to 69, day to 179, then night.
    int get_Time() const;
    static std::string get_Time_Name(int time);
    /// Such as "3AM Morning".
    std::string get_Current_Time_Formatted() const;
    bool is_Night() const { return get_Time_Name(get_Time()) == "night"; }

    // --- play -------------------------------------------------------------------------------------------------------
    /// The battle runs: it has begun, the player has not paused, nothing is dragged and no dialog is open. Each of them
    /// holds it by itself.
    bool is_Level_Playing() const;
    /// Somebody could be dragged now, also while the player has paused.
    bool is_Hand_Free() const;
    void set_Pause(bool paused);
    /// Hides the button and switches the key off.
    void disable_Pause();
    int get_Speed() const { return gameSpeed; }
    /// Battle updates a tick, 1 to 4.
    void change_Speed(int speed);
    /// With `doReadyGo` it opens the countdown, whose end calls it again without.
    void start_Level(bool doReadyGo = true);
    /// Leaves the level, for the level select if there is no other screen.
    void end_Level(std::unique_ptr<gameObj_Screen> backScreen = nullptr);

    // --- interface --------------------------------------------------------------------------------------------------
    void mouse_Down(const mouse_event& event) override;
    void mouse_Up(const mouse_event& event) override;
    void mouse_Move(const mouse_event& event) override;
    void let_Go() override;
    bool is_Ending() const override { return levelEnded || afterWin; }
    void key_Down(const key_event& event) override;
    void key_Up(const key_event& event) override;
    void reset_KeyList() override { keyList.emplace(); }
    /// A dialog ends whatever the player drags, without a drop.
    void add_Popup(std::unique_ptr<screen_Popup> popup) override;
    void remove_Popup() override;

    clip* get_UI() const { return gfx_UI; }
    void hide_UI() override;
    void show_UI() override;
    void pause_Level_Music() override;
    void resume_Level_Music() override;
    void show_Replace_Move(critter* who, profile_critter& record, int attack) override;
    void changed_Move_Update() override {}

    critter* get_Commanded_Critter() const { return currentlyCommandedCritter; }
    void select_Command_Critter(critter* who);
    /// Shows attacks and targeting of a placed critter.
    void check_Critter(critter_Tower& who);
    void return_From_Check_Critter(critter_Tower& who);

    // --- bag --------------------------------------------------------------------------------------------------------
    /// Puts an item on the bag button.
    void set_Item(int which);
    void create_Drag_Item();
    void remove_Drag_Item(bool used);
    items* get_Drag_Item() const { return itemDrag.get(); }
    /// The party critter under the dragged item, on the map or on its panel, or none.
    critter_Tower* item_Select_Tower() const;
    /// The enemy under it that can be caught now, or none. It is lifted above the map while the item is over it.
    critter* item_Select_Enemy();

protected:
    // --- what a level fills -----------------------------------------------------------------------------------------
    virtual int get_Total_Candy() const { return 1; }
    /// Puts the map where the level begins. Every zoom brings it back there.
    virtual void reset_Map_Position();
    virtual std::unique_ptr<wave> get_Level_Wave();
    /// Critters up to this level gain more experience.
    virtual int critter_Bonus_Level() const { return 0; }
    /// A step of the zoom buttons.
    virtual double get_Zoom_Step() const { return 0.25; }
    /// Looks for the end and begins it; true when there was one.
    virtual bool check_For_End_Of_Game();
    virtual bool check_If_Enemy_Is_Defeated() const;
    virtual bool check_If_All_Fainted() const;

    // --- for levels of other kinds: those of the story do without ---------------------------------------------------
    virtual std::string get_Level_Music() const { return "battleWildMusic"; }
    /// Party critters fight at this level at most; -1 for their own.
    virtual int get_Effective_Level() const { return -1; }
    virtual bool level_Evolve_Conditions(critter&) const { return false; }
    /// What comes after a won level.
    virtual std::unique_ptr<gameObj_Screen> get_Win_Popup();
    /// A dialog before all others. It calls `start_Level` when it ends.
    virtual std::unique_ptr<screen_Popup> get_Intro_Popup() { return nullptr; }
    /// Opponents with critters of their own, added before the countdown.
    virtual void init_NPCTrainers() {}
    void add_NPC_Trainer(std::unique_ptr<npcTrainer> who) { npcTrainers.push_back(std::move(who)); }
    /// The light of the day lies over the map, and its hour stands above.
    virtual bool showTime() const { return false; }
    // What a level may want to know. The last one answers messages that nobody else on the field does.
    virtual void your_Tower_Fainted() {}
    virtual void do_When_Critter_Evolves(critter&) {}
    virtual void level_Message(int) {}
    virtual void hit_Life_Beam(critter&, int) {}
    virtual bool subClass_Message(message&) { return false; }

    // --- what a level can do ----------------------------------------------------------------------------------------
    /// The player gets a new critter; it joins the party while there is room.
    profile_critter& own_Critter(std::unique_ptr<profile_critter> record);
    /// Both zoom buttons; levels also press them to open zoomed out.
    void zoom_In() { zoom(get_Zoom_Step()); }
    void zoom_Out() { zoom(-get_Zoom_Step()); }
    void i_Win();
    void i_Lose();

    /// The secret wave comes in place of the level's own.
    bool isSecret = false;

private:
    // --- setup: level_setup.cpp -------------------------------------------------------------------------------------
    void init_Level_BG(clip& border);
    void init_Time_Gfx();
    void do_Intro();
    void init_UI();
    void init_Your_Critter();
    critter_Tower& add_Critter_To_UI(std::size_t slot, profile_critter& record, bool highlight);
    void set_items();
    void set_UI_Time();
    void update_Money();

    // --- one tick: level_run.cpp ------------------------------------------------------------------------------------
    void run() override;
    void run_Looks();
    void offer_Speed();
    void run_Screen() override;
    void battle_Update();
    void check_keyboardInput();
    void scroll_At_Edge();
    void set_Level_Attempted();
    void unlock_Next_Level();
    void start_Level_Music(double start = 0);

    // --- input: level_input.cpp -------------------------------------------------------------------------------------
    void mouse_Down_Screen(const mouse_event& event) override;
    void mouse_Up_Screen(const mouse_event& event) override;
    bool press_Panels(const mouse_event& event);
    void press_Buttons(const mouse_event& event);
    void open_Bag();
    void press_Item();
    void speed_Up() { change_Speed(std::min(4, gameSpeed + 1)); }
    void speed_Down() { change_Speed(std::max(1, gameSpeed - 1)); }
    void open_Menu();
    void press_Pause();
    void zoom(double change);
    void select_Command_Critter_Attack(int slot);
    point get_Place_On_Map() const;
    /// The pointer is still where the last press was.
    bool is_Click() const;
    /// The same on the map, which may have been scrolled since.
    bool is_Click_On_Map() const;
    /// The placed party critter under the pointer, or none.
    critter_Tower* find_Grabbed() const;
    /// Brings whatever is in the hand, or lifted above the map, to its place when pointer or map have moved.
    void move_Drags();

    // --- a critter in the hand: level_place.cpp ---------------------------------------------------------------------
    void create_Drag_Critter(critter_Tower& who);
    void run_Drag();
    void drop_Critter();
    void remove_Drag_Critter();
    spot* find_Drop_Spot() const;
    void show_Spot_Marks(const profile_critter* who);
    void call_For_Somebody();
    void guide_Hand();
    const spot* find_Good_Spot() const;
    const clip* find_Better_Attack() const;

    // --- progress: level_progress.cpp -------------------------------------------------------------------------------
    bool do_Check_Level_Up_List();
    bool check_Learn_Move(critter& who);
    void show_Learn_Move(critter& who, int attack);
    void show_Evolve(critter& who, int item);
    bool may_Evolve(critter& who) const;
    void add_To_Party(profile_critter& record);

    // --- what happens on the field: level_field.cpp -----------------------------------------------------------------
    void critter_Fainted(critter& who);
    void critter_Escaped(critter& who);
    void show_Lifted_Enemy();
    void returnEnemyToBG();

    profile_story* currentProfile;
    std::string sponsor;

    std::vector<std::unique_ptr<critter_Block>> blocks;
    std::unique_ptr<wave> currentWave;
    std::vector<std::unique_ptr<npcTrainer>> npcTrainers;

    std::unique_ptr<level_map> map;
    /// All that is only seen.
    std::unique_ptr<level_looks> myLooks;
    clip* gfx_UI = nullptr;
    bool started = false;
    bool hitPause = false;
    bool pauseDisabled = false;
    bool levelEnded = false;
    /// The level is won, and this comes when the last blow has been seen for so many ticks.
    std::unique_ptr<gameObj_Screen> afterWin;
    int lastBlow = 0;
    int gameSpeed = 1;
    /// For how many ticks only a few enemies have been left, and nobody new comes.
    int lull = 0;
    hopping speedHops;

    critter* currentlyCommandedCritter = nullptr;
    std::unique_ptr<critterDrag> currentDrag;
    int dragTimer = 0;
    /// Nobody of the party stands on the field, so this one asks to be placed.
    const critter_Tower* caller = nullptr;
    drag_Guide guide;
    std::unique_ptr<items> itemDrag;
    /// The last drag, whose drop may still be at work.
    std::unique_ptr<items> endedDrag;
    int itemSelected = 0;
    critter* lastSelectedEnemy = nullptr;
    /// Its place on the map, to which it returns.
    point liftedFrom;

    /// Where the pointer is on the stage.
    point pointer;
    /// Where the last press was, on the stage and on the map.
    point pressedAt;
    point pressedOnMap;
    /// The keys that are held. None from the end of a dialog, or the start of a closer look at a critter, to the next
    /// press: what is let go then means nothing.
    std::optional<std::set<int>> keyList;

    std::shared_ptr<sound_channel> levelMusicChannel;
    double levelMusicPosition = 0;
};

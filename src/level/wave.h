#pragma once

#include "shell/game_obj.h"

#include <memory>
#include <string>

class critter;
class profile_critter;

/// What a wave script can do on its level.
class _waves_enabled {
public:
    /// Puts an enemy on a path and answers it; none when the map has no such path.
    virtual critter* add_Enemy_Critter(std::unique_ptr<profile_critter> who, double scale = 1,
                                       const std::string& path = "p", int point = 0) = 0;
    /// A friend that walks a path and is defended like the candies.
    virtual critter* add_Friendly_Critter_on_Path(std::unique_ptr<profile_critter> who, const std::string& path,
                                                  int point, double scale = 1) = 0;
    virtual void update_Wave_Info(int current, int total) = 0;
    /// Says that a rare variant has come.
    virtual void show_Shiny_Popup(const profile_critter& who) = 0;
    /// "morning", "day" or "night".
    virtual std::string get_Current_Time_Name() const = 0;
    virtual _obj& get_Bus() = 0;

protected:
    ~_waves_enabled() = default;
};

/// The schedule of a level's enemies: a clock that calls `do_Wave`, which sends some, sets the clock anew and counts
/// on. The level owns it, tells it of every enemy that is gone, and is won when it has finished and nobody is left.
class wave {
public:
    explicit wave(_waves_enabled& level);
    virtual ~wave() = default;
    wave(const wave&) = delete;
    wave& operator=(const wave&) = delete;

    virtual int get_Total_Waves() const { return 0; }
    int get_Current_Wave() const { return currentWave; }
    /// Everybody has been sent.
    bool is_Finished() const { return finished; }

    /// One battle update.
    void run();
    /// Begins with wave 1; the first step comes 60 updates later.
    void start_Wave();
    void wave_Finished();
    /// Stops the clock.
    void destroy_Wave();

    /// An enemy has fainted or left.
    virtual void defeated_Critter(const profile_critter&) {}
    /// The player has caught one.
    virtual void capture_Critter(const profile_critter&) {}

    /// The record of an enemy to be sent: counts rare variants and announces them.
    std::unique_ptr<profile_critter> create_Critter_Profile(int who = 0, int randomNum = 0, int whichLevel = 0);

protected:
    /// The next step of the schedule.
    virtual void do_Wave() {}
    /// The recipe of an enemy; the three numbers mean what the script wants.
    virtual std::unique_ptr<profile_critter> get_Critter_Profile(int who, int randomNum, int whichLevel) = 0;

    /// Shows that wave as the current one.
    void update_Wave(int which = 1);

    // --- for the recipes --------------------------------------------------------------------------------------------
    /// Makes it an elemental variant of that type.
    static void Set_Element(profile_critter& who, int element);
    /// The type that goes with the player's account.
    static int get_Trainer_Specific_Elemental();
    /// Rolls for a rare elemental variant.
    void get_Value(profile_critter& who);
    /// A wild one may have evolved already.
    static void get_Evolution(profile_critter& who);
    /// The attacks that its species begins with.
    static void get_Starting_Moves(profile_critter& who);

    _waves_enabled& myParent;
    int currentWave = 1;
    /// The step within the current wave.
    int turn = 0;
    /// Updates until the next step, off when 0 or less.
    int currentSetTime = -1;

private:
    static constexpr int MAX_SHINY_PER_LEVEL = 3;
    static constexpr int MAX_SHINY_PER_RUN = 5;

    /// With a trainer pass rare variants come the more often the longer none has come.
    static inline int shinyCounting = 0;
    bool trainerPass;

    int currentTime = 0;
    int shinyCount = 0;
    bool finished = false;
};

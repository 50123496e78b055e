#pragma once

#include "battle.h"
#include "battle/critter_tower.h"
#include "level/screen_level.h"
#include "platform/stage.h"
#include "root/main.h"
#include "sight.h"

#include <algorithm>
#include <map>
#include <utility>
#include <vector>

/// The player at one level: looks at the field a few times a second, and does what a mouse and a keyboard can do, one
/// thing after the other.
class hand {
public:
    hand(profile_story& whose, const style& way, memory& seen, const attack_experience& experience);
    virtual ~hand() = default;

    /// From the countdown to the end.
    result play(long mostUpdates, album* pictures);

protected:
    // --- one look after the other: hand.cpp -------------------------------------------------------------------------
    void remember();
    void key(int code);
    virtual void answer_Dialog();
    virtual void look();
    std::vector<critter_Tower*> get_Ready() const;
    void finish();

    // --- who stands where: hand_place.cpp ---------------------------------------------------------------------------
    bool is_Hunter(const critter_Tower* who) const { return std::ranges::find(hunters, who) != hunters.end(); }
    /// "Four of yours stay beside him until he falls, then all go to the sweet!" Meanwhile he sends thieves past them.
    bool has_Lord() const { return story.get_Story_Level() == 18; }
    static constexpr int besideLord = 4;
    bool strikes_Boss_Only(const critter_Tower* who) const { return is_Hunter(who) && !has_Lord(); }
    /// The best at standing foes go for them and stay there.
    void choose_Hunters();
    /// Some bosses can be struck from afar, from their own places.
    static bool reaches(const spot& from, const critter& foe);
    /// What a critter could do to those who stand, from a place.
    virtual double get_Duel(const spot& from, const critter& who) const;
    /// One boss after the other: the weaker they are, the faster they throw. The one that can be felled soonest comes
    /// first.
    void choose_Focus();
    double get_Strength(const critter_Tower& who) const;
    /// The length of road in reach of each spot, counted where walkers really go.
    std::map<const spot*, double> get_Coverage() const;
    /// The corners of each road, in order.
    std::vector<walk_points> get_Roads() const;
    void place_Waiting();
    double get_Weight(const critter& foe, const way_Ahead& way) const;
    double rate_Spot(const spot& where) const;
    bool is_Guest(const critter_Tower* who) const;
    /// Whoever stands on the third place of that level is swallowed and comes back much stronger. Everybody gets his
    /// turn.
    void feed_Boss();
    /// In the bay, whoever sits in a bubble goes in front of the sweet with the ring.
    void stop_Ball();
    /// Against standing foes alone everybody goes where it does most.
    bool move_To_Duel();
    bool move_One();

    // --- attacks, targets and the ball: hand_attack.cpp -------------------------------------------------------------
    bool is_Slowed(const critter& foe) const { return foe.stopped > 0 || foe.get_Factor(STAT_SPEED) < 0.6; }
    void choose_Attacks();
    /// Who hurts friends as well is stopped in time, and never more than one does so.
    double get_Patience(const critter_Tower& user) const;
    void choose_Targets();
    void catch_Some();
    /// What a critter could do with the best of what it can know by now, in a crowd and against a single foe.
    double get_Worth(const profile_critter& who) const;
    /// One that would better the team, or of a kind that the player has never had: nobody knows what is in it.
    double get_Wish(const profile_critter& wild) const;

    // --- dangers that a player sees coming: hand_dodge.cpp ----------------------------------------------------------
    /// Something that flies: where it was when last looked at, and which way it goes.
    struct seen_object {
        point at;
        point way;
        int looks = 0;
        bool isThere = false;
        double width = 0;
        /// The potion that makes immune against it, and whether it follows its victim.
        const char* potion = nullptr;
        bool chases = false;
        int fled = 0;
    };
    static void know_Look(seen_object& seen, const path_effect& which);
    void watch_Objects();
    /// Where things that hurt have come from: who stands beside is hit at once.
    void remember_Thrower(const seen_object& thrown);
    bool is_Beside_Thrower(const spot& where, const critter* who) const;
    static bool is_Immune(const critter* who, const seen_object& to);
    static double get_Danger(point where, const seen_object& from, const critter* who);
    /// How soon something flies over a place, in pixels of its way; a large number when nothing does.
    double get_Danger(const spot& where, const critter* who = nullptr) const;
    bool is_Hot(const spot& where) const { return get_Danger(where) < 260; }
    /// One boss bursts after it has turned red and shaken for a while. Who knows it takes everybody off in time.
    bool hide_From_Burst();
    /// Gets one critter out of the way of what comes next.
    virtual void dodge();
    bool run_Away(critter_Tower& who, double soon);

    profile_story& story;
    const style& how;
    memory& known;
    const attack_experience& attacks;
    stage game;
    class main root;
    screen_Level* level = nullptr;
    result out;
    bool lost = false;
    bool isDuelNow = false;
    const critter* focus = nullptr;
    bool isBursting = false;
    double leastLife = 1e12;
    long lastProgress = 0;
    /// In the order in which they came: no choice may hang on where something lies in memory.
    std::vector<std::pair<const path_effect*, seen_object>> objects;
    std::vector<seen_object> throwers;
    long ticks = 0;
    std::map<const critter*, int> lives;
    critter_list foes;
    std::vector<critter_Tower*> hunters;
    /// Stays in the way of the ball until that is gone.
    critter_Tower* guard = nullptr;
    std::vector<std::pair<way_Ahead, double>> ways;
    std::map<const spot*, double> coverage;
    std::vector<const profile_critter*> met;
};

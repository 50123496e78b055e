#pragma once

#include "attacks/row_attack.h"
#include "attacks/script.h"
#include "battle/critter.h"
#include "battle/effects.h"
#include "battle/held.h"
#include "field/field_object.h"

#include <functional>
#include <memory>
#include <vector>

/// What a boss puts on somebody, or on itself.
struct stance {
    const char* clip = nullptr;
    bool loops = true;
    /// Warns the player: the clip is as large as the zoom of the level needs.
    bool warns = false;
    /// The key of the clip, for those who look for it.
    const char* key = "";
    /// A mark with a meaning of its own, such as "resistFire".
    const char* stamp = nullptr;
    double red = 0;
    rgb colour = 0xFF3300;
    bool still = false;
    bool shakes = false;
    /// How far, in pixels.
    double shakesBy = 6;
    /// A copy of its picture turns round and round.
    bool spins = false;
    /// How far its own picture shows meanwhile.
    double shows = 1;
    bool untouchable = false;
    /// Out of sight with all its bars and marks; it attacks nobody.
    bool hidden = false;
    /// Uses no attack.
    bool disabled = false;
    /// It cannot be moved; what frees from traps frees it.
    bool trapped = false;
    /// The player cannot take it off the field.
    bool kept = false;
};

/// Builds it, for attacks that are no boss's too.
std::unique_ptr<effects> new_Stance(attack& by, critter& who, const stance& what);

/// What a beam does, twice, to everybody in its line: a share of the total life, or else the damage of the attack.
struct ray {
    const char* clip = nullptr;
    double foes = 0;
    double friends = 0;
    bool isCrit = false;
    /// Takes a tenth of the life of foes for the boss and gives as much to its friends.
    bool ofLife = false;
    bool sparesFriends = false;
};

/// The attack of a boss, which plays the scripts of its row side by side: by the clock in all slots, and in its turns
/// while it is selected. Its owner uses it like any other attack, and each use is a turn.
class boss : public row_attack {
public:
    using row_attack::row_attack;
    ~boss() override;

    void run() override;
    void do_Attack(critter* aimedAt) override;
    void owner_Left() override;

    critter& owner() const { return *myParent; }
    _battle_field& field() const { return myParent->myLevel; }

    /// Turns that it has had.
    int turn = 0;
    /// Whom this turn is aimed at, for those who need somebody.
    critter* target = nullptr;
    /// Whom its scripts are after together.
    critter* prey = nullptr;

    // --- whom --------------------------------------------------------------------------------------------------------
    /// Those alive and in play, the boss left out.
    critter_list foes() const;
    critter_list friends() const;
    critter_list foes_In_Reach() const;
    /// `critter& who = co_await me.find();` waits until there is a foe, and draws one; or until a function finds
    /// somebody.
    template <script_test chooser>
    script_search<chooser> find(chooser choose) {
        return {choose};
    }
    auto find() {
        return find([this] { return draw(foes()); });
    }

    // --- where -------------------------------------------------------------------------------------------------------
    /// The first four spots of the map, which lie round such bosses, without that of a critter, if there is one.
    std::vector<point> places_Without(const critter* who) const;
    /// One of the list, which then no longer has it.
    static point draw_Out(std::vector<point>& places);
    /// The roads of the map that a boss may choose from, but for one.
    static std::vector<std::string> get_Roads(const _battle_field& level, const std::string& but);

    // --- what --------------------------------------------------------------------------------------------------------
    /// Wears it until the answer ends.
    [[nodiscard]] held put(critter& who, const stance& what);
    /// Marks somebody for a blow to come, so that the player sees it in time.
    [[nodiscard]] held mark(critter& who, const char* clip);
    /// Wears it for so many updates, or for good.
    void put_For(critter& who, const stance& what, int updates);
    /// Lets nobody of the other side leave any more, and answers whom it kept just now.
    critter_list keep_All();
    /// Shows a clip once, and then something may happen.
    void show(critter& who, const char* clip, std::function<void()> then = {});
    /// How long that takes.
    static int get_Length(const char* clip);
    /// Turns to somebody; false once that one has left.
    bool looks_At(const critter& who);
    /// Shows that it has gained something.
    void shake();
    /// Takes a share of the total life, whatever the types; with a type times its effectiveness.
    void hurt(critter& who, double share, int type = 0);
    /// Sends an object from where it is. The answer is for settings only: who wants to watch it keeps a `node_link`.
    path_effect_object& send(const object_row& what, point to = {}, critter* after = nullptr);
    /// Strikes everybody on the line to a place of the map, and is seen to point at whoever is marked there.
    void beam(point toward, const ray& what, const critter* marked = nullptr);
    /// Another attack in its own name, at once.
    void borrow(int number, critter* target = nullptr);
    /// The weaker it is, the sooner it strikes again.
    int hurry(int updates) const;

private:
    bool play(bool isTurn);

    std::vector<script> scripts;
    bool isBusy = false;
    bool stopped = false;
};

// --- scripts of several bosses ---------------------------------------------------------------------------------------

/// Somebody is marked, and is struck a while later: take it off the field or out of the way. Whoever leaves at once is
/// struck where it stood.
struct marking {
    int first = 0;
    /// From the mark to the strike, and from there to the next mark.
    int hold = 0;
    int next = 0;
    /// The boss stands still meanwhile.
    bool stands = false;
    void (*strike)(boss& me, critter& who) = nullptr;
    /// How many are marked at a time; left out, one.
    std::size_t (*count)(const boss& me) = nullptr;
};
script mark_And_Strike(boss& me, marking how);
/// Does nothing.
script stand_By(boss& me);
/// Marks one every so many turns, and burns the whole way to it a while later: move it.
script mark_And_Burn(boss& me, int first, int hold, int every, ray line);

/// For the rows of what flies to one critter alone: it ends when that one has left.
bool has_Lost_Target(path_effect_object& me);
/// For what its thrower holds: it ends with that one too.
bool has_Lost_Either(path_effect_object& me);

/// Until an object that was sent has landed or ended.
inline script_rest until_Gone(const node_link<path_effect_object>& sent) {
    return updates(script_rest::endless).or_As_Soon_As([&sent] { return !sent.get() || sent.get()->removed; });
}

// --- flights of critters, for attacks that are no boss's too -------------------------------------------------------

/// How a critter flies to another place.
struct passage {
    double speed = 30;
    /// Degrees that it turns in each update.
    double spin = 0;
    /// Shows one side after the other.
    bool turnsRound = false;
    /// Out of reach and unable to attack until it has landed; otherwise only its picture is gone.
    bool isAway = false;
    /// It is there already, out of reach but able to attack, while whoever threw it holds its picture.
    bool isAhead = false;
    /// Flies to wherever that one is by then.
    critter* after = nullptr;
};

/// A copy of a critter's picture flies from one place to another, unless that one falls meanwhile. The critter does
/// not.
path_effect_object& fly_Copy(attack& by, critter& who, point from, point to, const passage& how);
/// Such a copy flies there. Until it has landed the critter stands still; then it stands there, unless `landed` of the
/// answer is given something else to do.
path_effect_object& carry(attack& by, critter& who, point to, const passage& how = {});
/// The same, to a path of the map on which it then walks on: where the path passes that height, or to its start.
/// Nothing where the map has no such path.
void carry_To_Path(attack& by, critter& who, const std::string& path, double height, const passage& how = {});
void carry_To_Start(attack& by, critter& who, const std::string& path);

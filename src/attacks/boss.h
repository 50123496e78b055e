#pragma once

#include "attacks/row_attack.h"
#include "battle/critter.h"
#include "battle/effects.h"
#include "battle/held.h"
#include "field/field_object.h"

#include <array>
#include <coroutine>
#include <exception>
#include <functional>
#include <limits>
#include <memory>
#include <type_traits>
#include <utility>
#include <vector>

class boss;

/// One thing that a boss does over and over, written as it reads: throw, wait, throw again. The boss goes on with it in
/// every update; between two lines it rests in `co_await wait(...)` or `co_await until(...)`.
class script {
public:
    struct promise_type {
        int updates = 0;
        /// That many updates are lost, and then the rest goes on.
        int lost = 0;
        std::function<bool()> test;

        script get_return_object() { return script(std::coroutine_handle<promise_type>::from_promise(*this)); }
        std::suspend_always initial_suspend() noexcept { return {}; }
        std::suspend_always final_suspend() noexcept { return {}; }
        void return_void() {}
        void unhandled_exception() { throw; }
    };

    script(script&& other) noexcept : frame(std::exchange(other.frame, nullptr)) {}
    script& operator=(script&& other) noexcept {
        std::swap(frame, other.frame);
        return *this;
    }
    ~script() {
        if (frame)
            frame.destroy();
    }

    /// True when its next line is due in this update.
    bool is_Due();
    void go_On() { frame.resume(); }
    void put_Off(int updates) { frame.promise().lost = updates; }

private:
    explicit script(std::coroutine_handle<promise_type> made) : frame(made) {}
    std::coroutine_handle<promise_type> frame;
};

/// A rest in a script.
struct script_rest {
    int updates;
    std::function<bool()> test;
    bool isOver = false;

    bool await_ready() const noexcept { return isOver; }
    void await_suspend(std::coroutine_handle<script::promise_type> frame) {
        frame.promise().updates = updates;
        frame.promise().test = std::move(test);
    }
    void await_resume() const noexcept {}
};

/// What a script waits for: a test that holds pointers or references to what the script keeps, and nothing of its own,
/// which some compilers would free twice.
template <class kind>
concept script_test = std::is_trivially_copyable_v<kind>;

/// So many updates pass, and the next one acts; a test may end the rest before its time.
inline script_rest wait(int updates) {
    return {updates, {}};
}
script_rest wait(int updates, script_test auto early) {
    return {updates, early};
}
/// Asked in each update, the next one being the first.
script_rest until(script_test auto test) {
    return {std::numeric_limits<int>::max(), test};
}
/// The same, but where it holds already the script goes on at once.
script_rest once(script_test auto test) {
    return {std::numeric_limits<int>::max(), test, test()};
}
/// Until an object that was sent has landed or ended.
inline script_rest until_Gone(const node_link<path_effect_object>& sent) {
    return until([&sent] { return !sent.get() || sent.get()->removed; });
}

/// Waits until a function finds somebody. It is asked at once, and then in each update.
template <script_test chooser>
struct script_search {
    chooser choose;
    critter* found = nullptr;

    bool await_ready() { return (found = choose()) != nullptr; }
    void await_suspend(std::coroutine_handle<script::promise_type> frame) {
        frame.promise().updates = std::numeric_limits<int>::max();
        frame.promise().test = [this] { return await_ready(); };
    }
    critter& await_resume() const noexcept { return *found; }
};

/// What a boss puts on somebody, or on itself.
struct stance {
    const char* clip = nullptr;
    bool loops = true;
    /// Warns the player: the clip is as large as the zoom of the level needs.
    bool warns = false;
    /// The clip stands in the place of the critter's picture.
    bool instead = false;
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
    /// Its picture fades, and a copy turns round and round.
    bool spins = false;
    bool untouchable = false;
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
    /// In place of the power of the attack.
    int power = 0;
    bool isCrit = false;
    /// Takes a tenth of the life of foes for the boss and gives as much to its friends.
    bool ofLife = false;
    bool sparesFriends = false;
};

/// The attack of a boss, which is no attack at all: its scripts run side by side while it is selected and its owner
/// fights against the player. Sleep, frost and cooldowns do not stop them.
class boss : public row_attack {
public:
    using row_attack::row_attack;
    ~boss() override;

    bool works_By_Itself() const override { return true; }
    void run() override;
    void owner_Left() override;

    critter& owner() const { return *myParent; }
    _battle_field& field() const { return myParent->myLevel; }

    /// How often it has lost life.
    int hitsTaken = 0;
    /// How many its own rolls have hit.
    int hitsDone = 0;
    void parent_Took_Damage() override { ++hitsTaken; }

    /// Updates since it began.
    int clock = 0;
    /// False while sleep, frost or a flinch would keep it from an ordinary attack.
    bool is_Able() const;
    /// `co_await me.once_Able();` for those whom that does hold back.
    script_rest once_Able() {
        return once([this] { return is_Able(); });
    }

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
    /// The first four spots of the map, which lie round such bosses, without that of a critter.
    std::vector<point> places_Without(const critter& who) const;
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
    void show(critter& who, const char* clip);
    /// How long that takes.
    static int get_Length(const char* clip);
    /// Shows that it has gained something.
    void shake();
    /// Takes a share of the total life, whatever the types; with a type times its effectiveness.
    void hurt(critter& who, double share, int type = 0);
    /// Sends an object from where it is. The answer is for settings only: who wants to watch it keeps a `node_link`.
    path_effect_object& send(const object_row& what, point to = {}, critter* after = nullptr);
    /// Strikes everybody on the line to a place of the map.
    void beam(point toward, const ray& what);
    /// A copy of a critter's picture flies from one place to another, turning round and round. The critter does not.
    path_effect_object& fly_Copy(const critter& who, point from, point to, double speed = 15) {
        return fly_Copy(*this, who, from, to, speed);
    }
    static path_effect_object& fly_Copy(attack& by, const critter& who, point from, point to, double speed);
    /// Such a copy flies there. Until it has landed the critter is hidden, still and out of reach; then it
    /// stands there, unless `landed` of the answer is given something else to do.
    path_effect_object& carry(critter& who, point to, double speed = 30) { return carry(*this, who, to, speed); }
    /// The same, to a path of the map on which it then walks on. Without a number it lands where the path passes the
    /// height that it flies at. Nothing where the map has no such path.
    void carry_To_Path(critter& who, const std::string& path, int number = -1) {
        carry_To_Path(*this, who, path, number);
    }
    // For attacks that are no boss's.
    static path_effect_object& carry(attack& by, critter& who, point to, double speed);
    static void carry_To_Path(attack& by, critter& who, const std::string& path, int number);
    /// Another attack in its own name, at once.
    void borrow(int number, critter* target = nullptr);
    /// Ends all stages and answers what they were, in the order of `battle_stat`.
    static std::array<int, NO_STAT> take_Off(critter& who);
    /// The weaker it is, the sooner it strikes again.
    int hurry(int updates) const;

private:
    std::vector<script> scripts;
    bool isBusy = false;
    bool stopped = false;
};

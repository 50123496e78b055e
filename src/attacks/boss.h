#pragma once

#include "attacks/row_attack.h"
#include "battle/critter.h"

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
    void put_Off(int updates) { frame.promise().updates = updates; }

private:
    explicit script(std::coroutine_handle<promise_type> made) : frame(made) {}
    std::coroutine_handle<promise_type> frame;
};

/// A rest in a script.
struct script_rest {
    int updates;
    std::function<bool()> test;

    bool await_ready() const noexcept { return false; }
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

/// What a boss puts on somebody, or on itself.
struct stance {
    const char* clip = nullptr;
    bool loops = true;
    /// The key of the clip, for those who look for it.
    const char* key = "";
    /// A mark with a meaning of its own, such as "resistFire".
    const char* stamp = nullptr;
    double red = 0;
    bool still = false;
    bool shakes = false;
    bool untouchable = false;
    bool hidden = false;
    /// The player cannot take it off the field.
    bool kept = false;
};

/// Holds what a script has put on somebody, and takes it off when it ends.
class held {
public:
    held() = default;
    explicit held(std::shared_ptr<effects*> what) : worn(std::move(what)) {}
    held(held&&) = default;
    held& operator=(held&& other) noexcept {
        end();
        worn = std::move(other.worn);
        return *this;
    }
    ~held() { end(); }

    void end();
    bool is_On() const { return worn && *worn; }

private:
    std::shared_ptr<effects*> worn;
};

/// The attack of a boss, which is no attack at all: its scripts run side by side while it is selected and its owner
/// fights against the player. Sleep, frost and cooldowns do not stop them.
class boss : public row_attack {
public:
    boss(const attack_row& what, critter* who);
    ~boss() override;

    /// The owner does not use it; it works by itself.
    bool can_Do_Something(critter*) override { return false; }
    void run() override;
    void owner_Left() override;

    critter& owner() const { return *myParent; }
    _battle_field& field() const { return myParent->myLevel; }

    // --- whom --------------------------------------------------------------------------------------------------------
    /// Those alive and in play, the boss left out.
    critter_list foes() const;
    critter_list friends() const;
    /// One of the list, drawn; none, without a draw, from an empty one.
    static critter* draw(const critter_list& from);

    // --- what --------------------------------------------------------------------------------------------------------
    /// Wears it until the answer ends.
    [[nodiscard]] held put(critter& who, const stance& what);
    /// Wears it for so many updates, or for good.
    void put_For(critter& who, const stance& what, int updates);
    void show(critter& who, const char* clip);
    /// Takes a share of the total life, whatever the types.
    void hurt(critter& who, double share);
    void send(std::unique_ptr<path_effect> what, bool front = false);
    /// Another attack in its own name, at once.
    void borrow(int number, critter* target = nullptr);
    /// Only a picture flies; something may happen where it lands.
    void fly_Picture(critter& from, critter& to, std::function<std::unique_ptr<clip>()> picture,
                     std::function<void()> landed = {});
    /// The weaker it is, the sooner it strikes again.
    int hurry(int updates) const;

private:
    std::unique_ptr<effects> make(critter& who, const stance& what);

    std::vector<script> scripts;
    bool isBusy = false;
    bool stopped = false;
};

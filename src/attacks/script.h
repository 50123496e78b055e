#pragma once

#include <coroutine>
#include <cstdint>
#include <functional>
#include <limits>
#include <type_traits>
#include <utility>

class critter;

// What a boss does over and over, written as it reads: throw, rest, throw again. A script rests in one of three kinds
// of time, and what it waits for after that (`until`, `once`, `find`) is asked as often:
//
//     co_await updates(60);  // by the clock, whatever becomes of the boss
//     co_await turns(60);    // its turns: confusion costs some of them, and the row may ask for more
//     co_await uses(2);      // its turns, with a cooldown after each, as between ordinary attacks
//
// So many pass, and the next one acts.

enum class pace : std::uint8_t { update, turn, use };

/// What a script waits for: a test that holds pointers or references to what the script keeps, and nothing of its own,
/// which some compilers would free twice.
template <class kind>
concept script_test = std::is_trivially_copyable_v<kind>;

/// A rest in a script.
struct script_rest {
    static constexpr int endless = std::numeric_limits<int>::max();

    pace in = pace::update;
    int left = endless;
    /// Ends the rest before its time.
    std::function<bool()> test = {};
    /// The same, but asked in each update, whatever the rest is counted in.
    std::function<bool()> alarm = {};
    /// Goes on in the kind of time of the rest before.
    bool goesOn = false;
    bool isOver = false;

    script_rest or_As_Soon_As(script_test auto happens) && {
        alarm = happens;
        return std::move(*this);
    }

    bool await_ready() const noexcept { return isOver; }
    template <class promise>
    void await_suspend(std::coroutine_handle<promise> frame) {
        frame.promise().rest(std::move(*this));
    }
    void await_resume() const noexcept {}
};

/// One thing that a boss does over and over. The boss goes on with it; it begins by the clock.
class script {
public:
    struct promise_type {
        script_rest now;

        void rest(script_rest&& next) {
            if (next.goesOn)
                next.in = now.in;
            now = std::move(next);
        }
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

    /// One update passes, or else one turn of the boss: true when the next line is due.
    bool is_Due(bool isTurn) {
        if (frame.done())
            return false;
        script_rest& rest = frame.promise().now;
        if (!isTurn && rest.alarm && rest.alarm())
            return true;
        if (isTurn == (rest.in == pace::update))
            return false;
        if (rest.test && rest.test())
            return true;
        return rest.left != script_rest::endless && rest.left-- == 0;
    }
    /// True while its turns cost a cooldown.
    bool rests_In_Uses() const { return !frame.done() && frame.promise().now.in == pace::use; }
    void go_On() { frame.resume(); }

private:
    explicit script(std::coroutine_handle<promise_type> made) : frame(made) {}
    std::coroutine_handle<promise_type> frame;
};

// --- rests -----------------------------------------------------------------------------------------------------------

inline script_rest updates(int count) {
    return {.in = pace::update, .left = count};
}
inline script_rest turns(int count) {
    return {.in = pace::turn, .left = count};
}
/// A turn in which the test holds ends it before its time.
script_rest turns(int count, script_test auto early) {
    return {.in = pace::turn, .left = count, .test = early};
}
inline script_rest uses(int count = 0) {
    return {.in = pace::use, .left = count};
}
/// Asked from the next update, turn or use on.
script_rest until(script_test auto test) {
    return {.test = test, .goesOn = true};
}
/// The same, but where it holds already the script goes on at once.
script_rest once(script_test auto test) {
    return {.test = test, .goesOn = true, .isOver = test()};
}

/// Waits until a function finds somebody. It is asked at once, and then as `until` is.
template <script_test chooser>
struct script_search {
    chooser choose;
    critter* found = nullptr;

    bool await_ready() { return (found = choose()) != nullptr; }
    void await_suspend(std::coroutine_handle<script::promise_type> frame) {
        frame.promise().rest({.test = [this] { return await_ready(); }, .goesOn = true});
    }
    critter& await_resume() const noexcept { return *found; }
};

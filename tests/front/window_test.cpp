/*
 * Plays with a window from the inside and checks what comes back out. Once a tick run() takes one
 * step: it widens the window, then queues SDL events, then raises SIGHUP, while the other handlers
 * write what reaches the stage into one list. The order matters, since the pushed positions assume
 * the new size and the signal ends run_Window, after which the list is compared.
 */
#include "front/window.h"

#include <cmath>
#include <csignal>
#include <cstdlib>
#include <string>
#include <vector>

#include <SDL.h>
#include <gmock/gmock.h>

namespace {

/// Plays with the window from inside the game: one step a tick.
struct player : stage_listener {
    std::vector<std::string> heard;
    int ticks = 0;

    static std::string write(const char* what, point at) {
        // Rounded to whole units, so that small errors of scaling cannot spoil the comparison.
        return std::string(what) + " " + std::to_string(std::lround(at.x)) + "," + std::to_string(std::lround(at.y));
    }
    static void push_Mouse(Uint32 type, int x, int y) {
        SDL_Event event{};
        event.type = type;
        if (type == SDL_MOUSEMOTION) {
            event.motion.x = x;
            event.motion.y = y;
        } else {
            event.button.button = SDL_BUTTON_LEFT;
            event.button.x = x;
            event.button.y = y;
        }
        SDL_PushEvent(&event);
    }

    void run() override {
        SDL_Event event{};
        switch (++ticks) {
        case 1:
            // Wider than the picture, which stays in the middle.
            SDL_SetWindowSize(SDL_GetWindowFromID(1), 1000, 480);
            break;
        case 2:
            // The picture is 800 wide in a window of 1000, which leaves 100 on either side: 500
            // becomes 400, 100 becomes 0 and 900 becomes 800, while the heights stay.
            push_Mouse(SDL_MOUSEMOTION, 500, 240);
            push_Mouse(SDL_MOUSEBUTTONDOWN, 100, 0);
            push_Mouse(SDL_MOUSEBUTTONUP, 900, 480);
            event.type = SDL_KEYDOWN;
            event.key.keysym.sym = SDLK_q;
            event.key.keysym.mod = KMOD_LCTRL;
            // SDL copies the event into its queue, so the same variable can be changed and pushed
            // again.
            SDL_PushEvent(&event);
            // Its character has the number of another key.
            event.key.keysym.sym = SDLK_PERIOD;
            SDL_PushEvent(&event);
            break;
        case 3:
            // The terminal behind the game is closed, which closes the window as well.
            std::raise(SIGHUP);
            break;
        default:
            break;
        }
    }
    void mouse_Down(const mouse_event& event) override { heard.push_back(write("down", event.at)); }
    void mouse_Up(const mouse_event& event) override { heard.push_back(write("up", event.at)); }
    void mouse_Move(const mouse_event& event) override { heard.push_back(write("move", event.at)); }
    void key_Down(const key_event& event) override {
        heard.push_back("key " + (event.code ? std::string(1, static_cast<char>(event.code)) : "of a sign") +
                        (event.control ? " control" : ""));
    }
    void key_Up(const key_event&) override {}
};

TEST(window, hands_on_what_happens_in_the_coordinates_of_the_stage) {
    // Has to be set before SDL starts its video; the dummy driver needs no display.
    setenv("SDL_VIDEODRIVER", "dummy", 1);
    stage shown;
    player plays;
    shown.listener = &plays;
    EXPECT_EQ(run_Window(shown, false), 0);
    EXPECT_THAT(plays.heard, testing::ElementsAre("move 400,240", "down 0,0", "up 800,480", "key Q control",
                                                  "key of a sign control"));
    SDL_Quit();
}

} // namespace

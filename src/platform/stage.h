#pragma once

#include "platform/events.h"

/// What the root of the game hears from the stage.
class stage_listener {
public:
    virtual ~stage_listener() = default;
    virtual void run() = 0;
    virtual void mouse_Down(const mouse_event& event) = 0;
    virtual void mouse_Up(const mouse_event& event) = 0;
    virtual void mouse_Move(const mouse_event& event) = 0;
    virtual void key_Down(const key_event& event) = 0;
    virtual void key_Up(const key_event& event) = 0;
};

/// The 800 x 480 picture and everything that happens to it. The front, a script or a test feeds it with ticks and
/// input.
class stage {
public:
    static constexpr int width = 800;
    static constexpr int height = 480;
    static constexpr int ticksPerSecond = 30;

    clip root;
    stage_listener* listener = nullptr;

    /// One tick: all clips move on a frame, then the game runs.
    void tick();
    std::uint32_t get_Tick() const { return ticks; }

    void mouse_Down(point at);
    void mouse_Up(point at);
    void mouse_Move(point at);
    void key_Down(const key_event& event);
    void key_Up(const key_event& event);
    /// True while the pointer is over something that can be pressed.
    bool shows_Hand() const { return hand; }

private:
    void show_Looks(clip* under, pointer_look look);

    std::uint32_t ticks = 0;
    bool hand = false;
    /// What the mouse button was pressed on, and the button that shows it; both may have ended since.
    clip* pressed = nullptr;
    clip* lit = nullptr;
};

#pragma once

#include "platform/events.h"
#include "platform/keyboard.h"
#include "platform/slider.h"

#include <functional>
#include <optional>
#include <string_view>

/// What the root of the game hears from the stage.
class stage_listener {
public:
    virtual ~stage_listener() = default;
    virtual void run() = 0;
    virtual void mouse_Down(const mouse_event& event) = 0;
    virtual void mouse_Up(const mouse_event& event) = 0;
    virtual void mouse_Move(const mouse_event& event) = 0;
    /// The button will be let go where nobody here hears of it.
    virtual void let_Go() {}
    virtual void key_Down(const key_event& event) = 0;
    virtual void key_Up(const key_event& event) = 0;
    /// What takes the keys: the open dialog, or else the screen. None means all that is shown.
    virtual clip* get_Front() const { return nullptr; }
    /// The player closes the window. The game may have something to finish before it is over.
    virtual void close() { isOver = true; }
    bool is_Over() const { return isOver; }

protected:
    bool isOver = false;
};

/// What the pointer looks like over the place where it is.
enum class pointer_shape : std::uint8_t { arrow, hand, text };

/// The 800 x 480 picture and everything that happens to it. The front, a script or a test feeds it with ticks and
/// input. It looks after input fields and sliders by itself.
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
    /// The player has gone over to another window. Whatever is held in the middle of a drag goes back.
    void let_Go();
    /// A press and release that are not the pointer's.
    void click(point at);
    void key_Down(const key_event& event);
    void key_Up(const key_event& event);
    /// The player closes the window. The game may go on for a while.
    void close();
    bool is_Open() const { return listener ? !listener->is_Over() : !isClosed; }
    /// Letters for the input field with the focus.
    void type(std::string_view letters);

    pointer_shape get_Pointer() const { return pointer; }
    /// The input field that takes the keys, or none.
    text_field* get_Focus() const;
    /// Where the pointer hits that thing, and rather itself than a button on it; nothing where something else lies over
    /// all of it.
    std::optional<point> find_Free_Place(const node& what);
    void set_Focus(text_field* field);
    /// The place in the text of an input field that is nearest to a point of it; the front knows the letters' widths.
    std::function<std::size_t(const text_field&, point)> find_Letter;

private:
    void show_Looks(clip* under, pointer_look look);
    void show_Pointer(clip* under, point at);
    void point_Into_Focus(point at, bool selects);

    std::uint32_t ticks = 0;
    pointer_shape pointer = pointer_shape::arrow;
    std::optional<point> lastPlace;
    /// The player has gone over to the keys since.
    bool isPointerLeft = false;
    /// What the mouse button was pressed on, the button that shows it, and the slider that it drags.
    node_link<clip> pressed;
    node_link<clip> lit;
    node_link<slider> dragged;
    node_link<text_field> focus;
    keyboard keys{*this};
    bool selecting = false;
    bool isClosed = false;
};

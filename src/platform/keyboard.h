#pragma once

#include "platform/events.h"

#include <memory>
#include <vector>

class stage;

/// Lets the player do with the keys what the pointer does. Tab chooses a button, a slider or an input field, the arrows
/// the next one on their side; Enter and Space press what is chosen. Without a choice, Enter and Escape press the
/// buttons that the art marks for them. The chosen button wears a ring.
class keyboard {
public:
    explicit keyboard(stage& shown) : at(shown) {}

    /// True when the key has done something here and means nothing to the game.
    bool take(const key_event& event);
    /// Once a tick: gives an input field that has just appeared the focus, and lets go of a choice that is gone.
    void run();
    /// The button that wears the ring, or none.
    clip* get_Chosen() const { return chosen.get(); }
    /// The pointer takes over.
    void forget();
    /// A button was pressed: who is refused there because something is missing goes on typing.
    void seek_Field() { fieldBefore = {}; }

private:
    clip& get_Front() const;
    std::vector<node*> find_All() const;
    void move(bool back);
    bool move_To_Side(int key);
    bool press_Marked(int key);
    void press(clip& what);
    void choose(node* what);
    void show_Ring();

    stage& at;
    node_link<clip> chosen;
    /// The first input field that was there a tick ago.
    node_link<text_field> fieldBefore;
    /// The last thing that the player did was pressing a key.
    bool isUsed = false;
    std::unique_ptr<clip> ring;
    rect ringed;
};

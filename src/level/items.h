#pragma once

#include "platform/clip.h"

#include <memory>

class critter_Tower;
class screen_Level;

/// A bag item in the player's hand: it follows the pointer over a level and is dropped on a critter. The level owns it
/// for the length of one drag.
class items : public clip {
public:
    items(screen_Level& level, int number, std::unique_ptr<clip> picture);

    const int num;

    /// Looks what lies beneath, and shows whether it could be used there. The map scrolls only where it could not.
    virtual bool run();
    /// The drop. It looks for its target anew, does what the item does, and ends the drag.
    virtual void mouse_Up();

protected:
    /// What it does to a party critter; false when that changes nothing, and nothing leaves the bag.
    virtual bool use_On(critter_Tower&) { return false; }

    screen_Level& levelParent;
    std::unique_ptr<clip> myGraphic;
};

/// The ball: catches an enemy that is weak enough, always.
class items_critterball : public items {
public:
    explicit items_critterball(screen_Level& level);

    bool run() override;
    void mouse_Up() override;
};

/// The drag object of an item, or none for what cannot be used in a level.
std::unique_ptr<items> make_Drag_Item(screen_Level& level, int number);

#pragma once

#include "platform/clip.h"

#include <memory>

class critter_Tower;

/// The ghost of a party critter in the player's hand, with the ring of its reach. The critter itself stays where it is
/// until the drop.
class critterDrag : public clip {
public:
    explicit critterDrag(critter_Tower& who);

    critter_Tower& myCritter;
    /// What touches the spots.
    const clip& get_Hit_Box() const { return *myHitBox; }
    /// Shows whether it could be dropped here.
    void set_May_Drop(bool possible);
    /// As large and as high as it will stand on the spot at that zoom.
    void show_At(double zoom);

private:
    double height;
    double pictureScale;
    std::unique_ptr<clip> yourRange;
    std::unique_ptr<clip> myGfx;
    std::unique_ptr<clip> myHitBox;
};

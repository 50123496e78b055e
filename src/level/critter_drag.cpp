/*
 * Builds the picture that follows the hand from three clips it owns: the ring, the critter and an
 * invisible hit box. It takes no mouse itself, and starts out as not to be dropped.
 */
#include "level/critter_drag.h"

#include "battle/critter_tower.h"
#include "catalogue/utilities.h"
#include "level/critter_looks.h"
#include "platform/library.h"

critterDrag::critterDrag(critter_Tower& who)
    : myCritter(who), yourRange(new_Clip("gfx_range_normal")),
      myGfx(utilities::GRAPHIC_UTILITY->get_Critter_Graphic(who)), myHitBox(new_Clip("gfx_drag_hitbox")) {
    takesMouse = false;
    const double width = yourRange->get_Width();
    // Makes the ring as wide as twice the reach: drawn 200 wide, a reach of 150 would give a scale
    // of 1.5.
    if (width > 0)
        yourRange->scaleX = yourRange->scaleY = 2 * critter::REACH / width;
    add_Child(*yourRange);
    add_Child(*myGfx);
    add_Child(*myHitBox);
    myGfx->stop_At(1);
    if (clip* inner = myGfx->find_Clip("actual"))
        inner->stop_At(1);
    myHitBox->visible = false;
    height = myGfx->get_Height();
    pictureScale = myGfx->scaleY;
    set_May_Drop(false);
}

void critterDrag::set_May_Drop(bool possible) {
    yourRange->stop_At(possible ? 1 : 2);
    myGfx->alpha = possible ? 1 : 0.5;
}

void critterDrag::show_At(double zoom) {
    // Scales from the size measured in the constructor, so repeated calls do not add up.
    const posture there = critter_looks::get_Posture(myCritter, height, zoom, true);
    myGfx->scaleX = myGfx->scaleY = pictureScale * there.size;
    myGfx->y = -there.lift;
}

/*
 * Rebuilds the picture inside a holder clip from a critter's record and sets the rest of its slot
 * to match. show_Critter() relies on show_Picture() for the drawing, then only moves what it got
 * back.
 */
#include "menus/slot_picture.h"

#include "catalogue/utilities.h"
#include "platform/text_field.h"
#include "records/profile_critter.h"

clip* show_Picture(clip& holder, double maxHeight, double maxWidth, const profile_critter& who) {
    while (!holder.get_Children().empty())
        holder.remove_Child(*holder.get_Children().front());
    // Without the graphics helper the holder stays empty, and callers must be ready for null.
    if (!utilities::GRAPHIC_UTILITY)
        return nullptr;
    return &holder.add_Child(
        utilities::GRAPHIC_UTILITY->get_UI_Critter_Graphic(maxHeight, maxWidth, who.num, who.shiny, true, &who));
}

void show_Critter(clip& slot, const profile_critter& who) {
    clip& holder = slot.get_Clip("critter_actual");
    if (clip* picture = show_Picture(holder, 40, 40, who)) {
        const rect box = picture->get_Bounds();
        picture->x -= box.middle().x;
        // Puts the picture's lower edge on the top of test_hs. With that at 50, holder.y at 10 and
        // a bottom of 25, y grows by 15: 40 in the holder is 50 in the slot.
        picture->y += slot.get_Clip("test_hs").get_Bounds().y - holder.y - box.bottom();
    }
    slot.get_Text("critter_Level").text = "Lvl" + std::to_string(who.get_Level());
    slot.get_Clip("hitem").visible = who.get_HeldItem() != 0;
    clip& gender = slot.get_Clip("myGender");
    gender.visible = who.gender > 0;
    if (gender.visible)
        gender.stop_At(who.gender);
}

/*
 * Puts trainer figures on the background at places whose names tell how the figure stands. The
 * name of a place is the figure's name plus a suffix from the table, which also gives the
 * direction and action for the graphic.
 */
#include "level/screen_w_avatar.h"

#include "catalogue/utilities.h"

namespace {

struct posture {
    const char* place;
    const char* direction;
    int action;
};
constexpr int standing = 0, walking = 50;
/// In the order in which the map is searched.
constexpr posture postures[] = {{"_Walk_left", "left", walking},
                                {"_Stand_left", "left", standing},
                                {"_Stand_right", "right", standing},
                                {"_Stand_back", "back", standing},
                                {"_Stand_front", "front", standing}};

} // namespace

clip* screen_wAvatar::find_Place(const std::string& figure) const {
    for (const posture& one : postures) {
        if (clip* place = myBG->find_Clip(figure + one.place))
            return place;
    }
    return nullptr;
}

// Replaces whatever stood at the place, so it can be called again for the same figure. A place
// named `trainer_Walk_left` gets a graphic facing left with action 50. Without a place, or with a
// negative number, nothing changes.
void screen_wAvatar::put_Figure(const std::string& figure, int number) {
    clip* place = find_Place(figure);
    if (!place || number < 0)
        return;
    while (!place->get_Children().empty())
        place->remove_Child(*place->get_Children().front());
    for (const posture& one : postures) {
        if (place->name == figure + one.place)
            place->add_Child(utilities::GRAPHIC_UTILITY->get_Player_Graphic(number, one.direction, one.action));
    }
}

void screen_wAvatar::showTwoTrainers(bool two) {
    for (const char* figure : {"trainer", "trainer2", "trainer3"}) {
        // With `two` set, the first two figures show and `trainer3` hides; otherwise it is the
        // reverse. Figures without a place are skipped.
        if (clip* place = find_Place(figure))
            place->visible = two != (figure == std::string("trainer3"));
    }
}

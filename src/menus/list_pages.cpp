/*
 * Turns a page number and an entry count into arrows, a page label and entry indexes. A click only
 * changes the page number, so the caller has to draw the list and the arrows again.
 */
#include "menus/list_pages.h"

#include "platform/text_field.h"

void list_pages::show_Arrows(clip& shownIn, int count) {
    if (count <= perPage)
        page = 1;
    const bool left = page > 1;
    // With 15 on a page and 31 entries, page 2 ends at 30 and the right arrow shows; page 3
    // reaches 45 and it does not.
    const bool right = page * perPage < count;
    shownIn.get_Clip("arrow_left").visible = left;
    shownIn.get_Clip("arrow_right").visible = right;
    shownIn.get_Clip(prefix + "left").visible = left;
    shownIn.get_Clip(prefix + "right").visible = right;
    text_field& info = shownIn.get_Text("pageInfo");
    info.visible = count > perPage;
    info.text = std::to_string(page) + " / " + std::to_string(get_Last(count));
}

bool list_pages::click(const clip& shownIn, const mouse_event& event) {
    if (event.is_Over(shownIn.find(prefix + "right")))
        ++page;
    else if (event.is_Over(shownIn.find(prefix + "left")))
        --page;
    else
        return false;
    return true;
}

int list_pages::find_Clicked(const clip& shownIn, const mouse_event& event, const std::string& places) const {
    for (int place = 0; place < perPage; ++place) {
        // Places count from 1 and entries from 0: with 15 on a page, the third place of page 2
        // gives 15 + 2 = 17.
        if (event.is_Over(shownIn.find(places + std::to_string(place + 1))))
            return get_First() + place;
    }
    return -1;
}

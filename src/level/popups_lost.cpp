#include "level/popups_lost.h"

#include "platform/text_field.h"

void popups_Lost::init() {
    popup_Level::init();
    screenLevel.hide_UI();
    myBG->get_Text("actual/whyLost").text = screenLevel.say_Why_Lost();
}

void popups_Lost::mouse_Up(const mouse_event& event) {
    if (event.is_Over(myBG->find("actual/btn_end")))
        leave();
}

void popups_Lost::key_Down(const key_event& event) {
    if (event.code == KEY_ENTER || event.code == KEY_ESCAPE)
        leave();
}

void popups_Lost::leave() {
    if (myBG->get_Label() != "end")
        return;
    remove_Me();
    screenLevel.end_Level();
}

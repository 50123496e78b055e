/*
 * Holds the level while the pause menu or the question about leaving is open. Each `init` quiets
 * the level, so each way back into play has to call `resume_Level`. The menu hands over to the
 * question by closing itself first, which resumes the level until the question quiets it again.
 */
#include "level/popups_menu.h"

#include "shell/hot_spots.h"

void popups_Menu::init() {
    popup_Level::init();
    quiet_Level();
    options.show(*myBG);
    pop_Up();
}

void popups_Menu::mouse_Down(const mouse_event& event) {
    static constexpr hot_spot<popups_Menu> spots[] = {
        {"exit_butt", &popups_Menu::ask_To_Leave},
        {"damage_on_butt", &popups_Menu::show_Battle_Text},
        {"damage_off_butt", &popups_Menu::hide_Battle_Text},
    };
    // The sliders deal with their own presses.
    if (event.target && !click_Hot_Spots(*this, *myBG, event, spots))
        remove_Me();
}

void popups_Menu::ask_To_Leave() {
    remove_Me();
    screenLevel.add_Popup(std::make_unique<popups_Exit_Confirm>(screenLevel));
}

void popups_Menu::key_Down(const key_event& event) {
    if (event.leads_On())
        remove_Me();
}

// Presses, keys and the exit button all close the menu through this override, so the options are
// taken over whichever way is used.
void popups_Menu::remove_Me() {
    options.take_Over();
    resume_Level();
    popup_Level::remove_Me();
}

void popups_Exit_Confirm::init() {
    popup_Level::init();
    quiet_Level();
    pop_Up();
}

void popups_Exit_Confirm::mouse_Down(const mouse_event& event) {
    static constexpr hot_spot<popups_Exit_Confirm> spots[] = {
        {"butt_yes", &popups_Exit_Confirm::leave},
        {"butt_no", &popups_Exit_Confirm::stay},
    };
    click_Hot_Spots(*this, *myBG, event, spots);
}

void popups_Exit_Confirm::key_Down(const key_event& event) {
    if (event.code == KEY_ENTER)
        leave();
    else if (event.code == KEY_ESCAPE)
        stay();
}

// The level ends here, so unlike `stay` this does not resume it.
void popups_Exit_Confirm::leave() {
    remove_Me();
    screenLevel.end_Level();
}

void popups_Exit_Confirm::stay() {
    resume_Level();
    remove_Me();
}

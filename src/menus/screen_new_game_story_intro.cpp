/*
 * Takes the player's choices during the opening scene and stores them in the current profile,
 * which has to be set beforehand. Choosing a version jumps to the part about the name, and a name
 * lets the scene play on. At its end the first critter joins and the first level select opens.
 */
#include "menus/screen_new_game_story_intro.h"

#include "catalogue/constants.h"
#include "catalogue/utilities.h"
#include "menus/screen_level_select.h"
#include "platform/text_field.h"
#include "records/account.h"
#include "shell/messages.h"

void screen_New_Game_Story_Intro::mouse_Up_Custom(const mouse_event& event) {
    profile_story& profile = *account::playerProfile;
    const bool isFirst = event.is_Over(myBG->find("btn_version_1"));
    if (isFirst || event.is_Over(myBG->find("btn_version_2"))) {
        profile.currentVersion = isFirst ? VERSION_FIRST : VERSION_SECOND;
        // The cards may still be settling.
        myBG->play_From("name");
        return;
    }
    // The field is checked only when its button is clicked. If it is empty, the scene stays where
    // it is.
    if (event.is_Over(myBG->find("btn_name")) && nameFrame.check_Filled(*myBG))
        profile.myName = myBG->get_Text("char_Name").text;
    else
        return;
    myBG->play();
}

void screen_New_Game_Story_Intro::run_Screen() {
    nameFrame.run(*myBG);
}

std::unique_ptr<profile_critter> make_First_Friend() {
    auto first = std::make_unique<profile_critter>();
    first->num = 172;
    first->set_Level(5);
    first->move1 = 22;
    first->move2 = 456;
    first->move3 = 3;
    if (utilities::CRITTER_INFO_UTILITY)
        utilities::CRITTER_INFO_UTILITY->get_Critter_Info(*first, {.abilities = true, .nameCost = true});
    // Set after the lookup, so that nothing filled in there can change it.
    first->gender = profile_critter::BOY;
    return first;
}

void screen_New_Game_Story_Intro::end_MovieScene() {
    account::playerProfile->add_Critter(make_First_Friend(), false);
    // Without a chapter given, the select opens on chapter 1.
    change_Screen(*this, std::make_unique<screen_Level_Select_Intro>(myParent));
}

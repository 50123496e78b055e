/*
 * Starts a scene clip at its label or at frame 1, decides whether it may be skipped, and turns
 * clicks on its buttons into playing on or ending.
 */
#include "campaign/screen_moviescene.h"

#include "records/account.h"
#include "shell/messages.h"

void screen_MovieScene::init() {
    gameObj_Screen::init();
    if (myBG->has_Label(beginning))
        myBG->play_From(beginning);
    else
        myBG->play_From(1);
    // Stopped there, the button keeps the look that belongs to this scene.
    if (clip* const end = myBG->find_Clip("btn_end"); end && end->has_Label(beginning))
        end->stop_At(beginning);
    myBG->get_Clip("btn_skip").visible = should_Show_Skip_Button();
    stop_Sound(*this);
    account::playerProfile->hasPlayed = true;
}

bool screen_MovieScene::should_Show_Skip_Button() {
    // A progress of 4 allows skipping for levels 1 to 4.
    return get_My_Progress() >= account::playerProfile->currentPlayingLevel;
}

void screen_MovieScene::mouse_Up_Screen(const mouse_event& event) {
    if (event.is_Over(myBG->find("btn_next")))
        myBG->play();
    else if (event.is_Over(myBG->find("btn_end")) || event.is_Over(myBG->find("btn_skip")))
        end_MovieScene();
    else if (event.target)
        mouse_Up_Custom(event);
}

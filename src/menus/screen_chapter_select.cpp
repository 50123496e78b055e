/*
 * Drives the chapter menu of a loaded story and its pages of secrets. Both read the progress from
 * account::playerProfile, which must be there: the number of completed levels decides which
 * chapters are open, which are beaten and whether the secrets are still to be seen. A click
 * follows a button or opens the level list of a chapter. The first look at the secrets after the
 * last level is noted in the profile, and that ends the hopping of their button.
 */
#include "menus/screen_chapter_select.h"

#include "menus/alert_training.h"
#include "menus/popup_story_save.h"
#include "menus/screen_level_select.h"
#include "menus/screen_mode_story.h"
#include "records/account.h"
#include "shell/hot_spots.h"
#include "shell/messages.h"

namespace {
constexpr int levelsInChapter = screen_Level_Select_Intro::levelsInChapter;
} // namespace

void screen_Chapter_Select::init() {
    menu_screen::init();
    get_Buttons().set_Up(get_Unlocked_Chapter(), account::TOTAL_CHAPTERS);
    // The last chapter may be shorter than the others.
    const int completed = account::playerProfile->get_Level_Completed();
    // The division alone would miss a shorter last chapter. With, say, 8 levels to a chapter and
    // 19 in all, 19 / 8 gives 2 although the third chapter is beaten too.
    get_Buttons().mark_Beaten(completed >= account::TOTAL_LEVELS ? account::TOTAL_CHAPTERS
                                                                 : completed / levelsInChapter);
    alertTraining(*this).check_Training_Alert();
}

void screen_Chapter_Select::run_Screen() {
    trainingHops.run(myBG->get_Clip("hs_training"), alertTraining::would_Help());
    secretsHops.run(myBG->get_Clip("hs_secrets"), screen_Story_Secrets::are_Next());
}

// The chapter after the last full one: 0 completed levels give 1, and exactly levelsInChapter give
// 2. The result is not held to TOTAL_CHAPTERS, so the callers pass that limit along.
int screen_Chapter_Select::get_Unlocked_Chapter() const {
    return 1 + account::playerProfile->get_Level_Completed() / levelsInChapter;
}

void screen_Chapter_Select::mouse_Up_Screen(const mouse_event& event) {
    static constexpr hot_spot<screen_Chapter_Select> spots[] = {
        {"hs_back", &screen_Chapter_Select::show_Stories},
        {"hs_secrets", &screen_Chapter_Select::show_Secrets},
        {"hs_training", &screen_Chapter_Select::show_Training},
        {"hs_save", &screen_Chapter_Select::save},
    };
    if (click_Hot_Spots(*this, *myBG, event, spots))
        return;
    // A result of 0 counts as no chapter clicked.
    if (const int chapter = get_Buttons().get_Clicked(event, get_Unlocked_Chapter(), account::TOTAL_CHAPTERS))
        change_Screen(*this, utility_Level_Select::get_Level_Select_By_Chapter(chapter, myParent));
}

void screen_Chapter_Select::show_Stories() {
    change_Screen(*this, std::make_unique<screen_Mode_Story>(myParent, true));
}

void screen_Chapter_Select::show_Secrets() {
    change_Screen(*this, std::make_unique<screen_Story_Secrets>(myParent));
}

void screen_Chapter_Select::show_Training() {
    change_Screen(*this, std::make_unique<screen_Training_Level_Select>(myParent));
}

void screen_Chapter_Select::save() {
    add_Popup(std::make_unique<popup_Story_Save>(*this));
}

void screen_Story_Secrets::init() {
    menu_screen::init();
    myBG->stop_At(1);
    // A visit before the end of the story leaves no mark, so the button can still hop once the
    // story is over.
    if (are_Next())
        account::playerProfile->add_Extra_Value(profile_story::INFO_CATERGORY_SECRETS_OPENED, 1);
}

bool screen_Story_Secrets::are_Next() {
    const profile_story& story = *account::playerProfile;
    return story.get_Level_Completed() >= account::TOTAL_LEVELS &&
           story.get_Extra_Value(profile_story::INFO_CATERGORY_SECRETS_OPENED) != 1;
}

void screen_Story_Secrets::mouse_Up_Screen(const mouse_event& event) {
    if (event.is_Over(myBG->find("hs_back"))) {
        change_Screen(*this, std::make_unique<screen_Chapter_Select>(myParent));
        return;
    }
    // The place in this list gives the page: "hs_back2" leads to frame 1 and "hs_chp3" to frame 4.
    // The names have to stay in the order of the frames.
    static constexpr const char* pages[] = {"hs_back2", "hs_intro", "hs_chp2", "hs_chp3"};
    for (int page = 0; page < std::ssize(pages); ++page) {
        if (event.is_Over(myBG->find(pages[page]))) {
            myBG->stop_At(page + 1);
            return;
        }
    }
}

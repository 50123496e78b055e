/*
 * Runs the level lists of the chapters and of the training, and picks the list that fits a level
 * or chapter. The shared base sets up the buttons and sorts clicks by get_Unlocked() and
 * get_Playable(), which the chapters answer from the completed levels and the training from a
 * value of its own. A click notes the level in the profile, then opens the party screen. A chapter
 * list also puts a critter on the button that leads on.
 */
#include "menus/screen_level_select.h"

#include "campaign/level_utility.h"
#include "catalogue/utilities.h"
#include "menus/alert_training.h"
#include "menus/popup_story_save.h"
#include "menus/screen_chapter_select.h"
#include "menus/screen_party_select.h"
#include "records/account.h"
#include "shell/messages.h"

#include <algorithm>

void screen_Level_Select::init() {
    menu_screen::init();
    // Who comes from the title goes on hearing its music.
    if (account::playerProfile->hasPlayed)
        play_Sound(*this, "music_intro", "map_intro", SOUND_MUSIC_TYPE, 100);
    get_Buttons().set_Up(get_Unlocked(), get_Playable());
}

void screen_Level_Select::mouse_Up_Screen(const mouse_event& event) {
    if (event.is_Over(myBG->find("hs_back"))) {
        change_Screen(*this, std::make_unique<screen_Chapter_Select>(myParent));
    } else if (event.is_Over(myBG->find("hs_save"))) {
        add_Popup(std::make_unique<popup_Story_Save>(*this));
    } else if (const int level = get_Buttons().get_Clicked(event, get_Unlocked(), get_Playable())) {
        account::playerProfile->choose_Level(level, is_Training());
        change_Screen(*this, std::make_unique<screen_Party_Select>(myParent));
    }
}

int screen_Level_Select_Intro::count_Chapters() {
    // Rounds up, so that a shorter last chapter counts too: with, say, 8 levels to a chapter, 17
    // levels make 3.
    return (levelUtility::count_Levels(false) + levelsInChapter - 1) / levelsInChapter;
}

void screen_Level_Select_Intro::init() {
    screen_Level_Select::init();
    get_Buttons().mark_Beaten(account::playerProfile->get_Level_Completed());
    send_Scout();
    alertTraining(*this).check_Training_Alert();
}

void screen_Level_Select_Intro::send_Scout() {
    const profile_story& story = *account::playerProfile;
    // The party can have empty places, so the first one that is filled is taken. Failing that, the
    // first critter that was not released goes.
    const auto first = std::ranges::find_if(story.partyList, [](const profile_critter* who) { return who; });
    // A new story has no party yet.
    const auto atHome = std::ranges::find(story.critterList, false, [](const auto& owned) { return owned->released; });
    clip* next = myBG->find_Clip(is_Done() ? "hs_back" : "level_" + std::to_string(get_Unlocked()));
    // Nobody is sent without an owned critter, after the last level of the story, or when the
    // button is not there. Past this line atHome points to a critter and may be dereferenced.
    if (atHome == story.critterList.end() || get_Unlocked() > get_Playable() || !next || !utilities::GRAPHIC_UTILITY)
        return;
    const profile_critter& who = first == story.partyList.end() ? **atHome : **first;
    scout = utilities::GRAPHIC_UTILITY->get_UI_Critter_Graphic(44, 60, who.num, who.shiny, true, &who);
    const rect body = scout->get_Bounds();
    const double middle = is_Done() ? 40 : 56;
    constexpr double edge = 5;
    // The body is measured once and moved by what is lacking: a middle at 22 moves by 34 to reach
    // 56, and a bottom at 60 moves by -55 to reach 5.
    scout->x += middle - body.middle().x;
    scout->y += edge - body.bottom();
    next->add_Child(*scout);
}

void screen_Level_Select_Intro::run_Screen() {
    // There is no scout when send_Scout() turned back early.
    if (scout)
        scoutHops.run(*scout, true);
    backHops.run(myBG->get_Clip("hs_back"),
                 is_Done() || alertTraining::would_Help() || screen_Story_Secrets::are_Next());
}

bool screen_Level_Select_Intro::is_Done() const {
    // The next level lies beyond this chapter but still within the story. With all levels
    // completed get_Unlocked() is TOTAL_LEVELS + 1, which fails the second test.
    return get_Unlocked() > total_Levels() && get_Unlocked() <= get_Playable();
}

int screen_Level_Select_Intro::get_Unlocked() const {
    return account::playerProfile->get_Level_Completed() + 1;
}

int screen_Level_Select_Intro::get_Playable() const {
    return account::TOTAL_LEVELS;
}

int screen_Training_Level_Select::total_Levels() const {
    return account::TOTAL_TRAINING_LEVELS_VIEWABLE;
}

int screen_Training_Level_Select::get_Unlocked() const {
    return account::playerProfile->get_Extra_Value(profile_story::INFO_CATERGORY_TRAINING_LEVEL_UNLOCKED);
}

int screen_Training_Level_Select::get_Playable() const {
    return account::TOTAL_ACTIVE_TRAINING_LEVEL;
}

std::unique_ptr<gameObj_Screen> utility_Level_Select::get_Level_Select_By_Level(int whichLevel, _obj* parent) {
    // The training flag comes first; the level number then plays no part.
    if (account::playerProfile->playingTrainingLevel)
        return std::make_unique<screen_Training_Level_Select>(parent);
    constexpr int length = screen_Level_Select_Intro::levelsInChapter;
    // Levels count from 1, hence the rounding up: levels 1 to length belong to chapter 1, length +
    // 1 to chapter 2.
    return get_Level_Select_By_Chapter((whichLevel + length - 1) / length, parent);
}

std::unique_ptr<gameObj_Screen> utility_Level_Select::get_Level_Select_By_Chapter(int whichChapter, _obj* parent) {
    // A chapter that does not exist leads to the first one. Level 0, for example, works out as
    // chapter 0 and ends up there.
    const bool isThere = whichChapter >= 1 && whichChapter <= screen_Level_Select_Intro::count_Chapters();
    return std::make_unique<screen_Level_Select_Intro>(parent, isThere ? whichChapter : 1);
}

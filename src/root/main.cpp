/*
 * Runs the game from its root: sets up the shared tools, holds the current screen, answers
 * messages and passes on input. Ticks and input go to main's own dialog if one is open, and
 * otherwise through hand_On to the screen. A handler may send a message that replaces the very
 * screen it runs in, so the old one is kept until the outermost handler has returned. A press is
 * first judged by is_Meant, and its release counts only if the press did.
 */
#include "root/main.h"

#include "abilities/ability_utility.h"
#include "attacks/attack_utility.h"
#include "battle/ability.h"
#include "battle/attack.h"
#include "battle/battle_messages.h"
#include "battle/critter.h"
#include "battle/finder_graphic.h"
#include "battle/held_item.h"
#include "campaign/level_utility.h"
#include "campaign/scene_level.h"
#include "campaign/wave_utility.h"
#include "catalogue/utilities.h"
#include "items/finder_held_items.h"
#include "items/finder_items.h"
#include "level/screen_level.h"
#include "level/wave_messages.h"
#include "menus/screen_level_select.h"
#include "menus/screen_main.h"
#include "menus/screen_sponsor_title.h"
#include "platform/library.h"
#include "platform/services.h"
#include "records/account.h"
#include "records/options.h"
#include "shell/addresses.h"
#include "shell/messages.h"
#include "shell/rndm.h"

#include <cmath>

main::main() : gameObj_Screen(nullptr) {}

main::~main() = default;

void main::setSponsor(const std::string& sponsor) {
    myOriginalSponsor = sponsor;
    // Both names are kept: for "hacked1" the game is told "hacked", while init still finds
    // "hacked1" in the original.
    mySponsor = sponsor == "hacked1" ? "hacked" : sponsor;
}

// The tools, totals and options must be ready before the first screen, because change_Screen calls
// the init of that screen at once.
void main::init() {
    utilities::GRAPHIC_UTILITY = std::make_unique<finder_Graphic>();
    utilities::SERVER_URL = get_Addresses().saveService;
    utilities::MG_URL = get_Addresses().giftService;
    utilities::GAME_VER = 60;
    account::TOTAL_LEVELS = levelUtility::count_Levels(false);
    account::TOTAL_CHAPTERS = screen_Level_Select_Intro::count_Chapters();
    account::TOTAL_ACTIVE_TRAINING_LEVEL = levelUtility::count_Levels(true);
    account::TOTAL_TRAINING_LEVELS_VIEWABLE = 15;
    utilities::ITEM_UTILITY = std::make_unique<finder_Items>();
    read_Options();
    if (myOriginalSponsor == "hacked1")
        change_Screen(std::make_unique<screen_Sponsor_Title>(this));
    else
        change_Screen(nullptr);
}

/// Hands something to the current screen, which lives until it has dealt with it even when it is replaced meanwhile.
template <class handling>
void main::hand_On(handling handle) {
    if (!myScreen)
        return;
    // Calls nest: a handler that changes the screen leads to the init of the new one, and busy
    // goes from 1 to 2 and back to 1. Only when the outer handler returns does it reach 0, and
    // then no replaced screen is in use any more.
    ++busy;
    handle(*myScreen);
    if (--busy == 0)
        retired.clear();
}

void main::change_Screen(std::unique_ptr<gameObj_Screen> newScreen) {
    if (myScreen) {
        remove_Child(*myScreen);
        // Within a handler the old screen is set aside alive. Otherwise the assignment below
        // destroys it.
        if (busy > 0)
            retired.push_back(std::move(myScreen));
    }
    // A null pointer asks for the main menu, so there is always a screen after this.
    myScreen = newScreen ? std::move(newScreen) : std::make_unique<screen_Main>(this);
    // Below the dialog of the last save.
    add_Child_At(*myScreen, 0);
    // The screen is already in its place when its init runs. Going through hand_On lets it replace
    // itself even there.
    hand_On([](gameObj_Screen& screen) { screen.init(); });
    // No screen breaks in: each comes out of the dusk.
    curtain = new_Clip("gfx_curtain");
    add_Child(*curtain);
}

void main::show_Hacked() {
    // What cannot be saved does not hold up the end of the game.
    isOver = isClosing;
    remove_Popup();
    change_Screen(nullptr);
    // The dialog belongs to the new screen, so it can only be added after the change; the old
    // screen would have taken it along.
    myScreen->add_Popup(
        std::make_unique<popup_Default>("Suspected of Hacking!\nClick anywhere to continue.", *myScreen));
}

// An answer is written into the message itself, where the sender reads it after the call. True
// means that the message was dealt with here.
bool main::send_Message(message& what) {
    if (auto* ask = what.as<change_screen_message>()) {
        // The screen is moved out of the message, which no longer owns one afterwards.
        change_Screen(std::move(ask->screen));
        return true;
    }
    if (auto* ask = what.as<play_sound_message>()) {
        ask->channel = mySoundManager.play_Sound(ask->sound, ask->song, ask->kind, ask->loops, ask->volume, ask->start);
        return true;
    }
    if (what.as<stop_sound_message>()) {
        mySoundManager.stop_Sound();
        return true;
    }
    if (auto* ask = what.as<get_sponsor_message>()) {
        ask->sponsor = mySponsor;
        return true;
    }
    if (auto* ask = what.as<get_original_sponsor_message>()) {
        ask->sponsor = myOriginalSponsor;
        return true;
    }
    if (auto* ask = what.as<get_critter_attack_message>()) {
        ask->answer = attack_Utility::get_Attack(ask->num, ask->owner);
        return true;
    }
    if (auto* ask = what.as<get_movie_scene_message>()) {
        ask->scene = movieSceneUtility::get_Scene(ask->key, this);
        return true;
    }
    if (auto* ask = what.as<get_level_screen_message>()) {
        ask->level = levelUtility::get_Level(this);
        return true;
    }
    if (auto* ask = what.as<get_wave_message>()) {
        ask->script = waveUtility::get_Wave(ask->level);
        return true;
    }
    if (auto* ask = what.as<get_secret_wave_message>()) {
        ask->script = waveUtility::get_Secret_Wave(ask->level);
        return true;
    }
    if (auto* ask = what.as<get_level_select_screen_message>()) {
        // The save is sent before the level select is built, while the profile still stands as the
        // level left it.
        save_Quietly();
        ask->select =
            utility_Level_Select::get_Level_Select_By_Level(account::playerProfile->currentPlayingLevel, this);
        return true;
    }
    if (auto* ask = what.as<get_critter_ability_message>()) {
        // This asks for the ability that the profile has now; the message below names any other by
        // number.
        ask->answer = ability_Utility::get_Ability(ask->who, ask->who.myProfile.get_Ability());
        return true;
    }
    if (auto* ask = what.as<get_critter_ability_by_num_message>()) {
        ask->answer = ability_Utility::get_Ability(ask->who, ask->num);
        return true;
    }
    if (auto* ask = what.as<get_held_item_message>()) {
        ask->answer = finder_Held_Items::get_Items(ask->who, ask->num);
        return true;
    }
    if (what.as<hacked_message>()) {
        show_Hacked();
        return true;
    }
    return false;
}

void main::run() {
    // is_Meant measures the time between two presses in these ticks.
    ++sincePress;
    if (get_Popup())
        gameObj_Screen::run();
    else
        hand_On([](gameObj_Screen& screen) { screen.run(); });
    // The request goes on whether or not a dialog is open.
    quietSave.run();
    if (isClosing)
        go_On_Closing();
}

bool main::is_Dark() const {
    // The curtain counts as rising until it has reached its last frame. An open dialog of main
    // itself is never dark.
    const bool isRising = curtain && curtain->get_Frame() < curtain->get_Total_Frames();
    return !get_Popup() && (isRising || (myScreen && myScreen->is_Ending()));
}

bool main::is_Meant(const mouse_event& event) {
    constexpr int habit = 8;
    constexpr double slip = 6;
    // A press belongs to the one before if it comes fewer than 8 ticks later and less than 6 away.
    const bool isAgain = sincePress < habit && std::hypot(event.at.x - pressedAt.x, event.at.y - pressedAt.y) < slip;
    pressesInRow = isAgain ? pressesInRow + 1 : 1;
    gameObj_Screen* const front = find_Front();
    // A background shows its pages as frames, so a new frame counts as another place even on the
    // same screen.
    const int page = front->get_BG() ? front->get_BG()->get_Frame() : 0;
    clip* const button = event.target && event.target->isButton ? event.target : nullptr;
    // An arrow that pages is still the same one.
    const bool isElsewhere =
        front != pressedOn.get() || (page != pressedPage && !(button && button == pressedButton.get()));
    // Say a press opens a new screen and another follows after 5 ticks at the same spot: it is the
    // second in the row and elsewhere, so it is dropped. A third after 5 more ticks makes the row
    // 3 and counts.
    const bool isSlip = pressesInRow == 2 && isElsewhere;
    // All of this is noted for a dropped press too; otherwise the third would be taken for the
    // second again.
    sincePress = 0;
    pressedAt = event.at;
    pressedOn = front;
    pressedPage = page;
    pressedButton = button;
    return !isSlip && !is_Dark();
}

void main::mouse_Down(const mouse_event& event) {
    // Kept for mouse_Up: the release of a dropped press is dropped as well.
    isPressed = is_Meant(event);
    if (!isPressed)
        return;
    if (get_Popup())
        gameObj_Screen::mouse_Down(event);
    else
        hand_On([&event](gameObj_Screen& screen) { screen.mouse_Down(event); });
}

void main::mouse_Up(const mouse_event& event) {
    if (!isPressed)
        return;
    if (get_Popup())
        gameObj_Screen::mouse_Up(event);
    else if (!is_Dark())
        hand_On([&event](gameObj_Screen& screen) { screen.mouse_Up(event); });
}

void main::mouse_Move(const mouse_event& event) {
    // Moves are passed on even in the dark, unlike presses and keys that go down.
    if (get_Popup())
        gameObj_Screen::mouse_Move(event);
    else
        hand_On([&event](gameObj_Screen& screen) { screen.mouse_Move(event); });
}

void main::key_Down(const key_event& event) {
    if (get_Popup())
        gameObj_Screen::key_Down(event);
    else if (!is_Dark())
        hand_On([&event](gameObj_Screen& screen) { screen.key_Down(event); });
}

void main::key_Up(const key_event& event) {
    // Keys that are let go reach the screen in the dark too, so that none seems to be held after
    // it.
    if (!get_Popup())
        hand_On([&event](gameObj_Screen& screen) { screen.key_Up(event); });
}

gameObj_Screen* main::find_Front() const {
    gameObj_Screen* front = get_Popup() ? get_Popup() : myScreen.get();
    // Dialogs can lie on dialogs: with one open over another, the loop ends at the upper one,
    // which has none itself.
    while (front && front->get_Popup())
        front = front->get_Popup();
    return front;
}

void kova3_main_web::init(stage& theStage, const std::string& sponsor) {
    // The seed is set before main is built, so that nothing draws a number earlier.
    Rndm::seed(static_cast<std::uint32_t>(get_Services().random_For_Looks() * 16777215));
    myMain = std::make_unique<class main>();
    // The edition must be known before init, which chooses the first screen by it.
    myMain->setSponsor(sponsor);
    add_Child(*myMain);
    myMain->init();
    // The stage may speak to main only now that it has a screen: let_Go and reset_KeyList use the
    // screen without asking whether there is one.
    theStage.listener = myMain.get();
}

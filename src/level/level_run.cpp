/*
 * Runs a level from its start to the change of screen: ticks, scrolling, pause and speed, music,
 * the clock and the ending. In each tick `run_Screen` makes up to `gameSpeed` calls of
 * `battle_Update`, which handles growth, dragging and keys before the wave, the battle and the
 * trainers move. Nothing of the battle moves until `start_Level` has set `started`. A win is
 * prepared by `i_Win` and carried out later by `run_Screen` through `end_Level`, while a defeat
 * opens a dialog.
 */
#include "battle/critter_tower.h"
#include "catalogue/item_utility.h"
#include "catalogue/utilities.h"
#include "level/critter_drag.h"
#include "level/items.h"
#include "level/level_looks.h"
#include "level/level_map.h"
#include "level/popups_lost.h"
#include "level/popups_ready_go.h"
#include "level/screen_level.h"
#include "level/wave_messages.h"
#include "platform/library.h"
#include "platform/services.h"
#include "platform/stage.h"
#include "platform/text_field.h"
#include "records/profile_critter.h"
#include "records/profile_story.h"
#include "shell/messages.h"

#include <algorithm>
#include <cctype>

namespace {

/// How near to the edge of the screen a dragged thing scrolls the map, and how far in a tick.
constexpr double edge = 50;
constexpr int scrollStep = 20;

} // namespace

// The battle moves only while this holds. A pause stops it, and so does anything in the hand or an
// open dialog.
bool screen_Level::is_Level_Playing() const {
    return !hitPause && is_Hand_Free();
}

bool screen_Level::is_Hand_Free() const {
    return started && !is_Ending() && !currentDrag && !itemDrag && !get_Popup();
}

// --- one tick -------------------------------------------------------------------------------------------------------

void screen_Level::run() {
    map->run();
    myBG->sort_By_Depth();
    gameObj_Screen::run();
    // The level may have ended during the call above; its battle is then closed, and there is
    // nothing left to show or to guide.
    if (!levelEnded)
        run_Looks();
}

void screen_Level::run_Looks() {
    map->show_Border();
    // `find_Drop_Spot` reads the dragged critter, so it may be asked only while there is one.
    myLooks->run({.pointer = pointer,
                  .drag = currentDrag.get(),
                  .meant = currentDrag ? find_Drop_Spot() : nullptr,
                  .lifted = lastSelectedEnemy});
    call_For_Somebody();
    guide_Hand();
    offer_Speed();
}

/// The last few of a long level may take minutes for their way. After the first one the button for more speed hops.
void screen_Level::offer_Speed() {
    // One minute, counted in ticks: `lull` grows once for each call of `run_Looks`, whatever the
    // game speed.
    constexpr int patience = 60 * stage::ticksPerSecond;
    const auto are_Few_Left = [this] {
        const critter_list left = myBattle.get_Enemy_List();
        return left.size() < 10 && std::ranges::none_of(left, &critter::is_Still);
    };
    // Starts again from zero as soon as the wave is not over, ten or more enemies are left, or one
    // of them is still. The button hops only at speed 1, so whoever has already made the game
    // faster is not bothered.
    lull = myBattle.waveOver && are_Few_Left() ? lull + 1 : 0;
    speedHops.run(gfx_UI->get_Clip("hs_speed_up"), lull > patience && gameSpeed == 1);
}

void screen_Level::run_Screen() {
    // `afterWin` is both the sign that the level is won and the screen that follows. `lastBlow`
    // counts ticks here, not battle updates, so the speed does not shorten the wait.
    if (afterWin && --lastBlow == 0) {
        // Taken before the move, which leaves `afterWin` empty. The screen itself stays where it
        // is in memory, so the notice can still be added to it afterwards.
        gameObj_Screen& next = *afterWin;
        end_Level(std::move(afterWin));
        next.add_Child(new_Clip("gfx_level_won"));
    }
    // At speed 3 a tick makes up to three updates. The end is asked for before each of them, so
    // that the rest are dropped once the level is ending.
    for (int i = 0; i < gameSpeed && !is_Ending(); ++i) {
        // A dialog that opened in one of the updates holds the others.
        if (screen_Popup* dialog = get_Popup()) {
            // A dialog runs once in a tick, whatever the speed.
            dialog->run();
            return;
        }
        battle_Update();
    }
}

// The order matters. An entry of growth uses up the whole update, so nothing fights between its
// dialogs. Dragging and the keys come before the question whether the game is playing: the map can
// be scrolled and a critter placed during a pause. The end is looked for before anybody moves
// again.
void screen_Level::battle_Update() {
    if (do_Check_Level_Up_List())
        return;
    if (currentDrag)
        run_Drag();
    else if (itemDrag && !itemDrag->run())
        scroll_At_Edge();
    check_keyboardInput();
    if (!is_Level_Playing() || check_For_End_Of_Game())
        return;
    if (currentWave) {
        // Before the battle, which then sees in `waveOver` whether this very update brought the
        // last of the wave.
        currentWave->run();
        myBattle.waveOver = currentWave->is_Finished();
    }
    myBattle.run();
    for (std::size_t i = 0; i < npcTrainers.size(); ++i)
        npcTrainers[i]->run();
}

// --- scrolling ------------------------------------------------------------------------------------------------------

void screen_Level::scroll_At_Edge() {
    // Panels and bag lie at an edge, and a mere click on them scrolls nothing, however long it takes.
    if (is_Click())
        return;
    // Shared among the updates of a tick, so that the map moves about equally fast at any speed:
    // 20 at speed 1, twice 10 at speed 2, three times 6 at speed 3.
    const int step = scrollStep / gameSpeed;
    // Near the left or upper edge the map moves forward by a step, which shows what lies before
    // that edge; near the far one it moves back. In between the answer is 0.
    const auto towards = [step](double at, double far) { return at <= edge ? step : at >= far - edge ? -step : 0; };
    map->scroll(towards(pointer.x, stage::width), towards(pointer.y, stage::height));
}

void screen_Level::check_keyboardInput() {
    if (!keyList)
        return;
    const int step = scrollStep / gameSpeed;
    const auto held = [this](int arrow, int letter) { return keyList->contains(arrow) || keyList->contains(letter); };
    // Each bracket of keys counts as 0 or 1, so the result is -1, 0 or 1, and opposite keys held
    // together cancel out. The left key pushes the map to the right, as the view is meant to go
    // left.
    const int right = held(KEY_LEFT, 'A') - held(KEY_RIGHT, 'D');
    const int down = held(KEY_UP, 'W') - held(KEY_DOWN, 'S');
    map->scroll(right * step, down * step);
}

// --- start ----------------------------------------------------------------------------------------------------------

void screen_Level::set_Level_Attempted() {
    // The number can only rise: playing level 3 again after level 8 leaves it at 8.
    // `unlock_Next_Level` keeps the same rule for completed levels.
    const int number = currentProfile->currentPlayingLevel;
    if (currentProfile->get_Level_Attempted() < number)
        currentProfile->set_Level_Attempted(number);
}

std::unique_ptr<wave> screen_Level::get_Level_Wave() {
    return isSecret ? get_Secret_Wave(*this, *this, 0) : ::get_Wave(*this, *this);
}

// With `doReadyGo` it makes the wave and opens the dialog, but starts nothing; a call without it
// begins the level. The wave is made once and kept for that second call.
void screen_Level::start_Level(bool doReadyGo) {
    set_Level_Attempted();
    if (!currentWave)
        currentWave = get_Level_Wave();
    if (doReadyGo) {
        add_Popup(std::make_unique<popups_Ready_Go>(*this));
        return;
    }
    start_Level_Music();
    if (currentWave)
        currentWave->start_Wave();
    started = true;
    set_Item(ITEM_CRITTERBALL);
}

void screen_Level::do_Intro() {
    if (auto dialog = get_Intro_Popup())
        add_Popup(std::move(dialog));
    else
        start_Level();
}

void screen_Level::end_Wave() {
    if (currentWave)
        currentWave->wave_Finished();
}

void screen_Level::set_Pause(bool paused) {
    hitPause = paused;
    gfx_UI->get_Clip("pause").stop_At(paused ? 2 : 1);
}

void screen_Level::disable_Pause() {
    pauseDisabled = true;
    gfx_UI->stop_At("no_pause");
}

// The speed must be at least 1: the scrolling divides by it.
void screen_Level::change_Speed(int speed) {
    gameSpeed = speed;
    if (text_field* shown = gfx_UI->find_Text("speedInfo"))
        shown->text = "x" + std::to_string(speed);
}

void screen_Level::update_Wave_Info(int current, int total) {
    gfx_UI->get_Text("waveInfo").text = "Wave: " + std::to_string(current) + "/" + std::to_string(total);
}

void screen_Level::show_Shiny_Popup(const profile_critter& who) {
    // Back to normal speed, so that the rare guest does not rush past once the notice is closed.
    change_Speed(1);
    add_Popup(
        std::make_unique<popup_Default>("An Elemental Critter approaches!\nCapture with any CritterBall!", *this));
    // It stands on the notice in its own colours, so that one knows it again.
    clip& medal = get_Popup()->get_BG()->get_Clip("medal");
    clip& picture =
        medal.add_Child(utilities::GRAPHIC_UTILITY->get_UI_Critter_Graphic(56, 72, who.num, who.shiny, true, &who));
    const rect body = picture.get_Bounds();
    // Lifts the picture by as much as its lower edge lies beyond 12, so that tall and small
    // critters stand on the same line. Bounds from -40 with a height of 60 end at 20, which lifts
    // it by 8.
    picture.y -= body.y + body.height - 12;
}

// --- music ----------------------------------------------------------------------------------------------------------

void screen_Level::start_Level_Music(double start) {
    stop_Sound(*this);
    const auto play = [this](double from) {
        return play_Sound(*this, get_Level_Music(), "levelMusic", SOUND_MUSIC_TYPE, 10, 0, from);
    };
    levelMusicChannel = play(start);
    // It may have been stopped in its last moment.
    if (!levelMusicChannel && start > 0)
        levelMusicChannel = play(0);
}

// Without a channel nothing is noted, so a second pause does not overwrite the position kept by
// the first.
void screen_Level::pause_Level_Music() {
    if (!levelMusicChannel)
        return;
    levelMusicPosition = levelMusicChannel->get_Position();
    levelMusicChannel->stop();
    levelMusicChannel = nullptr;
}

void screen_Level::resume_Level_Music() {
    start_Level_Music(levelMusicPosition);
    // Used once: a later resume without a pause before it starts the piece from its beginning.
    levelMusicPosition = 0;
}

// --- time of day ----------------------------------------------------------------------------------------------------

int screen_Level::get_Time() const {
    return currentProfile->currentTime;
}

// Up to 69 it is morning, from 70 to 179 day, and from 180 on night.
std::string screen_Level::get_Time_Name(int time) {
    return time <= 69 ? "morning" : time <= 179 ? "day" : "night";
}

std::string screen_Level::get_Current_Time_Formatted() const {
    const int time = get_Time();
    const int hours = time / 10;
    // Ten units are an hour, and time 0 is 3 o'clock in the morning. Time 90 gives (9 + 3) % 12 =
    // 0, shown as "12PM Day"; 180 gives "9PM Night", and 210 is midnight, "12AM Night".
    const int hour = (hours + 3) % 12;
    std::string name = get_Time_Name(time);
    name.front() = static_cast<char>(std::toupper(name.front()));
    return std::to_string(hour == 0 ? 12 : hour) + (hours >= 9 && hours <= 20 ? "PM " : "AM ") + name;
}

void screen_Level::init_Time_Gfx() {
    if (!showTime())
        return;
    add_Child(new_Clip("gfx_time_of_day")).stop_At(get_Time());
}

void screen_Level::set_UI_Time() {
    gfx_UI->get_Text("timeInfo").text = showTime() ? "Time: " + get_Current_Time_Formatted() : "";
}

// --- end ------------------------------------------------------------------------------------------------------------

bool screen_Level::check_If_Enemy_Is_Defeated() const {
    return currentWave && currentWave->is_Finished() && myBattle.get_Enemy_Count() == 0;
}

// Also true for an empty party, so a level entered without critters counts as lost.
bool screen_Level::check_If_All_Fainted() const {
    return std::ranges::none_of(myBattle.get_Tower_List(), &critter::alive);
}

// Stolen sweets are looked at before the win, so if both happen in the same update the level is
// lost. With everybody fainted it is also lost before the first enemy has come.
bool screen_Level::check_For_End_Of_Game() {
    if (myBattle.candyCaptured()) {
        i_Lose();
        return true;
    }
    if (check_If_Enemy_Is_Defeated()) {
        i_Win();
        return true;
    }
    // While the field is empty there may still be time for the bag.
    if ((myBattle.enemyHasCome && myBattle.get_Enemy_Count() == 0) || !check_If_All_Fainted())
        return false;
    i_Lose();
    return true;
}

std::string screen_Level::say_Why_Lost() const {
    if (myBattle.candyCaptured())
        return "They got away with it this time.";
    return myBattle.get_Tower_List().empty() ? "There was nobody to guard the sweets."
                                             : "Your Critters need a good rest.";
}

void screen_Level::i_Lose() {
    add_Popup(std::make_unique<popups_Lost>(*this));
}

// Null in a training level or where no closing scene exists; `i_Win` then takes the level
// selection, so that `afterWin` is set in either case and the countdown runs.
std::unique_ptr<gameObj_Screen> screen_Level::get_Win_Popup() {
    if (currentProfile->playingTrainingLevel)
        return nullptr;
    return get_Movie_Scene(*this, std::to_string(currentProfile->currentPlayingLevel) + "_end");
}

void screen_Level::i_Win() {
    if (currentWave)
        currentWave->destroy_Wave();
    // Made before the level counts as won: an ending that nobody has seen yet cannot be skipped.
    afterWin = get_Win_Popup();
    if (!afterWin)
        afterWin = get_Level_Select_Screen(*this);
    unlock_Next_Level();
    currentProfile->defeats = 0;
    // Nobody moves any more, and half a second is time to see why.
    lastBlow = stage::ticksPerSecond / 2;
    pause_Level_Music();
    let_Go();
    // During the countdown no click may start anything new.
    takesMouse = false;
}

void screen_Level::unlock_Next_Level() {
    const int number = currentProfile->currentPlayingLevel;
    if (currentProfile->get_Level_Completed() < number)
        currentProfile->set_Level_Completed(number);
}

// Works once: a later call returns at once and its screen is dropped. Null as `backScreen` means
// the level selection.
void screen_Level::end_Level(std::unique_ptr<gameObj_Screen> backScreen) {
    if (levelEnded)
        return;
    levelEnded = true;
    myBattle.end();
    if (currentWave)
        currentWave->destroy_Wave();
    stop_Sound(*this);
    currentProfile->hasPlayed = true;
    if (!backScreen)
        backScreen = get_Level_Select_Screen(*this);
    change_Screen(*this, std::move(backScreen));
}

/*
 * Runs the dialogs for a new attack: one reports it, one asks whether to make room for it, and one
 * exchanges it with a slot. Their shared `init` silences the host and `close` undoes that, so each
 * way out passes through `close`. Exchanges are written at once into the critter's record, and
 * into the critter on the field if there is one, so nothing is left to save at the end.
 */
#include "level/popups_learn_move.h"

#include "attacks/attack_utility.h"
#include "battle/critter.h"
#include "battle/critter_block.h"
#include "catalogue/utilities.h"
#include "platform/text_field.h"
#include "records/profile_critter.h"
#include "shell/hot_spots.h"

#include <algorithm>

void popups_Learn_Move::init() {
    screen_Popup::init();
    moveParent.hide_UI();
    moveParent.pause_Level_Music();
}

void popups_Learn_Move::mouse_Down(const mouse_event& event) {
    if (myBG->get_Label() == get_Ready_Label())
        press(event);
}

void popups_Learn_Move::key_Down(const key_event& event) {
    // Enter counts as yes and any other key that leads on as no. Dialogs that keep the base
    // `answer` close on either.
    if (event.leads_On() && myBG->get_Label() == get_Ready_Label())
        answer(event.code == KEY_ENTER);
}

void popups_Learn_Move::close() {
    moveParent.show_UI();
    moveParent.resume_Level_Music();
    remove_Me();
}

void popups_Learn_Move::show_Critter_And_Text(const std::string& text) {
    get_Actual().get_Text("moveText").text = currentCritterProfile.get_Own_Name() + text;
    if (!utilities::GRAPHIC_UTILITY)
        return;
    // Who has learned something hops; who has to choose stands.
    clip* const glad = get_Actual().find_Clip("moment/who");
    clip& picture = (glad ? *glad : get_Actual())
                        .add_Child(utilities::GRAPHIC_UTILITY->get_UI_Critter_Graphic(
                            80, 300, currentCritterProfile.num, currentCritterProfile.shiny, false));
    picture.takesMouse = false;
    // It stands on its shadow.
    const double ground = glad ? 0 : -18;
    // Shifts the picture so that its lower edge lies on the ground, whatever its height: with the
    // bottom at 12 and the ground at -18 it moves up by 30.
    picture.y += ground - picture.get_Bounds().bottom();
}

void popups_Learned_New_Move::init() {
    popups_Learn_Move::init();
    show_Critter_And_Text(" learned " + moveName + "!");
    // It has gone into the first free place.
    int newest = 0;
    // The last filled slot wins: attacks 5, 9, 0, 0 give 9. This relies on the slots being filled
    // from the front, with 0 for an empty one.
    for (int slot = 1; slot <= 4; ++slot)
        newest = currentCritterProfile.get_Move(slot) > 0 ? currentCritterProfile.get_Move(slot) : newest;
    get_Actual().get_Text("about").text = get_Attack_Description(newest);
    if (get_Attack_Strength(newest) == 0)
        get_Actual().get_Text("advice").text = "It does no damage.";
}

void popups_Trying_New_Move::init() {
    popups_Learn_Move::init();
    show_Critter_And_Text(" is trying to learn " + moveName + ".");
    get_Actual().get_Text("about").text = get_Attack_Description(moveNum);
    // Several of a kind tell themselves apart by what stands on their cards.
    const profile_critter& who = currentCritterProfile;
    // A nickname equal to the critter's own name counts as none, so the card does not repeat it.
    const bool hasNickname = !who.nickname.empty() && who.nickname != who.get_Own_Name();
    get_Actual().get_Text("who").text = (hasNickname ? who.nickname + ", " : "") + who.describe_Level();
}

void popups_Trying_New_Move::press(const mouse_event& event) {
    static constexpr hot_spot<popups_Trying_New_Move> spots[] = {
        {"stop_learning_butt", &popups_Trying_New_Move::close},
        {"learn_butt", &popups_Trying_New_Move::learn},
    };
    click_Hot_Spots(*this, get_Actual(), event, spots);
}

void popups_Trying_New_Move::learn() {
    close();
    moveParent.show_Replace_Move(currentCritter, currentCritterProfile, moveNum);
}

void popups_Replace_Move::init() {
    popups_Learn_Move::init();
    get_Actual().get_Clip("topHL").stop_At(1);
    get_Actual().get_Clip("change_Move_screen/hl").visible = false;
    // The attack's number is also the frame of its card. An empty slot holds 0 and is shown with
    // frame 1.
    for (int slot = 1; slot <= 4; ++slot)
        get_Slot(slot).stop_At(std::max(1, currentCritterProfile.get_Move(slot)));
    show_Candidate();
}

void popups_Replace_Move::show_Candidate() {
    get_Actual().get_Clip("learn_Attack").stop_At(moveNum);
    get_Actual().get_Clip("change_Move_screen/attack_description").stop_At(moveNum);
    // In a hurry one takes the large button for the way to the new attack.
    for (const char* part : {"heading", "done_butt"})
        get_Actual().get_Clip(part).stop_At(moveNum == offered ? 1 : 2);
}

void popups_Replace_Move::press(const mouse_event& event) {
    if (event.is_Over(get_Actual().find("done_butt"))) {
        close();
        return;
    }
    // The second half of a double click does not take the exchange back.
    constexpr int habit = 8;
    // `lastSlot` starts at 0, so the first press always counts. After an exchange the same slot
    // waits until `sinceExchange` reaches 9, while the other slots answer at once.
    for (int slot = 1; slot <= 4; ++slot) {
        if (event.is_Over(&get_Slot(slot)) && (slot != lastSlot || sinceExchange > habit))
            Replace_Move(slot);
    }
}

void popups_Replace_Move::Replace_Move(int slot) {
    lastSlot = slot;
    sinceExchange = 0;
    // Changes the record itself. With 30 offered and 12 in slot 2, a press leaves 30 in the slot
    // and 12 in `moveNum`; a later press on slot 3 puts 12 there, and pressing slot 2 again
    // instead would restore the start.
    std::swap(moveNum, currentCritterProfile.get_Move(slot));
    const int learned = currentCritterProfile.get_Move(slot);
    // The critter on the field is told separately from its record, and its panel may be missing.
    // Outside a level there is no such critter and the record alone changes.
    if (currentCritter) {
        currentCritter->set_Attack(slot, learned);
        if (currentCritter->myBlock)
            currentCritter->myBlock->set_Attacks();
        currentCritter->set_My_Attack();
    }
    get_Slot(slot).stop_At(learned);
    show_Candidate();
    moveParent.changed_Move_Update();
}

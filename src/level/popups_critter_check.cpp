/*
 * Shows a placed critter's attacks and targeting on two sheets that slide in from the sides, and
 * lets the player change both. init places the sheets; run_Screen then moves them and redraws the
 * attacks from the critter's record, so a change made by click or by key shows without a further
 * call. A new targeting goes straight into the record, a new attack through select_Attack. Each
 * way of closing passes through resume_Game, which hands the critter back to the level.
 */
#include "level/popups_critter_check.h"

#include "battle/critter_tower.h"
#include "level/critter_block.h"
#include "platform/stage.h"
#include "platform/text_field.h"
#include "records/profile_critter.h"
#include "shell/hot_spots.h"

namespace {

int get_Selected(const profile_critter& record) {
    return record.transformed ? record.tmoveSelected : record.moveSelected;
}

// Slots count from 1 to 4. A transformed critter answers from its copied attacks, so slot 2 gives
// tmove2; the result 0 stands for an empty slot.
int get_Move(const profile_critter& record, int slot) {
    const int copied[] = {record.tmove1, record.tmove2, record.tmove3, record.tmove4};
    return record.transformed ? copied[slot - 1] : record.get_Move(slot);
}

void show_Attack(clip& picture, int number) {
    if (number != 0)
        picture.stop_At(number);
    else
        picture.stop_At("empty");
}

constexpr int targetingTypes = 9;

} // namespace

void popups_critter_check::init() {
    popup_Level::init();
    place_Sheets();
    myBG->get_Clip("targeting/hl").stop_At(whichCritter.myProfile.targetingType);
}

void popups_critter_check::place_Sheets() {
    constexpr double side = 8;
    const double width = myBG->get_Clip("attacks").get_Width();
    const double left = side;
    const double right = stage::width - side - width;
    // The reach is scaled like the map, so that it can be compared with positions on the stage.
    const double reach = critter::REACH * screenLevel.get_BG()->scaleX;
    // A small map cannot always bring the critter to the middle: then both stand beside its reach.
    attacksAt =
        critterPlace.x - reach < left + width && critterPlace.x < stage::width / 2.0 ? right - side - width : left;
    targetingAt = critterPlace.x + reach > right && critterPlace.x > stage::width / 2.0 ? left + width + side : right;
    constexpr double slide = 6.0 / stage::ticksPerSecond;
    away = tween(1, 0, slide);
    run_Screen();
}

void popups_critter_check::run_Screen() {
    // The keys of the level choose attacks here as well.
    show_Attacks();
    away.run();
    const auto place = [this](clip& sheet, double at) {
        // A sheet that ends in the left half comes from beyond the left edge: ending at 8 with a
        // width of 150, it stands at 8 - 158 = -150 while away is 1.
        const double outside = at < stage::width / 2.0 ? -at - sheet.get_Width() : stage::width - at;
        sheet.x = at + outside * away.get();
    };
    place(myBG->get_Clip("attacks"), attacksAt);
    place(myBG->get_Clip("targeting"), targetingAt);
}

void popups_critter_check::show_Attacks() {
    const profile_critter& record = whichCritter.myProfile;
    clip& attacks = myBG->get_Clip("attacks");
    const int selected = get_Selected(record);
    attacks.get_Clip("hl").stop_At(selected);
    for (int slot = 1; slot <= 4; ++slot) {
        clip& place = attacks.get_Clip("attack_" + std::to_string(slot));
        show_Attack(place, get_Move(record, slot));
        // An empty slot is not offered as a button.
        place.isButton = get_Move(record, slot) != 0;
    }
    show_Attack(attacks.get_Clip("attack_description"), get_Move(record, selected));
}

void popups_critter_check::mouse_Down(const mouse_event& event) {
    static constexpr hot_spot<popups_critter_check> spots[] = {{"done_butt", &popups_critter_check::resume_Game}};
    if (!event.is_Over(myBG)) {
        resume_Game();
        return;
    }
    if (click_Hot_Spots(*this, *myBG, event, spots))
        return;
    for (int slot = 1; slot <= 4; ++slot) {
        if (event.is_Over(myBG->find("attacks/attack_" + std::to_string(slot))))
            change_Attack(slot);
    }
    for (int type = 1; type <= targetingTypes; ++type) {
        if (event.is_Over(myBG->find("targeting/t" + std::to_string(type))))
            change_Targeting(type);
    }
}

void popups_critter_check::change_Targeting(int type) {
    profile_critter& record = whichCritter.myProfile;
    record.targetingType = type;
    record.saveInfo.needTarget = true;
    myBG->get_Clip("targeting/hl").stop_At(type);
}

void popups_critter_check::change_Attack(int slot) {
    // select_Attack decides whether the slot may be chosen. Only then does the critter's block
    // follow; the highlight moves with the next run_Screen.
    if (whichCritter.select_Attack(slot))
        get_Block(&whichCritter)->selectMove(slot);
}

void popups_critter_check::key_Down(const key_event& event) {
    if (event.leads_On())
        resume_Game();
}

void popups_critter_check::resume_Game() {
    screenLevel.return_From_Check_Critter(whichCritter);
    remove_Me();
}

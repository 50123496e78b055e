#include "level/popups_evolve.h"

#include "battle/battle_messages.h"
#include "battle/critter.h"
#include "battle/held_item.h"
#include "catalogue/utilities.h"
#include "platform/text_field.h"
#include "records/evolution.h"
#include "records/profile_critter.h"
#include "shell/messages.h"
#include "shell/rndm.h"

#include <algorithm>

namespace {
/// Where they stand, below the middle of the sheet.
constexpr double ground = -2;
} // namespace

/// Some species become one of several, by the item or by what they are.
void popups_Evolve::choose_Branch() {
    profile_critter& record = evolveCritter.myProfile;
    stoneBefore = record.whichStone;
    dayBefore = record.evolvedDay;
    record.evolvedDay = !screenLevel.is_Night();
    const std::span<const evolution> ways = get_Ways(record.num);
    // Boys and girls may part here, and whoever knows an attack may have a way of its own.
    const auto itself = std::ranges::find_if(ways, [&](const evolution& way) {
        return way.stone != 0 && (way.gender != 0 ? way.gender == record.gender : way.knows != 0);
    });
    if (byItem != 0) {
        record.whichStone = byItem;
    } else if (itself != ways.end()) {
        record.whichStone = itself->stone;
    } else if (record.num == 265 && std::ranges::find(ways, record.whichStone, &evolution::stone) == ways.end()) {
        // Drawn once: the same critter goes the same way when it tries again.
        stoneBefore = record.whichStone = ways[Rndm::boolean() ? 0 : 1].stone;
    } else if (const held_item* held = evolveCritter.get_Held_Item(); held && held->evolves_Holder()) {
        // The player stopped it once; now that it has grown, what it holds still shows the way.
        record.whichStone = byItem = held->myNum;
    }
}

std::unique_ptr<clip> popups_Evolve::make_Picture(int number) {
    const profile_critter& record = evolveCritter.myProfile;
    auto picture = utilities::GRAPHIC_UTILITY->get_UI_Critter_Graphic(80, 300, number, record.shiny, false, &record);
    picture->y = ground - picture->get_Bounds().bottom();
    picture->takesMouse = false;
    myBG->get_Clip("actual").add_Child(*picture);
    return picture;
}

void popups_Evolve::init() {
    popup_Level::init();
    quiet_Level();
    choose_Branch();
    const profile_critter& record = evolveCritter.myProfile;
    clip& sheet = myBG->get_Clip("actual");
    sheet.stop_At(1);
    sheet.get_Text("whoEvolve").text = record.get_Own_Name() + " is evolving!";
    originalGfx = make_Picture(record.num);
    newGfx = make_Picture(record.get_Evolution());
    newGfx->visible = false;
    play_Sound(*this, "evolveMusic", "evolveMusic");
}

void popups_Evolve::run_Screen() {
    if (!is_Open() || evolutionDone)
        return;
    ++currentFrame;
    // Both turn into light before they take turns, so that the new one is known only in the end.
    constexpr int turn = 3;
    originalGfx->colour = newGfx->colour = {0xFFFFFF, std::min(1.0, 1.0 * currentFrame / turn)};
    myBG->get_Clip("actual/dusk").alpha = std::min(1.0, currentFrame / 10.0);
    if (currentFrame > turn && currentFrame % turn == 1)
        std::swap(originalGfx->visible, newGfx->visible);
    if (currentFrame == TOTAL_FRAMES)
        finish();
}

void popups_Evolve::finish() {
    evolutionDone = true;
    profile_critter& record = evolveCritter.myProfile;
    stop_Sound(*this);
    play_Sound(*this, "evolveDoneMusic", "evolveDoneMusic");
    const std::string before = record.get_Own_Name();
    const int numberBefore = record.num;
    evolveCritter.evolve();
    clip& sheet = myBG->get_Clip("actual");
    sheet.stop_At(2);
    sheet.get_Text("whoEvolve2").text = before + " evolved into " + record.name + "!";
    originalGfx->visible = false;
    newGfx->visible = true;
    newGfx->colour = {};
    // It comes out of the light with a hop.
    newGfx->y -= ground;
    sheet.get_Clip("moment/who").add_Child(*newGfx);
    sheet.get_Clip("dusk").alpha = 0;
    sheet.get_Text("about").text = utilities::CRITTER_INFO_UTILITY->get_Description(record);
    use_Up_Item(numberBefore);
}

void popups_Evolve::use_Up_Item(int before) {
    held_item* held = evolveCritter.get_Held_Item();
    if (!held || evolveCritter.myProfile.num == before)
        return;
    const int number = held->myNum;
    const auto eats = [&](const evolution& way) { return way.to == evolveCritter.myProfile.num && way.eats; };
    if (byItem != 0 ? number != byItem : std::ranges::none_of(get_Ways(before), eats))
        return;
    held->remove_Me();
    // Nobody can pick it up, so there is never more than one of it.
    if (byItem != 0 && !send_Used_Held_Item(evolveCritter, number, evolveCritter, false) && !held->isStolen)
        evolveCritter.recycleItem = number;
}

void popups_Evolve::mouse_Down(const mouse_event& event) {
    if (is_Open() && (evolutionDone || event.is_Over(myBG->find("actual/stop_evolving_butt"))))
        remove_Me();
}

void popups_Evolve::key_Down(const key_event& event) {
    if (is_Open() && (event.code == KEY_ESCAPE || (event.code == KEY_ENTER && evolutionDone)))
        remove_Me();
}

void popups_Evolve::remove_Me() {
    profile_critter& record = evolveCritter.myProfile;
    if (!evolutionDone) {
        record.whichStone = stoneBefore;
        record.evolvedDay = dayBefore;
    }
    stop_Sound(*this);
    resume_Level();
    popup_Level::remove_Me();
    if (evolutionDone)
        screenLevel.check_For_Split_Evolution(evolveCritter);
}

#include "level/popups_caught.h"

#include "attacks/attack_utility.h"
#include "catalogue/constants.h"
#include "catalogue/utilities.h"
#include "level/items.h"
#include "platform/text_field.h"
#include "records/profile_critter.h"
#include "records/profile_story.h"
#include "shell/messages.h"

#include <algorithm>
#include <array>
#include <string>
#include <string_view>

void popups_Caught::init() {
    popup_Level::init();
    quiet_Level();
    // It would hang on the pointer and hide the words.
    if (items* thrown = screenLevel.get_Drag_Item())
        thrown->visible = false;
    clip& sheet = myBG->get_Clip("actual");
    const bool isVowel = std::string_view("AEIOU").find(capturedCritter.name.front()) != std::string_view::npos;
    sheet.get_Text("whoCaught").text =
        std::string("You caught ") + (isVowel ? "an " : "a ") + capturedCritter.name + "!";
    const auto& who = capturedCritter;
    sheet.get_Text("about").text =
        (who.shiny == TYPE_NORMAL ? "" : "It gleams! ") + utilities::CRITTER_INFO_UTILITY->get_Description(who);
    std::string& advice = sheet.get_Text("advice").text;
    // Wild ones often come with one that only wards off or slows down.
    const bool hasBetter =
        std::ranges::any_of(std::array{who.move1, who.move2, who.move3, who.move4}, get_Attack_Strength);
    const auto& party = screenLevel.get_Profile().partyList;
    if (std::ranges::find(party, &who) == party.end())
        advice = "Your party is full: it waits at home for the next level.";
    else if (get_Attack_Strength(who.get_Move(who.moveSelected)) > 0 || !hasBetter)
        advice.clear();
    // The ball falls, wobbles and bursts, and out jumps whom it has caught. The next click may come before that.
    clip& moment = sheet.get_Clip("moment");
    clip& picture = moment.get_Clip("who").add_Child(
        utilities::GRAPHIC_UTILITY->get_UI_Critter_Graphic(80, 300, capturedCritter.num, capturedCritter.shiny, false));
    picture.y = -picture.get_Bounds().bottom();
    play_Sound(*this, "caughtSound", "levelEffect", SOUND_EFFECT_TYPE);
}

void popups_Caught::key_Down(const key_event& event) {
    if (event.leads_On())
        close();
}

void popups_Caught::close() {
    if (myBG->get_Label() != "end")
        return;
    resume_Level();
    screenLevel.remove_Drag_Item(true);
    remove_Me();
}

/*
 * Builds a level before its first tick: the map with its layers, the panels, the party and the
 * trainers, and then the intro. The steps of `init` lean on each other: the panels need the front
 * layer made with the map, and the party needs the panels. `add_Critter_To_UI` joins a record of
 * the story, its critter in the battle and its panel, and also serves critters that join in the
 * middle of a level.
 */
#include "battle/ability.h"
#include "battle/critter_tower.h"
#include "catalogue/utilities.h"
#include "level/critter_block.h"
#include "level/critter_drag.h"
#include "level/items.h"
#include "level/level_looks.h"
#include "level/level_map.h"
#include "level/screen_level.h"
#include "platform/library.h"
#include "platform/text_field.h"
#include "records/account.h"
#include "records/profile_story.h"
#include "shell/messages.h"

#include <stdexcept>

screen_Level::screen_Level(_obj* parent)
    : screen_wAvatar(parent), currentProfile(account::playerProfile), sponsor(get_Sponsor(*this)) {
    if (!currentProfile)
        throw std::logic_error("A level needs a story!");
}

// Defined here, where the types held by the level's unique pointers are complete, as their
// deletion needs.
screen_Level::~screen_Level() = default;

void screen_Level::init() {
    clip& border = add_Child(new_Clip("gfx_level_border"));
    gameObj_Screen::init();
    init_Level_BG(border);
    init_Time_Gfx();
    init_UI();
    init_Your_Critter();
    init_NPCTrainers();
    do_Intro();
}

void screen_Level::init_Level_BG(clip& border) {
    myLooks = std::make_unique<level_looks>(*this);
    // The map is placed before `level_map` takes hold of it. Whenever that reports a change,
    // things in the hand are moved along.
    reset_Map_Position();
    map = std::make_unique<level_map>(*myBG, border, [this] { move_Drags(); });
    myBattle.init_Map(*myBG, myLooks->get_Front(), get_Total_Candy());
    myBattle.levelCap = currentProfile->get_Level_Max();
    if (clip* marks = myBG->find_Clip("hl_spot"))
        marks->visible = false;
}

void screen_Level::reset_Map_Position() {
    myBG->x = 400;
    myBG->y = 190;
}

void screen_Level::init_UI() {
    gfx_UI = &add_Child(new_Clip("gfx_ui_Level"));
    // Weather and numbers pass over the panels.
    add_Child(myLooks->get_Front());
    for (const char* unused : {"trainerName", "partners", "special_attacks"}) {
        if (node* part = gfx_UI->find(unused))
            part->visible = false;
    }
    gfx_UI->get_Text("waveInfo").text = "Wave Incoming!";
    set_UI_Time();
    gfx_UI->get_Clip("pause").stop_At(1);
    set_items();
    update_Money();
    change_Speed(gameSpeed);
    // All six panels start pale, on their first frame, whether or not the party fills them.
    for (int slot = 1; slot <= 6; ++slot) {
        clip& panel = gfx_UI->get_Clip("block_" + std::to_string(slot));
        panel.stop_At(1);
        panel.alpha = 0.5;
    }
}

void screen_Level::set_items() {
    if (itemSelected != 0) {
        set_Item(itemSelected);
        return;
    }
    gfx_UI->get_Clip("items").stop_At(1);
    gfx_UI->get_Clip("items/bag").stop_At(currentProfile->myAvatarGender == "boy" ? 1 : 2);
}

void screen_Level::update_Money() {
    gfx_UI->get_Text("moneyInfo").text = "Money:     " + std::to_string(currentProfile->getMoney());
}

void screen_Level::init_Your_Critter() {
    for (std::size_t slot = 0; slot < currentProfile->partyList.size(); ++slot) {
        // Empty places are skipped but keep their number. As long as nobody is commanded, the
        // critter being added is selected.
        if (profile_critter* record = currentProfile->partyList[slot])
            add_Critter_To_UI(slot, *record, currentlyCommandedCritter == nullptr);
    }
}

// Places count from 0, towers and panels from 1: slot 2 becomes tower 3 on "block_3". The
// effective level is set before the other values are worked out.
critter_Tower& screen_Level::add_Critter_To_UI(std::size_t slot, profile_critter& record, bool highlight) {
    record.effectiveLevel = get_Effective_Level();
    utilities::CRITTER_INFO_UTILITY->get_Critter_Info(record, {.abilities = true, .nameCost = true});
    const int number = static_cast<int>(slot) + 1;
    critter_Tower& who = myBattle.add_Tower(record, number);
    // The pointer becomes a hand: it can be picked up.
    who.isButton = true;
    blocks.push_back(std::make_unique<critter_Block>(gfx_UI->get_Clip("block_" + std::to_string(number)), who));
    // A plain pointer; `blocks` owns the panel. It stays valid when that list grows, since only
    // the unique pointers move.
    who.myBlock = blocks.back().get();
    if (highlight)
        select_Command_Critter(&who);
    return who;
}

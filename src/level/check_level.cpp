/*
 * Lists, clip by clip, the named parts and frame labels that the level's interface and dialogs
 * need, and has check_Clip compare each entry with the art. All the knowledge is in one local
 * table; the loop after it treats every row alike. Faults are gathered in the caller's list, so
 * one run goes through the whole table.
 */
#include "level/check_level.h"

#include "records/options.h"

using namespace part_lists;

// The table is kept by hand beside the code that uses the art. A part that is renamed, or newly
// looked up in a class such as critter_Block, has to be changed here too, or the check goes on
// asking for the old set.
void check_Level_Art(fault_list& faults) {
    // A slash leads into a part: "hpBar/loss" is the loss inside hpBar. Empty lists ask for no
    // parts or no labels. The parts of popup_Menu_gfx come mostly from options_sheet, so they
    // follow that sheet without a change here.
    const struct {
        const char* clip;
        names children;
        names labels;
    } needs[] = {
        {"gfx_ui_Level",
         count("block_", 1, 6) + names{"items", "items/bag", "items/howMuch", "items/picture", "items/hs_bag_arrow",
                                       "moneyInfo", "moneySign", "waveInfo", "wavePlate", "timeInfo", "pause",
                                       "hs_menu", "hs_pause", "hs_zoom_in", "hs_zoom_out", "hs_speed_up",
                                       "hs_speed_down", "speedInfo"},
         {"no_pause"}},
        {"gfx_critter_panel",
         count("a", 1, 4) + count("hl", 1, 4) +
             names{"bg", "blockHL", "critter", "tesths", "hitem", "lvlInfo", "critterName", "gender", "expBar/actual",
                   "hpBar/actual", "hpBar/loss", "cd", "shade", "a1/attk", "a1/bg", "a1/hollow", "a1/cd"},
         {}},
        {"gfx_range_normal", {}, {}},
        {"gfx_drag_hitbox", {}, {}},
        {"gfx_critterball", {}, {}},
        {"item_icon", {}, {}},
        {"gfx_life_bar", {}, {}},
        {"gfx_life_track", {"loss"}, {}},
        {"gfx_critter_shadow", {}, {}},
        {"gfx_catch_sign", {}, {}},
        {"gfx_thief_sign", {}, {}},
        {"gfx_catch_ring", {}, {}},
        {"gfx_candy_lost", {}, {}},
        {"gfx_farewell", {"actual"}, {}},
        {"gfx_go_home", {"actual"}, {}},
        {"gfx_level_up", {}, {}},
        {"gfx_level_won", {}, {}},
        {"ui_critter_stat", {"hitem", "gender", "lvl"}, {}},
        {"do_ability", {"actual/abilityName"}, {"again"}},
        {"do_dialog", {"actual/dialog"}, {}},
        {"do_Mega_Evolve_ani", {}, {}},
        {"gfx_level_border", {}, {}},
        {"gfx_time_of_day", {}, {}},
        {"ready_go", {}, {"end"}},
        {"popup_Lost",
         {"actual/btn_end", "actual/whyLost", "actual/lesson", "actual/comfort", "actual/sweets"},
         {"end"}},
        {"focus_Caught", {"actual/whoCaught", "actual/about", "actual/advice", "actual/moment/who"}, {"end"}},
        {"focus_Evolve",
         {"actual/whoEvolve", "actual/whoEvolve2", "actual/about", "actual/dusk", "actual/moment/who",
          "actual/stop_evolving_butt"},
         {"end_evolve"}},
        {"popup_items",
         count("hs_spot_", 1, 12) + names{"hs_spot_1/icon"} + count("spot", 1, 12) +
             names{"hs_balls", "hs_medicine", "hs_berries", "hs_stones", "hs_battle", "close_butt", "itemInfo", "hints",
                   "hs_page_back", "hs_page_on"},
         {}},
        {"popup_Menu_gfx", options_sheet::get_Parts() + names{"exit_butt", "back_butt"}, {}},
        {"popup_Exit", {"butt_yes", "butt_no"}, {}},
        {"gfx_popup_critter_check",
         count("attacks/attack_", 1, 4) + count("targeting/t", 1, 9) +
             names{"attacks/hl", "attacks/attack_description", "targeting/hl", "done_butt"},
         {}},
    };
    // Works on references, as each row owns lists of names that need not be copied.
    for (const auto& need : needs)
        check_Clip(faults, need.clip, need.children, need.labels);
}

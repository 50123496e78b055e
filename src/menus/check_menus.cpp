/*
 * Lists, clip by clip, the named parts that the menus need and hands each list to check_Clip
 * together with the shared fault_list. A path such as "actual/btn_yes" names a part inside another
 * part. Numbered and repeated parts are built with count and in_Each, and the lists are joined
 * with +. Numbers of chapters and levels come from the level code, so those checks follow it,
 * while other ranges are written out here and must be changed along with their clips.
 */
#include "menus/check_menus.h"

#include "campaign/level_utility.h"
#include "menus/screen_level_select.h"
#include "records/options.h"

#include <algorithm>
#include <string>

using namespace part_lists;

namespace {

// Shared by the clips that have both pairs of arrows; a clip with other names for them, such as
// btn_left, lists its own.
const names arrows = {"arrow_left", "arrow_right", "butt_left", "butt_right"};
/// What a slot with a critter in it consists of.
const names critterParts = {"critter_actual", "critter_Level", "hitem", "myGender", "upgrade_bg", "test_hs"};

// Puts every part under every holder, one holder after the other: block_1 and block_2 with bed and
// recall give block_1/bed, block_1/recall, block_2/bed and block_2/recall. If either list is
// empty, so is the result.
names in_Each(const names& holders, const names& parts) {
    names all;
    for (const std::string& holder : holders) {
        for (const std::string& part : parts)
            all.push_back(holder + "/" + part);
    }
    return all;
}

} // namespace

void check_Menus(fault_list& faults) {
    check_Clip(faults, "bg_main",
               {"hs_start", "hs_options", "hs_back", "hs_login", "hs_register", "hs_blog", "hs_gift", "hs_forgot",
                "hs_anew", "emailTF", "passwordTF", "purpose", "faultTF", "adviceTF", "gfxHacked", "mg_gfx_spot"},
               {"main", "login", "loadAccount", "serverResponce", "errorDatabase", "errorVersion", "errorNotFound",
                "errorTaken", "errorMaintenance", "errorCapacity", "errorTries", "errorShort", "errorDamaged"});
    check_Clip(faults, "bg_sponsor_hacked", {"hs_sponsor"});
    // An empty list names no parts, so only the clip itself is put to the check.
    check_Clip(faults, "gfx_curtain", {});
    // The sheet supplies its own part names, so a change there reaches this check without an edit
    // here.
    check_Clip(faults, "popup_Menu_Main_gfx", options_sheet::get_Parts() + names{"back_butt"});
    check_Clip(faults, "popup_default", {"popUp", "hint", "waiting", "medal"});

    check_Clip(faults, "bg_mode", {"hs_back", "hs_story", "hs_center", "hs_gift"});
    check_Clip(faults, "bg_mode_center", {"hs_back", "hs_center"});
    check_Clip(faults, "bg_mode_gift",
               {"hs_back", "mg_daily", "mg_weekly", "parcel", "item/icon", "item/itemName", "nextGift"},
               {"waiting", "error", "used", "NotFound", "dailyDone", "weeklyDone"});

    // Three profiles with four parts each make 12 paths, such as profile_1/hs_newgame, besides
    // hs_back. The first list is spelled names{...} because a bare braced list cannot stand beside
    // a +.
    check_Clip(faults, "bg_mode_story",
               names{"hs_back"} + in_Each(count("profile_", 1, 3), {"hs_newgame", "bg", "userInfo", "hs_entergame"}));
    check_Clip(faults, "popup_Delete_Profile",
               {"actual/btn_yes", "actual/btn_no", "actual/whoseTF", "actual/faultTF", "actual/adviceTF"});
    check_Clip(faults, "popup_Save",
               {"actual/btn_yes", "actual/btn_no", "actual/btn_back", "actual/btn_leave", "actual/hint",
                "actual/faultTF", "actual/adviceTF", "actual/passwordTF"});
    check_Clip(faults, "cutscene_intro",
               {"btn_version_1", "btn_version_2", "char_Name", "btn_name", "btn_next", "btn_end", "btn_skip"});

    const int chapters = screen_Level_Select_Intro::count_Chapters();
    check_Clip(faults, "bg_story_Chapters",
               names{"hs_back", "hs_secrets", "hs_training", "hs_save"} +
                   in_Each(count("chapter_", 1, chapters), {"beaten"}));
    constexpr int length = screen_Level_Select_Intro::levelsInChapter;
    for (int chapter = 1; chapter <= chapters; ++chapter) {
        // Levels are numbered on through the chapters, not afresh in each: with a length of 10,
        // chapter 2 would run from 11 to 20.
        const int first = (chapter - 1) * length + 1;
        const int last = chapter * length;
        // Every slot of a chapter needs its beaten mark, but open is asked only up to the last
        // level that count_Levels gives. With a length of 10 and 25 levels, chapter 3 would need
        // beaten for 21 to 30 and open for 21 to 25.
        check_Clip(faults, "bg_story_Chapter_" + std::to_string(chapter) + "_Select",
                   names{"hs_back", "hs_save"} + in_Each(count("level_", first, last), {"beaten"}) +
                       count("level_", first, std::min(last, levelUtility::count_Levels(false)), "/open"));
    }
    // Training levels start again at 1 and are asked for by name alone, without a beaten or open
    // part.
    check_Clip(faults, "bg_story_Training_1_Select", names{"hs_back", "hs_save"} + count("level_", 1, 15));
    check_Clip(faults, "bg_story_Secrets", {"hs_back", "hs_back2", "hs_intro", "hs_chp2", "hs_chp3"});

    check_Clip(faults, "btn_critter", in_Each({"actual"}, critterParts));
    // Each of the six blocks needs the six critter parts plus bed and recall, which makes 48
    // paths.
    check_Clip(faults, "gfx_screen_party_select_popup",
               names{"bg_your_critter", "level_btn", "num_btn", "name_btn", "type_btn", "rarity_btn", "stats_btn",
                     "back_btn", "start_butt", "advice", "company"} +
                   arrows + in_Each(count("block_", 1, 6), critterParts + names{"bed", "recall"}));
    // The types count from 0, so this asks for 20 buttons, type_0_btn to type_19_btn.
    check_Clip(faults, "gfx_popup_party_select",
               names{"asc_btn", "desc_btn", "hp_btn", "attack_btn", "defense_btn", "spattack_btn", "spdefense_btn",
                     "speed_btn"} +
                   count("type_", 0, 19, "_btn"));
    check_Clip(faults, "popup_How_To_Select_Party", {"butt_close"});
    // The four attacks and three abilities sit inside change_move and change_ability, so their
    // prefixes carry the whole path.
    check_Clip(faults, "gfx_screen_critter_check_popup",
               names{"money_you",
                     "critter_name",
                     "critter_nickname",
                     "critter_level",
                     "critter_number",
                     "critter_stats",
                     "about",
                     "gender",
                     "critter_gender_bg",
                     "critter_selected",
                     "pageInfo",
                     "bg",
                     "arrow_left",
                     "arrow_right",
                     "btn_left",
                     "btn_right",
                     "btn_back",
                     "btn_item",
                     "btn_relearn",
                     "btn_tm",
                     "btn_release",
                     "change_move/hl",
                     "change_move/attack_description",
                     "change_ability/hl",
                     "change_ability/attack_description"} +
                   count("change_move/attack_", 1, 4) + count("change_ability/ability_", 1, 3));
    // The whole joined list goes through in_Each, so the arrows and all 15 slots also get the
    // prefix, as in actual/item_1/icon. Name and icon are counted separately because count adds
    // one ending at a time.
    check_Clip(faults, "popup_give_items",
               in_Each({"actual"}, names{"itemPreview/icon", "itemHolding/icon", "itemPreview/itemName",
                                         "itemPreviewDes/itemDes", "itemHolding/itemName", "itemHoldingDes/itemDes",
                                         "give_btn", "take_btn", "done_butt", "nothing", "places"} +
                                       arrows + count("item_", 1, 15, "/itemName") + count("item_", 1, 15, "/icon")));
    // The 20 rows are asked for by the text inside them, as in actual/attack_1/attack_name, unlike
    // the attacks of focus_Replace_Move, where the row itself is enough.
    check_Clip(faults, "popup_tm",
               in_Each({"actual"}, names{"heading", "attack_name", "attack_description", "relearn_butt", "done_butt",
                                         "advice", "nothing", "places"} +
                                       arrows + count("attack_", 1, 20, "/attack_name")));
    check_Clip(faults, "popup_Release", {"butt_yes", "butt_no"});

    check_Clip(faults, "focus_New_Move", {"actual/moveText", "actual/about", "actual/advice"}, {"end_learn_move"});
    check_Clip(faults, "focus_Trying_New_Move",
               {"actual/moveText", "actual/about", "actual/who", "actual/learn_butt", "actual/stop_learning_butt"},
               {"end_trying_learn_move"});
    // Two levels deep: the prefix actual is put before paths that already have a holder, which
    // gives actual/change_Move_screen/attack_1 up to attack_4. The end name is passed apart from
    // the parts and so gets no prefix.
    check_Clip(faults, "focus_Replace_Move",
               in_Each({"actual"}, names{"topHL", "heading", "learn_Attack", "done_butt", "change_Move_screen/hl",
                                         "change_Move_screen/attack_description"} +
                                       count("change_Move_screen/attack_", 1, 4)),
               {"end_replace_move"});
}

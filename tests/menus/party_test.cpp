/*
 * Plays the party screen and the dialogs around it as a player would, with presses, drags and
 * releases on the real art, and then reads the story to see what has changed. The fixture puts a
 * fresh story into the static account, the tests fill it with numbered critters, and a newly
 * opened screen shows the story as it is at that moment. The owned list and the party are
 * separate: the party holds pointers to records that the list owns, and the tests follow how a
 * change in one shows in the other. Tests about attacks swap in a static utility with a known list
 * and take it out again at the end.
 */
#include "catalogue/constants.h"
#include "catalogue/texts.h"
#include "catalogue/utilities.h"
#include "menus/menu_game.h"
#include "menus/popup_relearn.h"
#include "menus/screen_critter_select.h"
#include "menus/screen_party_select.h"
#include "shell/messages.h"

#include <array>
#include <numeric>

namespace {

/// A story with some critters, numbered from 1, none of them in the party.
struct party_screens : menu_game {
    // The base class has already started the game, which the account needs for its main object.
    // The story belongs to the account, so story() and get() are good only while the account
    // lives.
    party_screens() {
        account::playerAccount = std::make_unique<account>("ada@home.example", "sweets", game->get_Main());
        account::playerAccount->set_Story_Profile(1, std::make_unique<profile_story>(1));
        account::playerProfile = account::playerAccount->get_Story_Profile(1);
        story().set_Level_Attempted(1, false);
        story().currentPlayingLevel = 1;
    }
    // Runs before the base class closes the game, so the account goes before the main object that
    // it was given.
    ~party_screens() override { account::playerAccount.reset(); }

    static profile_story& story() { return *account::playerProfile; }
    // Searches by species number, not by id or place, so it keeps finding the same critter after a
    // sort. A test that changes num can no longer find it under the old number.
    static profile_critter& get(int num) {
        for (const auto& owned : story().critterList) {
            if (owned->num == num)
                return *owned;
        }
        throw std::logic_error("no such critter");
    }
    static void own(int count) {
        for (int num = 1; num <= count; ++num) {
            auto who = std::make_unique<profile_critter>();
            who->num = num;
            who->set_Level(5);
            // Adding may leave marks for the next save. They are cleared so that a mark seen later
            // comes from what the test itself did.
            story().add_Critter(std::move(who)).saveInfo.reset();
        }
    }
    // Builds a new screen each time, so tests call it again after changing the story directly. It
    // waits because drag, unlike click_At, does not wait for the light itself.
    void open(int page = 1) {
        change_Screen(game->get_Main(), std::make_unique<screen_Party_Select>(&game->get_Main(), page));
        wait_For_Light();
    }
    /// The numbers of the owned critters in their order.
    static std::vector<int> get_Order() {
        std::vector<int> order;
        for (const auto& owned : story().critterList)
            order.push_back(owned->num);
        return order;
    }
    // The index starts at 0 and runs on over the pages, so the second page has to be open for
    // index 21. The cards sit in the first child of the storage area, which is why they cannot be
    // reached by a plain path.
    point find_Storage(int index) {
        return get_Front().find("bg_your_critter")->get_Stage_Bounds().empty()
                   ? point{}
                   : dynamic_cast<clip&>(*get_Front().get_Clip("bg_your_critter").get_Children()[0])
                         .get_Clip("block_storage_" + std::to_string(index))
                         .get_Stage_Bounds()
                         .middle();
    }
    // Slots count from 1 as in the art, while partyList counts from 0: slot 1 is partyList[0].
    point find_Slot(int slot) {
        return get_Front().get_Clip("block_" + std::to_string(slot)).get_Stage_Bounds().middle();
    }
    // Goes through the middle first, so that the screen sees the pointer under way before it
    // arrives.
    void drag(point from, point to) {
        myStage->mouse_Down(from);
        myStage->mouse_Move({(from.x + to.x) / 2, (from.y + to.y) / 2});
        myStage->mouse_Move(to);
        myStage->mouse_Up(to);
    }
};

TEST_F(party_screens, a_card_ends_where_its_picture_ends) {
    own(2);
    open();
    // Just inside the left edge of the second slot, and on its lower part.
    const rect second = get_Front().get_Clip("block_2").get_Stage_Bounds();
    EXPECT_NEAR(second.width, 82, 2);
    // Five to the right of the edge must already count as the second slot, so critter 1 lands in
    // partyList[1] and not in partyList[0].
    drag(find_Storage(0), {second.x + 5, 85});
    EXPECT_EQ(story().partyList[0], nullptr);
    ASSERT_EQ(story().partyList[1], &get(1));
    const rect first = get_Front().get_Clip("block_1").get_Stage_Bounds();
    EXPECT_LE(first.right(), second.x);
}

TEST_F(party_screens, a_double_click_on_a_level_presses_nothing_here) {
    own(2);
    change_Screen(game->get_Main(), std::make_unique<screen_Party_Select>(&game->get_Main()));
    tick(5);
    // Clicks on the stage directly, because click_At would first wait for the light and the press
    // would no longer come too early.
    myStage->click(find_Storage(0));
    EXPECT_EQ(get_Front_Name(), "gfx_screen_party_select_popup");
    wait_For_Light();
    myStage->click(find_Storage(0));
    EXPECT_EQ(get_Front_Name(), "gfx_screen_critter_check_popup");
}

TEST_F(party_screens, dragging_puts_the_party_at_the_front_of_the_list) {
    own(4);
    open();
    // Index 2 is critter 3. It changes places with critter 1 at the front, so only these two are
    // marked as moved and critter 2 is not.
    drag(find_Storage(2), find_Slot(1));
    EXPECT_EQ(story().partyList[0], &get(3));
    EXPECT_EQ(get_Order(), (std::vector{3, 2, 1, 4}));
    EXPECT_TRUE(get(1).saveInfo.posChange && get(3).saveInfo.posChange);
    EXPECT_FALSE(get(2).saveInfo.posChange);

    // Slot 6 stands for index 5, but the list has only four entries, so the party changes and the
    // list does not.
    drag(find_Storage(3), find_Slot(6));
    EXPECT_EQ(story().partyList[5], &get(4));
    EXPECT_EQ(get_Order(), (std::vector{3, 2, 1, 4})) << "there is no sixth place in the list yet";

    // Both slots are taken, so the two critters change places.
    drag(find_Slot(1), find_Slot(6));
    EXPECT_EQ(story().partyList[0], &get(4));
    EXPECT_EQ(story().partyList[5], &get(3));

    // Dropped on the second card, critter 4 leaves the party and lands at index 1 of the list.
    drag(find_Slot(1), find_Storage(1));
    EXPECT_EQ(story().partyList[0], nullptr);
    EXPECT_EQ(get_Order(), (std::vector{3, 4, 1, 2}));
    EXPECT_EQ(get_Front().get_Clip("block_1").get_Label(), "empty");
}

TEST_F(party_screens, who_takes_the_place_of_a_released_one_keeps_it_after_the_next_load) {
    own(8);
    for (int num = 1; num <= 6; ++num)
        story().partyList[static_cast<std::size_t>(num - 1)] = &get(num);
    get(3).release();
    story().save_Critter();
    story().successful_Save();
    open();
    // The storage leaves out the released critter and shows 1, 2, 4, 5, 6, 7, 8, so index 6 is
    // critter 8.
    drag(find_Storage(6), find_Slot(3));
    ASSERT_EQ(story().partyList[2], &get(8));
    // Rebuilds what a load would find: the released one is gone, and the first six who remain fill
    // the slots in order. Critter 8 must therefore stand third, where critter 3 was.
    std::vector<int> next;
    for (const auto& owned : story().critterList) {
        if (!owned->released)
            next.push_back(owned->num);
    }
    next.resize(6);
    EXPECT_EQ(next, (std::vector{1, 2, 8, 4, 5, 6})) << "the first six are the party then";
}

TEST_F(party_screens, a_click_with_a_shaky_hand_shows_the_critter) {
    own(23);
    open(2);
    const point at = find_Storage(21);
    myStage->mouse_Down(at);
    // The pointer moves 40 in both directions and is let go over no slot. That must still count as
    // a click on the card where it was pressed.
    myStage->mouse_Move({at.x + 40, at.y - 40});
    myStage->mouse_Up({at.x + 40, at.y - 40});
    ASSERT_EQ(get_Front_Name(), "gfx_screen_critter_check_popup");
    EXPECT_TRUE(get_Front().get_Clip("arrow_left").visible);
    EXPECT_FALSE(get_Front().get_Clip("arrow_right").visible);
    ASSERT_TRUE(click("btn_back"));
    EXPECT_EQ(get_Front_Name(), "gfx_screen_party_select_popup");
    EXPECT_TRUE(get_Front().get_Clip("arrow_left").visible) << "the page that the critter is on";
    EXPECT_FALSE(get_Front().get_Clip("arrow_right").visible);
}

TEST_F(party_screens, a_level_takes_whom_its_slots_hold_or_nobody) {
    own(6);
    struct {
        int level;
        bool training;
        int slot;
        int slots;
        bool isBright;
        // How many are left in the party after the start button, which takes out whoever the level
        // cannot use. On level 8 a critter in slot 2 is dropped because only one slot is shown. On
        // level 12 one in slot 3 is dropped although its slot is visible, while one in slot 4
        // stays.
        int members;
    } const cases[] = {{1, false, 0, 6, false, 0}, {1, false, 6, 6, true, 1},  {8, false, 2, 1, false, 0},
                       {9, false, 2, 2, true, 1},  {10, false, 3, 3, true, 1}, {8, true, 6, 6, true, 1},
                       {12, false, 3, 6, true, 0}, {12, false, 4, 6, true, 1}};
    for (const auto& c : cases) {
        story().reset_Party_List();
        if (c.slot > 0)
            story().partyList[static_cast<std::size_t>(c.slot - 1)] = &get(1);
        story().currentPlayingLevel = c.level;
        story().playingTrainingLevel = c.training;
        open();
        int shown = 0;
        for (int slot = 1; slot <= 6; ++slot)
            shown += get_Front().get_Clip("block_" + std::to_string(slot)).visible;
        EXPECT_EQ(shown, c.slots) << c.level;
        EXPECT_EQ(get_Front().get_Clip("start_butt").alpha == 1, c.isBright) << c.level;
        // The button works even when it is dim: an empty party may start too.
        ASSERT_TRUE(click("start_butt"));
        EXPECT_NE(get_Screen().get_BG()->get_Art()->name, "gfx_screen_party_select_popup") << c.level;
        const auto& party = story().partyList;
        EXPECT_EQ(6 - std::ranges::count(party, nullptr), c.members) << c.level;
    }
}

TEST_F(party_screens, asks_for_more_only_while_a_place_is_free_for_somebody_awake) {
    own(6);
    get(4).name = "Awake";
    story().currentPlayingLevel = 12;
    // The party grows with each round. At the end slots 2 and 3 are still empty, yet the advice no
    // longer asks for more, because on level 12 only the last three slots hold somebody awake.
    for (const int slot : {1, 4, 5, 6}) {
        story().partyList[static_cast<std::size_t>(slot - 1)] = &get(slot);
        open();
        const std::string& advice = get_Front().get_Text("advice").text;
        EXPECT_EQ(advice.find("fill the other places") != std::string::npos, slot < 6) << slot << ": " << advice;
    }
    // Who lies in bed needs no attack today.
    EXPECT_TRUE(get_Front().get_Text("advice").text.starts_with("Awake Lvl5 could remember"));
    // Levels 8 to 10 leave at most three in the party.
    for (const int level : {9, 11, 13}) {
        story().reset_Party_List();
        story().partyList[0] = &get(1);
        story().currentPlayingLevel = level;
        open();
        EXPECT_TRUE(get_Front().get_Text("advice").text.starts_with("Your party has room")) << level;
    }
    // What nobody can undo is said first.
    get(1).num = 172;
    story().currentPlayingLevel = 11;
    story().set_Level_Completed(11);
    open();
    // A warning that is missing would be found at npos, the largest value, and fail the
    // comparison.
    const std::string& advice = get_Front().get_Text("advice").text;
    EXPECT_LT(advice.find("grows up for good"), advice.find("Your party has room")) << advice;
}

TEST_F(party_screens, sorts_the_owned_critters) {
    own(4);
    get(1).set_Types({GRASS, POISON});
    get(2).set_Types({FIRE});
    get(3).set_Types({WATER, FIRE, GRASS});
    get(2).shiny = TYPE_SHADOW;
    get(3).base_HP = 90;
    get(4).name = "Able";
    get(2).name = "Baker";
    get(1).name = get(3).name = "able";
    // The cases run one after another on the same open screen, so each sorts what the one before
    // has left. Only the beginning of the order is compared; the rest is free.
    struct {
        const char* button;
        const char* choice;
        std::vector<int> first;
    } const cases[] = {{"num_btn", "desc_btn", {4, 3, 2, 1}}, {"num_btn", "asc_btn", {1, 2, 3, 4}},
                       {"name_btn", "asc_btn", {4, 2}},       {"type_btn", "type_4_btn", {2, 3}},
                       {"type_btn", "type_1_btn", {1}},       {"rarity_btn", "type_2_btn", {2}},
                       {"stats_btn", "hp_btn", {3}}};
    open();
    for (const auto& c : cases) {
        ASSERT_TRUE(click(c.button));
        ASSERT_TRUE(click(c.choice)) << c.choice;
        EXPECT_EQ(get_Screen().get_Popup(), nullptr);
        const std::vector<int> order = get_Order();
        EXPECT_TRUE(std::equal(c.first.begin(), c.first.end(), order.begin())) << c.button << " " << c.choice;
    }
    EXPECT_TRUE(get(1).saveInfo.posChange);

    ASSERT_TRUE(click("name_btn"));
    // The button belongs to the screen behind the sort dialog, so it is looked up there and not
    // through get_Front.
    const point back = get_Screen().get_BG()->find("back_btn")->get_Stage_Bounds().middle();
    // The press outside closes the dialog, and the release over the button then reaches the screen
    // behind it.
    myStage->mouse_Down({5, 5});
    myStage->mouse_Up(back);
    EXPECT_EQ(get_Front_Name(), "bg_story_Chapter_1_Select") << "the release that follows counts where it is";
}

TEST_F(party_screens, items_go_from_the_bag_to_the_critter_and_back) {
    own(2);
    for (int item = 11; item <= 30; ++item) {
        // Not every number has an item, so unknown ones are skipped.
        if (const bag_item* known = utilities::ITEM_UTILITY->get_Items(item))
            story().add_Item(item, known->category, false);
    }
    story().add_Item(3, CATEGORY_MEDICINE, false);
    get(1).set_HeldItem(12);
    change_Screen(game->get_Main(), std::make_unique<screen_Critter_Select>(&game->get_Main(), get(1)));
    ASSERT_TRUE(click("btn_item"));
    tick(10);
    ASSERT_TRUE(click("actual/item_1"));
    ASSERT_TRUE(click("actual/give_btn"));
    // Critter 1 held 12 and the first item shown is 11. Giving it swaps them: 11 falls from 1 to 0
    // in the bag, and 12 rises from 1 to 2.
    EXPECT_EQ(get(1).get_HeldItem(), 11);
    EXPECT_TRUE(get(1).saveInfo.needItem);
    EXPECT_EQ(story().get_Item_Object(11)->quantity, 0);
    EXPECT_EQ(story().get_Item_Object(12)->quantity, 2) << "what it held is back in the bag";
    EXPECT_FALSE(click("actual/give_btn")) << "nothing is chosen any more";
    ASSERT_TRUE(click("actual/take_btn"));
    EXPECT_EQ(get(1).get_HeldItem(), 0);
    EXPECT_EQ(story().get_Item_Object(11)->quantity, 1);
    ASSERT_TRUE(click("actual/butt_right"));
    EXPECT_FALSE(get_Front().get_Clip("actual/arrow_right").visible);
}

/// Knows the attacks from 1 on for every species.
struct known_attacks : _critter_utility {
    // With 29 the list is 1, 2 and so on up to 29. How far it reaches decides which attacks the
    // advice can find.
    explicit known_attacks(int last) : all(static_cast<std::size_t>(last)) { std::iota(all.begin(), all.end(), 1); }
    std::vector<learned_attack> get_Critter_Info(profile_critter&, const critter_info_needs&) override { return {}; }
    // Looks at move1 alone, so an attack in another place does not count as known here.
    bool check_If_Critter_Has_Move(int move, const profile_critter& who) override { return who.move1 == move; }
    std::vector<int> relearn_Moves(const profile_critter&) override { return all; }
    int get_Move_Level(const profile_critter&) override { return 0; }
    int get_Gender(double) override { return 1; }

    std::vector<int> all;
};

TEST_F(party_screens, sends_for_a_stronger_one_on_any_page_and_meanwhile_nobody_else_has_the_mark) {
    // Critter 24 has level 10 and the others level 5, so it is the stronger one at home, and it
    // starts on the second page.
    own(24);
    for (int i = 1; i <= 6; ++i)
        story().partyList[static_cast<std::size_t>(i - 1)] = &get(i);
    get(24).set_Level(10);
    utilities::CRITTER_INFO_UTILITY = std::make_unique<known_attacks>(29);
    const auto has_Advice = [&](const char* part) {
        return get_Front().get_Text("advice").text.find(part) != std::string::npos;
    };
    open();
    EXPECT_TRUE(has_Advice(" Lvl10 at home is stronger. Drag it up from page 2 onto "));
    for (int slot = 1; slot <= 6; ++slot)
        EXPECT_FALSE(get_Front().get_Clip("block_" + std::to_string(slot) + "/recall").visible) << slot;
    ASSERT_TRUE(click("butt_right"));
    EXPECT_TRUE(has_Advice(" Lvl10 at home is stronger. Drag it up onto "));
    // Sorting by level brings critter 24 to the front while the second page stays open, so the
    // advice now has to point back to page 1.
    ASSERT_TRUE(click("level_btn"));
    ASSERT_TRUE(click("desc_btn"));
    EXPECT_TRUE(has_Advice("on page 1."));
    ASSERT_TRUE(click("butt_left"));
    EXPECT_TRUE(has_Advice(" Lvl10 at home is stronger. Drag it up onto "));
    utilities::CRITTER_INFO_UTILITY.reset();
}

TEST_F(party_screens, what_a_level_asks_for_is_advised_until_enough_fight_with_it) {
    own(4);
    for (int i = 1; i <= 4; ++i)
        story().partyList[static_cast<std::size_t>(i - 1)] = &get(i);
    utilities::CRITTER_INFO_UTILITY = std::make_unique<known_attacks>(155);
    story().choose_Level(14, false);
    // Before the rounds none, one and two critters know attack 155, so it is still wanted for the
    // fourth. After the third round it is not.
    for (int i = 1; i <= 3; ++i) {
        EXPECT_EQ(find_Forgotten_Attack(get(4)), 155);
        get(i).move1 = 155;
    }
    EXPECT_NE(find_Forgotten_Attack(get(4)), 155) << "three are enough";
    get(2).name = "Whoever fights with something else";
    get(2).move2 = 24;
    get(2).moveSelected = 2;
    // Critter 2 still knows 155 but has 24 selected, so only two fight with it. The advice is to
    // switch, not to learn.
    open();
    EXPECT_TRUE(get_Front().get_Text("advice").text.starts_with(get(2).name + " Lvl5 knows "));
    utilities::CRITTER_INFO_UTILITY.reset();
}

TEST_F(party_screens, whoever_does_as_advised_brings_all_that_a_level_asks_for) {
    constexpr int tread = 155, dice = 67, other = 24;
    own(6);
    utilities::CRITTER_INFO_UTILITY = std::make_unique<known_attacks>(tread);
    story().choose_Level(14, false);
    // What all six know at first; the first one is lit.
    for (const auto& [lit, known] : {std::pair{other, 0}, {tread, 0}, {dice, 0}, {tread, dice}, {dice, tread}}) {
        for (int i = 1; i <= 6; ++i) {
            get(i).name = "No. " + std::to_string(i);
            get(i).move1 = lit;
            get(i).move2 = known;
            get(i).move3 = 0;
            get(i).moveSelected = 1;
            story().partyList[static_cast<std::size_t>(i - 1)] = &get(i);
        }
        std::string advice = "?";
        // Follows the advice one step at a time until there is none. The limit of 30 catches
        // advice that goes round in circles, since the text is then not empty below.
        for (int step = 0; step < 30 && !advice.empty(); ++step) {
            open();
            advice = get_Front().get_Text("advice").text;
            for (int i = 1; i <= 6; ++i) {
                profile_critter& who = get(i);
                // The space after the name makes sure that the whole name is matched. The names
                // differ, so at most one critter acts in a step.
                if (!advice.starts_with(who.name + " "))
                    continue;
                // A remembered attack goes into the second place, or into the third when the
                // second is taken, so nothing known is lost. Otherwise the slot is the one whose
                // attack the advice names, and the search stops at the fourth.
                int slot = 1;
                if (advice.find("could remember") != std::string::npos)
                    who.get_Move(slot = who.move2 ? 3 : 2) = find_Forgotten_Attack(who);
                else
                    while (slot < 4 && advice.find(get_Attack_Text(who.get_Move(slot)).name) == std::string::npos)
                        ++slot;
                who.moveSelected = slot;
            }
        }
        // Counts what the critters have selected, not what they know: six who know both attacks
        // must still split into three and three.
        const auto count = [&](int attack) {
            return std::ranges::count(story().partyList, attack,
                                      [](auto* who) { return who->get_Move(who->moveSelected); });
        };
        EXPECT_EQ(advice, "");
        EXPECT_EQ(count(tread), 3) << lit << ' ' << known;
        EXPECT_EQ(count(dice), 3) << lit << ' ' << known;
    }
    utilities::CRITTER_INFO_UTILITY.reset();
}

TEST_F(party_screens, a_forgotten_attack_is_learned_again) {
    own(1);
    profile_critter& who = get(1);
    who.move1 = 7;
    who.move2 = 8;
    who.move3 = 9;
    utilities::CRITTER_INFO_UTILITY = std::make_unique<known_attacks>(29);
    EXPECT_EQ(find_Forgotten_Attack(who), 24) << "the first of those with three dots";
    who.set_Types({NORMAL, DRAGON});
    EXPECT_EQ(find_Forgotten_Attack(who), 29) << "the dragon's own one; 27 is only Normal";
    change_Screen(game->get_Main(), std::make_unique<screen_Critter_Select>(&game->get_Main(), who));
    ASSERT_TRUE(click("btn_relearn"));
    tick(10);
    ASSERT_TRUE(click("actual/butt_right"));
    ASSERT_TRUE(click("actual/attack_2"));
    ASSERT_TRUE(click("actual/relearn_butt"));
    // The fourth place was free, so the attack goes there and nothing has to be given up.
    EXPECT_EQ(who.move4, 25);
    click_At(400, 240);
    EXPECT_EQ(get_Front_Name(), "focus_New_Move") << "it opens first";
    tick(12);
    click_At(400, 240);

    // Now one of the four has to make room, and the player may change the choice.
    ASSERT_EQ(get_Front_Name(), "popup_tm");
    // The dialog is still on its second page from the first attack.
    ASSERT_TRUE(click("actual/butt_left"));
    ASSERT_TRUE(click("actual/attack_3"));
    ASSERT_TRUE(click("actual/relearn_butt"));
    tick(12);
    ASSERT_TRUE(click("actual/learn_butt"));
    tick(12);
    // The later choice counts: 8 in the second place is given up, while 7 in the first stays.
    ASSERT_TRUE(click("actual/change_Move_screen/attack_1"));
    ASSERT_TRUE(click("actual/change_Move_screen/attack_2"));
    ASSERT_TRUE(click("actual/done_butt"));
    EXPECT_EQ((std::array{who.move1, who.move2, who.move3, who.move4}), (std::array{3, 7, 9, 25}));
    EXPECT_TRUE(who.saveInfo.needMoves);
    who.move1 = 27;
    EXPECT_EQ(find_Forgotten_Attack(who), 0) << "it knows one that is as strong";
    utilities::CRITTER_INFO_UTILITY.reset();
}

TEST_F(party_screens, a_released_critter_leaves_its_item_and_the_last_one_may_go_too) {
    own(2);
    story().partyList[0] = &get(1);
    get(1).set_HeldItem(11);
    change_Screen(game->get_Main(), std::make_unique<screen_Critter_Select>(&game->get_Main(), get(1)));
    ASSERT_TRUE(click("btn_release"));
    ASSERT_TRUE(click("butt_yes"));
    ASSERT_EQ(get_Front_Name(), "gfx_screen_party_select_popup");
    // The released record stays in the owned list with its mark, so get(1) still finds it, while
    // its slot is emptied and its item is back in the bag.
    EXPECT_TRUE(get(1).saveInfo.needRelease);
    EXPECT_EQ(story().partyList[0], nullptr);
    EXPECT_EQ(story().get_Item_Object(11)->quantity, 1);
    // Critter 1 is no longer shown, so the first card is now critter 2.
    click_At(find_Storage(0).x, find_Storage(0).y);
    ASSERT_TRUE(click("btn_release"));
    EXPECT_EQ(get_Front().get_Frame(), 2) << "it says that this is the last one";
    ASSERT_TRUE(click("butt_yes"));
    ASSERT_EQ(get_Front_Name(), "gfx_screen_party_select_popup");
    EXPECT_TRUE(get(2).released);
}

} // namespace

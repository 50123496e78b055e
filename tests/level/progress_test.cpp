/*
 * Plays levels with simulated clicks, drags and keys to check what outlasts a battle: levels,
 * attacks, evolutions, catches, money and bag items. Results are read from the profile_critter
 * record, from the critter in battle and from the dialog on screen. Party members are added before
 * anything starts the level, which run, run_Until, place and add_Enemy do by themselves. Names and
 * growth follow the rules of growing_Catalogue, so the expected texts do too.
 */
#include "battle/attack.h"
#include "battle/held_item.h"
#include "catalogue/utilities.h"
#include "level/test_level.h"

#include <gmock/gmock.h>

namespace {

/// A catalogue in which species 10 becomes 11 at level 7, and each species learns the attack of its number at level 21.
struct growing_Catalogue : plain_Catalogue {
    std::vector<learned_attack> get_Critter_Info(profile_critter& who, const critter_info_needs& needs) override {
        who.name = "No " + std::to_string(who.num);
        who.reward = 12;
        return plain_Catalogue::get_Critter_Info(who, needs);
    }
    // 0 means there is nothing to learn, and an attack already known is not offered again. Species
    // 10 at level 21 gets attack 10; once it has become species 11, still at level 21, it gets 11.
    int get_Move_Level(const profile_critter& who) override {
        const bool known = who.move1 == who.num || who.move2 == who.num || who.move3 == who.num || who.move4 == who.num;
        return who.get_Level(true) == 21 && !known ? who.num : 0;
    }
    int get_Evolve_Level(int species) override { return species == 10 ? 7 : species == 281 ? 30 : NEVER_EVOLVES; }
};

class progress : public testing::Test {
protected:
    // The member level is built before this body runs, and its constructor installs
    // plain_Catalogue. Installed any earlier, the growing one would be overwritten.
    progress() { utilities::CRITTER_INFO_UTILITY = std::make_unique<growing_Catalogue>(); }

    std::string get_Dialog() const {
        const screen_Popup* dialog = level.screen->get_Popup();
        return dialog ? dialog->get_BG()->get_Art()->name : "none";
    }
    bool wait_For(const std::string& dialog, int ticks = 40) {
        return level.run_Until([&] { return get_Dialog() == dialog; }, ticks);
    }
    void click_Away() {
        level.run(15);
        level.click({400, 300});
    }
    // Needs an open dialog, since the popup is used unchecked; assert wait_For first.
    std::string get_Text(const std::string& path) const {
        return level.screen->get_Popup()->get_BG()->get_Text(path).text;
    }

    test_level level;
};

} // namespace

// Level 20 becomes 21 with one attack known. Attack 10 goes into the second slot, then the
// evolution, possible from level 7 on, makes it species 11, which has attack 11 to learn at the
// same level.
TEST_F(progress, a_level_up_teaches_then_evolves_then_teaches_again) {
    profile_critter& record = level.add_Party(10, 20, 33);
    level.start();
    critter_Tower& who = *level.screen->myBattle.get_Tower_List()[0];
    who.level_Up();
    ASSERT_TRUE(wait_For("focus_New_Move"));
    EXPECT_EQ(record.move2, 10);
    EXPECT_THAT(get_Text("actual/moveText"), testing::StartsWith("No 10 learned "));
    click_Away();
    // A dialog shows it as itself, and so it is called, whatever it looks like now.
    record.transformed = true;
    record.name = "No 25";
    ASSERT_TRUE(wait_For("focus_Evolve"));
    EXPECT_EQ(get_Text("actual/whoEvolve"), "No 10 is evolving!");
    // Only the button stops it; the change itself takes 160 ticks.
    click_Away();
    EXPECT_TRUE(level.run_Until([&] { return record.num == 11; }, 170));
    EXPECT_EQ(get_Text("actual/whoEvolve2"), "No 10 evolved into No 11!");
    level.click({400, 300});
    ASSERT_TRUE(wait_For("focus_New_Move"));
    EXPECT_EQ(record.move3, 11);
    click_Away();
    level.run(3);
    EXPECT_TRUE(level.screen->is_Level_Playing());
}

// All four slots are full (33, 34, 35, 36), so attack 10 cannot simply be added and the player is
// asked. Clicking the second attack swaps 34 for 10, and a later click there swaps them back.
TEST_F(progress, a_fifth_attack_takes_the_place_of_the_one_that_is_clicked) {
    profile_critter& record = level.add_Party(10, 20, 33);
    record.move2 = 34;
    record.move3 = 35;
    record.move4 = 36;
    level.start();
    level.screen->myBattle.get_Tower_List()[0]->level_Up();
    ASSERT_TRUE(wait_For("focus_Trying_New_Move"));
    EXPECT_EQ(get_Text("actual/who"), "Lv. 21") << "which of several of a kind it is";
    level.run(15);
    level.click(level.at("actual/learn_butt"));
    ASSERT_EQ(get_Dialog(), "focus_Replace_Move");
    level.run(15);
    const clip& done = level.screen->get_Popup()->get_BG()->get_Clip("actual/done_butt");
    const int old = done.get_Frame();
    level.click(level.at("actual/change_Move_screen/attack_2"));
    EXPECT_EQ(record.move2, 10);
    EXPECT_NE(done.get_Frame(), old) << "until now it has said that the old four stay";
    // Four ticks after the first click, the next still counts as part of a double click; ten more
    // ticks make the following one a click of its own.
    level.run(4);
    level.click(level.at("actual/change_Move_screen/attack_2"));
    EXPECT_EQ(record.move2, 10) << "a double click exchanges once";
    level.run(10);
    level.click(level.at("actual/change_Move_screen/attack_2"));
    EXPECT_EQ(record.move2, 34);
    EXPECT_EQ(done.get_Frame(), old);
}

TEST_F(progress, an_evolution_can_be_stopped) {
    const profile_critter& record = level.add_Party(10, 6);
    level.start();
    level.screen->myBattle.get_Tower_List()[0]->level_Up();
    ASSERT_TRUE(wait_For("focus_Evolve"));
    // The button is clicked after 60 of the 160 ticks a change takes. The 300 that follow are more
    // than enough for the change to show if it had merely gone on unseen.
    level.run(60);
    level.click(level.at("actual/stop_evolving_butt"));
    level.run(300);
    EXPECT_EQ(get_Dialog(), "none");
    EXPECT_EQ(record.num, 10);
}

TEST_F(progress, nobody_evolves_into_the_name_of_what_it_looks_like) {
    profile_critter& record = level.add_Party(10, 6);
    // This is the catalogue's own name for species 10, while name holds the disguise, "No 25".
    // Comparing the nickname with name alone would take it for one the player had chosen.
    record.nickname = "No 10";
    record.name = "No 25";
    record.transformed = true;
    record.evolve();
    EXPECT_EQ(record.num, 11);
    EXPECT_EQ(record.nickname, "") << "it had none of its own";
}

TEST_F(progress, an_evolution_item_goes_when_its_holder_has_changed_and_not_before) {
    constexpr int stone = 18;
    constexpr int collector = 48;
    // The catalogue never lets 37 evolve by level, so the dialog can come only from the stone it
    // holds. The second party member has the collector ability and would be the one to end up with
    // a stone left over.
    profile_critter& record = level.add_Party(37, 6);
    record.set_HeldItem(stone);
    profile_critter& other = level.add_Party(19, 6);
    other.abilityList = {collector};
    level.start();
    critter_Tower& who = *level.screen->myBattle.get_Tower_List()[0];
    ASSERT_TRUE(who.get_Held_Item());
    ASSERT_TRUE(wait_For("focus_Evolve", 60));
    level.run(30);
    level.key(KEY_ESCAPE);
    EXPECT_EQ(record.get_HeldItem(), stone) << "stopped: nothing is lost";
    EXPECT_EQ(record.whichStone, 0);

    level.run(5);
    level.screen->myBattle.check_Level_Up(who, stone);
    ASSERT_TRUE(wait_For("focus_Evolve"));
    EXPECT_TRUE(level.run_Until([&] { return record.num == 38; }, 200));
    EXPECT_EQ(record.get_HeldItem(), 0);
    EXPECT_EQ(other.get_HeldItem(), 0) << "used up, not left for others";
}

TEST_F(progress, whoever_holds_a_stone_goes_its_way_on_growing_as_well) {
    constexpr int stone = 26;
    profile_critter& record = level.add_Party(281, 29);
    record.gender = profile_critter::BOY;
    record.set_HeldItem(stone);
    level.start();
    ASSERT_TRUE(wait_For("focus_Evolve", 60));
    level.run(30);
    level.key(KEY_ESCAPE);
    level.run(5);
    // Level 30 is where the catalogue lets 281 evolve by growth, so now both ways are open. The
    // held stone has to decide: the result is 475 and the stone is spent, although its own dialog
    // was stopped before.
    level.screen->myBattle.get_Tower_List()[0]->level_Up();
    ASSERT_TRUE(wait_For("focus_Evolve"));
    EXPECT_TRUE(level.run_Until([&] { return record.num != 281; }, 200));
    EXPECT_EQ(record.num, 475);
    EXPECT_EQ(record.get_HeldItem(), 0);
}

TEST_F(progress, what_flies_at_a_caught_critter_finds_nobody) {
    constexpr int beam = 222;
    critter_Tower& hunter = level.place(1, 50, 1, beam);
    auto wild = test_level::new_Record(25, 12);
    wild->stayInPlace = true;
    wild->base_Experience = 100;
    critter& enemy = level.add_Enemy(std::move(wild));
    enemy.x = hunter.x;
    // So much life keeps the enemy from falling before it is caught. The wait below ends at the
    // first damage, when more of the attack may still be under way.
    enemy.totalLife = enemy.life = 100000;
    ASSERT_TRUE(level.run_Until([&] { return enemy.life < enemy.totalLife; }));
    level.screen->capture_Critter(enemy);
    // Both values are taken after the catch, so whatever still arrives in the next 60 ticks would
    // show as lost life or gained experience.
    const int earned = hunter.myProfile.experience;
    const int life = enemy.life;
    level.screen->remove_Popup();
    level.run(60);
    EXPECT_EQ(enemy.life, life);
    EXPECT_EQ(hunter.myProfile.experience, earned);
    const profile_critter& caught = *level.story.critterList.back();
    EXPECT_EQ(caught.mod_Speed, 1);
    EXPECT_FALSE(caught.stayInPlace && !caught.yourCritter);
}

TEST_F(progress, only_a_weak_enemy_is_caught_and_its_candy_stays) {
    level.story.add_CritterBall();
    level.add_Party(1, 20);
    level.start();
    auto wild = test_level::new_Record(25, 12);
    wild->name = "Zappet";
    critter& enemy = level.add_Enemy(std::move(wild));
    critter& other = level.add_Enemy(26, 12);
    ASSERT_TRUE(level.run_Until([&] { return enemy.myCandy != nullptr; }, 200));
    const auto throw_Ball = [&] { level.drag(level.at("items"), level.at(enemy)); };
    throw_Ball();
    EXPECT_EQ(level.screen->myBattle.get_Enemy_List().size(), 2U);
    EXPECT_TRUE(level.screen->is_Level_Playing());

    // A fifth of its life is weak enough for the ball, while full life was not. Life is written
    // directly here instead of through damage, hence the call to update_Life.
    enemy.life = enemy.totalLife / 5;
    enemy.update_Life();
    throw_Ball();
    EXPECT_EQ(get_Dialog(), "focus_Caught");
    EXPECT_TRUE(level.screen->get_Drag_Item()) << "the ball stays in the hand for now";
    EXPECT_EQ(level.screen->myBattle.get_Enemy_List(), critter_list{&other});
    EXPECT_FALSE(level.screen->myBattle.get_Candy_List()[0]->taken);
    ASSERT_EQ(level.story.critterList.size(), 2U);
    EXPECT_EQ(level.story.partyList[1], level.story.critterList[1].get());
    EXPECT_EQ(level.story.partyList[1]->get_Level(), 12);
    EXPECT_TRUE(level.story.partyList[1]->saveInfo.needCaptured);
    click_Away();
    EXPECT_TRUE(level.screen->is_Level_Playing());
    // It can fight at once.
    level.drag(level.at("block_2/critter"), level.at(*level.screen->myBattle.get_Spot_List()[3]));
    EXPECT_TRUE(level.screen->myBattle.get_Tower_List()[1]->inPlay);
}

TEST_F(progress, a_won_fight_pays_and_teaches) {
    level.add_Party(1, 20);
    auto wild = test_level::new_Record(25, 12);
    wild->reward = 12;
    critter_Tower& who = level.place(1, 20, 1);
    critter& enemy = level.add_Enemy(std::move(wild));
    const int money = level.story.getMoney();
    enemy.new_Hit_Me(who);
    // Damage equal to the full life fells the enemy in one blow. No tick runs afterwards, so the
    // account, the money shown and the enemy list must all have changed within this call.
    enemy.take_Damage(&who, enemy.totalLife, nullptr, 1);
    EXPECT_EQ(level.story.getMoney(), money + 12);
    EXPECT_THAT(level.screen->get_UI()->get_Text("moneyInfo").text, testing::EndsWith(std::to_string(money + 12)));
    EXPECT_TRUE(level.screen->myBattle.get_Enemy_List().empty());
}

TEST_F(progress, a_bag_item_goes_only_when_it_has_changed_something) {
    level.add_Party(1, 20);
    level.add_Party(2, 20);
    level.start();
    critter_Tower& first = *level.screen->myBattle.get_Tower_List()[0];
    critter_Tower& second = *level.screen->myBattle.get_Tower_List()[1];
    constexpr int balm = 3, salt = 44, oatcake = 30, guard = 51, monocle = 37, growth = 10;
    // The rows build on each other: the monocle is taken the first time and refused the second,
    // when the critter already holds it. Balm needs someone hurt but standing, salt someone who
    // has fainted.
    const struct {
        int item;
        critter_Tower& on;
        bool hurt, fainted, used;
    } cases[] = {
        {balm, first, false, false, false},     {balm, first, true, false, true},
        {balm, first, true, true, false},       {salt, first, true, true, true},
        {salt, first, true, false, false},      {oatcake, second, false, false, true},
        {guard, first, false, false, false},    {monocle, second, false, false, true},
        {monocle, second, false, false, false}, {oatcake, second, true, true, true},
        {growth, second, true, true, true},
    };
    for (const auto& [item, on, hurt, fainted, used] : cases) {
        SCOPED_TRACE(item);
        level.story.add_Item(item, utilities::ITEM_UTILITY->get_Items(item)->category);
        on.alive = !fainted;
        on.life = fainted ? 0 : hurt ? 1 : on.totalLife;
        // Read anew in each row, after adding, since items refused in earlier rows are still in
        // the bag.
        const int before = level.story.get_Item_Object(item)->quantity;
        level.screen->set_Item(item);
        level.drag(level.at("items"), level.at(&on == &first ? "block_1/critter" : "block_2/critter"));
        const auto* left = level.story.get_Item_Object(item);
        // The flag used subtracts 1 or 0, and a missing entry counts as 0 because the last one is
        // gone.
        EXPECT_EQ(left ? left->quantity : 0, before - used);
    }
    EXPECT_FALSE(second.visible) << "the sign of the oatcake hangs over a place where nobody stands";
    EXPECT_EQ(second.get_Held_Item()->myNum, monocle);
    EXPECT_EQ(second.myProfile.get_Level(), 21);
    EXPECT_TRUE(second.alive);
}

TEST_F(progress, a_bag_item_is_for_whom_the_player_points_at) {
    constexpr int balm = 3;
    critter_Tower& hidden = level.place(1, 20, 1);
    critter_Tower& meant = level.place(2, 20, 2);
    level.story.add_Item(balm, CATEGORY_MEDICINE);
    hidden.life = meant.life = 1;
    for (const char* part : {"items/hs_bag_arrow", "block_2/critter"}) {
        SCOPED_TRACE(part);
        // The inverse of the background's matrix turns a stage point into map coordinates. That
        // puts the hidden tower exactly beneath the part of the interface on which the item is
        // dropped.
        const point behind = level.screen->get_BG()->get_Stage_Matrix().inverse().apply(level.at(part));
        hidden.x = behind.x;
        hidden.y = behind.y;
        level.screen->set_Item(balm);
        level.drag(level.at("items"), level.at(part));
        EXPECT_EQ(hidden.life, 1);
    }
    EXPECT_GT(meant.life, 1);

    // On a small map the item covers more than one.
    for (int i = 0; i < 3; ++i)
        level.click(level.at("hs_zoom_out"));
    hidden.x = meant.x - 80;
    hidden.y = meant.y;
    level.run(10);
    // The first balm has healed it, so it must be hurt again, or the second would have nothing to
    // change.
    meant.life = 1;
    level.story.add_Item(balm, CATEGORY_MEDICINE);
    level.screen->set_Item(balm);
    level.drag(level.at("items"), level.at(meant));
    EXPECT_EQ(hidden.life, 1);
    EXPECT_GT(meant.life, 1);
}

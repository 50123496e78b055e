/*
 * Plays a battle through its mouse and keys and checks what a press, a drag, a click or a key does
 * to critters, map, dialogs and pause. Each test builds its own level, fills the party, and sends
 * input at stage positions that level.at() looks up from a part's name or an object. Ticks pass
 * only as the helpers run them, so the waits between press, move and release are part of what is
 * tested. A hidden UI stands for somebody being in the hand, and the art of the popup tells which
 * dialog is open.
 */
#include "level/test_level.h"

#include <gmock/gmock.h>

namespace {

// Tells the open dialog by the name of its background art, and gives "none" without one, so that
// tests can compare without looking for null first.
std::string get_Dialog(const test_level& level) {
    const screen_Popup* dialog = level.screen->get_Popup();
    return dialog ? dialog->get_BG()->get_Art()->name : "none";
}

} // namespace

TEST(input, a_critter_is_dragged_from_its_panel_to_a_spot_and_back_to_the_bench) {
    test_level level;
    level.add_Party(1, 20);
    level.add_Party(2, 20);
    level.start();
    critter_Tower& first = *level.screen->myBattle.get_Tower_List()[0];
    critter_Tower& second = *level.screen->myBattle.get_Tower_List()[1];
    const auto& spots = level.screen->myBattle.get_Spot_List();
    const point portrait = level.at("block_1/critter");

    level.drag(portrait, level.at(*spots[0]));
    EXPECT_TRUE(first.inPlay);
    EXPECT_EQ(first.currentSpot, spots[0].get());
    EXPECT_EQ(first.myCooldown, 20);
    EXPECT_TRUE(level.screen->is_Level_Playing());

    // From the bench onto an occupied spot: the one that stood there goes.
    level.drag(level.at("block_2/critter"), level.at(*spots[0]));
    EXPECT_TRUE(second.inPlay);
    EXPECT_FALSE(first.inPlay);

    // From spot to spot: both change places.
    level.drag(portrait, level.at(*spots[2]));
    // The drag before has put the first critter on spot 2 while the second stands on spot 0.
    // Dropped on spot 0, the first takes it and the second goes to spot 2.
    level.drag(level.at(first), level.at(*spots[0]));
    EXPECT_EQ(first.currentSpot, spots[0].get());
    EXPECT_EQ(second.currentSpot, spots[2].get());

    // A click, even at its edge, leaves it alone; water is not for everybody; beside all spots is the bench.
    const int cooldown = first.myCooldown;
    const point where = level.at(first);
    level.click({where.x + 22, where.y - 22});
    EXPECT_EQ(first.currentSpot, spots[0].get());
    EXPECT_EQ(first.myCooldown, cooldown);
    first.trapped = 1;
    // Spot 6 refuses this critter, so the drop counts as one beside all spots and would send it to
    // the bench; trapped holds it in play. The last drag of the test repeats this with trapped at
    // 0, and then it does leave.
    level.drag(level.at(first), level.at(*spots[6]));
    EXPECT_TRUE(first.inPlay);
    // Whoever is sent home out of a bind may come back: there it would never end.
    auto& battle = level.screen->myBattle;
    battle.remove_Tower_From_Level(first);
    level.drag(portrait, level.at(*spots[0]));
    EXPECT_TRUE(first.inPlay);
    first.trapped = 0;

    // Whoever goes over to another window in the middle of a drag drops nobody.
    level.press(level.at(first));
    // A release at this point would mean the bench. let_Go has to end the drag without counting as
    // such a release.
    level.game.mouse_Move({400, 190});
    level.game.let_Go();
    EXPECT_TRUE(first.inPlay);
    EXPECT_TRUE(level.screen->is_Level_Playing());

    // Whom a boss keeps on the field is not sent to the bench, but can be exchanged.
    second.specialTrapped = 1;
    level.drag(level.at(second), {400, 190});
    EXPECT_EQ(spots[2]->myCritter, &second);
    battle.remove_Tower_From_Level(first);
    level.drag(portrait, level.at(*spots[2]));
    EXPECT_EQ(spots[2]->myCritter, &first);
    EXPECT_FALSE(second.inPlay);

    level.drag(level.at(first), level.at(*spots[6]));
    EXPECT_FALSE(first.inPlay);
    EXPECT_EQ(spots[2]->myCritter, nullptr);
}

TEST(input, the_hand_of_the_first_level_grips_somebody_where_a_press_does) {
    test_level level;
    level.add_Party(1, 5);
    level.run(1);
    // It lies over everything else.
    const node* hand = level.screen->get_UI()->get_Children().back()->as_Clip()->find("hand");
    ASSERT_NE(hand, nullptr);
    // The origin of the hand, carried through its matrix into stage coordinates, is the very point
    // that gets pressed. A hand that pointed beside the portrait would grip nobody, and the
    // critter would not come into play.
    level.drag(hand->get_Stage_Matrix().apply(point{}), level.at(*level.screen->myBattle.get_Spot_List()[0]));
    EXPECT_TRUE(level.screen->myBattle.get_Tower_List()[0]->inPlay);
}

TEST(input, a_critter_in_a_resting_hand_is_dropped_where_the_map_has_come) {
    test_level level;
    critter_Tower& who = level.place(1, 20, 1);
    const auto& spots = level.screen->myBattle.get_Spot_List();
    const auto scroll = [&](int arrow) {
        level.game.key_Down({.code = arrow});
        level.run(20);
        level.game.key_Up({.code = arrow});
    };
    scroll(KEY_LEFT);
    const point where = level.at(who);
    level.press(where);
    scroll(KEY_RIGHT);
    // The pointer is where it was at the press, only the map has moved beneath it. The spot must
    // therefore be looked up with the map as it lies at the release, not as it lay when the
    // critter was taken.
    level.release(where);
    EXPECT_EQ(who.currentSpot, spots[2].get());
}

TEST(input, a_long_click_on_a_panel_scrolls_nothing_at_any_speed) {
    test_level level;
    level.add_Party(1, 20);
    level.start();
    level.screen->change_Speed(4);
    const clip& map = *level.screen->get_BG();
    // Pulls the map down first, so that it has room to go up again in the last check.
    level.drag({400, 100}, {400, 600});
    const double before = map.y;
    const point low{level.at("block_1/critter").x, 440};
    level.press(low);
    // Long enough for the press to take the critter into the hand, yet the resting pointer must
    // not move the map, although it lies low on the stage.
    level.run(12);
    EXPECT_FALSE(level.screen->get_UI()->visible) << "somebody is in the hand";
    EXPECT_EQ(map.y, before);
    level.game.mouse_Move({low.x, low.y + 10});
    level.run(1);
    // The pointer went down by 10 and the map goes up, against it: the hand scrolls the map near
    // the lower edge, it does not pull it.
    EXPECT_LT(map.y, before);
    level.release(low);
}

TEST(input, a_click_on_a_panel_sends_nobody_away_who_stands_behind_it) {
    test_level level;
    level.add_Party(1, 20);
    critter_Tower& there = level.place(2, 20, 1);
    const point panel = level.at("block_1/critter");
    // Turns the stage point of the panel back into map coordinates, since spots are placed in
    // those. Moving the spot there puts its critter exactly behind the panel.
    const point behind = level.screen->get_BG()->get_Stage_Matrix().inverse().apply(panel);
    there.currentSpot->gfx.x = behind.x;
    there.currentSpot->gfx.y = behind.y;
    // A fast battle makes no click longer.
    level.screen->change_Speed(4);
    level.press(panel);
    level.run(12);
    // After the same 12 ticks as in the test above, the critter of the panel may already be in the
    // hand. Released where it was pressed, it must still not count as dropped on the spot behind.
    level.release(panel);
    EXPECT_TRUE(there.inPlay);
    // Moved by 6, the same press is a real drag: the critter of the panel is dropped on the
    // occupied spot, and the one that stood there goes.
    level.drag(panel, {panel.x, panel.y + 6});
    EXPECT_FALSE(there.inPlay);
}

TEST(input, a_small_picture_can_be_grabbed_wherever_it_is_seen) {
    test_level level;
    critter_Tower& who = level.place(1, 20, 1);
    // Three steps bring the map down to a quarter of its size.
    for (int i = 0; i < 3; ++i)
        level.click(level.at("hs_zoom_out"));
    level.run(8);
    const rect picture = who.myGfx->get_Stage_Bounds();
    // Just one unit inside the upper edge of what is seen, far from the middle, so the grip must
    // go by the picture as it is drawn.
    level.press({picture.middle().x, picture.y + 1});
    level.run(1);
    EXPECT_FALSE(level.screen->get_UI()->visible) << "somebody is in the hand";
    // Put back where it still stands, it has never been away.
    level.game.mouse_Move({400, 240});
    level.run(1);
    level.release({picture.middle().x, picture.y + 7});
    EXPECT_TRUE(who.inPlay);
    level.press({picture.middle().x, picture.y + 1});
    level.run(1);
    // No spot lies in this corner, so here the release does send it to the bench, unlike the one
    // near its own spot before.
    level.release({10, 10});
    EXPECT_FALSE(who.inPlay);
}

TEST(input, an_enemy_under_the_ball_keeps_its_place_on_the_road) {
    test_level level;
    level.add_Party(1, 20);
    level.story.add_CritterBall();
    critter& enemy = level.add_Enemy(25, 5);
    level.run(40);
    enemy.life = enemy.totalLife / 5;
    enemy.update_Life();
    // Remembered before the ball gets near. While the ball is over it the enemy is shown elsewhere
    // and its x changes with the map, so the place on the road has to be put back afterwards.
    const point road{enemy.x, enemy.y};
    level.press(level.at("items"));
    level.game.mouse_Move(level.at(enemy));
    level.run(1);
    ASSERT_EQ(level.screen->item_Select_Enemy(), &enemy);
    const double shownAt = enemy.x;
    // The arrow moves the map by 20 a tick, and the x of the held enemy falls by the same 20. Ten
    // more ticks make sure that the way back does not depend on how far the map went.
    level.game.key_Down({.code = KEY_RIGHT});
    level.run(1);
    EXPECT_EQ(enemy.x, shownAt - 20) << "it moves with the map";
    level.run(10);
    level.game.key_Up({.code = KEY_RIGHT});
    level.release({400, 100});
    EXPECT_EQ(enemy.x, road.x);
    EXPECT_EQ(enemy.y, road.y);
}

TEST(input, whatever_holds_the_battle_lets_go_by_itself) {
    test_level level;
    level.add_Party(1, 20);
    level.start();
    const critter& enemy = level.add_Enemy(25, 5);
    // Runs one tick and tells whether the enemy got on. Every call therefore lets time pass if
    // nothing holds the battle.
    const auto moves = [&] {
        const double before = enemy.x;
        level.run(1);
        return enemy.x != before;
    };
    EXPECT_TRUE(moves());
    // Paused by hand, a drag begins and ends: still paused. The key counts meanwhile, too.
    level.click(level.at("hs_pause"));
    level.press(level.at("block_1/critter"));
    // Two things hold the battle here. The first P lifts the pause, but the drag still holds; the
    // second sets the pause again, so that the battle stands still after the release as well.
    level.key('P');
    EXPECT_FALSE(moves());
    level.key('P');
    level.release({400, 200});
    EXPECT_FALSE(moves());
    level.key('P');
    EXPECT_TRUE(moves());
    // The same under a dialog, which ends before the pause.
    level.click(level.at("hs_menu"));
    EXPECT_EQ(get_Dialog(level), "popup_Menu_gfx");
    // Pressed under the dialog, P sets the pause, which shows only once Escape has closed the
    // dialog: the enemy stands until P is pressed again.
    level.key('P');
    level.key(KEY_ESCAPE);
    EXPECT_EQ(get_Dialog(level), "none");
    EXPECT_FALSE(moves());
    level.key('P');
    EXPECT_TRUE(moves());
    // And when one opens while the finger is on the key.
    level.game.key_Down({.code = 'P'});
    level.screen->show_Shiny_Popup(enemy.myProfile);
    level.game.key_Up({.code = 'P'});
    // But not when it closes meanwhile.
    level.game.key_Down({.code = 'P'});
    level.key(KEY_ESCAPE);
    EXPECT_EQ(get_Dialog(level), "none");
    level.game.key_Up({.code = 'P'});
    // One check for both presses: the first has set the pause and the second has not lifted it.
    // Had both counted, or neither, the enemy would move again.
    EXPECT_FALSE(moves());
}

TEST(input, a_dialog_that_opens_takes_the_critter_out_of_the_hand) {
    test_level level;
    level.add_Party(1, 20);
    level.start();
    critter_Tower& who = *level.screen->myBattle.get_Tower_List()[0];
    level.press(level.at("block_1/critter"));
    level.game.mouse_Move(level.at(*level.screen->myBattle.get_Spot_List()[1]));
    level.screen->show_Shiny_Popup(who.myProfile);
    // The release falls on a spot, so the critter stays out of play only if the dialog has already
    // emptied the hand.
    level.release(level.at(*level.screen->myBattle.get_Spot_List()[1]));
    EXPECT_FALSE(who.inPlay);
    EXPECT_EQ(get_Dialog(level), "none");
    EXPECT_TRUE(level.screen->is_Level_Playing());
    EXPECT_TRUE(level.screen->get_UI()->visible);
}

TEST(input, the_panel_and_the_keys_choose_critter_and_attack) {
    test_level level;
    profile_critter& first = level.add_Party(1, 20, 33);
    first.move2 = 10;
    level.add_Party(2, 20, 33);
    level.start();
    critter_Tower& who = *level.screen->myBattle.get_Tower_List()[0];
    EXPECT_EQ(level.screen->get_Commanded_Critter(), &who);

    // A click on a slot in the panel changes the record, marks the choice as still to be saved and
    // costs the critter a cooldown.
    level.click(level.at("block_1/a2"));
    EXPECT_EQ(first.moveSelected, 2);
    EXPECT_TRUE(first.saveInfo.needMoveSelected);
    EXPECT_EQ(who.myCooldown, critter::GLOBAL_COOLDOWN);
    level.click(level.at("block_1/a3"));
    EXPECT_EQ(first.moveSelected, 2) << "an empty slot cannot be chosen";
    level.key('Z');
    EXPECT_EQ(first.moveSelected, 1);
    level.key('2');
    EXPECT_EQ(level.screen->get_Commanded_Critter(), level.screen->myBattle.get_Tower_List()[1]);
    // Only two critters are in the party, so a number without a critter must leave the choice as
    // it was.
    level.key('6');
    EXPECT_EQ(level.screen->get_Commanded_Critter(), level.screen->myBattle.get_Tower_List()[1]);
}

TEST(input, speed_and_zoom_stay_within_their_limits_and_the_map_on_the_screen) {
    test_level level;
    level.start();
    // More clicks than there are steps, so that the limit is reached and pushed against.
    for (int i = 0; i < 6; ++i)
        level.click(level.at("hs_speed_up"));
    EXPECT_EQ(level.screen->get_Speed(), 4);
    const critter& enemy = level.add_Enemy(25, 5);
    const double before = enemy.x;
    level.run(1);
    // An enemy walks 4 a tick at speed 1, so at speed 4 one tick takes it 16 further.
    EXPECT_DOUBLE_EQ(enemy.x, before + 16);

    const clip& map = *level.screen->get_BG();
    for (int i = 0; i < 3; ++i) {
        level.click(level.at("hs_zoom_out"));
        level.run(8);
        // The middle of the map lies between what its halves allow on either side.
        const double halfHeight = 300 * map.scaleY;
        // The smaller value may come from either side, hence min and max. At full size half the
        // map is 300 high, so y lies between 180 and 300; at a quarter it is 75 and y lies between
        // 75 and 405.
        EXPECT_GE(map.y, std::min(480 - halfHeight, halfHeight));
        EXPECT_LE(map.y, std::max(480 - halfHeight, halfHeight));
    }
    EXPECT_DOUBLE_EQ(map.scaleX, 0.25);
    level.click(level.at("hs_zoom_out"));
    level.run(8);
    EXPECT_DOUBLE_EQ(map.scaleX, 0.25);
    // One click more than the three steps back to full size, to try the upper limit as well.
    for (int i = 0; i < 4; ++i)
        level.click(level.at("hs_zoom_in"));
    level.run(8);
    EXPECT_DOUBLE_EQ(map.scaleX, 1);

    // The pointer pulls the map to its edge and no further.
    level.drag({400, 300}, {4000, 300});
    EXPECT_DOUBLE_EQ(map.x, 500);
    level.game.key_Down({.code = KEY_RIGHT});
    level.run(5);
    level.game.key_Up({.code = KEY_RIGHT});
    // Five ticks of 20 from the edge at 500.
    EXPECT_DOUBLE_EQ(map.x, 400);
}

TEST(input, a_placed_critter_is_looked_at_from_near) {
    test_level level;
    profile_critter& record = level.add_Party(1, 20, 33);
    record.move3 = 10;
    level.start();
    critter_Tower& who = *level.screen->myBattle.get_Tower_List()[0];
    level.screen->myBattle.put_In_Spot(who, *level.screen->myBattle.get_Spot_List()[0]);
    level.click(level.at("block_1/critter"));
    ASSERT_EQ(get_Dialog(level), "gfx_popup_critter_check");
    level.run(10);
    EXPECT_NEAR(level.at(who).y, 200, 101) << "as near to the middle as the map allows";
    EXPECT_TRUE(who.yourRange->visible);

    level.click(level.at("targeting/t7"));
    EXPECT_EQ(record.targetingType, 7);
    EXPECT_TRUE(record.saveInfo.needTarget);
    // Only move3 was filled in, so the second slot is empty: the click on it leaves attack 1,
    // while the click on the third takes effect on record and tower alike.
    level.click(level.at("attacks/attack_2"));
    EXPECT_EQ(record.moveSelected, 1);
    level.click(level.at("attacks/attack_3"));
    EXPECT_EQ(record.moveSelected, 3);
    EXPECT_EQ(who.myAttack, who.attack3);
    level.key('Z');
    level.run(1);
    EXPECT_EQ(level.screen->get_Popup()->get_BG()->get_Clip("attacks/hl").get_Frame(), 1) << "keys choose here too";
    level.click(level.at("done_butt"));
    EXPECT_EQ(get_Dialog(level), "none");
    EXPECT_FALSE(who.yourRange->visible);
    EXPECT_TRUE(level.screen->get_UI()->visible);
}

TEST(input, the_bag_gives_the_ball_into_the_hand) {
    test_level level;
    level.story.add_CritterBall();
    level.start();
    EXPECT_EQ(level.screen->get_UI()->get_Clip("items").get_Frame(), 2);
    level.click(level.at("items/hs_bag_arrow"));
    ASSERT_EQ(get_Dialog(level), "popup_items");
    level.click(level.at("hs_medicine"));
    EXPECT_EQ(level.screen->get_Popup()->get_BG()->get_Text("spot1").text, "Empty");
    level.click(level.at("hs_balls"));
    EXPECT_THAT(level.screen->get_Popup()->get_BG()->get_Text("spot1").text, testing::EndsWith(" x--"));
    // Only pressed, not clicked: the dialog closes at once and the ball hangs in the hand, which
    // holds the battle until the release.
    level.press(level.at("hs_spot_1"));
    EXPECT_EQ(get_Dialog(level), "none");
    ASSERT_TRUE(level.screen->get_Drag_Item());
    EXPECT_FALSE(level.screen->is_Level_Playing());
    level.release({300, 200});
    EXPECT_FALSE(level.screen->get_Drag_Item());
    EXPECT_TRUE(level.screen->is_Level_Playing());
}

TEST(input, a_click_on_the_ball_or_in_the_bag_only_chooses_and_catches_nobody) {
    test_level level;
    level.add_Party(1, 20);
    level.story.add_CritterBall();
    critter& enemy = level.add_Enemy(25, 5);
    enemy.life = 1;
    enemy.update_Life();
    const auto click_Over_Enemy = [&](const char* part) {
        // Puts the enemy exactly behind the button by turning the stage point of the button into
        // map coordinates. With 1 life left, it would show at once if the click counted as a
        // throw.
        const point place = level.screen->get_BG()->get_Stage_Matrix().inverse().apply(level.at(part));
        enemy.x = place.x;
        enemy.y = place.y;
        level.click(level.at(part));
    };
    click_Over_Enemy("items");
    EXPECT_EQ(get_Dialog(level), "none");
    EXPECT_FALSE(level.screen->get_Drag_Item());
    // It takes a moment, and the button lies where a drag would scroll the map.
    const point corner{level.at("items").x + 30, level.at("items").y + 30};
    level.press(corner);
    level.run(3);
    level.release(corner);
    EXPECT_FALSE(level.screen->get_Drag_Item());
    // The other hand may scroll meanwhile.
    level.game.key_Down({.code = 'D'});
    level.press(corner);
    level.run(3);
    level.release(corner);
    level.game.key_Up({.code = 'D'});
    EXPECT_FALSE(level.screen->get_Drag_Item());
    level.click(level.at("items/hs_bag_arrow"));
    ASSERT_EQ(get_Dialog(level), "popup_items");
    level.click(level.at("hs_balls"));
    click_Over_Enemy("hs_spot_1");
    EXPECT_EQ(get_Dialog(level), "none");
    EXPECT_FALSE(level.screen->get_Drag_Item());
    EXPECT_TRUE(enemy.alive);
}

TEST(input, the_hand_that_shows_how_one_is_caught_first_fetches_the_ball) {
    test_level level;
    level.story.set_Level_Completed(2);
    level.add_Party(1, 20);
    critter& enemy = level.add_Enemy(25, 5);
    enemy.life = 1;
    enemy.update_Life();
    level.screen->set_Item(30);
    level.click(level.at("hs_pause"));
    level.run(45);
    const clip& hand = level.screen->get_UI()->get_Children().back()->as_Clip()->get_Clip("hand");
    // The x and y of the hand serve as stage coordinates without conversion, which holds as long
    // as its holder is neither moved nor scaled.
    level.click({hand.x, hand.y});
    EXPECT_EQ(get_Dialog(level), "popup_items");
}

TEST(input, the_pause_menu_keeps_the_options_and_leads_out) {
    test_level level;
    level.start();
    level.click(level.at("hs_menu"));
    const point knob = level.at("musicSlider");
    // Pulled far past the end of the slider, so the volume must stop at 1, which is read from the
    // settings further down.
    level.drag({knob.x, knob.y}, {knob.x + 300, knob.y});
    level.click(level.at("damage_on_butt"));
    EXPECT_TRUE(account::SHOW_BATTLE_TEXT);
    level.click(level.at("exit_butt"));
    ASSERT_EQ(get_Dialog(level), "popup_Exit");
    EXPECT_DOUBLE_EQ(std::get<double>(*get_Services().settings->get("MusicVolume")), 1);
    level.click(level.at("butt_no"));
    EXPECT_TRUE(level.screen->is_Level_Playing());
    level.click(level.at("hs_menu"));
    level.click(level.at("exit_butt"));
    // Only compared later, never read through, as the old screen may be gone once the player has
    // left.
    const gameObj_Screen* before = level.root->get_Screen();
    level.click(level.at("butt_yes"));
    EXPECT_NE(level.root->get_Screen(), before);
}

TEST(input, a_friend_of_the_level_keeps_its_spot) {
    test_level level;
    level.add_Party(1, 20);
    level.start();
    // The spot is counted from one here: number 2 is spots[1].
    critter_Tower* helper = level.screen->myBattle.add_Friendly_Critter(test_level::new_Record(4, 20), 2);
    ASSERT_TRUE(helper && helper->inPlay);
    EXPECT_FALSE(level.screen->myBattle.is_Enemy(*helper));
    const auto& spots = level.screen->myBattle.get_Spot_List();
    level.drag(level.at("block_1/critter"), level.at(*spots[1]));
    EXPECT_EQ(spots[1]->myCritter, helper);
    EXPECT_FALSE(level.screen->myBattle.get_Tower_List()[0]->inPlay);
    // The friend can be neither replaced by a drop on its spot nor dragged away to a free one.
    level.drag(level.at(*helper), level.at(*spots[0]));
    EXPECT_EQ(spots[1]->myCritter, helper);
}

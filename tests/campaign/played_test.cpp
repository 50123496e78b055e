/*
 * Plays whole levels by ticking the game with a party of six, and checks the highest wave, the
 * completed level and the screen that follows. A champion prepares records, party and story
 * progress, then asks for the level and hands it to the root, keeping a plain pointer that tells
 * later whether the level is still on screen. The first test lets play keep everybody standing and
 * wear the enemies down. The later tests only tick until a condition holds and then look into the
 * battle itself.
 */
#include "battle/attack.h"
#include "battle/battle_messages.h"
#include "battle/candy.h"
#include "battle/finder_graphic.h"
#include "campaign/level_utility.h"
#include "catalogue/utilities.h"
#include "level/test_level.h"
#include "records/finder_critter_info.h"

#include <cmath>

#include <gmock/gmock.h>

namespace {

/// A player to whom nobody stands up for long, with the real species.
struct champion : test_level {
    // get_Level receives nothing but the root, so the number and the progress have to be in the
    // story before it is called. For level 18 the progress is set to 18 if it was won before,
    // otherwise to 17.
    champion(int number, int species, bool hasWonBefore) : test_level(5) {
        utilities::CRITTER_INFO_UTILITY = std::make_unique<finder_Critter_Info>();
        for (int i = 0; i < 6; ++i)
            add_Party(species, 100, 1);
        story.currentPlayingLevel = number;
        story.set_Level_Completed(hasWonBefore ? number : number - 1);
        auto made = levelUtility::get_Level(root.get());
        // The address is taken before the move, as made is empty afterwards.
        played = made.get();
        change_Screen(*root, std::move(made));
    }

    // The condition is tested before each tick and once more at the end, so one that already holds
    // costs no tick. With a condition that is never true this simply lets the given number of
    // ticks pass.
    bool wait_For(const std::function<bool()>& done, int ticks) {
        for (int i = 0; i < ticks && !done(); ++i)
            game.tick();
        return done();
    }

    /// Until the level has ended or the time is up; answers the highest wave.
    int play(int ticks) {
        int reached = 0;
        for (int i = 0; i < ticks && root->get_Screen() == played; ++i) {
            game.tick();
            // The tick may have ended the level and put another screen in its place, so from here
            // on played may be compared but not followed.
            if (root->get_Screen() != played)
                break;
            // A round with an open popup only presses the key. Nobody is placed and no damage is
            // dealt in it, yet it counts against the time.
            if (played->get_Popup()) {
                key(KEY_ENTER);
                continue;
            }
            reached = std::max(reached, played->get_Wave()->get_Current_Wave());
            played->change_Speed(4);
            // Towers count from 0 and spots from 1, so tower 0 goes back to spot 1. Whoever has
            // fallen is revived first and then placed in the same round.
            for (std::size_t k = 0; k < played->myBattle.get_Tower_List().size(); ++k) {
                critter_Tower& who = *played->myBattle.get_Tower_List()[k];
                if (!who.alive)
                    who.revive(1);
                if (!who.inPlay)
                    played->myBattle.put_In_Spot(who, *played->myBattle.get_Spot_By_Num(static_cast<int>(k) + 1));
            }
            for (critter* foe : played->myBattle.get_Enemy_List()) {
                // The damage comes in every eighth round and takes a quarter of the full life, so
                // an enemy falls over several rounds instead of on arrival.
                if (i % 8 == 0)
                    foe->take_Damage(played->myBattle.get_Tower_List().front(), foe->totalLife / 4, nullptr, 1);
            }
        }
        return reached;
    }

    // The root owns the level, and this pointer does not keep it alive.
    screen_Level* played;
};

} // namespace

TEST(played, levels_with_rules_of_their_own_can_be_won) {
    constexpr struct {
        int level;
        const char* rule;
        int waves;
        // The last row alone changes these two: it plays with species 7 and has level 18 won
        // already.
        int species = 1;
        bool wonBefore = false;
    } cases[] = {
        {3, "the queen may stay", 4},
        {4, "an escort, home with all sweets while the fourth hunters come", 4},
        {7, "the fall of the boss ends the rounds", 2},
        {9, "two bosses at once", 1},
        {12, "each boss is waited for", 13},
        {15, "the boss leaves when all swarms have gone", 6},
        {18, "the secret child of the boss comes last", 2, 7, true},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.rule);
        champion player(c.level, c.species, c.wonBefore);
        EXPECT_EQ(player.play(4000), c.waves);
        EXPECT_EQ(player.story.get_Level_Completed(), c.level);
        // play also returns when its 4000 ticks have run out, and then the level would still be in
        // front. This tells an ended level from one that hangs.
        EXPECT_NE(player.root->get_Screen(), player.played);
    }
}

TEST(played, an_escort_that_falls_loses_the_level) {
    champion player(4, 1, false);
    critter* baker = nullptr;
    // The search stores what it finds in baker, so the pointer is ready for use as soon as the
    // wait has succeeded.
    const auto find_Baker = [&] {
        for (critter* friendly : player.played->myBattle.get_Friendly_List())
            baker = friendly->myProfile.num == 2010 ? friendly : baker;
        return baker != nullptr;
    };
    ASSERT_TRUE(player.wait_For(find_Baker, 2000));
    baker->take_Damage(baker, baker->totalLife, nullptr, 1);
    ASSERT_TRUE(player.wait_For([&] { return player.played->get_Popup() != nullptr; }, 200));
    EXPECT_THAT(player.played->get_Popup()->get_BG()->get_Text("actual/whyLost").text, testing::HasSubstr("baker"));
}

TEST(played, a_boss_that_stands_reaches_no_candy) {
    for (const int level : {3, 5, 7, 8, 9, 10, 15, 16, 17, 18}) {
        champion player(level, 1, false);
        utilities::GRAPHIC_UTILITY = std::make_unique<finder_Graphic>();
        const battle& fight = player.played->myBattle;
        ASSERT_TRUE(player.wait_For([&] { return fight.get_Enemy_Count() > 0; }, 2000)) << level;
        // Long enough to grow to full size, too short for anybody to walk to one.
        player.wait_For([] { return false; }, 40);
        for (const critter* enemy : fight.get_Enemy_List())
            EXPECT_EQ(enemy->myCandy, nullptr) << "level " << level;
    }
}

TEST(played, the_ball_in_the_bay_has_far_enough_to_fly_to_take_a_sweet) {
    champion run(7, 1, false);
    // No key is pressed here, so a popup has to go away by the ticks alone.
    ASSERT_TRUE(run.wait_For([&] { return !run.played->get_Popup(); }, 500));
    run.played->change_Speed(4);
    const std::vector<candy*>& sweets = *get_Candy_List(run.played->myBattle);
    EXPECT_TRUE(run.wait_For(
        [&] {
            // Nobody else gets the chance.
            for (critter* who : run.played->myBattle.get_Enemy_List()) {
                // This runs before each tick, so newcomers other than number 130 lose their whole
                // life before they can walk anywhere.
                if (who->myProfile.num != 130)
                    who->take_Damage(who, who->totalLife, nullptr, 1);
            }
            return std::ranges::any_of(sweets, &candy::captured);
        },
        2000));
}

TEST(played, midway_between_two_waves_of_the_sluices_friends_stay_dry) {
    champion run(18, 324, false);
    utilities::GRAPHIC_UTILITY = std::make_unique<finder_Graphic>();
    ASSERT_TRUE(run.wait_For([&] { return !run.played->get_Popup(); }, 500));
    battle& fight = run.played->myBattle;
    // The remainder is the signed distance to the nearest multiple of 300: x = 290 gives -10 and
    // so 10, x = 450 gives the largest value, 150. The smallest result is the spot nearest to a
    // channel, the largest the one farthest from any.
    const auto to_Channel = [](const auto& place) { return std::abs(std::remainder(place->gfx.x, 300)); };
    const auto& places = fight.get_Spot_List();
    critter_Tower& wet = *fight.get_Tower_List()[0];
    critter_Tower& dry = *fight.get_Tower_List()[1];
    fight.put_In_Spot(wet, **std::ranges::min_element(places, {}, to_Channel));
    fight.put_In_Spot(dry, **std::ranges::max_element(places, {}, to_Channel));
    for (critter_Tower* who : {&wet, &dry})
        new_Attack(*who)->do_Change_Attack(*who, 2);
    // Both start at stage 2. The fall to 0 proves that the water has come, and the further 150
    // ticks give it time to reach the other one too.
    EXPECT_TRUE(run.wait_For([&] { return wet.get_Stage(STAT_ATTACK) == 0; }, 400));
    run.wait_For([] { return false; }, 150);
    EXPECT_EQ(dry.get_Stage(STAT_ATTACK), 2);
}

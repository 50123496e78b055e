#include "attacks/rows.h"
#include "battle/ability.h"
#include "battle/attack.h"
#include "battle/held_item.h"
#include "level/test_level.h"

#include <cmath>
#include <cstdlib>

#include <gmock/gmock.h>

namespace {

/// A critter with any four attacks, any ability and, half the time, any held item.
std::unique_ptr<profile_critter> draw_Record() {
    auto record = test_level::new_Record(Rndm::integer(1, 700), Rndm::integer(5, 101));
    record->set_Types({Rndm::integer(GRASS, FAIRY + 1), Rndm::integer(GRASS, FAIRY + 1)});
    const auto rows = get_Attack_Rows();
    for (int slot = 1; slot <= 4; ++slot)
        record->get_Move(slot) = rows[static_cast<std::size_t>(Rndm::integer(0, static_cast<int>(rows.size())))]->num;
    record->moveSelected = Rndm::integer(1, 5);
    record->abilityList = {Rndm::integer(1, LAST_ABILITY + 1)};
    if (Rndm::boolean())
        record->set_HeldItem(Rndm::integer(1, LAST_ITEM + 1));
    return record;
}

void expect_Sound(const critter& who) {
    ASSERT_GE(who.life, 0);
    ASSERT_LE(who.life, who.totalLife);
    ASSERT_TRUE(std::isfinite(who.x) && std::isfinite(who.y));
    ASSERT_EQ(who.alive && who.life == 0, false);
}

/// Nothing of a battle stays in a record, whether it was caught there or came with the party.
void expect_Untouched(const profile_critter& who) {
    for (const double factor :
         {who.mod_Attack, who.mod_Defense, who.mod_Special_Attack, who.mod_Special_Defense, who.mod_Speed,
          who.mod_Accuracy, who.mod_Evasion, who.mod_HP, who.myScale, double(who.mod_Attack_2),
          double(who.mod_Defense_2), double(who.mod_Special_Attack_2), double(who.mod_Special_Defense_2),
          double(who.mod_Speed_2), double(who.mod_Accuracy_2), double(who.mod_Weight), double(who.mod_Height)})
        EXPECT_EQ(factor, 1);
    EXPECT_FALSE(who.transformed || who.megaEvolve || who.illusion != 0 || who.cantSelect != 0 || who.dropCandy != 0);
}

/// Fights with a field full of strangers, with a player who interferes; returns what can be told of the end.
std::string fight(std::uint32_t seed) {
    test_level level(seed);
    level.start();
    screen_Level& screen = *level.screen;
    for (int i = 0; i < 6; ++i) {
        critter_Tower& who = *screen.myBattle.get_Critter_From_Profile(level.screen->own_Critter(draw_Record()));
        screen.myBattle.put_In_Spot(who, *screen.myBattle.get_Spot_By_Num(i + 1));
    }
    for (int turn = 0; turn < 60; ++turn) {
        if (screen.myBattle.get_Enemy_List().size() < 8) {
            auto record = draw_Record();
            record->canAttackTowers = Rndm::boolean();
            record->freeRoam = Rndm::boolean(0.2);
            level.add_Enemy(std::move(record));
        }
        level.run(Rndm::integer(10, 60));
        while (screen.get_Popup())
            screen.remove_Popup();
        for (critter* who : screen.myBattle.get_Everybody_List())
            expect_Sound(*who);
        critter_Tower& mine = *screen.myBattle.get_Tower_List()[static_cast<std::size_t>(Rndm::integer(0, 6))];
        // The player does whatever comes to mind, in the middle of any attack.
        switch (Rndm::integer(0, 10)) {
        case 0:
            screen.myBattle.put_In_Spot(mine, *screen.myBattle.get_Spot_By_Num(Rndm::integer(1, 7)));
            break;
        case 1:
            screen.myBattle.remove_Tower_From_Level(mine);
            break;
        case 2:
            mine.use_Held_Item();
            break;
        case 3:
            mine.alive ? void(mine.take_Healing(nullptr, mine.totalLife)) : mine.revive(0.5);
            break;
        case 4:
            mine.myProfile.moveSelected = Rndm::integer(1, 5);
            mine.set_My_Attack();
            break;
        case 5:
        case 6:
            if (const critter_list enemies = screen.myBattle.get_Enemy_List(); !enemies.empty())
                screen.capture_Critter(*enemies[enemies.size() / 2]);
            break;
        case 7:
            mine.level_Up();
            break;
        case 8:
            mine.evolve();
            break;
        default:
            break;
        }
    }
    std::string end;
    for (const critter* who : screen.myBattle.get_Everybody_List())
        end +=
            std::to_string(who->myProfile.num) + ":" + std::to_string(who->life) + "@" + std::to_string(who->x) + " ";
    screen.myBattle.end();
    for (const auto& owned : level.story.critterList)
        expect_Untouched(*owned);
    return end;
}

} // namespace

TEST(whole_battle, AnySeedIsFoughtToItsEndAndAlwaysTheSame) {
    const char* count = std::getenv("KOVA3_BATTLES");
    const char* first = std::getenv("KOVA3_FIRST");
    const int from = first ? std::atoi(first) : 1;
    for (int seed = from; seed < from + (count ? std::atoi(count) : 10); ++seed) {
        SCOPED_TRACE(seed);
        const std::string end = fight(static_cast<std::uint32_t>(seed));
        EXPECT_EQ(end, fight(static_cast<std::uint32_t>(seed)));
        if (HasFailure())
            return;
    }
}

#include "attacks/attack_row.h"
#include "platform/own_folder.h"
#include "practice.h"
#include "root/assets.h"

#include <gtest/gtest.h>

namespace {

constexpr int sideSize = 3;
constexpr int updates = 400;
constexpr int lastAbility = 190;
constexpr int lastItem = 140;

/// Somebody with a drawn ability and item, and the next attacks of the table.
void equip(practice& field, critter& who, std::size_t& next) {
    const std::span<const attack_row* const> rows = get_Attack_Rows();
    for (int slot = 1; slot <= 2; ++slot) {
        who.myProfile.get_Move(slot) = rows[next++ % rows.size()]->num;
        who.set_Attack(slot, who.myProfile.get_Move(slot));
        who.get_Attack(slot)->myCooldown = 0;
    }
    who.myProfile.moveSelected = 1;
    who.set_My_Attack();
    who.myProfile.gender = Rndm::integer(1, 3);
    who.myProfile.set_Types({Rndm::integer(1, 20)});
    who.life = who.totalLife = 2000;
    field.give_Ability(who, Rndm::integer(1, lastAbility + 1));
    who.add_Held_Item(who.find_Held_Item(Rndm::integer(1, lastItem + 1)));
}

/// Whatever held a critter has let go of it.
void expect_Free(critter& who) {
    who.end_All_Effects();
    const profile_critter& record = who.myProfile;
    EXPECT_EQ(who.stopped, 0);
    EXPECT_EQ(who.trapped, 0);
    EXPECT_EQ(who.specialTrapped, 0);
    EXPECT_EQ(who.infatuated, 0);
    EXPECT_EQ(who.disabled, 0);
    EXPECT_EQ(record.cantSelect, 0);
    EXPECT_EQ(record.dropCandy, 0);
    EXPECT_FALSE(record.transformed);
    for (const double factor : {1.0 * record.mod_Attack, 1.0 * record.mod_Speed, 1.0 * record.mod_Attack_2,
                                1.0 * record.mod_Speed_2, 1.0 * record.mod_Accuracy_2})
        EXPECT_EQ(factor, 1);
    for (int slot = 1; slot <= 4; ++slot) {
        const attack* known = who.get_Attack(slot);
        EXPECT_EQ(known ? known->disabled : 0, 0);
    }
    EXPECT_EQ(who.myGfx && who.inPlay ? who.myGfx->alpha : 1, 1);
}

/// All attacks, by and against drawn abilities and items, while critters come and go. Other seeds (--gtest_shuffle
/// --gtest_repeat=20) fight other battles.
TEST(melees, leave_nobody_in_a_wrong_state) {
    open_Assets(find_Own_Folder("assets"));
    const auto seed = static_cast<std::uint32_t>(testing::UnitTest::GetInstance()->random_seed());
    for (std::size_t next = 0; next < get_Attack_Rows().size();) {
        const std::size_t first = next;
        SCOPED_TRACE("from attack row " + std::to_string(first) + ", seed " + std::to_string(seed));
        practice field(seed * 1000 + static_cast<std::uint32_t>(first) + 1);
        critter_list all;
        std::vector<critter_Tower*> party;
        for (int i = 0; i < sideSize; ++i) {
            party.push_back(&field.add_Tower(40 * i, 60));
            party.back()->myProfile.yourCritter = true;
            all.push_back(party.back());
            all.push_back(&field.add_Standing(40 * i));
            all.back()->myProfile.canAttackTowers = true;
        }
        for (critter* who : all)
            equip(field, *who, next);
        for (int i = 0; i < updates; ++i) {
            field.run();
            critter_Tower& who = *party[static_cast<std::size_t>(i) % party.size()];
            if (i % 40 == 39 && who.alive && who.inPlay) {
                field.remove_Tower_From_Level(who);
            } else if (i % 40 == 19 && who.alive && !who.inPlay) {
                who.set_Graphic();
                who.inPlay = true;
                field.tell_Entered(who);
            } else if (i % 60 == 30 && who.alive) {
                who.myProfile.moveSelected = 3 - who.myProfile.moveSelected;
                who.set_My_Attack();
            }
        }
        field.remove_all_path_effect();
        EXPECT_EQ(field.reverseRooms, 0);
        EXPECT_EQ(field.swapRooms, 0);
        for (critter* who : all)
            expect_Free(*who);
        if (HasFailure())
            return;
    }
}

} // namespace

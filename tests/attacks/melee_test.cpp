/*
 * Puts the rows of the attack table into short battles and then looks for anything that was not
 * undone. One test arms six critters at a time and lets towers leave and come back; the other lets
 * a single attack fly and disturbs its user or its target on the way. Both end by clearing the
 * path and ending all effects, after which the counters and factors of each critter must be
 * neutral again. The draws follow from the seed of the test run, which each trace names.
 */
#include "attacks/attack_row.h"
#include "battle/beam.h"
#include "battle/flight.h"
#include "catalogue/last_numbers.h"
#include "platform/own_folder.h"
#include "practice.h"
#include "root/assets.h"

#include <algorithm>
#include <random>

#include <gtest/gtest.h>

namespace {

constexpr int sideSize = 3;
constexpr int updates = 400;

/// Somebody with a drawn ability and item, and the next attacks of the table.
void equip(practice& field, critter& who, std::size_t& next) {
    // The caller's counter runs on past the end while the remainder wraps round, so the last
    // battle fills up with the first rows again: of 101 rows, next at 100 gives row 100 to slot 1
    // and row 0 to slot 2.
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
    field.give_Ability(who, Rndm::integer(1, LAST_ABILITY + 1));
    who.add_Held_Item(who.find_Held_Item(Rndm::integer(1, LAST_ITEM + 1)));
}

/// Whatever held a critter has let go of it.
void expect_Free(critter& who) {
    // Effects end first, since what is checked is what they leave behind. A hold released twice
    // fails here just like one never released, because the counters must be exactly 0.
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
    // Exactly 1 is asked for, so a factor that was put in and taken out with a rounding error
    // fails too.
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
    // equip moves next on by two for each of six critters, so a battle uses up twelve rows.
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
            // The remainder by three picks the towers in turn. The first leaves at update 39 and
            // returns at 99, the second at 79 and 139, the third at 119 and 179, as long as they
            // live.
            if (i % 40 == 39 && who.alive && who.inPlay) {
                field.remove_Tower_From_Level(who);
            } else if (i % 40 == 19 && who.alive && !who.inPlay) {
                who.set_Graphic();
                who.inPlay = true;
                field.tell_Entered(who);
            } else if (i % 60 == 30 && who.alive) {
                // The slots in use are 1 and 2, so 3 minus one gives the other. set_My_Attack has
                // to follow, as in equip.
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

/// What becomes of a user, or of its target, while what has been sent is under way.
enum class fate : int { stays, leaves, returns, moves, falls, grows, is_Copied, copies, count };

void befall(practice& field, critter& who, critter& foe, fate what) {
    const bool isOurs = who.is_Tower();
    // An enemy leaves by being caught, a tower by going to the bench. For an enemy, returning is
    // the same as being moved.
    if (what == fate::leaves && !isOurs) {
        field.catch_Enemy(who);
    } else if (what == fate::leaves || (what == fate::returns && isOurs)) {
        field.send_To_Bench(who);
        if (what == fate::leaves)
            return;
        who.set_Graphic();
        who.inPlay = true;
        field.tell_Entered(who);
    }
    if (what == fate::returns || what == fate::moves) {
        who.x = 100;
        who.y = -40;
    } else if (what == fate::falls) {
        who.take_Damage(nullptr, who.life, nullptr, 1);
    } else if (what == fate::grows) {
        who.evolve();
    } else if (what == fate::is_Copied) {
        // Both copying fates make the same call with the roles exchanged; the first argument is
        // the one that the attack is made for.
        new_Attack(foe)->do_Transform(foe, who);
    } else if (what == fate::copies) {
        new_Attack(who)->do_Transform(who, foe);
    }
}

/// One to three critters of one side use the same attack, and something befalls the first of them, or the first of the
/// others, so many updates later. Answers what life that leaves the others with.
std::vector<int> throw_Together(const attack_row& row, std::uint32_t seed, bool areOurs, int users, int later,
                                fate what, bool onTarget = false) {
    // The battle is built from the seed alone, so two calls that differ only in the fate can be
    // compared.
    practice field(seed);
    critter_list sides[2];
    for (int i = 0; i < sideSize; ++i) {
        sides[0].push_back(&field.add_Tower(30 * i, 60));
        sides[1].push_back(&field.add_Standing(30 * i));
        sides[1].back()->myProfile.canAttackTowers = true;
        for (critter* who : {sides[0].back(), sides[1].back()})
            who->life = who->totalLife = 5000;
    }
    critter_list& thrower = sides[areOurs ? 0 : 1];
    critter_list& foes = sides[areOurs ? 1 : 0];
    // Shared ownership keeps these attacks reachable for the countdown below, even if their user
    // has fallen or changed its attacks by then.
    std::vector<std::shared_ptr<attack>> used;
    for (int i = 0; i < users; ++i)
        used.push_back(field.teach(*thrower[static_cast<std::size_t>(i)], row.num));
    // The holder and its children are noted before anything flies, and before the first user can
    // leave the map.
    const std::vector<node*> before = thrower[0]->get_Holder()->get_Children();
    const clip& map = *thrower[0]->get_Holder();
    field.run(later);
    // Raised here and lowered again after the long run; without the second step expect_Free would
    // find the attack still disabled.
    for (const auto& with : used)
        ++with->disabled;
    if (onTarget)
        befall(field, *foes[0], *thrower[0], what);
    else
        befall(field, *thrower[0], *foes[0], what);
    field.run(250);
    for (const auto& with : used)
        --with->disabled;
    field.remove_all_path_effect();
    for (const critter_list& side : sides) {
        for (critter* who : side) {
            // This must be asked before expect_Free, which ends all effects and would hide a
            // projectile that never landed.
            EXPECT_FALSE(who->find_Effect<effects_projectile>() || who->find_Effect<effects_beam>());
            expect_Free(*who);
        }
    }
    // Nodes may have vanished since, but none may have been added.
    for (node* shown : map.get_Children())
        EXPECT_NE(std::ranges::find(before, shown), before.end()) << "something hangs in the air";
    std::vector<int> left;
    for (const critter* who : foes)
        left.push_back(who->life);
    return left;
}

/// Other seeds throw at other moments, as above.
TEST(melees, end_what_flies_whatever_becomes_of_its_user_and_target) {
    open_Assets(find_Own_Folder("assets"));
    const auto seed = static_cast<std::uint32_t>(testing::UnitTest::GetInstance()->random_seed());
    for (const attack_row* row : get_Attack_Rows()) {
        if (row->scripts[0] || (row->by != delivery::dash && row->by != delivery::shot && row->by != delivery::beam &&
                                row->by != delivery::path && row->by != delivery::after))
            continue;
        // Each row has its own generator, so its draws do not depend on the rows before it. The
        // order of the draws matters: changing it gives other battles for the same seed.
        std::mt19937 draw(seed * 1000 + static_cast<std::uint32_t>(row->num));
        const bool areOurs = draw() % 2;
        const int users = 1 + static_cast<int>(draw() % sideSize);
        const int later = 1 + static_cast<int>(draw() % 20);
        const auto what = static_cast<fate>(draw() % static_cast<unsigned>(fate::count));
        const bool onTarget = draw() % 3 == 0;
        SCOPED_TRACE("attack " + std::to_string(row->num) + ", fate " + std::to_string(static_cast<int>(what)) +
                     (onTarget ? " of the target" : "") + " after " + std::to_string(later) + " of " +
                     std::to_string(users) + (areOurs ? " of ours" : "") + ", seed " + std::to_string(seed));
        const std::vector<int> left = throw_Together(*row, seed, areOurs, users, later, what, onTarget);
        // The bench is no way out, and no place to take a blow back to.
        // What hits friends as well finds one fewer.
        if (what == fate::leaves && areOurs && !onTarget && row->on != reach::everybody) {
            // The second call repeats the battle with nobody leaving. The foes must end with the
            // same life, so a blow already sent still counts in full.
            EXPECT_EQ(left, throw_Together(*row, seed, areOurs, users, later, fate::stays));
        }
        if (HasFailure())
            return;
    }
}

} // namespace

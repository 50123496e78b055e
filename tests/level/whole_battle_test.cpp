#include "abilities/ability_utility.h"
#include "attacks/attack_row.h"
#include "battle/ability.h"
#include "battle/attack.h"
#include "battle/held_item.h"
#include "catalogue/formulas.h"
#include "catalogue/item_utility.h"
#include "catalogue/last_numbers.h"
#include "catalogue/utilities.h"
#include "level/items.h"
#include "level/test_level.h"
#include "records/finder_critter_info.h"

#include <array>
#include <cmath>
#include <cstdlib>
#include <fstream>
#include <map>
#include <set>
#include <sstream>
#include <tuple>
#include <utility>

#include <gmock/gmock.h>

namespace {

/// Deals the numbers up to one in turn, and goes on in the next battle where this one may end: some battles in a row
/// have seen them all.
class deck {
public:
    deck(std::size_t last, std::uint32_t seed) : size(static_cast<int>(last)), next(static_cast<int>(seed) * 80) {}
    int deal() { return 1 + next++ % size; }

private:
    int size;
    int next;
};

/// A battle of strangers with all species of the game, any attacks, abilities and items, and a player who does whatever
/// comes to mind in the middle of it.
class wild_battle {
public:
    explicit wild_battle(std::uint32_t seed)
        : level(seed), attacks(get_Attack_Rows().size(), seed), abilities(LAST_ABILITY, seed), things(LAST_ITEM, seed) {
        utilities::CRITTER_INFO_UTILITY = std::make_unique<finder_Critter_Info>();
        level.start();
        for (int number = 1; number <= 6; ++number) {
            critter_Tower& who = *field().get_Critter_From_Profile(screen().own_Critter(draw_Record()));
            equip(who);
            field().put_In_Spot(who, *field().get_Spot_By_Num(number));
        }
        std::vector<std::unique_ptr<profile_critter>> team;
        for (int i = 0; i < 3; ++i)
            team.push_back(draw_Record());
        screen().add_NPC_Trainer(std::make_unique<npcTrainer>(1, false, screen(), std::move(team)));
    }

    void fight() {
        constexpr int turns = 60;
        for (int turn = 0; turn < turns && !testing::Test::HasFailure(); ++turn) {
            if (field().get_Enemy_Count() < 8)
                send_Somebody();
            level.run(Rndm::integer(10, 60));
            answer_Dialogs();
            expect_Order();
            expect_Records();
            interfere(*Rndm::one_Of(field().get_Tower_List()));
            answer_Dialogs();
        }
    }

    /// Who stands there with how much life, and behind it all that can be told. Nothing of the battle stays in a record
    /// of the player.
    std::pair<std::string, std::string> end() {
        std::string sides[2];
        std::string all;
        for (const critter* who : field().get_Everybody_List()) {
            all += std::to_string(who->myProfile.num) + ":" + std::to_string(who->life) + "@" + std::to_string(who->x) +
                   " ";
            if (who->inPlay)
                sides[field().is_Enemy(*who)] += " " + who->myProfile.name + " " + std::to_string(who->life);
        }
        field().end();
        for (const critter_Tower* who : field().get_Tower_List())
            EXPECT_EQ(who->stopped + who->trapped + who->specialTrapped + who->infatuated + who->disabled, 0);
        for (const auto& owned : level.story.critterList)
            expect_Untouched(*owned);
        return {sides[0] + " against" + sides[1], all};
    }

private:
    level_Under_Test& screen() { return *level.screen; }
    battle& field() { return level.screen->myBattle; }

    static std::unique_ptr<profile_critter> draw_Record() {
        auto record = std::make_unique<profile_critter>();
        record->num = Rndm::integer(1, 722);
        record->set_Level(Rndm::integer(5, 101));
        utilities::CRITTER_INFO_UTILITY->get_Critter_Info(*record, {.abilities = true, .nameCost = true});
        record->gender = Rndm::integer(1, 4);
        record->shiny = Rndm::integer(0, 12) / 9;
        return record;
    }

    /// The next attack, ability and item of the game.
    void equip(critter& who) {
        const int slot = Rndm::integer(1, 5);
        const int number = get_Attack_Rows()[static_cast<std::size_t>(attacks.deal() - 1)]->num;
        who.myProfile.get_Move(slot) = number;
        who.myProfile.moveSelected = slot;
        who.set_Attack(slot, number);
        who.set_My_Attack();
        who.reset_Block_Attacks();
        who.put_Ability(nullptr, ability_Utility::get_Ability(who, abilities.deal()));
        if (held_item* old = who.get_Held_Item())
            who.remove_Held_Item(*old);
        who.add_Held_Item(who.find_Held_Item(things.deal()));
    }

    void send_Somebody() {
        auto record = draw_Record();
        record->canAttackTowers = Rndm::boolean(0.8);
        record->freeRoam = Rndm::boolean(0.2);
        record->stayInPlace = Rndm::boolean(0.2);
        const int whom = Rndm::integer(0, 12);
        const int point = Rndm::integer(0, 6);
        const int spot = Rndm::integer(8, 14);
        critter* who = nullptr;
        if (whom == 0)
            who = screen().add_Friendly_Critter_on_Path(std::move(record), "p", point);
        else if (whom == 1)
            who = field().add_Friendly_Critter(std::move(record), spot);
        else
            who = screen().add_Enemy_Critter(std::move(record), 1, "p", point);
        if (who)
            equip(*who);
    }

    void interfere(critter_Tower& mine) {
        switch (Rndm::integer(0, 13)) {
        case 0:
        case 1:
            if (mine.alive)
                field().put_In_Spot(mine, *field().get_Spot_By_Num(Rndm::integer(1, 7)));
            break;
        case 2:
            field().remove_Tower_From_Level(mine);
            break;
        case 3:
            mine.use_Held_Item();
            break;
        case 4:
            if (!mine.alive)
                mine.revive(0.5);
            break;
        case 5:
        case 6:
            if (const critter_list enemies = field().get_Enemy_List(); !enemies.empty())
                screen().capture_Critter(*Rndm::one_Of(enemies));
            break;
        case 7:
        case 8:
            if (mine.alive)
                mine.level_Up();
            break;
        case 9:
        case 10:
            use_Bag(mine);
            break;
        default:
            equip(mine);
            break;
        }
    }

    /// Drags something out of the bag to a critter of the party, the ball to an enemy.
    void use_Bag(critter_Tower& mine) {
        const int item = Rndm::integer(1, LAST_ITEM + 1);
        const bag_item* what = utilities::ITEM_UTILITY->get_Items(item);
        const critter_list enemies = field().get_Enemy_List();
        if (!what || (item == ITEM_CRITTERBALL && enemies.empty()))
            return;
        level.story.add_Item(item, what->category, false);
        screen().set_Item(item);
        level.game.mouse_Move(item == ITEM_CRITTERBALL ? level.at(*enemies.front())
                                                       : get_Block(&mine)->block.get_Stage_Bounds().middle());
        screen().create_Drag_Item();
        if (items* held = screen().get_Drag_Item())
            held->mouse_Up();
    }

    /// Reads what the level tells of catches, new attacks and evolutions, and says yes or, now and then, no.
    void answer_Dialogs() {
        constexpr int patience = 3000;
        for (int tick = 0; tick < patience && (screen().get_Popup() || !field().checkLevelUpList.empty()); ++tick) {
            level.run(1);
            if (tick % 10 == 9)
                level.key(Rndm::boolean(0.95) ? KEY_ENTER : KEY_ESCAPE);
        }
        ASSERT_FALSE(screen().get_Popup()) << "somebody waits for an answer for ever";
    }

    void expect_Order() {
        for (const critter* who : field().get_Everybody_List()) {
            ASSERT_GE(who->life, 0);
            ASSERT_LE(who->life, who->totalLife);
            ASSERT_TRUE(std::isfinite(who->x) && std::isfinite(who->y));
            ASSERT_EQ(who->alive, who->life > 0);
            ASSERT_TRUE(who->alive || !who->inPlay);
        }
        for (const auto& one : field().get_Spot_List()) {
            const critter* who = one->myCritter;
            ASSERT_TRUE(!who || (who->currentSpot == one.get() && who->inPlay));
        }
        for (const candy* one : field().get_Candy_List()) {
            const critter_list all = field().get_Everybody_List();
            const auto carriers = std::ranges::count(all, one, &critter::myCandy);
            ASSERT_EQ(carriers, one->taken && !one->captured);
        }
    }

    /// What the player owns only grows: everybody is owned once, keeps what it has learned, and no item is owed.
    void expect_Records() {
        std::set<int> ids;
        for (const auto& owned : level.story.critterList) {
            ASSERT_TRUE(ids.insert(owned->id).second);
            ASSERT_GE(owned->experience, 0);
            // One gain brings one level, and what is left over waits for the next; only the last level has an end.
            ASSERT_TRUE(owned->get_Level(true) < MAX_LEVEL || owned->experience <= get_Exp_To_Level(MAX_LEVEL));
            int& before = levels[owned->id];
            ASSERT_GE(owned->get_Level(true), before);
            before = owned->get_Level(true);
        }
        for (const critter_Tower* who : field().get_Tower_List())
            ASSERT_TRUE(ids.contains(who->myProfile.id));
        for (const auto& entry : level.story.get_Inventory())
            ASSERT_GE(entry.quantity, 0);
    }

    static void expect_Untouched(const profile_critter& who) {
        for (const double factor :
             {who.mod_Attack, who.mod_Defense, who.mod_Special_Attack, who.mod_Special_Defense, who.mod_Speed,
              who.mod_Accuracy, who.mod_Evasion, who.mod_HP, who.myScale, double(who.mod_Attack_2),
              double(who.mod_Defense_2), double(who.mod_Special_Attack_2), double(who.mod_Special_Defense_2),
              double(who.mod_Speed_2), double(who.mod_Accuracy_2), double(who.mod_Weight)})
            EXPECT_EQ(factor, 1);
        EXPECT_FALSE(who.transformed || who.megaEvolve || who.illusion != 0 || who.cantSelect != 0 ||
                     who.dropCandy != 0);
        // It is what its species is, whatever form, type or ability it had meanwhile.
        profile_critter fresh = who;
        utilities::CRITTER_INFO_UTILITY->get_Critter_Info(fresh, {.abilities = true, .nameCost = true});
        EXPECT_EQ(who.abilityList, fresh.abilityList) << who.num;
        // The form of 720 follows its item at once, the rest of it only when the record is filled the next time.
        if (who.num != 720) {
            EXPECT_EQ(who.get_Type_List(), fresh.get_Type_List()) << who.num;
            EXPECT_EQ(std::tuple(who.name, who.speed, who.base_HP, who.base_Weight),
                      std::tuple(fresh.name, fresh.speed, fresh.base_HP, fresh.base_Weight))
                << who.num;
        }
        constexpr std::array alwaysHaveOne = {201, 555, 720};
        EXPECT_TRUE(who.form == 0 || std::ranges::count(alwaysHaveOne, who.num) == 1) << who.num << " " << who.form;
    }

    test_level level;
    deck attacks;
    deck abilities;
    deck things;
    /// Of everybody who is owned, by id.
    std::map<int, int> levels;
};

std::pair<std::string, std::string> fight(std::uint32_t seed) {
    wild_battle one(seed);
    one.fight();
    return one.end();
}

} // namespace

/// KOVA3_BATTLES=500 plays so many of them, from the seed KOVA3_FIRST on.
TEST(whole_battle, any_seed_is_fought_to_its_end_and_always_the_same) {
    const char* count = std::getenv("KOVA3_BATTLES");
    const char* first = std::getenv("KOVA3_FIRST");
    const int from = first ? std::atoi(first) : 1;
    for (int seed = from; seed < from + (count ? std::atoi(count) : 10); ++seed) {
        SCOPED_TRACE(seed);
        const auto end = fight(static_cast<std::uint32_t>(seed));
        EXPECT_EQ(end, fight(static_cast<std::uint32_t>(seed)));
        if (HasFailure())
            return;
    }
}

/// Whoever changes a rule sees here which battles it decides.
TEST(whole_battle, ends_as_written_down) {
    std::string ends;
    for (std::uint32_t seed = 1; seed <= 30; ++seed) {
        ends += std::to_string(seed) + ":" + fight(seed).first + "\n";
        ASSERT_FALSE(HasFailure()) << seed;
    }
    if (std::getenv("KOVA3_RENEW"))
        std::ofstream(KOVA3_ENDS) << ends;

    std::ifstream before(KOVA3_ENDS);
    std::istringstream after(ends);
    for (std::string was, is; std::getline(after, is);) {
        std::getline(before, was);
        EXPECT_EQ(was, is);
    }
    if (HasFailure())
        FAIL() << "Each line is a battle: its seed, and who is left against whom, with how much life. One random draw "
                  "more or less changes all that follows. If a rule was meant to change, or something new fights "
                  "along, write the battles down anew and read in git diff what has become of them:\n"
                  "KOVA3_RENEW=1 build/test/bin/level_tests --gtest_filter='*written_down'";
}

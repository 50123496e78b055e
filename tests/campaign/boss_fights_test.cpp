#include "attacks/rows.h"
#include "battle/attack.h"
#include "battle/finder_graphic.h"
#include "campaign/level_utility.h"
#include "catalogue/utilities.h"
#include "field/field_object.h"
#include "level/test_level.h"
#include "records/finder_critter_info.h"

#include <cmath>
#include <cstdlib>
#include <map>

#include <gtest/gtest.h>

namespace {

/// The levels with somebody greater than the others.
constexpr int bossLevels[] = {3, 4, 5, 6, 7, 8, 9, 10, 12, 13, 15, 16, 17, 18, 19};

/// A real level of the story, and a player with a quick eye and no sense: in the very update in which a boss marks,
/// grabs, throws or strikes, whoever it is about is moved, benched, caught or felled.
class meddler : test_level {
public:
    explicit meddler(std::uint32_t seed) : test_level(seed) {
        utilities::CRITTER_INFO_UTILITY = std::make_unique<finder_Critter_Info>();
        utilities::GRAPHIC_UTILITY = std::make_unique<finder_Graphic>();
        constexpr auto count = static_cast<std::uint32_t>(std::size(bossLevels));
        const int number = bossLevels[seed % count];
        const int members = Rndm::integer(1, 7);
        for (int i = 0; i < members; ++i) {
            const int species = Rndm::integer(1, 700);
            // Attacks that hold nobody, so that whoever is held later on is held by a boss.
            add_Party(species, 30, 1).move2 = 10;
        }
        story.currentPlayingLevel = number;
        // Some meet the secret wave.
        const bool hasWonBefore = Rndm::boolean();
        story.set_Level_Completed(hasWonBefore ? number : number - 1);
        auto made = levelUtility::get_Level(root.get());
        played = made.get();
        change_Screen(*root, std::move(made));
        SCOPED_TRACE("level " + std::to_string(number) + ", party of " + std::to_string(members));
        play();
        if (is_Open())
            expect_Everybody_Free();
    }

private:
    static bool is_Scripted(const attack* which) {
        const attack_row* row = which ? find_Attack_Row(which->num) : nullptr;
        return row && row->scripted;
    }
    static bool is_Boss(const critter* who) { return is_Scripted(who->myAttack.get()); }
    static bool is_Held(const critter& who) {
        return who.stopped + who.specialTrapped + who.disabled + who.myProfile.cantSelect > 0;
    }
    bool is_Open() const { return root->get_Screen() == played; }
    battle& field() const { return played->myBattle; }

    void play() {
        constexpr int most = 900;
        constexpr int late = 150;
        for (int i = 0; i < most && is_Open() && !testing::Test::HasFailure(); ++i) {
            // The party is not to lose before its time.
            if (std::ranges::none_of(field().get_Tower_List(), &critter::alive))
                field().get_Tower_List().front()->revive(1);
            game.tick();
            if (!is_Open())
                return;
            if (played->get_Popup()) {
                key(KEY_ENTER);
                continue;
            }
            if (i == late)
                add_Stranger();
            critter* concerned = find_News();
            if (Rndm::boolean(concerned ? 0.4 : 0.03))
                meddle(concerned);
            if (is_Open())
                expect_Sound();
        }
    }

    /// A boss with any of the scripts, also of those that no level has.
    void add_Stranger() {
        std::vector<int> scripted;
        for (const attack_row* row : get_Attack_Rows()) {
            if (row->scripts[0])
                scripted.push_back(row->num);
        }
        auto record = new_Record(Rndm::integer(1, 700), 60);
        record->move1 = Rndm::one_Of(scripted);
        record->canAttackTowers = record->stayInPlace = true;
        // In the hands of the player it would go on holding the party.
        record->canCapture = false;
        const char* const road = field().get_Walk_Points("p").empty() ? "1" : "p";
        field().add_Enemy_Critter(std::move(record), 2, road);
    }

    /// Somebody with whom something new is going on.
    critter* find_News() {
        critter* found = nullptr;
        for (critter* who : field().get_Everybody_List()) {
            const int now = who->stopped + 10 * who->trapped + 100 * who->specialTrapped +
                            1000 * who->myProfile.cantSelect +
                            10000 * static_cast<int>(who->check_Effects<effects_simple_ani>("lockName").size());
            int& before = states[who];
            if (before != now)
                found = who;
            before = now;
        }
        for (const node* child : played->get_BG()->get_Children()) {
            const auto* object = dynamic_cast<const path_effect_object*>(child);
            if (object && object->step <= played->get_Speed() && is_Scripted(object->with.get()))
                found = object->target ? object->target : object->moveUser;
        }
        return found;
    }

    void meddle(critter* concerned) {
        const std::vector<critter_Tower*> party = field().get_Tower_List();
        const auto known = std::ranges::find(party, concerned);
        critter_Tower& mine = known != party.end() ? **known : *Rndm::one_Of(party);
        const critter_list enemies = field().get_Enemy_List();
        critter* enemy = concerned && field().is_Enemy(*concerned) ? concerned
                         : enemies.empty()                         ? nullptr
                                                                   : Rndm::one_Of(enemies);
        const int what = Rndm::integer(0, 16);
        if (what < 5) {
            // The bosses do most to those on the first spots.
            const auto& spots = field().get_Spot_List();
            const std::size_t among = Rndm::boolean() ? std::min<std::size_t>(4, spots.size()) : spots.size();
            carry(mine, at(*spots[static_cast<std::size_t>(Rndm::integer(static_cast<double>(among)))]));
        } else if (what < 7) {
            carry(mine, {5, 5});
        } else if (what < 8) {
            if (mine.inPlay)
                mine.take_Damage(enemy, mine.totalLife, nullptr, 1);
        } else if (what < 10) {
            for (critter_Tower* who : party) {
                if (!who->alive)
                    who->revive(1);
            }
        } else if (what < 11) {
            if (enemy && enemy->myProfile.canCapture)
                played->capture_Critter(*enemy);
        } else if (what < 12) {
            played->change_Speed(Rndm::integer(1, 5));
        } else if (what < 13) {
            key('P');
            game.tick();
            key('P');
        } else if (what < 14) {
            key("ZX"[Rndm::integer(0, 2)]);
        } else {
            // The bosses get stronger and weaker again, and fall now and then; whoever else is there does so at once.
            for (critter* one : enemies) {
                const double share = is_Boss(one) ? Rndm::Float(1.01) : 1;
                one->take_Healing(one, one->totalLife);
                one->take_Damage(&mine, static_cast<int>(one->totalLife * share), nullptr, 1);
            }
        }
    }

    point at(const spot& where) const { return field().getGlobal({where.gfx.x, where.gfx.y}); }

    /// With the mouse, from the field or from its panel.
    void carry(const critter_Tower& who, point to) {
        drag(who.inPlay ? field().getGlobal({who.x, who.y})
                        : get_Block(&who)->block.get_Clip("critter").get_Stage_Bounds().middle(),
             to);
    }

    void expect_Sound() const {
        for (const critter* who : field().get_Everybody_List()) {
            ASSERT_GE(who->life, 0);
            ASSERT_LE(who->life, who->totalLife);
            ASSERT_TRUE(std::isfinite(who->x) && std::isfinite(who->y));
            ASSERT_FALSE(who->alive && who->life == 0);
            ASSERT_TRUE(who->stopped >= 0 && who->trapped >= 0 && who->specialTrapped >= 0 && who->disabled >= 0 &&
                        who->myProfile.cantSelect >= 0);
        }
    }

    void fell(bool (*whom)(const critter* who)) {
        while (true) {
            critter_list enemies = field().get_Enemy_List();
            std::erase_if(enemies, [whom](const critter* who) { return !whom(who); });
            for (critter* enemy : enemies)
                enemy->take_Damage(enemy, enemy->totalLife, nullptr, 1);
            field().run();
            if (enemies.empty())
                return;
        }
    }

    /// When all bosses have fallen, nothing that they did holds anybody for long, of either side.
    void expect_Everybody_Free() {
        fell(is_Boss);
        // What the others do to each other does not count.
        for (critter* who : field().get_Everybody_List())
            who->myAttack = nullptr;
        constexpr int longest = 1500;
        for (int i = 0; i < longest; ++i)
            field().run();
        for (const critter* who : field().get_Everybody_List()) {
            if (!who->alive || !who->inPlay)
                continue;
            // Somebody paralysed may just be flinching.
            for (int i = 0; i < 100 && is_Held(*who); ++i)
                field().run();
            EXPECT_FALSE(is_Held(*who));
            EXPECT_FALSE(who->find_Effect<effects_simple_ani>("lockName"));
            EXPECT_TRUE(who->visible && who->figure.visible && who->myGfx->alpha > 0);
        }
        // The others may have traps of their own.
        fell([](const critter*) { return true; });
        for (critter_Tower* who : field().get_Tower_List()) {
            if (!who->alive)
                who->revive(1);
            for (const auto& where : field().get_Spot_List()) {
                if (where->check_Limited(who->myProfile)) {
                    EXPECT_TRUE(field().put_In_Spot(*who, *where) || where->myCritter) << where->get_Spot_Number();
                }
            }
            field().remove_Tower_From_Level(*who);
            EXPECT_FALSE(who->inPlay);
        }
    }

    screen_Level* played;
    std::map<const critter*, int> states;
};

} // namespace

TEST(boss_fights, leave_nobody_in_a_wrong_state) {
    const char* count = std::getenv("KOVA3_BATTLES");
    const char* first = std::getenv("KOVA3_FIRST");
    const int from = first ? std::atoi(first) : 1;
    for (int seed = from; seed < from + (count ? std::atoi(count) : 15) && !HasFailure(); ++seed) {
        SCOPED_TRACE(seed);
        const meddler fight(static_cast<std::uint32_t>(seed));
    }
}

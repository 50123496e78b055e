/*
 * Finds out what each attack is worth by using it in the real game on a small practice field.
 * learn_Attacks registers the map and calls measure twice for each attack, once against a stream
 * of walkers and once against a single foe that stays. Each call builds its own story, stage and
 * level, runs them tick by tick and averages what it saw. The story is reached through the shared
 * account::playerProfile meanwhile, so two measurements must not overlap.
 */
#include "knowledge.h"

#include "attacks/attack_row.h"
#include "battle/attack.h"
#include "battle/critter_tower.h"
#include "battle/effects.h"
#include "catalogue/utilities.h"
#include "level/screen_level.h"
#include "level/wave.h"
#include "platform/library.h"
#include "platform/stage.h"
#include "records/account.h"
#include "records/profile_story.h"
#include "root/main.h"
#include "shell/messages.h"
#include "shell/rndm.h"

#include <cmath>
#include <string>

namespace {

/// A field that no map of the story changes: a road in three lanes, and one place from which all are in reach.
std::shared_ptr<const clip_art> make_Practice_Map() {
    auto art = std::make_shared<clip_art>();
    art->name = "practice_map";
    art->bodies = {{1, {-600, -300, 1200, 600}}};
    const auto add = [&](const std::string& name, double x, double y, const rect& body) {
        auto inner = std::make_shared<clip_art>();
        inner->bodies = {{1, body}};
        art_item& item = art->items.emplace_back();
        item.name = name;
        item.keys = {{.x = x, .y = y}};
        item.inner = inner;
    };
    // The names carry the road p and the index of the point, which puts them in order. Three lanes
    // of 800 joined by two pieces of 90 make a road of 2580.
    constexpr struct {
        const char* name;
        double x;
        double y;
    } corners[] = {{"wp_0_right_right", -400, -90}, {"wp_1_front_left", 400, -90}, {"wp_2_left_back", 400, 0},
                   {"wp_3_front_right", -400, 0},   {"wp_4_right_back", -400, 90}, {"wp_5_right_left", 400, 90}};
    for (const auto& one : corners)
        add(one.name, one.x, one.y, {-2, -2, 4, 4});
    // Lies between the first two lanes, 45 from each and 135 from the third.
    add("spot_1", 0, -45, {-28, -16, 56, 33});
    // At the last corner, so that the walkers have to come along the whole road.
    add("candy_1", 400, 90, {-10, -10, 20, 20});
    add("hl_spot", 0, 0, {});
    return art;
}

/// A road without waves and without an end.
class practice_Level : public screen_Level {
public:
    using screen_Level::own_Critter;
    using screen_Level::screen_Level;

protected:
    // Has to be the name that the maker in learn_Attacks answers to.
    std::string get_BG_GFX() const override { return "practice_map"; }
    // Foes come from measure alone, which decides when each one enters.
    std::unique_ptr<wave> get_Level_Wave() override { return nullptr; }
    // The run has to last its full length, whatever happens to the candy or the critter.
    bool check_For_End_Of_Game() override { return false; }
};

// The catalogue fills the record first, and the plain values then replace what would make one
// species differ from another.
std::unique_ptr<profile_critter> make_Plain(int life) {
    auto made = std::make_unique<profile_critter>();
    made->num = 1;
    made->set_Level(50);
    utilities::CRITTER_INFO_UTILITY->get_Critter_Info(*made, {.nameCost = true});
    made->base_HP = life;
    made->base_Attack = made->base_Defense = made->base_Special_Attack = made->base_Special_Defense = 80;
    made->speed = 30;
    made->set_Types({});
    made->abilityList.clear();
    made->gender = profile_critter::BOY;
    made->freeRoam = true;
    return made;
}

struct trial {
    double damage = 0;
    double pace = 0;
    double cost = 0;
    double healing = 0;
};

/// With `every` 0 a single one stands there all the time.
trial measure(int number, int every) {
    // Duels are long, and what lowers values comes into its own late.
    const int length = every == 0 ? 6400 : 1600;
    // Outlives the stage and the level declared after it, which reach it through playerProfile.
    profile_story story(1);
    story.currentPlayingLevel = 1;
    account::playerProfile = &story;
    // The same seed in each run lets the attacks be compared under equal luck.
    Rndm::seed(7);
    stage game;
    class main root;
    game.root.add_Child(root);
    game.listener = &root;
    auto made = std::make_unique<practice_Level>(&root);
    practice_Level& level = *made;
    change_Screen(root, std::move(made));
    for (int i = 0; i < 300 && level.get_Popup(); ++i)
        game.tick();

    auto record = make_Plain(80);
    record->gender = profile_critter::GIRL;
    record->freeRoam = false;
    record->move1 = number;
    // The record is given away here, so everything in it has to be set before.
    critter_Tower& who = *level.myBattle.get_Critter_From_Profile(level.own_Critter(std::move(record)));
    who.myProfile.set_Types({});
    const spot& place = *level.myBattle.get_Spot_By_Num(1);
    level.myBattle.put_In_Spot(who, *level.myBattle.get_Spot_By_Num(1));

    trial found;
    long steps = 0;
    level.change_Speed(1);
    // A tenth of the life is missing so that healing can show as well as loss.
    who.life = who.totalLife * 9 / 10;
    for (int i = 0; i < length; ++i) {
        // With every at 40 a walker enters at ticks 0, 40 and so on up to 1560, which makes 40 of
        // them. With 0 a single one enters at the start.
        if (every == 0 ? i == 0 : i % every == 0) {
            auto enemy = make_Plain(900);
            enemy->stayInPlace = every == 0;
            critter* added = level.add_Enemy_Critter(std::move(enemy), 1, "p");
            if (every == 0) {
                added->x = place.gfx.x + 60;
                added->y = place.gfx.y;
            }
        }
        std::vector<std::pair<critter*, point>> before;
        for (critter* one : level.myBattle.get_Enemy_List())
            before.push_back({one, {one->x, one->y}});
        game.tick();
        while (level.get_Popup())
            level.remove_Popup();
        // Others fight as well: whoever sleeps may wake up from a blow.
        if (i % 36 == 0) {
            for (critter* one : level.myBattle.get_Enemy_List())
                one->take_Damage(nullptr, 1, nullptr, 1);
        }
        if (who.alive) {
            const int usual = who.totalLife * 9 / 10;
            // In thousandths of the whole life, spread over the run. Falling from 90 to 85 of 100
            // in a run of 1600 adds 5000 / 100 / 1600, about 0.03, to the cost.
            const double change = 1000.0 * (who.life - usual) / who.totalLife / length;
            (change < 0 ? found.cost : found.healing) += std::abs(change);
            // Set back after each tick, so that losses do not add up and kill the user.
            who.life = usual;
        }
        for (const auto& [one, at] : before) {
            // As many as wanted of an ordinary kind: each is whole again at once.
            found.damage += one->totalLife - one->life;
            if (one->alive)
                one->life = one->totalLife;
            if (!one->inPlay)
                continue;
            // Who has been turned round goes the right way, for us.
            const double way = std::abs(one->x - at.x) + std::abs(one->y - at.y);
            found.pace += one->turnedAround ? -way : way;
            ++steps;
        }
    }
    found.damage /= length;
    // An undisturbed walker covers 3 a tick, which makes its pace 1. The lower limit of 1 avoids a
    // division by zero when no foe was in play.
    found.pace /= std::max(1L, steps) * 3.0;
    // The story ends with this function, so the pointer to it must not stay behind.
    account::playerProfile = nullptr;
    return found;
}

} // namespace

attack_experience learn_Attacks() {
    // Must happen before the first measure, whose level asks for this map by name.
    library::get().add_Maker(
        [](std::string_view name) { return name == "practice_map" ? make_Practice_Map() : nullptr; });
    attack_experience table;
    for (const attack_row* row : get_Attack_Rows()) {
        if (row->num == 0 || row->scripted)
            continue;
        trial many = measure(row->num, 40);
        trial one = measure(row->num, 0);
        // A weather hurts the own side as well, and a second one adds nothing; nor does a singer who falls with the
        // song.
        constexpr int lastVerse = 324;
        if (row->target == aim::self || row->num == lastVerse)
            many.damage = one.damage = 0;
        // The order is that of the fields in known_attack. Pace and cost come from the stream,
        // healing from the single foe.
        table[row->num] = {many.damage, one.damage,        many.pace, row->special,
                           row->type,   row->friendly > 0, many.cost, one.healing};
    }
    return table;
}

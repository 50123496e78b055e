#pragma once

#include "battle/critter_tower.h"
#include "battle/effects.h"
#include "battle/plain_catalogue.h"
#include "catalogue/constants.h"
#include "items/finder_items.h"
#include "level/critter_block.h"
#include "level/screen_level.h"
#include "platform/library.h"
#include "platform/own_folder.h"
#include "platform/services.h"
#include "platform/text_field.h"
#include "records/account.h"
#include "root/assets.h"
#include "root/main.h"
#include "shell/messages.h"
#include "shell/rndm.h"

#include <algorithm>
#include <functional>
#include <memory>
#include <string>
#include <vector>

/// A map made here: path "p" leads from (-300, 0) 600 pixels to the right, past six spots near it and six farther off;
/// the seventh in between is for water critters, and the candy lies at the far end.
inline std::shared_ptr<const clip_art> make_Test_Map() {
    auto art = std::make_shared<clip_art>();
    art->name = "test_map";
    art->bodies = {{1, {-500, -300, 1000, 600}}};
    const auto add = [&](const std::string& name, double x, double y, const rect& body) {
        auto inner = std::make_shared<clip_art>();
        inner->bodies = {{1, body}};
        art_item& item = art->items.emplace_back();
        item.name = name;
        item.keys = {{.x = x, .y = y}};
        item.inner = inner;
    };
    for (int i = 0; i < 7; ++i)
        add("wp_" + std::to_string(i) + "_right_left", -300 + 100 * i, 0, {-2, -2, 4, 4});
    const rect place{-28, -16, 56, 33};
    for (int i = 0; i < 6; ++i)
        add("spot_" + std::to_string(i + 1), -250 + 100 * i, i % 2 ? -70 : 70, place);
    add("spot_7_water", 0, 200, place);
    for (int i = 0; i < 6; ++i)
        add("spot_" + std::to_string(i + 8), -250 + 100 * i, i % 2 ? 130 : -130, place);
    add("candy_1", 300, 0, {-10, -10, 20, 20});
    for (const char* person : {"trainer_Stand_front", "trainer_Stand_left", "trainer2_Stand_left", "trainer3_Walk_left",
                               "avatar_Stand_back"})
        add(person, 400, 0, {});
    add("hl_spot", 0, 0, {});
    return art;
}

/// The level screen on that map. A test can give it a wave script before it starts.
class level_Under_Test : public screen_Level {
public:
    using screen_Level::add_NPC_Trainer;
    using screen_Level::own_Critter;
    using screen_Level::screen_Level;

    std::unique_ptr<wave> script;
    int bonusLevel = 0;
    /// Otherwise a battle goes on without a party and without a wave.
    bool ends = false;

protected:
    std::string get_BG_GFX() const override { return "test_map"; }
    int critter_Bonus_Level() const override { return bonusLevel; }
    std::unique_ptr<wave> get_Level_Wave() override { return std::move(script); }
    bool check_For_End_Of_Game() override { return ends && screen_Level::check_For_End_Of_Game(); }
};

/// A whole level in a few lines: the real screen under the real root, without a window and without a map file. Every
/// critter has a body of 40 x 40 pixels and base stats of 100, whatever its species.
///     test_level level(7);                     // seed
///     critter& enemy = level.add_Enemy(25, 5); // species, level
///     EXPECT_TRUE(level.run_Until([&] { return enemy.myCandy != nullptr; }, 2000));
class test_level {
public:
    explicit test_level(std::uint32_t seed = 1) {
        get_Services() = services();
        account::SHOW_BATTLE_TEXT = false;
        open_Assets(find_Own_Folder("assets"));
        static const std::shared_ptr<const clip_art> map = [] {
            library::get().add_Maker([](std::string_view name) { return name == "test_map" ? map : nullptr; });
            return make_Test_Map();
        }();
        utilities::GRAPHIC_UTILITY = std::make_unique<plain_Graphics>();
        utilities::CRITTER_INFO_UTILITY = std::make_unique<plain_Catalogue>();
        utilities::ITEM_UTILITY = std::make_unique<finder_Items>();
        story.currentPlayingLevel = 1;
        account::playerProfile = &story;
        Rndm::seed(seed);
        root = std::make_unique<class main>();
        game.root.add_Child(*root);
        game.listener = root.get();
        made = std::make_unique<level_Under_Test>(root.get());
        screen = made.get();
    }
    ~test_level() {
        made.reset();
        root.reset();
        account::playerProfile = nullptr;
    }

    /// Before the start: another class of level.
    template <class kind>
    kind& use() {
        auto other = std::make_unique<kind>(root.get());
        kind& used = *other;
        screen = other.get();
        made = std::move(other);
        return used;
    }

    static std::unique_ptr<profile_critter> new_Record(int species, int level) {
        auto record = std::make_unique<profile_critter>();
        record->num = species;
        record->set_Level(level);
        record->base_HP = record->base_Attack = record->base_Defense = 100;
        record->base_Special_Attack = record->base_Special_Defense = 100;
        record->speed = 40;
        record->set_Types({NORMAL});
        return record;
    }

    /// Before the start: a critter in the next free party slot.
    profile_critter& add_Party(int species, int level, int attack = 0) {
        profile_critter& owned = story.add_Critter(new_Record(species, level));
        owned.move1 = attack;
        *std::ranges::find(story.partyList, nullptr) = &owned;
        return owned;
    }

    /// Opens the level and lets the countdown run out. The other operations do this by themselves.
    void start() {
        if (!made)
            return;
        change_Screen(*root, std::move(made));
        for (int i = 0; i < 300 && screen->get_Popup(); ++i)
            game.tick();
    }

    critter& add_Enemy(std::unique_ptr<profile_critter> record) {
        start();
        return *screen->add_Enemy_Critter(std::move(record));
    }
    critter& add_Enemy(int species, int level) { return add_Enemy(new_Record(species, level)); }
    /// A party critter on a spot, ready to strike.
    critter_Tower& place(int species, int level, int spotNumber, int attack = 0) {
        start();
        auto record = new_Record(species, level);
        record->move1 = attack;
        critter_Tower& who = *screen->myBattle.get_Critter_From_Profile(screen->own_Critter(std::move(record)));
        screen->myBattle.put_In_Spot(who, *screen->myBattle.get_Spot_By_Num(spotNumber));
        return who;
    }

    /// Ticks; one battle update each at speed 1.
    void run(int ticks) {
        start();
        for (int i = 0; i < ticks; ++i)
            game.tick();
    }
    /// Runs until something has happened; false when it has not in that time.
    bool run_Until(const std::function<bool()>& done, int ticks = 5000) {
        start();
        for (int i = 0; i < ticks && !done(); ++i)
            game.tick();
        return done();
    }

    // --- the player's hand ------------------------------------------------------------------------------------------
    void press(point where) {
        game.mouse_Move(where);
        game.mouse_Down(where);
    }
    void release(point where) {
        game.mouse_Move(where);
        game.mouse_Up(where);
    }
    void click(point where) {
        press(where);
        release(where);
    }
    void drag(point from, point to) {
        press(from);
        game.tick();
        game.mouse_Move(to);
        game.tick();
        release(to);
    }
    void key(int code) {
        game.key_Down({.code = code});
        game.key_Up({.code = code});
    }
    /// Where a part of the open dialog, or else of the interface, is on the stage.
    point at(const std::string& part) const {
        const clip* front = screen->get_Popup() ? screen->get_Popup()->get_BG() : screen->get_UI();
        const node* found = front->find(part);
        return found ? found->get_Stage_Bounds().middle() : point{-1, -1};
    }
    point at(const spot& where) const { return screen->myBattle.getGlobal({where.gfx.x, where.gfx.y}); }
    point at(const critter& who) const { return screen->myBattle.getGlobal({who.x, who.y}); }

    profile_story story{1};
    stage game;
    std::unique_ptr<class main> root;
    /// Stays valid until the level has ended.
    level_Under_Test* screen;

private:
    std::unique_ptr<level_Under_Test> made;
};

// Draws a trainer's visit for docs/maps.md: trainer_shot FILE [TIME [UPDATES]]

#include "battle/finder_graphic.h"
#include "campaign/wave_utility.h"
#include "catalogue/utilities.h"
#include "front/view.h"
#include "level/test_level.h"
#include "records/finder_critter_info.h"
#include "workshop/show.h"

#include <cstdio>

namespace {

/// The first meadow, with people who have come by.
struct visit : level_Under_Test {
    using level_Under_Test::level_Under_Test;

protected:
    std::string get_BG_GFX() const override { return "gfx_level_1_bg"; }
    bool showTime() const override { return true; }
    std::unique_ptr<wave> get_Level_Wave() override { return waveUtility::get_Wave(*this); }
    // Sets up the two trainers, the avatar and the party of the first trainer. The places and the
    // three numbers must be there before the change calls, and whichTrainer also before the
    // npcTrainer is made from it.
    void init_NPCTrainers() override {
        // On a map of their own these places would be lines of its file.
        constexpr struct {
            const char* name;
            point where;
        } places[] = {
            {"avatar_Stand_right", {-78, 22}}, {"trainer_Stand_left", {-32, 22}}, {"trainer2_Stand_left", {322, -18}}};
        // Each place is an empty clip that carries only a name and a position within the
        // background.
        for (const auto& [name, where] : places) {
            clip& place = myBG->add_Child(std::make_unique<clip>());
            place.name = name;
            place.x = where.x;
            place.y = where.y;
        }
        whichAvatar = 1;
        whichTrainer = 17;
        whichTrainer2 = 18;
        changeAvatar();
        change_Trainer();
        change_Trainer2();
        std::vector<std::unique_ptr<profile_critter>> records;
        for (const int species : {13, 355, 19})
            records.push_back(new_Known(species, 5));
        // Hands over the records; the vector is not to be used after this.
        add_NPC_Trainer(std::make_unique<npcTrainer>(whichTrainer, false, *this, std::move(records)));
    }

public:
    // Makes a record whose remaining details are looked up from species and level, so both are set
    // before the lookup. CRITTER_INFO_UTILITY must exist by then. It is public and static because
    // main makes the player's critters with it too.
    static std::unique_ptr<profile_critter> new_Known(int species, int level) {
        auto record = std::make_unique<profile_critter>();
        record->num = species;
        record->set_Level(level);
        utilities::CRITTER_INFO_UTILITY->get_Critter_Info(*record,
                                                          {.moves = true, .abilities = true, .nameCost = true});
        return record;
    }
};

} // namespace

// The order matters: the utilities come before the level that looks things up in them, and the
// time is set before the level starts. The friends join only after the start, because they need
// its battle and its spots.
int main(int count, char** words) {
    if (count < 2) {
        std::puts("trainer_shot FILE [TIME [UPDATES]]   draws a trainer's visit");
        return 1;
    }
    test_level level;
    utilities::CRITTER_INFO_UTILITY = std::make_unique<finder_Critter_Info>();
    utilities::GRAPHIC_UTILITY = std::make_unique<finder_Graphic>();
    // A TIME that is no number becomes 0 through atoi, not the default.
    level.story.set_Time(count > 2 ? std::atoi(words[2]) : 170);
    // The level keeps the screen; this reference serves for the popup check at the end.
    const visit& screen = level.use<visit>();
    level.start();
    battle& field = level.screen->myBattle;
    constexpr struct {
        int species;
        int spot;
        std::array<int, 3> attacks;
    } friends[] = {{172, 2, {22, 3, 665}}, {41, 4, {54, 38, 0}}, {43, 5, {76, 107, 73}}};
    for (const auto& [species, place, attacks] : friends) {
        auto record = visit::new_Known(species, 7);
        // Slots count from 1 and the array from 0, so slot 3 of species 41 gets attacks[2], which
        // is 0.
        for (int slot = 1; slot <= 3; ++slot)
            record->get_Move(slot) = attacks[static_cast<std::size_t>(slot) - 1];
        // The player owns the critter first, and the battle then finds the tower that belongs to
        // its profile. Both this and the spot are used without a check, so the numbers in the
        // table must fit the map.
        critter_Tower& who = *field.get_Critter_From_Profile(level.screen->own_Critter(std::move(record)));
        field.put_In_Spot(who, *field.get_Spot_By_Num(place));
    }
    // With UPDATES of 0 or less the loop is skipped and the picture shows the level just after its
    // start.
    for (int left = count > 3 ? std::atoi(words[3]) : 180; left > 0; --left) {
        level.game.tick();
        // Noted after each tick, so that the shot has up-to-date places to draw from.
        note_Places(level.game.root, level.game.get_Tick());
    }
    write_Shot(level.game.root, {0, 0, stage::width, stage::height}, 1, words[1], 0);
    // The picture is written in either case; an exit status of 1 tells that a popup was open in
    // it.
    return screen.get_Popup() ? 1 : 0;
}

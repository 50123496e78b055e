#pragma once

#include "battle/critter_block.h"
#include "level/critter_looks.h"

#include <array>

class critter;
class critter_Tower;
class node;
class profile_critter;

/// The panel of one party critter in the level's interface: picture, level, life, experience and four attacks to choose
/// from. The critter tells it what has changed.
class critter_Block final : public _critter_block {
public:
    critter_Block(clip& slot, critter_Tower& who);

    void set_HL(bool commanded);
    void set_BG() override;
    void run() override;
    /// What is felt: a blow in need, life running out, a new level. Once a tick, at every game speed.
    void run_Looks();
    /// Hops every now and then, in each tick in which this is called.
    void hop();
    void set_Attacks() override;
    void reset_Graphic(bool useTransform) override;
    void update_Gender(bool useTransform) override;
    void update_ExpBar() override;
    void update_Life_Bar() override;
    void update_Lvl() override;
    void update_Held_Item() override;
    point get_Text_Place() const override;

    /// A press on an attack or on the held item; false when it was on neither.
    bool pressed_Attacks(const node* pressed);
    /// Chooses an attack, which costs the critter a moment. An empty slot or a critter that cannot change refuses.
    void choose_Attack(int slot);
    /// Moves the highlight.
    void selectMove(int slot);

    clip& block;

private:
    void init();

    critter_Tower& myCritter;
    profile_critter& critterProfile;
    int selectedAtk = 0;
    /// The cooldown bars change in every update.
    clip* wholeCooldown = nullptr;
    std::array<clip*, 4> cooldowns{};

    // What was seen in the tick before, and for how long something new has been shown.
    const double home;
    const double ground;
    int life;
    int level;
    int sinceBlow = 100;
    int sinceLevel = 100;
    int age = 0;
    lost_life loss{1};
};

/// The panel of a party critter; none for everybody else.
critter_Block* get_Block(const critter* who);

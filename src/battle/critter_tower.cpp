/*
 * Adds to the shared critter behaviour what one of the player's side needs. Most overrides let the
 * base class do the work first and then redraw the matching part of myBlock from the new state.
 * That panel may be null, so each use of it is guarded. The update in run goes from cooldowns
 * through effects to the ability and the attack, and stops early if the critter is down.
 */
#include "battle/critter_tower.h"

#include "battle/ability.h"
#include "battle/battle_messages.h"
#include "battle/critter_block.h"
#include "battle/effects.h"
#include "battle/held_item.h"
#include "records/profile_critter.h"
#include "shell/messages.h"

critter_Tower::critter_Tower(_battle_field& level, profile_critter& record) : critter(level, record) {
    LEVEL_CAP = level.get_Level_Cap();
    // A party critter is ready at once; its panel still draws the length that was drawn.
    myCooldown = 0;
}

void critter_Tower::run() {
    // Stands before the check of alive, so it also happens for a critter that has fainted.
    free_Ended();
    if (!alive)
        return;
    run_Cooldown();
    run_Held_Item_Cooldown();
    if (myBlock)
        myBlock->run();
    // False means that an effect has brought the critter down, so neither its ability nor its
    // attack gets a turn in this update.
    if (!run_Effects())
        return;
    myAbility->tell(on_Run);
    do_Attack_On_Self();
}

void critter_Tower::reset_Attack() {
    critter::reset_Attack();
    myCooldown = 0;
}

void critter_Tower::level_Up() {
    myProfile.level_Up();
    set_CritterStats();
    if (myBlock) {
        myBlock->update_Lvl();
        // Also when an item has raised it, without a point of experience.
        myBlock->update_ExpBar();
    }
    play_Sound(*this, "levelUpSound", "levelEffect", SOUND_EFFECT_TYPE);
    // The stats are set anew above, before totalLife is read here. The call goes to the override
    // below, which redraws the life bar too.
    take_Healing(this, totalLife);
    myLevel.check_Level_Up(*this);
}

bool critter_Tower::add_Held_Item(std::unique_ptr<held_item> item) {
    const bool taken = critter::add_Held_Item(std::move(item));
    if (myBlock)
        myBlock->update_Held_Item();
    return taken;
}

bool critter_Tower::remove_Held_Item(held_item& item) {
    const bool removed = critter::remove_Held_Item(item);
    if (myBlock)
        myBlock->update_Held_Item();
    return removed;
}

bool critter_Tower::drop_Held_Item() {
    const bool droppedNow = critter::drop_Held_Item();
    if (myBlock)
        myBlock->update_Held_Item();
    return droppedNow;
}

int critter_Tower::take_Damage(critter* fromWho, int howMuch, std::unique_ptr<effects> newEffect, double effectiveness,
                               attack* whichAttack, bool isCrit, bool makeSound) {
    const int taken =
        critter::take_Damage(fromWho, howMuch, std::move(newEffect), effectiveness, whichAttack, isCrit, makeSound);
    if (myBlock)
        myBlock->update_Life_Bar();
    return taken;
}

int critter_Tower::take_Healing(critter* fromWho, int howMuch, attack* whichAttack) {
    const int gained = critter::take_Healing(fromWho, howMuch, whichAttack);
    if (myBlock)
        myBlock->update_Life_Bar();
    return gained;
}

bool critter_Tower::receive_Experience(int amount) {
    // The base class only reports the new level; the stats, sound and healing that go with it come
    // from level_Up.
    const bool levelled = critter::receive_Experience(amount);
    if (levelled)
        level_Up();
    if (myBlock)
        myBlock->update_ExpBar();
    return levelled;
}

void critter_Tower::revive(double share) {
    critter::revive(share);
    if (myBlock)
        myBlock->update_Life_Bar();
}

void critter_Tower::get_Direction(const critter& who) {
    // Turning also restarts the picture and works out the speed again, which a fallen target does
    // not cause.
    if (who.alive)
        set_Direction(get_Face_Direction(who));
}

void critter_Tower::send_Faint_Msg() {
    send_Critter_Tower_Fainted(*this, *this);
}

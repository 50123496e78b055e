/*
 * Draws the state of one party critter into a panel clip and turns presses on it into commands.
 * The constructor fills in everything once; after that the update methods redraw single parts when
 * told, run refreshes the cooldown bars, and run_Looks compares life and level with the tick
 * before to start shakes, pulses and jumps. Presses go through pressed_Attacks to choose_Attack,
 * which moves the highlight only if the critter accepts. The panel owns neither the clip nor the
 * critter, so both have to outlive it.
 */
#include "level/critter_block.h"

#include "attacks/attack_utility.h"
#include "battle/attack.h"
#include "battle/critter_tower.h"
#include "battle/held_item.h"
#include "catalogue/utilities.h"
#include "platform/text_field.h"
#include "platform/tween.h"
#include "records/profile_critter.h"

#include <algorithm>

namespace {

std::string numbered(const char* name, int which) {
    return name + std::to_string(which);
}

/// What fills a bar; a slowed critter can have more to wait than when it began.
double share(int part, int whole) {
    // Without a whole the bar is empty, which also avoids a division by zero. 90 of 60 ticks would
    // give 1.5 and is held at 1.
    return whole > 0 ? std::clamp(1.0 * part / whole, 0.0, 1.0) : 0;
}

// Frames of the panel's "bg" clip, so the values have to match the order in the drawing.
enum background : int { BENCHED = 1, ON_FIELD = 2, FAINTED = 3 };
constexpr int emptyAttack = 20;
constexpr double lowLife = 0.2;

} // namespace

// The slot has to be in its final place by now: home and ground are taken from it, and run_Looks
// puts the panel back there in every tick.
critter_Block::critter_Block(clip& slot, critter_Tower& who)
    : block(slot), myCritter(who), critterProfile(who.myProfile), home(slot.x), ground(slot.y), life(who.life),
      level(who.myProfile.get_Level(true)) {
    init();
}

void critter_Block::init() {
    block.stop_At(2);
    block.alpha = 1;
    block.get_Clip("bg").takesMouse = false;
    wholeCooldown = &block.get_Clip("cd");
    // The countdown before the battle makes nobody wait.
    wholeCooldown->scaleX = 0;
    // Slots count from 1, as in the names of the clips, and the array from 0.
    for (int slot = 1; slot <= 4; ++slot)
        cooldowns[static_cast<std::size_t>(slot - 1)] = &block.get_Clip(numbered("a", slot)).get_Clip("cd");
    reset_Graphic(false);
    update_Held_Item();
    update_Lvl();
    update_ExpBar();
    update_Life_Bar();
    update_Gender(false);
    set_Attacks();
    set_HL(false);
}

void critter_Block::set_HL(bool commanded) {
    block.get_Clip("blockHL").visible = commanded;
}

void critter_Block::set_BG() {
    // Fainted goes before the rest, so a critter that has fallen is shown as such even while it
    // still counts as in play.
    block.get_Clip("bg").stop_At(!myCritter.alive ? FAINTED : myCritter.inPlay ? ON_FIELD : BENCHED);
    block.get_Clip("shade").visible = !myCritter.alive;
}

void critter_Block::reset_Graphic(bool useTransform) {
    clip& holder = block.get_Clip("critter");
    // The holder has one picture at a time; without this the old one would stay under the new.
    if (!holder.get_Children().empty())
        holder.remove_Child(*holder.get_Children().front());
    const bool other = useTransform && critterProfile.transformed;
    // The player's own panel sees through a disguise; only the mark beside it is deceived.
    const int number = other ? critterProfile.tnum : critterProfile.num;
    const int variant = other ? critterProfile.tshiny : critterProfile.shiny;
    clip& picture = holder.add_Child(
        utilities::GRAPHIC_UTILITY->get_UI_Critter_Graphic(50, 35, number, variant, false, &critterProfile));
    // Pictures of every height stand on the same line.
    clip& ground = block.get_Clip("tesths");
    ground.visible = false;
    // Moves the picture by the gap between its lower edge and the top of the hidden mark: with the
    // mark at 300 and the edge at 290 it goes down by 10. It has to be in its holder first, as
    // both are measured on the stage.
    picture.y += ground.get_Stage_Bounds().y - picture.get_Stage_Bounds().bottom();
}

void critter_Block::update_Held_Item() {
    clip& mark = block.get_Clip("hitem");
    const held_item* held = myCritter.get_Held_Item();
    mark.visible = held != nullptr;
    mark.stop_At(held && held->dropped ? 2 : 1);
}

void critter_Block::update_Lvl() {
    block.get_Text("lvlInfo").text = critterProfile.describe_Level();
    if (text_field* name = block.find_Text("critterName"))
        name->text = critterProfile.nickname.empty() ? critterProfile.name : critterProfile.nickname;
}

void critter_Block::update_ExpBar() {
    block.get_Clip("expBar/actual").scaleX = critterProfile.get_Exp_Scale();
}

void critter_Block::update_Gender(bool useTransform) {
    // An illusion goes before a transformation, and both count only if the caller asks for them. A
    // gender of 0 hides the mark; otherwise its number is the frame.
    int gender = critterProfile.gender;
    if (useTransform && critterProfile.illusion != 0)
        gender = critterProfile.illusionGender;
    else if (useTransform && critterProfile.transformed)
        gender = critterProfile.tgender;
    clip& mark = block.get_Clip("gender");
    mark.visible = gender > 0;
    if (gender > 0)
        mark.stop_At(gender);
}

void critter_Block::update_Life_Bar() {
    const double left = share(myCritter.life, myCritter.totalLife);
    clip& bar = block.get_Clip("hpBar/actual");
    // The second frame marks a life of a fifth or less. The background is set along with it, since
    // a change of life can mean that the critter has fainted or is back.
    bar.stop_At(left <= lowLife ? 2 : 1);
    bar.scaleX = left;
    set_BG();
}

void critter_Block::run() {
    wholeCooldown->scaleX = share(myCritter.myCooldown, myCritter.totalCooldown);
    for (int slot = 1; slot <= 4; ++slot) {
        // An empty slot is passed over; its bar keeps the 0 that set_Attacks gave it.
        if (const attack* known = myCritter.get_Attack(slot))
            cooldowns[static_cast<std::size_t>(slot - 1)]->scaleX = share(known->myCooldown, known->lastCooldown);
    }
}

void critter_Block::run_Looks() {
    ++age;
    ++sinceBlow;
    ++sinceLevel;
    const double left = share(myCritter.life, myCritter.totalLife);
    // Only a loss starts the count anew; healing does not. Both counters begin at 100, past every
    // effect, so a new panel neither shakes nor jumps.
    if (myCritter.life < life)
        sinceBlow = 0;
    life = myCritter.life;
    if (const int now = critterProfile.get_Level(true); now != level) {
        level = now;
        sinceLevel = 0;
    }

    constexpr std::array shake{4.0, -4.0, 3.0, -2.0, 0.0};
    const bool inNeed = myCritter.alive && left <= lowLife;
    // The height is reset in every tick, so hop has its effect only when it is called after this.
    block.y = ground;
    // From the tick of the blow on, the panel stands 4 right, 4 left, 3 right and 2 left of its
    // home, then at home again.
    block.x =
        home + (inNeed && sinceBlow < static_cast<int>(shake.size()) ? shake[static_cast<std::size_t>(sinceBlow)] : 0);

    loss.show(block.get_Clip("hpBar/loss"), left, sinceBlow);
    constexpr int pulse = 20;
    // White for 4 ticks out of every 20 while life is low.
    block.get_Clip("hpBar/actual").colour = {0xFFFFFF, inNeed && age % pulse < 4 ? 0.7 : 0};

    // The new level jumps, out of the right end of its line.
    constexpr int jumps = 8;
    // Starts at 1.4, is 1.2 after 4 ticks and 1 from the eighth on.
    const double size = sinceLevel < jumps ? 1.4 - 0.4 * sinceLevel / jumps : 1;
    text_field& shown = block.get_Text("lvlInfo");
    shown.scaleX = shown.scaleY = size;
    // Keeps the right edge in place while the text grows: with an edge at 50 and a size of 1.4 it
    // moves to -20, and -20 + 1.4 * 50 is 50 again.
    shown.x = shown.box.right() * (1 - size);
    shown.y = shown.box.middle().y * (1 - size);
}

void critter_Block::hop() {
    block.y = ground - get_Hop(age);
}

void critter_Block::set_Attacks() {
    // A transformed critter has a choice of its own, apart from the one it returns to.
    const int selected = critterProfile.transformed ? critterProfile.tmoveSelected : critterProfile.moveSelected;
    for (int slot = 1; slot <= 4; ++slot) {
        clip& light = block.get_Clip(numbered("hl", slot));
        clip& button = block.get_Clip(numbered("a", slot));
        attack* known = myCritter.get_Attack(slot);
        button.isButton = known != nullptr;
        light.takesMouse = false;
        light.visible = known && slot == selected;
        if (light.visible)
            selectedAtk = slot;
        button.get_Text("attk").text = known ? known->myName : "";
        button.get_Clip("bg").stop_At(known ? known->get_Move_Type() : emptyAttack);
        // Attacks without strength are drawn hollow.
        button.get_Clip("hollow").visible = known && get_Attack_Strength(known->num) == 0;
        button.get_Clip("cd").scaleX = 0;
    }
}

bool critter_Block::pressed_Attacks(const node* pressed) {
    if (!pressed)
        return false;
    for (int slot = 1; slot <= 4; ++slot) {
        if (pressed->is_In(block.get_Clip(numbered("a", slot)))) {
            choose_Attack(slot);
            return true;
        }
    }
    // Reached only if no attack was pressed. A hidden mark means that nothing is held, so a press
    // there is not taken.
    const clip& item = block.get_Clip("hitem");
    if (!item.visible || !pressed->is_In(item))
        return false;
    myCritter.use_Held_Item();
    return true;
}

void critter_Block::choose_Attack(int slot) {
    if (!myCritter.select_Attack(slot))
        return;
    selectMove(slot);
    // Both grow by the same amount, so that the bar in run still compares what is left with a
    // whole that includes the penalty. A refused choice has returned before and costs nothing.
    myCritter.myCooldown += critter::GLOBAL_COOLDOWN;
    myCritter.totalCooldown += critter::GLOBAL_COOLDOWN;
}

void critter_Block::selectMove(int slot) {
    if (slot == selectedAtk)
        return;
    // 0 means that no attack has been highlighted yet; there is no clip "hl0" to hide.
    if (selectedAtk != 0)
        block.get_Clip(numbered("hl", selectedAtk)).visible = false;
    selectedAtk = slot;
    block.get_Clip(numbered("hl", slot)).visible = true;
}

point critter_Block::get_Text_Place() const {
    // Over its upper edge: life, level and attacks stay readable.
    const rect panel = block.get_Stage_Bounds();
    return {panel.middle().x, panel.y - 16};
}

critter_Block* get_Block(const critter* who) {
    // The cast is not checked at run time: whatever is stored in myBlock has to be a
    // critter_Block.
    return who ? static_cast<critter_Block*>(who->myBlock) : nullptr;
}

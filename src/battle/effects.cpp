/*
 * Runs trees of effects from their start to their end. The host starts and runs the root, which
 * passes both on to its children; an end reported by a child climbs to the root and comes down
 * through the whole tree. A member that ends takes back its changes, releases its end effects and
 * is only marked as removed. Its memory goes later, because its own code may still be running.
 */
#include "battle/effects.h"

#include "battle/attack.h"
#include "battle/critter.h"
#include "records/profile_critter.h"

#include <algorithm>

// Shares ownership of the attack, so the attack outlives its other owners as long as the effect
// needs it. That requires an attack held by a shared_ptr.
effects::effects(critter& host, attack* by, double effectiveness)
    : critterParent(host), myParent(&host), myAttack(by ? by->shared_from_this() : nullptr), attackType(effectiveness) {
}

effects::~effects() = default;

void effects::init() {
    started = true;
    // A child may end the whole tree while it starts; the children after it are then not started.
    for (std::size_t i = 0; i < stackingEffects.size() && !removed; ++i) {
        effects& child = *stackingEffects[i];
        child.myParentEffect = this;
        // The child takes over the host that holds the tree, while its critterParent stays the one
        // it was built with.
        child.myParent = myParent;
        child.init();
    }
}

void effects::run() {
    // A child that ended alone may have been in the middle of its own work then; now it is not.
    std::erase_if(stackingEffects, [](const auto& child) { return child->removed; });
    // Goes by index and reads the size each time, because a child may add others while it runs and
    // the vector may move.
    for (std::size_t i = 0; i < stackingEffects.size() && !removed; ++i)
        if (!stackingEffects[i]->removed)
            stackingEffects[i]->run();
}

void effects::remove_Me(bool fromParent) {
    if (removed)
        return;
    // A child hands its end to its parent, and so on up to the root. The root then calls its
    // children with fromParent set, which keeps them from sending the call up again.
    if (myParentEffect && !fromParent) {
        myParentEffect->remove_Me();
        return;
    }
    // Set before the work below, so that a call that comes back to this effect returns at once.
    removed = true;
    // An effect that never started has changed nothing that would have to be taken back.
    if (started)
        do_At_Remove();
    for (std::size_t i = 0; i < stackingEffects.size(); ++i)
        stackingEffects[i]->remove_Me(true);
    end_Effects_added();
    // Cleared only now, because do_At_Remove may still need the host. Only the root stands in the
    // host's list, so only the root is taken out of it.
    critter* const host = std::exchange(myParent, nullptr);
    if (host && !myParentEffect)
        host->remove_Effect(*this);
}

void effects::add_Child(std::unique_ptr<effects> child) {
    effects& added = *child;
    stackingEffects.push_back(std::move(child));
    // Before the start the child just waits for init. Added to an effect that has ended, it is
    // kept but not started.
    if (started && !removed) {
        added.myParentEffect = this;
        added.myParent = myParent;
        added.init();
    }
}

void effects::remove_Stacked_Effect(effects& child) {
    // With fromParent set only this branch ends and the rest of the tree goes on. An effect that
    // is not a direct child is ignored.
    if (std::ranges::find(stackingEffects, &child, &std::unique_ptr<effects>::get) != stackingEffects.end())
        child.remove_Me(true);
}

void effects::add_End_Effect(std::unique_ptr<effects> which) {
    endEffects.push_back(std::move(which));
}

void effects::end_Effects_added() {
    for (std::size_t i = 0; i < endEffects.size(); ++i) {
        // Each goes to the critter it was built for, which need not be the host of this effect,
        // and starts there at once.
        critter& host = endEffects[i]->critterParent;
        host.add_Effect(std::move(endEffects[i]));
    }
    endEffects.clear();
}

effects* effects::check_Me(effect_test test, std::string_view key) {
    // An effect that has not started or has ended hides its children from the search too.
    if (!started || removed)
        return nullptr;
    if ((key.empty() || key == myType) && test(*this))
        return this;
    for (const std::unique_ptr<effects>& child : stackingEffects)
        if (effects* found = child->check_Me(test, key))
            return found;
    return nullptr;
}

void effects::do_Damage(critter* from, critter& who, int howMuch, std::unique_ptr<effects> hitEffect, bool makeSound) {
    who.take_Damage(from, howMuch, std::move(hitEffect), attackType, myAttack.get(), isCrit, makeSound);
}

effects_wTimer::effects_wTimer(critter& host, int endTime, attack* by, double effectiveness)
    : effect_kind(host, by, effectiveness), stepEndTime(endTime) {}

void effects_wTimer::run() {
    // Tested before counting: with stepEndTime 3 the children run in three updates and the fourth
    // call ends the tree. As step counts up from 0, it never meets -1.
    if (step == stepEndTime) {
        remove_Me();
        return;
    }
    ++step;
    effects::run();
}

effects_CountDown::effects_CountDown(critter& host, std::string_view key, int uses, attack* by)
    : effect_kind(host, by), count(uses) {
    myType = key;
}

void effects_CountDown::use_Me() {
    --count;
    if (count <= 0)
        remove_Me();
}

effects_Protect::effects_Protect(critter& host, int uses, attack* by) : effect_kind(host, "", uses, by) {}

effects_stamp::effects_stamp(critter& host, std::string_view key, attack* by) : effect_kind(host, by) {
    myType = key;
}

effects_Color_Change::effects_Color_Change(critter& host, rgb colour, double strength, bool lasting)
    : effect_kind(host), whichColor(colour), alphaValue(strength), longTerm(lasting) {}

void effects_Color_Change::init() {
    // Passes itself, and do_At_Remove hands over the same object to take the colour back.
    critterParent.change_Color(*this);
    effects::init();
}

void effects_Color_Change::do_At_Remove() {
    critterParent.remove_Color(*this);
}

effects_simple_ani::effects_simple_ani(critter& host, std::unique_ptr<clip> picture, bool loops, double alpha,
                                       attack* by, double effectiveness)
    : effect_kind(host, by, effectiveness), alphaAmount(alpha), loopGfx(loops), effectGfx(std::move(picture)) {}

effects_simple_ani::~effects_simple_ani() = default;

critter& effects_simple_ani::get_Faded() const {
    // Needs myParent, which remove_Me clears only after do_At_Remove.
    return alphaTarget ? *alphaTarget : *myParent;
}

void effects_simple_ani::init() {
    critter& faded = get_Faded();
    // While another effect holds the lock on this critter, its picture is left as it is.
    // lockAccess remembers that the lock is this effect's own.
    if (clip* picture = faded.get_Ref_Graphic(); picture && !faded.lockAlpha) {
        if (lockAlpha) {
            faded.lockAlpha = true;
            lockAccess = true;
        }
        picture->alpha = alphaAmount;
    }
    // The jump ends when its speed has turned into the opposite of the first one. From -20 it
    // rises by 5 an update, is applied eight times up to 15, and the ninth call finds 20 and ends.
    // The comparison is exact, so a jump needs a starting speed that is a multiple of 5 and not
    // positive.
    finalJumpSpeed = -jumpSpeed;
    if (effectGfx)
        create_Graphic(*effectGfx);
    effects::init();
}

void effects_simple_ani::create_Graphic(clip& gfx) {
    if (!dontScale) {
        gfx.scaleY *= myParent->myProfile.myScale;
        // Both scales end up equal: a scaleY of 1 with a myScale of 1.5 gives 1.5 for each.
        gfx.scaleX = gfx.scaleY;
    }
    gfx.takesMouse = false;
    // A copy of somebody keeps the side that it shows.
    if (const std::string side = gfx.get_Label(); side.empty())
        gfx.stop_At(1);
    else
        gfx.stop_At(side);
    myParent->get_Add_Effect_Here_Graphic().add_Child(gfx);
}

void effects_simple_ani::run() {
    if (removed)
        return;
    if (effectGfx)
        run_Graphic(*effectGfx);
    // A jump that has just finished ends the tree in run_Graphic, and its children must not run
    // after that.
    if (!removed)
        effects::run();
}

void effects_simple_ani::run_Graphic(clip& gfx) {
    if (rotateMe) {
        // The first turn comes in the third update and then one in every second, since step goes
        // on from 1 after a turn. A rotating clip neither jumps nor advances its frames.
        if (step == 2) {
            rotate_Me();
            step = 0;
        }
        ++step;
        return;
    }
    if (jump) {
        if (jumpSpeed == finalJumpSpeed) {
            remove_Me();
            return;
        }
        gfx.y += jumpSpeed;
        constexpr int pull = 5;
        jumpSpeed += pull;
    }
    // A clip that does not loop stays on its last frame until the effect ends.
    if (loopGfx || gfx.get_Frame() < gfx.get_Total_Frames())
        gfx.step();
}

void effects_simple_ani::rotate_Me() {
    static constexpr const char* clockwise[] = {"left", "back", "right", "front"};
    const auto* const now = std::ranges::find(clockwise, originalDir);
    // The remainder closes the circle: front is at 3, and (3 + 1) % 4 leads to left at 0.
    originalDir = clockwise[(now - clockwise + 1) % 4];
    effectGfx->stop_At(originalDir);
}

void effects_simple_ani::reset_Gfx() {
    if (effectGfx)
        effectGfx->stop_At(1);
}

void effects_simple_ani::do_At_Remove() {
    critter& faded = get_Faded();
    // The picture is shown fully again unless another effect holds the lock. The holder gives the
    // lock back here.
    if (clip* picture = faded.get_Ref_Graphic(); !faded.lockAlpha || lockAccess) {
        if (picture)
            picture->alpha = 1;
        if (lockAccess)
            faded.lockAlpha = false;
    }
    if (effectGfx && effectGfx->get_Holder())
        effectGfx->get_Holder()->remove_Child(*effectGfx);
}

std::unique_ptr<effects_wTimer> new_Clip_Timer(critter& host, std::unique_ptr<clip> picture, std::string_view key) {
    // Read before the clip is moved away in the next statement.
    const int frames = picture->get_Total_Frames();
    return new_Timer(host, frames, std::make_unique<effects_simple_ani>(host, std::move(picture), false), key);
}

std::unique_ptr<effects_wTimer> new_Hit_Effect(critter& host, std::string_view key) {
    return new_Clip_Timer(host, new_Clip("gfx_hit"), key);
}

std::unique_ptr<effects_wTimer> new_Timer(critter& host, int updates, std::unique_ptr<effects> held,
                                          std::string_view key) {
    auto timer = std::make_unique<effects_wTimer>(host, updates);
    timer->myType = key;
    // Without a held effect the timer is a mere mark that lasts for a time, as begin_Sparing uses
    // it.
    if (held)
        timer->add_Stacking_Effect(std::move(held));
    return timer;
}

bool begin_Sparing(critter& who, mark_key key, int updates) {
    if (who.find_Effect<effects_wTimer>(key))
        return false;
    // Asking and marking happen in one call: whoever gets true may act, and further calls with
    // this key get false until the timer ends.
    who.add_Effect(new_Timer(who, updates, nullptr, key));
    return true;
}

std::unique_ptr<effects_wTimer> new_Tint(critter& host, int updates, rgb colour, double strength) {
    return new_Timer(host, updates, std::make_unique<effects_Color_Change>(host, colour, strength, false));
}

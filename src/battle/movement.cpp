/*
 * Effects that move, turn, scale, hide or light up a critter's picture, or carry the critter
 * itself along a path. They start in init, those that move or run out take a step in each run, and
 * do_At_Remove restores the look. Movers of the picture add to its place and keep the sum in their
 * own field, so that several can overlap and each subtracts just its share. The lying eight
 * instead sets the critter's own place outright in each update.
 */
#include "battle/movement.h"

#include "battle/attack.h"
#include "battle/critter.h"
#include "battle/spot.h"
#include "records/profile_critter.h"

#include <cmath>

namespace {
/// Moves the picture inside its critter. Whoever does so remembers how far, and takes just that back.
void move_Picture(critter& who, double right, double down) {
    if (clip* picture = who.get_Ref_Graphic()) {
        picture->x += right;
        picture->y += down;
    }
}

std::string get_Opposite(const std::string& dir) {
    if (dir == "left")
        return "right";
    if (dir == "right")
        return "left";
    return dir == "front" ? "back" : "front";
}
} // namespace

void add_In_Own_Size(clip& carrier, clip& rider) {
    // The carrier's scale also acts on whatever hangs in it, so it is divided out beforehand: a
    // rider of scale 1 in a carrier of scale 2 gets 0.5 and still appears at 1. The carrier's
    // scale must not be 0.
    rider.scaleX /= carrier.scaleX;
    rider.scaleY /= carrier.scaleY;
    carrier.add_Child(rider);
}

effects_Jump::effects_Jump(critter& host, int speed, int counterEnd, int boost)
    : effect_kind(host), jumpSpeed(speed), jumpCounterEnd(counterEnd), initialBoost(boost) {}

void effects_Jump::move(double up) {
    moved += up;
    move_Picture(critterParent, 0, -up);
}

void effects_Jump::init() {
    // A boost of -1 stands for the jump speed. With speed 10 and counter end 2 the picture goes up
    // by 10 here, two runs only count, the third takes it down by 10, and so on in turn.
    move(initialBoost == -1 ? jumpSpeed : initialBoost);
    jumpSpeed = -jumpSpeed;
    effects::init();
}

void effects_Jump::run() {
    if (jumpCounter == jumpCounterEnd) {
        move(jumpSpeed);
        jumpSpeed = -jumpSpeed;
        jumpCounter = 0;
    } else {
        ++jumpCounter;
    }
    effects::run();
}

void effects_Jump::do_At_Remove() {
    move(-moved);
}

effects_High_Jump::effects_High_Jump(critter& host, int speed, std::unique_ptr<clip> rider)
    : effect_kind(host), jumpSpeed(speed), originalJumpSpeed(speed), addGfx(std::move(rider)) {}

effects_High_Jump::~effects_High_Jump() = default;

void effects_High_Jump::init() {
    jumpSpeed = -jumpSpeed;
    if (clip* picture = critterParent.get_Ref_Graphic(); picture && addGfx)
        add_In_Own_Size(*picture, *addGfx);
    effects::init();
}

void effects_High_Jump::run() {
    // The speed climbs from minus to plus its first value in steps of 5 and is compared for
    // equality, so it has to start as a multiple of 5, not below 0. From 20 the moves are -20,
    // -15, -10, -5, 0, 5, 10 and 15; the ninth run ends the jump. That leaves the picture 20 too
    // high, which do_At_Remove takes back.
    if (jumpSpeed == originalJumpSpeed) {
        remove_Me();
        return;
    }
    moved += jumpSpeed;
    move_Picture(critterParent, 0, jumpSpeed);
    jumpSpeed += 5;
    effects::run();
}

void effects_High_Jump::do_At_Remove() {
    move_Picture(critterParent, 0, -moved);
    // The rider is asked for its holder, since the critter's picture may have been replaced since
    // init.
    if (addGfx && addGfx->get_Holder())
        addGfx->get_Holder()->remove_Child(*addGfx);
}

effects_Infinity_Movement::effects_Infinity_Movement(critter& host) : effect_kind(host) {}

void effects_Infinity_Movement::init() {
    originPoint = {critterParent.x, critterParent.y};
    time = 0;
    effects::init();
}

point effects_Infinity_Movement::get_Middle() const {
    const spot* place = critterParent.currentSpot;
    return place ? point{place->gfx.x, place->gfx.y} : originPoint;
}

void effects_Infinity_Movement::run() {
    if (!critterParent.inPlay)
        return;
    const point middle = get_Middle();
    // The size shrinks towards the crossing: at time 0 it is 200 / 2 = 100, the far right; at a
    // quarter turn it is 200 / 4 = 50, but both offsets are 0 there, the middle. At 0.1 per update
    // a full round takes about 63 updates.
    const double size = 100 * 2 / (3 - std::cos(2 * time));
    critterParent.x = middle.x + size * std::cos(time);
    critterParent.y = middle.y + size * std::sin(2 * time) / 2;
    time += 0.1;
    effects::run();
}

void effects_Infinity_Movement::do_At_Remove() {
    // Whoever has left the field stays far outside of it.
    if (!critterParent.visible)
        return;
    const point middle = get_Middle();
    critterParent.x = middle.x;
    critterParent.y = middle.y;
}

effects_Quick_Shake::effects_Quick_Shake(critter& host, int end, double shakeSpeed, bool upAndDown, bool turns)
    : effect_kind(host), speed(shakeSpeed), endStep(end), vertical(upAndDown), oppositeDir(turns) {}

void effects_Quick_Shake::move() {
    // The direction flips after each move, so an even number of moves cancels out and an odd one
    // leaves a remainder for do_At_Remove.
    moved += speed;
    move_Picture(critterParent, vertical ? 0 : speed, vertical ? speed : 0);
    speed = -speed;
}

void effects_Quick_Shake::init() {
    move();
    if (clip* picture = critterParent.get_Ref_Graphic(); picture && oppositeDir) {
        // Only the picture turns, the critter's dir stays. If oldDir remains empty, the end does
        // not touch the direction.
        oldDir = critterParent.dir;
        picture->play_From(get_Opposite(oldDir));
    }
    effects::init();
}

void effects_Quick_Shake::run() {
    if (step == endStep) {
        remove_Me();
        return;
    }
    move();
    ++step;
    effects::run();
}

void effects_Quick_Shake::do_At_Remove() {
    if (clip* picture = critterParent.get_Ref_Graphic(); picture && !oldDir.empty())
        picture->play_From(oldDir);
    move_Picture(critterParent, vertical ? 0 : -moved, vertical ? -moved : 0);
}

effects_scale_critter::effects_scale_critter(critter& host, double scale, int end)
    : effect_kind(host), newScale(scale), endStep(end) {}

void effects_scale_critter::init() {
    if (clip* picture = critterParent.get_Ref_Graphic()) {
        // Multiplied, not set, so that effects of 2 and 1.5 together give 3 and may end in either
        // order. The factor must not be 0, as the end divides by it.
        picture->scaleX *= newScale;
        picture->scaleY *= newScale;
    }
    effects::init();
}

void effects_scale_critter::run() {
    if (step == endStep) {
        remove_Me();
        return;
    }
    ++step;
    effects::run();
}

void effects_scale_critter::do_At_Remove() {
    // A new picture has taken the size over from the old one.
    if (clip* picture = critterParent.get_Ref_Graphic()) {
        picture->scaleX /= newScale;
        picture->scaleY /= newScale;
    }
}

effects_hide_critter::effects_hide_critter(critter& host) : effect_kind(host) {}

void effects_hide_critter::show(bool shown) {
    if (critterParent.myGfx)
        critterParent.myGfx->alpha = shown ? 1 : 0;
    // The bars come back only for a critter whose profile allows them.
    const bool bars = shown && !critterParent.myProfile.noLifeBar;
    if (critterParent.critterStats)
        critterParent.critterStats->visible = bars;
    if (critterParent.lifeBar)
        critterParent.lifeBar->visible = bars;
}

void effects_hide_critter::init() {
    show(false);
    ++critterParent.disabled;
    effects::init();
}

void effects_hide_critter::run() {
    effects::run();
    // Repeated in each update, since something else may have brought the picture or the bars back.
    // After the removal it would undo what do_At_Remove has shown.
    if (!removed)
        show(false);
}

void effects_hide_critter::do_At_Remove() {
    show(true);
    --critterParent.disabled;
}

effects_Glow::effects_Glow(critter& host, rgb colour) : effect_kind(host), whichColor(colour) {}

void effects_Glow::init() {
    // The effect's own address is the key, so its end takes away no other effect's light.
    critterParent.add_Filter(this, {whichColor, 22, 1});
    effects::init();
}

void effects_Glow::do_At_Remove() {
    critterParent.remove_Filter(this);
}

effects_drop_candy::effects_drop_candy(critter& host) : effect_kind(host) {}

void effects_drop_candy::init() {
    effects::init();
    ++critterParent.myProfile.dropCandy;
    add_Stacking_Effect(std::make_unique<effects_simple_ani>(critterParent, new_Clip("do_drop_candy"), false));
}

void effects_drop_candy::do_At_Remove() {
    --critterParent.myProfile.dropCandy;
}

// This effect and the next add no behaviour of their own; that the critter has them is all they
// tell.
effects_TurnedAround::effects_TurnedAround(critter& host) : effect_kind(host) {}

effects_fake_out::effects_fake_out(critter& host) : effect_kind(host) {}

/*
 * Turns what a row says about looks into clips and effects. The methods of the attack choose which
 * part of the row applies, the cast, the hit or the stage, and most of them leave the rest to
 * `new_Show`, which builds the effect for each form. Pictures are made afresh each time and handed
 * to the effect that shows them. A null result means that there is nothing to show, and callers
 * have to reckon with it.
 */
#include "attacks/row_attack.h"
#include "battle/critter.h"
#include "battle/effects.h"
#include "battle/flight.h"
#include "battle/movement.h"
#include "battle/stages.h"
#include "catalogue/utilities.h"

// Without the graphic utility an empty clip stands in, so there is still something to scale and to
// show.
std::unique_ptr<clip> new_Copy(const critter& who, const std::string& facing) {
    std::unique_ptr<clip> made =
        utilities::GRAPHIC_UTILITY ? utilities::GRAPHIC_UTILITY->get_Critter_Graphic(who) : std::make_unique<clip>();
    if (who.myGfx) {
        made->scaleX = who.myGfx->scaleX;
        made->scaleY = who.myGfx->scaleY;
    }
    // With no facing named, the copy stays as it was made.
    if (!facing.empty())
        made->play_From(facing);
    return made;
}

// The shown size comes on top of the scale already copied: a scale of 2 shown at 0.5 gives 1.
// Projectiles made from such a copy set `dontScale`.
std::unique_ptr<clip> new_Flying_Copy(const critter& who, const std::string& facing) {
    std::unique_ptr<clip> made = new_Copy(who, facing);
    const double size = get_Shown_Size(who);
    made->scaleX *= size;
    made->scaleY *= size;
    return made;
}

std::unique_ptr<clip> row_attack::new_Picture(std::string_view name, const char* role, double scale) const {
    // An empty name and "own" mean the same here, but some callers test for an empty one first and
    // treat the two differently.
    std::unique_ptr<clip> made = new_Clip(name.empty() || name == "own" ? get_Clip_Name(role) : std::string(name));
    made->scaleX = made->scaleY = scale;
    return made;
}

std::unique_ptr<clip> new_Own_Clip(const attack& of, const char* role) {
    return get_Row_Attack(of).new_Picture("own", role);
}

// The clip goes round only when `struck` leaves the name empty. With "own" the picture is the
// same, but it plays once.
std::unique_ptr<effects_simple_ani> new_Worn(critter& who, const attack& of, const char* role) {
    const row_attack& with = get_Row_Attack(of);
    const char* const named = with.row.struck.clip;
    return std::make_unique<effects_simple_ani>(who, with.new_Picture(named, role), !*named);
}

// The copy is made when the projectile asks for it, with the facing that the runner has then. The
// runner is held by reference and has to outlast the dash.
std::unique_ptr<effects_projectile> new_Dash(critter& target, critter& runner, row_attack& by, int damage, int speed) {
    auto dash = std::make_unique<effects_projectile>(
        target, runner, by, damage, [&runner] { return new_Flying_Copy(runner, runner.dir); }, speed);
    dash->dontScale = true;
    dash->alphaAmount = 0.2;
    return dash;
}

namespace {
// Stands in where a row names no frames for a tint, and is how long the colour of a shake stays.
constexpr int tintUpdates = 18;
constexpr int spinUpdates = 18;

// The clip beside the spinning copy sets how long it all lasts, so its frames are counted before
// it is moved away. Without one, `spinUpdates` does.
std::unique_ptr<effects> new_Spin(critter& who, std::unique_ptr<clip> beside, const std::string& firstSide) {
    auto turning = std::make_unique<effects_simple_ani>(who, new_Copy(who, firstSide), true, 0.2);
    turning->rotateMe = true;
    turning->originalDir = who.dir;
    turning->dontScale = true;
    auto timer = new_Timer(who, beside ? beside->get_Total_Frames() : spinUpdates, std::move(turning));
    if (beside)
        timer->add_Stacking_Effect(std::make_unique<effects_simple_ani>(who, std::move(beside), false, 0.2));
    return timer;
}

/// The user leaps as a copy of itself and cracks the ground where it lands.
std::unique_ptr<effects> new_Leap(critter& who, std::unique_ptr<clip> crack) {
    auto leaping = std::make_unique<effects_simple_ani>(who, new_Copy(who, who.dir), true, 0.2);
    leaping->jump = true;
    leaping->dontScale = true;
    // As an end effect the crack starts only when the leap is over.
    leaping->add_End_Effect(new_Clip_Timer(who, std::move(crack)));
    return leaping;
}

/// How far what was drawn for the front is turned.
double get_Turn(const std::string& facing) {
    // Any facing not named here, "front" among them, leaves the picture unturned.
    return facing == "left" ? 90 : facing == "back" ? 180 : facing == "right" ? 270 : 0;
}

void add_Tint(effects& to, critter& who, const show& what) {
    // A strength of 0 means that the row wants no tint.
    if (what.strength > 0)
        to.add_Stacking_Effect(std::make_unique<effects_Color_Change>(who, what.colour, what.strength, false));
}

std::unique_ptr<effects> show_Clip(const row_attack& with, const show& what, critter& who, const char* role) {
    std::unique_ptr<clip> picture = with.new_Picture(what.clip, role, what.scale);
    // Goes by the user's facing even when the clip is shown on somebody else, so it points the way
    // the attack goes.
    picture->rotation = what.turned ? get_Turn(with.myParent->dir) : 0;
    std::unique_ptr<effects_wTimer> timer = new_Clip_Timer(who, std::move(picture));
    // Frames named by the row replace the length that the timer took from the clip.
    if (what.frames > 0)
        timer->stepEndTime = what.frames;
    add_Tint(*timer, who, what);
    return timer;
}
} // namespace

// Mostly just builds the effect and leaves adding it to the caller. A coloured shake is the
// exception: its tint is put on the critter at once, so calling this twice adds two.
std::unique_ptr<effects> new_Show(const row_attack& with, const show& what, critter& who, const char* role) {
    switch (what.as) {
    case form::none:
        return nullptr;
    case form::clip:
        return show_Clip(with, what, who, role);
    case form::tint:
        return new_Timer(who, what.frames ? what.frames : tintUpdates,
                         std::make_unique<effects_Color_Change>(who, what.colour, what.strength, what.lasting));
    case form::shake:
        // The colour stays longer than the picture shakes.
        if (what.strength > 0)
            who.add_Effect(new_Tint(who, tintUpdates, what.colour, what.strength));
        return std::make_unique<effects_Quick_Shake>(who, what.frames ? what.frames : 1, 6, false, what.away);
    case form::nod:
        return std::make_unique<effects_Quick_Shake>(who, what.frames ? what.frames : 1, -6, true);
    case form::spin:
        // An empty clip means no picture beside the spin, not the attack's own one. `turned` lets
        // the spin start from the critter's present facing.
        return new_Spin(who, *what.clip ? with.new_Picture(what.clip, role) : nullptr, what.turned ? who.dir : "");
    case form::leap: {
        // On the user this is a leap with a crack at the landing, "gfx_crack" unless the row names
        // another. On anybody else it is a high jump, and "user" as the clip sends a copy of the
        // user along.
        if (&who == with.myParent)
            return new_Leap(who, new_Clip(*what.clip ? what.clip : "gfx_crack"));
        const bool together = std::string_view(what.clip) == "user";
        auto jump = std::make_unique<effects_High_Jump>(who, 20, together ? new_Copy(*with.myParent, "back") : nullptr);
        add_Tint(*jump, who, what);
        return jump;
    }
    case form::grow:
        return std::make_unique<effects_scale_critter>(who, what.scale, what.frames);
    }
    return nullptr;
}

std::unique_ptr<effects> row_attack::get_My_Attack_Animation() {
    // Used on itself, an attack that can do nothing shows nothing.
    if (acts_On_Self() && row.on == reach::aimed && row.only_If && !row.only_If(*this, *myParent))
        return nullptr;
    return new_Show(*this, row.cast, *myParent, "cast");
}

std::unique_ptr<effects> row_attack::get_Waiting_Animation() {
    // Shaking, the user asks for another attack. Anything longer would heap up.
    const bool shakes = row.cast.as == form::shake && !myParent->find_Effect<effects_Quick_Shake>();
    // Null for every other form, and while an earlier shake is still running.
    return shakes ? get_My_Attack_Animation() : nullptr;
}

std::unique_ptr<effects> row_attack::get_Target_Hit_Animation(critter& who) {
    return new_Show(*this, row.struck, who, "hit");
}

// The stage decides how strong the tint or how large the clip is; the strength and scale in the
// row are not used. Other forms show nothing.
std::unique_ptr<effects> row_attack::add_Stack_Gfx(effects_stack& stage, critter& who) {
    const show& what = row.stageShow;
    if (what.as == form::tint)
        return std::make_unique<effects_Color_Change>(who, what.colour, stage.get_Gfx_Alpha(), true);
    if (what.as != form::clip)
        return nullptr;
    return std::make_unique<effects_simple_ani>(who, new_Picture(what.clip, "stage", stage.get_Gfx_Scale()), false);
}

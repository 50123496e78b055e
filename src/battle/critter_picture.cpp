/*
 * Builds, shows, hides and swaps what is seen of a critter: its picture, life bar, labels and
 * range circle. set_Graphic makes each part on first use and later only shows it again, while
 * remove_Graphic hides the critter without destroying anything. reset_Graphic exchanges the
 * picture alone and then has the labels fitted to it. update_Life draws the bar and also keeps
 * weakened up to date, which targeting reads.
 */
#include "battle/ability.h"
#include "battle/critter.h"
#include "battle/critter_block.h"
#include "battle/held_item.h"
#include "catalogue/utilities.h"
#include "platform/library.h"
#include "platform/text_field.h"
#include "records/profile_critter.h"

namespace {
/// The life below which a wild critter can be caught.
constexpr double catchableShare = 0.2;

enum life_bar_frame : int { BAR_NORMAL = 1, BAR_CATCHABLE = 3, BAR_NOT_CATCHABLE = 4 };
} // namespace

void critter::set_Graphic() {
    if (!myGfx) {
        myGfx = get_Critter_Graphic(true);
        figure.add_Child_At(*myGfx, 0);
        take_Picture();
    }
    if (!lifeBar)
        init_LifeBar();
    if (!yourRange) {
        yourRange = new_Clip("gfx_range_normal");
        yourRange->stop();
        // Scales the clip to a diameter of twice REACH. With a width of 50 and a REACH of 100 the
        // factor would be 4. A clip without width keeps its scale, as dividing by 0 would spoil
        // it.
        if (const double width = yourRange->get_Width(); width > 0)
            yourRange->scaleX = yourRange->scaleY = 2 * REACH / width;
        yourRange->visible = false;
        add_Child_At(*yourRange, 0);
    }
    myGfx->visible = true;
    lifeBar->visible = !myProfile.noLifeBar;
    visible = true;
    // Added on each showing, so that a critter just put on the stage cannot attack at once.
    myCooldown += 2 * GLOBAL_COOLDOWN;
    totalCooldown += 2 * GLOBAL_COOLDOWN;
    // On its first showing in a stay it has no place yet; the level tells it when it has entered.
    if (entered)
        myAbility->enter_Field(true);
}

void critter::remove_Graphic() {
    // Whoever falls on the bench has been put away before.
    if (inPlay)
        lastPlace = {x, y};
    visible = false;
    x = -1000;
    y = -1000;
    myLevel.tell_Left(*this);
}

std::unique_ptr<clip> critter::get_Critter_Graphic(bool useTransform) {
    const profile_critter& p = myProfile;
    const auto [number, variant] = useTransform ? p.get_Looks() : profile_critter::looks{p.num, p.shiny};
    return utilities::GRAPHIC_UTILITY->get_Graphic_By_Num(number, nullptr, variant, &p);
}

void critter::reset_Graphic(bool useTransform) {
    if (myGfx) {
        const std::size_t depth = figure.get_Depth(*myGfx);
        // What effects do to place, size and transparency goes on.
        const double grown = myGfx->scaleY / (pictureScale * myProfile.myScale);
        std::unique_ptr<clip> made = get_Critter_Graphic(useTransform);
        made->x = myGfx->x;
        made->y = myGfx->y;
        made->alpha = myGfx->alpha;
        made->visible = myGfx->visible;
        figure.remove_Child(*myGfx);
        myGfx = std::move(made);
        figure.add_Child_At(*myGfx, depth);
        take_Picture();
        myGfx->scaleY *= myProfile.myScale * grown;
        myGfx->scaleX = myGfx->scaleY;
        fit_Labels();
    }
    // The panel is brought up to date even if no picture has been made for the stage yet.
    if (myBlock) {
        myBlock->reset_Graphic(useTransform);
        myBlock->update_Gender(useTransform);
    }
}

void critter::take_Picture() {
    body = {};
    // Reads the picture's own scale, so this must run before myScale or an effect is applied to
    // it.
    pictureScale = myGfx->scaleY;
    colour_Picture(*myGfx);
}

// Needs myGfx, whose height places the labels. Both clips are made together, so that whoever finds
// lifeBar may use critterStats as well.
void critter::init_LifeBar() {
    critterStats = new_Clip("ui_critter_stat");
    lifeBar = new_Clip("gfx_life_bar");
    lifeBar->stop();
    add_Child(*lifeBar);
    add_Child(*critterStats);
    set_CritterStats();
    fit_Labels();
}

void critter::look_Catchable() {
    if (!myProfile.canCapture) {
        lifeBar->stop_At(BAR_NOT_CATCHABLE);
    } else if (myProfile.shiny > 0) {
        // A rare variant counts as weakened from the start, before it has lost any life.
        lifeBar->stop_At(BAR_CATCHABLE);
        weakened = true;
    }
}

void critter::fit_Labels() {
    if (!lifeBar)
        return;
    // Leaves 10 between picture and bar: a picture 80 high puts the bar at -50. With a bar 10 high
    // and stats 20 high, the stats go to -65.
    lifeBar->y = -(myGfx->get_Height() / 2 + 10);
    critterStats->y = lifeBar->y - (lifeBar->get_Height() / 2 + critterStats->get_Height() / 2);
    update_Life();
}

void critter::set_CritterStats() {
    if (!critterStats)
        return;
    clip& item = critterStats->get_Clip("hitem");
    const held_item* held = get_Held_Item();
    item.visible = held != nullptr;
    item.stop_At(held && held->dropped ? 2 : 1);

    clip& mark = critterStats->get_Clip("gender");
    // The number is also the frame of the mark; 0 means no gender and hides it.
    const int gender = myProfile.transformed ? myProfile.tgender : myProfile.gender;
    mark.visible = gender != 0;
    if (gender != 0)
        mark.stop_At(gender);

    critterStats->get_Text("lvl").text = myProfile.describe_Level();
    critterStats->visible = !myProfile.noLifeBar;
}

void critter::update_Life() {
    if (!lifeBar)
        return;
    const double share = get_Life_Share();
    lifeBar->scaleX = share;
    // Follows the scaling, because the width depends on it. A bar of 60 at half life is 30 wide
    // and starts at -15, so it stays centred.
    lifeBar->x = -lifeBar->get_Width() / 2;
    if (!myProfile.canCapture)
        return;
    // A share of exactly 0.2 is low enough, 0.21 is not. With 0.999 nearly any loss will do.
    const double threshold = sponsor == "hacked" && !myProfile.yourCritter ? 0.999 : catchableShare;
    if (share <= threshold) {
        lifeBar->stop_At(BAR_CATCHABLE);
        weakened = true;
    } else if (myProfile.shiny == 0 || myProfile.yourCritter) {
        // A rare variant stays catchable however it recovers.
        lifeBar->stop_At(BAR_NORMAL);
        weakened = false;
    }
}

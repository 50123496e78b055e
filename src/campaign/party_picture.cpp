/*
 * Adds the party to the picture of a won level and lets its members hop in one by one. The
 * constructor walks the scene's frames to learn where creatures are drawn already, gives the free
 * places to the party in the order of the critter list, and hangs a hidden shadow and picture for
 * each into the scene. After that, one call of run per tick moves them by a common tick counter.
 * The scene has to stand at its beginning first, since the search starts from there and returns
 * there.
 */
#include "campaign/party_picture.h"

#include "catalogue/constants.h"
#include "catalogue/utilities.h"
#include "painter/critter_clips.h"
#include "platform/library.h"
#include "records/profile_story.h"

#include <algorithm>
#include <array>

namespace {

/// The first friend, young and grown up.
constexpr std::array firstFriend{172, 25};
constexpr double tallest = 76;
constexpr double smallest = 44;
/// Where their feet are; the text begins below.
constexpr double ground = 356;
/// Whoever stands further back leaves them room.
constexpr double depth = 40;
/// Those beside the middle first.
constexpr std::array places{300.0, 500.0, 215.0, 585.0, 130.0, 670.0, 60.0, 735.0};
// With these numbers guest 0 hops in ticks 12 to 20 and guest 1 in ticks 17 to 25, so each sets
// out before the one ahead has landed.
constexpr int firstTick = 12;
constexpr int betweenTwo = 5;
constexpr int hopTicks = 8;

/// 0 for people.
int get_Species(const node& drawn) {
    const auto name = painting::read_Clip_Name(drawn.as_Clip()->get_Art()->name);
    return name ? name->num : 0;
}

struct drawn_creature {
    int species;
    rect body;
};

/// Those in the drawing, where they are whenever the scene rests until its end.
std::vector<drawn_creature> get_Drawn(clip& scene) {
    std::vector<drawn_creature> all;
    const int beginning = scene.get_Frame();
    for (int frame = beginning + 1; frame <= scene.get_Total_Frames(); ++frame) {
        scene.play_From(frame);
        // Only frames on which the clip halts count. A creature present at two rests is listed
        // twice, which changes nothing, as the list is only searched for a match.
        if (scene.is_Playing())
            continue;
        for (const node* child : scene.get_Children()) {
            if (child->is_On_Frame() && child->name.starts_with("critter"))
                all.push_back({get_Species(*child), child->get_Bounds()});
        }
        // Comes after the creatures of this frame are taken in, so the closing picture still
        // counts, but not another scene behind it in the same clip.
        if (const node* end = scene.find("btn_end"); end && end->is_On_Frame())
            break;
    }
    scene.play_From(beginning);
    return all;
}

} // namespace

party_picture::party_picture(clip& scene, const profile_story& story) {
    std::vector<const profile_critter*> party;
    std::ranges::copy_if(story.partyList, std::back_inserter(party), [](const auto* member) { return member; });
    // Compares pointers, not species. A member missing from the list gets the list's size as its
    // age and sorts behind the others.
    const auto get_Age = [&story](const profile_critter* who) {
        return std::ranges::find(story.critterList, who, [](const auto& one) { return one.get(); }) -
               story.critterList.begin();
    };
    std::ranges::sort(party, {}, get_Age);
    const std::vector<drawn_creature> drawn = get_Drawn(scene);
    const auto is_First_Friend = [](int species) {
        return std::ranges::find(firstFriend, species) != firstFriend.end();
    };
    // The first friend is drawn already, grown up even where what it holds keeps it small. Others of its kind are not.
    if (std::ranges::any_of(drawn, is_First_Friend, &drawn_creature::species)) {
        // A sorted home no longer tells who came first, but only a regular one looks like the one drawn.
        const auto first = std::ranges::find_if(
            party, [&](const profile_critter* who) { return is_First_Friend(who->num) && who->shiny == TYPE_NORMAL; });
        if (first != party.end())
            party.erase(first);
    }
    std::vector<double> free;
    // A drawn body blocks a place when its feet are below 316 and the place lies within its width
    // plus 26 on either side. A body from 280 to 340 blocks 254 to 366, so 300 is lost and 215
    // stays free.
    std::ranges::copy_if(places, std::back_inserter(free), [&drawn](double x) {
        return std::ranges::none_of(drawn, [x](const drawn_creature& one) {
            return one.body.y + one.body.height > ground - depth && x > one.body.x - 26 &&
                   x < one.body.x + one.body.width + 26;
        });
    });

    // Behind the text and its buttons.
    const auto& all = scene.get_Children();
    const auto lastDrawn =
        std::find_if(all.rbegin(), all.rend(), [](const node* child) { return child->name.starts_with("critter"); });
    // Counting back from the reverse end gives the index after the last drawn creature: 3 if it is
    // child 2, and 0 if there is none.
    auto place = static_cast<std::size_t>(all.rend() - lastDrawn);
    // Whoever is left when the free places run out gets no picture.
    for (std::size_t i = 0; i < std::min(party.size(), free.size()); ++i) {
        const profile_critter& who = *party[i];
        guest& one = guests.emplace_back();
        one.species = who.num;
        one.picture =
            utilities::GRAPHIC_UTILITY->get_UI_Critter_Graphic(tallest, tallest, who.num, who.shiny, false, &who);
        // Small ones grow, and nobody shrinks: a height of 22 gives 2, one of 60 gives 1. The
        // inner limit keeps an empty picture from dividing by zero.
        const double growth = std::max(1.0, smallest / std::max(1.0, one.picture->get_Height()));
        one.picture->scaleX *= growth;
        one.picture->scaleY *= growth;
        one.picture->x = free[i];
        const rect body = one.picture->get_Bounds();
        // The y at which the lower edge of the scaled bounds lies on the ground line, wherever the
        // clip has its origin.
        one.ground = one.picture->y + ground - (body.y + body.height);
        one.shadow = new_Clip("gfx_critter_shadow");
        one.shadow->x = free[i];
        one.shadow->y = ground - 3;
        one.shadow->scaleX = one.shadow->scaleY = body.width / std::max(1.0, one.shadow->get_Width());
        one.picture->visible = one.shadow->visible = false;
        // The shadow goes in first, so that it lies under its own picture.
        scene.add_Child_At(*one.shadow, place++);
        scene.add_Child_At(*one.picture, place++);
    }
}

int party_picture::run() {
    for (std::size_t i = 0; i < guests.size(); ++i) {
        const int step = tick - firstTick - betweenTwo * static_cast<int>(i);
        if (step < 0 || step > hopTicks)
            continue;
        const guest& one = guests[i];
        const double way = 1.0 * step / hopTicks;
        one.picture->visible = one.shadow->visible = true;
        // Fully opaque from step 3 of 8. The height is a parabola: 0 at steps 0 and 8, and 46 at
        // step 4, so the last step leaves the guest on its ground.
        one.picture->alpha = std::min(1.0, 3 * way);
        one.picture->y = one.ground - 46 * 4 * way * (1 - way);
    }
    // Zero in just one tick: with three guests at 12 + 10 + 8 = 30. Without guests it would still
    // pass zero, hence the test for empty.
    const int over = tick++ - firstTick - betweenTwo * (static_cast<int>(guests.size()) - 1) - hopTicks;
    return over == 0 && !guests.empty() ? guests.back().species : 0;
}

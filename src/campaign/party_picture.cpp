#include "campaign/party_picture.h"

#include "catalogue/utilities.h"
#include "platform/library.h"
#include "records/profile_story.h"

#include <algorithm>
#include <array>

namespace {

constexpr int firstFriend = 172;
constexpr double tallest = 76;
constexpr double smallest = 44;
/// Where their feet are; the text begins below.
constexpr double ground = 356;
/// Those beside the middle first.
constexpr std::array places{300.0, 500.0, 215.0, 585.0, 130.0, 670.0, 60.0, 735.0};
constexpr int firstTick = 12;
constexpr int betweenTwo = 5;
constexpr int hopTicks = 8;

/// True when one of the creatures in the drawing stands there.
bool is_Taken(const clip& scene, double x) {
    return std::ranges::any_of(scene.get_Children(), [x](const node* child) {
        const rect body = child->get_Bounds();
        return child->name.starts_with("critter") && x > body.x - 26 && x < body.x + body.width + 26;
    });
}

} // namespace

party_picture::party_picture(clip& scene, const profile_story& story) {
    std::vector<const profile_critter*> party;
    for (const profile_critter* member : story.partyList) {
        if (member && member->num != firstFriend)
            party.push_back(member);
    }
    const auto get_Age = [&story](const profile_critter* who) {
        return std::ranges::find(story.critterList, who, [](const auto& one) { return one.get(); }) -
               story.critterList.begin();
    };
    std::ranges::sort(party, {}, get_Age);
    std::vector<double> free;
    std::ranges::copy_if(places, std::back_inserter(free), [&scene](double x) { return !is_Taken(scene, x); });

    // Behind the text and its buttons.
    const auto& drawn = scene.get_Children();
    const auto lastDrawn = std::find_if(drawn.rbegin(), drawn.rend(),
                                        [](const node* child) { return child->name.starts_with("critter"); });
    auto depth = static_cast<std::size_t>(drawn.rend() - lastDrawn);
    for (std::size_t i = 0; i < std::min(party.size(), free.size()); ++i) {
        const profile_critter& who = *party[i];
        guest& one = guests.emplace_back();
        one.species = who.num;
        one.picture =
            utilities::GRAPHIC_UTILITY->get_UI_Critter_Graphic(tallest, tallest, who.num, who.shiny, false, &who);
        const double growth = std::max(1.0, smallest / std::max(1.0, one.picture->get_Height()));
        one.picture->scaleX *= growth;
        one.picture->scaleY *= growth;
        one.picture->x = free[i];
        const rect body = one.picture->get_Bounds();
        one.ground = one.picture->y + ground - (body.y + body.height);
        one.shadow = new_Clip("gfx_critter_shadow");
        one.shadow->x = free[i];
        one.shadow->y = ground - 3;
        one.shadow->scaleX = one.shadow->scaleY = body.width / std::max(1.0, one.shadow->get_Width());
        one.picture->visible = one.shadow->visible = false;
        scene.add_Child_At(*one.shadow, depth++);
        scene.add_Child_At(*one.picture, depth++);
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
        one.picture->alpha = std::min(1.0, 3 * way);
        one.picture->y = one.ground - 46 * 4 * way * (1 - way);
    }
    const int over = tick++ - firstTick - betweenTwo * (static_cast<int>(guests.size()) - 1) - hopTicks;
    return over == 0 && !guests.empty() ? guests.back().species : 0;
}

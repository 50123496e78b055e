#include "level/level_looks.h"

#include "battle/candy.h"
#include "battle/critter_tower.h"
#include "level/critter_block.h"
#include "level/critter_drag.h"
#include "level/screen_level.h"
#include "platform/library.h"
#include "platform/text_field.h"
#include "records/profile_critter.h"
#include "shell/messages.h"

#include <algorithm>
#include <cmath>

namespace {
/// A stolen sweet hops onto the thief's back.
constexpr int hopTicks = 8;
constexpr double hopHeight = 24;

/// Where a thief carries what it took: behind its head, so that the face is seen. Seen from its middle.
point get_Back(const critter& thief) {
    const clip& figure = thief.figure;
    const double wide = thief.myGfx->get_Width() * std::abs(figure.scaleX);
    const double high = thief.myGfx->get_Height() * figure.scaleY;
    const double side = thief.dir == "left" ? 0.3 : thief.dir == "right" ? -0.3 : 0;
    return {side * wide, figure.y - (side != 0 ? 0.35 : 0.45) * high};
}
} // namespace

level_looks::level_looks(screen_Level& screen) : level(screen), map(*screen.get_BG()) {
    for (clip* layer : {&signs, &names, &front, &above})
        layer->takesMouse = false;
    level.add_Child(front);
    level.add_Child(above);
}

level_looks::~level_looks() = default;

void level_looks::follow_Map() {
    above.x = map.x;
    above.y = map.y;
    above.scaleX = above.scaleY = map.scaleX;
}

void level_looks::run(const hand& now) {
    ++tick;
    follow_Map();
    raise_Dropped_Candies();
    // Whatever has come onto the map since lies on top of it.
    if (map.get_Children().back() != &names) {
        map.add_Child(signs);
        map.add_Child(names);
    }
    watch_Critters(now);
    share_Room();
    show_Hidden(now.drag != nullptr);
    watch_Candies();
    watch_Wave();
    for (const critter_Tower* who : level.myBattle.get_Tower_List())
        get_Block(who)->run_Looks();
    show_Spots(now.meant);
    run_Passing();
    if (now.drag)
        now.drag->show_At(map.scaleX);
}

void level_looks::watch_Critters(const hand& now) {
    const critter_looks::scene scene{map, level.get_Speed(), now.pointer, now.lifted};
    shown.clear();
    level.myBattle.fill_Everybody_List(everybody);
    for (critter* who : everybody) {
        if (!who->is_There() || !who->lifeBar)
            continue;
        std::unique_ptr<critter_looks>& looks = known[who];
        if (!looks)
            looks = std::make_unique<critter_looks>(*who, signs, names, above);
        looks->seen = tick;
        if (!looks->run(scene))
            continue;
        // In its place at once: sorting them all afterwards would ask for memory in every tick.
        shown.insert(std::ranges::upper_bound(shown, looks->rank, {}, &critter_looks::rank), looks.get());
        if (looks->has_Grown()) {
            auto ring = new_Clip("gfx_level_up");
            constexpr double drawn = 36;
            ring->scaleX = ring->scaleY = looks->get_Radius() / drawn;
            play_Once(std::move(ring), who->figure);
        }
    }
    std::erase_if(known, [this](const auto& one) {
        const critter_looks& looks = *one.second;
        if (looks.seen == tick)
            return false;
        if (!looks.who.alive || looks.who.myProfile.yourCritter)
            show_Farewell(looks);
        return true;
    });
}

// The most important ones come first in `shown`, and in each step they choose first.
void level_looks::share_Room() {
    faces.clear();
    taken.clear();
    for (const critter_looks* one : shown)
        faces.add(one->face, one);
    // A sweet that lies there is looked for just as much.
    for (const candy* sweet : level.myBattle.get_Candy_List()) {
        if (!sweet->taken)
            faces.add(sweet->gfx.get_Stage_Bounds(), sweet);
    }
    give_Pins();
    give_Bars();
    give_Labels();
    for (critter_looks* one : shown)
        one->show_Signs();
}

bool level_looks::take(const critter_looks& who, const rect& wanted, bool overFaces) {
    if (wanted.empty() || taken.is_Taken(wanted, &who) || (!overFaces && faces.is_Taken(wanted, &who)))
        return false;
    taken.add(wanted, &who);
    return true;
}

void level_looks::give_Pins() {
    // A heap of them wears a few signs, not a heap of signs.
    for (critter_looks* one : shown) {
        if (!one->catchBox.empty())
            one->has.sign = take(*one, one->catchBox, true);
    }
    // Thieves are few, and always shown.
    for (const critter_looks* one : shown)
        taken.add(one->thiefBox, one);
}

void level_looks::give_Bars() {
    for (critter_looks* one : shown) {
        // In a heap of catchable ones the bar goes with the sign.
        const bool keeps = one->rank == regard::catchable ? one->has.sign : one->rank <= regard::boss;
        if (keeps)
            taken.add(one->barBox, one);
        // A nearly full bar says little: it never lies on a face.
        one->has.bar = keeps || (one->rank > regard::boss && take(*one, one->barBox, one->rank != regard::healthy));
    }
}

void level_looks::give_Labels() {
    labelled.clear();
    for (critter_looks* one : shown) {
        // Where a pin stands, no label does.
        const bool isFree = one->catchBox.empty() && one->thiefBox.empty();
        const bool keeps = isFree && one->rank == regard::pointed_At;
        if (keeps)
            taken.add(one->labelBox, one);
        // A heap of thieves has one label.
        const bool isFoe = one->rank > regard::ours;
        one->has.label =
            keeps || (isFree && !(isFoe && labelled.is_Taken(one->body, one)) && take(*one, one->labelBox, false));
        if (one->has.label && isFoe)
            labelled.add(one->body, one);
    }
}

void level_looks::show_Hidden(bool hasCritterInHand) {
    for (critter_looks* one : shown) {
        if (!one->who.myProfile.yourCritter)
            continue;
        one->show_Rim(std::ranges::count_if(shown, [&](const critter_looks* other) {
                          return !other->who.myProfile.yourCritter && other->body.overlaps(one->body);
                      }) > 1);
        // Nobody of ours hides a thief or a catch, nor a spot while somebody is to be placed.
        const bool hides = hasCritterInHand || std::ranges::any_of(shown, [&](const critter_looks* other) {
                               return (other->who.myCandy || other->who.weakened) &&
                                      !other->who.myProfile.yourCritter && other->who.y < one->who.y &&
                                      other->face.overlaps(one->body);
                           });
        if (alone)
            one->fade_To(alone == &one->who ? 1 : 0.2, true);
        else
            one->fade_To(hides ? 0.5 : 1, false);
    }
}

/// What a thief has dropped on its way is looked for: nobody hides it.
void level_looks::raise_Dropped_Candies() {
    const std::vector<candy*>& all = level.myBattle.get_Candy_List();
    sweets.resize(all.size());
    for (std::size_t i = 0; i < all.size(); ++i) {
        sweets[i].isDropped = !all[i]->taken && !all[i]->captured && (sweets[i].isDropped || sweets[i].taken);
        if (sweets[i].isDropped)
            map.add_Child(all[i]->gfx);
    }
}

void level_looks::watch_Candies() {
    const std::vector<candy*>& all = level.myBattle.get_Candy_List();
    bool isStolen = false;
    bool isLost = false;
    for (std::size_t i = 0; i < all.size(); ++i) {
        clip& gfx = all[i]->gfx;
        sweet& was = sweets[i];
        isStolen = isStolen || (all[i]->taken && !was.taken);
        // What a friend brings home is safe.
        isLost = isLost || (all[i]->captured && !was.captured && !was.isInGoodHands);
        was.taken = all[i]->taken;
        was.captured = all[i]->captured;
        const auto* thief = was.taken && !was.captured ? dynamic_cast<const critter*>(gfx.get_Holder()) : nullptr;
        was.isInGoodHands = thief && !level.myBattle.is_Enemy(*thief);
        if (!thief) {
            was.place = {gfx.x, gfx.y};
            was.age = 0;
            continue;
        }
        const double way = std::min(1.0, 1.0 * was.age++ / hopTicks);
        const point back = get_Back(*thief);
        gfx.x = (was.place.x - thief->x) * (1 - way) + back.x * way;
        gfx.y = (was.place.y - thief->y) * (1 - way) + back.y * way - hopHeight * 4 * way * (1 - way);
    }
    if (isLost) {
        play_Once(new_Clip("gfx_candy_lost"), front);
        play_Sound(level, "candyLostSound", "levelEffect", SOUND_EFFECT_TYPE);
    } else if (isStolen) {
        play_Sound(level, "candyTakenSound", "levelEffect", SOUND_EFFECT_TYPE);
    }
}

void level_looks::watch_Wave() {
    text_field& shown = level.get_UI()->get_Text("waveInfo");
    clip& plate = level.get_UI()->get_Clip("wavePlate");
    ++sinceWave;
    if (shown.text != wave) {
        wave = shown.text;
        sinceWave = 0;
    }
    constexpr int jumps = 8;
    const double size = sinceWave < jumps ? 1.15 - 0.15 * sinceWave / jumps : 1;
    plate.scaleX = plate.scaleY = shown.scaleX = shown.scaleY = size;
    shown.x = plate.x * (1 - size);
    shown.y = plate.y * (1 - size);
}

void level_looks::show_Farewell(const critter_looks& who) {
    // Who is well goes home.
    auto parting = new_Clip(who.who.alive ? "gfx_go_home" : "gfx_farewell");
    parting->get_Clip("actual").add_Child(who.make_Copy());
    if (!who.who.alive)
        parting->colour = {0xFFFFFF, 0.85};
    play_Once(std::move(parting), map, who.get_Foot());
}

void level_looks::show_Spots(const spot* meant) {
    clip* marks = map.find_Clip("hl_spot");
    if (!marks || !marks->visible)
        return;
    for (const auto& one : level.myBattle.get_Spot_List()) {
        clip* mark = marks->find_Clip("mark_" + std::to_string(one->get_Spot_Number()));
        if (!mark)
            continue;
        // The one that would take it rises towards the hand.
        const double goal = one.get() == meant ? 1.35 : 1;
        const double size = mark->scaleX + (goal - mark->scaleX) * 0.4;
        mark->scaleX = mark->scaleY = size;
        // The drawing lies round the origin of the map.
        mark->x = one->gfx.x * (1 - size);
        mark->y = one->gfx.y * (1 - size);
    }
}

void level_looks::play_Once(std::unique_ptr<clip> what, clip& layer, point at) {
    what->x = at.x;
    what->y = at.y;
    what->takesMouse = false;
    layer.add_Child(*what);
    passing.push_back(std::move(what));
}

void level_looks::run_Passing() {
    // It pales in two steps: each colour costs a picture.
    for (const auto& one : passing)
        if (one->get_Frame() == 3 && one->colour.strength > 0)
            one->colour.strength = 0.35;
    std::erase_if(passing, [](const auto& one) { return one->get_Frame() == one->get_Total_Frames(); });
}

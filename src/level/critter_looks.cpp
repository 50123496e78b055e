#include "level/critter_looks.h"

#include "battle/attack.h"
#include "battle/candy.h"
#include "battle/conditions.h"
#include "battle/critter.h"
#include "catalogue/constants.h"
#include "platform/library.h"
#include "platform/stage.h"
#include "records/profile_critter.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <string_view>
#include <utility>

namespace {

// In pixels of the screen.
constexpr double smallestPicture = 36;
constexpr double smallestBoss = 54;
constexpr double narrowestBar = 20;
constexpr double widestBar = 36;
constexpr double widestBossBar = 64;
constexpr double barHeight = 6;
constexpr point labelSize{50, 13};
/// Below the plates at the top.
constexpr double highestSign = 46;
/// What conditions and raised or lowered values have each, and their size beside that of their drawings.
constexpr point markSize{30, 14};
constexpr double markScale = 0.8;
/// Raised and lowered values are a little closer together: five of them fit between two stumps.
constexpr double stageStep = 12;
constexpr double furthestOut = 36;
constexpr point nameSize{80, 18};
constexpr point speechSize{182, 60};
/// How far the drawing of a name hangs under its own middle. What a boss says ends as low.
constexpr double nameHangs = 32;
/// What a pin takes above the bar.
constexpr double pinHeight = 38;

// In pixels of the map.
/// What a party critter has to itself without covering spots and roads.
constexpr double roomOfSpot = 60;
constexpr double halfStump = 28;
/// How far the feet stand below the middle of the spot, and how far they are brought there.
constexpr double footOnSpot = 12;
constexpr double highestLift = 20;

// In ticks.
constexpr int windup = 15;
constexpr int betweenBlows = 8;
/// A crowd under a hail of blows gives way, but keeps its colours.
constexpr int betweenFlashes = 30;
constexpr int whiteFor = 2;
constexpr int pulse = 20;

constexpr double inNeed = 0.2;
constexpr double escortInNeed = 0.5;
constexpr rgb ember = 0xFF6A3D;

/// Width and height after a blow, one tick each: it gives way, comes back and settles.
constexpr std::array<point, 6> squash{{{1.18, 0.84}, {1.1, 0.92}, {0.94, 1.07}, {0.97, 1.03}, {1.02, 0.99}, {1, 1}}};

/// How somebody comes down onto its place, one tick each: how many of its heights it is above it, its width and height.
struct fall {
    double above;
    point size;
};
constexpr std::array<fall, 9> landing{{{1.5, {0.86, 1.16}},
                                       {1, {0.86, 1.16}},
                                       {0.4, {0.86, 1.16}},
                                       {0, {1.25, 0.76}},
                                       {0, {1.14, 0.86}},
                                       {0, {0.95, 1.06}},
                                       {0, {0.93, 1.08}},
                                       {0, {0.98, 1.02}},
                                       {0, {1, 1}}}};
/// Whom the hand puts down has no way to fall.
constexpr std::size_t touchdown = 3;

/// One that cannot be caught and stands and fights, or is above all others.
bool is_Boss(const critter& who) {
    const profile_critter& record = who.myProfile;
    return !record.yourCritter && !record.canCapture && (record.stayInPlace || record.get_Level(true) > MAX_LEVEL);
}

/// Most come along a road. A boss who stays has none: it would stand there from one tick to the next.
bool lands(const critter& who) {
    return is_Boss(who) && who.myProfile.stayInPlace;
}

/// From 0 to 1 in the last ticks before it may strike: it draws breath.
double get_Breath(const critter& who, int speed) {
    const attack* next = who.myAttack.get();
    const double left = next ? 1.0 * std::max(who.myCooldown, next->myCooldown) / speed : 0;
    return left > 0 && left <= windup ? 1 - left / windup : 0;
}

/// At the edge a sign is read as a whole as long as its critter is there.
double keep_On_Stage(double x, double wide) {
    return x < 0 || x > stage::width ? x : std::clamp(x, wide / 2 + 2, stage::width - wide / 2 - 2);
}

void ease(double& value, double goal, double step) {
    value = value < goal ? std::min(goal, value + step) : std::max(goal, value - step);
}

/// Most signs of a crowd are not seen: they are taken off the list, so that nobody walks through them in every tick.
void show_While_Seen(clip& holder, node& sign) {
    if (sign.alpha <= 0 && sign.get_Holder())
        holder.remove_Child(sign);
    else if (sign.alpha > 0 && !sign.get_Holder())
        holder.add_Child_At(sign, 0);
}

/// What an effect shows as a sign, away from the body.
enum class mark : std::uint8_t { none, condition, stage, name };

mark get_Mark(const node& shown) {
    const clip* const drawn = shown.as_Clip();
    if (!drawn || !drawn->get_Art())
        return mark::none;
    const std::string_view art = drawn->get_Art()->name;
    if (art.starts_with("stack_"))
        return mark::stage;
    if (art == "do_ability" || art == "do_dialog")
        return mark::name;
    // What it has become immune to stays with it, and the player has to read it in the middle of a fight.
    const bool isResistance = art.starts_with("do_potion_buff_");
    return isResistance || drawn->name == signOfCondition ? mark::condition : mark::none;
}

point get_Name_Size(const node* shown) {
    return shown->as_Clip()->get_Art()->name == "do_dialog" ? speechSize : nameSize;
}

} // namespace

void lost_life::show(clip& white, double left, int sinceBlow) {
    constexpr int stays = 6;
    if (left >= shown)
        shown = left;
    else if (sinceBlow > stays)
        shown = std::max(left, shown - 0.08);
    white.visible = shown > left;
    white.scaleX = shown;
}

critter_looks::critter_looks(critter& shown, clip& signLayer, clip& layerOfNames, clip& layerAbove)
    : who(shown), isEscort(!shown.myProfile.yourCritter && !shown.myLevel.is_Enemy(shown)), life(shown.life),
      level(shown.myProfile.get_Level(true)), shadow(new_Clip("gfx_critter_shadow")), track(new_Clip("gfx_life_track")),
      lossMark(track->get_Clip("loss")), loss(shown.get_Life_Share()), nameLayer(layerOfNames), above(layerAbove) {
    who.figure.add_Child_At(*shadow, 0);
    // Scripts that play a level look for the bar of "enemy".
    bar.name = who.name;
    signLayer.add_Child(signs);
    signs.add_Child(bar);
    bar.add_Child(*track);
    bar.add_Child(*who.lifeBar);
    signs.add_Child(*who.critterStats);
    // They never ask for room, and cover neither bars nor labels.
    signLayer.add_Child_At(marks, 0);
    if (lands(who)) {
        sinceLanding = 0;
        bar.alpha = who.critterStats->alpha = 0;
    }
}

critter_looks::~critter_looks() {
    who.remove_Filter(this);
    // What still ails it comes along when it enters the field again.
    for (const clip* holder : {&marks, &names})
        while (!holder->get_Children().empty())
            who.figure.add_Child(*holder->get_Children().front());
}

posture critter_looks::get_Posture(const critter& who, double height, double zoom, bool onSpot) {
    if (height <= 0)
        return {};
    double wanted = height;
    // Ours make room; a large enemy stays as large as the danger.
    if (who.myProfile.yourCritter && height > roomOfSpot)
        wanted = roomOfSpot + (height - roomOfSpot) * 0.45;
    const double shown = wanted * zoom;
    if (shown < smallestPicture)
        wanted = (shown + (smallestPicture - shown) * 0.45) / zoom;
    if (is_Boss(who))
        wanted = std::max(wanted, smallestBoss / zoom);
    return {wanted / height, onSpot ? std::clamp(wanted / 2 - footOnSpot, 0.0, highestLift) : 0};
}

bool critter_looks::run(const scene& now) {
    notice_Blow();
    ++age;
    const double mapZoom = now.map.scaleX;
    const bool isLifted = now.lifted == &who;
    const double zoom = isLifted ? 1 : mapZoom;
    const point at = isLifted ? point{who.x, who.y} : point{now.map.x + who.x * mapZoom, now.map.y + who.y * mapZoom};
    constexpr double border = 150;
    names.visible = marks.visible = signs.visible =
        at.x > -border && at.x < stage::width + border && at.y > -border && at.y < stage::height + border;
    if (!signs.visible) {
        catchSign = nullptr;
        thiefSign = nullptr;
        return false;
    }
    pose(now, zoom);
    place_Signs(at, zoom);
    signs.x = (hook.x - now.map.x) / mapZoom;
    signs.y = (hook.y - now.map.y) / mapZoom;
    signs.scaleX = signs.scaleY = 1 / mapZoom;
    for (clip* others : {&marks, &names}) {
        others->x = signs.x;
        others->y = signs.y;
        others->scaleX = others->scaleY = signs.scaleX;
    }
    rank = get_Rank(now, at);
    show_Life();
    take_Marks();
    place_Marks();
    show_Pins(isLifted);
    place_Names();
    return true;
}

void critter_looks::place_Signs(point at, double zoom) {
    const double half = height * stands.size * zoom / 2;
    const double wide = width * stands.size * zoom;
    const double head = at.y - stands.lift * zoom - half;
    body = {at.x - wide / 2, head, wide, 2 * half};
    face = {body.x, body.y, wide, 1.2 * half};

    const double barWidth =
        isEscort ? widestBossBar : std::clamp(0.9 * wide, narrowestBar, is_Boss(who) ? widestBossBar : widestBar);
    barSize = barWidth / widestBar;
    bar.y = -3 - (barHeight + 1) * barSize;
    const double labelTop = bar.y - barSize - labelSize.y;
    // As long as the body is to be seen, so is what stands over it.
    const double down = std::clamp(highestSign - (head + labelTop), 0.0, 2 * half);
    hook = {at.x, head + down};
    barBox = {at.x - barWidth / 2, hook.y + bar.y, barWidth, barHeight * barSize};
    const double labelAt = keep_On_Stage(at.x, labelSize.x);
    labelBox = {labelAt - labelSize.x / 2, hook.y + labelTop, labelSize.x, labelSize.y};
    who.critterStats->x = labelAt - at.x;
    who.critterStats->y = labelTop + labelSize.y / 2;
    // Some have none, and some hide theirs.
    if (!who.lifeBar->visible)
        barBox = labelBox = {};
}

void critter_looks::show_Pins(bool isLifted) {
    if (!isLifted)
        catchRing = nullptr;
    else if (!catchRing) {
        catchRing = new_Clip("gfx_catch_ring");
        // As far round as it is large.
        constexpr double drawn = 40;
        catchRing->scaleX = catchRing->scaleY = (get_Radius() + 8) / drawn;
        who.figure.add_Child_At(*catchRing, 0);
    }
    constexpr double pinWidth = 22;
    const bool canBeCaught = who.weakened && !who.myProfile.yourCritter;
    catchBox = show_Pin(catchSign, "gfx_catch_sign", canBeCaught && !isLifted, 0);
    thiefBox = show_Pin(thiefSign, "gfx_thief_sign", who.myCandy && who.myLevel.is_Enemy(who) && !isLifted,
                        canBeCaught ? -pinWidth : 0);
}

/// In the same size at every zoom. Answers what it has to have for itself: two may overlap a little, and one still sees
/// both.
rect critter_looks::show_Pin(std::unique_ptr<clip>& pin, const char* art, bool isNeeded, double aside) {
    if (!isNeeded) {
        pin = nullptr;
        return {};
    }
    if (!pin) {
        pin = new_Clip(art);
        above.add_Child(*pin);
    }
    pin->scaleX = pin->scaleY = signs.scaleX;
    pin->x = signs.x + aside * signs.scaleX;
    pin->y = signs.y + (bar.y - 2) * signs.scaleY;
    constexpr point room{20, 22};
    return {hook.x + aside - room.x / 2, body.y - 38, room.x, room.y};
}

void critter_looks::notice_Blow() {
    // Under a hail of blows it does not flicker.
    if (who.life < life && sinceHurt > betweenBlows)
        sinceHurt = 0;
    else
        ++sinceHurt;
    if (sinceHurt == 0 && sinceWhite > betweenFlashes)
        sinceWhite = 0;
    else
        ++sinceWhite;
    life = who.life;
}

void critter_looks::pose(const scene& now, double zoom) {
    // Whoever grows keeps its signs over its head.
    if (measured != who.myGfx.get() || measuredScale != who.myGfx->scaleY) {
        measured = who.myGfx.get();
        measuredScale = measured->scaleY;
        height = measured->get_Height();
        width = measured->get_Width();
    }
    stands = get_Posture(who, height, zoom, who.currentSpot != nullptr);
    const point& give = squash[std::min(static_cast<std::size_t>(sinceHurt), squash.size() - 1)];
    const double breath = is_Boss(who) ? get_Breath(who, now.speed) : 0;
    if (std::exchange(standsOn, who.currentSpot) != who.currentSpot && who.currentSpot)
        sinceLanding = touchdown;
    const fall& comes = landing[std::min(sinceLanding++, landing.size() - 1)];
    const double high = give.y * (1 + 0.14 * breath) * comes.size.y;
    clip& figure = who.figure;
    figure.scaleX = stands.size * give.x * (1 - 0.08 * breath) * comes.size.x;
    figure.scaleY = stands.size * high;
    // The feet stay where they are.
    const double half = height * stands.size / 2;
    const double inAir = 2 * half * comes.above;
    figure.y = half * (1 - high) - stands.lift - inAir;
    figure.colour = sinceWhite < whiteFor ? tint{0xFFFFFF, 0.5} : tint{ember, 0.45 * breath};
    // Whoever is lifted goes from where it stood.
    if (now.lifted != &who)
        foot = {who.x, who.y + half - stands.lift};
    show_Shadow(who.myGfx->get_Content_Bounds());
    shadow->y += inAir / figure.scaleY;
}

void critter_looks::show_Shadow(const rect& box) {
    const clip& picture = *who.myGfx;
    // What jumps higher than itself has hardly any shadow.
    const double near = std::clamp(1 + picture.y / std::max(box.height * std::abs(picture.scaleY), 1.0), 0.3, 1.0);
    shadow->visible = picture.visible && picture.alpha > 0.1;
    shadow->scaleX = shadow->scaleY = 0.0085 * box.width * std::abs(picture.scaleX) * near;
    shadow->x = picture.x;
    shadow->y = height / 2 - 2;
}

void critter_looks::show_Rim(bool isNeeded) {
    constexpr int stays = 20;
    constexpr double width = 10;
    const bool hadRim = rimLasts > 0;
    rimLasts = isNeeded ? stays : std::max(0, rimLasts - 1);
    if (rimLasts > 0 && !hadRim)
        who.add_Filter(this, {0xFFFAEF, width / std::abs(who.myGfx->scaleY), 4});
    else if (rimLasts == 0 && hadRim)
        who.remove_Filter(this);
}

void critter_looks::show_Life() {
    const double share = who.get_Life_Share();
    const bool needsHelp = isEscort ? share <= escortInNeed : who.myProfile.yourCritter && share <= inNeed;
    // Honey means "catch it": one of ours that needs help glows like embers instead.
    who.lifeBar->colour = needsHelp ? tint{ember, 0.85} : tint{};
    who.lifeBar->y = 0;
    bar.visible = who.lifeBar->visible;
    bar.scaleX = bar.scaleY = barSize * (needsHelp && age % pulse < 4 ? 1.2 : 1);
    loss.show(lossMark, share, sinceHurt);
}

void critter_looks::take_Marks() {
    const std::vector<node*>& shown = who.figure.get_Children();
    // Nearly always there are but shadow and picture.
    for (std::size_t i = shown.size(); i-- > 2;) {
        node& sign = *shown[i];
        const mark kind = get_Mark(sign);
        if (kind == mark::none)
            continue;
        // In the same size on everybody.
        sign.scaleX = sign.scaleY = kind == mark::name ? 1 : markScale;
        (kind == mark::name ? names : marks).add_Child(sign);
    }
}

std::pair<double, double> critter_looks::get_Sides(double zoom) const {
    // Whoever is to be escorted has a bar that is wider than itself.
    const double end = std::min(barSize * widestBar, std::max(body.width, narrowestBar)) / 2 + 3;
    if (who.currentSpot)
        return {end, -std::max(end, halfStump * zoom)};
    // Further out than that they would stand at somebody else.
    const double values = std::clamp(body.width / 2 - 10, narrowestBar / 2, furthestOut);
    const double front = who.dir == "left" ? -1 : 1;
    // Behind whoever is seen from the side, not on its face; but there a thief has its sweet.
    const bool isAside = who.dir == "left" || who.dir == "right";
    return {front * (isAside && !who.myCandy ? -values : end), -front * values};
}

/// At the body, so that one sees in a heap as well whose they are: conditions go down from the bar, raised and lowered
/// values up from the feet.
void critter_looks::place_Marks() {
    const std::vector<node*>& all = marks.get_Children();
    if (all.empty())
        return;
    // Whoever is away for a moment takes them along.
    marks.visible = who.myGfx->alpha > 0 || who.lifeBar->visible;
    // On a small map they are smaller: in a heap they would hide the creatures.
    const double zoom = 1 / signs.scaleX;
    const double size = std::sqrt(zoom);
    marks.scaleX = marks.scaleY = size / zoom;
    const auto [conditionSide, valueSide] = get_Sides(zoom);
    const auto put = [&](node& sign, double side, double y) {
        sign.x = (keep_On_Stage(hook.x + side, size * markSize.x) - hook.x) / size;
        sign.y = y;
    };
    std::vector<node*> values;
    std::map<std::string_view, double> conditions;
    double conditionsEnd = 4;
    for (node* sign : all) {
        if (get_Mark(*sign) == mark::stage) {
            values.push_back(sign);
            continue;
        }
        // The same signs lie in one place: a crowd can make somebody flinch ten times at once.
        const double y =
            conditions.try_emplace(sign->as_Clip()->get_Art()->name, conditionsEnd + markSize.y).first->second;
        put(*sign, conditionSide, y);
        conditionsEnd = std::max(conditionsEnd, y);
    }
    // Others stand at the feet of a giant. Many values reach below the feet, not over the bar or over conditions.
    const double overFeet = std::max(4.0, body.height / 2 - 40);
    const bool areUnder = conditionSide == valueSide && !conditions.empty();
    const double top = areUnder ? hook.y + size * conditionsEnd : body.y;
    const double lowest = top + size * stageStep * (values.size() - 0.5);
    double y = (std::max(body.bottom() - overFeet, lowest) - hook.y) / size;
    for (node* sign : values) {
        put(*sign, valueSide, y);
        y -= stageStep;
    }
}

/// One above the other in place of the level, or over the pins; under the bar where the screen ends.
void critter_looks::place_Names() {
    names.alpha = names.get_Children().empty() ? 0 : signs.alpha;
    show_While_Seen(nameLayer, names);
    if (names.alpha <= 0)
        return;
    double others = -nameSize.y;
    for (const node* name : names.get_Children())
        others += get_Name_Size(name).y;
    double y = bar.y - nameSize.y / 2 - (catchSign || thiefSign ? pinHeight : 0);
    if (hook.y + y - others < highestSign)
        y = nameSize.y / 2 + others;
    for (node* name : names.get_Children()) {
        const point size = get_Name_Size(name);
        name->x = keep_On_Stage(hook.x, size.x) - hook.x;
        name->y = y - nameHangs;
        y -= size.y;
    }
}

regard critter_looks::get_Rank(const scene& now, point at) const {
    constexpr double near = 24;
    if (std::hypot(now.pointer.x - at.x, now.pointer.y - at.y) < near)
        return regard::pointed_At;
    if (who.myProfile.yourCritter || isEscort)
        return regard::ours;
    if (who.weakened)
        return regard::catchable;
    if (who.myCandy)
        return regard::thief;
    if (is_Boss(who))
        return regard::boss;
    return who.get_Life_Share() < 0.5 ? regard::hurt : regard::healthy;
}

void critter_looks::show_Signs() {
    ease(bar.alpha, has.bar ? 1 : 0, 0.2);
    ease(who.critterStats->alpha, has.label ? 1 : 0, 0.2);
    show_While_Seen(signs, bar);
    show_While_Seen(signs, *who.critterStats);
    if (catchSign)
        ease(catchSign->alpha, has.sign ? 1 : 0, 0.2);
}

void critter_looks::fade_To(double alpha, bool withSigns) {
    ease(who.figure.alpha, alpha, 0.1);
    marks.alpha = signs.alpha = withSigns ? who.figure.alpha : 1;
}

bool critter_looks::has_Grown() {
    const int before = std::exchange(level, who.myProfile.get_Level(true));
    return before < level;
}

std::unique_ptr<clip> critter_looks::make_Copy() const {
    const clip& picture = *who.myGfx;
    auto copy = std::make_unique<clip>(picture.get_Art());
    copy->stop_At(picture.get_Frame());
    copy->glows = picture.glows;
    copy->scaleX = picture.scaleX * stands.size;
    copy->scaleY = picture.scaleY * stands.size;
    copy->y = -copy->get_Bounds().bottom();
    return copy;
}

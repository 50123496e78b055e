/*
 * Builds a tree of nodes from shared art and plays it frame by frame. The constructor makes one
 * child for each item, and from then on changes of frame go through arrive_At(), which first lets
 * show_Frame() set up the children and then runs the action of that frame. `children` holds what
 * is shown, `owned` what the clip must destroy, and `fromArt` links children to their items by
 * index. Pointer search and bounds read the same children and skip those that are hidden or not on
 * the frame.
 */
#include "platform/clip.h"

#include "platform/report.h"
#include "platform/text_field.h"

#include <algorithm>
#include <utility>

bool art_item::is_On(int frame) const {
    return frames.empty() || std::ranges::any_of(frames, [frame](const auto& span) {
               return frame >= span.first && frame <= span.second;
           });
}

// Frames count from 1, so 0 can mean that there is no such label. If a label stands twice, the
// earlier frame wins, as the map is in order of frames.
int clip_art::find_Frame(const std::string& label) const {
    const auto found = std::ranges::find(labels, label, [](const auto& entry) { return entry.second; });
    return found == labels.end() ? 0 : found->first;
}

namespace {

// An item with pages but neither `inner` nor `text` becomes a shape here, and show_Frame() relies
// on that when it casts.
std::unique_ptr<node> make_Node(const art_item& item) {
    if (item.inner)
        return std::make_unique<clip>(item.inner);
    if (item.text)
        return std::make_unique<text_field>(*item.text);
    return std::make_unique<shape>(item.drawn);
}

void put(node& child, const art_key& key) {
    child.x = key.x;
    child.y = key.y;
    child.scaleX = key.scaleX;
    child.scaleY = key.scaleY;
    child.rotation = key.rotation;
    child.alpha = key.alpha;
}

// Needs keys in rising order of frames, and at least one. Before the first key and after the last,
// that key holds. With x = 0 at frame 1 and x = 20 at frame 11, frame 6 gives part = 0.5 and x =
// 10.
art_key between(const std::vector<art_key>& keys, int frame) {
    const auto next = std::ranges::find_if(keys, [frame](const art_key& key) { return key.frame > frame; });
    if (next == keys.begin())
        return keys.front();
    const art_key& from = *(next - 1);
    if (next == keys.end())
        return from;
    const double part = 1.0 * (frame - from.frame) / (next->frame - from.frame);
    const auto mix = [part](double a, double b) { return a + (b - a) * part; };
    return {frame,
            mix(from.x, next->x),
            mix(from.y, next->y),
            mix(from.scaleX, next->scaleX),
            mix(from.scaleY, next->scaleY),
            mix(from.rotation, next->rotation),
            mix(from.alpha, next->alpha)};
}

} // namespace

clip::clip(std::shared_ptr<const clip_art> made) : art(std::move(made)) {
    if (!art)
        return;
    takesMouse = art->takesMouse;
    isButton = art->isButton;
    playing = art->playsAtStart && art->frames > 1;
    children.reserve(art->items.size());
    for (const art_item& item : art->items) {
        node& child = add_Child(make_Node(item));
        child.name = item.name;
        child.visible = item.visible;
        child.looks = item.looks;
        if (!item.keys.empty())
            put(child, item.keys.front());
        // One entry for each item in the same order, so that fromArt[i] belongs to art->items[i].
        fromArt.push_back(&child);
        hasTimeline = hasTimeline || !item.frames.empty() || item.keys.size() > 1 || !item.pages.empty() ||
                      (item.text && item.text->byFrame);
    }
    // Comes last because show_Frame() needs `hasTimeline` and the action may look for any child.
    // Inner clips were complete before they were added, so their first actions have already run.
    arrive_At(1);
}

clip::~clip() {
    // Owned children go first, while the list that they leave still stands; the others only lose their holder.
    while (!owned.empty())
        owned.pop_back();
    for (node* child : children)
        child->holder = nullptr;
}

// A child that is already here is taken out first, so `depth` counts the list without it.
// Ownership does not move along: a node that its old holder owns still ends with that holder.
void clip::add_Child_At(node& child, std::size_t depth) {
    if (child.holder)
        child.holder->forget_Child(child);
    child.holder = this;
    child.onFrame = true;
    children.insert(children.begin() + static_cast<std::ptrdiff_t>(std::min(depth, children.size())), &child);
}

void clip::remove_Child(node& child) {
    if (child.holder != this)
        return;
    forget_Child(child);
    // Must come after the child has left the lists, since an owned child is destroyed here. The
    // caller's reference is then no longer valid.
    std::erase_if(owned, [&child](const auto& own) { return own.get() == &child; });
}

void clip::forget_Child(node& child) {
    std::erase(children, &child);
    // The place is emptied and not erased, as erasing would shift the later nodes against their
    // items. The timeline no longer moves this child, even if it is added again.
    std::ranges::replace(fromArt, &child, static_cast<node*>(nullptr));
    child.holder = nullptr;
}

std::size_t clip::get_Depth(const node& child) const {
    // A node that is not a child gives the number of children.
    return static_cast<std::size_t>(std::ranges::find(children, &child) - children.begin());
}

// Makes a single pass, so a large disorder takes several calls: feet at 30, 20, 10 become 20, 10,
// 30 and then 10, 20, 30. Only upright clips trade places with each other.
void clip::sort_By_Depth() {
    // Hardly anything changes from one tick to the next, so that each one seldom moves past another.
    std::vector<node*>::iterator last = children.end();
    for (auto here = children.begin(); here != children.end(); ++here) {
        const clip* const shown = (*here)->as_Clip();
        if (!shown || !shown->standsUpright)
            continue;
        if (last != children.end() && (*last)->y > (*here)->y)
            std::iter_swap(last, here);
        last = here;
    }
}

// Names need not be unique: if the rest of the path is not found in one child, the next of the
// same name is tried.
node* clip::find(std::string_view path) const {
    const auto slash = path.find('/');
    const std::string_view first = path.substr(0, slash);
    for (node* child : children) {
        if (child->name != first)
            continue;
        if (slash == std::string_view::npos)
            return child;
        if (const clip* const inner = child->as_Clip()) {
            if (node* found = inner->find(path.substr(slash + 1)))
                return found;
        }
    }
    return nullptr;
}

clip* clip::find_Clip(std::string_view path) const {
    node* const found = find(path);
    return found ? found->as_Clip() : nullptr;
}

text_field* clip::find_Text(std::string_view path) const {
    return dynamic_cast<text_field*>(find(path));
}

namespace {
void report_Child(const clip& holder, std::string_view path) {
    report_Gap((holder.get_Art() ? holder.get_Art()->name : std::string("a clip without art")) + " has no child \"" +
               std::string(path) + "\"");
}
} // namespace

// Gives a usable clip in any case; the empty one belongs to this clip, so the reference holds
// until it is removed.
clip& clip::get_Clip(std::string_view path) {
    if (clip* found = find_Clip(path))
        return *found;
    report_Child(*this, path);
    clip& empty = add_Child(std::make_unique<clip>());
    empty.name = path;
    return empty;
}

text_field& clip::get_Text(std::string_view path) {
    if (text_field* found = find_Text(path))
        return *found;
    report_Child(*this, path);
    text_field& empty = add_Child(std::make_unique<text_field>(art_item::text_place{}));
    empty.name = path;
    return empty;
}

const std::string& clip::get_Label() const {
    static const std::string none;
    if (!art)
        return none;
    // The first label after this frame, so the one before it counts. With labels at 1 and 10,
    // frame 7 has the first and frame 10 the second.
    const auto after = art->labels.upper_bound(frame);
    return after == art->labels.begin() ? none : std::prev(after)->second;
}

void clip::play_From(int which) {
    // Set before the arrival, so that an action on that frame can still stop the clip. stop_At()
    // and step() keep the same order.
    playing = true;
    arrive_At(which);
}

void clip::play_From(const std::string& label) {
    // An unknown label changes neither the frame nor whether the clip plays.
    if (const int which = art ? art->find_Frame(label) : 0)
        play_From(which);
    else
        report_Gap((art ? art->name : std::string("a clip without art")) + " has no label \"" + label + "\"");
}

void clip::stop_At(int which) {
    playing = false;
    arrive_At(which);
}

void clip::stop_At(const std::string& label) {
    if (const int which = art ? art->find_Frame(label) : 0)
        stop_At(which);
    else
        report_Gap((art ? art->name : std::string("a clip without art")) + " has no label \"" + label + "\"");
}

void clip::step() {
    playing = false;
    // Of 5 frames, 4 leads to 4 % 5 + 1 = 5 and 5 leads to 5 % 5 + 1 = 1.
    arrive_At(frame % get_Total_Frames() + 1);
}

void clip::advance() {
    // Children first: one that a frame action starts in this tick shows its first frame until the next.
    for (std::size_t i = 0; i < children.size(); ++i) {
        if (children[i]->onFrame)
            children[i]->advance();
    }
    // A clip of one frame stays out, or its action would run again on every tick.
    if (playing && get_Total_Frames() > 1)
        arrive_At(frame % get_Total_Frames() + 1);
}

// The action runs even when the frame stays the same. It comes after show_Frame(), so that what it
// changes on the children is not overwritten at once.
void clip::arrive_At(int which) {
    frame = std::clamp(which, 1, get_Total_Frames());
    show_Frame();
    if (!art)
        return;
    if (const auto action = art->actions.find(frame); action != art->actions.end())
        action->second(*this);
}

void clip::show_Frame() {
    if (!hasTimeline)
        return;
    for (std::size_t i = 0; i < fromArt.size(); ++i) {
        node* child = fromArt[i];
        if (!child)
            continue;
        const art_item& item = art->items[i];
        // The timeline sets `onFrame` anew each time, so code that wants to hide a child has to
        // use `visible`.
        child->onFrame = item.is_On(frame);
        if (item.keys.size() > 1)
            put(*child, between(item.keys, frame));
        // Past the last page that page stays: with 3 pages, frame 5 still shows the third.
        if (!item.pages.empty())
            static_cast<shape*>(child)->myPicture =
                item.pages[std::min(static_cast<std::size_t>(frame), item.pages.size()) - 1];
        if (item.text && item.text->byFrame)
            static_cast<text_field*>(child)->text = item.text->byFrame(frame);
    }
}

// Goes from the topmost child down. A hit on a shape or an input field gives the clip that holds
// it, and an inner clip that is not hit lets the search go on beneath. This clip's own
// `takesMouse` is left to its holder.
clip* clip::find_Under(point p) {
    for (std::size_t i = children.size(); i-- > 0;) {
        node& child = *children[i];
        if (!child.visible || !child.onFrame)
            continue;
        const point inside = child.get_Matrix().inverse().apply(p);
        if (clip* const inner = child.as_Clip()) {
            if (inner->takesMouse) {
                if (clip* found = inner->find_Under(inside))
                    return found;
            }
        } else if (const auto* drawn = dynamic_cast<const shape*>(&child)) {
            if (drawn->myPicture && drawn->myPicture->is_Hit(inside))
                return this;
        } else if (const auto* text = dynamic_cast<const text_field*>(&child)) {
            if (text->isInput && text->box.contains(inside))
                return this;
        }
    }
    return nullptr;
}

rect clip::get_Content_Bounds() const {
    if (art && !art->bodies.empty()) {
        rect body = art->bodies.front().second;
        // The last body that has begun wins, which needs the rising order. Before any has begun,
        // the first one counts.
        for (const auto& [from, box] : art->bodies) {
            if (from <= frame)
                body = box;
        }
        return body;
    }
    rect all;
    for (const node* child : children) {
        if (child->onFrame && child->visible)
            all = all.joined(child->get_Bounds());
    }
    return all;
}

/*
 * Turns ticks, pointer events and keys into button looks, focus, slider drags and text, and tells
 * the listener. Pointer events ask the root which clip lies under the point, update the stage's
 * own state and only then reach the listener. What was pressed, lit, dragged or focused is kept in
 * links that turn empty when the node ends, so each use asks them anew. Keys go to the keyboard
 * object first, and what it takes reaches neither the field nor key_Down.
 */
#include "platform/stage.h"

#include "platform/text_field.h"
#include "platform/text_input.h"

#include <algorithm>
#include <vector>

namespace {

/// The nearest clip of that kind which holds the given one or is it.
template <class test>
clip* find_Outer(clip* from, test fits) {
    while (from && !fits(*from))
        from = from->get_Holder();
    return from;
}

clip* find_Button(clip* under) {
    return find_Outer(under, [](const clip& c) { return c.isButton; });
}

slider* find_Slider(clip* under) {
    return dynamic_cast<slider*>(find_Outer(under, [](clip& c) { return dynamic_cast<slider*>(&c) != nullptr; }));
}

text_field* find_Input(clip* under, point at) {
    if (!under)
        return nullptr;
    // Only direct children count, the last one first, so of two overlapping fields the later wins.
    // The point is brought into the field's own coordinates, in which its box is given.
    const std::vector<node*>& children = under->get_Children();
    for (auto child = children.rbegin(); child != children.rend(); ++child) {
        auto* text = dynamic_cast<text_field*>(*child);
        if (text && text->isInput && text->visible && text->is_On_Frame() &&
            text->box.contains(text->get_Stage_Matrix().inverse().apply(at)))
            return text;
    }
    return nullptr;
}

// The walk ends at the root before asking whether that is visible. A node that does not hang in
// the root counts as not shown.
bool is_Shown(const node& what, const node& root) {
    for (const node* n = &what; n; n = n->get_Holder()) {
        if (n == &root)
            return true;
        if (!n->visible || !n->is_On_Frame())
            return false;
    }
    return false;
}

} // namespace

void stage::tick() {
    ++ticks;
    root.advance();
    if (listener)
        listener->run();
    // Asked after the game has run, since it may have hidden the field in this very tick.
    if (const text_field* field = focus.get(); field && !is_Shown(*field, root))
        set_Focus(nullptr);
    // What appears under a resting pointer, or leaves it, shows that at once; but nothing does while the keys are used.
    if (lastPlace)
        show_Pointer(isPointerLeft ? nullptr : root.find_Under(*lastPlace), *lastPlace);
    keys.run();
}

text_field* stage::get_Focus() const {
    text_field* field = focus.get();
    // A field taken off the stage keeps its link but no longer counts as focused.
    return field && field->is_In(root) ? field : nullptr;
}

void stage::set_Focus(text_field* field) {
    // The old flag goes first; with the same field given again, the later line must win.
    if (text_field* before = focus.get())
        before->hasFocus = false;
    focus = field;
    if (!field)
        return;
    field->hasFocus = true;
    field->select_All();
}

std::optional<point> stage::find_Free_Place(const node& what) {
    const rect box = what.get_Stage_Bounds();
    // A text or shape is not hit itself, so its holder is looked for instead. The first of the 25
    // points that hits exactly this clip wins; one that hits something inside it is kept as second
    // best.
    const node* const hit = what.as_Clip() ? &what : what.get_Holder();
    std::optional<point> onPart;
    // The middle first, then further out.
    for (const double y : {0.5, 0.3, 0.7, 0.1, 0.9}) {
        for (const double x : {0.5, 0.3, 0.7, 0.1, 0.9}) {
            const point tried{box.x + box.width * x, box.y + box.height * y};
            const bool isOnStage = tried.x >= 0 && tried.y >= 0 && tried.x < width && tried.y < height;
            const clip* const under = isOnStage ? root.find_Under(tried) : nullptr;
            if (under == hit)
                return tried;
            if (under && !onPart && under->is_In(*hit))
                onPart = tried;
        }
    }
    return onPart;
}

void stage::point_Into_Focus(point at, bool selects) {
    text_field* field = get_Focus();
    if (!field)
        return;
    const point inside = field->get_Stage_Matrix().inverse().apply(at);
    // An answer past the end is cut to the length of the text. Without find_Letter the caret goes
    // to the end.
    field->caret = find_Letter ? std::min(find_Letter(*field, inside), field->text.size()) : field->text.size();
    if (!selects)
        field->anchor = field->caret;
}

void stage::show_Looks(clip* under, pointer_look look) {
    clip* button = find_Button(under);
    // The button lit before goes back to up first, so the stage leaves one button lit at most.
    if (clip* before = lit.get(); before && before != button)
        before->look = pointer_look::up;
    if (lit.get() != button)
        lit = button;
    if (button)
        button->look = look;
    pointer = button || find_Slider(under) ? pointer_shape::hand : pointer_shape::arrow;
}

void stage::mouse_Down(point at) {
    isPointerLeft = false;
    keys.forget();
    mouse_event event{root.find_Under(at), at};
    lastPlace = at;
    pressed = event.target;
    show_Looks(event.target, pointer_look::down);
    if (slider* held = find_Slider(event.target)) {
        dragged = held;
        held->drag_To(held->get_Stage_Matrix().inverse().apply(at));
        // Without a target find_Input finds nothing, so pressing a slider also takes the focus
        // from a field.
        event.target = nullptr;
    }
    set_Focus(find_Input(event.target, at));
    selecting = get_Focus() != nullptr;
    // Must follow set_Focus, which calls select_All: this puts caret and anchor at the pressed
    // letter.
    point_Into_Focus(at, false);
    if (listener)
        listener->mouse_Down(event);
}

void stage::mouse_Up(point at) {
    clip* under = root.find_Under(at);
    lastPlace = at;
    mouse_event event{under, at};
    if (dragged.get() || find_Slider(under))
        event.target = nullptr;
    pressed = {};
    dragged = {};
    selecting = false;
    show_Looks(under, pointer_look::hot);
    if (listener)
        listener->mouse_Up(event);
    // Asked after the listener, which may have ended the button; the link is empty then.
    if (lit.get())
        keys.seek_Field();
}

void stage::mouse_Move(point at) {
    isPointerLeft = false;
    mouse_event event{root.find_Under(at), at};
    // Comes before the target is cleared for a drag, so the looks still follow what lies under the
    // pointer.
    show_Pointer(event.target, at);
    if (selecting)
        point_Into_Focus(at, true);
    if (slider* held = dragged.get()) {
        held->drag_To(held->get_Stage_Matrix().inverse().apply(at));
        event.target = nullptr;
    }
    if (listener)
        listener->mouse_Move(event);
}

void stage::let_Go() {
    pressed = {};
    dragged = {};
    selecting = false;
    show_Looks(nullptr, pointer_look::up);
    if (listener)
        listener->let_Go();
}

void stage::click(point at) {
    const std::optional<point> pointerAt = lastPlace;
    mouse_Down(at);
    mouse_Up(at);
    // The real pointer has not moved, so its place comes back and the next tick shows the looks
    // there. Without one no tick would do that, and the button that mouse_Up left hot is put back
    // here.
    lastPlace = pointerAt;
    if (!pointerAt)
        show_Looks(nullptr, pointer_look::up);
}

void stage::show_Pointer(clip* under, point at) {
    lastPlace = at;
    clip* from = pressed.get();
    // A pressed button looks down only while the pointer is over it; over another button the look
    // is hot.
    const bool isHeld = from && find_Button(under) == find_Button(from);
    show_Looks(under, isHeld ? pointer_look::down : pointer_look::hot);
    // Comes after show_Looks, which sets the pointer shape itself.
    if (find_Input(under, at))
        pointer = pointer_shape::text;
}

void stage::key_Down(const key_event& event) {
    if (keys.take(event)) {
        isPointerLeft = true;
        // The game says the same of what the keys have chosen as of what is under the pointer, which rests meanwhile.
        if (listener)
            listener->mouse_Move({keys.get_Chosen(), lastPlace.value_or(point{width / 2.0, height / 2.0})});
        return;
    }
    if (text_field* field = get_Focus())
        edit_Text(*field, event);
    if (listener)
        listener->key_Down(event);
}

void stage::key_Up(const key_event& event) {
    if (listener)
        listener->key_Up(event);
}

void stage::close() {
    // Counts for is_Open only without a listener; with one, the listener decides when it is over.
    isClosed = true;
    if (listener)
        listener->close();
}

void stage::type(std::string_view letters) {
    if (text_field* field = get_Focus())
        type_Text(*field, letters);
}

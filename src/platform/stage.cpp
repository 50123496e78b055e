#include "platform/stage.h"

namespace {

/// True when the clip is still somewhere below the other one; it may have ended since it was remembered.
bool is_Still_In(const clip& outer, const clip* what) {
    for (const node* child : outer.get_Children()) {
        if (child == what)
            return true;
        if (const auto* inner = dynamic_cast<const clip*>(child); inner && is_Still_In(*inner, what))
            return true;
    }
    return false;
}

/// The button that a clip belongs to, or none.
clip* find_Button(clip* under) {
    while (under && !under->isButton)
        under = under->get_Holder();
    return under;
}

} // namespace

void stage::tick() {
    ++ticks;
    root.advance();
    if (listener)
        listener->run();
}

void stage::show_Looks(clip* under, pointer_look look) {
    clip* button = find_Button(under);
    if (lit && lit != button && is_Still_In(root, lit))
        lit->look = pointer_look::up;
    lit = button;
    if (button)
        button->look = look;
    hand = button != nullptr;
}

void stage::mouse_Down(point at) {
    const mouse_event event{root.find_Under(at), at};
    pressed = event.target;
    show_Looks(event.target, pointer_look::down);
    if (listener)
        listener->mouse_Down(event);
}

void stage::mouse_Up(point at) {
    const mouse_event event{root.find_Under(at), at, is_Still_In(root, pressed) ? pressed : nullptr, true};
    pressed = nullptr;
    show_Looks(event.target, pointer_look::hot);
    if (listener)
        listener->mouse_Up(event);
}

void stage::mouse_Move(point at) {
    const mouse_event event{root.find_Under(at), at};
    const bool held = pressed && find_Button(event.target) == find_Button(pressed);
    show_Looks(event.target, held ? pointer_look::down : pointer_look::hot);
    if (listener)
        listener->mouse_Move(event);
}

void stage::key_Down(const key_event& event) {
    if (listener)
        listener->key_Down(event);
}

void stage::key_Up(const key_event& event) {
    if (listener)
        listener->key_Up(event);
}

/*
 * Turns keys into a choice among the buttons, sliders and input fields of the front clip, and into
 * clicks on them. take handles one key; run, once a tick, drops a choice that is gone and may make
 * one by itself. A button or slider is held in chosen, an input field as the focus of the stage,
 * so code that asks where the player is looks at both. Changes of the choice go through choose,
 * which keeps the look, the focus and the ring in step. A press is a click on the stage at a free
 * place of the button.
 */
#include "platform/keyboard.h"

#include "platform/slider.h"
#include "platform/stage.h"
#include "platform/text_field.h"

#include <algorithm>
#include <cmath>

namespace {

/// In the order in which they are drawn. What lies in a button belongs to it.
void collect(const clip& inside, std::vector<node*>& found) {
    // A clip that is hidden or takes no mouse is left out with all that it holds.
    for (node* child : inside.get_Children()) {
        if (!child->visible || !child->is_On_Frame() || child->alpha <= 0)
            continue;
        if (clip* const inner = child->as_Clip()) {
            if (!inner->takesMouse)
                continue;
            if (inner->isButton || dynamic_cast<slider*>(inner))
                found.push_back(inner);
            else
                collect(*inner, found);
        } else if (auto* text = dynamic_cast<text_field*>(child); text && text->isInput) {
            found.push_back(text);
        }
    }
}

/// A dimmed button can be chosen and clicked, but no key presses it by itself.
bool is_Marked(const clip& button, int key) {
    if (button.alpha < 0.5)
        return false;
    const std::vector<int>* keys = button.get_Art() ? &button.get_Art()->pressedBy : nullptr;
    return keys && std::ranges::find(*keys, key) != keys->end();
}

drawing draw_Ring(const rect& round) {
    drawing made;
    // The line runs 4 outside the button and the widest stroke adds 4 more, hence the margin of 8
    // in show_Ring. The strokes lie on each other: 5 of yellow on 8 of dark leaves a dark rim of
    // 1.5 on both sides.
    const outline line = outline::box({round.x - 4, round.y - 4, round.width + 8, round.height + 8}, 14);
    made.stroke(line, 0x33194A, 8);
    made.stroke(line, 0xFFE14D, 5);
    made.stroke(line, 0x33194A, 1.5);
    return made;
}

} // namespace

clip& keyboard::get_Front() const {
    clip* front = at.listener ? at.listener->get_Front() : nullptr;
    return front ? *front : at.root;
}

std::vector<node*> keyboard::find_All() const {
    std::vector<node*> all;
    collect(get_Front(), all);
    // What has no free place to click is not offered to the keys.
    std::erase_if(all, [this](const node* one) { return !at.find_Free_Place(*one); });
    return all;
}

bool keyboard::take(const key_event& event) {
    isUsed = true;
    clip* button = chosen.get();
    // A dialog may have come over it.
    if (button && !button->is_In(get_Front())) {
        choose(nullptr);
        button = nullptr;
    }
    switch (event.code) {
    case KEY_TAB:
        move(event.shift);
        return true;
    case KEY_LEFT:
    case KEY_RIGHT:
        // The cast gives null for no button too, so this needs no check of its own.
        if (auto* held = dynamic_cast<slider*>(button)) {
            held->step(event.code == KEY_RIGHT ? 1 : -1);
            return true;
        }
        return button && move_To_Side(event.code);
    case KEY_UP:
    case KEY_DOWN:
        // move_To_Side reads the bounds of the focus or the choice without asking, so one of them
        // must be there. Left and Right ask for a button, and so stay unused while only a field
        // has the focus.
        return (button || at.get_Focus()) && move_To_Side(event.code);
    case KEY_SPACE:
    case KEY_ENTER:
        if (button && !dynamic_cast<slider*>(button)) {
            press(*button);
            return true;
        }
        // Also reached with a slider chosen: Enter then presses the marked button, and Space does
        // nothing.
        return event.code == KEY_ENTER && press_Marked(event.code);
    case KEY_ESCAPE:
        return press_Marked(event.code);
    default:
        return false;
    }
}

void keyboard::run() {
    static std::vector<node*> all; // kept, so that a quiet tick costs no memory
    // The pointers from the tick before may be stale and must go before anything reads the list.
    all.clear();
    collect(get_Front(), all);
    if (node* const button = chosen.get(); button && std::ranges::find(all, button) == all.end())
        choose(nullptr);
    const auto is_Field = [](const node* one) { return dynamic_cast<const text_field*>(one) != nullptr; };
    const auto first = std::ranges::find_if(all, is_Field);
    text_field* field = first == all.end() ? nullptr : static_cast<text_field*>(*first);
    // Only a field that was not the first one a tick ago draws the choice, and only while nothing
    // else has it. seek_Field empties fieldBefore to let this happen again.
    if (field && field != fieldBefore.get() && !at.get_Focus() && !chosen.get()) {
        const auto empty = std::ranges::find_if(
            all, [&](node* one) { return is_Field(one) && static_cast<text_field*>(one)->text.empty(); });
        // Where all are filled, what is wrong is most likely the password, which comes last.
        choose(empty == all.end() ? *std::ranges::find_if(all.rbegin(), all.rend(), is_Field) : *empty);
    }
    // Set even when there is no field, so that one which goes and comes back counts as new.
    fieldBefore = field;
    // A player who uses the keys sees what Enter will do.
    if (isUsed && !chosen.get() && !at.get_Focus()) {
        const auto is_Next = [](const node* one) {
            const clip* const inner = one->as_Clip();
            return inner && is_Marked(*inner, KEY_ENTER);
        };
        // From the back, as in press_Marked, so that the ring shows the button drawn last when
        // several are marked.
        if (const auto marked = std::ranges::find_if(all.rbegin(), all.rend(), is_Next); marked != all.rend())
            choose(*marked);
    }
    // Called each tick because the button may have moved or changed its size.
    show_Ring();
}

void keyboard::forget() {
    isUsed = false;
    choose(nullptr);
}

void keyboard::move(bool back) {
    const std::vector<node*> all = find_All();
    if (all.empty())
        return;
    const node* now = at.get_Focus() ? static_cast<node*>(at.get_Focus()) : chosen.get();
    const auto here = static_cast<std::size_t>(std::ranges::find(all, now) - all.begin());
    // Nothing chosen, or something no longer on offer: Tab starts at the first, Shift+Tab at the
    // last.
    if (here == all.size())
        choose(back ? all.back() : all.front());
    else
        choose(all[(here + (back ? all.size() - 1 : 1)) % all.size()]);
}

bool keyboard::move_To_Side(int key) {
    const node* now = at.get_Focus() ? static_cast<node*>(at.get_Focus()) : chosen.get();
    const rect from = now->get_Stage_Bounds();
    const bool isLevel = key == KEY_LEFT || key == KEY_RIGHT;
    node* best = nullptr;
    double bestWay = 0;
    for (node* one : find_All()) {
        const rect to = one->get_Stage_Bounds();
        const double dx = to.middle().x - from.middle().x;
        const double dy = to.middle().y - from.middle().y;
        const double along = (isLevel ? dx : dy) * (key == KEY_RIGHT || key == KEY_DOWN ? 1 : -1);
        const double beside = std::abs(isLevel ? dy : dx);
        // In line means that the two overlap across the direction of the key. For Right, one that
        // is 100 ahead and 10 beside in line costs 100 + 3 = 103; one 60 ahead and 50 beside out
        // of line costs 60 + 150 = 210 and loses.
        const bool isInLine = 2 * beside < (isLevel ? from.height + to.height : from.width + to.width);
        // What stands in the same row or column comes first, and last what lies more beside than ahead.
        const double way = along + beside * (isInLine ? 0.3 : 3) + (beside > along ? stage::width : 0);
        if (one != now && along > 4 && (!best || way < bestWay)) {
            best = one;
            bestWay = way;
        }
    }
    if (best)
        choose(best);
    // True even when nothing lies on that side, so the key does not go on to the game.
    return true;
}

bool keyboard::press_Marked(int key) {
    std::vector<node*> all = find_All();
    // The one drawn last is asked first.
    std::ranges::reverse(all);
    for (node* one : all) {
        if (clip* const button = one->as_Clip(); button && is_Marked(*button, key)) {
            press(*button);
            return true;
        }
    }
    return false;
}

void keyboard::press(clip& what) {
    const std::optional<point> place = at.find_Free_Place(what);
    if (!place)
        return;
    // The click may remove the button, so what must not be used after it; the link tells whether
    // it is still there.
    const node_link<clip> before = chosen.get();
    at.click(*place);
    // Set again in case the click led to forget, which clears it.
    isUsed = true;
    // It may be pressed again, when it is still there.
    if (before.get() && !at.get_Focus())
        choose(before.get());
}

void keyboard::choose(node* what) {
    if (clip* before = chosen.get())
        before->look = pointer_look::up;
    auto* field = dynamic_cast<text_field*>(what);
    chosen = what ? what->as_Clip() : nullptr;
    // Choosing nothing leaves the focus alone. For a button the field is null, which is what the
    // stage then gets as its focus.
    if (what)
        at.set_Focus(field);
    show_Ring();
}

void keyboard::show_Ring() {
    clip* button = chosen.get();
    if (!button) {
        ring.reset();
        return;
    }
    button->look = pointer_look::hot;
    const rect round = button->get_Stage_Bounds();
    // The ring is made anew only when the bounds have changed.
    if (!ring || round != ringed) {
        ringed = round;
        const rect box{round.x - 8, round.y - 8, round.width + 16, round.height + 16};
        ring = std::make_unique<clip>();
        ring->takesMouse = false;
        // The bounds are copied into the maker, because it draws later, when this call is over.
        ring->add_Child(
            std::make_unique<shape>(std::make_shared<drawn_picture>(box, [round] { return draw_Ring(round); })));
        at.root.add_Child(*ring);
    }
}

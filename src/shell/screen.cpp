/*
 * Runs a screen and the dialogs over it. Ticks, mouse events and keys enter at the screen; an open
 * `currentPopup` takes them alone, otherwise ticks and mouse events go to the extra dialogs and
 * then to the screen's own hooks. A dialog is itself a screen, so the same path repeats inside it.
 * Since a dialog may close itself in the middle of its own call, closed ones are parked in
 * `retired` until the outermost `handler` ends. `init` has to run before anything uses `myBG`.
 */
#include "shell/screen.h"

#include "platform/library.h"
#include "platform/text_field.h"

#include <algorithm>
#include <stdexcept>

/// Keeps closed dialogs alive while a handler that may have closed them is at work.
class gameObj_Screen::handler {
public:
    explicit handler(gameObj_Screen& screen) : at(screen) { ++at.busy; }
    ~handler() {
        // Handlers nest, as when a click opens a dialog; only the outermost one may destroy the
        // closed dialogs, because inner calls can still be running in them.
        if (--at.busy == 0)
            at.retired.clear();
    }
    handler(const handler&) = delete;
    handler& operator=(const handler&) = delete;

private:
    gameObj_Screen& at;
};

gameObj_Screen::~gameObj_Screen() = default;

void gameObj_Screen::init() {
    myBG = &add_Child(new_Clip(get_BG_GFX()));
    position_BG();
}

void gameObj_Screen::add_Popup_Graphic(screen_Popup& popup) {
    // Made with the first dialog and then kept, so that all dialogs share one layer.
    if (!popupLayer)
        popupLayer = &add_Child(std::make_unique<clip>());
    popupLayer->add_Child(popup);
}

void gameObj_Screen::retire(std::unique_ptr<screen_Popup> popup) {
    // The layer refers to the dialog without owning it, so it is taken off before the dialog can
    // be destroyed. With no handler at work that happens at the end of this function.
    popupLayer->remove_Child(*popup);
    if (busy > 0)
        retired.push_back(std::move(popup));
}

void gameObj_Screen::add_Popup(std::unique_ptr<screen_Popup> popup) {
    if (!popup)
        throw std::logic_error("No popup sent!");
    // It may close itself while it opens.
    const handler working(*this);
    // The old dialog goes first; `currentPopup` has room for one.
    remove_Popup();
    currentPopup = std::move(popup);
    add_Popup_Graphic(*currentPopup);
    currentPopup->init();
    reset_KeyList();
}

void gameObj_Screen::remove_Popup() {
    if (currentPopup)
        retire(std::move(currentPopup));
}

void gameObj_Screen::add_Extra_Popup(std::unique_ptr<screen_Popup> popup) {
    if (!popup)
        throw std::logic_error("No extra popup sent!");
    extraPopups.push_back(std::move(popup));
    // Refers to the dialog itself, not to its place in the vector, so it stays valid when `init`
    // adds further dialogs and the vector grows.
    screen_Popup& added = *extraPopups.back();
    add_Popup_Graphic(added);
    added.init();
}

void gameObj_Screen::remove_Extra_Popup(screen_Popup& popup) {
    const auto found = std::ranges::find(extraPopups, &popup, &std::unique_ptr<screen_Popup>::get);
    if (found == extraPopups.end())
        return;
    // Ownership is taken out before the erase, which would otherwise destroy the dialog while it
    // may be running.
    std::unique_ptr<screen_Popup> closed = std::move(*found);
    extraPopups.erase(found);
    retire(std::move(closed));
}

void gameObj_Screen::run() {
    const handler working(*this);
    if (currentPopup) {
        currentPopup->run();
        return;
    }
    // Goes by index and reads the size anew, since a dialog may add or remove others while it runs
    // and so invalidate iterators.
    for (std::size_t i = 0; i < extraPopups.size(); ++i)
        extraPopups[i]->run();
    run_Screen();
}

void gameObj_Screen::mouse_Down(const mouse_event& event) {
    const handler working(*this);
    if (currentPopup) {
        currentPopup->mouse_Down(event);
        return;
    }
    for (std::size_t i = 0; i < extraPopups.size(); ++i)
        extraPopups[i]->mouse_Down(event);
    clickedHere = pressedHere = true;
    mouse_Down_Screen(event);
}

void gameObj_Screen::mouse_Up(const mouse_event& event) {
    const handler working(*this);
    if (currentPopup) {
        currentPopup->mouse_Up(event);
        return;
    }
    // A release counts only after a press has reached this screen. One that was pressed on the
    // screen before, or on an open dialog, is dropped.
    if (!clickedHere)
        return;
    for (std::size_t i = 0; i < extraPopups.size(); ++i)
        extraPopups[i]->mouse_Up(event);
    mouse_Up_Screen(event);
}

void gameObj_Screen::mouse_Move(const mouse_event& event) {
    const handler working(*this);
    if (currentPopup) {
        currentPopup->mouse_Move(event);
        return;
    }
    for (std::size_t i = 0; i < extraPopups.size(); ++i)
        extraPopups[i]->mouse_Move(event);
    mouse_Move_Screen(event);
}

void gameObj_Screen::key_Down(const key_event& event) {
    const handler working(*this);
    if (currentPopup)
        currentPopup->key_Down(event);
}

void popup_Default::init() {
    // Creates `myBG`, which the text is written to.
    screen_Popup::init();
    change_Text(popupText);
}

void popup_Default::position_BG() {
    myBG->x = 400;
    myBG->y = 240;
}

void popup_Default::change_Text(const std::string& text) {
    myBG->get_Text("popUp").text = text;
    show_Hint();
}

void popup_Default::show_Hint() {
    // Some texts say themselves how to go on.
    const bool saysSo = myBG->get_Text("popUp").text.find("Click anywhere") != std::string::npos;
    myBG->get_Clip("hint").visible = clickExit && !saysSo;
}

void popup_Default::set_Waiting(bool waits) {
    clickExit = !waits;
    // Reads `clickExit`, so that has to be set first.
    show_Hint();
    myBG->stop_At(waits ? "waiting" : "notice");
    myBG->get_Clip("medal").stop_At(waits ? "waiting" : "warning");
}

void popup_Default::key_Down(const key_event& event) {
    if (clickExit && event.leads_On())
        leave();
}

void popup_Default::mouse_Up(const mouse_event&) {
    if (clickExit)
        leave();
}

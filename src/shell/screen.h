#pragma once

#include "platform/events.h"
#include "shell/game_obj.h"

#include <memory>
#include <utility>
#include <vector>

class screen_Popup;

/// A screen of the game, and equally a dialog over one: a background clip with named parts, at most one dialog that
/// takes all ticks and mouse events, and any number of extra ones that share them.
class gameObj_Screen : public gameObj {
public:
    explicit gameObj_Screen(_obj* parent) : gameObj(parent) {}
    ~gameObj_Screen() override;

    /// Shows the background. Screens that override it call it first.
    void init() override;

    virtual void add_Popup(std::unique_ptr<screen_Popup> popup);
    virtual void remove_Popup();
    screen_Popup* get_Popup() const { return currentPopup.get(); }

    // For dialogs that lie beside each other and leave the screen at work: those of the story do without.
    void add_Extra_Popup(std::unique_ptr<screen_Popup> popup);
    void remove_Extra_Popup(screen_Popup& popup);

    void run() override;
    virtual void mouse_Down(const mouse_event& event);
    virtual void mouse_Up(const mouse_event& event);
    virtual void mouse_Move(const mouse_event& event);
    /// It is still seen, but takes no press: the next one is on its way.
    virtual bool is_Ending() const { return false; }
    /// Ends a drag without a drop.
    virtual void let_Go() {}
    /// A key goes to the open dialog.
    virtual void key_Down(const key_event& event);
    virtual void key_Up(const key_event&) {}
    /// Forgets the held keys; called whenever a dialog opens.
    virtual void reset_KeyList() {}

    clip* get_BG() const { return myBG; }

protected:
    /// The name of the background clip.
    virtual std::string get_BG_GFX() const = 0;
    virtual void position_BG() {}
    virtual void run_Screen() {}
    virtual void mouse_Down_Screen(const mouse_event&) {}
    virtual void mouse_Up_Screen(const mouse_event&) {}
    virtual void mouse_Move_Screen(const mouse_event&) {}

    /// Once for each press that came to this screen: its release is not the end of a click that closed a dialog.
    bool take_Press() { return std::exchange(pressedHere, false); }

    clip* myBG = nullptr;

private:
    void add_Popup_Graphic(screen_Popup& popup);
    void retire(std::unique_ptr<screen_Popup> popup);

    clip* popupLayer = nullptr;
    std::unique_ptr<screen_Popup> currentPopup;
    std::vector<std::unique_ptr<screen_Popup>> extraPopups;
    /// Closed dialogs. One often closes itself, so it lives on until its handler has returned.
    std::vector<std::unique_ptr<screen_Popup>> retired;
    /// How many handlers of this screen are at work; the retired ones end when there are none.
    int busy = 0;
    /// A press has reached this screen. Until then it was another one that the button was pressed on.
    bool clickedHere = false;
    bool pressedHere = false;

    class handler;
};

/// A dialog. Its messages pass through the screen that shows it.
class screen_Popup : public gameObj_Screen {
public:
    explicit screen_Popup(gameObj_Screen& owner) : gameObj_Screen(&owner), myScreenParent(owner) {}

    virtual void remove_Me() { myScreenParent.remove_Popup(); }

protected:
    gameObj_Screen& myScreenParent;
};

/// A plain notice that any click closes.
class popup_Default : public screen_Popup {
public:
    popup_Default(std::string text, gameObj_Screen& owner) : screen_Popup(owner), popupText(std::move(text)) {}

    void init() override;
    void change_Text(const std::string& text);
    void mouse_Up(const mouse_event& event) override;
    void key_Down(const key_event& event) override;

protected:
    std::string get_BG_GFX() const override { return "popup_default"; }
    void position_BG() override;

    /// A notice that waits for something shows that it does, and cannot be clicked away.
    void set_Waiting(bool waits);
    /// What a click does, and Enter and Escape as well.
    virtual void leave() { remove_Me(); }

    std::string popupText;
    bool clickExit = true;

private:
    void show_Hint();
};

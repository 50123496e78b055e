#pragma once

#include "menus/service_request.h"
#include "platform/stage.h"
#include "root/sound_manager.h"
#include "shell/screen.h"

#include <memory>
#include <string>
#include <vector>

class popup_Story_Save;

/// The root of the game and the last stop of every message: it owns the current screen, hands it all that the stage
/// tells, and builds what any object of the game may ask for. Its own dialog, over the screen, is the last save.
class main : public gameObj_Screen, public stage_listener {
public:
    main();
    ~main() override;

    /// The edition of the game; called before `init`.
    void setSponsor(const std::string& sponsor);
    void init() override;
    bool send_Message(message& what) override;

    void run() override;
    void mouse_Down(const mouse_event& event) override;
    void mouse_Up(const mouse_event& event) override;
    void mouse_Move(const mouse_event& event) override;
    void let_Go() override { myScreen->let_Go(); }
    void key_Down(const key_event& event) override;
    void key_Up(const key_event& event) override;
    /// The screen does not hear which keys are let go while the last save is open.
    void reset_KeyList() override { myScreen->reset_KeyList(); }
    clip* get_Front() const override { return find_Front(); }
    /// Saves first what has changed, and then closes behind it. A second request closes at once.
    void close() override;

    gameObj_Screen* get_Screen() const { return myScreen.get(); }
    /// A new screen takes no press before it can be seen, nor does one that ends.
    bool is_Dark() const;

private:
    std::string get_BG_GFX() const override { return {}; }
    void change_Screen(std::unique_ptr<gameObj_Screen> newScreen);
    void show_Hacked();
    /// Whoever clicks twice out of habit means the first thing: what has come in its place meanwhile takes no press.
    /// Whoever clicks on and on means it.
    bool is_Meant(const mouse_event& event);
    /// The innermost open dialog, or the screen.
    gameObj_Screen* find_Front() const;
    template <class handling>
    void hand_On(handling handle);
    popup_Story_Save* find_Save() const;
    void go_On_Closing();
    void save_Quietly();

    std::unique_ptr<gameObj_Screen> myScreen;
    std::unique_ptr<clip> curtain;
    /// The last press has counted, and so does its release.
    bool isPressed = false;
    /// When, where, and on which screen or dialog, page and button of it the last press was.
    int sincePress = 100;
    int pressesInRow = 0;
    point pressedAt;
    node_link<clip> pressedOn;
    int pressedPage = 0;
    node_link<clip> pressedButton;
    /// Screens that were replaced. One often replaces itself, so it lives on until its handler has returned.
    std::vector<std::unique_ptr<gameObj_Screen>> retired;
    int busy = 0;
    /// The window is to be closed when the story is saved.
    bool isClosing = false;
    int ticksSaved = 0;
    /// After each level, without a word: for those whose machine goes out.
    service_request quietSave;
    sound_manager mySoundManager;
    std::string mySponsor = "none";
    std::string myOriginalSponsor = "none";
};

/// The game as the program around it sees it: a clip that is put on the stage and started once.
class kova3_main_web : public clip {
public:
    void init(stage& theStage, const std::string& sponsor = "main");

    class main& get_Main() const {
        return *myMain;
    }

private:
    std::unique_ptr<class main> myMain;
};

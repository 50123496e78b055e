#pragma once

#include "menus/input_frame.h"
#include "menus/service_request.h"
#include "shell/screen.h"

#include <string>

class profile_story;

/// Saves what has changed in the current story. Whatever goes wrong, the story stays in memory with all its marks. The
/// player can try again, except when the story has moved on elsewhere: then this one can never be saved.
class popup_Story_Save : public screen_Popup {
public:
    /// `isLeaving`: the player is on the way out of the story, and has to say so once more before anything is lost.
    explicit popup_Story_Save(gameObj_Screen& owner, bool isLeaving = false);

    void init() override;
    void key_Down(const key_event& event) override;
    /// Everything is safe, and the dialog waits only for the player.
    bool is_Saved() const { return get_Shown() == SAVED; }
    /// The story was saved elsewhere, and this one can be saved no more.
    bool has_Moved_On() const { return get_Shown() == MOVED_ON; }
    /// Tells the player what becomes of the window that is to be closed.
    void show_Closing();

protected:
    std::string get_BG_GFX() const override { return "popup_Save"; }
    void run_Screen() override;
    void mouse_Up_Screen(const mouse_event& event) override;

private:
    /// The frames of the dialog.
    enum outcome : int { SAVING = 1, TRY_AGAIN, SAVED, MOVED_ON, UNREACHED, LOCKED };
    void show(outcome which);
    /// Says why nothing was saved, by the cause that the service gives.
    void show_Trouble(outcome which, const std::string& cause = "");
    void ask_Password(const std::string& cause);
    outcome get_Shown() const;
    void save();
    void try_Again();
    void send_Changes();
    void got_Reply();
    /// True when the outcome left nothing to choose.
    bool lead_On();
    void close();
    void go_Back();
    /// The root itself opens the dialog when the window is to be closed.
    _obj* get_Root() const;

    /// Those of the moment when the dialog opened.
    profile_story* playerProfile;
    account* playerAccount;
    bool leavesStory;
    /// The account may have been given another one meanwhile. It takes over what the player types when that was right.
    std::string newPassword;
    service_request loader;
    input_frame passwordFrame{"actual/passwordTF"};
};

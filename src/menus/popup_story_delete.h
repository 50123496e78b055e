#pragma once

#include "menus/service_request.h"
#include "shell/screen.h"

/// Asks whether a story is to be deleted, and deletes it.
class popup_Story_Delete : public screen_Popup {
public:
    popup_Story_Delete(int slot, gameObj_Screen& owner) : screen_Popup(owner), whichProfile(slot) {}

    void init() override;
    void key_Down(const key_event& event) override;

protected:
    std::string get_BG_GFX() const override { return "popup_Delete_Profile"; }
    void run_Screen() override;
    void mouse_Up_Screen(const mouse_event& event) override;

private:
    /// The frames of the dialog.
    enum outcome : int { QUESTION = 1, DELETING, DELETED, NOT_DELETED };
    void show(outcome which);
    void show_Trouble(const char* fault, const char* advice);
    void got_Reply();
    void leave();

    int whichProfile;
    /// An outcome is shown, which any click closes.
    bool clickExit = false;
    service_request loader;
};

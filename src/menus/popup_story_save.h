#pragma once

#include "menus/service_request.h"
#include "shell/screen.h"

class profile_story;

/// Saves what has changed in the current story. Whatever goes wrong, the story stays in memory with all its marks, and
/// the player can try again.
class popup_Story_Save : public screen_Popup {
public:
    explicit popup_Story_Save(gameObj_Screen& owner);

    void init() override;

protected:
    std::string get_BG_GFX() const override { return "popup_Save"; }
    void run_Screen() override;
    void mouse_Up_Screen(const mouse_event& event) override;

private:
    /// The frames of the dialog.
    enum outcome : int { SAVING = 1, TRY_AGAIN, SAVED, FAILED };
    void show(outcome which);
    outcome get_Shown() const;
    void save();
    bool has_Changes() const;
    void send_Changes();
    void got_Reply();
    void close();

    /// Those of the moment when the dialog opened.
    profile_story* playerProfile;
    account* playerAccount;
    service_request loader;
};

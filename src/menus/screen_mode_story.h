#pragma once

#include "menus/menu_screen.h"
#include "platform/web_form.h"

/// What the dialogs of the story slots tell their screen.
enum story_code : int {
    MSG_GOT_INFO = 200,
    MSG_GOT_ERROR = 201,
    MSG_RESET = 202,
    MSG_GOT_PROFILE_INFO = 203,
    MSG_SAVED = 204,
};

struct got_info_message : message_of<static_cast<message_code>(MSG_GOT_INFO)> {
    explicit got_info_message(const form_values& what) : reply(what) {}
    const form_values& reply;
};
struct got_error_message : message_of<static_cast<message_code>(MSG_GOT_ERROR)> {
    explicit got_error_message(std::string why = {}) : cause(std::move(why)) {}
    /// "damaged" or "password" when only the title screen can help, as the service says it.
    const std::string cause;
};
struct reset_message : message_of<static_cast<message_code>(MSG_RESET)> {};
struct got_profile_info_message : message_of<static_cast<message_code>(MSG_GOT_PROFILE_INFO)> {
    explicit got_profile_info_message(const form_values& what) : reply(what) {}
    const form_values& reply;
};
/// Sent when a save dialog is done with, also when the player gave up. Other screens do not care.
struct saved_message : message_of<static_cast<message_code>(MSG_SAVED)> {};

/// The three stories of an account: begin one, go on with one, or delete one.
class screen_Mode_Story : public menu_screen {
public:
    /// `saveFirst`: the current story is saved before the slots are loaded.
    explicit screen_Mode_Story(_obj* parent, bool saveFirst = false) : menu_screen(parent), doSave(saveFirst) {}

    void init() override;
    bool send_Message(message& what) override;

protected:
    std::string get_BG_GFX() const override { return "bg_mode_story"; }
    void mouse_Up_Screen(const mouse_event& event) override;

private:
    void set_Up();
    void show_Slots();
    clip& get_Slot(int which) { return myBG->get_Clip("profile_" + std::to_string(which)); }
    void start_New_Game(int which);
    void enter_Game(int which);
    void got_Profile(const form_values& reply);

    bool doSave;
};

#pragma once

#include "menus/input_frame.h"
#include "menus/menu_screen.h"
#include "menus/service_request.h"

#include <future>
#include <string>

/// The title screen: sign in or make an account, options, and pages in the browser.
class screen_Main : public menu_screen {
public:
    /// `trouble`: whoever has signed in finds the saves "damaged" and can begin without them, or the "password"
    /// changed.
    explicit screen_Main(_obj* parent, std::string trouble = {})
        : menu_screen(parent), troubleInside(std::move(trouble)) {}

    void init() override;
    void key_Down(const key_event& event) override;

protected:
    std::string get_BG_GFX() const override { return "bg_main"; }
    void run_Screen() override;
    void mouse_Up_Screen(const mouse_event& event) override;

private:
    void show_Title();
    void set_Badge();
    void set_Gift_Preview();
    void show_Login();
    void show_Options();
    void go_Back();
    void open_Edition_Page();
    void open_Community_Page();
    void open_Gift_Page();
    void open_Password_Page();
    void log_In() { send_Request("loadAccount"); }
    void register_Account() { send_Request("createAccount"); }
    void send_Request(const std::string& action);
    void ask(const std::string& action);
    void read_Reply();
    /// Says why nobody got in: by the reason of the service, and the cause behind it.
    void show_Trouble(const std::string& reason, std::string cause = "");
    void begin_Anew();
    void take_Kept_Password();
    void show_Wait();

    /// What was sent with the request; the fields may have changed since.
    std::string email;
    std::string password;
    service_request loader;
    const std::string troubleInside;
    /// Nobody has signed in on this machine yet: a new account is what Enter makes.
    bool isNewHere = false;
    /// The damaged saves should be aside when the next answer comes, whatever is asked until then.
    bool hasBegunAnew = false;
    /// Until the service listens to a password again.
    int ticksToWait = 0;
    /// From the protected store, which the player may have to open first.
    std::future<std::string> keptPassword;
    input_frame emailFrame{"emailTF"};
    input_frame passwordFrame{"passwordTF"};
};

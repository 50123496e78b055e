#pragma once

#include "menus/service_request.h"
#include "shell/screen.h"

struct loading_texts {
    const char* waiting;
    const char* arrived;
    const char* error;
};

/// A notice that waits for an answer of the save service. When none comes that can be read, the player goes back to
/// the mode menu.
class popup_Loading : public popup_Default {
public:
    void init() override;

protected:
    popup_Loading(const loading_texts& shown, gameObj_Screen& owner)
        : popup_Default(shown.waiting, owner), says(shown) {}

    virtual void send_Request() = 0;
    virtual void got_Success() = 0;
    /// True when a refusal has been dealt with; all others end like a faulty answer.
    virtual bool got_Refusal() { return false; }
    void run_Screen() override;
    void leave() override;

    service_request loader;

private:
    void show_Error();

    loading_texts says;
};

/// Loads what the three slots show.
class popup_Story_Load : public popup_Loading {
public:
    explicit popup_Story_Load(gameObj_Screen& owner);

protected:
    void send_Request() override;
    void got_Success() override;
    void leave() override;
};

/// Loads the whole story of one slot.
class popup_Story_Profile_Load : public popup_Loading {
public:
    popup_Story_Profile_Load(int slot, gameObj_Screen& owner);

protected:
    void send_Request() override;
    void got_Success() override;
    bool got_Refusal() override;

private:
    int whichProfile;
};

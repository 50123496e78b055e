/*
 * Fills the shared services record with what this desktop has to offer, and empties it again at
 * the end.
 */
#include "front/machine.h"

#include "front/keyring.h"
#include "front/settings_file.h"
#include "front/sound_device.h"

#include <csignal>
#include <random>

#include <SDL.h>
#include <unistd.h>

void start_Services(const std::string& soundFolder) {
    services& own = get_Services();
    const std::filesystem::path folder = get_User_Folder();
    own.settings = std::make_shared<settings_file>(folder / "settings");
    own.credentials = std::make_shared<keyring>();
    own.random_For_Looks = [source = std::mt19937(std::random_device()())]() mutable {
        return std::uniform_real_distribution<double>(0, 1)(source);
    };
    own.copy = [](const std::string& text) { SDL_SetClipboardText(text.c_str()); };
    own.paste = [] {
        // SDL allocates this text, so SDL_free has to release it.
        const std::unique_ptr<char, void (*)(void*)> text(SDL_GetClipboardText(), SDL_free);
        return std::string(text ? text.get() : "");
    };
    own.sounds = std::make_shared<sound_device>(soundFolder);
}

void end_Services() {
    // All is saved by now, and a sound server that hangs would hold up the end.
    std::signal(SIGALRM, [](int) { _exit(0); });
    alarm(3);
    // The services are let go while SDL still runs and the alarm is set.
    get_Services() = services();
    SDL_Quit();
    alarm(0);
}

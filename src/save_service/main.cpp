#include "catalogue/utilities.h"
#include "items/finder_items.h"
#include "platform/data_file.h"
#include "save_service/certificate.h"
#include "save_service/end_signals.h"
#include "save_service/folder_lock.h"
#include "save_service/schema.h"
#include "save_service/web_server.h"

#include <cstdio>
#include <iostream>
#include <thread>

#include <sys/stat.h>
#include <termios.h>
#include <unistd.h>

namespace {

/// A line from the keeper that nobody else can read over their shoulder.
std::string ask_Password() {
    termios shown{};
    const bool isTyped = tcgetattr(STDIN_FILENO, &shown) == 0;
    if (isTyped) {
        termios hidden = shown;
        hidden.c_lflag &= ~static_cast<tcflag_t>(ECHO);
        tcsetattr(STDIN_FILENO, TCSAFLUSH, &hidden);
        std::fputs("New password: ", stderr);
    }
    std::string password;
    std::getline(std::cin, password);
    if (isTyped) {
        tcsetattr(STDIN_FILENO, TCSAFLUSH, &shown);
        std::fputs("\n", stderr);
    }
    return password;
}

/// For a player who has forgotten theirs. The service may be running.
int change_Password(const service_settings& settings) {
    const std::string password = ask_Password();
    if (password.empty()) {
        std::fputs("nothing has been changed\n", stderr);
        return 1;
    }
    const auto saves = open_Saves(settings.data);
    const bool isChanged =
        story_store(*saves).change_Password(settings.newPassword, doorkeeper::hash_Password(password));
    std::fputs(isChanged ? "the new password holds from now on\n" : "there is no such account\n", stderr);
    return isChanged ? 0 : 1;
}

/// Whoever started the service reads this line.
void say_Ready(const std::string& address, int port) {
    const bool isSix = address.find(':') != std::string::npos;
    std::printf("https://%s:%d\n", isSix ? ("[" + address + "]").c_str() : address.c_str(), port);
    std::fflush(stdout);
}

/// Ends with the program on the other side of its input, however that one ends.
void follow_Starter() {
    std::thread([] {
        char byte = 0;
        while (read(STDIN_FILENO, &byte, 1) > 0) {
        }
        kill(getpid(), SIGTERM);
    }).detach();
}

int serve(const service_settings& settings) {
    const sigset_t ends = get_End_Signals();
    pthread_sigmask(SIG_BLOCK, &ends, nullptr);
    if (settings.companion)
        follow_Starter();

    std::filesystem::create_directories(settings.data);
    folder_lock folder(settings.data);
    if (!folder.try_Take()) {
        if (!settings.companion) {
            std::fputs("another service keeps the saves of this folder\n", stderr);
            return 1;
        }
        say_Ready(settings.address, folder.wait_For_Port());
        if (!folder.wait())
            return 0;
    }

    const bool isOwn = settings.certificate.empty();
    const auto certificate = isOwn ? settings.data / "service.pem" : settings.certificate;
    const auto key = isOwn ? settings.data / "service.key" : settings.key;
    if (isOwn)
        make_Certificate(certificate, key);

    save_service service(open_Saves(settings.data), settings.accounts);
    web_server server(service, settings, certificate, key);
    const int port = server.open(folder.read_Port());
    if (port == 0) {
        std::fprintf(stderr, "nothing can listen on %s, port %d\n", settings.address.c_str(), settings.port);
        return 1;
    }
    folder.write_Port(port);
    say_Ready(settings.address, port);
    return server.run() ? 0 : 1;
}

} // namespace

int main(int count, char** words) {
    service_settings settings;
    if (!settings.read(count, words)) {
        service_settings::explain();
        return 2;
    }
    // What it keeps is for its own eyes.
    umask(077);
    set_Data_Folder(KOVA3_ASSETS "/data");
    utilities::ITEM_UTILITY = std::make_unique<finder_Items>();
    try {
        return settings.newPassword.empty() ? serve(settings) : change_Password(settings);
    } catch (const std::exception& fault) {
        std::fprintf(stderr, "the save service cannot go on: %s\n", fault.what());
        return 1;
    }
}

#include "catalogue/utilities.h"
#include "items/finder_items.h"
#include "platform/data_file.h"
#include "platform/own_folder.h"
#include "save_service/certificate.h"
#include "save_service/end_signals.h"
#include "save_service/folder_lock.h"
#include "save_service/gifts.h"
#include "save_service/schema.h"
#include "save_service/web_server.h"

#include <cstdio>
#include <iostream>
#include <stdexcept>
#include <thread>

#include <sys/stat.h>
#include <termios.h>
#include <unistd.h>

namespace {

/// A line from the keeper.
std::string ask(const char* question) {
    if (isatty(STDIN_FILENO))
        std::fputs(question, stderr);
    std::string answer;
    std::getline(std::cin, answer);
    return answer;
}

/// One that nobody else can read over their shoulder. Whoever breaks off gets the terminal back as it was.
std::string ask_Secret(const char* question) {
    static termios shown;
    if (tcgetattr(STDIN_FILENO, &shown) != 0)
        return ask(question);
    const auto give_Back = +[](int which) {
        tcsetattr(STDIN_FILENO, TCSAFLUSH, &shown);
        std::signal(which, SIG_DFL);
        std::raise(which);
    };
    for (const int which : {SIGINT, SIGTERM, SIGHUP, SIGQUIT})
        std::signal(which, give_Back);
    termios hidden = shown;
    hidden.c_lflag &= ~static_cast<tcflag_t>(ECHO);
    tcsetattr(STDIN_FILENO, TCSAFLUSH, &hidden);
    const std::string answer = ask(question);
    tcsetattr(STDIN_FILENO, TCSAFLUSH, &shown);
    std::fputs("\n", stderr);
    return answer;
}

/// For a player who has forgotten theirs. The service may be running. The address is asked for as well: what stands
/// behind the name of a program can be read by everybody on the machine.
int change_Password(const service_settings& settings) {
    const auto saves = open_Saves(settings.data);
    const std::string email = ask("E-mail address of the player: ");
    const std::string password = ask_Secret("New password: ");
    const char* const fault =
        password.empty()                                ? "nothing has been changed"
        : password.size() > doorkeeper::longestPassword ? "nothing has been changed: the password is too long"
        : !story_store(*saves).change_Password(email, doorkeeper::hash_Password(password)) ? "there is no such account"
                                                                                           : nullptr;
    std::fprintf(stderr, "%s\n", fault ? fault : "the new password holds from now on");
    return fault ? 1 : 0;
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

/// What it needs of the game's data: without them it would refuse saves, and give no gifts.
void check_Tables(const std::filesystem::path& assets) {
    if (!utilities::ITEM_UTILITY->get_Items(ITEM_CRITTERBALL) || draw_Gift_Critter()->move1 == 0)
        throw std::runtime_error("the game's tables in " + (assets / "data").string() + " cannot be read");
}

int serve(const service_settings& settings) {
    const sigset_t heard = get_Signals();
    pthread_sigmask(SIG_BLOCK, &heard, nullptr);
    std::signal(SIGPIPE, SIG_IGN);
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

    // Whoever else starts meanwhile waits for the new port: a stranger may listen at the last one by now.
    const int lastPort = folder.read_Port();
    folder.write_Port(0);

    const bool isOwn = settings.certificate.empty();
    const auto certificate = isOwn ? settings.data / "service.pem" : settings.certificate;
    const auto key = isOwn ? settings.data / "service.key" : settings.key;
    if (isOwn)
        make_Certificate(certificate, key);

    save_service service(open_Saves(settings.data), settings.accounts);
    web_server server(service, settings, certificate, key);
    const int port = server.open(lastPort);
    if (port == 0) {
        std::fprintf(stderr, "nothing can listen on %s, port %d\n", settings.address.c_str(), settings.port);
        return 1;
    }
    folder.write_Port(port);
    say_Ready(settings.address, port);
    server.run();
    return 0;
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
    const auto assets = find_Own_Folder("assets");
    set_Asset_Folder(assets);
    utilities::ITEM_UTILITY = std::make_unique<finder_Items>();
    try {
        if (settings.newPassword)
            return change_Password(settings);
        check_Tables(assets);
        return serve(settings);
    } catch (const std::exception& fault) {
        std::fprintf(stderr, "the save service cannot go on: %s\n", fault.what());
        return 1;
    }
}

#include "catalogue/utilities.h"
#include "items/finder_items.h"
#include "platform/data_file.h"
#include "platform/own_folder.h"
#include "save_service/certificate.h"
#include "save_service/gifts.h"
#include "save_service/schema.h"
#include "save_service/web_server.h"

#include <cerrno>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <iostream>
#include <stdexcept>
#include <system_error>
#include <thread>

#include <fcntl.h>
#include <sys/file.h>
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

/// The port of the last time, which players have been told. Beside the game there is none.
std::filesystem::path get_Port_File(const service_settings& settings) {
    return settings.data / "service.port";
}

/// For a player who has forgotten theirs. The service may be running. The address is asked for as well: what stands
/// behind the name of a program can be read by everybody on the machine.
int change_Password(const service_settings& settings) {
    if (!std::filesystem::exists(settings.data / "saves.db")) {
        std::fprintf(stderr, "there are no saves in %s\n", settings.data.c_str());
        return 1;
    }
    const auto saves = open_Saves(settings.data);
    const std::string email = ask("E-mail address of the player: ");
    const std::string password = ask_Secret("New password: ");
    const bool isForMany = std::filesystem::exists(get_Port_File(settings));
    const char* const fault =
        password.empty()                                ? "nothing has been changed"
        : password.size() > doorkeeper::longestPassword ? "nothing has been changed: the password is too long"
        : password.size() < doorkeeper::shortestPassword && isForMany
            ? "nothing has been changed: others could guess a password of less than eight letters"
        : !story_store(*saves).change_Password(email, doorkeeper::hash_Password(password)) ? "there is no such account"
                                                                                           : nullptr;
    std::fprintf(stderr, "%s\n", fault ? fault : "the new password holds from now on");
    return fault ? 1 : 0;
}

/// Whoever started the service reads this line: where it listens, or what it answers to everything when it cannot.
void say(const std::string& line) {
    std::printf("%s\n", line.c_str());
    std::fflush(stdout);
}

/// Ends with the program on the other side of its input, however that one ends, and no sooner: at the end of a session
/// the system tells all programs at once, and the game beside this one still saves.
void follow_Starter() {
    for (const int one : {SIGTERM, SIGINT, SIGHUP})
        std::signal(one, SIG_IGN);
    std::thread([] {
        // Those who wait for this signal are others.
        const sigset_t heard = get_Signals(true);
        pthread_sigmask(SIG_BLOCK, &heard, nullptr);
        char byte = 0;
        while (read(STDIN_FILENO, &byte, 1) > 0) {
        }
        kill(getpid(), SIGUSR1);
    }).detach();
}

/// Another window may have begun without the damaged ones since this one looked, and its saves are whole.
bool are_Damaged(const std::filesystem::path& folder) {
    try {
        const auto saves = open_Saves(folder);
        auto state = saves->ask("PRAGMA integrity_check");
        return !state.next() || state.text(0) != "ok";
    } catch (const database_fault& fault) {
        return fault.cause == "damaged";
    }
}

/// Nothing is lost: somebody may still be able to read them.
void put_Saves_Aside(const std::filesystem::path& folder) {
    const auto get_Name = [&](int number) { return folder / ("saves-damaged-" + std::to_string(number) + ".db"); };
    int number = 1;
    while (std::filesystem::exists(get_Name(number)))
        ++number;
    // What was written last may still stand in the second file.
    for (const char* part : {"-wal", ""}) {
        const std::filesystem::path old = (folder / "saves.db").string() + part;
        if (std::filesystem::exists(old))
            std::filesystem::rename(old, get_Name(number).string() + part);
    }
    std::filesystem::remove(folder / "saves.db-shm");
}

/// Where a service beside the game listens: in the folder of the saves or, when its disk can hold no such file, in the
/// one that the desktop keeps for its player.
std::string find_Socket(const service_settings& settings) {
    const std::string trial = settings.data / (service_settings::socketFile + ("." + std::to_string(getpid())));
    const bool isGood = mknod(trial.c_str(), S_IFSOCK, 0) == 0;
    unlink(trial.c_str());
    const char* const own = std::getenv("XDG_RUNTIME_DIR");
    struct stat folder {};
    if (isGood || !own || *own != '/' || stat(settings.data.c_str(), &folder) != 0)
        return service_settings::socketFile;
    return std::string(own) + "/kova3-" + std::to_string(folder.st_dev) + "-" + std::to_string(folder.st_ino);
}

/// One service at a time keeps the saves of a folder. Beside a second game it waits for its turn, while that game asks
/// the service of the first.
bool take_Folder(const service_settings& settings) {
    const auto name = settings.data / "service.lock";
    const int file = open(name.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    if (file < 0)
        throw std::system_error(errno, std::generic_category(), name.string());
    if (flock(file, LOCK_EX | LOCK_NB) == 0) {
        if (settings.anew && are_Damaged(settings.data))
            put_Saves_Aside(settings.data);
        return true;
    }
    if (!settings.companion)
        return false;
    say(find_Socket(settings));
    return flock(file, LOCK_EX) == 0;
}

/// What it needs of the game's data: without them it would refuse saves, and give no gifts.
void check_Tables(const std::filesystem::path& assets) {
    if (!utilities::ITEM_UTILITY->get_Items(ITEM_CRITTERBALL) || draw_Gift_Critter()->move1 == 0)
        throw std::runtime_error("the game's tables in " + (assets / "data").string() + " cannot be read");
}

int serve(const service_settings& settings) {
    std::signal(SIGPIPE, SIG_IGN);
    if (settings.companion)
        follow_Starter();
    std::filesystem::create_directories(settings.data);
    if (!take_Folder(settings)) {
        std::fputs("another service keeps the saves of this folder\n", stderr);
        return 1;
    }
    const sigset_t heard = get_Signals(settings.companion);
    pthread_sigmask(SIG_BLOCK, &heard, nullptr);

    const bool isOwn = settings.certificate.empty();
    const auto certificate = isOwn ? settings.data / "service.pem" : settings.certificate;
    const auto key = isOwn ? settings.data / "service.key" : settings.key;
    if (isOwn && !settings.companion)
        make_Certificate(certificate, key);
    save_service service(open_Saves(settings.data), settings);
    web_server server(service, settings, certificate, key);
    if (settings.companion) {
        const std::string file = find_Socket(settings);
        server.open_File(file);
        say(file);
    } else {
        const auto portFile = get_Port_File(settings);
        int port = 0;
        std::ifstream(portFile) >> port;
        port = server.open(port);
        if (port == 0) {
            std::fprintf(stderr, "nothing can listen on %s, port %d\n", settings.address.c_str(), settings.port);
            return 1;
        }
        std::ofstream(portFile) << port;
        const bool isSix = settings.address.find(':') != std::string::npos;
        say("https://" + (isSix ? "[" + settings.address + "]" : settings.address) + ":" + std::to_string(port));
    }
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
        if (settings.companion)
            say(explain(fault, true));
        return 1;
    }
}

#pragma once

#include <filesystem>
#include <memory>
#include <optional>
#include <string>

#include <sys/types.h>

/// The save service of this machine, which runs beside the game and ends with it.
class save_companion {
public:
    /// It starts with the first request, so that it does not hold up the first picture.
    explicit save_companion(std::filesystem::path savesIn);
    ~save_companion();
    save_companion(const save_companion&) = delete;
    save_companion& operator=(const save_companion&) = delete;

    /// Starts it, also again when it has died. It gets ready while the game goes on.
    void wake();
    /// The socket file where it listens, what it answers to everything when it cannot open the saves, nothing yet while
    /// it gets ready, and an empty text when it does not start. Never waits.
    std::optional<std::string> find();
    /// Its next start begins without saves, and puts aside those that cannot be read any more.
    void begin_Anew();
    /// Ends it at once, in the middle of whatever it does, as a power cut would.
    void kill();

private:
    void start();
    void end();

    const std::filesystem::path folder;
    pid_t process = 0;
    /// The service ends when nobody holds the other side of its input any more, whatever became of the game.
    int input = -1;
    int output = -1;
    /// Its folder, by which its socket file is reached: the whole name may be longer than the system takes.
    int place = -1;
    /// It says one line.
    std::string said;
    bool isAnew = false;
};

/// True when the settings name a service elsewhere.
bool is_Service_Chosen();

/// Takes over the addresses that the settings name one by one: a keeper can lead players to a board elsewhere.
void read_Addresses();

/// Connects the game with the service named in the settings or, when there is none, with the companion, which keeps the
/// saves in that folder. A companion that has ended gives no answers.
void connect_Saves(const std::filesystem::path& folder, const std::weak_ptr<save_companion>& companion);

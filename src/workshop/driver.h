#pragma once

#include "platform/stage.h"
#include "root/main.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

/// Plays the real game from a script, one command a line, as a player would with mouse and keyboard.
/// docs/driving.md lists the commands.
class driver {
public:
    /// Gives a player a new password, as the keeper of the service does; false when that cannot be.
    using keeper = std::function<bool(const std::string& email, const std::string& password)>;

    /// Makes the services afresh, as when the program starts again on the same machine.
    driver(std::function<void()> startServices, std::function<void(bool)> startSaves, keeper setPassword)
        : start_Services(std::move(startServices)), start_Saves(std::move(startSaves)),
          set_Password(std::move(setPassword)) {}

    /// True when every expectation held; what did not is said on the console, with file and line.
    bool play(const std::string& script);

private:
    struct running {
        stage myStage;
        kova3_main_web game;
    };
    using words = std::vector<std::string>;

    /// The same without an end of the game, for scripts that play others.
    bool play_Lines(const std::string& script);

    struct command;
    static const command commands[];
    /// Each takes its whole line and returns what went wrong, or nothing.
    std::string run(const words& line);
    std::string run_Seed(const words& line);
    std::string run_Service(const words& line);
    std::string run_Start(const words& line);
    std::string run_Story(const words& line);
    std::string run_Quit(const words& line);
    std::string run_Close(const words& line);
    std::string run_Ticks(const words& line);
    std::string run_Mouse(const words& line);
    std::string run_Type(const words& line);
    std::string run_Key(const words& line);
    std::string run_Until(const words& line);
    std::string expect(const words& line);
    std::string take_Shot(const words& line);
    std::string show_Tree(const words& line);
    void tick();
    void wait_For_Light();

    gameObj_Screen* get_Screen() const;
    gameObj_Screen* get_Dialog() const;
    node* find(const std::string& path) const;
    /// Where to press so that the named thing is hit; false with the reason when nothing of it can be reached.
    bool find_Place(const std::string& path, bool mustReach, point& at, std::string& fault) const;

    std::function<void()> start_Services;
    /// Starts the save service, or ends it.
    std::function<void(bool)> start_Saves;
    keeper set_Password;
    std::unique_ptr<running> now;
    std::uint32_t seed = 1;
};

#pragma once

#include "front/sound_mixer.h"

#include <filesystem>
#include <list>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

#include <SDL.h>

/// Plays the sounds of a folder, any number of them at once.
class sound_device : public sound_output {
public:
    explicit sound_device(std::filesystem::path folder);
    ~sound_device() override;

    std::shared_ptr<sound_channel> play(const std::string& sound, int loops, double volume, double start) override;
    void stop_All() override;

private:
    void open();
    void look_After(const std::stop_token& end);
    void mix(std::int16_t* out, std::size_t count);
    std::shared_ptr<const sound_file> find(const std::string& sound);

    std::filesystem::path folder;
    /// None where there is no sound. The game goes on as if there were.
    SDL_AudioDeviceID device = 0;
    /// The sounds that were read, the last used one first.
    std::list<std::pair<std::string, std::shared_ptr<const sound_file>>> known;
    /// Held by whoever uses the mixer: the game, or the thread that plays.
    std::mutex mixing;
    sound_mixer mixer;
    std::vector<float> sum;
    std::jthread keeper;
};

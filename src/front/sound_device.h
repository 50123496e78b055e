#pragma once

#include "front/sound_mixer.h"

#include <filesystem>
#include <list>
#include <memory>
#include <string>
#include <vector>

#include <SDL.h>

/// Plays the sounds of a folder, any number of them at once.
class sound_device : public sound_output {
public:
    /// Opens the device; `is_Open` is false where there is none.
    explicit sound_device(std::filesystem::path folder);
    ~sound_device() override;

    bool is_Open() const { return device != 0; }
    std::shared_ptr<sound_channel> play(const std::string& sound, int loops, double volume, double start) override;
    void stop_All() override;

private:
    void mix(std::int16_t* out, std::size_t count);
    std::shared_ptr<const sound_file> find(const std::string& sound);

    std::filesystem::path folder;
    SDL_AudioDeviceID device = 0;
    /// The sounds that were read, the last used one first.
    std::list<std::pair<std::string, std::shared_ptr<const sound_file>>> known;
    /// Used by the sound thread as well, so only while the device is locked.
    sound_mixer mixer;
    std::vector<float> sum;
};

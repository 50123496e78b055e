#pragma once

#include "platform/services.h"

#include <filesystem>
#include <future>
#include <map>
#include <memory>
#include <string>
#include <vector>

/// Plays the sounds of a folder, any number of them at once. Files are read beside the game, so that a long piece of
/// music never holds up a frame.
class sound_device : public sound_output {
public:
    /// Opens the device; `is_Open` is false where there is none.
    explicit sound_device(std::filesystem::path folder);
    ~sound_device() override;

    bool is_Open() const { return open; }
    std::shared_ptr<sound_channel> play(const std::string& sound, int loops, double volume, double start) override;
    void stop_All() override;

private:
    using samples = std::vector<std::int16_t>;
    class voice;

    static void mix(void* self, std::uint8_t* stream, int length);
    std::shared_future<std::shared_ptr<const samples>> load(const std::string& sound);

    std::filesystem::path folder;
    bool open = false;
    /// Read once; short ones are kept, long ones for as long as they play.
    std::map<std::string, std::shared_future<std::shared_ptr<const samples>>> known;
    std::vector<std::shared_ptr<voice>> voices;
};

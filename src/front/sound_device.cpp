#include "front/sound_device.h"

#include "platform/report.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <condition_variable>
#include <utility>

namespace {

/// Samples that are kept for sounds which may come again: two or three pieces of music and all effects.
constexpr std::size_t mostKept = 40'000'000;

} // namespace

sound_device::sound_device(std::filesystem::path where) : folder(std::move(where)) {
    keeper = std::jthread([this](const std::stop_token& end) {
        // A sound server that hangs would keep the window away.
        SDL_AudioInit(nullptr);
        open();
        if (!device)
            report_Once(std::string("there is no sound: ") + SDL_GetError());
        look_After(end);
    });
}

sound_device::~sound_device() {
    keeper.request_stop();
    keeper.join();
    SDL_AudioQuit();
}

void sound_device::open() {
    SDL_AudioSpec wanted{};
    wanted.freq = sound_file::rate;
    wanted.format = AUDIO_S16SYS;
    wanted.channels = sound_file::sides;
    wanted.samples = 1024;
    wanted.userdata = this;
    wanted.callback = [](void* self, Uint8* stream, int length) {
        static_cast<sound_device*>(self)->mix(reinterpret_cast<std::int16_t*>(stream),
                                              static_cast<std::size_t>(length) / sizeof(std::int16_t));
    };
    device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    if (device)
        SDL_PauseAudioDevice(device, 0);
}

/// A sound server ends and starts again with an update, and at the start of a desktop it may come after the game.
void sound_device::look_After(const std::stop_token& end) {
    constexpr std::chrono::seconds pause(2);
    std::mutex resting;
    std::unique_lock rest(resting);
    std::condition_variable_any wake;
    while (!wake.wait_for(rest, end, pause, [&end] { return end.stop_requested(); })) {
        if (SDL_GetAudioDeviceStatus(device) != SDL_AUDIO_STOPPED)
            continue;
        // This closes the device, and looks anew for whoever plays sound on this machine.
        device = 0;
        if (SDL_AudioInit(nullptr) == 0 && SDL_GetNumAudioDevices(0) != 0)
            open();
        if (device)
            continue;
        // What nobody can hear goes by all the same.
        std::vector<std::int16_t> unheard(pause.count() * sound_file::rate * sound_file::sides);
        mix(unheard.data(), unheard.size());
    }
}

void sound_device::mix(std::int16_t* out, std::size_t count) {
    const std::scoped_lock lock(mixing);
    sum.resize(count);
    mixer.mix(sum);
    for (const float value : sum)
        *out++ = static_cast<std::int16_t>(std::lround(value * 32767));
}

std::shared_ptr<const sound_file> sound_device::find(const std::string& sound) {
    const auto found = std::ranges::find(known, sound, [](const auto& entry) { return entry.first; });
    if (found != known.end()) {
        known.splice(known.begin(), known, found);
        return found->second;
    }
    const std::filesystem::path file = folder / (sound + ".ogg");
    std::error_code error;
    if (!std::filesystem::exists(file, error)) {
        report_Once("there is no sound \"" + sound + "\"");
        return nullptr;
    }
    known.emplace_front(sound, std::make_shared<sound_file>(file));
    std::size_t kept = 0;
    std::erase_if(known, [&kept](const auto& entry) { return (kept += entry.second->get_Length()) > mostKept; });
    return known.empty() ? nullptr : known.front().second;
}

std::shared_ptr<sound_channel> sound_device::play(const std::string& sound, int loops, double volume, double start) {
    const std::shared_ptr<const sound_file> read = find(sound);
    if (!read || read->get_Length() == 0)
        return nullptr;
    constexpr double ahead = 2000;
    read->need(static_cast<std::size_t>((std::max(0.0, start) + ahead) * sound_file::rate / 1000) * sound_file::sides);
    // No two blows sound quite alike. Whatever is long enough to have a tune keeps to that of the music.
    constexpr std::size_t longestBlow = 35 * sound_file::rate * sound_file::sides / 100;
    const double speed = read->get_Length() > longestBlow ? 1 : 0.95 + 0.1 * get_Services().random_For_Looks();
    const std::scoped_lock lock(mixing);
    return mixer.play(read, loops, volume, start, speed);
}

void sound_device::stop_All() {
    const std::scoped_lock lock(mixing);
    mixer.stop_All();
}

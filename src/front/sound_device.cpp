#include "front/sound_device.h"

#include "platform/library.h"

#include <algorithm>
#include <atomic>
#include <cmath>
#include <utility>

namespace {

/// Samples that are kept for sounds which may come again: two or three pieces of music and all effects.
constexpr std::size_t mostKept = 40'000'000;

} // namespace

/// One sound that plays. The game sets it, the sound thread moves it on; both only through atomic values.
class sound_device::voice : public sound_channel {
public:
    voice(std::shared_ptr<const recording> what, int times, double volume, double start)
        : sound(std::move(what)), timesLeft(std::max(1, times)) {
        const double first = std::max(0.0, start) * recording::rate / 1000;
        place = static_cast<std::size_t>(first) * recording::sides % std::max<std::size_t>(1, sound->get_Length());
        set_Volume(volume);
    }

    void stop() override { ended = true; }
    void set_Volume(double volume) override { strength = static_cast<float>(std::clamp(volume, 0.0, 1.0)); }
    double get_Position() const override {
        return 1000.0 * static_cast<double>(place / recording::sides) / recording::rate;
    }
    bool is_Playing() const override { return !ended; }

    void mix_Into(std::vector<float>& sum) {
        const std::size_t length = sound->get_Length(), ready = sound->get_Ready();
        const std::int16_t* samples = sound->get_Samples();
        const float loud = strength;
        std::size_t at = place;
        for (std::size_t i = 0; i < sum.size() && !ended && at < ready; ++i) {
            sum[i] += static_cast<float>(samples[at]) * loud;
            if (++at == length) {
                at = 0;
                ended = --timesLeft == 0;
            }
        }
        place = at;
    }

private:
    const std::shared_ptr<const recording> sound;
    int timesLeft;
    std::atomic<std::size_t> place = 0;
    std::atomic<float> strength = 1;
    std::atomic<bool> ended = false;
};

sound_device::sound_device(std::filesystem::path where) : folder(std::move(where)) {
    SDL_AudioSpec wanted{};
    wanted.freq = recording::rate;
    wanted.format = AUDIO_S16SYS;
    wanted.channels = recording::sides;
    wanted.samples = 1024;
    wanted.userdata = this;
    wanted.callback = [](void* self, Uint8* stream, int length) {
        static_cast<sound_device*>(self)->mix(reinterpret_cast<std::int16_t*>(stream),
                                              static_cast<std::size_t>(length) / sizeof(std::int16_t));
    };
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0)
        device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    if (device)
        SDL_PauseAudioDevice(device, 0);
    else
        report_Once(std::string("there is no sound: ") + SDL_GetError());
}

sound_device::~sound_device() {
    if (device)
        SDL_CloseAudioDevice(device);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

void sound_device::mix(std::int16_t* out, std::size_t count) {
    sum.assign(count, 0);
    for (const auto& one : voices)
        one->mix_Into(sum);
    for (const float value : sum)
        *out++ = static_cast<std::int16_t>(std::clamp(value, -32768.0F, 32767.0F));
}

std::shared_ptr<const recording> sound_device::find(const std::string& sound) {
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
    known.emplace_front(sound, std::make_shared<recording>(file));
    std::size_t kept = 0;
    std::erase_if(known, [&kept](const auto& entry) { return (kept += entry.second->get_Length()) > mostKept; });
    return known.empty() ? nullptr : known.front().second;
}

std::shared_ptr<sound_channel> sound_device::play(const std::string& sound, int loops, double volume, double start) {
    const std::shared_ptr<const recording> read = find(sound);
    if (!read || read->get_Length() == 0)
        return nullptr;
    const auto made = std::make_shared<voice>(read, loops, volume, start);
    constexpr double ahead = 2000;
    read->need(static_cast<std::size_t>((std::max(0.0, start) + ahead) * recording::rate / 1000) * recording::sides);
    // What has ended goes only after the sound thread has been let on again: it may be the last to hold a recording.
    std::vector<std::shared_ptr<voice>> playing{made};
    SDL_LockAudioDevice(device);
    std::ranges::copy_if(voices, std::back_inserter(playing), &voice::is_Playing);
    voices.swap(playing);
    SDL_UnlockAudioDevice(device);
    return made;
}

void sound_device::stop_All() {
    std::vector<std::shared_ptr<voice>> stopped;
    SDL_LockAudioDevice(device);
    voices.swap(stopped);
    SDL_UnlockAudioDevice(device);
    for (const auto& one : stopped)
        one->stop();
}

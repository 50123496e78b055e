#include "front/sound_device.h"

#include "platform/report.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

/// Samples that are kept for sounds which may come again: two or three pieces of music and all effects.
constexpr std::size_t mostKept = 40'000'000;

} // namespace

sound_device::sound_device(std::filesystem::path where) : folder(std::move(where)) {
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
    // No two blows sound quite alike. Music keeps its pitch.
    constexpr std::size_t longestEffect = 2 * sound_file::rate * sound_file::sides;
    const double speed = read->get_Length() > longestEffect ? 1 : 0.95 + 0.1 * get_Services().random_For_Looks();
    SDL_LockAudioDevice(device);
    auto playing = mixer.play(read, loops, volume, start, speed);
    SDL_UnlockAudioDevice(device);
    return playing;
}

void sound_device::stop_All() {
    SDL_LockAudioDevice(device);
    mixer.stop_All();
    SDL_UnlockAudioDevice(device);
}

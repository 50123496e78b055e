#include "front/sound_device.h"

#include "platform/library.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cmath>
#include <utility>

#include <SDL.h>
#include <SDL_mixer.h>

namespace {

constexpr int rate = 44100;
constexpr int sides = 2;

std::size_t to_Sample(double milliseconds) {
    return static_cast<std::size_t>(std::max(0.0, milliseconds) * rate / 1000) * sides;
}

} // namespace

/// One sound that plays. The game sets it, the sound thread moves it on; both only through atomic values.
class sound_device::voice : public sound_channel {
public:
    voice(std::shared_future<std::shared_ptr<const samples>> sound, int times, double volume, double start)
        : loaded(std::move(sound)), timesLeft(std::max(1, times)), place(to_Sample(start)) {
        set_Volume(volume);
    }

    void stop() override { ended = true; }
    void set_Volume(double volume) override { strength = static_cast<float>(std::clamp(volume, 0.0, 1.0)); }
    double get_Position() const override { return 1000.0 * static_cast<double>(place / sides) / rate; }
    bool is_Playing() const override { return !ended; }

    void mix_Into(std::vector<float>& sum) {
        if (ended || loaded.wait_for(std::chrono::seconds(0)) != std::future_status::ready)
            return;
        const std::shared_ptr<const samples>& sound = loaded.get();
        if (!sound || sound->empty()) {
            ended = true;
            return;
        }
        std::size_t at = place % sound->size();
        const float loud = strength;
        for (float& out : sum) {
            out += static_cast<float>((*sound)[at]) * loud;
            if (++at == sound->size()) {
                at = 0;
                if (--timesLeft == 0) {
                    ended = true;
                    break;
                }
            }
        }
        place = at;
    }

private:
    const std::shared_future<std::shared_ptr<const samples>> loaded;
    int timesLeft;
    std::atomic<std::size_t> place;
    std::atomic<float> strength = 1;
    std::atomic<bool> ended = false;
};

sound_device::sound_device(std::filesystem::path where) : folder(std::move(where)) {
    open = SDL_InitSubSystem(SDL_INIT_AUDIO) == 0 && Mix_OpenAudio(rate, AUDIO_S16SYS, sides, 1024) == 0;
    if (open)
        Mix_SetPostMix(mix, this);
    else
        report_Once(std::string("there is no sound: ") + SDL_GetError());
}

sound_device::~sound_device() {
    known.clear();
    if (!open)
        return;
    Mix_SetPostMix(nullptr, nullptr);
    Mix_CloseAudio();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

void sound_device::mix(void* self, std::uint8_t* stream, int length) {
    auto& device = *static_cast<sound_device*>(self);
    auto* out = reinterpret_cast<std::int16_t*>(stream);
    std::vector<float> sum(static_cast<std::size_t>(length) / sizeof(std::int16_t));
    for (const auto& one : device.voices)
        one->mix_Into(sum);
    for (const float value : sum)
        *out++ = static_cast<std::int16_t>(std::lround(std::clamp(value, -32768.0F, 32767.0F)));
}

std::shared_future<std::shared_ptr<const sound_device::samples>> sound_device::load(const std::string& sound) {
    const auto found = known.find(sound);
    if (found != known.end())
        return found->second;
    const std::string file = (folder / (sound + ".ogg")).string();
    return known[sound] = std::async(std::launch::async, [file]() -> std::shared_ptr<const samples> {
                              const std::unique_ptr<Mix_Chunk, void (*)(Mix_Chunk*)> chunk(Mix_LoadWAV(file.c_str()),
                                                                                           Mix_FreeChunk);
                              if (!chunk)
                                  return nullptr;
                              const auto* first = reinterpret_cast<const std::int16_t*>(chunk->abuf);
                              return std::make_shared<samples>(
                                  first, first + chunk->alen / (sizeof(std::int16_t) * sides) * sides);
                          }).share();
}

std::shared_ptr<sound_channel> sound_device::play(const std::string& sound, int loops, double volume, double start) {
    std::error_code error;
    if (!std::filesystem::exists(folder / (sound + ".ogg"), error)) {
        report_Once("there is no sound \"" + sound + "\"");
        return nullptr;
    }
    if (!open)
        return nullptr;
    const auto made = std::make_shared<voice>(load(sound), loops, volume, start);
    SDL_LockAudio();
    std::erase_if(voices, [](const auto& one) { return !one->is_Playing(); });
    voices.push_back(made);
    SDL_UnlockAudio();
    return made;
}

void sound_device::stop_All() {
    SDL_LockAudio();
    for (const auto& one : voices)
        one->stop();
    voices.clear();
    SDL_UnlockAudio();
    // A minute of music takes ten megabytes: what is not played again soon is read anew.
    std::erase_if(known, [](const auto& entry) {
        const bool isThere = entry.second.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
        return isThere && entry.second.get() && entry.second.get()->size() > 20 * rate * sides;
    });
}

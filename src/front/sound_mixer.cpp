#include "front/sound_mixer.h"

#include <algorithm>
#include <atomic>
#include <cmath>
#include <utility>

namespace {

/// What begins or stops in the middle of a wave clicks, and so does what goes round, with the echo of its end in its
/// beginning; a hundredth of a second is enough not to hear it.
constexpr int fadeFrames = sound_file::rate / 100;
/// Two blows closer to each other than this sound like one.
constexpr double doubleMilliseconds = 50;

float bend(float value) {
    constexpr float straight = 0.6F;
    constexpr float rest = 1 - straight;
    const float size = std::abs(value);
    return size < straight ? value : std::copysign(straight + rest * std::tanh((size - straight) / rest), value);
}

} // namespace

/// One sound that plays. The game sets it, the mixer moves it on, in another thread; both only through atomic values.
class sound_mixer::voice : public sound_channel {
public:
    voice(std::shared_ptr<const sound_file> what, int times, double volume, double start, double playedFaster)
        : sound(std::move(what)), speed(playedFaster), timesLeft(std::max(1, times)),
          fadedIn(start > 0 || times > 1 ? 0 : fadeFrames) {
        at = std::fmod(std::max(0.0, start) * sound_file::rate / 1000, std::max(1.0, get_Frames()));
        place = at;
        set_Volume(volume);
    }

    void stop() override { stopped = true; }
    void set_Volume(double volume) override { strength = static_cast<float>(std::clamp(volume, 0.0, 1.0)); }
    double get_Position() const override { return 1000 * place / sound_file::rate; }
    bool is_Playing() const override { return !ended && !stopped; }

    bool has_Ended() const { return ended; }
    bool plays(const sound_file& which) const { return sound.get() == &which && is_Playing(); }
    bool has_Just_Begun(const sound_file& which) const {
        return plays(which) && timesLeft == 1 && get_Position() < doubleMilliseconds;
    }

    void mix_Into(std::vector<float>& sum) {
        const std::int16_t* samples = sound->get_Samples();
        const auto ready = static_cast<double>(sound->get_Ready() / sound_file::sides);
        const float loud = strength / 32768;
        for (std::size_t i = 0; i + 1 < sum.size() && !ended && at < ready; i += sound_file::sides) {
            if (stopped && --fadedIn <= 0) {
                ended = true;
                break;
            }
            fadedIn = stopped ? fadedIn : std::min(fadedIn + 1, fadeFrames);
            const float now = loud * static_cast<float>(fadedIn) / fadeFrames;
            const auto frame = static_cast<std::size_t>(at);
            const auto part = static_cast<float>(at - static_cast<double>(frame));
            const std::size_t next = std::min(frame + 1, static_cast<std::size_t>(ready) - 1);
            for (std::size_t side = 0; side < sound_file::sides; ++side) {
                const float from = samples[frame * sound_file::sides + side];
                const float to = samples[next * sound_file::sides + side];
                sum[i + side] += now * (from + (to - from) * part);
            }
            at += speed;
            if (at >= get_Frames()) {
                at = 0;
                ended = --timesLeft == 0;
            }
        }
        place = at;
    }

private:
    double get_Frames() const { return static_cast<double>(sound->get_Length() / sound_file::sides); }

    const std::shared_ptr<const sound_file> sound;
    const double speed;
    std::atomic<int> timesLeft;
    /// Frames of its fading in; those of its fading out are counted back.
    int fadedIn;
    double at = 0;
    std::atomic<double> place = 0;
    std::atomic<float> strength = 1;
    std::atomic<bool> stopped = false;
    std::atomic<bool> ended = false;
};

std::shared_ptr<sound_channel> sound_mixer::play(const std::shared_ptr<const sound_file>& what, int loops,
                                                 double volume, double start, double speed) {
    if (loops <= 1 && start <= 0) {
        const auto twin = std::ranges::find_if(voices, [&](const auto& one) { return one->has_Just_Begun(*what); });
        if (twin != voices.end())
            return *twin;
    }
    std::erase_if(voices, [](const auto& one) { return one->has_Ended(); });
    // The more there is to hear, the softer each of it, so that a crowd is not much louder than a fight. What is alone
    // of its kind stands out.
    constexpr double easilyHeard = 3;
    const bool isAlone = std::ranges::none_of(voices, [&](const auto& one) { return one->plays(*what); });
    const double crowd = isAlone ? 1 : std::max(1.0, static_cast<double>(voices.size()) / easilyHeard);
    return voices.emplace_back(std::make_shared<voice>(what, loops, volume / std::sqrt(crowd), start, speed));
}

void sound_mixer::stop_All() {
    for (const auto& one : voices)
        one->stop();
}

void sound_mixer::mix(std::vector<float>& sum) {
    std::ranges::fill(sum, 0.0F);
    for (const auto& one : voices)
        one->mix_Into(sum);
    peak = 0;
    for (float& value : sum) {
        peak = std::max(peak, std::abs(value));
        value = bend(value);
    }
}

#include "front/sound_mixer.h"

#include <algorithm>
#include <atomic>
#include <cmath>
#include <utility>

namespace {

/// What begins or stops in the middle of a wave clicks, and so does what goes round, with the echo of its end in its
/// beginning; a hundredth of a second is enough not to hear it.
constexpr float fade = 100.0F / sound_file::rate;
/// When all has to be silent at once, a jingle is not broken off but rings out: whoever clicks it away still hears what
/// it says.
constexpr float ringOut = 1.6F / sound_file::rate;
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
          height(start > 0 || times > 1 ? 0 : 1) {
        at = std::fmod(std::max(0.0, start) * sound_file::rate / 1000, std::max(1.0, get_Frames()));
        place = at;
        set_Volume(volume);
    }

    void stop() override { fall = fade; }
    void end_Softly() {
        if (is_Playing())
            fall = timesLeft == 1 ? ringOut : fade;
    }
    void set_Volume(double volume) override { strength = static_cast<float>(std::clamp(volume, 0.0, 1.0)); }
    double get_Position() const override { return 1000 * place / sound_file::rate; }
    bool is_Playing() const override { return !ended && fall == 0; }

    bool has_Ended() const { return ended; }
    bool plays(const sound_file& which) const { return sound.get() == &which && is_Playing(); }
    bool has_Just_Begun(const sound_file& which) const {
        return plays(which) && timesLeft == 1 && get_Position() < doubleMilliseconds;
    }

    void mix_Into(std::vector<float>& sum) {
        const std::int16_t* samples = sound->get_Samples();
        const auto ready = static_cast<double>(sound->get_Ready() / sound_file::sides);
        const float loud = strength / 32768;
        const float step = fall == 0 ? fade : -fall;
        for (std::size_t i = 0; i + 1 < sum.size() && !ended && at < ready; i += sound_file::sides) {
            height = std::min(height + step, 1.0F);
            if (height <= 0) {
                ended = true;
                break;
            }
            const float now = loud * height;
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
    /// From 0 to 1, while it fades in or out.
    float height;
    /// By how much with each frame, once it has been stopped.
    std::atomic<float> fall = 0;
    double at = 0;
    std::atomic<double> place = 0;
    std::atomic<float> strength = 1;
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
    // The more of a kind, the softer each of them: a crowd is not much louder than a fight, and what is rare stands
    // out.
    const auto same = std::ranges::count_if(voices, [&](const auto& one) { return one->plays(*what); });
    const double softer = 1 / std::sqrt(1.0 + 2.0 * static_cast<double>(same));
    return voices.emplace_back(std::make_shared<voice>(what, loops, volume * softer, start, speed));
}

void sound_mixer::stop_All() {
    for (const auto& one : voices)
        one->end_Softly();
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

/*
 * Mixes real sounds into buffers in memory, without a device, and measures the samples. Each call
 * of mix advances the sounds by the length of the buffer, so the tests control time by its size
 * and by how often they call. One group checks the balance of music, effects and rare sounds,
 * another that nothing begins or ends with a click.
 */
#include "front/sound_mixer.h"
#include "platform/own_folder.h"
#include "records/account.h"

#include <chrono>
#include <cmath>
#include <filesystem>
#include <map>
#include <string>
#include <thread>

#include <gtest/gtest.h>

namespace {

// Keeps each sound for the whole run and returns it only when fully ready. Otherwise what is mixed
// would depend on how fast the file is read. The reference into the map lets the first call fill
// the entry that later calls find.
std::shared_ptr<const sound_file> read(const std::string& sound) {
    static std::map<std::string, std::shared_ptr<const sound_file>> known;
    std::shared_ptr<const sound_file>& one = known[sound];
    if (!one) {
        one = std::make_shared<sound_file>(find_Own_Folder("sounds") / (sound + ".ogg"));
        one->need(one->get_Length());
        while (one->get_Ready() < one->get_Length())
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return one;
}

struct heard {
    // Root mean square of all samples in what listen returns; while listen runs, the bare sum of
    // squares.
    double loudness = 0;
    double loudest = 0;
    /// How much of the time the sum was too loud and had to be bent.
    double bent = 0;
};

/// Ten seconds of a crowded wave at the highest speed, in which ten are hit at a time.
heard listen(bool withMusic, bool withEffects) {
    sound_mixer mixer;
    if (withMusic)
        mixer.play(read("battleWildMusic"), 10, account::MUSIC_VOLUME, 0);
    heard all;
    constexpr int ticks = 300;
    // One tick is a thirtieth of a second for all sides, so 300 ticks make the ten seconds.
    std::vector<float> moment(sound_file::rate / 30 * sound_file::sides);
    for (int i = 0; i < ticks; ++i) {
        constexpr struct {
            const char* sound;
            int every;
        } blows[] = {{"regularHitSound", 1}, {"superEffectiveSound", 2}, {"ineffectiveHitSound", 3},
                     {"faintSound", 5},      {"increase_Stat_Sound", 6}, {"lower_Stat_Sound", 6},
                     {"levelUpSound", 60}};
        for (const auto& [sound, every] : blows) {
            // A kind sounds in each tick that its number divides, ten times at once. In tick 30
            // that holds for the first six kinds, which makes 60 new sounds; in ticks 0 and 60 for
            // all seven, which makes 70.
            for (int blow = 0; withEffects && i % every == 0 && blow < 10; ++blow)
                mixer.play(read(sound), 0, account::EFFECTS_VOLUME, 0);
        }
        mixer.mix(moment);
        all.loudest = std::max<double>(all.loudest, mixer.get_Peak());
        for (const float value : moment) {
            all.loudness += value * value;
            all.bent += std::abs(value) > 0.6F;
        }
    }
    const double samples = 1.0 * ticks * static_cast<double>(moment.size());
    return {std::sqrt(all.loudness / samples), all.loudest, all.bent / samples};
}

TEST(sound_mixer, lets_the_music_be_heard_in_the_fullest_wave) {
    const heard music = listen(true, false);
    const heard effects = listen(false, true);
    const heard both = listen(true, true);
    RecordProperty("music", std::to_string(music.loudness));
    RecordProperty("effects", std::to_string(effects.loudness));
    EXPECT_LT(both.loudest, 1.0);
    EXPECT_LT(both.bent, 0.01);
    // Twice the amplitude is 20 * log10(2), about 6 decibels.
    EXPECT_LT(effects.loudness, music.loudness * 2) << "six decibels at most";
}

TEST(sound_mixer, pushes_no_rare_sound_down_in_a_crowd) {
    // Returns only the last moment, the one in which the jingle starts. The crowd has been
    // building up over four moments before that.
    const auto listen_To = [](bool isCrowded, bool hasJingle) {
        sound_mixer mixer;
        std::vector<float> moment(sound_file::rate / 15 * sound_file::sides);
        for (int blow = 0; blow < 4 && isCrowded; ++blow) {
            mixer.play(read("superEffectiveSound"), 0, 0.3, 0);
            mixer.play(read("faintSound"), 0, 0.3, 0);
            mixer.mix(moment);
        }
        if (hasJingle)
            mixer.play(read("candyTakenSound"), 0, 0.3, 0);
        mixer.mix(moment);
        return moment;
    };
    // Taking the crowd away from the full mix must leave the jingle as it sounds alone. If the
    // mixer turned everything down in a crowd, the difference would be smaller.
    const std::vector<float> all = listen_To(true, true), crowd = listen_To(true, false),
                             alone = listen_To(false, true);
    for (std::size_t i = 0; i < all.size(); ++i)
        ASSERT_NEAR(all[i] - crowd[i], alone[i], 1e-5) << i;
}

TEST(sound_mixer, lets_a_jingle_ring_out) {
    sound_mixer mixer;
    std::vector<float> moment(sound_file::rate / 5 * sound_file::sides);
    mixer.play(read("caughtSound"), 0, 1, 0);
    mixer.mix(moment);
    mixer.stop_All();
    // This moment runs from 0.2 to 0.4 seconds, so it holds the last note although stop_All came
    // before it.
    mixer.mix(moment);
    EXPECT_GT(mixer.get_Peak(), 0.1) << "its last note comes after a quarter of a second";
    for (int i = 0; i < 4; ++i)
        mixer.mix(moment);
    // The peak is that of the latest moment only, here the one that ends at 1.2 seconds.
    EXPECT_EQ(mixer.get_Peak(), 0);
}

TEST(sound_mixer, begins_and_ends_without_a_click) {
    sound_mixer mixer;
    // Starts in the middle of the music, so a first sample close to zero comes from fading in and
    // not from a quiet beginning.
    const auto music = mixer.play(read("music_intro"), 10, 1, 20000);
    std::vector<float> moment(sound_file::rate / 20 * sound_file::sides);
    mixer.mix(moment);
    EXPECT_LT(std::abs(moment[0]), 0.001);
    mixer.stop_All();
    EXPECT_FALSE(music->is_Playing());
    // With two interleaved sides, this is the last value of the side to which moment[0] belongs.
    const float last = moment[moment.size() - 2];
    mixer.mix(moment);
    EXPECT_NEAR(moment[0], last, 0.05) << "it fades from where it was";
    // The fade has to be over within one moment, a twentieth of a second.
    EXPECT_EQ(moment[moment.size() - 2], 0);
}

TEST(sounds, effects_begin_and_end_in_silence) {
    for (const auto& file : std::filesystem::directory_iterator(find_Own_Folder("sounds"))) {
        const std::string name = file.path().stem();
        // Music that goes round need not.
        if (name.starts_with("music_") || name == "battleWildMusic")
            continue;
        const auto sound = read(name);
        const std::int16_t* samples = sound->get_Samples();
        // Of the 32768 steps of a 16-bit sample, 400 are about 1.2 percent.
        for (const std::size_t i : {std::size_t{0}, sound->get_Length() - 1})
            EXPECT_LT(std::abs(samples[i]), 400) << name << " clicks at sample " << i;
    }
}

} // namespace

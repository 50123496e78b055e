/*
 * Computes the sounds of notes and drums as lists of float samples at `sampleRate`. `play_Note`
 * looks up a name in the instrument table, whose entries call one of three generators: `strike`
 * adds dying sines, `pluck` runs noise round a loop, and `blow` adds the harmonics of a held tone.
 * It then scales the result by the instrument's gain and the strength. `play_Drum` goes round the
 * table and mixes `thump`, `hiss` and `strike` by a letter. The noise starts from a fixed state in
 * each call, so equal arguments give equal samples.
 */
#include "sound_maker/instruments.h"

#include "sound_maker/wave.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <functional>
#include <numbers>
#include <numeric>

namespace {

constexpr double turn = 2 * std::numbers::pi;

/// The same noise at every build.
class noise {
public:
    float next() {
        state = state * 1664525u + 1013904223u;
        // The upper 24 bits run from 0 to 16777215; divided by 8388608 and less 1 they lie from -1
        // to just below 1.
        return static_cast<float>(state >> 8) / 8388608.f - 1;
    }

private:
    std::uint32_t state = 22222;
};

/// A sine that dies away: its pitch as a multiple of the note, its share of the sound, and how soon it is gone.
struct partial {
    double pitch;
    double share;
    double seconds;
};

// Sums the partials into `length` seconds of sound. The length only cuts the sound off; how fast
// it fades depends on each partial's `seconds` and on the pitch of the note.
std::vector<float> strike(double hertz, double strength, double length, const std::vector<partial>& partials) {
    std::vector<float> out(static_cast<std::size_t>(length * sampleRate));
    for (const partial& p : partials) {
        const double f = hertz * p.pitch;
        // Very high partials are left out: 8.9 times a note of 2000 Hz would be 17800 Hz.
        if (f > 16000)
            continue;
        // High notes die sooner, as on every struck thing.
        const double life = p.seconds * std::pow(440 / std::max(hertz, 60.0), 0.45);
        // A harder stroke sounds brighter: at strength 0.5 partials above 1.5 times the note keep
        // 0.4 + 0.3 = 0.7 of their share, while the lower ones keep all of it.
        const double share = p.share * (p.pitch > 1.5 ? 0.4 + 0.6 * strength : 1);
        for (std::size_t i = 0; i < out.size(); ++i) {
            const double t = 1.0 * i / sampleRate;
            // At t = `life` the factor is exp(-5), less than a hundredth of the start.
            out[i] += static_cast<float>(share * std::exp(-t * 5 / life) * std::sin(turn * f * t));
        }
    }
    // Two milliseconds of rise take the click away; the end fades to nothing.
    const std::size_t rise = sampleRate / 500;
    const std::size_t fall = std::min<std::size_t>(out.size(), sampleRate / 40);
    for (std::size_t i = 0; i < rise && i < out.size(); ++i)
        out[i] *= static_cast<float>(i) / rise;
    // Counts from the end backwards, so the last sample is multiplied by 0.
    for (std::size_t i = 0; i < fall; ++i)
        out[out.size() - 1 - i] *= static_cast<float>(i) / fall;
    return out;
}

/// A plucked string: a burst of noise that runs round and grows softer at every turn.
std::vector<float> pluck(double hertz, double seconds, double strength, double brightness, double life) {
    // The extra quarter of a second is for the fade after the note is let go.
    std::vector<float> out(static_cast<std::size_t>((seconds + 0.25) * sampleRate));
    // The averaging in the loop below delays the sound by half a sample, which is taken off here
    // to keep the pitch true. At a rate of 44100, 440 Hz gives 99.73: 99 whole samples and a part
    // of 0.73.
    const double period = sampleRate / hertz - 0.5;
    const auto whole = static_cast<std::size_t>(period);
    const auto part = static_cast<float>(period - whole);
    std::vector<float> string(whole + 1);
    noise burst;
    float soft = 0;
    // How much of the sharp snap goes into the start. With brightness 0.75 it is 0.75 at strength
    // 1 and about 0.34 at strength 0.
    const auto open = static_cast<float>(brightness * (0.45 + 0.55 * strength));
    for (std::size_t i = 0; i < string.size(); ++i) {
        // Bent at a seventh of its length, with a snap of the nail and a little scratch.
        const float x = static_cast<float>(i) / static_cast<float>(string.size());
        // Rises from -0.5 to 0.5 at 0.14 of the length and falls back towards -0.5.
        const float bent = (x < 0.14f ? x / 0.14f : (1 - x) / 0.86f) - 0.5f;
        const float snap = x < 0.14f ? 0.86f : -0.14f;
        // Smooths the noise; the smaller `open` is, the duller the scratch.
        soft += open * (burst.next() - soft);
        string[i] = bent * (1 - open) + snap * open + 0.35f * soft;
    }
    // A string swings round its rest; anything else is a thump below all hearing.
    const float rest = std::accumulate(string.begin(), string.end(), 0.f) / static_cast<float>(string.size());
    for (float& s : string)
        s -= rest;
    // The loss for one turn, chosen so that hertz * life turns, which take `life` seconds,
    // multiply up to 0.001. The averaging takes more away from the high overtones.
    const auto keep = static_cast<float>(std::pow(0.001, 1 / (hertz * life)));
    std::size_t at = 0;
    float last = 0;
    for (std::size_t i = 0; i < out.size(); ++i) {
        const std::size_t n = string.size();
        // The slot at `at` was written whole + 1 samples ago and the next one `whole` samples ago.
        // Mixing them by `part` gives a delay between two samples, without which high notes would
        // be out of tune.
        const float now = string[at] * part + string[(at + 1) % n] * (1 - part);
        out[i] = now;
        // The mean of two neighbouring samples goes back into the slot just read, which makes the
        // tone softer with each turn.
        string[at] = keep * 0.5f * (now + last);
        last = now;
        at = (at + 1) % n;
    }
    // A finger takes two milliseconds to leave the string.
    const std::size_t rise = std::min<std::size_t>(out.size(), sampleRate / 500);
    for (std::size_t i = 0; i < rise; ++i)
        out[i] *= static_cast<float>(i) / rise;
    const auto held = static_cast<std::size_t>(seconds * sampleRate);
    // Fades in a straight line from the end of the held time to the end of the buffer.
    for (std::size_t i = held; i < out.size(); ++i)
        out[i] *= 1 - static_cast<float>(i - held) / (out.size() - held);
    return out;
}

/// A held tone of whole multiples, with a soft start, a slow beat in its pitch, and breath.
struct blown {
    // Entry h is the strength of the harmonic h + 1, so the first one is the note itself.
    std::vector<double> shares;
    // In seconds, like `release`. Both are divided by, so they must be above 0.
    double attack = 0.05;
    double release = 0.12;
    double vibrato = 0.004;
    double breath = 0;
    /// Voices a little out of tune with each other.
    int choir = 1;
};

// Adds up `choir` voices, each with its own phase and its own sway. The buffer is longer than
// `seconds` by the release, in which the tone fades out.
std::vector<float> blow(double hertz, double seconds, double strength, const blown& how) {
    std::vector<float> out(static_cast<std::size_t>((seconds + how.release) * sampleRate));
    noise air;
    double dull = 0;
    for (int voice = 0; voice < how.choir; ++voice) {
        // One factor for each voice, so `choir` may be 3 at most.
        constexpr std::array offs{1.0, 1.0042, 0.9965};
        const double off = offs[voice];
        const double weight = voice ? 0.45 : 1;
        double phase = 0;
        for (std::size_t i = 0; i < out.size(); ++i) {
            const double t = 1.0 * i / sampleRate;
            // The sway grows to its full width over the first third of a second, and each voice
            // sways at a slightly different speed so that they drift apart.
            const double sway = how.vibrato * std::min(1.0, t * 3) * std::sin(turn * (5.1 + 0.35 * voice) * t);
            // Counts turns and is summed up step by step, so that a changing pitch bends the wave
            // without a jump.
            phase += hertz * off * (1 + sway) / sampleRate;
            double sum = 0;
            for (std::size_t h = 0; h < how.shares.size(); ++h) {
                // Harmonics from 12000 Hz up are left out. Those above the first grow with the
                // strength, from 0.35 to all of their share.
                if (hertz * (h + 1.0) < 12000)
                    sum += how.shares[h] * (h ? 0.35 + 0.65 * strength : 1) * std::sin(turn * phase * (h + 1.0));
            }
            // Only the first voice has breath, so more voices do not add more noise.
            if (voice == 0 && how.breath > 0) {
                dull += 0.2 * (air.next() - dull);
                sum += how.breath * dull;
            }
            const double up = std::min(1.0, t / how.attack);
            const double down = t < seconds ? 1 : std::max(0.0, 1 - (t - seconds) / how.release);
            // The rise is an S-curve with flat ends: a quarter of the way through the attack it is
            // at 0.16, halfway at 0.5. The last divisor is the sum of the voice weights, 1.9 for
            // three voices, and keeps a choir from growing louder with its size.
            out[i] += static_cast<float>(sum * up * up * (3 - 2 * up) * down * weight / (1 + 0.45 * (how.choir - 1)));
        }
    }
    return out;
}

struct instrument {
    std::string_view name;
    /// Makes all of them equally loud, so that the volumes of a score can be compared.
    double gain;
    // May return more samples than `seconds` asks for, since notes ring on; whoever mixes them has
    // to go by the size of the result.
    std::function<std::vector<float>(double hertz, double seconds, double strength)> play;
};

const std::vector<instrument>& get_Instruments() {
    // Built at the first call and shared from then on, so iterators into it from separate calls
    // can be compared.
    static const std::vector<instrument> all = {
        {"musicbox", 0.9,
         [](double f, double, double v) {
             // The second argument has no name because the length of the note is not used: this
             // rings for 1.8 seconds however short the note is. Each inner list is pitch, share
             // and seconds.
             return strike(f, v, 1.8, {{1, .7, 2.4}, {2.004, .2, 1.2}, {4.1, .24, .5}, {7.3, .12, .22}});
         }},
        {"glockenspiel", 1,
         [](double f, double, double v) {
             return strike(f, v, 1.5, {{1, .6, 2}, {2.76, .3, .9}, {5.4, .16, .4}, {8.9, .05, .15}});
         }},
        {"marimba", 1,
         [](double f, double, double v) {
             return strike(f, v, .9, {{1, .85, .9}, {3.93, .22, .25}, {9.2, .08, .08}, {.5, .05, .3}});
         }},
        {"kalimba", 0.9,
         [](double f, double, double v) {
             return strike(f, v, 1.4, {{1, .8, 1.5}, {2.0, .1, .6}, {5.9, .14, .2}, {11.2, .05, .06}});
         }},
        {"bell", 1,
         [](double f, double, double v) {
             return strike(f, v, 2.6, {{.5, .2, 3}, {1, .5, 3}, {1.19, .2, 2.2}, {2, .3, 1.6}, {2.74, .15, 1}});
         }},
        {"piano", 1,
         [](double f, double s, double v) {
             auto note = strike(f, v, s + .5,
                                {{1, .6, 2.2}, {2.001, .3, 1.6}, {3.004, .16, 1.1}, {4.01, .1, .8}, {5.02, .05, .5}});
             const auto held = static_cast<std::size_t>(s * sampleRate);
             // Damps the string once the note is let go. After the remaining half second the
             // factor is exp(-4.5), about 0.011.
             for (std::size_t i = held; i < note.size(); ++i)
                 note[i] *= static_cast<float>(std::exp(-9.0 * (i - held) / sampleRate));
             return note;
         }},
        {"guitar", 2, [](double f, double s, double v) { return pluck(f, s, v, .75, 2.2); }},
        {"ukulele", 2.6, [](double f, double s, double v) { return pluck(f, s, v, .55, .9); }},
        {"harp", 2.1, [](double f, double s, double v) { return pluck(f, s + .8, v, .5, 2.8); }},
        {"banjo", 2.4, [](double f, double s, double v) { return pluck(f, s, v, .95, .6); }},
        {"bass", 0.75,
         [](double f, double s, double v) {
             auto note = strike(f, v, s + .1, {{1, .6, 2.4}, {2, .5, 1.4}, {3, .26, .8}, {4, .12, .4}});
             return note;
         }},
        {"flute", 0.72,
         [](double f, double s, double v) {
             // The values fill `blown` in the order of its fields: shares, attack, release,
             // vibrato, breath, choir. Moving a field there would change these sounds without an
             // error.
             return blow(f, s, v, {{.8, .16, .07, .02}, .06, .1, .005, .09, 1});
         }},
        {"ocarina", 0.65,
         [](double f, double s, double v) {
             return blow(f, s, v, {{.9, .05, .03}, .045, .09, .006, .04, 1});
         }},
        {"whistle", 0.66,
         [](double f, double s, double v) {
             return blow(f, s, v, {{.85, .02}, .04, .06, .009, .05, 1});
         }},
        {"clarinet", 0.68,
         [](double f, double s, double v) {
             // The odd harmonics, at .7, .34, .17 and .07, outweigh the even ones, which gives the
             // hollow tone.
             return blow(f, s, v, {{.7, .04, .34, .03, .17, .02, .07}, .04, .08, .003, .02, 1});
         }},
        {"bassoon", 0.75,
         [](double f, double s, double v) {
             return blow(f, s, v, {{.4, .5, .3, .22, .12, .07, .04}, .03, .07, .002, .01, 1});
         }},
        {"horn", .85,
         [](double f, double s, double v) {
             return blow(f, s, v, {{.6, .4, .28, .16, .1, .05, .03}, .06, .12, .003, .01, 2});
         }},
        {"strings", 1.3,
         [](double f, double s, double v) {
             return blow(f, s, v, {{.5, .3, .2, .13, .09, .06, .04, .03}, .18, .35, .004, 0, 3});
         }},
        {"fiddles", 1.1,
         [](double f, double s, double v) {
             return blow(f, s, v, {{.5, .38, .28, .2, .14, .1, .08, .06}, .016, .06, .004, .02, 3});
         }},
        {"choir", 1.3,
         [](double f, double s, double v) {
             return blow(f, s, v, {{.6, .25, .06, .05, .02}, .22, .4, .006, .03, 3});
         }},
        {"accordion", 1.1,
         [](double f, double s, double v) {
             return blow(f, s, v, {{.4, .3, .25, .18, .14, .1, .07, .05}, .04, .07, .001, 0, 2});
         }},
    };
    return all;
}

// Noise between two pitches: `fast` follows the noise up to about `high`, `slow` up to about
// `low`, and their difference leaves the band between. It dies away to exp(-5) after `life`
// seconds.
std::vector<float> hiss(double seconds, double low, double high, double life, double strength) {
    std::vector<float> out(static_cast<std::size_t>(seconds * sampleRate));
    noise air;
    float slow = 0, fast = 0;
    const auto l = static_cast<float>(1 - std::exp(-turn * low / sampleRate));
    const auto h = static_cast<float>(1 - std::exp(-turn * high / sampleRate));
    for (std::size_t i = 0; i < out.size(); ++i) {
        const float n = air.next();
        slow += l * (n - slow);
        fast += h * (n - fast);
        out[i] = static_cast<float>((fast - slow) * std::exp(-5.0 * i / (life * sampleRate)) * strength);
    }
    return out;
}

// A sine whose pitch drops quickly from `from` to `to`. With 150 and 52 it is at about 88 Hz after
// 1/35 of a second. The buffer runs to 1.3 times `life`, where only exp(-6.5) of the strength is
// left.
std::vector<float> thump(double from, double to, double life, double strength) {
    std::vector<float> out(static_cast<std::size_t>(life * 1.3 * sampleRate));
    double phase = 0;
    for (std::size_t i = 0; i < out.size(); ++i) {
        const double t = 1.0 * i / sampleRate;
        phase += (to + (from - to) * std::exp(-t * 35)) / sampleRate;
        out[i] = static_cast<float>(std::sin(turn * phase) * std::exp(-t * 5 / life) * strength);
    }
    return out;
}

std::vector<float> both(std::vector<float> a, const std::vector<float>& b) {
    // The shorter sound is filled up with silence; without this a longer `b` would be written past
    // the end of `a`.
    a.resize(std::max(a.size(), b.size()));
    for (std::size_t i = 0; i < b.size(); ++i)
        a[i] += b[i];
    return a;
}

} // namespace

bool is_Instrument(std::string_view name) {
    // "drums" has no row in the table, so `play_Note` returns nothing for it; its sounds come from
    // `play_Drum`.
    return name == "drums" || std::ranges::find(get_Instruments(), name, &instrument::name) != get_Instruments().end();
}

std::vector<float> play_Note(std::string_view name, double hertz, double seconds, double strength) {
    const auto found = std::ranges::find(get_Instruments(), name, &instrument::name);
    if (found == get_Instruments().end())
        return {};
    std::vector<float> note = found->play(hertz, seconds, strength);
    // Strength counts twice: the generator used it for the colour of the tone, here it sets the
    // loudness. A guitar with gain 2 at strength 0.5 is multiplied by 1.
    for (float& sample : note)
        sample *= static_cast<float>(found->gain * strength);
    return note;
}

// No gain from the table applies here, so each case carries its own level. An unknown letter gives
// an empty sound.
std::vector<float> play_Drum(char which, double v) {
    switch (which) {
    case 'k':
        return thump(150, 52, .28, .95 * v);
    case 's':
        return both(thump(240, 180, .1, .35 * v), hiss(.2, 900, 9000, .13, .8 * v));
    case 'b':
        return hiss(.18, 1800, 7000, .12, 1.2 * v);
    case 'h':
        return hiss(.06, 7000, 16000, .035, 2.4 * v);
    case 'o':
        return hiss(.3, 6500, 16000, .22, 1.2 * v);
    case 'w':
        // `strike` uses its strength only to dim the higher partials, so `v` is multiplied into
        // the shares as well to set the loudness.
        return strike(1050, v, .09, {{1, .8 * v, .12}, {1.52, .4 * v, .07}});
    case 'c':
        return both(hiss(.14, 1000, 5000, .1, v), hiss(.03, 900, 6000, .02, v));
    case 't':
        return thump(190, 105, .3, .6 * v);
    case 'r':
        return hiss(.08, 5000, 12000, .06, 1.6 * v);
    case 'y':
        return hiss(1.4, 4500, 15000, 1.0, .5 * v);
    case 'g':
        return strike(3300, v, .8, {{1, .2 * v, 1.6}, {1.7, .12 * v, 1.2}, {2.9, .06 * v, .7}});
    default:
        return {};
    }
}

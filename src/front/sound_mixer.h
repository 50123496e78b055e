#pragma once

#include "front/sound_file.h"
#include "platform/services.h"

#include <memory>
#include <vector>

/// Adds up all that plays. It knows no device: whoever owns one asks for the next moment of sound, and keeps that apart
/// from the calls of the game.
class sound_mixer {
public:
    /// The sound of a name, from a position in milliseconds; `loops` is how often it plays. An effect that has only
    /// just begun is not doubled: in a crowd that would only be louder.
    std::shared_ptr<sound_channel> play(const std::shared_ptr<const sound_file>& what, int loops, double volume,
                                        double start, double speed = 1);
    /// Everything fades out: music within a moment, what plays once a little later.
    void stop_All();

    /// The next moment, two sides side by side, 1 being full volume. Louder sums are bent, never cut.
    void mix(std::vector<float>& sum);
    /// The loudest sum of the last moment before it was bent.
    float get_Peak() const { return peak; }

private:
    class voice;

    std::vector<std::shared_ptr<voice>> voices;
    float peak = 0;
};

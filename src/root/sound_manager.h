#pragma once

#include <memory>
#include <string>

class sound_channel;

/// Plays the sounds that the game asks for, each at the volume that the options give to its kind, and keeps the title
/// music from being started twice.
class sound_manager {
public:
    std::shared_ptr<sound_channel> play_Sound(const std::string& sound, const std::string& song, int kind = 1,
                                              int loops = 0, double volume = 0, double start = 0);
    void stop_Sound();

private:
    /// The name of the last music that was asked for since all sound was stopped.
    std::string whichSongName;
};

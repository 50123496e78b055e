/*
 * Passes requests for sound on to the shared sound service, filling in a default volume, and
 * remembers the name of the last music so that a repeated map song is not started again.
 */
#include "root/sound_manager.h"

#include "platform/services.h"
#include "records/account.h"
#include "shell/messages.h"

std::shared_ptr<sound_channel> sound_manager::play_Sound(const std::string& sound, const std::string& song, int kind,
                                                         int loops, double volume, double start) {
    if (sound.empty())
        return nullptr;
    // The part before the first underscore decides: "map_1" and "map" match, "maple_1" does not.
    if (song.substr(0, song.find('_')) == "map") {
        if (song == whichSongName)
            return nullptr;
        get_Services().sounds->stop_All();
    }
    if (kind == SOUND_MUSIC_TYPE)
        whichSongName = song;
    if (volume == 0)
        volume = kind == SOUND_MUSIC_TYPE ? account::MUSIC_VOLUME : account::EFFECTS_VOLUME;
    return get_Services().sounds->play(sound, loops, volume, start);
}

void sound_manager::stop_Sound() {
    whichSongName.clear();
    get_Services().sounds->stop_All();
}

#pragma once

#include "shell/screen.h"

#include <memory>
#include <string>

class sound_channel;

/// What kind of sound is asked for: each has a volume of its own in the options.
enum sound_kind : int { SOUND_MUSIC_TYPE = 1, SOUND_EFFECT_TYPE = 2 };

// What any object of the game can ask of the root. Send them with the functions below.

struct change_screen_message : message_of<MSG_CHANGE_SCREEN> {
    std::unique_ptr<gameObj_Screen> screen;
};

struct play_sound_message : message_of<MSG_PLAY_SOUND> {
    std::string sound;
    std::string song;
    int kind = SOUND_MUSIC_TYPE;
    int loops = 0;
    double volume = 0;
    double start = 0;
    std::shared_ptr<sound_channel> channel;
};

struct stop_sound_message : message_of<MSG_STOP_SOUND> {};

struct get_sponsor_message : message_of<MSG_GET_SPONSOR> {
    std::string sponsor;
};

struct get_original_sponsor_message : message_of<MSG_GET_ORIGINAL_SPONSOR> {
    std::string sponsor;
};

struct hacked_message : message_of<MSG_HACKED> {};

struct get_movie_scene_message : message_of<MSG_GET_MOVIE_SCENE> {
    std::string key;
    std::unique_ptr<gameObj_Screen> scene;
};

struct get_level_screen_message : message_of<MSG_GET_LEVEL_SCREEN> {
    std::unique_ptr<gameObj_Screen> level;
};

struct get_level_select_screen_message : message_of<MSG_GET_LEVEL_SELECT_SCREEN> {
    std::unique_ptr<gameObj_Screen> select;
};

/// Shows a screen in place of the current one; none means the title screen. The sender lives until its event or tick
/// has been handled.
void change_Screen(_obj& from, std::unique_ptr<gameObj_Screen> screen);

/// Plays the sound of that name. Music whose song name begins with "map_" stops all other sound first and is not
/// started again while it is the current song. Volume 0 means the volume set in the options. None when nothing was
/// started.
std::shared_ptr<sound_channel> play_Sound(_obj& from, const std::string& sound, const std::string& song,
                                          int kind = SOUND_MUSIC_TYPE, int loops = 0, double volume = 0,
                                          double start = 0);
/// Stops everything that plays and forgets the current song. There is no other way to stop all sound.
void stop_Sound(_obj& from);

/// The edition that the rules see, "main" for the ordinary one.
std::string get_Sponsor(_obj& from);
/// The edition that was given at the start.
std::string get_Original_Sponsor(_obj& from);

/// Something that was loaded or is to be saved cannot be true: the title screen comes up with a notice.
void send_Hacked(_obj& from);

/// The cut-scene of a key such as "3_start" or "3_end", or none. Show it with `change_Screen`.
std::unique_ptr<gameObj_Screen> get_Movie_Scene(_obj& from, const std::string& key);
/// The level that the current story profile plays.
std::unique_ptr<gameObj_Screen> get_Level_Screen(_obj& from);
/// The level select that holds the level of the current story profile.
std::unique_ptr<gameObj_Screen> get_Level_Select_Screen(_obj& from);

/*
 * Wraps the requests to the root in plain functions. Each one builds its message on the stack,
 * fills in the arguments, sends it up the chain from `from` and, where there is an answer, moves
 * it out of the message. The result of `send_Message` is dropped, so a request that nobody answers
 * gives the field's initial value: an empty string or a null pointer.
 */
#include "shell/messages.h"

#include "platform/services.h"

void change_Screen(_obj& from, std::unique_ptr<gameObj_Screen> screen) {
    change_screen_message ask;
    ask.screen = std::move(screen);
    // The message still owns the screen here; if no object takes it out, it is destroyed when this
    // function returns.
    from.send_Message(ask);
}

std::shared_ptr<sound_channel> play_Sound(_obj& from, const std::string& sound, const std::string& song, int kind,
                                          int loops, double volume, double start) {
    play_sound_message ask;
    ask.sound = sound;
    ask.song = song;
    ask.kind = kind;
    ask.loops = loops;
    ask.volume = volume;
    ask.start = start;
    from.send_Message(ask);
    return std::move(ask.channel);
}

void stop_Sound(_obj& from) {
    stop_sound_message ask;
    from.send_Message(ask);
}

std::string get_Sponsor(_obj& from) {
    get_sponsor_message ask;
    from.send_Message(ask);
    return std::move(ask.sponsor);
}

std::string get_Original_Sponsor(_obj& from) {
    get_original_sponsor_message ask;
    from.send_Message(ask);
    return std::move(ask.sponsor);
}

void send_Hacked(_obj& from) {
    hacked_message ask;
    from.send_Message(ask);
}

std::unique_ptr<gameObj_Screen> get_Movie_Scene(_obj& from, const std::string& key) {
    get_movie_scene_message ask;
    ask.key = key;
    from.send_Message(ask);
    // The move is needed: a `unique_ptr` member cannot be copied, and a member of a local is not
    // moved by itself on return.
    return std::move(ask.scene);
}

std::unique_ptr<gameObj_Screen> get_Level_Screen(_obj& from) {
    get_level_screen_message ask;
    from.send_Message(ask);
    return std::move(ask.level);
}

std::unique_ptr<gameObj_Screen> get_Level_Select_Screen(_obj& from) {
    get_level_select_screen_message ask;
    from.send_Message(ask);
    return std::move(ask.select);
}

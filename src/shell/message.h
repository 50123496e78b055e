#pragma once

/// The codes of the message chain. Some are only sent and some only answered; their numbers stay as they are.
enum message_code : int {
    MSG_CHANGE_SCREEN = 1,
    MSG_PLAY_SOUND = 2,
    MSG_STRING = 3,
    MSG_GET_SPONSOR = 4,
    MSG_CRITTER_FAINTED = 5,
    MSG_CRITTER_ESCAPE = 6,
    MSG_CRITTER_TOWER_FAINTED = 7,
    MSG_GET_PHONE = 8,
    MSG_GET_CRITTER_ABILITY = 10,
    MSG_GET_CRITTER_ATTACK = 11,
    MSG_PUT_CANDY_BACK_ON_LEVEL = 12,
    MSG_GET_CANDY_LIST = 13,
    MSG_LEVEL_ADD_PATH_EFFECT = 14,
    MSG_HACKED = 15,
    MSG_EVOLVED = 16,
    MSG_GET_HELD_ITEM = 19,
    MSG_USED_HELD_ITEM = 20,
    MSG_GET_CRITTER_ABILITY_BY_NUM = 21,
    MSG_STOP_SOUND = 22,
    MSG_LEVEL_MSG = 23,
    MSG_LIFE_BEAM_TUNNEL = 25,
    MSG_GET_SUNSHINE = 26,
    MSG_ADD_TREE = 27,
    MSG_LAST_ATTACK_ON_ME = 29,
    MSG_ADD_DARKNESS = 30,
    MSG_GET_LAST_WAVE_DOWN = 33,
    MSG_GET_TRAINER_PASS = 34,
    MSG_GET_MOVIE_SCENE = 37,
    MSG_GET_LEVEL_SCREEN = 38,
    MSG_GET_LEVEL_SELECT_SCREEN = 39,
    MSG_GET_WAVE = 40,
    MSG_GET_SECRET_WAVE = 41,
    MSG_GET_ORIGINAL_SPONSOR = 42,
    /// Codes from here on belong to a screen and its own dialogs.
    MSG_OWN_DIALOG = 200,
};

/// A question or an order that climbs the chain of parents until an object answers it.
/// Every code has one type, which carries the arguments up and the answer back; the compiler checks both.
struct message {
    const message_code code;

    /// This message as the given type, or none when it is another.
    template <class kind>
    kind* as() {
        return code == kind::number ? static_cast<kind*>(this) : nullptr;
    }

protected:
    explicit message(message_code which) : code(which) {}
    ~message() = default;
};

/// The base of each message type: struct faint_message : message_of<MSG_CRITTER_FAINTED> { critter& who; };
template <message_code Number>
struct message_of : message {
    static constexpr message_code number = Number;
    message_of() : message(Number) {}
};

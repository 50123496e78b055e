/*
 * Fetches wave scripts by message: whoever answers fills `script`, which starts out null and is
 * moved to the caller.
 */
#include "level/wave_messages.h"

std::unique_ptr<wave> get_Wave(_obj& from, screen_Level& level) {
    get_wave_message ask{{}, level, {}};
    from.send_Message(ask);
    return std::move(ask.script);
}

std::unique_ptr<wave> get_Secret_Wave(_obj& from, screen_Level& level, int secret) {
    get_secret_wave_message ask{{}, level, secret, {}};
    from.send_Message(ask);
    return std::move(ask.script);
}

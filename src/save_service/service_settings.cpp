/*
 * Fills the settings from the command line and prints the help text to stderr. Reading goes
 * through the words once and stops at the first that it can't use; what was set before that stays
 * set, so the settings count only if `read` returns true.
 */
#include "save_service/service_settings.h"

#include "platform/web_form.h"

#include <cstdio>

bool service_settings::read(int count, char** words) {
    // The first word is the name of the program.
    for (int i = 1; i < count; ++i) {
        const std::string name = words[i];
        if (name == "--companion" || name == "--anew" || name == "--new-password") {
            (name == "--companion" ? companion : name == "--anew" ? anew : newPassword) = true;
            // These three stand alone; any other name takes the word after it as its value.
            continue;
        }
        // Steps on to the value. A name at the very end has none and is refused.
        if (++i >= count)
            return false;
        const std::string value = words[i];
        // The comma expressions store the text and yield true; numbers must lie within their
        // limits, so a port of 65536 fails. A name given twice keeps its last value, except for
        // `--balancer`, which collects them. An unknown name falls through to false.
        const bool isGood = name == "--data"          ? (data = value, true)
                            : name == "--certificate" ? (certificate = value, true)
                            : name == "--key"         ? (key = value, true)
                            : name == "--address"     ? (address = value, true)
                            : name == "--port"        ? read_Whole_Number(value, 0, 65535, port)
                            : name == "--balancer"    ? (balancers.push_back(value), true)
                            : name == "--connections" ? read_Whole_Number(value, 1, 1 << 20, connections)
                            : name == "--lines"       ? read_Whole_Number(value, 1, 1 << 20, lines)
                            : name == "--body"        ? read_Whole_Number(value, 1, 1 << 20, body)
                            : name == "--accounts"    ? read_Whole_Number(value, 0, 1 << 30, accounts)
                            : name == "--room"        ? read_Whole_Number(value, 0, 1 << 30, room)
                                                      : false;
        if (!isGood)
            return false;
    }
    // The folder is a must. Certificate and key come together or not at all: one without the other
    // makes the two sides differ.
    return !data.empty() && certificate.empty() == key.empty();
}

void service_settings::explain() {
    std::fputs("kova3_save_service --data FOLDER [SETTINGS]\n"
               "  --address 127.0.0.1  where it listens; 0.0.0.0 or :: for other machines\n"
               "  --port N             the last one without it, or any that is free\n"
               "  --certificate FILE --key FILE  instead of those that it makes itself\n"
               "  --connections 4000   lines that can be open at the same time\n"
               "  --lines 100          those of them that one address can have\n"
               "  --balancer ADDRESS   may ask for others, and says for whom; can be given again\n"
               "  --body 1024          KB of the largest request\n"
               "  --accounts 60        new accounts in an hour from one address\n"
               "  --room 2048          MB of the disk that are kept for those who play already\n"
               "  --companion          serves the game that started it, through a socket file, and ends with it\n"
               "  --anew               puts the saves aside first and begins without any\n"
               "kova3_save_service --data FOLDER --new-password  gives a player a new password\n",
               stderr);
}

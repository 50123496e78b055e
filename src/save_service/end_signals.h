#pragma once

#include <csignal>

/// What asks the service to end. It holds them back in all threads and waits for them in one, so that what is being
/// saved is finished first.
inline sigset_t get_End_Signals() {
    sigset_t ends;
    sigemptyset(&ends);
    sigaddset(&ends, SIGTERM);
    sigaddset(&ends, SIGINT);
    return ends;
}

/// Those, and the one that asks it to read its certificate again.
inline sigset_t get_Signals() {
    sigset_t all = get_End_Signals();
    sigaddset(&all, SIGHUP);
    return all;
}

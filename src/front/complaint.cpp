/*
 * Prints to stderr first; the message box, which waits until it is closed, works even before SDL
 * is initialised.
 */
#include "front/complaint.h"

#include <cstdio>

#include <SDL.h>
#include <unistd.h>

void complain(const std::string& why, bool isPlaying) {
    std::fprintf(stderr, "kova3: %s\n", why.c_str());
    if (isPlaying && !isatty(STDERR_FILENO))
        SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, "Kova3", why.c_str(), nullptr);
}

#pragma once

#include "shell/screen.h"

/// Turns progress in the story into training levels, and tells the player of new ones.
class alertTraining {
public:
    explicit alertTraining(gameObj_Screen& screen) : myScreen(screen) {}

    void check_Training_Alert();
    /// A story level was lost more than once in a row, and there is somewhere to train.
    static bool would_Help();

private:
    gameObj_Screen& myScreen;
};

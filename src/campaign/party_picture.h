#pragma once

#include "platform/clip.h"

#include <memory>
#include <vector>

class profile_story;

/// Everybody who fought, in the scene after a won level: they hop into the picture one after the other, the last caught
/// one last.
class party_picture {
public:
    /// The scene stands at its beginning. It shows the first friend already.
    party_picture(clip& scene, const profile_story& story);

    /// One tick. Answers the species of the last one in the tick in which it has landed, else 0.
    int run();

private:
    struct guest {
        int species;
        std::unique_ptr<clip> picture;
        std::unique_ptr<clip> shadow;
        double ground;
    };
    std::vector<guest> guests;
    int tick = 0;
};

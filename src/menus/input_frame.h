#pragma once

#include "platform/clip.h"

#include <string>

/// The frame drawn round an input field shows whether one can type in it now. In the art it has the name of the field
/// with "_frame" behind it, and the frames "plain", "hot", "typing" and "refused".
class input_frame {
public:
    explicit input_frame(std::string fieldName) : name(std::move(fieldName)) {}

    /// Once a tick.
    void run(clip& background) const;
    /// True when something is in the field; else its frame says so until something is.
    bool check_Filled(clip& background);

private:
    std::string name;
    bool refused = false;
};

#pragma once

#include "shell/check.h"

#include <memory>
#include <string>
#include <vector>

class _waves_enabled;
class wave;

/// Builds the wave script of the level that the current story plays.
class waveUtility {
public:
    /// That of the first level for a number that has none.
    static std::unique_ptr<wave> get_Wave(_waves_enabled& level);
    static std::unique_ptr<wave> get_Secret_Wave(_waves_enabled& level);
};

/// The paths on which the enemies of a level come, those of its secret wave included.
std::vector<std::string> get_Wave_Paths(int level, bool training);

void check_Waves(fault_list& faults);

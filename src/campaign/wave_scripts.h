#pragma once

#include <memory>

class _waves_enabled;
class wave;
struct script_row;

/// The wave script that plays such a row.
std::unique_ptr<wave> make_Wave(_waves_enabled& level, const script_row& row);

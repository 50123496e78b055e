#pragma once

#include <string>

/// Says on the console what is missing or broken, each text once in a run.
void report_Once(const std::string& fault);

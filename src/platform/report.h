#pragma once

#include <string>

/// Says on the console what is missing or broken, each text once in a run.
void report_Once(const std::string& fault);

/// The same for what the code looks for in a drawing and does not find. A played script then has failed.
void report_Gap(const std::string& fault);
bool was_Gap_Found();

#pragma once

#include <string>
#include <vector>

/// The faults found in the tables and files of the game, one line each.
class fault_list {
public:
    void add(const std::string& where, const std::string& what) { lines.push_back(where + ": " + what); }
    const std::vector<std::string>& get() const { return lines; }

private:
    std::vector<std::string> lines;
};

/// Walks every table and file and follows every reference. The game does this with `--check` and prints what it finds.
/// A folder with data of its own has a function void check_Something(fault_list&), which is called here.
fault_list check_All();

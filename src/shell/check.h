#pragma once

#include <string>
#include <vector>

/// The faults found in the tables and files of the game, one line each.
class fault_list {
public:
    void add(const std::string& where, const std::string& what) { add(where + ": " + what); }
    void add(const std::string& line) { lines.push_back(line); }
    const std::vector<std::string>& get() const { return lines; }

private:
    std::vector<std::string> lines;
};

/// Notes every child and label that a clip lacks although code uses it. Children may be paths such as "block_1/a1".
void check_Clip(fault_list& faults, const std::string& clip, const std::vector<std::string>& children,
                const std::vector<std::string>& labels = {});

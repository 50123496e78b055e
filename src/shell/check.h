#pragma once

#include "platform/data_file.h"

#include <functional>
#include <sstream>
#include <string>
#include <string_view>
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

/// One row of a data file; its faults name file and line.
class row_check {
public:
    row_check(fault_list& all, std::string_view file, const data_row& which)
        : row(which), faults(all), where(std::string(file) + ":" + std::to_string(which.line)) {}

    void need(bool holds, const std::string& what) const {
        if (!holds)
            faults.add(where, what);
    }
    template <class kind>
    kind number(std::string_view text, kind low, kind high, const std::string& what) const {
        const std::optional<kind> value = to_Exact<kind>(text);
        const bool fits = value && *value >= low && *value <= high;
        if (!fits) {
            std::ostringstream fault;
            fault << what << " is \"" << text << "\", not " << low << " to " << high;
            faults.add(where, fault.str());
        }
        return value.value_or(kind{});
    }
    /// All words of a cell.
    std::vector<int> numbers(std::string_view text, int low, int high, const std::string& what) const;

    const data_row& row;

private:
    fault_list& faults;
    std::string where;
};

/// Hands over every row of a data file that has as many cells as it should.
void check_Rows(fault_list& faults, const char* file, std::size_t cells,
                const std::function<void(const row_check&)>& check);

/// The children of a clip by their names, as sums of lists.
namespace part_lists {
using names = std::vector<std::string>;
names operator+(names a, const names& b);
/// "level_1" to "level_5" and the like.
names count(const std::string& prefix, int first, int last, const std::string& rest = "");
} // namespace part_lists

/// Notes every child and label that a clip lacks although code uses it. Children may be paths such as "block_1/a1".
void check_Clip(fault_list& faults, const std::string& clip, const std::vector<std::string>& children,
                const std::vector<std::string>& labels = {});

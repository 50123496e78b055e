#pragma once

#include <string>
#include <string_view>

// Numbers travel to the save service and back as letters, one for each decimal digit. The letters and the two numbers
// of the checksum are the same for game and service, and never change.

/// The letters of a number of 0 or more.
std::string convertIntToString(int whichNumber);
/// The number of such letters: -100 when one of them is no digit letter, 0 for an empty text.
int convertStringToInt(std::string_view which);
/// The check value of a text, 0 or more.
int create_Check_Sum(std::string_view text);

/// Asked of every number that has arrived.
constexpr bool is_Between(int value, int least, int most) {
    return value >= least && value <= most;
}

/// Reads and writes the values of a data block: each number has its length before it, and the block its own.
class dataExtracter {
public:
    explicit dataExtracter(std::string text = {}) : data(std::move(text)) {}

    std::string data;

    int get_Next_Value_Single_Digit();
    int get_Next_Value();
    /// For numbers that may have ten digits.
    int get_Next_Value_Double();
    /// The characters as they stand.
    std::string get_Next_Value_String_Form();

    int get_Index() const { return static_cast<int>(currentIndex); }
    /// False as soon as something could not be read; all further values are 0.
    bool is_Good() const { return isGood; }
    /// Opens a block. A count read from it cannot be larger than what is left, so no list is made for rubbish.
    void open_Block() { blockLength = get_Next_Value(); }
    int get_Count();
    /// True when the block has been read to its very end.
    bool is_Closed() const { return isGood && get_Index() == blockLength; }

    void create_Value(int newValue, bool doDoubleValue = false);
    void create_Value_From_String(const std::string& newValue);
    /// Puts the length of the whole block before it.
    void close_Block();

private:
    std::string_view take(std::size_t length);
    int take_Number(std::size_t length);

    std::size_t currentIndex = 0;
    int blockLength = 0;
    bool isGood = true;
};

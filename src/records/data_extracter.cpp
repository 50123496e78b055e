/*
 * Turns numbers and short texts into the letters of the save service and back. Reading goes
 * through one cursor: take hands out the next characters and moves on, take_Number makes a number
 * of them, and the other readers build on these two. Nothing sets isGood back to true after a
 * failure, so a caller may read a run of values and ask is_Good or is_Closed once at the end.
 * Writing appends to data, and close_Block comes last, once per block.
 */
#include "records/data_extracter.h"

#include <cstdint>

namespace {

constexpr std::string_view letterList = "wkzbqmtrxd";
constexpr std::uint32_t checkStart = 5137;
constexpr std::uint32_t checkMultiplier = 397;

} // namespace

std::string convertIntToString(int whichNumber) {
    std::string text = std::to_string(whichNumber < 0 ? 0 : whichNumber);
    for (char& digit : text)
        digit = letterList[static_cast<std::size_t>(digit - '0')];
    return text;
}

int convertStringToInt(std::string_view which) {
    std::int64_t number = 0;
    for (const char letter : which) {
        const auto digit = letterList.find(letter);
        if (digit == std::string_view::npos)
            return -100;
        // The sum is kept in 64 bits and tested after each digit, so it cannot overflow before the
        // limit is noticed.
        number = number * 10 + static_cast<std::int64_t>(digit);
        if (number > INT32_MAX)
            return -100;
    }
    return static_cast<int>(number);
}

int create_Check_Sum(std::string_view text) {
    std::uint32_t sum = checkStart;
    for (const char c : text) {
        // Only lower-case letters and digits count: "a1" gives 5137 + 1 + 1 = 5139, and times 397
        // that is 2040183.
        if (c >= 'a' && c <= 'z')
            sum += static_cast<std::uint32_t>(c - 'a' + 1);
        else if (c >= '0' && c <= '9')
            sum += static_cast<std::uint32_t>(c - '0');
    }
    // The code has no sign, so the top bit is left out.
    return static_cast<int>(sum * checkMultiplier & 0x7FFFFFFF);
}

std::string_view dataExtracter::take(std::size_t length) {
    // The length is compared with what is left, not added to currentIndex, so a huge length cannot
    // wrap round.
    if (!isGood || length > data.size() - currentIndex) {
        isGood = false;
        return {};
    }
    const std::string_view part = std::string_view(data).substr(currentIndex, length);
    currentIndex += length;
    return part;
}

int dataExtracter::take_Number(std::size_t length) {
    const std::string_view letters = take(length);
    const int number = letters.empty() ? 0 : convertStringToInt(letters);
    // An empty text would convert to 0, so it is refused separately: a number has at least one
    // letter.
    if (number < 0 || letters.empty())
        isGood = false;
    return isGood ? number : 0;
}

int dataExtracter::get_Next_Value_Single_Digit() {
    return take_Number(1);
}

int dataExtracter::get_Next_Value() {
    // One letter of length, then the number: "bkzw" is three digits, 120.
    return take_Number(static_cast<std::size_t>(take_Number(1)));
}

int dataExtracter::get_Next_Value_Double() {
    // The length has a length too: in "zkw" the z announces two letters, and kw announces ten
    // digits.
    const int digits = take_Number(static_cast<std::size_t>(take_Number(1)));
    return take_Number(static_cast<std::size_t>(digits));
}

std::string dataExtracter::get_Next_Value_String_Form() {
    return std::string(take(static_cast<std::size_t>(take_Number(1))));
}

int dataExtracter::get_Count() {
    const int count = get_Next_Value();
    if (static_cast<std::size_t>(count) > data.size() - currentIndex)
        isGood = false;
    return isGood ? count : 0;
}

void dataExtracter::create_Value(int newValue, bool doDoubleValue) {
    const std::string letters = convertIntToString(newValue);
    const std::string length = convertIntToString(static_cast<int>(letters.size()));
    // A ten-digit number needs this form, because get_Next_Value reads just one letter of length.
    if (doDoubleValue)
        data += convertIntToString(static_cast<int>(length.size()));
    data += length + letters;
}

void dataExtracter::create_Value_From_String(const std::string& newValue) {
    // Cut to nine characters, the most that one letter of length can announce.
    const std::string text = newValue.substr(0, 9);
    data += convertIntToString(static_cast<int>(text.size())) + text;
}

void dataExtracter::close_Block() {
    // The header counts itself, so its own length is found by trying.
    std::size_t digits = std::to_string(data.size()).size();
    std::size_t total = data.size() + 1 + digits;
    // With 97 characters the first try gives 100, which has three digits, not two; the second
    // gives 101, and that fits.
    while (std::to_string(total).size() != digits) {
        digits = std::to_string(total).size();
        total = data.size() + 1 + digits;
    }
    data = convertIntToString(static_cast<int>(digits)) + convertIntToString(static_cast<int>(total)) + data;
}

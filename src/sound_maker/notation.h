#pragma once

#include <sstream>
#include <stdexcept>
#include <string>
#include <vector>

// What scores and recipes have in common: lines of words, and notes.

/// Something in a score or recipe that cannot be read.
class score_fault : public std::runtime_error {
public:
    using runtime_error::runtime_error;
    score_fault(int line, const std::string& what) : runtime_error("line " + std::to_string(line) + ": " + what) {}
};

/// A line that says something: its first word, and the others, to be taken one after the other.
struct score_line {
    int number = 0;
    std::string first;
    std::istringstream rest;

    template <class... kinds>
    void take(kinds&... values) {
        if (!(rest >> ... >> values))
            throw score_fault(number, "\"" + first + "\" lacks a value");
    }
};

/// The lines of a text without its remarks.
std::vector<score_line> read_Lines(const std::string& text);

/// The pitch of a note such as "c4", "f#5" or "bb3"; 0 when it is none.
double get_Hertz(const std::string& note);
/// The pitches of a chord such as C, Am, F#m7 or Gsus, laid close round middle C; empty when it is none.
std::vector<double> get_Chord(const std::string& symbol);

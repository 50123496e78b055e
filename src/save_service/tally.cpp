/*
 * Lets a count sink only when it is read, so that no timer has to run.
 */
#include "save_service/tally.h"

#include <algorithm>

double tally::get(const std::string& name) {
    const count* known = counts.find(name);
    return known ? std::max(0.0, known->number - (clock::now() - known->at) / fading) : 0;
}

void tally::add(const std::string& name, double howMuch) {
    const double number = std::max(0.0, get(name) + howMuch);
    if (number > 0)
        counts[name] = {number, clock::now()};
    else
        counts.erase(name);
}

// With a count of 4.5 and `most` at 5 it is half of `fading`.
tally::seconds tally::get_Wait(const std::string& name, double most) {
    return std::max(0.0, get(name) + 1 - most) * fading;
}

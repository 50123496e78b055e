/*
 * Plays a piece of music written as a grid of columns. read_Score turns the text into settings,
 * voices and sections and checks that they fit together, so that play_Score can look up names and
 * repeat lines without further tests. play_Score then walks through the sections in their order,
 * reads each column as notes or drums, and lays the sounds into one wave. Faults in single columns
 * show only then, as score_fault naming section and voice. Room and loudness are applied to the
 * finished whole.
 */
#include "sound_maker/score.h"

#include "sound_maker/instruments.h"
#include "sound_maker/notation.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <sstream>
#include <vector>

namespace {

// One player: what it plays, how loud, and where it stands from -1, left, to 1, right.
struct voice {
    std::string instrument;
    double volume = 1;
    double side = 0;
};

// Holds the columns of each voice by its name; shorter lines are repeated up to the length of the
// longest, kept in columns.
struct section {
    std::map<std::string, std::vector<std::string>> lines;
    std::size_t columns = 0;
};

struct score {
    double tempo = 110;
    int grid = 2;
    double swing = 0;
    double room = 0.2;
    double roomSeconds = 1.4;
    double loudness = 0.14;
    bool loops = false;
    std::map<std::string, voice> voices;
    std::map<std::string, section> sections;
    std::vector<std::string> order;
};

// Reads line by line, so a voice must be declared before its first columns and a section opened
// before them. Words for settings are matched first, which means a voice named like one could not
// play.
score read_Score(const std::string& text) {
    score s;
    std::string current;
    for (score_line& line : read_Lines(text)) {
        const std::string& first = line.first;
        if (first == "tempo") {
            line.take(s.tempo);
        } else if (first == "grid") {
            line.take(s.grid);
        } else if (first == "swing") {
            line.take(s.swing);
        } else if (first == "room") {
            line.take(s.room, s.roomSeconds);
        } else if (first == "loudness") {
            line.take(s.loudness);
        } else if (first == "loop") {
            s.loops = true;
        } else if (first == "voice") {
            std::string name;
            voice v;
            // All four values must be written; the defaults of voice do not stand in for missing
            // ones.
            line.take(name, v.instrument, v.volume, v.side);
            if (!is_Instrument(v.instrument))
                throw score_fault(line.number, "there is no instrument \"" + v.instrument + "\"");
            s.voices[name] = v;
        } else if (first == "order") {
            for (std::string name; line.rest >> name;)
                s.order.push_back(name);
        } else if (first == "section") {
            line.take(current);
        } else if (s.voices.contains(first) && !current.empty()) {
            // A section comes into being with its first line of columns, so one that stays empty
            // is unknown to the order. Further lines of the same voice add to its columns.
            std::vector<std::string>& columns = s.sections[current].lines[first];
            for (std::string column; line.rest >> column;) {
                if (column != "|")
                    columns.push_back(column);
            }
            // Also keeps the lengths above 0, which the remainders below and in play_Score divide
            // by.
            if (columns.empty())
                throw score_fault(line.number, "\"" + first + "\" plays nothing");
        } else {
            throw score_fault(line.number, "\"" + first + "\" is neither a setting nor a voice");
        }
    }
    for (auto& [name, part] : s.sections) {
        for (const auto& [who, columns] : part.lines)
            part.columns = std::max(part.columns, columns.size());
        for (const auto& [who, columns] : part.lines) {
            // A line of 4 columns fits a section of 16 by playing four times, one of 6 does not.
            if (part.columns % columns.size() != 0)
                throw score_fault("section " + name + ": " + who + " has " + std::to_string(columns.size()) +
                                  " columns, which do not fill " + std::to_string(part.columns));
        }
    }
    if (s.order.empty())
        throw score_fault("no \"order\" says which sections are played");
    for (const std::string& name : s.order) {
        if (!s.sections.contains(name))
            throw score_fault("there is no section \"" + name + "\"");
    }
    return s;
}

/// What one column says: the notes that begin there and how strongly.
struct column {
    std::vector<double> pitches;
    std::string drums;
    double strength = 0.75;
};

// Takes the marks off the end first: "c4!!" has strength 0.75 + 0.4 = 1.15, which play_Score
// limits to 1, and "c4," has 0.5. For drums each remaining letter is a stroke, all at the same
// time. Otherwise the word is a chord, or else notes joined by "+".
column read_Column(std::string word, const std::string& instrument, const std::string& where) {
    column c;
    while (word.ends_with('!') || word.ends_with(',')) {
        c.strength += word.back() == '!' ? 0.2 : -0.25;
        word.pop_back();
    }
    if (instrument == "drums") {
        c.drums = word;
        return c;
    }
    c.pitches = get_Chord(word);
    if (c.pitches.empty()) {
        std::istringstream notes(word);
        for (std::string note; std::getline(notes, note, '+');) {
            if (const double hertz = get_Hertz(note); hertz > 0)
                c.pitches.push_back(hertz);
        }
    }
    if (c.pitches.empty())
        throw score_fault(where + ": \"" + word + "\" is no note");
    return c;
}

} // namespace

wave play_Score(const std::string& text) {
    const score s = read_Score(text);
    // Seconds per column: a tempo of 120 with a grid of 2 gives 0.25.
    const double width = 60 / s.tempo / s.grid;
    std::size_t columns = 0;
    for (const std::string& name : s.order)
        columns += s.sections.at(name).columns;
    wave out;
    // The full length must stand before the first note, because in a loop lay wraps round this
    // size and does not extend it.
    out.resize(static_cast<std::size_t>(columns * width * sampleRate));

    std::size_t begin = 0;
    for (const std::string& name : s.order) {
        const section& part = s.sections.at(name);
        for (const auto& [who, line] : part.lines) {
            const voice& v = s.voices.at(who);
            for (std::size_t i = 0; i < part.columns; ++i) {
                const std::string& word = line[i % line.size()];
                // A "-" belongs to the note before it, which has already counted it in held.
                if (word == "." || word == "-")
                    continue;
                const column c = read_Column(word, v.instrument, name + " " + who);
                std::size_t held = 1;
                // Counts the note and its dashes, "c4 - - ." giving 3. It stops at the end of the
                // section, so no note is held into the next one.
                while (i + held < part.columns && line[(i + held) % line.size()] == "-")
                    ++held;
                // Off-beats come late by the swing, and nobody plays quite like a machine.
                const double late = i % 2 ? s.swing * width : 0;
                // Shifts by up to 4 milliseconds, worked out from the column and the length of the
                // voice's name, so the same score comes out the same each time.
                const double human = 0.004 * std::sin(12.9898 * (begin + i) + who.size());
                // The shift can be negative, as in the first column for a name of four letters,
                // and lay needs a start of at least 0.
                const double start = std::max(0.0, (begin + i) * width + late + human);
                const double strength = std::clamp(c.strength + 0.05 * std::sin(7.3 * (begin + i)), 0.1, 1.0);
                for (const char drum : c.drums) {
                    const std::vector<float> stroke = play_Drum(drum, strength);
                    if (stroke.empty())
                        throw score_fault(name + " " + who + ": there is no drum \"" + drum + '"');
                    lay(out, stroke, start, v.volume, v.side, s.loops);
                }
                for (std::size_t n = 0; n < c.pitches.size(); ++n) {
                    // Keeps chords about as loud as single notes: each of four notes gets half the
                    // volume.
                    const double volume = v.volume / std::sqrt(static_cast<double>(c.pitches.size()));
                    // Notes follow each other by 11 milliseconds, like a strum, from the lowest up
                    // in a chord. Holding 0.95 of the time leaves a small gap before the next
                    // note.
                    lay(out, play_Note(v.instrument, c.pitches[n], held * width * 0.95, strength), start + 0.011 * n,
                        volume, v.side, s.loops);
                }
            }
        }
        begin += part.columns;
    }
    // In a loop nothing has changed the length, so the end still meets the beginning on the beat.
    add_Room(out, s.room, s.roomSeconds, s.loops);
    level_Out(out, s.loudness);
    return out;
}

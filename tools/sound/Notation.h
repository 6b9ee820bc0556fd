#pragma once

#include <map>
#include <string>
#include <vector>

namespace vistrel::tools {

// One note. Times are in steps, pitches in semitones with middle C at 60.
struct ScoreNote {
    double start = 0;
    double length = 1;
    double pitch = 60;
    double glide = 0; // Semitones by which the pitch moves over the note's length.
    double strength = 1;
};

// Reads the text in which notes are written (see content/sounds/README.md), with one score's names and metre.
// Mistakes throw std::runtime_error, quoting the word.
struct Notation {
    std::map<std::string, std::string> chords;
    std::map<std::string, std::string> patterns;
    int stepsPerBar = 8;

    // The notes of `text`, as written.
    std::vector<ScoreNote> Read(const std::string& text) const;

    // The chords of `text`, each broken up by `figure`. With `pedal` a note rings on until its chord ends.
    std::vector<ScoreNote> ReadBroken(const std::string& text, const std::string& figure, bool pedal) const;
};

} // namespace vistrel::tools

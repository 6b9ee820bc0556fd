#pragma once

#include "sound/Instrument.h"
#include "sound/Notation.h"

#include <filesystem>
#include <vector>

namespace vistrel::tools {

// The part of one instrument.
struct ScoreTrack {
    Instrument instrument;
    std::vector<ScoreNote> notes;
    double gain = 0; // In decibels.
    double pan = 0;  // -1 is left, 1 is right.
};

// Everything that a sound's source file says.
struct Score {
    bool isMusic = false;
    double secondsPerStep = 0;
    double loopSteps = 0; // 0 for a sound that plays once.
    double level = 0;     // Decibels above the usual loudness of its kind.
    double reverbMix = 0;
    double reverbSeconds = 0;
    std::vector<ScoreTrack> tracks;
};

// Throws std::runtime_error, naming the place in the file.
Score ReadScore(const std::filesystem::path& source);

} // namespace vistrel::tools

#pragma once

#include "sound/Notation.h"
#include "sound/Signal.h"

#include <string>
#include <vector>

namespace vistrel::tools {

// One of the ways in which a body vibrates: a sine wave that dies away.
struct InstrumentMode {
    double ratio; // Its frequency over the note's.
    double amplitude;
    double life; // How long it rings, as a share of the instrument's decay.
};

// A sounding body: its modes, a band of noise around the note's pitch, and how a note begins and ends.
// Times are in seconds.
struct Instrument {
    double attack;
    double decay;   // Middle C falls by 60 dB in this time; higher notes are shorter.
    double release; // The fade after the note's written end; 0 lets it ring out.
    std::vector<InstrumentMode> modes;
    double noise = 0;
    double noiseLife = 1; // As a mode's life.

    // A built-in instrument. Throws std::runtime_error, listing the names, for an unknown one.
    static Instrument Named(const std::string& name);

    // The sound of `note` from its start until it has faded to nothing.
    MonoSignal Play(const ScoreNote& note, double secondsPerStep, NoiseSource& random) const;
};

} // namespace vistrel::tools

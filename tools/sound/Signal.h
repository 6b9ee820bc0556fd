#pragma once

#include <cmath>
#include <cstddef>
#include <cstdint>
#include <numbers>
#include <vector>

namespace vistrel::tools {

constexpr int SoundSampleRate = 44100;

// The left and right samples of one instant; full scale is 1.
struct StereoFrame {
    float left = 0;
    float right = 0;
};

using MonoSignal = std::vector<float>;
using StereoSignal = std::vector<StereoFrame>;

inline std::size_t SampleCount(double seconds) {
    return static_cast<std::size_t>(std::llround(seconds * SoundSampleRate));
}

inline double RadiansPerSample(double hertz) {
    return 2 * std::numbers::pi * hertz / SoundSampleRate;
}

inline double DecibelsToGain(double decibels) {
    return std::pow(10.0, decibels / 20);
}

// A first-order filter: a mild slope of 6 dB an octave, with no resonance.
class OnePoleFilter {
public:
    explicit OnePoleFilter(double hertz) : rate(1 - std::exp(-RadiansPerSample(hertz))) {}

    double LowPass(double input) { return state += rate * (input - state); }
    double HighPass(double input) { return input - LowPass(input); }

private:
    double rate;
    double state = 0;
};

// Random numbers in -1..1 that are the same with every standard library, unlike those of the distributions.
class NoiseSource {
public:
    double Next() {
        state = state * 6364136223846793005ULL + 1442695040888963407ULL;
        return static_cast<std::int32_t>(state >> 32) / 2147483648.0;
    }

private:
    std::uint64_t state = 1;
};

} // namespace vistrel::tools

#include "sound/Instrument.h"

#include <algorithm>
#include <complex>
#include <map>
#include <stdexcept>
#include <utility>

namespace vistrel::tools {
namespace {

constexpr double MiddleC = 60;
constexpr double SemitonesToHalveDecay = 30;
constexpr double RingOutFade = 0.25;    // The share of a freely ringing note over which it is faded.
constexpr double SofteningHertz = 4500; // Modes above this are played ever more quietly.
constexpr double HighestHertz = 12000;
constexpr std::size_t TuningInterval = 32; // Samples between two steps of a glide.

// Bars and tines have overtones far from whole multiples; pairs of near ratios beat slowly, as doubled strings do.
const std::map<std::string, Instrument> Instruments = {
    // clang-format off
    //            attack decay release  modes                                                     noise, its life
    {"marimba",  {0.003, 1.3,  0,    {{1, 1, 1}, {3.99, 0.22, 0.25}, {9.9, 0.04, 0.08}},          0.15, 0.03}},
    {"musicbox", {0.002, 3.2,  0,    {{1, 0.9, 1}, {1.001, 0.1, 1}, {2, 0.1, 0.5}, {3, 0.03, 0.3},
                                      {6.27, 0.07, 0.1}}}},
    {"bell",     {0.003, 3.5,  0,    {{1, 0.8, 1}, {1.003, 0.2, 0.9}, {2, 0.22, 0.6}, {2.76, 0.13, 0.3},
                                      {5.4, 0.05, 0.15}}}},
    {"vibes",    {0.005, 4.5,  0.5,  {{1, 0.85, 1}, {1.008, 0.15, 1}, {4, 0.16, 0.25}, {10, 0.02, 0.06}}}},
    {"pluck",    {0.004, 2.6,  0.3,  {{1, 0.9, 1}, {2, 0.42, 0.6}, {3.001, 0.22, 0.4}, {4.003, 0.09, 0.28},
                                      {6.01, 0.04, 0.15}, {7.02, 0.025, 0.1}},                    0.08, 0.02}},
    {"piano",    {0.007, 5.5,  0.35, {{1, 0.55, 0.35}, {1.0007, 0.4, 1}, {2.001, 0.3, 0.3}, {2.003, 0.12, 0.7},
                                      {3.005, 0.16, 0.35}, {4.011, 0.08, 0.25}, {5.022, 0.035, 0.18},
                                      {6.04, 0.015, 0.12}},                                       0.08, 0.015}},
    {"pad",      {0.7,   60,   1.0,  {{1, 0.6, 1}, {0.997, 0.18, 1}, {1.004, 0.18, 1}, {2.003, 0.2, 1},
                                      {1.996, 0.1, 1}, {3.002, 0.07, 1}}}},
    {"flute",    {0.06,  20,   0.18, {{1, 0.9, 1}, {1.007, 0.07, 1}, {2, 0.16, 1}, {3, 0.07, 1}}, 0.03, 0.3}},
    {"bass",     {0.012, 2.2,  0.15, {{1, 1, 1}, {2, 0.45, 0.6}, {3, 0.18, 0.35}, {4, 0.06, 0.2}}}},
    {"wood",     {0.002, 0.16, 0,    {{1, 1, 1}, {2.57, 0.25, 0.5}, {4.2, 0.08, 0.3}},            0.3,  0.25}},
    {"drop",     {0.005, 0.5,  0.05, {{1, 1, 1}, {2, 0.08, 0.5}}}},
    {"bark",     {0.015, 0.8,  0.05, {{1, 0.6, 1}, {2, 0.7, 0.8}, {3, 0.45, 0.6}, {4, 0.2, 0.5},
                                      {5, 0.1, 0.4}},                                             0.5,  0.6}},
    {"shaker",   {0.015, 0.5,  0,    {},                                                          1}},
    {"air",      {0.12,  30,   0.2,  {},                                                          1}},
    // clang-format on
};

// A note as the synthesiser needs it: a frequency at each sample, and a time to die away in.
struct Voice {
    double pitch;
    double glide;
    double heldSamples;
    double decay;

    double HertzAt(std::size_t sample) const {
        const double progress = std::min(1.0, static_cast<double>(sample) / heldSamples);
        return 440 * std::exp2((pitch + glide * progress - 69) / 12);
    }

    double LossPerSample(double life) const { return DecibelsToGain(-60 / (decay * life * SoundSampleRate)); }

    // After twice its time a sound is 120 dB down, and not worth computing.
    std::size_t AudibleSamples(double life, const MonoSignal& signal) const {
        return std::min(signal.size(), SampleCount(2 * decay * life));
    }
};

void AddMode(MonoSignal& signal, const Voice& voice, const InstrumentMode& mode, double strength) {
    const double hertz = voice.HertzAt(0) * mode.ratio;
    if (hertz > HighestHertz)
        return;
    // A softer stroke excites the overtones less.
    const double brightness = mode.ratio > 1.5 ? std::sqrt(strength) : 1;
    const double loss = voice.LossPerSample(mode.life);
    const std::size_t count = voice.AudibleSamples(mode.life, signal);

    // The wave is a point that turns about the origin and spirals inwards.
    std::complex<double> point = mode.amplitude * brightness / (1 + std::pow(hertz / SofteningHertz, 2));
    std::complex<double> turn = std::polar(loss, RadiansPerSample(hertz));
    for (std::size_t index = 0; index < count; ++index) {
        if (voice.glide != 0 && index % TuningInterval == 0)
            turn = std::polar(loss, RadiansPerSample(voice.HertzAt(index) * mode.ratio));
        signal[index] += static_cast<float>(point.imag());
        point *= turn;
    }
}

// White noise through a resonator at the note's pitch, about equally loud at every pitch. The difference of two samples
// is taken in place of the sample, which keeps the highs that make a hiss, and drops the bass that would muffle it.
void AddNoise(MonoSignal& signal, const Voice& voice, double amplitude, double life, NoiseSource& random) {
    constexpr double RelativeBandwidth = 0.2;
    const double loss = voice.LossPerSample(life);
    const std::size_t count = voice.AudibleSamples(life, signal);
    std::complex<double> point;
    std::complex<double> turn;
    double drive = 0;
    double level = 0;
    double last = 0;
    for (std::size_t index = 0; index < count; ++index) {
        if (index % TuningInterval == 0) {
            const double angle = RadiansPerSample(voice.HertzAt(index));
            turn = std::polar(std::exp(-angle * RelativeBandwidth), angle);
            drive = std::sqrt(1 - std::norm(turn));
            level = 1 / (2 * std::sin(angle / 2));
        }
        point = point * turn + drive * random.Next();
        signal[index] += static_cast<float>(amplitude * level * (point.imag() - std::exchange(last, point.imag())));
        amplitude *= loss;
    }
}

// Rises from 0 to 1 over `length` samples, with no corner at either end.
double Swell(std::size_t position, std::size_t length) {
    if (position >= length)
        return 1;
    const double share = static_cast<double>(position) / static_cast<double>(length);
    return share * share * (3 - 2 * share);
}

} // namespace

Instrument Instrument::Named(const std::string& name) {
    if (const auto found = Instruments.find(name); found != Instruments.end())
        return found->second;
    std::string message = "there is no instrument \"" + name + "\"; there are:";
    for (const auto& entry : Instruments)
        message += " " + entry.first;
    throw std::runtime_error(message);
}

MonoSignal Instrument::Play(const ScoreNote& note, double secondsPerStep, NoiseSource& random) const {
    const double held = note.length * secondsPerStep;
    const Voice voice{note.pitch, note.glide, held * SoundSampleRate,
                      decay * std::exp2((MiddleC - note.pitch) / SemitonesToHalveDecay)};
    const bool damped = release > 0;
    MonoSignal signal(SampleCount(damped ? held + release : voice.decay));

    for (const InstrumentMode& mode : modes)
        AddMode(signal, voice, mode, note.strength);
    if (noise > 0)
        AddNoise(signal, voice, noise, noiseLife, random);

    const std::size_t fadeIn = SampleCount(attack);
    const std::size_t fadeOut = SampleCount(damped ? release : voice.decay * RingOutFade);
    for (std::size_t index = 0; index < signal.size(); ++index)
        signal[index] *=
            static_cast<float>(note.strength * Swell(index, fadeIn) * Swell(signal.size() - 1 - index, fadeOut));
    return signal;
}

} // namespace vistrel::tools

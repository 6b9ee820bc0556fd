/*
 * Turns a score into a finished stereo signal. Each track's notes are synthesised one by one and
 * added into a shared mix, which grows as later sounds need room. The whole mix then passes
 * through steps whose order matters: reverb first, so that the echo is there to be folded into a
 * loop or trimmed, and loudness last, because the steps before it change the level.
 */
#include "sound/Mixer.h"

#include "sound/Reverb.h"
#include "sound/Score.h"

#include <algorithm>

namespace vistrel::tools {
namespace {

// Decibels of full scale. An effect is judged by its loudest moment, music by its whole length.
constexpr double EffectLoudness = -15;
constexpr double MusicLoudness = -27;
constexpr double HighestPeak = -1;
constexpr double MomentSeconds = 0.15;
constexpr double QuietBassHertz = 150; // The ear makes little of what is below this.

constexpr double RumbleHertz = 25;
constexpr double InaudibleTail = -48; // Decibels below the peak.
constexpr double EndFadeSeconds = 0.04;

// Music is played a little unevenly, as by hand.
constexpr double MostLateSeconds = 0.012;
constexpr double StrengthSpread = 0.08;

void PlayTrack(StereoSignal& mix, const Score& score, const ScoreTrack& track) {
    // Pan runs from -1 to 1 and the angle from 0 to a quarter turn. The squares of the two gains
    // then have the same sum at any pan, so a sound keeps its power as it moves; in the middle
    // both are about 0.71 of the track's gain.
    const double angle = (track.pan + 1) * std::numbers::pi / 4;
    const auto left = static_cast<float>(DecibelsToGain(track.gain) * std::cos(angle));
    const auto right = static_cast<float>(DecibelsToGain(track.gain) * std::sin(angle));
    NoiseSource random;
    for (ScoreNote note : track.notes) {
        double seconds = note.start * score.secondsPerStep;
        if (score.isMusic) {
            // Notes are only moved later, since one at step 0 has no room to come early.
            seconds += MostLateSeconds * std::abs(random.Next());
            note.strength *= 1 + StrengthSpread * random.Next();
        }
        const MonoSignal sound = track.instrument.Play(note, score.secondsPerStep, random);
        const std::size_t start = SampleCount(seconds);
        mix.resize(std::max(mix.size(), start + sound.size()));
        for (std::size_t index = 0; index < sound.size(); ++index) {
            mix[start + index].left += sound[index] * left;
            mix[start + index].right += sound[index] * right;
        }
    }
}

void RemoveRumble(StereoSignal& signal) {
    OnePoleFilter left(RumbleHertz);
    OnePoleFilter right(RumbleHertz);
    for (StereoFrame& frame : signal)
        frame = {static_cast<float>(left.HighPass(frame.left)), static_cast<float>(right.HighPass(frame.right))};
}

float Height(const StereoFrame& frame) {
    return std::max(std::abs(frame.left), std::abs(frame.right));
}

double Peak(const StereoSignal& signal) {
    return Height(std::ranges::max(signal, {}, Height));
}

void Amplify(StereoFrame& frame, double gain) {
    frame.left *= static_cast<float>(gain);
    frame.right *= static_cast<float>(gain);
}

// What rings on past the end is laid over the beginning, just as it would sound the second time round.
void WrapTail(StereoSignal& signal, std::size_t length) {
    // A tail longer than the loop goes round more than once: with a length of 100, frame 250 lands
    // on 50. `length` must not be 0.
    for (std::size_t index = length; index < signal.size(); ++index) {
        signal[index % length].left += signal[index].left;
        signal[index % length].right += signal[index].right;
    }
    signal.resize(length);
}

void TrimTail(StereoSignal& signal) {
    const double inaudible = Peak(signal) * DecibelsToGain(InaudibleTail);
    // Stops at the loudest frame at the latest, and at once in a silent signal, where nothing is
    // below 0, so the signal never runs empty.
    while (Height(signal.back()) < inaudible)
        signal.pop_back();
    const std::size_t fade = std::min(SampleCount(EndFadeSeconds), signal.size());
    for (std::size_t index = 0; index < fade; ++index)
        Amplify(signal[signal.size() - 1 - index], static_cast<double>(index) / static_cast<double>(fade));
}

// The root mean square of the loudest stretch of `window` samples, with the bass counting for less.
double Loudness(const StereoSignal& signal, std::size_t window) {
    OnePoleFilter left(QuietBassHertz);
    OnePoleFilter right(QuietBassHertz);
    // Running sums: entry n is the energy of the first n frames, so any stretch costs one
    // subtraction. With a window of 3, the fifth frame takes entry 5 less entry 2.
    std::vector<double> energyBefore{0};
    double most = 0;
    for (const StereoFrame& frame : signal) {
        const double power = (std::pow(left.HighPass(frame.left), 2) + std::pow(right.HighPass(frame.right), 2)) / 2;
        const std::size_t end = energyBefore.size();
        energyBefore.push_back(energyBefore.back() + power);
        most = std::max(most, energyBefore[end] - energyBefore[end - std::min(end, window)]);
    }
    return std::sqrt(most / static_cast<double>(window));
}

void MatchLoudness(StereoSignal& signal, const Score& score) {
    const double wanted = DecibelsToGain((score.isMusic ? MusicLoudness : EffectLoudness) + score.level);
    const double loudness = Loudness(signal, score.isMusic ? signal.size() : SampleCount(MomentSeconds));
    if (loudness == 0)
        return;
    // The peak limit wins over the wanted loudness. At level 0, an effect with loudness 0.1 and
    // peak 0.8 wants a gain of 1.78, but 0.89 / 0.8 allows only 1.11.
    const double gain = std::min(wanted / loudness, DecibelsToGain(HighestPeak) / Peak(signal));
    for (StereoFrame& frame : signal)
        Amplify(frame, gain);
}

} // namespace

StereoSignal MixScore(const Score& score) {
    StereoSignal mix;
    for (const ScoreTrack& track : score.tracks)
        PlayTrack(mix, score, track);
    AddReverb(mix, score.reverbMix, score.reverbSeconds);
    RemoveRumble(mix);
    if (score.loopSteps > 0)
        WrapTail(mix, SampleCount(score.loopSteps * score.secondsPerStep));
    else
        TrimTail(mix);
    MatchLoudness(mix, score);
    return mix;
}

} // namespace vistrel::tools

/*
 * Turns written text into notes in two stages. The text is first cut at its spaces into strokes,
 * with patterns expanded in place, and then the tones of each stroke become notes with a numeric
 * pitch. Time is not kept apart: a stroke begins where the last one in the list ends, so strokes
 * have to be appended in playing order, and a rest needs one too. A figure goes through the same
 * first stage, but its tones are places in a chord.
 */
#include "sound/Notation.h"

#include "base/Strings.h"

#include <algorithm>
#include <cmath>
#include <sstream>
#include <stdexcept>

namespace vistrel::tools {
namespace {

constexpr int DeepestPattern = 16;
constexpr double StepTolerance = 1e-6;

// One written word: what sounds (nothing for a rest), when, for how long and how strongly.
struct Stroke {
    std::vector<std::string> tones;
    double start = 0;
    double length = 1;
    double strength = 1;

    double End() const { return start + length; }
};

double ReadPositiveNumber(const std::string& text) {
    const double value = ParseDouble(text).value_or(0);
    if (value <= 0)
        throw std::runtime_error("\"" + text + "\" is not a number above 0");
    return value;
}

// Cuts `mark` and the number after it off the end of `word`; the number is 1 when there is no mark.
double TakeSuffix(std::string& word, char mark) {
    const std::size_t place = word.rfind(mark);
    if (place == std::string::npos)
        return 1;
    const double value = ReadPositiveNumber(word.substr(place + 1));
    word.erase(place);
    return value;
}

int ReadPitch(const std::string& name) {
    // A letter's place in this string is its distance from C in semitones. "A4" gives 12 * 5 + 9 =
    // 69 and "Bb3" gives 12 * 4 + 11 - 1 = 58.
    const std::string semitones = "C.D.EF.G.A.B";
    const bool sharp = name.size() == 3 && name[1] == '#';
    const bool flat = name.size() == 3 && name[1] == 'b';
    if (!(name.size() == 2 || sharp || flat) || name[0] < 'A' || name[0] > 'G' || name.back() < '0' ||
        name.back() > '8')
        throw std::runtime_error("\"" + name + "\" is not a note");
    const int octave = name.back() - '0';
    return 12 * (octave + 1) + static_cast<int>(semitones.find(name[0])) + sharp - flat;
}

const std::string& LookUp(const std::map<std::string, std::string>& table, const std::string& name) {
    const auto found = table.find(name);
    if (found == table.end())
        throw std::runtime_error("\"" + name + "\" is not defined");
    return found->second;
}

Stroke ReadStroke(const Notation& notation, std::string word, double start) {
    Stroke stroke;
    stroke.start = start;
    stroke.strength = TakeSuffix(word, '@');
    stroke.length = TakeSuffix(word, ':');
    if (word == ".")
        return stroke;
    if (word.starts_with('[') && word.ends_with(']'))
        word = LookUp(notation.chords, word.substr(1, word.size() - 2));
    std::istringstream tones(word);
    for (std::string tone; std::getline(tones, tone, '+');)
        stroke.tones.push_back(tone);
    return stroke;
}

void AppendStrokes(const Notation& notation, const std::string& text, std::vector<Stroke>& strokes, int depth = 0) {
    if (depth > DeepestPattern)
        throw std::runtime_error("a pattern contains itself");
    std::istringstream words(text);
    for (std::string word; words >> word;) {
        const double now = strokes.empty() ? 0 : strokes.back().End();
        if (word == "|") {
            // Bars are measured from the start of the whole text, even inside a pattern. The
            // tolerance takes up rounding in sums of fractional lengths.
            if (std::abs(std::remainder(now, notation.stepsPerBar)) > StepTolerance)
                throw std::runtime_error("bar " +
                                         std::to_string(std::max(1L, std::lround(now / notation.stepsPerBar))) +
                                         " has the wrong length, in \"" + text + "\"");
        } else if (word.starts_with('$')) {
            const double times = TakeSuffix(word, '*');
            for (int time = 0; time < times; ++time)
                AppendStrokes(notation, LookUp(notation.patterns, word.substr(1)), strokes, depth + 1);
        } else {
            strokes.push_back(ReadStroke(notation, word, now));
        }
    }
}

std::vector<Stroke> ReadStrokes(const Notation& notation, const std::string& text) {
    std::vector<Stroke> strokes;
    AppendStrokes(notation, text, strokes);
    return strokes;
}

ScoreNote MakeNote(const std::string& tone, double start, double length, double strength) {
    // "C4>E4" starts at 60 and glides by 64 - 60 = 4 semitones.
    const std::size_t arrow = tone.find('>');
    const double pitch = ReadPitch(tone.substr(0, arrow));
    const double glide = arrow == std::string::npos ? 0 : ReadPitch(tone.substr(arrow + 1)) - pitch;
    return {start, length, pitch, glide, strength};
}

const std::string& ToneOfChord(const Stroke& chord, const std::string& number) {
    // Places count from 1, and only whole ones within the chord pass, which keeps the index below
    // in range.
    const double place = ReadPositiveNumber(number);
    if (place != std::floor(place) || place > static_cast<double>(chord.tones.size()))
        throw std::runtime_error("the figure asks for note " + number + " of a chord that has " +
                                 std::to_string(chord.tones.size()));
    return chord.tones[static_cast<std::size_t>(place) - 1];
}

// Repeats the figure from its first stroke until the chord ends, cutting the last stroke short if
// need be. The figure must not be empty. For a chord of 4 steps the figure "1 2 3" plays places 1,
// 2, 3, 1, each 1 step long; with `pedal` they last 4, 3, 2 and 1 steps.
void BreakChord(const Stroke& chord, const std::vector<Stroke>& figure, bool pedal, std::vector<ScoreNote>& notes) {
    double now = chord.start;
    // Without the tolerance, a sum that falls just short of the end would add a sliver of a note.
    for (std::size_t index = 0; now < chord.End() - StepTolerance; ++index) {
        const Stroke& stroke = figure[index % figure.size()];
        const double left = chord.End() - now;
        const double length = pedal ? left : std::min(stroke.length, left);
        for (const std::string& number : stroke.tones)
            notes.push_back(MakeNote(ToneOfChord(chord, number), now, length, chord.strength * stroke.strength));
        now += stroke.length;
    }
}

} // namespace

std::vector<ScoreNote> Notation::Read(const std::string& text) const {
    std::vector<ScoreNote> notes;
    for (const Stroke& stroke : ReadStrokes(*this, text))
        for (const std::string& tone : stroke.tones)
            notes.push_back(MakeNote(tone, stroke.start, stroke.length, stroke.strength));
    return notes;
}

std::vector<ScoreNote> Notation::ReadBroken(const std::string& text, const std::string& figure, bool pedal) const {
    const std::vector<Stroke> figureStrokes = ReadStrokes(*this, figure);
    if (figureStrokes.empty())
        throw std::runtime_error("the figure is empty");
    std::vector<ScoreNote> notes;
    // A rest has no tones for the figure to pick from, so it is passed over.
    for (const Stroke& chord : ReadStrokes(*this, text))
        if (!chord.tones.empty())
            BreakChord(chord, figureStrokes, pedal, notes);
    return notes;
}

} // namespace vistrel::tools

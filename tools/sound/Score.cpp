/*
 * Reads a score from a JSON file and checks it on the way, throwing std::runtime_error at the
 * first mistake it finds. The chords, patterns and metre are read before the tracks, because a
 * track's notes are written in terms of them, and the length of the loop is worked out before them
 * too, because each track is checked against it. Values pass through small readers that check
 * their type and, for numbers, their range.
 */
#include "sound/Score.h"

#include "base/Json.h"
#include "base/Strings.h"

#include <algorithm>
#include <stdexcept>

namespace vistrel::tools {
namespace {

// Without this a misspelt key would go unnoticed and the default would be used in its place.
void RefuseOtherKeys(const Json& object, std::initializer_list<std::string_view> known) {
    if (!object.IsObject())
        throw std::runtime_error("an object is expected");
    for (const auto& [key, value] : object.Entries())
        if (std::ranges::find(known, key) == known.end())
            throw std::runtime_error("unknown key \"" + key + "\"");
}

void Require(bool holds, const std::string& key, const std::string& expected) {
    if (!holds)
        throw std::runtime_error("\"" + key + "\" must be " + expected);
}

double ReadNumber(const Json& object, const std::string& key, double fallback, double least, double most) {
    // The fallback is not held to the range. So "bars" may fall back to 0, for no loop, though 1
    // is the least that can be written, and an instrument may keep a release of 0.
    if (object[key].IsNull())
        return fallback;
    const Json& value = object[key];
    Require(value.IsNumber() && value.AsDouble() >= least && value.AsDouble() <= most, key,
            "a number from " + Json(least).Dump() + " to " + Json(most).Dump());
    return value.AsDouble();
}

bool ReadFlag(const Json& object, const std::string& key) {
    Require(object[key].IsNull() || object[key].IsBool(), key, "true or false");
    return object[key].AsBool();
}

std::string ReadText(const Json& object, const std::string& key) {
    Require(object[key].IsString(), key, "a text");
    return object[key].AsString();
}

std::map<std::string, std::string> ReadTexts(const Json& object, const std::string& key) {
    Require(object[key].IsNull() || object[key].IsObject(), key, "an object of names and their notes");
    std::map<std::string, std::string> texts;
    // Passing the inner object makes a complaint name the entry at fault, not the whole table.
    for (const auto& [name, text] : object[key].Entries())
        texts[name] = ReadText(object[key], name);
    return texts;
}

Instrument ReadInstrument(const Json& object) {
    Instrument instrument = Instrument::Named(ReadText(object, "instrument"));
    instrument.attack = ReadNumber(object, "attack", instrument.attack, 0.001, 10);
    instrument.decay = ReadNumber(object, "decay", instrument.decay, 0.02, 60);
    instrument.release = ReadNumber(object, "release", instrument.release, 0.01, 10);
    return instrument;
}

std::vector<ScoreNote> ReadNotes(const Json& object, const Notation& notation) {
    const std::string text = ReadText(object, "notes");
    std::vector<ScoreNote> notes =
        object["figure"].IsNull() ? notation.Read(text)
                                  : notation.ReadBroken(text, ReadText(object, "figure"), ReadFlag(object, "pedal"));
    // Text made only of rests ends up here too. ReadTrack relies on there being a last note.
    if (notes.empty())
        throw std::runtime_error("there are no notes");
    // Only the pitch has to move: a glide is relative to it and follows along.
    const double transpose = ReadNumber(object, "transpose", 0, -36, 36);
    for (ScoreNote& note : notes)
        note.pitch += transpose;
    return notes;
}

ScoreTrack ReadTrack(const Json& object, const Notation& notation, double loopSteps) {
    RefuseOtherKeys(
        object, {"instrument", "notes", "figure", "pedal", "transpose", "gain", "pan", "attack", "decay", "release"});
    ScoreTrack track{ReadInstrument(object), ReadNotes(object, notation), ReadNumber(object, "gain", 0, -60, 20),
                     ReadNumber(object, "pan", 0, -1, 1)};
    // Notes come in order of their start, so the last one decides. With 4 bars of 8 steps a note
    // may start at step 31 and ring on past 32, but not start there.
    if (loopSteps > 0 && track.notes.back().start >= loopSteps)
        throw std::runtime_error("the notes go on past the last bar");
    return track;
}

} // namespace

Score ReadScore(const std::filesystem::path& source) {
    const Json root = ReadJson(source);
    RefuseOtherKeys(root, {"music", "step", "stepsPerBar", "bars", "level", "reverb", "reverbSeconds", "chords",
                           "patterns", "tracks"});
    const Notation notation{ReadTexts(root, "chords"), ReadTexts(root, "patterns"),
                            static_cast<int>(ReadNumber(root, "stepsPerBar", 8, 1, 64))};
    Score score;
    // Read first, as the defaults for the reverb depend on it.
    score.isMusic = ReadFlag(root, "music");
    score.secondsPerStep = ReadNumber(root, "step", 0.1, 0.005, 4);
    score.loopSteps = ReadNumber(root, "bars", 0, 1, 256) * notation.stepsPerBar;
    score.level = ReadNumber(root, "level", 0, -30, 10);
    score.reverbMix = ReadNumber(root, "reverb", score.isMusic ? 0.4 : 0.2, 0, 1);
    score.reverbSeconds = ReadNumber(root, "reverbSeconds", score.isMusic ? 2.2 : 0.8, 0.1, 8);
    for (const Json& track : root["tracks"].Items()) {
        try {
            score.tracks.push_back(ReadTrack(track, notation, score.loopSteps));
        } catch (const std::runtime_error& error) {
            // The track that failed was not added, so its number is one more than the count.
            throw std::runtime_error("track " + std::to_string(score.tracks.size() + 1) + ": " + error.what());
        }
    }
    if (score.tracks.empty())
        throw std::runtime_error("there are no tracks");
    return score;
}

} // namespace vistrel::tools

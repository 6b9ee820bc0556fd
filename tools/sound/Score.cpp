#include "Score.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <fstream>
#include <stdexcept>

namespace vistrel {

namespace {

using nlohmann::json;

/// Runs `read`, and puts `place` before the message of whatever it throws.
template <typename Read> auto Within(const std::string& place, Read read) {
    try {
        return read();
    } catch (const std::exception& error) {
        throw std::runtime_error(place + ": " + error.what());
    }
}

void RefuseOtherKeys(const json& object, std::initializer_list<std::string_view> known) {
    if (!object.is_object())
        throw std::runtime_error("an object is expected");
    for (const auto& item : object.items())
        if (std::ranges::find(known, item.key()) == known.end())
            throw std::runtime_error("unknown key \"" + item.key() + "\"");
}

double ReadNumber(const json& object, const std::string& key, double fallback, double least, double most) {
    if (!object.contains(key))
        return fallback;
    const json& value = object.at(key);
    if (!value.is_number() || value.get<double>() < least || value.get<double>() > most)
        throw std::runtime_error("\"" + key + "\" must be a number from " + json(least).dump() + " to " +
                                 json(most).dump());
    return value.get<double>();
}

std::string ReadText(const json& object, const std::string& key) {
    return Within(key, [&] { return object.at(key).get<std::string>(); });
}

std::map<std::string, std::string> ReadTexts(const json& object, const std::string& key) {
    return Within(key, [&] { return object.value(key, std::map<std::string, std::string>()); });
}

Instrument ReadInstrument(const json& object) {
    Instrument instrument = Instrument::Named(ReadText(object, "instrument"));
    instrument.attack = ReadNumber(object, "attack", instrument.attack, 0.001, 10);
    instrument.decay = ReadNumber(object, "decay", instrument.decay, 0.02, 60);
    instrument.release = ReadNumber(object, "release", instrument.release, 0.01, 10);
    return instrument;
}

std::vector<ScoreNote> ReadNotes(const json& object, const Notation& notation) {
    const std::string text = ReadText(object, "notes");
    std::vector<ScoreNote> notes =
        object.contains("figure") ? notation.ReadBroken(text, ReadText(object, "figure"), object.value("pedal", false))
                                  : notation.Read(text);
    if (notes.empty())
        throw std::runtime_error("there are no notes");
    const double transpose = ReadNumber(object, "transpose", 0, -36, 36);
    for (ScoreNote& note : notes)
        note.pitch += transpose;
    return notes;
}

ScoreTrack ReadTrack(const json& object, const Notation& notation, double loopSteps) {
    RefuseOtherKeys(
        object, {"instrument", "notes", "figure", "pedal", "transpose", "gain", "pan", "attack", "decay", "release"});
    ScoreTrack track{ReadInstrument(object), ReadNotes(object, notation), ReadNumber(object, "gain", 0, -60, 20),
                     ReadNumber(object, "pan", 0, -1, 1)};
    if (loopSteps > 0 && track.notes.back().start >= loopSteps)
        throw std::runtime_error("the notes go on past the last bar");
    return track;
}

Score ReadDocument(const json& root) {
    RefuseOtherKeys(root, {"music", "step", "stepsPerBar", "bars", "level", "reverb", "reverbSeconds", "chords",
                           "patterns", "tracks"});
    const Notation notation{ReadTexts(root, "chords"), ReadTexts(root, "patterns"),
                            static_cast<int>(ReadNumber(root, "stepsPerBar", 8, 1, 64))};
    Score score;
    score.isMusic = Within("music", [&] { return root.value("music", false); });
    score.secondsPerStep = ReadNumber(root, "step", 0.1, 0.005, 4);
    score.loopSteps = ReadNumber(root, "bars", 0, 1, 256) * notation.stepsPerBar;
    score.level = ReadNumber(root, "level", 0, -30, 10);
    score.reverbMix = ReadNumber(root, "reverb", score.isMusic ? 0.4 : 0.2, 0, 1);
    score.reverbSeconds = ReadNumber(root, "reverbSeconds", score.isMusic ? 2.2 : 0.8, 0.1, 8);
    for (const json& track : root.at("tracks")) {
        const std::string place = "track " + std::to_string(score.tracks.size() + 1);
        score.tracks.push_back(Within(place, [&] { return ReadTrack(track, notation, score.loopSteps); }));
    }
    if (score.tracks.empty())
        throw std::runtime_error("there are no tracks");
    return score;
}

} // namespace

Score ReadScore(const std::filesystem::path& source) {
    return Within(source.string(), [&] {
        std::ifstream file(source);
        if (!file)
            throw std::runtime_error("cannot be read");
        return ReadDocument(json::parse(file, nullptr, /*allow_exceptions=*/true, /*ignore_comments=*/true));
    });
}

} // namespace vistrel

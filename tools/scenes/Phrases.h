#pragma once

#include "scenes/Results.h"

#include <span>

namespace vistrel::tools {

// A sentence that stands for one record of the format. Its pattern has plain words, and gaps <KIND:KEY> whose value
// goes under that key ("a.b" is a key within a key). The kinds are clip, clips, int, real, word, colour, direction,
// axis, comparison and ease. The gap <subject> is one or more clips that an event belongs to.
struct Phrase {
    const char* pattern;
    script::Kind kind;
    const char* rest = "{}"; // of the record, as JSON: what the gaps do not fill
};

struct PhraseMatch {
    Json record;
    std::vector<SceneClip*> subjects;
};

// Reads the first phrase that fits, so a longer one must stand before one that it begins with.
std::optional<PhraseMatch> MatchPhrase(Words& words, std::span<const Phrase> phrases, Scene& scene);

std::string ReadColour(Words& words);
int ReadEase(Words& words);
// "is", "is not", "is above", "is below", "is at least" or "is at most".
scenes::CompareType ReadComparison(Words& words);
scenes::Direction ReadDirection(Words& words);

} // namespace vistrel::tools

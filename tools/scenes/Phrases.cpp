/*
 * Turns sentences into Json records by way of a table of patterns. MatchPhrase picks the first
 * pattern that Fits accepts on a copy of the words, then walks the same pattern again on the real
 * words, fills each gap through ReadGap and lays the value over the record with Nested. The first
 * pass only decides, while the second consumes words and throws, so a wrong value ends in an error
 * and does not lead on to the next phrase. The readers at the end take one value each and work
 * without a pattern too.
 */
#include "scenes/Phrases.h"

#include "levels/Animation.h"

#include <sstream>

namespace vistrel::tools {
namespace {

// The result is the place in the list, counted from 0, so the order of the choices is part of the
// format: for x, y, z the word "z" gives 2.
int ReadChoice(Words& words, std::initializer_list<const char*> choices) {
    std::string list;
    for (int index = 0; const char* choice : choices) {
        if (words.Take(choice))
            return index;
        list += (index++ ? ", " : "") + std::string(choice);
    }
    throw words.Expected("one of " + list);
}

Json ReadGap(const std::string& kind, Words& words, Scene& scene) {
    if (kind == "clip")
        return scene.Clip(words).id;
    if (kind == "clips")
        return script::Ids(scene.Clips(words));
    if (kind == "int")
        return words.Integer();
    if (kind == "real")
        return words.Number();
    if (kind == "colour")
        return ReadColour(words);
    if (kind == "direction")
        return static_cast<int>(ReadDirection(words));
    if (kind == "axis")
        return ReadChoice(words, {"x", "y", "z"});
    if (kind == "comparison")
        return static_cast<int>(ReadComparison(words));
    if (kind == "ease")
        return ReadEase(words);
    return words.Word("a word");
}

// Judges by the plain words alone, so that a slip in a gap is reported as what it is.
bool Fits(Words words, const char* pattern) {
    std::istringstream pieces(pattern);
    for (std::string piece; pieces >> piece;) {
        if (!piece.starts_with('<')) {
            if (!words.Take(piece))
                return false;
        } else if (piece.starts_with("<comparison")) {
            // A comparison can be one word or several, so the judging ends here, and what the
            // pattern has after it is left to the second pass.
            return words.Peek() == "is";
        } else {
            // Any other gap takes one word of whatever kind, and a list goes on after each comma.
            // A sentence that ends right after a comma does not fit.
            do {
                if (words.AtEnd())
                    return false;
                words.Word("a word");
            } while ((piece.starts_with("<clips") || piece == "<subject>") && words.Take(","));
        }
    }
    // Words left over are no obstacle: they stay unread for the caller.
    return true;
}

// Builds from the last key outward: "a.b" with 5 gives {"a": {"b": 5}}. Without a dot, substr
// takes the whole key and the value goes in as it is.
Json Nested(const std::string& key, Json value) {
    const size_t dot = key.find('.');
    return Json::Object({{key.substr(0, dot), dot == key.npos ? value : Nested(key.substr(dot + 1), value)}});
}

} // namespace

std::optional<PhraseMatch> MatchPhrase(Words& words, std::span<const Phrase> phrases, Scene& scene) {
    const auto phrase = std::ranges::find_if(phrases, [&](const Phrase& p) { return Fits(words, p.pattern); });
    if (phrase == phrases.end())
        return std::nullopt;

    PhraseMatch match{script::Record(phrase->kind, Json::Parse(phrase->rest).value().Entries())};
    std::istringstream pieces(phrase->pattern);
    for (std::string piece; pieces >> piece;) {
        // In "<int:a.b>" the colon is at 4, so the kind is the 3 characters from 1, and the key
        // the 9 - 4 - 2 = 3 before the closing bracket.
        const size_t colon = piece.find(':');
        if (piece == "<subject>")
            match.subjects = scene.Clips(words);
        else if (piece.starts_with('<'))
            match.record.Overlay(Nested(piece.substr(colon + 1, piece.size() - colon - 2),
                                        ReadGap(piece.substr(1, colon - 1), words, scene)));
        else
            words.Expect(piece);
    }
    return match;
}

// Peeks first and takes the word only when it has passed, so it is still unread when the error is
// made. ReadEase does the same.
std::string ReadColour(Words& words) {
    const std::string colour = words.Peek();
    if ((colour.size() != 7 && colour.size() != 9) || colour[0] != '#' ||
        colour.find_first_not_of("0123456789abcdefABCDEF", 1) != colour.npos)
        throw words.Expected("a colour such as #FFD966");
    return words.Word("a colour");
}

int ReadEase(Words& words) {
    const std::optional<int> ease = FindEase(words.Peek());
    if (!ease)
        throw words.Expected("an ease such as Linear, OutQuad or InOutSine");
    words.Word("an ease");
    return *ease;
}

scenes::CompareType ReadComparison(Words& words) {
    using enum scenes::CompareType;
    words.Expect("is");
    // A bare "is" comes out as Equals, and the word after it stays for the next gap.
    return words.Take("not")        ? NoEquals
           : words.Take("above")    ? Greater
           : words.Take("below")    ? Less
           : words.Take("at least") ? GreaterEquals
           : words.Take("at most")  ? LessEquals
                                    : Equals;
}

// The index is cast straight to the enum, so a word may only be added where Direction has its
// value at the same place.
scenes::Direction ReadDirection(Words& words) {
    // In the order of Direction.
    return static_cast<scenes::Direction>(
        ReadChoice(words, {"left", "right", "up", "down", "up-right", "up-left", "down-right", "down-left", "apart",
                           "apart-upright", "together", "together-upright"}));
}

} // namespace vistrel::tools

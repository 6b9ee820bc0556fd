/*
 * Reads indented text into a tree of sentences and gives typed access to the words of each.
 * ReadSentences strips comments and nests each line below the nearest earlier one with less
 * indentation. Words then splits one sentence and walks through it with a cursor; a method that
 * finds something else throws an error quoting the sentence.
 */
#include "base/Sentences.h"

#include "base/Files.h"
#include "base/Strings.h"

#include <cmath>
#include <sstream>

namespace vistrel::tools {
namespace {

// Within the range of int, so the cast in Integer is well defined.
constexpr double LargestInteger = 1e9;

// A "#" before a letter or a digit is a colour.
std::string WithoutComment(const std::string& line) {
    // The padding lets a "#" at the very start or end of the line count as a comment too.
    const std::string padded = " " + line + " ";
    return std::string(Trim(padded.substr(0, padded.find(" # "))));
}

} // namespace

Sentence Sentence::Unfolded() const {
    const size_t colon = text.find(':');
    if (colon == text.npos)
        return *this;
    // "a: b; c" becomes a with b and c below it, ahead of the sentences already there. Only the
    // first colon splits, so "a: b: c" gives a with "b: c", which can be unfolded in turn.
    Sentence head = Reworded(text.substr(0, colon));
    std::istringstream rest(text.substr(colon + 1));
    for (std::string piece; std::getline(rest, piece, ';');)
        if (!Trim(piece).empty())
            head.below.push_back(Reworded(std::string(Trim(piece))));
    head.below.insert(head.below.end(), below.begin(), below.end());
    return head;
}

std::vector<Sentence> ReadSentences(const std::filesystem::path& file) {
    std::vector<Sentence> top;
    // The open levels, innermost last, each with its indentation and the list it fills. The
    // pointers stay valid because a list grows only after all deeper levels are closed.
    std::vector<std::pair<size_t, std::vector<Sentence>*>> open{{0, &top}};
    std::istringstream lines(ReadFile(file));
    int number = 0;
    for (std::string line; std::getline(lines, line);) {
        Sentence sentence{file, ++number, WithoutComment(line), {}};
        if (sentence.text.empty())
            continue;
        const size_t indent = line.find_first_not_of(" \t");
        if (indent > open.back().first && !open.back().second->empty())
            open.emplace_back(indent, &open.back().second->back().below);
        // Level 0 is never closed. After indents of 0 and 4, a line at 2 closes level 4, matches
        // nothing and is refused.
        while (indent < open.back().first)
            open.pop_back();
        if (indent != open.back().first)
            throw sentence.Error("the line is not indented like any above it");
        open.back().second->push_back(std::move(sentence));
    }
    return top;
}

// Keeps a pointer to the sentence, which must outlive this object.
Words::Words(const Sentence& source) : sentence(&source) {
    const std::string& text = source.text;
    for (size_t at = text.find_first_not_of(" \t"); at != text.npos; at = text.find_first_not_of(" \t", at)) {
        const bool isQuoted = text[at] == '"';
        // A comma or colon is a word of its own, hence at least one character. For a quoted word,
        // at moves past the opening quote: say "good day", 3 gives four words: say, good day, the
        // comma and 3.
        const size_t end = isQuoted ? text.find('"', ++at) : std::max(text.find_first_of(" \t,:", at), at + 1);
        if (isQuoted && end == text.npos)
            throw Error("a quote is not closed");
        words.push_back(text.substr(at, end - at));
        at = end + isQuoted;
    }
}

bool Words::IsAtNumber() const {
    return ParseDouble(Peek()).has_value();
}

bool Words::Take(std::string_view phrase) {
    size_t count = 0;
    std::istringstream wanted{std::string(phrase)};
    for (std::string word; wanted >> word;)
        if (Peek(count++) != word)
            return false;
    // The cursor moves only once the whole phrase has matched, so a failed Take leaves it in place
    // for another try.
    next += count;
    return true;
}

void Words::Expect(std::string_view phrase) {
    if (!Take(phrase))
        throw Expected("\"" + std::string(phrase) + "\"");
}

void Words::ExpectEnd() const {
    if (!AtEnd())
        throw Expected("the end of the sentence");
}

std::string Words::Word(const std::string& what) {
    if (AtEnd() || Peek() == ",")
        throw Expected(what);
    return words[next++];
}

double Words::Number() {
    if (!IsAtNumber())
        throw Expected("a number");
    return *ParseDouble(words[next++]);
}

int Words::Integer() {
    const std::optional<double> number = ParseDouble(Peek());
    if (!number || *number != std::floor(*number) || std::abs(*number) > LargestInteger)
        throw Expected("a whole number");
    return static_cast<int>(Number());
}

double Words::Seconds() {
    // A missing or unreadable number counts as 0 and is refused together with zero and negative
    // times.
    if (ParseDouble(Peek()).value_or(0) <= 0)
        throw Expected("a time in seconds");
    const double seconds = Number();
    // The unit is optional: "3", "3 seconds" and "1 second" are all accepted.
    Take("seconds") || Take("second");
    return seconds;
}

std::optional<double> Words::TakeShare() {
    const std::string word = Peek();
    // "25%" gives 0.25. Without a percent sign nothing is taken, so the caller can still read the
    // word as something else. The range is not limited: "150%" gives 1.5.
    const auto percent = word.ends_with('%') ? ParseDouble(word.substr(0, word.size() - 1)) : std::nullopt;
    if (!percent)
        return std::nullopt;
    ++next;
    return *percent / 100;
}

ContentError Words::Expected(const std::string& what) const {
    return Error("expected " + what + (AtEnd() ? " at the end of" : " in place of \"" + Peek() + "\" in") + " \"" +
                 sentence->text + "\"");
}

} // namespace vistrel::tools

#pragma once

#include "base/ContentError.h"

#include <optional>
#include <vector>

namespace vistrel::tools {

// A line of a script, with the lines that are indented below it. "# " begins a comment.
struct Sentence {
    std::filesystem::path file;
    int line = 0;
    std::string text;
    std::vector<Sentence> below;

    ContentError Error(const std::string& message) const { return {file, line, message}; }
    // Another text that is blamed on the same line.
    Sentence Reworded(std::string newText) const { return {file, line, std::move(newText), {}}; }
    // With what follows a colon moved below, a sentence between each two semicolons.
    Sentence Unfolded() const;
};

std::vector<Sentence> ReadSentences(const std::filesystem::path& file);

// Reads a sentence from left to right. Commas and colons are words of their own, and double quotes keep words together.
// What is demanded and not there throws a ContentError.
class Words {
public:
    explicit Words(const Sentence& sentence);

    bool AtEnd() const { return next == words.size(); }
    std::string Peek(size_t ahead = 0) const { return next + ahead < words.size() ? words[next + ahead] : ""; }
    bool IsAtNumber() const;

    // Passes over these words if they all come next.
    bool Take(std::string_view phrase);
    void Expect(std::string_view phrase);
    void ExpectEnd() const;
    // `what` says what is missing, such as "a name".
    std::string Word(const std::string& what);
    double Number();
    int Integer();
    // Above 0; "seconds" may follow.
    double Seconds();
    // "25%" gives 0.25.
    std::optional<double> TakeShare();

    ContentError Error(const std::string& message) const { return sentence->Error(message); }
    ContentError Expected(const std::string& what) const;
    const Sentence& Source() const { return *sentence; }

private:
    const Sentence* sentence;
    std::vector<std::string> words;
    size_t next = 0;
};

} // namespace vistrel::tools

#include "picture/Staging.h"

#include "base/Sentences.h"

#include <map>

namespace vistrel::tools {
namespace {

class Reader {
public:
    void Declare(const Sentence& sentence) {
        Words words(sentence);
        if (words.Take("hidden")) {
            Change(words, false);
        } else if (words.Take("rooms")) {
            words.Word("a room");
            if (words.Take(","))
                Change(words, false);
        }
    }

    void Follow(const std::vector<Sentence>& block) {
        for (const Sentence& line : block) {
            const Sentence sentence = line.Unfolded();
            Words words(sentence);
            // Below these stand hints and key frames.
            if (words.Take("goal") || words.Take("text") || words.Take("skeleton"))
                continue;
            if (words.Take("show") || words.Take("pop") || words.Take("fade in")) {
                Change(words, true);
            } else if (words.Take("hide") || words.Take("fade out")) {
                Change(words, false);
            } else if (words.Take("swap")) {
                Change(words, false);
                words.Expect("for");
                Change(words, true);
            } else if (words.Take("when rub") && words.Peek(1) == "clean") {
                Change(words, false);
            } else if (words.Take("pair")) {
                const std::string goal = words.Word("a goal");
                words.Expect("with");
                repairs[goal] = words.Word("what mends it");
            } else if (words.Take("complete")) {
                if (const auto repair = repairs.find(words.Word("a goal")); repair != repairs.end())
                    hidden.insert({repair->first, repair->second});
            }
            Follow(sentence.below);
        }
    }

    std::set<std::string> hidden;

private:
    std::map<std::string, std::string> repairs; // what mends each goal, and goes with it

    void Change(Words& words, bool shows) {
        do {
            const std::string id = words.Word("an id");
            if (shows)
                hidden.erase(id);
            else
                hidden.insert(id);
        } while (words.Take(","));
    }
};

} // namespace

fs::path SceneScriptOf(fs::path drawing) {
    return drawing.replace_extension(".scene");
}

std::set<std::string> HiddenIds(const fs::path& script, bool inTheEnd) {
    const std::vector<Sentence> sentences = ReadSentences(script);
    Reader reader;
    for (const Sentence& sentence : sentences)
        reader.Declare(sentence);
    if (inTheEnd)
        reader.Follow(sentences);
    return std::move(reader.hidden);
}

} // namespace vistrel::tools

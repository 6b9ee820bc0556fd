#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace vistrel {

enum class DirtyWordsMatchMode { Min, Max }; // stop at the shortest word, or walk as far as the list allows

// Finds the words of a list in a text. Matching is exact, and places and lengths count UTF-16 code units. A word of one
// unit never matches.
class DirtyWords {
public:
    explicit DirtyWords(const std::set<std::string>& words);

    // The length of the match that begins there, or 0. Throws std::out_of_range for an unknown mode.
    int Check(std::u16string_view text, DirtyWordsMatchMode mode, size_t index) const;

    // With `trimSpaceMode`, spaces, stars and hyphens are taken out of the text first.
    bool Contains(std::string_view text, DirtyWordsMatchMode mode, bool trimSpaceMode) const;
    // Whether a match begins within that range.
    bool Contains(std::string_view text, DirtyWordsMatchMode mode, size_t beginIndex, size_t length) const;

    // Spares: nothing in the game calls these.
    std::string ToString() const { return ToString(0); }
    // That range of the text, with one mask in place of each match. None for an empty text.
    std::optional<std::string> Replace(std::string_view text, DirtyWordsMatchMode mode, char16_t mask = u'*',
                                       size_t beginIndex = 0, size_t length = std::string::npos) const;

private:
    // A node of the trie.
    struct Dfa {
        enum { StateHead = 1, StateEnd = 2, StateBody = 4 };

        int State = 0;
        std::map<char16_t, size_t> Next; // indices into `nodes`
    };

    std::vector<Dfa> nodes{{Dfa::StateHead}}; // the first is the root

    // For the spares.
    std::string ToString(size_t node) const;
};

// Each list has one word a line. Those that read one throw std::runtime_error when they cannot.
struct DirtyWordsFactory {
    // The game's own list, read at the first call.
    static const DirtyWords& CreateDefault();

    // Spares: nothing in the game calls these.
    static DirtyWords CreateFromFile(const std::string& filePath);
    static DirtyWords CreateFromSet(const std::set<std::string>& words) { return DirtyWords(words); }
};

// At least two characters between any white space, and no word of the game's list.
bool IsAcceptableName(std::string_view name);

} // namespace vistrel

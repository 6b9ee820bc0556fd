/*
 * Steps through a text character by character to tell whether it looks like an object or an array,
 * without building a tree or copying the text. CharState holds the state of one level, and IsJson
 * feeds it the outermost one. Where a value in an object opens another object or array,
 * childStarts makes the loop call GetValueLength, which scans the child with a fresh CharState and
 * returns its length, so that the outer scan can jump behind it. An object directly in an array is
 * no child: both share one state. The next character may overwrite isError, so each loop checks it
 * before going on.
 */
#include "core/base/JsonSplit.h"

#include <algorithm>

namespace vistrel {
namespace {

// Each child costs one recursion of GetValueLength, so this bounds the stack. The outermost level
// is not counted: its own children have depth 1, and a child at depth 201 is refused.
constexpr int deepestNesting = 200;

// How far a key or a value has come. The order counts: from Bare on, it is being read.
enum class Token { Ended = -2, Unseen = -1, Awaited = 0, Bare = 1, SingleQuoted = 2, DoubleQuoted = 3 };
enum class Part { None, Key, Value };

bool IsOpen(Token token) {
    return token >= Token::Bare;
}
bool IsQuoted(Token token) {
    return token > Token::Bare;
}

// The scan of one object or array. What it lets through decides which cached texts are kept, oddities included.
class CharState {
public:
    // Takes the next character; true when it belongs to the structure.
    bool SetCharState(char letter) {
        switch (letter) {
        case ' ':
        case '\t':
        case '\n':
        case '\r':
            return inObject && !IsOpen(key) && !IsOpen(value);
        case '{':
            return OpenObject();
        case '}':
            return CloseObject();
        case '[':
            return OpenArray();
        case ']':
            return CloseArray();
        case ',':
            return Comma();
        case ':':
            return Colon();
        case '"':
            return Quote(Token::DoubleQuoted);
        case '\'':
            return Quote(Token::SingleQuoted);
        default:
            Other(letter);
            return false;
        }
    }

    bool IsInside() const { return inObject || inArray; }

    // Raised for the caller, who must clear it once the child is measured. Left up, the next comma
    // or brace would be taken for another child.
    bool childStarts = false;
    bool isError = false;
    Token value = Token::Unseen;

private:
    bool InQuotes() const { return IsQuoted(key) || IsQuoted(value); }

    bool OpenObject() {
        if (IsOpen(key) || IsOpen(value))
            return false;
        isError = inObject && part == Part::Key;
        // After a colon the brace opens a child, which is left to a scan of its own. Otherwise it
        // opens this level, also when the level is already an array, as in [{"a":1}].
        if (inObject && part == Part::Value) {
            value = Token::Awaited;
            childStarts = true;
        } else {
            part = Part::Key;
        }
        inObject = true;
        return true;
    }

    bool CloseObject() {
        // Only quotes keep a closing brace out of a value. In {"a":1} the bare 1 has no end mark,
        // so the brace ends it.
        if (IsOpen(key) || IsQuoted(value))
            return false;
        isError = !inObject;
        if (inObject) {
            part = Part::Key;
            value = Token::Unseen;
            inObject = false;
        }
        return true;
    }

    bool OpenArray() {
        if (inObject && (part != Part::Value || IsQuoted(value)))
            return false;
        isError = inArray && part == Part::Key;
        (inObject ? childStarts : inArray) = true;
        return true;
    }

    bool CloseArray() {
        // A bare item has no end mark either: in [1,2] the bracket itself ends the 2, although
        // value is still open.
        const bool endsBareItem = key == Token::Unseen && value == Token::Bare;
        if (!endsBareItem && (inObject || IsOpen(key) || IsOpen(value)))
            return false;
        // The comma in [1,] leaves value Awaited, so the bracket is an error. In [] part is still
        // None, and the empty array passes.
        isError = !inArray || (part == Part::Value && value == Token::Awaited);
        inArray = false;
        return true;
    }

    bool Comma() {
        // A comma with nothing before it is an error, as in {, or [, and so is one outside any
        // structure. Inside quotes it is plain text.
        isError = inObject ? part == Part::Key && !InQuotes() : !inArray || part == Part::None;
        if (inObject) {
            if (InQuotes() || part != Part::Value)
                return false;
            part = Part::Key;
        } else if (isError || part != Part::Value || IsQuoted(value)) {
            return false;
        }
        value = Token::Awaited;
        return true;
    }

    bool Colon() {
        // A second colon after the same key is an error, as in {"a":1:2}, but not within a quoted
        // value such as "x:y".
        isError = inObject ? part == Part::Value && !InQuotes() : !inArray;
        if (!inObject || InQuotes() || part != Part::Key)
            return false;
        part = Part::Value;
        key = Token::Awaited;
        return true;
    }

    bool Quote(Token kind) {
        isError = !IsInside();
        if (isError)
            return false;
        if (!inObject)
            part = Part::Value;
        if (part == Part::Key) {
            // The next mark of either kind ends a key. Values are stricter: they need the kind
            // they began with, and they know escapes.
            key = IsOpen(key) ? Token::Ended : kind;
            return true;
        }
        if (!IsOpen(value)) {
            value = kind;
            return true;
        }
        if (value != kind)
            return false;
        // In "a\"b" the backslash has set this, so the mark after it is text and only clears the
        // flag.
        if (escaped) {
            escaped = false;
            return false;
        }
        value = Token::Ended;
        return true;
    }

    void Other(char letter) {
        isError = IsMisplaced(letter);
        // A second backslash cancels the first, so the mark after a pair of them does end the
        // value.
        escaped = letter == '\\' && !escaped;
        if (inArray && !inObject)
            part = Part::Value;
        if (part != Part::Value && !IsOpen(key))
            key = Token::Bare;
        else if (part == Part::Value && !IsOpen(value))
            value = Token::Bare;
    }

    bool IsMisplaced(char letter) const {
        // A comma in an object leaves both key and value Awaited, so a bare character may not
        // start the next key: {a:1,b:2} fails at index 5, the b.
        if (!IsInside() || (key == Token::Awaited && value == Token::Awaited && part == Part::Key))
            return true;
        if (IsQuoted(key))
            return false;
        if (!inObject)
            return !IsQuoted(value) && (letter < '0' || letter > '9');
        const bool isLetter = (letter >= 'a' && letter <= 'z') || (letter >= 'A' && letter <= 'Z');
        // Outside arrays a bare key may hold letters only: {a1:2} fails at index 2, the digit.
        return !inArray && part != Part::Value && !isLetter;
    }

    // True together with inArray while an object in an array is read; its closing brace then
    // leaves only inArray.
    bool inObject = false;
    bool inArray = false;
    bool escaped = false;
    Part part = Part::None;
    Token key = Token::Unseen;
};

// Both numbers count from the opening bracket of the child. An errIndex of 0 can mean "no fault"
// because that bracket, read by a fresh CharState, is never one.
struct ChildScan {
    int length = 0;
    int errIndex = 0;
    bool isTooDeep = false;
};

// Measures the object or array with which the text begins. Faults further inside only shorten their own part.
ChildScan GetValueLength(std::string_view text, int depth) {
    if (depth > deepestNesting)
        return {.isTooDeep = true};
    const int size = static_cast<int>(text.size());
    CharState state;
    for (int i = 0; i < size; ++i) {
        const bool isStructure = state.SetCharState(text[i]);
        if (isStructure && state.childStarts) {
            const ChildScan child = GetValueLength(text.substr(i), depth + 1);
            if (child.isTooDeep)
                return child;
            // The loop adds the last step itself: a child of length 5 that starts at 5 moves i to
            // 9, and reading goes on at 10. An unclosed child of a single character has length 0;
            // without the lower bound, i would step back and meet the same bracket for ever.
            i += std::max(child.length - 1, 0);
            state.childStarts = false;
            // An array as a value raises childStarts without touching value, so the state is
            // brought in line here for both kinds of child.
            state.value = Token::Awaited;
        } else if (!isStructure && !state.IsInside()) {
            break;
        }
        if (state.isError)
            return {.length = i, .errIndex = i};
        if (!state.IsInside())
            return {.length = i + 1};
    }
    // The text ended before the child was closed. The length is one short of the rest, so the
    // parent reads the last character again itself.
    return {.length = size - 1};
}

} // namespace

bool JsonSplit::IsJson(std::string_view text) {
    int errIndex = 0;
    return IsJson(text, errIndex);
}

bool JsonSplit::IsJson(std::string_view text, int& errIndex) {
    errIndex = 0;
    // One bracket at either end is enough to go on, so blanks before the opening one do no harm.
    if (text.size() < 2 || !(text.front() == '{' || text.front() == '[' || text.back() == '}' || text.back() == ']'))
        return false;
    CharState state;
    for (int i = 0; i < std::ssize(text); ++i) {
        if (state.SetCharState(text[i]) && state.childStarts) {
            const ChildScan child = GetValueLength(text.substr(i), 1);
            state.childStarts = false;
            if (child.isTooDeep || child.errIndex > 0) {
                // The child counts from its own start, so its offset is added to i. For one that
                // is too deep the offset is 0, and the index is that of the outermost child.
                errIndex = i + child.errIndex;
                return false;
            }
            i += std::max(child.length - 1, 0);
        }
        if (state.isError) {
            errIndex = i;
            return false;
        }
    }
    // Reaching the end without a fault is not enough: {"a":1 is still inside its object and is
    // refused.
    return !state.IsInside();
}

} // namespace vistrel

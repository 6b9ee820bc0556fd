#include "engine/text/Unicode.h"

#include "engine/base/Single.h"
#include "engine/data/Json.h"
#include "engine/io/Resources.h"

#include <unicode/ubrk.h>
#include <unicode/uchar.h>
#include <unicode/uscript.h>
#include <unicode/ustring.h>
#include <unicode/utf16.h>

#include <algorithm>

namespace vistrel::unicode {
namespace {

constexpr UChar32 replacement = 0xFFFD;

// Opening ICU's rules takes far longer than using them, so each kind is kept.
enum class Manner { Plain, Phrases };
template <UBreakIteratorType kind, Manner manner = Manner::Plain> class Breaker : public Single<Breaker<kind, manner>> {
public:
    Breaker() {
        UErrorCode status = U_ZERO_ERROR;
        iterator = ubrk_open(kind, manner == Manner::Phrases ? "ja@lw=phrase" : "", nullptr, 0, &status);
    }
    ~Breaker() { ubrk_close(iterator); }

    std::vector<int> Find(std::u16string_view text) {
        UErrorCode status = U_ZERO_ERROR;
        ubrk_setText(iterator, text.data(), static_cast<int>(text.size()), &status);
        std::vector<int> places;
        for (int place = ubrk_first(iterator); place != UBRK_DONE; place = ubrk_next(iterator))
            places.push_back(place);
        return places;
    }

private:
    UBreakIterator* iterator;
};

// What the dictionaries do not know, from the resource "LineBreaks".
struct OwnWords : Single<OwnWords> {
    std::vector<std::u16string> whole;
    std::vector<std::u16string> leaning; // on the next word

    OwnWords() {
        const Json words = Json::ParseOrLog(Resources::I().Read("LineBreaks").value_or("{}"), "LineBreaks");
        for (const Json& word : words["wholeWords"].Items())
            whole.push_back(ToUtf16(word.AsString()));
        for (const Json& word : words["leaningWords"].Items())
            leaning.push_back(ToUtf16(word.AsString()));
    }
};

bool HasScript(char16_t letter, std::initializer_list<UScriptCode> scripts) {
    UErrorCode status = U_ZERO_ERROR;
    return std::ranges::count(scripts, uscript_getScript(letter, &status)) > 0;
}

bool IsHangul(char16_t letter) {
    return HasScript(letter, {USCRIPT_HANGUL});
}

bool IsChineseOrJapanese(char16_t letter) {
    return HasScript(letter, {USCRIPT_HAN, USCRIPT_HIRAGANA, USCRIPT_KATAKANA});
}

// Whether a line would read badly if it ended with the first letter and the next began with the second.
bool BelongTogether(char16_t first, char16_t second) {
    // Korean has spaces, and breaks only there.
    if (IsHangul(first) || IsHangul(second))
        return !u_isWhitespace(first);
    // A number stays with what it counts, and with the sign that makes it a place in a row.
    return u_isdigit(first) ? IsChineseOrJapanese(second) : first == u'第';
}

} // namespace

std::u16string ToUtf16(std::string_view text) {
    std::u16string result(text.size(), u'\0');
    int length = 0;
    UErrorCode status = U_ZERO_ERROR;
    u_strFromUTF8WithSub(result.data(), static_cast<int>(result.size()), &length, text.data(),
                         static_cast<int>(text.size()), replacement, nullptr, &status);
    result.resize(length);
    return result;
}

std::string ToUtf8(std::u16string_view text) {
    constexpr size_t mostBytesPerUnit = 3;
    std::string result(text.size() * mostBytesPerUnit, '\0');
    int length = 0;
    UErrorCode status = U_ZERO_ERROR;
    u_strToUTF8WithSub(result.data(), static_cast<int>(result.size()), &length, text.data(),
                       static_cast<int>(text.size()), replacement, nullptr, &status);
    result.resize(length);
    return result;
}

std::u32string CodePoints(std::u16string_view text) {
    std::u32string result;
    for (size_t at = 0; at < text.size();) {
        UChar32 point;
        U16_NEXT(text, at, text.size(), point);
        result.push_back(point);
    }
    return result;
}

std::vector<int> GraphemeBounds(std::u16string_view text) {
    return Breaker<UBRK_CHARACTER>::I().Find(text);
}

std::vector<int> LineBreaks(std::u16string_view text) {
    // Chinese and Japanese may break anywhere, but read better when their words stay whole.
    std::vector<int> places = std::ranges::any_of(text, IsChineseOrJapanese)
                                  ? Breaker<UBRK_LINE, Manner::Phrases>::I().Find(text)
                                  : Breaker<UBRK_LINE>::I().Find(text);
    std::erase_if(places, [&](size_t place) {
        return place > 0 && place < text.size() && BelongTogether(text[place - 1], text[place]);
    });
    const auto keepWhole = [&](std::u16string_view word, size_t end) {
        for (size_t at = text.find(word); at != text.npos; at = text.find(word, at + word.size()))
            std::erase_if(places, [&](size_t place) { return place > at && place < at + end; });
    };
    for (const std::u16string& word : OwnWords::I().whole)
        keepWhole(word, word.size());
    for (const std::u16string& word : OwnWords::I().leaning)
        keepWhole(word, word.size() + 1);
    return places;
}

int CountGraphemes(std::string_view text) {
    return static_cast<int>(GraphemeBounds(ToUtf16(text)).size()) - 1;
}

size_t GraphemeOffset(std::string_view text, int count) {
    const std::u16string wide = ToUtf16(text);
    const std::vector<int> bounds = GraphemeBounds(wide);
    const int end = bounds[std::clamp(count, 0, static_cast<int>(bounds.size()) - 1)];
    return std::min(ToUtf8(wide.substr(0, end)).size(), text.size());
}

} // namespace vistrel::unicode

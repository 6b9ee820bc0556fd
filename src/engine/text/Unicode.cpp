#include "engine/text/Unicode.h"

#include "engine/base/Single.h"

#include <unicode/ubrk.h>
#include <unicode/uscript.h>
#include <unicode/ustring.h>
#include <unicode/utf16.h>

#include <algorithm>

namespace vistrel::unicode {
namespace {

constexpr UChar32 replacement = 0xFFFD;

// Opening ICU's rules takes far longer than using them, so each kind is kept.
enum class Manner { Plain, JapanesePhrases };
template <UBreakIteratorType kind, Manner manner = Manner::Plain> class Breaker : public Single<Breaker<kind, manner>> {
public:
    Breaker() {
        UErrorCode status = U_ZERO_ERROR;
        iterator = ubrk_open(kind, manner == Manner::JapanesePhrases ? "ja@lw=phrase" : "", nullptr, 0, &status);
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

bool IsHangul(char16_t letter) {
    UErrorCode status = U_ZERO_ERROR;
    return uscript_getScript(letter, &status) == USCRIPT_HANGUL;
}

bool IsKana(char16_t letter) {
    UErrorCode status = U_ZERO_ERROR;
    const UScriptCode script = uscript_getScript(letter, &status);
    return script == USCRIPT_HIRAGANA || script == USCRIPT_KATAKANA;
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
    // Japanese may break anywhere, but reads better when its phrases stay whole.
    std::vector<int> places = std::ranges::any_of(text, IsKana)
                                  ? Breaker<UBRK_LINE, Manner::JapanesePhrases>::I().Find(text)
                                  : Breaker<UBRK_LINE>::I().Find(text);
    // Korean has spaces, and reads better when its words stay whole.
    std::erase_if(places, [&](size_t place) {
        return place > 0 && place < text.size() && IsHangul(text[place - 1]) && IsHangul(text[place]);
    });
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

#pragma once

#include "engine/base/Single.h"

#include <compare>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace vistrel {

// The platform's numbers for languages.
enum class SystemLanguage {
    // clang-format off
    Afrikaans, Arabic, Basque, Belarusian, Bulgarian, Catalan, Chinese, Czech, Danish, Dutch,
    English, Estonian, Faroese, Finnish, French, German, Greek, Hebrew, Hungarian, Icelandic,
    Indonesian, Italian, Japanese, Korean, Latvian, Lithuanian, Norwegian, Polish, Portuguese, Romanian,
    Russian, SerboCroatian, Slovak, Slovenian, Spanish, Swedish, Thai, Turkish, Ukrainian, Vietnamese,
    ChineseSimplified, ChineseTraditional, Hindi, Unknown,
    // clang-format on
};

// A language: its English name, which also names its text file, its own name, and the code under which it is saved.
// Two are equal when their codes are.
struct SystemLanguageExtend {
    static constexpr int SysFlagSeparator = 0x0F000000;
    static constexpr int ExtHindi = 0x0F000001;
    static constexpr int ExtMalay = 0x0F000002;

    static const SystemLanguageExtend Afrikaans, Arabic, Basque, Belarusian, Bulgarian, Catalan, Chinese, Czech, Danish,
        Dutch, English, Estonian, Faroese, Finnish, French, German, Greek, Hebrew, Hungarian, Icelandic, Indonesian,
        Italian, Japanese, Korean, Latvian, Lithuanian, Norwegian, Polish, Portuguese, Romanian, Russian, SerboCroatian,
        Slovak, Slovenian, Spanish, Swedish, Thai, Turkish, Ukrainian, Vietnamese, ChineseSimplified,
        ChineseTraditional, Unknown, Hindi, Malay;

    constexpr SystemLanguageExtend(int code, std::string_view name, std::string_view localName,
                                   std::string_view tag = {})
        : Name(name), LocalName(localName.empty() ? name : localName), tag(tag), flag(code) {}
    SystemLanguageExtend(SystemLanguage language);

    static std::span<const SystemLanguageExtend* const> All();
    // From a saved code.
    static SystemLanguageExtend FromCode(int code);
    // By its exact Name. Any other text throws std::invalid_argument, or gives Unknown.
    static SystemLanguageExtend CreateFrom(std::string_view language, bool throwErrorName);

    int Code() const { return flag; }
    // Unknown for the languages above the separator.
    SystemLanguage ToSystemLanguage() const;

    bool operator==(const SystemLanguageExtend& other) const { return flag == other.flag; }
    bool operator==(int code) const { return flag == code; }
    auto operator<=>(const SystemLanguageExtend& other) const { return flag <=> other.flag; }

    std::string_view Name;
    std::string_view LocalName;
    std::string_view tag; // as in "de" or "zh_Hant"

private:
    int flag;
};

// One of the languages that the player has set on the device.
struct Locale {
    Locale(std::string_view region, std::string_view language);
    // From "zh_CN.UTF-8" or "pt-BR".
    static Locale Parse(std::string_view text);

    bool operator==(const Locale& other) const { return Code == other.Code; }

    std::string Region;
    std::string Language;
    std::string Code;
};

// The device's locales, best first, from the environment. A run without a window has none, so that it repeats itself.
struct SystemLocales : Single<SystemLocales> {
    SystemLocales();

    std::vector<Locale> list;
};

struct RequestSystemLanguage {
    // The first of the device's locales that is a known language, else English. With `vexelMode` the platform's own
    // answer goes first.
    static SystemLanguageExtend CurrentSystemLanguage(bool vexelMode);
    // The first locale as one of the platform's numbers.
    static SystemLanguage PlatformLanguage();
};

} // namespace vistrel

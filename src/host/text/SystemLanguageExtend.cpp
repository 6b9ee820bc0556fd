/*
 * Holds the table of known languages and turns platform numbers, saved codes, English names and
 * locale strings into its entries. Searches scan the table in the order of All(), and the first
 * match wins. SystemLocales collects the device's locales from environment variables, and
 * RequestSystemLanguage matches them against the table to choose a language.
 */
#include "host/text/SystemLanguageExtend.h"

#include "engine/Engine.h"
#include "engine/base/Strings.h"

#include <algorithm>
#include <cstdlib>
#include <stdexcept>

namespace vistrel {
namespace {

using Language = SystemLanguageExtend;

// The pointer leads to a static table entry, so it stays valid after the call. It is null when
// nothing matches.
template <class Matches> const Language* FindLanguage(Matches matches) {
    for (const Language* language : Language::All())
        if (matches(*language))
            return language;
    return nullptr;
}

// Thai, number 36, gives the table's entry. A number that the table lacks gives a language that
// keeps the number but has no name.
Language FromPlatform(SystemLanguage platform) {
    const int code = static_cast<int>(platform);
    const Language* known = FindLanguage([&](const Language& language) { return language == code; });
    // A code from the separator up may be in the table, but it is no platform number, so its entry
    // is not returned.
    if (known && code < Language::SysFlagSeparator)
        return *known;
    // The platform's Hindi is not the one of the table.
    return platform == SystemLanguage::Hindi ? Language(code, "Hindi", "", "hi") : Language(code, "", "");
}

const Language* FromLocale(const Locale& locale) {
    // A search by tag would stop at the plain Chinese entry, so the region decides instead:
    // "zh_CN" gives the simplified script, "zh_TW" and a bare "zh" the traditional one.
    if (locale.Language == "zh")
        return locale.Region == "CN" ? &Language::ChineseSimplified : &Language::ChineseTraditional;
    // Unknown has an empty tag. Without the first test, a locale with no language part, such as
    // "_US", would match it.
    return FindLanguage(
        [&](const Language& language) { return !language.tag.empty() && language.tag == locale.Language; });
}

// Changes ASCII letters only and leaves other bytes alone, whatever the C locale is.
std::string ToUpper(std::string_view text) {
    std::string upper(text);
    for (char& letter : upper)
        if (letter >= 'a' && letter <= 'z')
            letter += 'A' - 'a';
    return upper;
}

} // namespace

// constinit fills the entries before any code runs, so other static objects can use them while
// they are being built. The codes up to 41 must equal the numbers of SystemLanguage, because
// FromPlatform compares the two, and languages are saved by them.
constinit const Language Language::Afrikaans{0, "Afrikaans", "Afrikaans", "af"};
constinit const Language Language::Arabic{1, "Arabic", "العربية", "ar"};
constinit const Language Language::Basque{2, "Basque", "euskara", "eu"};
constinit const Language Language::Belarusian{3, "Belarusian", "беларуская мова", "be"};
constinit const Language Language::Bulgarian{4, "Bulgarian", "български език", "bg"};
constinit const Language Language::Catalan{5, "Catalan", "català, valencià", "ca"};
constinit const Language Language::Chinese{6, "Chinese", "汉语", "zh"};
constinit const Language Language::Czech{7, "Czech", "čeština", "cs"};
constinit const Language Language::Danish{8, "Danish", "Danish", "da"};
constinit const Language Language::Dutch{9, "Dutch", "Nederlands, Vlaams", "nl"};
constinit const Language Language::English{10, "English", "English", "en"};
constinit const Language Language::Estonian{11, "Estonian", "esti keel", "et"};
constinit const Language Language::Faroese{12, "Faroese", "føroyskt", "fo"};
constinit const Language Language::Finnish{13, "Finnish", "suomi", "fi"};
constinit const Language Language::French{14, "French", "français", "fr"};
constinit const Language Language::German{15, "German", "Deutsch", "de"};
constinit const Language Language::Greek{16, "Greek", "ελληνικά", "el"};
constinit const Language Language::Hebrew{17, "Hebrew", "עברית", "he"};
constinit const Language Language::Hungarian{18, "Hungarian", "magyar", "hu"};
constinit const Language Language::Icelandic{19, "Icelandic", "Íslenska", "is"};
constinit const Language Language::Indonesian{20, "Indonesian", "Bahasa Indonesia", "id"};
constinit const Language Language::Italian{21, "Italian", "Italiano", "it"};
constinit const Language Language::Japanese{22, "Japanese", "日本語", "ja"};
constinit const Language Language::Korean{23, "Korean", "한국어", "ko"};
constinit const Language Language::Latvian{24, "Latvian", "latviešu valoda", "lv"};
constinit const Language Language::Lithuanian{25, "Lithuanian", "lietuvių kalba", "lt"};
constinit const Language Language::Norwegian{26, "Norwegian", "Norsk", "no"};
constinit const Language Language::Polish{27, "Polish", "język polski", "pl"};
constinit const Language Language::Portuguese{28, "Portuguese", "Português", "pt"};
constinit const Language Language::Romanian{29, "Romanian", "Română", "ro"};
constinit const Language Language::Russian{30, "Russian", "русский", "ru"};
constinit const Language Language::SerboCroatian{31, "SerboCroatian", "српски језик", "sr"};
constinit const Language Language::Slovak{32, "Slovak", "Slovenčina", "sk"};
constinit const Language Language::Slovenian{33, "Slovenian", "Slovenski jezik", "sl"};
constinit const Language Language::Spanish{34, "Spanish", "Español", "es"};
constinit const Language Language::Swedish{35, "Swedish", "Svenska", "sv"};
constinit const Language Language::Thai{36, "Thai", "ไทย", "th"};
constinit const Language Language::Turkish{37, "Turkish", "Türkçe", "tr"};
constinit const Language Language::Ukrainian{38, "Ukrainian", "Українська", "uk"};
constinit const Language Language::Vietnamese{39, "Vietnamese", "Tiếng Việt", "vi"};
constinit const Language Language::ChineseSimplified{40, "ChineseSimplified", "简体中文", "zh"};
constinit const Language Language::ChineseTraditional{41, "ChineseTraditional", "繁體中文", "zh_Hant"};
// The table skips 42, which is the platform's number for Hindi. The entry below has a code above
// the separator instead.
constinit const Language Language::Unknown{43, "Unknown", "Unknown", ""};
constinit const Language Language::Hindi{ExtHindi, "Hindi", "हिन्दी", "hi"};
constinit const Language Language::Malay{ExtMalay, "Malay", "Melayu Malaysia", "ms"};

// Not explicit, so a platform number converts by itself where a language is expected, as FromCode
// and CurrentSystemLanguage do in their returns.
SystemLanguageExtend::SystemLanguageExtend(SystemLanguage language) : Language(FromPlatform(language)) {}

// A new language must be listed here as well as defined above, or no search will find it.
std::span<const Language* const> SystemLanguageExtend::All() {
    // clang-format off
    static constexpr const Language* all[] = {
        &Afrikaans, &Arabic, &Basque, &Belarusian, &Bulgarian, &Catalan, &Chinese, &Czech, &Danish, &Dutch, &English,
        &Estonian, &Faroese, &Finnish, &French, &German, &Greek, &Hebrew, &Hungarian, &Icelandic, &Indonesian, &Italian,
        &Japanese, &Korean, &Latvian, &Lithuanian, &Norwegian, &Polish, &Portuguese, &Romanian, &Russian,
        &SerboCroatian, &Slovak, &Slovenian, &Spanish, &Swedish, &Thai, &Turkish, &Ukrainian, &Vietnamese,
        &ChineseSimplified, &ChineseTraditional, &Unknown, &Hindi, &Malay,
    };
    // clang-format on
    return all;
}

Language SystemLanguageExtend::FromCode(int code) {
    // Numbers without an entry pass too: 50 gives a nameless language with code 50, not Unknown.
    if (code >= 0 && code < ExtHindi)
        return static_cast<SystemLanguage>(code);
    // Negative codes and those above ExtMalay end up as Unknown.
    return code == ExtHindi ? Hindi : code == ExtMalay ? Malay : Unknown;
}

Language SystemLanguageExtend::CreateFrom(std::string_view language, bool throwErrorName) {
    if (const Language* found = FindLanguage([&](const Language& known) { return known.Name == language; }))
        return *found;
    // AbsTextHolder::Init asks for the exception, so an index that names an unknown language is
    // refused.
    if (throwErrorName)
        throw std::invalid_argument(Concat("Unknown language: ", language));
    return Unknown;
}

SystemLanguage SystemLanguageExtend::ToSystemLanguage() const {
    // Hindi does not survive the round trip: the platform's 42 comes back as 42, but the table's
    // entry gives Unknown.
    return flag >= 0 && flag < ExtHindi ? static_cast<SystemLanguage>(flag) : SystemLanguage::Unknown;
}

// Members are initialised in the order of their declaration, so Code must stay declared after the
// two it joins. With the case evened out, "zh-cn" and "ZH_CN" both get the code "zhCN" and are
// equal.
Locale::Locale(std::string_view region, std::string_view language)
    : Region(ToUpper(region)), Language(ToLower(language)), Code(Language + Region) {}

Locale Locale::Parse(std::string_view text) {
    // Encoding and modifier go first: "de_DE.UTF-8@euro" becomes "de_DE".
    text = text.substr(0, text.find_first_of(".@"));
    const size_t separator = text.find_first_of("_-");
    // Only the first separator splits: "zh_Hant_TW" gives the language "zh" and the region
    // "HANT_TW". The constructor takes the region first.
    return {separator == text.npos ? "" : text.substr(separator + 1), text.substr(0, separator)};
}

SystemLocales::SystemLocales() {
    if (Engine::I().IsHeadless())
        return;
    // The order of the variables is the order of preference. LANGUAGE may list several, so "de:en"
    // adds German and then English. Repeats are harmless, as the first match wins.
    for (const char* variable : {"LANGUAGE", "LC_ALL", "LC_MESSAGES", "LANG"})
        if (const char* value = std::getenv(variable); value && *value)
            for (const std::string& name : Split(value, ':'))
                list.push_back(Locale::Parse(name));
}

Language RequestSystemLanguage::CurrentSystemLanguage(bool vexelMode) {
    // Hindi or Malay as the first locale gives Unknown here, since neither has a platform number
    // in the table. The loop below then finds the entry.
    if (vexelMode && PlatformLanguage() != SystemLanguage::Unknown)
        return PlatformLanguage();
    // Locales that the table lacks are passed over: "eo:de" gives German.
    for (const Locale& locale : SystemLocales::I().list)
        if (const Language* language = FromLocale(locale))
            return *language;
    return Language::English;
}

SystemLanguage RequestSystemLanguage::PlatformLanguage() {
    const std::vector<Locale>& locales = SystemLocales::I().list;
    // Later locales do not count here, so "eo:de" gives Unknown.
    const Language* first = locales.empty() ? nullptr : FromLocale(locales.front());
    return first ? first->ToSystemLanguage() : SystemLanguage::Unknown;
}

} // namespace vistrel

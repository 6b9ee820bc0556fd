/*
 * Looks up the names of emoji in the CLDR files installed on the system, and emoji by their names.
 * Names are kept as CLDR writes them, and Find capitalises only what it returns. The folders are
 * loaded on demand and in order, with loadedFolders as the index of the next one.
 */
#include "texts/EmojiNames.h"

#include "base/ContentError.h"
#include "base/Files.h"
#include "base/Strings.h"
#include "base/Xml.h"

#include <algorithm>
#include <glib.h>

namespace vistrel::tools {
namespace {

const fs::path Cldr = "/usr/share/unicode/cldr/common";

// The second, for flags and skin tones, is large and seldom needed.
constexpr const char* Folders[] = {"annotations", "annotationsDerived"};

std::string SentenceCase(const std::string& name, const std::string& language) {
    // Turkish has a dotted capital İ, while the general title case of "i" is "I".
    if (language == "tr" && name.starts_with('i'))
        return "İ" + name.substr(1);
    char first[8] = {};
    g_unichar_to_utf8(g_unichar_totitle(g_utf8_get_char(name.c_str())), first);
    return first + std::string(g_utf8_next_char(name.c_str()));
}

} // namespace

std::string EmojiNames::Find(const std::string& emoji) {
    const std::string plain = PlainEmoji(emoji);
    while (!names.contains(plain) && loadedFolders < std::size(Folders))
        Load(Folders[loadedFolders++]);
    // An emoji without a name gets an empty entry here, so asking again finds it at once.
    const std::string& name = names[plain];
    return name.empty() ? "" : SentenceCase(name, language);
}

std::string EmojiNames::EmojiCalled(const std::string& name) {
    if (loadedFolders == 0)
        Load(Folders[loadedFolders++]);
    // Compares the stored spelling, not sentence case. If several emoji share a name, the first in
    // the map's order wins.
    const auto found = std::ranges::find_if(names, [&](const auto& entry) { return entry.second == name; });
    return found == names.end() ? "" : found->first;
}

void EmojiNames::Load(const char* folder) {
    if (!fs::is_directory(Cldr / folder))
        throw ContentError(Cldr / folder, 0, "is missing: install the package unicode-cldr-core");
    const fs::path file = Cldr / folder / (language + ".xml");
    // A language without a file just has no names from this folder, whereas a missing folder is an
    // error.
    if (!fs::exists(file))
        return;
    for (const XmlNode& section : ReadXml(file).children)
        for (const XmlNode& annotation : section.children)
            if (annotation.Get("type") == "tts")
                names[annotation.Get("cp")] = annotation.InnerText();
}

} // namespace vistrel::tools

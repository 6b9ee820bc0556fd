/*
 * Serves texts from an index of languages and one file for each, with the derived classes
 * supplying the bytes by name. Their constructors read the index, which fixes the languages on
 * offer. A look-up asks I18n for the current language and loads its table if another is in memory.
 */
#include "host/text/TextHolders.h"

#include "engine/io/Resources.h"
#include "host/text/I18n.h"

namespace vistrel {

void AbsTextHolder::Init(std::string_view index) {
    for (const auto& [name, displayText] : LanguageTextAsset::Reader(index)) {
        const auto language = SystemLanguageExtend::CreateFrom(name, true);
        // A repeated language takes the later display text but keeps its first place in the list.
        if (displayLanguages.insert_or_assign(language, displayText.value_or("")).second)
            languages.push_back(language);
    }
}

const std::optional<std::string>* AbsTextHolder::FindText(std::string_view id) {
    const SystemLanguageExtend language = I18n::I().CurrentLanguageExtend();
    if (currentLoadLanguage != language) {
        // Replacing the table invalidates pointers that FindText gave out before. The language is
        // noted only afterwards, so a failed load is tried again at the next look-up.
        texts = Load(language);
        currentLoadLanguage = language;
    }
    const auto found = texts.find(id);
    return found == texts.end() ? nullptr : &found->second;
}

TextTable AbsTextHolder::Load(SystemLanguageExtend language) const {
    TextTable table;
    // A repeated key keeps its last text. The end hint makes loading quick when the file is sorted
    // by key.
    for (auto& [key, text] : LanguageTextAsset::Reader(LoadLanguageFromStream(language.Name)))
        table.insert_or_assign(table.end(), std::move(key), std::move(text));
    return table;
}

AssetBundleTextHolder::AssetBundleTextHolder(ReadAsset readAsset) : readAsset(std::move(readAsset)) {
    // Called here and not in a base constructor, because loading needs this class's override and
    // its readAsset.
    Init(LoadLanguageFromStream(indexName));
}

std::string AssetBundleTextHolder::LoadLanguageFromStream(std::string_view name) const {
    const std::string path = Concat("VexelI18n/", name);
    std::optional<std::string> bytes = readAsset(path);
    if (!bytes)
        throw std::runtime_error("The language file " + path + " is missing");
    return std::move(*bytes);
}

ResourcesTextHolder::ResourcesTextHolder()
    : AssetBundleTextHolder([](const std::string& path) { return Resources::I().Read(path); }) {}

TextAssetTextHolder::TextAssetTextHolder(std::string package) : reader(std::move(package)) {
    reader.ReadHeader();
    Init(reader.GetFile(std::string(indexName)));
}

std::string TextAssetTextHolder::LoadLanguageFromStream(std::string_view name) const {
    return std::string(reader.GetFile(std::string(name)));
}

// Spares: nothing in the game calls these.
std::map<SystemLanguageExtend, TextTable> AbsTextHolder::RequestAllTexts() const {
    std::map<SystemLanguageExtend, TextTable> all;
    // Reads every file afresh and leaves the table in memory as it is.
    for (const SystemLanguageExtend& language : languages)
        all.emplace(language, Load(language));
    return all;
}

} // namespace vistrel

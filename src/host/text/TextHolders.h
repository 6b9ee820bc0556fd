#pragma once

#include "host/text/LanguageFormats.h"
#include "host/text/SystemLanguageExtend.h"

#include <functional>

namespace vistrel {

// A key may be stored with no text at all.
using TextTable = std::map<std::string, std::optional<std::string>, std::less<>>;

// A set of texts in several languages.
class ITextHolder {
public:
    virtual ~ITextHolder() = default;

    // In the current language; null when there is no such key.
    virtual const std::optional<std::string>* FindText(std::string_view id) = 0;
    // In the order of the index.
    virtual const std::vector<SystemLanguageExtend>& Languages() const = 0;
    virtual const std::map<SystemLanguageExtend, std::string>& DisplayLanguages() const = 0;

    // Spares: nothing in the game calls these.
    virtual std::map<SystemLanguageExtend, TextTable> RequestAllTexts() const = 0;
};

// A holder over an index and one file for each language. It keeps one language in memory, and loads another at the
// first look-up after a change.
class AbsTextHolder : public ITextHolder {
public:
    const std::optional<std::string>* FindText(std::string_view id) override;
    const std::vector<SystemLanguageExtend>& Languages() const override { return languages; }
    const std::map<SystemLanguageExtend, std::string>& DisplayLanguages() const override { return displayLanguages; }

    // Spares: nothing in the game calls these.
    std::map<SystemLanguageExtend, TextTable> RequestAllTexts() const override;

protected:
    static constexpr std::string_view indexName = "i18n";

    void Init(std::string_view index);
    // The bytes of a language's file. Throws when it is missing.
    virtual std::string LoadLanguageFromStream(std::string_view name) const = 0;

private:
    TextTable Load(SystemLanguageExtend language) const;

    std::optional<SystemLanguageExtend> currentLoadLanguage;
    TextTable texts;
    std::vector<SystemLanguageExtend> languages;
    std::map<SystemLanguageExtend, std::string> displayLanguages;
};

// The files under "VexelI18n/" of a bundle, which is given as the function that reads its text assets by path.
class AssetBundleTextHolder : public AbsTextHolder {
public:
    using ReadAsset = std::function<std::optional<std::string>(const std::string& path)>;

    explicit AssetBundleTextHolder(ReadAsset readAsset);

private:
    std::string LoadLanguageFromStream(std::string_view name) const final;

    ReadAsset readAsset;
};

// The shipped texts: the same files among the resources.
class ResourcesTextHolder final : public AssetBundleTextHolder {
public:
    ResourcesTextHolder();
};

// The files of one package.
class TextAssetTextHolder final : public AbsTextHolder {
public:
    explicit TextAssetTextHolder(std::string package);

private:
    std::string LoadLanguageFromStream(std::string_view name) const override;

    FilePackageTextAsset::Reader reader;
};

} // namespace vistrel

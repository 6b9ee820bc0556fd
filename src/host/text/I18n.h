#pragma once

#include "engine/base/Signal.h"
#include "host/text/SystemLanguageExtend.h"

#include <map>
#include <stdexcept>

namespace vistrel {

class ITextHolder;

class ResourcesNotFoundException : public std::invalid_argument {
public:
    using invalid_argument::invalid_argument;
};

// What the listeners of a language change are told.
struct VexelSDKConfigures {
    bool LanguageChange = false;

    // Spares: nothing in the game calls these.
    SystemLanguage CurrentLanguage() const;
};
using IConfigures = VexelSDKConfigures;

// The texts by key, in the current language. It starts in the device's language, or in English when that is not
// offered.
class I18n : public Single<I18n> {
public:
    // As labels name their fonts.
    static constexpr std::string_view OriginFont = "Main";
    static constexpr std::string_view AyuthayaFont = "Thai";

    I18n();
    ~I18n();

    // These choose a language only when the holder offers it, and refresh nothing.
    void Init(SystemLanguageExtend language);
    void Init(std::unique_ptr<ITextHolder> holder);
    void Init(std::unique_ptr<ITextHolder> holder, SystemLanguageExtend language);

    // Include "host/text/TextHolders.h" for its Languages and DisplayLanguages.
    ITextHolder& CurrentHolder();
    // Ask before applying a saved language: the setters do not.
    bool Offers(SystemLanguageExtend language);

    SystemLanguageExtend CurrentLanguageExtend() const { return currentLanguage; }
    SystemLanguage CurrentLanguage() const { return currentLanguage.ToSystemLanguage(); }
    // Another language than the current one runs Refresh.
    void SetCurrentLanguageExtend(SystemLanguageExtend language);

    // A missing key or extension throws ResourcesNotFoundException; a key that an extension lacks gives the empty text.
    std::string operator[](std::string_view id);
    std::string GetText(std::string_view id, std::string_view extName = {});
    std::optional<std::string> GetTextOrNull(std::string_view id, std::string_view extName = {});
    template <class... T> std::string GetFormattedText(std::string_view id, const T&... arguments) {
        return Format(GetText(id), arguments...);
    }

    // Further sets of texts, such as those of a downloaded bundle.
    using Extensions = std::map<std::string, std::unique_ptr<ITextHolder>, std::less<>>;

    // Rewrites every Localization of the scene, then tells the listeners. One that fails is logged and the rest go on.
    static void Refresh();

    Signal<const IConfigures&> OnLanguageChanged;

    // Spares: nothing in the game calls these.
    void SetCurrentLanguage(SystemLanguage language) { SetCurrentLanguageExtend(language); }
    template <class... T>
    std::string GetFormattedTextFromExt(std::string_view extName, std::string_view id, const T&... arguments) {
        return Format(GetText(id, extName), arguments...);
    }
    void AddExt(const std::string& name, std::unique_ptr<ITextHolder> holder);
    void RemoveExt(const std::string& name);
    const Extensions& InternalExtends() const { return extensions; }

private:
    // Also tells the fonts.
    void Store(SystemLanguageExtend language);

    std::unique_ptr<ITextHolder> mainHolder;
    Object listening;
    Extensions extensions;
    SystemLanguageExtend currentLanguage = SystemLanguageExtend::English;
};
extern template class Single<I18n>;

} // namespace vistrel

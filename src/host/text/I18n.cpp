#include "host/text/I18n.h"

#include "engine/io/Resources.h"
#include "engine/scene/Scene.h"
#include "engine/text/Fonts.h"
#include "host/text/Localization.h"
#include "host/text/TextHolders.h"

namespace vistrel {

template class Single<I18n>;

I18n::I18n() {
    Store(RequestSystemLanguage::CurrentSystemLanguage(false));
    Resources::I().onReload.Add(listening, [this] {
        if (dynamic_cast<ResourcesTextHolder*>(mainHolder.get())) {
            mainHolder.reset();
            Refresh();
        }
    });
}

I18n::~I18n() = default;

void I18n::Init(SystemLanguageExtend language) {
    if (Offers(language))
        Store(language);
}

void I18n::Init(std::unique_ptr<ITextHolder> holder) {
    Init(std::move(holder), RequestSystemLanguage::PlatformLanguage());
}

void I18n::Init(std::unique_ptr<ITextHolder> holder, SystemLanguageExtend language) {
    if (!holder)
        throw std::invalid_argument("holder must be not null");
    mainHolder = std::move(holder);
    Init(language);
}

ITextHolder& I18n::CurrentHolder() {
    if (!mainHolder) {
        mainHolder = std::make_unique<ResourcesTextHolder>();
        if (!Offers(currentLanguage))
            Store(SystemLanguageExtend::English);
    }
    return *mainHolder;
}

bool I18n::Offers(SystemLanguageExtend language) {
    return CurrentHolder().DisplayLanguages().contains(language);
}

void I18n::SetCurrentLanguageExtend(SystemLanguageExtend language) {
    if (language == currentLanguage)
        return;
    Store(language);
    Refresh();
}

void I18n::Store(SystemLanguageExtend language) {
    currentLanguage = language;
    Fonts::I().SetLanguage(std::string(language.tag));
    Scene::SetRightToLeft(language.tag == "ar");
}

std::string I18n::operator[](std::string_view id) {
    const std::optional<std::string>* text = CurrentHolder().FindText(id);
    if (!text)
        throw ResourcesNotFoundException(Concat(id, "not found."));
    return text->value_or("");
}

std::string I18n::GetText(std::string_view id, std::string_view extName) {
    if (extName.empty())
        return (*this)[id];
    if (!extensions.contains(extName))
        throw ResourcesNotFoundException(Concat("not found ext: ", extName));
    return GetTextOrNull(id, extName).value_or("");
}

std::optional<std::string> I18n::GetTextOrNull(std::string_view id, std::string_view extName) {
    const auto extension = extensions.find(extName);
    if (!extName.empty() && extension == extensions.end())
        return std::nullopt;
    const std::optional<std::string>* text = (extName.empty() ? CurrentHolder() : *extension->second).FindText(id);
    return text ? *text : std::nullopt;
}

void I18n::Refresh() {
    const VexelSDKConfigures change{.LanguageChange = true};
    for (Localization* label : Scene::Root().GetAll<Localization>())
        Guard(label->GetNode().Path(), [&] { label->OnConfiguresChange(change); });
    I().OnLanguageChanged.Emit(change);
}

// Spares: nothing in the game calls these.
SystemLanguage VexelSDKConfigures::CurrentLanguage() const {
    return I18n::I().CurrentLanguage();
}

void I18n::AddExt(const std::string& name, std::unique_ptr<ITextHolder> holder) {
    extensions[name] = std::move(holder);
}

void I18n::RemoveExt(const std::string& name) {
    extensions.erase(name);
}

} // namespace vistrel

/*
 * Looks up the text of a key and passes it to a label, to a component with its own display, or to
 * a callback. The start, a language change and a new key or extension name all lead to
 * RefreshText. The label is searched for when first needed and then kept in holder.
 */
#include "host/text/Localization.h"

#include "engine/ui/Label.h"

namespace vistrel {

void Localization::SetText(std::string text) {
    BindComponent();
    // Casting to a reference throws std::bad_cast if the holder does not implement the interface.
    if (holder && holderType == LocalizationType::LocalizationTextHolder)
        return dynamic_cast<ILocalizationTextHolder&>(*holder).SetText(std::move(text));
    auto* label = dynamic_cast<Label*>(holder.Get());
    if (!label)
        return;
    // Set with every text, so that leaving Arabic brings back Auto.
    if (holderType != LocalizationType::Text)
        label->style.direction =
            I18n::I().CurrentLanguage() == SystemLanguage::Arabic ? TextDirection::RightToLeft : TextDirection::Auto;
    label->SetText(std::move(text));
}

void Localization::RefreshText() {
    if (!IsEnabled())
        return;
    // Without a key the text is blanked directly, and transformText is not called.
    if (!key)
        return SetText("");
    I18n& texts = I18n::I();
    std::string text = immuneError ? texts.GetTextOrNull(*key, extName).value_or("") : texts.GetText(*key, extName);
    if (transformText)
        transformText(*this, text);
    else
        SetText(std::move(text));
}

void Localization::OnConfiguresChange(const IConfigures& configures) {
    if (configures.LanguageChange)
        RefreshText();
}

void Localization::BindComponent() {
    if (holder || holderType == LocalizationType::LocalizationTextHolder)
        return;
    // An enum can hold a number without a name, such as 0 or 5.
    if (holderType < LocalizationType::Text || holderType > LocalizationType::RichTextMeshUI)
        throw std::out_of_range(Concat("There is no holder type ", holderType));
    // If no label is found, holder stays empty and the next call searches again.
    holder = GetNode().Get<Label>();
}

// Spares: nothing in the game calls these.
void Localization::SetKey(std::optional<std::string> newKey) {
    key = std::move(newKey);
    RefreshText();
}

void Localization::SetExtName(std::string name) {
    if (name == extName)
        return;
    extName = std::move(name);
    RefreshText();
}

std::optional<std::string> Localization::Text() {
    BindComponent();
    if (holder && holderType == LocalizationType::LocalizationTextHolder)
        return dynamic_cast<ILocalizationTextHolder&>(*holder).Text();
    const auto* label = dynamic_cast<Label*>(holder.Get());
    return label ? std::optional(label->Text()) : std::nullopt;
}

void Localization::Rebind() {
    if (holderType == LocalizationType::LocalizationTextHolder)
        return;
    // BindComponent returns early while a holder is set, so it must be cleared first.
    holder = nullptr;
    BindComponent();
}

} // namespace vistrel

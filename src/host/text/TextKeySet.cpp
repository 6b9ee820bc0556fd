#include "host/text/TextKeySet.h"

#include "engine/ui/Label.h"
#include "host/text/I18n.h"

namespace vistrel {
namespace {

// What the game has registered for all key components.
struct Hooks : Single<Hooks> {
    struct FontPair {
        std::string thai;
        std::string origin;
    };

    TextKeySet::ChangeAction plainArabic;
    TextKeySet::ChangeAction richArabic;
    std::optional<FontPair> richFonts;
};

std::string Apply(const TextKeySet::ChangeAction& action, const std::string& text) {
    return action ? action(text) : text;
}

} // namespace

std::string TextKeySet::GetArbicStr(const std::string& text) const {
    return Apply(Hooks::I().plainArabic, text);
}

std::string TextKeySet::GetFormartStr(const std::string& formart, std::span<const TextArgument> param) {
    return GetMaxPlaceholderIndex(formart) < std::ssize(param) ? FormatList(formart, param) : formart;
}

int TextKeySet::GetMaxPlaceholderIndex(std::string_view format) {
    int largest = -1;
    for (size_t open; (open = format.find('{')) != format.npos;) {
        format.remove_prefix(open + 1);
        const size_t digits = format.find_first_not_of("0123456789");
        const size_t close = format.find('}');
        if (digits == 0 || close == format.npos)
            continue;
        largest = std::max(largest, ParseInt(format.substr(0, digits)).value_or(-1));
        format.remove_prefix(close);
    }
    return largest;
}

void TextKeySet::Wake() {
    if (!needSetKey)
        return;
    I18n::I().OnLanguageChanged.Add(this, [this](const IConfigures& configures) {
        if (configures.LanguageChange)
            Guard(GetNode().Path(), [this] { RefreshText(); });
    });
    RefreshText();
}

void TextKeySet::RefreshText() {
    if (!needSetKey || key.empty())
        return;
    const std::string text = I18n::I().GetText(key);
    GetLabel().SetText(I18n::I().CurrentLanguage() == SystemLanguage::Arabic ? GetArbicStr(text) : text);
}

void TextKeySet::RefreshText(std::initializer_list<TextArgument> param) {
    GetLabel().SetText(GetFormartStr(I18n::I().GetText(key), param));
}

void TextKeySet::SetKey(std::string newKey) {
    key = std::move(newKey);
    RefreshText();
}

Label& TextKeySet::GetLabel() const {
    if (Label* label = GetNode().Get<Label>())
        return *label;
    throw std::logic_error(GetNode().Path() + " has a text key but no label");
}

void TMPKeySet::RegistArbicHandle(ChangeAction action) {
    Hooks::I().richArabic = std::move(action);
}

void TMPKeySet::RegistThaiFont(std::string fontAsset, std::string oriAsset) {
    Hooks::I().richFonts = {std::move(fontAsset), std::move(oriAsset)};
}

std::string TMPKeySet::GetArbicStr(const std::string& text) const {
    return Apply(Hooks::I().richArabic, text);
}

void TMPKeySet::RefreshText() {
    if (const auto& fonts = Hooks::I().richFonts)
        GetLabel().style.font = I18n::I().CurrentLanguage() == SystemLanguage::Thai ? fonts->thai : fonts->origin;
    TextKeySet::RefreshText();
}

// Spares: nothing in the game calls these.
void TextKeySet::RegistArbicHandle(ChangeAction action) {
    Hooks::I().plainArabic = std::move(action);
}

} // namespace vistrel

#pragma once

#include "engine/base/Strings.h"
#include "engine/scene/Component.h"

namespace vistrel {

class Label;

// Gives the label on its node the text of a key, and again whenever the language changes. In a template:
//
//     "Label": {...}, "TextKeySet": {"key": "Next"}
class TextKeySet : public Component {
public:
    using ChangeAction = std::function<std::string(const std::string&)>;

    virtual std::string GetArbicStr(const std::string& text) const;

    // With too few arguments, the text as it is.
    static std::string GetFormartStr(const std::string& formart, std::span<const TextArgument> param);
    // -1 when there is no placeholder.
    static int GetMaxPlaceholderIndex(std::string_view format);

    void Wake() override;
    // Throws when the key has no text.
    virtual void RefreshText();
    // Fills the placeholders, as in RefreshText({3, "cats"}). The arguments are not kept for the next language.
    void RefreshText(std::initializer_list<TextArgument> param);
    void SetKey(std::string newKey);

    bool needSetKey = true;
    std::string key;

    // Spares: nothing in the game calls these.

    // What Arabic texts pass through before they are shown.
    static void RegistArbicHandle(ChangeAction action);

protected:
    Label& GetLabel() const;
};

// The same with a font of its own for Thai.
class TMPKeySet : public TextKeySet {
public:
    static void RegistArbicHandle(ChangeAction action);
    // By the names that labels know fonts by. Until this is called, the label's font is left alone.
    static void RegistThaiFont(std::string fontAsset, std::string oriAsset);
    std::string GetArbicStr(const std::string& text) const override;

    using TextKeySet::RefreshText;
    void RefreshText() override;
};

template <class F> void Describe(F& f, TextKeySet& c) {
    f("key", c.key);
    f("needSetKey", c.needSetKey);
}

} // namespace vistrel

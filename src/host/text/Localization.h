#pragma once

#include "engine/scene/Component.h"
#include "host/text/I18n.h"

namespace vistrel {

// Which kind of component gets the text. The engine has one label for all but the second; the two rich kinds also set
// its direction.
enum class LocalizationType { Text = 1, LocalizationTextHolder, RichTextMesh, RichTextMeshUI };

// For a component that shows a text in a way of its own.
class ILocalizationTextHolder {
public:
    virtual std::string Text() const = 0;
    virtual void SetText(std::string text) = 0;

protected:
    ~ILocalizationTextHolder() = default;
};

// Shows the text of a key from its start on, and again at each language change. Unlike TextKeySet it can read from an
// extension, forgive a missing key, and leave the showing to others.
class Localization : public Component {
public:
    const std::optional<std::string>& Key() const { return key; }

    void SetText(std::string text);

    void RefreshText();
    void OnConfiguresChange(const IConfigures& configures);
    void Start() override { RefreshText(); }

    Ref<Component> holder; // found by itself, unless the type is LocalizationTextHolder
    LocalizationType holderType = LocalizationType::Text;
    bool immuneError = false;
    // When set, it gets the text in place of the label. It is handed the component, and should capture nothing else.
    std::function<void(Localization&, const std::string&)> transformText;

    template <class F> friend void Describe(F& f, Localization& r) {
        f("key", r.key);
        f("holderType", r.holderType);
        f("immuneError", r.immuneError);
        f("extName", r.extName);
    }

    // Spares: nothing in the game calls these.

    // Both show the new text at once.
    void SetKey(std::optional<std::string> newKey);
    void SetExtName(std::string name);
    const std::string& ExtName() const { return extName; }
    // None when no label is bound.
    std::optional<std::string> Text();
    // Looks for the label on its node again.
    void Rebind();

private:
    void BindComponent();

    std::optional<std::string> key;
    std::string extName;
};

} // namespace vistrel

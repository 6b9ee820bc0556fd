#include "core/base/Events.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "host/text/I18n.h"
#include "host/text/TextHolders.h"
#include "shell/hub/GameCenterController.h"
#include "shell/player/NotifyHelper.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/UIPopupWindow.h"

namespace vistrel {
namespace {

constexpr float flagSeconds = 0.1f;
constexpr float maxListHeight = 1180; // cuts a row, which shows that there are more

} // namespace

// Lists the languages under their own names, and switches at a tap.
class UISelectLangWindow : public UIPopupWindow {
    WindowTraits InitWindowCoreData() const override { return {.PageType = popupPage}; }
    void InitWindowOnAwake() override;
    void BeforeDestroyWindow() override;

    Node& AddItem(SystemLanguageExtend language, float y);
    void FitList(float height) const;
    void ChangeLanguage(const Node& item, SystemLanguageExtend language);

    Node* m_Scroll = nullptr;
    Node* flagrect = nullptr;
    const Node* lastitem = nullptr;
    SystemLanguageExtend lastlanguage = I18n::I().CurrentLanguageExtend();
};

void UISelectLangWindow::InitWindowOnAwake() {
    m_Scroll = Child("Container/mask/scroll");
    flagrect = m_Scroll->Child("flag");
    float height = 0;
    for (const SystemLanguageExtend& language : I18n::I().CurrentHolder().Languages()) {
        const Node& item = AddItem(language, -height);
        height += item.Size().y;
        if (language == lastlanguage) {
            flagrect->SetPosition(item.Position());
            flagrect->SetActive(true);
        }
    }
    flagrect->MoveToFront();
    FitList(height);
}

Node& UISelectLangWindow::AddItem(SystemLanguageExtend language, float y) {
    Node& item = Field("item")->Clone(*m_Scroll);
    item.name = language.Name;
    item.SetY(y);
    item.SetActive(true);
    Label& text = *item.Child<Label>("Text");
    text.SetText(std::string(language.LocalName));
    text.style.font =
        language == SystemLanguageExtend::Thai ? GameCenterController::thaiFont : GameCenterController::originFont;
    item.Get<Button>()->onClick.Add(this, [this, &item, language] { ChangeLanguage(item, language); });
    return item;
}

// The panel is as tall as its list, and a long list opens at the current language.
void UISelectLangWindow::FitList(float height) const {
    Node& mask = *m_Scroll->Parent();
    const float shownHeight = std::min(height, maxListHeight);
    m_Scroll->SetHeight(height);
    m_ContainerRect->SetHeight(m_ContainerRect->Size().y - mask.Size().y + shownHeight);
    m_Scroll->SetY(std::clamp(-flagrect->Position().y - shownHeight / 2, 0.f, height - shownHeight));
}

void UISelectLangWindow::ChangeLanguage(const Node& item, SystemLanguageExtend language) {
    if (std::exchange(lastitem, &item) == &item)
        return;
    flagrect->SetActive(true);
    tween::KillAll(flagrect);
    tween::Move(*flagrect, item.Position(), flagSeconds).SetUnscaled();

    GameCenterController::I().ChangeLanguaue(language);
    LanguageChangeEvent::Trigger("language");
}

void UISelectLangWindow::BeforeDestroyWindow() {
    if (lastlanguage != I18n::I().CurrentLanguageExtend())
        NotifyHelper::SetAllNotifyChanged();
}

template WindowClass ClassOf<UISelectLangWindow>();

} // namespace vistrel

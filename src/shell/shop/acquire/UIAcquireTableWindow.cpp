#include "core/content/SpriteManager.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "shell/shop/acquire/AcquireWindow.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/contexts/MuseumContexts.h"

#include <deque>

namespace vistrel {

// Shows new looks for the museum's stands, one for each tap.
class UIAcquireTableWindow : public AcquireWindow {
public:
    static WindowContext SampleContext() {
        return AcquireAppearanceContextData{.gifts = {{.iconName = "ic_gift_stand", .nameKey = "Tablename_8"}}};
    }

    void ShowWindow(const WindowContext& context) override;

private:
    WindowTraits InitWindowCoreData() const override { return {.sortID = 1200}; }
    void InitWindowOnAwake() override;
    void OnCloseButtonClick() override { SetItem(); }
    bool HoldsPopups() const override { return false; }
    void SetItem();

    Image* m_Item = nullptr;
    Label* m_TitleText = nullptr;
    std::deque<Gift> gifts;
};

void UIAcquireTableWindow::InitWindowOnAwake() {
    m_Item = Field<Image>("m_Item");
    m_TitleText = Field<Label>("m_TitleText");
}

void UIAcquireTableWindow::ShowWindow(const WindowContext& context) {
    AcquireWindow::ShowWindow(context);
    const AcquireAppearanceContextData& given = context.Get<AcquireAppearanceContextData>();
    gifts.assign(given.gifts.begin(), given.gifts.end());
    closeCallback = given.closeCallback;
    SetItem();
}

void UIAcquireTableWindow::SetItem() {
    if (gifts.empty())
        return Finish();
    m_Item->sprite = SpriteManager::I().GetRankGiftSprite(gifts.front().iconName);
    m_Item->SetNodeActive(m_Item->sprite != nullptr);
    m_TitleText->SetText(GameUtility::GetText(gifts.front().nameKey));
    gifts.pop_front();
}

template WindowClass ClassOf<UIAcquireTableWindow>();

} // namespace vistrel

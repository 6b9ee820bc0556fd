#include "core/base/SystemDefine.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "host/MessageFlow.h"
#include "host/text/TextKeySet.h"
#include "shell/hub/PurchaseManager.h"
#include "shell/shop/AdRemovalOffer.h"
#include "shell/shop/Offer.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/UIPopupWindow.h"
#include "shell/windows/contexts/LevelContexts.h"

namespace vistrel {

// The sound switches, and three actions that the level has handed over. Whatever closes it without a choice goes on
// with the level, which would else stay out of play.
class UIPauseWindow : public UIPopupWindow, public IMessageCallback {
public:
    static WindowContext SampleContext() {
        return PauseContextData{.restartCallback = [] {}};
    }

    void ShowWindow(const WindowContext& context) override {
        UIPopupWindow::ShowWindow(context);
        const auto given = context.As<PauseContextData>();
        actions = given ? *given : PauseContextData();
        Child<TextKeySet>("Container/Ribbon/Title")->SetKey(actions.playsOn ? "RaceGoesOn" : "PAUSE");

        m_RestartBtn->interactable = actions.restartCallback != nullptr;
        if (!m_RestartBtn->interactable)
            m_RestartBtn->GetNode().Get<Image>()->SetSprite("ui/button_grey");
        RefreshTakeoutADBtn();
        if constexpr (AdRemovalOffer::HasWindow())
            if (AdRemovalOffer::IsPresented())
                AdRemovalOffer::ReportShown(AdRemovalOffer::InPause);
    }

    void OnMessageReceived(const Message&) override { RefreshTakeoutADBtn(); }

private:
    WindowTraits InitWindowCoreData() const override { return {.PageType = popupPage}; }

    void InitWindowOnAwake() override {
        m_RestartBtn = Field<Button>("Restart");
        m_TakeoutADBtn = Field<Button>("TakeoutAD");
        Field<Button>("Continue")->onClick.Add(this, [this] { CloseWindow(); });
        m_RestartBtn->onClick.Add(this, [this] { CloseWith(actions.restartCallback); });
        Field<Button>("Back")->onClick.Add(this, [this] { CloseWith(actions.backCallback); });
        m_TakeoutADBtn->onClick.Add(this, TakeoutADBtnOnClick);
        MessageFlow::Register(SystemDefine::PurchaseCode, this, Schedulers::MainFramelet());
    }

    Action DefaultChoice() override { return actions.closeCallback; }

    // Without it there is more room between the others.
    void RefreshTakeoutADBtn() {
        const bool isOwned = PurchaseManager::HasTakeOutAd();
        m_TakeoutADBtn->SetNodeActive(!isOwned);
        Child<VerticalLayout>("Container/Buttons")->spacing = isOwned ? 50 : 10;
    }

    static void TakeoutADBtnOnClick() {
        if constexpr (AdRemovalOffer::HasWindow())
            AdRemovalOffer::OpenWindow(AdRemovalOffer::InPause);
        else
            Offer::OfAdRemoval().Request({});
    }

    Button* m_RestartBtn = nullptr;
    Button* m_TakeoutADBtn = nullptr;
    PauseContextData actions;
};

template WindowClass ClassOf<UIPauseWindow>();

} // namespace vistrel

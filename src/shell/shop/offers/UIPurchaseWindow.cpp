#include "engine/ui/Label.h"
#include "shell/hub/PurchaseManager.h"
#include "shell/shop/Offer.h"
#include "shell/shop/PopInWindow.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/contexts/OfferContexts.h"

namespace vistrel {

// Offers ad removal, the unlimited magnifier or both. It closes as soon as it has asked the host.
class UIPurchaseWindow : public PopInWindow {
public:
    static WindowContext SampleContext() { return PurchaseWindowContextData{.type = PurchaseWindowContextData::Both}; }

    void ShowWindow(const WindowContext& context) override;
    void HideWindow(Action onComplete) override;
    void RefreshText() override;

private:
    struct Kind {
        Offer (*offer)();
        const char* titleKey;
    };

    // By the type of the context, from 1.
    static constexpr Kind kinds[] = {{Offer::OfAdRemoval, "New_gift_pakage"},
                                     {Offer::OfInfiniteGlass, "Activity_6"},
                                     {Offer::OfInfiniteGlassAndAdRemoval, "New_gift_SupremePack"}};

    WindowTraits InitWindowCoreData() const override {
        return {.PageType = popupPage, .sortID = 1999, .windowData = {.navigationMode = IgnoreNavigation}};
    }
    void InitWindowOnAwake() override;
    void PurchaseBtnOnClick();

    Label* m_TitleText = nullptr;
    Label* m_DesText_1 = nullptr;
    Label* m_PurchaseBtnText = nullptr;
    Node* m_InfiniteGlass = nullptr;
    Node* m_TakeoutAD = nullptr;
    const Kind* kind = nullptr;
    Action OnCloseAction;
};

void UIPurchaseWindow::InitWindowOnAwake() {
    m_TitleText = Field<Label>("m_TitleText");
    m_DesText_1 = Field<Label>("m_DesText_1");
    m_PurchaseBtnText = Field<Label>("m_PurchaseBtnText");
    m_InfiniteGlass = Field("m_InfiniteGlass");
    m_TakeoutAD = Field("m_TakeoutAD");
    OnClick("m_PurchaseBtn", [this] { PurchaseBtnOnClick(); });
    OnClick("m_CloseBtn", [this] { CloseWindow(); });
}

void UIPurchaseWindow::ShowWindow(const WindowContext& context) {
    PopInWindow::ShowWindow(context);
    const PurchaseWindowContextData& opening = context.Get<PurchaseWindowContextData>();
    OnCloseAction = opening.OnCloseCallback;
    kind = opening.type >= 1 && opening.type <= std::ssize(kinds) ? &kinds[opening.type - 1] : nullptr;
    m_InfiniteGlass->SetActive(kind && opening.type != PurchaseWindowContextData::AdRemoval);
    m_TakeoutAD->SetActive(kind && opening.type != PurchaseWindowContextData::InfiniteGlass);
    if (kind)
        AdjustHelper::SendPurchaseMsg(kind->offer().sku);
    RefreshText();
}

void UIPurchaseWindow::HideWindow(Action onComplete) {
    PopInWindow::HideWindow([onComplete, onClose = OnCloseAction] {
        Invoke(onComplete);
        Invoke(onClose);
    });
}

void UIPurchaseWindow::RefreshText() {
    m_PurchaseBtnText->SetText(kind ? kind->offer().PriceText() : GameUtility::GetText("Buy"));
    m_TitleText->SetText(kind ? GameUtility::GetText(kind->titleKey) : "");
    m_DesText_1->SetText(Concat(GameUtility::GetText("New_gift_UnlimitedMag"), "(",
                                GameUtility::GetText("New_gift_UnlimitedMagalert"), ")"));
}

void UIPurchaseWindow::PurchaseBtnOnClick() {
    const AdjustHelper::PurchaseEvent origin{.channel = Offer::ResultChannel};
    kind ? kind->offer().Request(origin) : PurchaseManager::I().Request(origin);
    CloseWindow();
}

template WindowClass ClassOf<UIPurchaseWindow>();

} // namespace vistrel

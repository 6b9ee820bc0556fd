#include "core/base/HostText.h"
#include "core/base/SystemDefine.h"
#include "engine/ui/Label.h"
#include "host/MessageFlow.h"
#include "shell/shop/Offer.h"
#include "shell/shop/PopInWindow.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/contexts/OfferContexts.h"

namespace vistrel {

// Presents ad removal, and stays until it is bought or declined.
class UITakeoutADWindow : public PopInWindow, public IMessageCallback {
public:
    void ShowWindow(const WindowContext& context) override;
    void RefreshText() override { priceText->SetText(Offer::OfAdRemoval().PriceText()); }
    void OnMessageReceived(const Message& msg) override;

private:
    WindowTraits InitWindowCoreData() const override { return {.PageType = popupPage, .sortID = 1999}; }
    void InitWindowOnAwake() override;
    void CloseAfter(const Action& action);
    Routine MoveToFront();

    Label* priceText = nullptr;
    TakeoutADWContextData opening;
};

void UITakeoutADWindow::InitWindowOnAwake() {
    priceText = Field<Label>("m_PurchaseBtnText");
    OnClick("m_PurchaseBtn", [] { Offer::OfAdRemoval().Request({.channel = Offer::AdRemovalChannel}); });
    OnClick("m_CloseBtn", [this] { CloseAfter(opening.closeAction); });
    MessageFlow::Register(SystemDefine::PurchaseCode, this, Schedulers::MainFramelet());
    AdjustHelper::SendPurchaseMsg(SystemDefine::SkuTakeoutad());
}

void UITakeoutADWindow::ShowWindow(const WindowContext& context) {
    PopInWindow::ShowWindow(context);
    if (const auto given = context.As<TakeoutADWContextData>())
        opening = *given;
    RefreshText();
    StartRoutine(MoveToFront());
}

// Once the manager has sorted the windows; also before the banners and a guide.
Routine UITakeoutADWindow::MoveToFront() {
    co_await WaitUntil([] { return UICenterMasterManager::I().adjustWindowDepthOver; });
    GetNode().MoveToFront();
}

void UITakeoutADWindow::OnMessageReceived(const Message& msg) {
    if (HostText(msg) == SystemDefine::sku_takeoutad || HostText(msg) == SystemDefine::sku_takeoutad_b)
        CloseAfter(opening.purchaseAction);
}

void UITakeoutADWindow::CloseAfter(const Action& action) {
    if (!IsShown())
        return;
    Invoke(action);
    CloseWindow();
}

template WindowClass ClassOf<UITakeoutADWindow>();

} // namespace vistrel

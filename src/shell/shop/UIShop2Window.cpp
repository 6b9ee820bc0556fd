#include "core/base/SystemDefine.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "host/MessageFlow.h"
#include "host/VexelAgent.h"
#include "shell/hub/GameCenterController.h"
#include "shell/shop/FreeBoosters.h"
#include "shell/shop/OfferRow.h"
#include "shell/shop/SalePackageHelper.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/UIPopupWindow.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/OfferContexts.h"

namespace vistrel {
namespace {

constexpr float saleWindowDelay = 0.5f;

} // namespace

// Sells boosters and packages through the host, and gives single boosters for videos.
class UIShop2Window : public UIPopupWindow, public IMessageCallback {
public:
    void ShowWindow(const WindowContext& context) override;
    // PurchaseManager has granted by now. New prices are for later openings.
    void OnMessageReceived(const Message&) override { RefreshRows(); }

private:
    // Beneath the rewards and offers that it leads to.
    WindowTraits InitWindowCoreData() const override { return {.PageType = popupPage, .sortID = 10}; }
    void InitWindowOnAwake() override;
    void OnDismissed() override { Invoke(std::exchange(opening.CloseCallback, {})); }

    void TakeContext(const WindowContext& context);
    void OfferSale();
    void RefreshRows() const;
    void OpenPage(const Node* page) const;
    AdjustHelper::PurchaseEvent GetPurchaseEvent() const;

    Node* m_Packages = nullptr;
    Node* m_Items = nullptr;
    Node* m_PropsTitle = nullptr;
    Node* m_PropsLabel = nullptr;
    std::vector<std::pair<Button*, Node*>> tabs; // with their pages
    std::vector<OfferRow*> rows;
    ShopContextData opening;
};

void UIShop2Window::InitWindowOnAwake() {
    m_Packages = Field("m_Packages");
    m_Items = Field("m_Items");
    m_PropsTitle = Field("m_PropsTitle");
    m_PropsLabel = Field("m_PropsLabel");
    tabs = {{Field<Button>("m_PackagePageBtn"), m_Packages}, {Field<Button>("m_ItemPageBtn"), m_Items}};
    for (const auto& tab : tabs)
        tab.first->onClick.Add(this, [this, page = tab.second] { OpenPage(page); });

    rows = GetNode().GetAll<OfferRow>();
    for (OfferRow* row : rows)
        row->onBuy.Add(this, [this](const Offer& offer) { offer.Request(GetPurchaseEvent()); });
    MessageFlow::Register(SystemDefine::PurchaseCode, this, Schedulers::MainFramelet());
    GameCenterController::I().onSalePackageCheck.Add(this, [this] { RefreshRows(); });
}

void UIShop2Window::ShowWindow(const WindowContext& context) {
    UIPopupWindow::ShowWindow(context);
    TakeContext(context);
    OfferSale();
    VexelAgent::SendMessage(SystemDefine::GetPriceCode, 0);
    RefreshRows();
    OpenPage(opening.GameType != 0 ? m_Items : m_Packages);
    GetNode().GetOrAdd<FreeBoosters>().Show(static_cast<PlAreaID>(opening.area_id), opening.ADEvent);
}

void UIShop2Window::TakeContext(const WindowContext& context) {
    if (const auto given = context.As<ShopContextData>())
        opening = *given;
    const bool hasAdEvent = opening.ADEvent.ToText() != AdjustHelper::ADEvent_Old().ToText();
    if (!hasAdEvent)
        opening.ADEvent = {.stage_type = opening.GameType, .type = 1, .type_sub = 1, .channel = 3};
    if (opening.returnLogic)
        returnPreLogic = [returnLogic = opening.returnLogic] {
            returnLogic();
            return true;
        };
}

void UIShop2Window::OfferSale() {
    if (!SalePackageHelper::OpenSalePackage())
        return;
    GameCenterController::I().SalePackageCheck();
    if (!GameUtility::MayInterrupt())
        return;
    UICenterMasterManager::I().ShowWindowDelay(saleWindowDelay, WindowID_SalePackage,
                                               {SalePackageHelper::ContextFor(Offer::ShopChannel)}, this);
}

void UIShop2Window::RefreshRows() const {
    for (OfferRow* row : rows)
        row->RefreshShow();
    m_PropsTitle->SetActive(SystemDefine::IsFirstPurchase());
    m_PropsLabel->SetActive(!SystemDefine::IsFirstPurchase());
}

void UIShop2Window::OpenPage(const Node* page) const {
    for (const auto& [tab, itsPage] : tabs) {
        const bool open = itsPage == page;
        tab->interactable = !open;
        tab->GetNode().Child("Open")->SetActive(open);
        tab->GetNode().Child<Label>("Row/Text")->color = open ? defaultTextColor : Color();
        itsPage->SetActive(open);
        itsPage->Get<ScrollView>()->StopMovement();
        itsPage->Child("Content")->SetY(0);
    }
}

AdjustHelper::PurchaseEvent UIShop2Window::GetPurchaseEvent() const {
    const AdjustHelper::ADEvent_Old& from = opening.ADEvent;
    return {
        .stage_type = from.stage_type, .stage = from.stage, .stage_sub = from.stage_sub, .channel = Offer::ShopChannel};
}

template WindowClass ClassOf<UIShop2Window>();

} // namespace vistrel

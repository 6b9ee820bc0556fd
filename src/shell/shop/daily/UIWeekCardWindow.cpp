#include "core/base/Debuger.h"
#include "core/base/HostText.h"
#include "core/base/SystemDefine.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "host/MessageFlow.h"
#include "host/VexelAgent.h"
#include "shell/ads/AdDefine.h"
#include "shell/ads/VideoOffer.h"
#include "shell/player/RedDotHelper.h"
#include "shell/player/WeekCard.h"
#include "shell/shop/Offer.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UIPopupWindow.h"

namespace vistrel {
namespace {

Offer CardOffer() {
    return {SystemDefine::sku_weekcard, {{Offer::BoughtWeekCard}}};
}

} // namespace

// Sells the week card, gives the free one for a video, and pays out both.
class UIWeekCardWindow : public UIPopupWindow,
                         public IMessageCallback,
                         public MMEventListener<RedDotHelper::RedDotEvent> {
public:
    void ShowWindow(const WindowContext& context) override;
    void RefreshText() override;
    void OnMessageReceived(const Message& msg) override;
    using UIPopupWindow::OnMMEvent;
    void OnMMEvent(const RedDotHelper::RedDotEvent& event) override;

private:
    // The half of the window that belongs to one card.
    struct Section {
        void Bind(Node& node, const WeekCard& shown);
        void Refresh(bool isOnSale) const;

        const WeekCard* card = nullptr;
        Node* root = nullptr;
        Node* buyBtn = nullptr;
        Button* getBtn = nullptr;
        Image* getBtnImage = nullptr;
        Label* getBtnText = nullptr;
        Node* redDot = nullptr;
    };

    WindowTraits InitWindowCoreData() const override { return {.PageType = popupPage, .sortID = 1010}; }
    void InitWindowOnAwake() override;
    void FreeBuyBtnOnClick();

    const VideoOffer video{.video = AdDefine::AD_WeekCard, .adId = "week_card"};
    Section m_PurchaseWeekCard;
    Section m_FreeWeekCard;
    Label* m_PurchaseBuyBtnText = nullptr;
};

void UIWeekCardWindow::Section::Bind(Node& node, const WeekCard& shown) {
    card = &shown;
    root = &node;
    buyBtn = node.Child("Buy");
    getBtn = node.Child<Button>("Get");
    getBtnImage = node.Child<Image>("Get");
    getBtnText = node.Child<Label>("Get/Text");
    redDot = node.Child("Get/RedDot");
    node.Child<Label>("Amount")->SetText(Concat("x", shown.magnifiers));
    getBtn->onClick.Add(node, [&shown] { shown.Claim(); });
}

void UIWeekCardWindow::Section::Refresh(bool isOnSale) const {
    const bool isDue = card->IsClaimDue();
    buyBtn->SetActive(isOnSale);
    getBtn->SetNodeActive(!isOnSale);
    getBtn->interactable = isDue;
    getBtnImage->grey = !isDue;
    getBtnText->SetText(GameUtility::GetText(isDue ? "Get" : "Got"));
    redDot->SetActive(isDue);
}

void UIWeekCardWindow::InitWindowOnAwake() {
    m_PurchaseWeekCard.Bind(*Field("m_PurchaseWeekCard"), WeekCard::bought);
    m_FreeWeekCard.Bind(*Field("m_FreeWeekCard"), WeekCard::free);
    m_PurchaseBuyBtnText = Field<Label>("m_PurchaseBuyBtnText");
    OnClick("m_PurchaseBuyBtn", [] { CardOffer().Request({.channel = Offer::ResultChannel}); });
    OnClick("m_FreeBuyBtn", [this] { FreeBuyBtnOnClick(); });

    EventRegister::MMEventStartListening<RedDotHelper::RedDotEvent>(this);
    for (const int key : {SystemDefine::PurchaseCode, SystemDefine::Weekcard_OverDue, SystemDefine::Weekcard_NotExist})
        MessageFlow::Register(key, this, Schedulers::MainFramelet());
}

void UIWeekCardWindow::ShowWindow(const WindowContext& context) {
    UIPopupWindow::ShowWindow(context);
    WeekCard::CheckWeekCardOverDue();
    VexelAgent::SendMessage(SystemDefine::GetPriceCode, 0);
    if (!WeekCard::free.IsValid())
        video.ReportShown();
    if (!WeekCard::bought.IsHeld())
        AdjustHelper::SendPurchaseMsg(SystemDefine::sku_weekcard);
    RefreshText();
}

void UIWeekCardWindow::RefreshText() {
    m_FreeWeekCard.root->SetActive(WeekCard::IsFreeCardOffered() || WeekCard::free.IsHeld());
    m_PurchaseWeekCard.Refresh(!WeekCard::bought.IsHeld());
    m_FreeWeekCard.Refresh(!WeekCard::free.IsValid());
    m_PurchaseBuyBtnText->SetText(CardOffer().PriceText());
}

// Every change of a card raises its red dot.
void UIWeekCardWindow::OnMMEvent(const RedDotHelper::RedDotEvent& event) {
    if (event.RedDotType == RedDotHelper::WeekCard)
        RefreshText();
}

void UIWeekCardWindow::OnMessageReceived(const Message& msg) {
    if (msg.Key != SystemDefine::PurchaseCode) {
        Debuger::Log("Vexel:Weekcard_OverDue");
        if (msg.State == 0)
            return;
        WeekCard::bought.End();
        AdjustHelper::SendPurchaseMsg(SystemDefine::sku_weekcard); // it is on offer again
    } else if (HostText(msg) == SystemDefine::sku_weekcard) {
        Debuger::Log("Vexel:inapp_weekly");
        WeekCard::bought.Start();
    }
}

void UIWeekCardWindow::FreeBuyBtnOnClick() {
    WeekCard::CheckFreeCardOverDue(); // it may have run out while the window was open
    if (!WeekCard::free.IsHeld() && WeekCard::IsFreeCardOffered())
        video.Ask();
}

template WindowClass ClassOf<UIWeekCardWindow>();

} // namespace vistrel

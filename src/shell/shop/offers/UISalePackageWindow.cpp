#include "engine/ui/Label.h"
#include "shell/shop/Offer.h"
#include "shell/shop/PopInWindow.h"
#include "shell/shop/SalePackageHelper.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/contexts/OfferContexts.h"

namespace vistrel {

// The timed sale. PurchaseManager closes it when the sale is bought.
class UISalePackageWindow : public PopInWindow {
public:
    static WindowContext SampleContext();

    void ShowWindow(const WindowContext& context) override;
    void RefreshText() override;
    void Update() override;

private:
    WindowTraits InitWindowCoreData() const override { return {.PageType = popupPage, .sortID = 1010}; }
    void InitWindowOnAwake() override;
    void BeforeDestroyWindow() override { Invoke(std::exchange(opening.closeCallback, {}), true); }

    Label* priceText = nullptr;
    Label* timeText = nullptr;
    SalePackageContextData opening{.channel = Offer::SaleButtonChannel};
    int64_t shownSeconds = -1;
};

// Without a running sale it would close at once.
WindowContext UISalePackageWindow::SampleContext() {
    SalePackageHelper::OpenSalePackage();
    return {};
}

void UISalePackageWindow::InitWindowOnAwake() {
    priceText = Child<Label>("Container/acquireBtn/Text");
    timeText = Field<Label>("timeText");
    OnClick("giveupBtn", [this] { CloseWindow(); });
    OnClick("acquireBtn", [this] {
        Offer::OfTimedSale().Request({.stage_type = opening.stage_type,
                                      .stage = opening.stage,
                                      .stage_sub = opening.stage_sub,
                                      .channel = opening.channel});
    });
    AdjustHelper::SendPurchaseMsg(Offer::OfTimedSale().sku);
}

void UISalePackageWindow::ShowWindow(const WindowContext& context) {
    PopInWindow::ShowWindow(context);
    if (const auto given = context.As<SalePackageContextData>())
        opening = *given;
    RefreshText();
}

void UISalePackageWindow::RefreshText() {
    priceText->SetText(Offer::OfTimedSale().PriceText());
    timeText->SetText(GameUtility::GetFormattedText(
        "New_sale_gift_time", Concat("<color=#00FF1E>", SalePackageHelper::RemainTimeText(), "</color>")));
}

void UISalePackageWindow::Update() {
    const int64_t left = SalePackageHelper::GetRemainTime();
    if (left < 0) {
        SalePackageHelper::CloseSale();
        CloseWindow();
    } else if (std::exchange(shownSeconds, left) != left) {
        RefreshText();
    }
}

template WindowClass ClassOf<UISalePackageWindow>();

} // namespace vistrel

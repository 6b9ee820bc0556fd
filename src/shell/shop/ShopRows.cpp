#include "shell/shop/ShopRows.h"

#include "core/base/KeyValueUtils.h"
#include "core/base/SystemDefine.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "shell/hub/PurchaseManager.h"
#include "shell/player/CheckInUtils.h"
#include "shell/player/PropsHelper.h"
#include "shell/shop/SalePackageHelper.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/CommonContexts.h"

namespace vistrel {
namespace {

constexpr float propY = 44;
constexpr float propYOverBadge = 74;
constexpr std::string_view dailyBonusKey = "Shop_DailyBonus";

} // namespace

// Booster packs

void IPAItem::Wake() {
    if (!PurchaseManager::FindBoosterPack(ipaKey))
        throw std::invalid_argument("there is no booster pack \"" + ipaKey + "\"");
    OfferRow::Wake();
    GetNode().Get<Button>()->onClick.Add(this, [this] { onBuy.Emit(GetOffer()); });
    Child<Label>("amount")->SetText(Concat("x", GetOffer().goods.front().amount));
}

Offer IPAItem::GetOffer() const {
    const BoosterPack& pack = *PurchaseManager::FindBoosterPack(ipaKey);
    return {ipaKey, {{pack.propID, pack.quantity}}};
}

void IPAItem::Redraw() {
    OfferRow::Redraw();
    const bool doubled = SystemDefine::IsFirstPurchase();
    Child("firstpurchase")->SetActive(doubled);
    Child("prop")->SetY(doubled ? propYOverBadge : propY);
}

// Packages

bool SalePackage_Shop::IsOffered() const {
    return SalePackageHelper::HasSale();
}

void SalePackage_Shop::Redraw() {
    OfferRow::Redraw();
    shownSeconds = SalePackageHelper::GetRemainTime();
    Child<Label>("Title")->SetText(
        Concat(GameUtility::GetText("New_sale_spoff"), " (", SalePackageHelper::RemainTimeText(), ")"));
}

void SalePackage_Shop::Update() {
    const int64_t left = SalePackageHelper::GetRemainTime();
    if (left < 0)
        SalePackageHelper::CloseSale();
    if (left < 0 || left != shownSeconds)
        RefreshShow();
}

Offer NewWelfarePackage::GetOffer() const {
    constexpr int each = PurchaseManager::welcomeGiftEach;
    return {SystemDefine::sku_newwelfare, {{PropID::Glass, each}, {PropID::Timer, each}}};
}

bool NewWelfarePackage::IsOffered() const {
    return SystemDefine::IsNewwelfare();
}

Offer TakeoutADLuxuryPackage::GetOffer() const {
    return {SystemDefine::SkuPackage(),
            {{PropID::Glass, PurchaseManager::packageGlass},
             {PropID::Timer, PurchaseManager::packageTimer},
             {Offer::AdRemoval}}};
}

bool TakeoutADLuxuryPackage::IsOwned() const {
    return KeyValueUtils::HasKey(SystemDefine::SkuPackage());
}

Offer VIPPackage::GetOffer() const {
    return {SystemDefine::sku_vip, {{Offer::Vip}}};
}

// The tip

void ItemTip::Wake() {
    GetNode().Get<Button>()->onClick.Add(this, [this] { ShowTip(); });
}

void ItemTip::ShowTip() const {
    std::string tip = GameUtility::GetText(key);
    if (!remarkKey.empty())
        tip += Concat("(", GameUtility::GetText(remarkKey), ")");
    UICenterMasterManager::I().ShowWindow(WindowID_Tooltip, TooltipContextData{.context = tip,
                                                                               .targetTf = GetNode(),
                                                                               .type = TooltipContextData::pointing,
                                                                               .duration = 2.7f});
}

// The daily magnifier

void DailyBonus::Wake() {
    Child<Button>("purchase")->onClick.Add(this, [this] { DailyBonusBtnOnClick(); });
    Redraw();
}

void DailyBonus::Redraw() const {
    const bool available = CheckInUtils::HasDailyBonus(dailyBonusKey);
    Child<Button>("purchase")->interactable = available;
    Child("purchase/RedDot")->SetActive(available);
    Child<Label>("purchase/Text")->SetText(GameUtility::GetText(available ? "Free" : "Got"));
}

void DailyBonus::DailyBonusBtnOnClick() const {
    if (CheckInUtils::HasDailyBonus(dailyBonusKey)) {
        CheckInUtils::SaveGetDailyBonusDay(dailyBonusKey);
        PropsHelper::AcquireProp({{.id = PropID::Glass, .num = 1}});
    }
    Redraw();
}

} // namespace vistrel

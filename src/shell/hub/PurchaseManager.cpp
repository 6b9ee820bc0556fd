#include "shell/hub/PurchaseManager.h"

#include "core/base/Events.h"
#include "core/base/HostText.h"
#include "core/base/KeyValueUtils.h"
#include "core/base/SystemDefine.h"
#include "core/config/RuleTables.h"
#include "core/reports/PlReportHelper.h"
#include "host/MessageFlow.h"
#include "host/Schedulers.h"
#include "host/VexelAgent.h"
#include "shell/ads/AdManager.h"
#include "shell/hub/GameCenterController.h"
#include "shell/hub/Gifts.h"
#include "shell/player/PlayerDataHelper.h"
#include "shell/player/PropsHelper.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"

namespace vistrel {
namespace {

constexpr BoosterPack boosterPacks[] = {
    {SystemDefine::sku_glass5, PropID::Glass, 5},       {SystemDefine::sku_glass10, PropID::Glass, 10},
    {SystemDefine::sku_glass20_2, PropID::Glass, 20},   {SystemDefine::sku_glass50, PropID::Glass, 50},
    {SystemDefine::sku_timer5, PropID::Timer, 5},       {SystemDefine::sku_timer10, PropID::Timer, 10},
    {SystemDefine::sku_timer20_2, PropID::Timer, 20},   {SystemDefine::sku_timer50, PropID::Timer, 50},
    {SystemDefine::sku_scanner10, PropID::Scanner, 10}, {SystemDefine::sku_scanner20, PropID::Scanner, 20},
    {SystemDefine::sku_scanner50, PropID::Scanner, 50},
};

int PackFactor() {
    return SystemDefine::IsFirstPurchase() ? 2 : 1;
}

void ReportPaidBooster(int propID, int amount, std::string_view product) {
    ReportBoosterGain(propID, amount, "payment", product);
}

// As bought in the shop, or else in one of the offers.
void ReportProduct(std::string_view product) {
    const bool hasShop = UICenterMasterManager::I().GetGameWindow(WindowID_Shop2Window);
    PlReportHelper::ResGetReport(hasShop ? "store" : "purchaseWindow", {}, 1, product);
}

void CountAndReport(std::string_view id, std::string_view product) {
    PlayerDataHelper::AddPurchaseCount(id);
    ReportProduct(product);
}

void CloseOffer(WindowID id) {
    if (UICenterMasterManager::I().HasWindowShown(id))
        UICenterMasterManager::I().CloseWindow(id);
}

void Give(std::string_view id, const std::vector<AcquirePropInfo>& items) {
    PurchaseManager::I().IsRequested(id) ? PropsHelper::AcquireProp(items) : GrantUnasked(items);
}

void FinishBundle(std::string_view id, std::string_view product, int glass, int timer) {
    ReportPaidBooster(PropID::Glass, glass, product);
    ReportPaidBooster(PropID::Timer, timer, product);
    PlReportHelper::ResGetReport("store", {}, 1, product);
    PlayerDataHelper::AddPurchaseCount(id);
}

// Rights are delivered again by every restore, and count as a purchase only the first time.

void GrantAdRemoval(std::string_view id) {
    if (!PurchaseManager::HasTakeOutAd())
        CountAndReport(id, SystemDefine::SkuTakeoutad());
    PurchaseManager::GetTakeoutAd();
    PropChangeEvent::Trigger(PropChangeEvent::Change);
}

void GrantInfiniteGlass(std::string_view id) {
    const bool hadAdRemoval = PurchaseManager::HasTakeOutAd();
    const bool hadGlass = PropsHelper::HasInfiniteGlass();
    if (!hadAdRemoval)
        PurchaseManager::GetTakeoutAd();
    if (!hadGlass) {
        KeyValueUtils::SetFlag(SystemDefine::HasInfiniteGlass);
        KeyValueUtils::SetFlag(SystemDefine::SkuInfiniteGlass());
    }
    if (!hadAdRemoval || !hadGlass)
        CountAndReport(id, SystemDefine::SkuInfiniteGlass());
    PropChangeEvent::Trigger(PropChangeEvent::Change);
}

void GrantInfiniteGlassOnly(std::string_view id) {
    if (!PropsHelper::HasInfiniteGlass()) {
        KeyValueUtils::SetFlag(SystemDefine::HasInfiniteGlass);
        CountAndReport(id, id);
    }
    KeyValueUtils::SetFlag(id);
    PropChangeEvent::Trigger(PropChangeEvent::Change);
}

void GrantVip(std::string_view id) {
    if (!KeyValueUtils::HasKey(SystemDefine::HasVip)) {
        CloseOffer(WindowID_UnlockLevel);
        CountAndReport(id, id);
    }
    KeyValueUtils::SetFlag(SystemDefine::HasVip);
    GameCenterController::I().UnlockAllADLevel();
}

void GrantPackage(std::string_view id) {
    constexpr int glass = PurchaseManager::packageGlass;
    constexpr int timer = PurchaseManager::packageTimer;
    Give(id, {{.id = PropID::Glass, .num = glass}, {.id = PropID::Timer, .num = timer}});
    PurchaseManager::GetTakeoutAd();
    KeyValueUtils::SetFlag(SystemDefine::SkuPackage());
    FinishBundle(id, SystemDefine::SkuPackage(), glass, timer);
}

void GrantWelcomeGift(std::string_view id) {
    constexpr int each = PurchaseManager::welcomeGiftEach;
    Give(id, {{.id = PropID::Glass, .num = each}, {.id = PropID::Timer, .num = each}});
    SystemDefine::WriteNewwelfare();
    FinishBundle(id, id, each, each);
}

void GrantTimedSale(std::string_view id) {
    constexpr int glass = PurchaseManager::timedSaleGlass;
    KeyValueUtils::DeleteKey(PurchaseManager::SaleStateKey);
    CloseOffer(WindowID_SalePackage);
    Give(id, {{.id = PropID::Glass, .num = glass}});
    GameCenterController::I().SalePackageCheck();
    ReportPaidBooster(PropID::Glass, glass, id);
    ReportProduct(id);
    PlayerDataHelper::AddPurchaseCount(id);
}

struct Product {
    std::string_view id;
    void (*grant)(std::string_view id);
};

constexpr Product products[] = {
    {SystemDefine::sku_takeoutad, GrantAdRemoval},
    {SystemDefine::sku_takeoutad_b, GrantAdRemoval},
    {SystemDefine::sku_infinite_glass, GrantInfiniteGlass},
    {SystemDefine::sku_infinite_glass_b, GrantInfiniteGlass},
    {SystemDefine::sku_infinite_glass_only, GrantInfiniteGlassOnly},
    {SystemDefine::sku_vip, GrantVip},
    {SystemDefine::sku_package, GrantPackage},
    {SystemDefine::sku_package_b, GrantPackage},
    {SystemDefine::sku_newwelfare, GrantWelcomeGift},
    {SystemDefine::sku_salepkg, GrantTimedSale},
};

} // namespace

void PurchaseManager::Initialize() {
    MessageFlow::Register(SystemDefine::PurchaseCode, this, Schedulers::MainFramelet());
}

void PurchaseManager::Request(const AdjustHelper::PurchaseEvent& purchase) {
    requests.insert(purchase.order_id.value_or(""));
    VexelAgent::SendMessage(SystemDefine::PurchaseCode, 0, purchase.ToText());
}

const BoosterPack* PurchaseManager::FindBoosterPack(std::string_view id) {
    const BoosterPack* pack = std::ranges::find(boosterPacks, id, &BoosterPack::id);
    return pack == std::end(boosterPacks) ? nullptr : pack;
}

void PurchaseManager::OnMessageReceived(const Message& msg) {
    if (msg.Key == SystemDefine::PurchaseCode)
        OnPurchaseCodeCallback(msg);
}

void PurchaseManager::OnPurchaseCodeCallback(const Message& msg) {
    const std::string id(HostText(msg));
    if (id.empty())
        return Log::Warning("The host has reported a purchase without a product");
    Grant(id);
    requests.erase(id);
    KeyValueUtils::Save(); // it has been paid for
    if (const auto found = purchaseActions.find(id); found != purchaseActions.end())
        Invoke(found->second);
}

void PurchaseManager::Grant(const std::string& id) {
    if (const BoosterPack* pack = FindBoosterPack(id)) {
        const int amount = pack->quantity * PackFactor();
        ReceiveItem(*pack);
        ReportPaidBooster(pack->propID, amount, id);
        PlReportHelper::ResGetReport("store", std::to_string(pack->propID), amount);
    } else if (const auto* product = std::ranges::find(products, id, &Product::id); product != std::end(products)) {
        product->grant(id);
    } else {
        PlayerDataHelper::AddPurchaseCount(id); // the week card's rights come by a message of their own
    }
}

void PurchaseManager::ReceiveItem(const BoosterPack& pack, std::string_view adjustCode) {
    Give(pack.id, {{.id = pack.propID, .num = pack.quantity * PackFactor()}});
    SystemDefine::WriteFirstPurchase();
    if (!adjustCode.empty())
        VexelAgent::SendMessage(SystemDefine::AdjustCode, 0, adjustCode);
    PlayerDataHelper::AddPurchaseCount(pack.id);
}

bool PurchaseManager::HasTakeOutAd() {
    return KeyValueUtils::HasKey(SystemDefine::HasTakeoutAD);
}

void PurchaseManager::GetTakeoutAd() {
    KeyValueUtils::SetFlag(SystemDefine::HasTakeoutAD);
    AdManager::I().HideBanner();
    PurchaseEvent::Trigger(SystemDefine::HasTakeoutAD);
}

void PurchaseManager::ClearTakeOutAd() {
    KeyValueUtils::DeleteKey(SystemDefine::HasTakeoutAD);
}

void PurchaseManager::RegisterPurchaseAction(const std::string& id, Owner owner, Action completeAction) {
    purchaseActions[id] = WhileAlive(std::move(owner), std::move(completeAction));
}

void PurchaseManager::RegisterDetectivePurchaseCall(Owner owner, Action action) {
    detectivePurchaseCall = WhileAlive(std::move(owner), std::move(action));
}

void PurchaseManager::InvokeDetectivePurchaseCall() {
    Invoke(std::exchange(detectivePurchaseCall, {}));
}

// Spares: nothing in the game uses these.
std::map<std::string, float> PurchaseDefine::InappPrice() {
    std::map<std::string, float> prices;
    for (const LocalPriceConfig& product : RuleTables::I().localPriceConfig)
        prices[product.id] = product.Amount() * PriceAmountMicros;
    return prices;
}

} // namespace vistrel

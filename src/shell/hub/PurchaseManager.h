#pragma once

#include "core/base/ZuSingleton.h"
#include "core/reports/AdjustHelper.h"
#include "host/MessageCallback.h"

#include <map>
#include <set>

namespace vistrel {

// A product that is an amount of one booster.
struct BoosterPack {
    std::string_view id;
    int propID;
    int quantity;
};

// Turns the host's word that a product was bought into boosters and rights, whichever windows are open. It listens
// before any window does, so a window that hears the same message finds the grant done. The product ids are in
// SystemDefine, their list prices in the table "Configs/PriceConfig".
class PurchaseManager : public ZuSingleton<PurchaseManager>, public IMessageCallback {
public:
    // The preference key that exists while a timed sale runs.
    static constexpr const char* SaleStateKey = "sale_state";
    // The boosters in the bundles.
    static constexpr int packageGlass = 30;
    static constexpr int packageTimer = 10;
    static constexpr int welcomeGiftEach = 5;
    static constexpr int timedSaleGlass = 10;

    void Initialize();

    // Asks the host for the product that the event names. Only the answer to this is shown at any time: whatever else
    // the host delivers, such as a purchase of an earlier run, waits for a guide or a level to end.
    void Request(const AdjustHelper::PurchaseEvent& purchase);
    bool IsRequested(std::string_view id) const { return requests.contains(id); }

    // Null for any other product.
    static const BoosterPack* FindBoosterPack(std::string_view id);
    static bool HasTakeOutAd();
    static void GetTakeoutAd();
    static void ClearTakeOutAd();
    // Grants it, doubled when it is the player's first, and counts the purchase.
    void ReceiveItem(const BoosterPack& pack, std::string_view adjustCode = {});

    // Runs after every grant of that product, and replaces the action before it.
    void RegisterPurchaseAction(const std::string& id, Owner owner, Action completeAction);
    void UnRegisterPurchaseAction(const std::string& id) { purchaseActions.erase(id); }
    void RegisterDetectivePurchaseCall(Owner owner, Action action);
    void UnRegisterDetectivePurchaseCall() { detectivePurchaseCall = {}; }
    // Runs it once.
    void InvokeDetectivePurchaseCall();

    void OnMessageReceived(const Message& msg) override;
    void OnPurchaseCodeCallback(const Message& msg);

private:
    void Grant(const std::string& id);

    std::set<std::string, std::less<>> requests; // of this run, and not yet answered
    std::map<std::string, Action> purchaseActions;
    Action detectivePurchaseCall;
};

// Spares: nothing in the game uses these.

struct PurchaseDefine {
    static constexpr float PriceAmountMicros = 1'000'000;

    // The list prices by product, in millionths as stores count them.
    static std::map<std::string, float> InappPrice();
};

// A receiver that does nothing.
class NewPurchaseManager : public Component, public IMessageCallback {
public:
    void OnMessageReceived(const Message&) override {}
};

} // namespace vistrel

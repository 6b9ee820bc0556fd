#include "shell/hub/Gifts.h"

#include "core/base/Counts.h"
#include "core/base/KeyValueUtils.h"
#include "core/base/SystemDefine.h"
#include "core/reports/AdjustHelper.h"
#include "shell/hub/PurchaseManager.h"
#include "shell/player/PropsHelper.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/UnaskedQueue.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/OfferContexts.h"

namespace vistrel {
namespace {

constexpr int adRemovalID = 100001;
constexpr int infiniteGlassID = 100002;
constexpr const char* giftReportKey = "outside_reward";

std::string DecimalText(const Json& value) {
    return value.IsInteger() ? value.Dump() : value.AsString();
}

bool IsAmount(std::string_view text) {
    try {
        BigNum{text};
        return true;
    } catch (const std::invalid_argument&) {
        return false;
    }
}

// Empty, and logged, unless the whole list is sound.
std::vector<GiftItem> ReadGifts(std::string_view text, bool allowHugeCoins) {
    const Json list = Json::Parse(text).value_or(Json());
    std::vector<GiftItem> items;
    for (const Json& entry : list.Items()) {
        const std::optional<int> id = ParseInt(DecimalText(entry["id"]));
        const std::string num = DecimalText(entry["num"]);
        const bool isHuge = allowHugeCoins && id == PropID::MuseumCoin;
        if (id && (isHuge ? IsAmount(num) : ParseInt(num).has_value()))
            items.push_back({*id, num});
    }
    if (!items.empty() && items.size() == list.Items().size())
        return items;
    Log::Error("未转换为对应数据体: only ", items.size(), " of ", list.Items().size(), " gifts can be read");
    return {};
}

} // namespace

void GrantSpecialGift(std::string_view text) {
    if (text.empty())
        return;
    GiftWindowContextData granted;
    for (const GiftItem& item : ReadGifts(text, false)) {
        const int amount = ParseInt(item.num).value();
        if (!PropsHelper::GrantGift(item.id, amount))
            continue;
        ReportBoosterGain(item.id, amount, giftReportKey, "2");
        granted.AddItems(item.id, amount);
    }
    if (!granted.Items.empty())
        UnaskedQueue::I().ShowGift([granted] {
            UICenterMasterManager::I().ShowWindow(WindowID_GiftWindow, granted);
            return true;
        });
}

void GrantConversionCodeReward(std::string_view text) {
    if (!text.empty())
        GrantConversionCodeReward(ReadGifts(text, true));
}

void GrantConversionCodeReward(std::span<const GiftItem> items) {
    std::map<int, int> totals;
    std::optional<BigNum> coins;
    for (const GiftItem& item : items) {
        if (item.id == PropID::MuseumCoin)
            coins = BigNum(item.num);
        else if (item.id == adRemovalID)
            PurchaseManager::GetTakeoutAd();
        else if (item.id == infiniteGlassID) {
            KeyValueUtils::SetFlag(SystemDefine::HasInfiniteGlass);
            PropChangeEvent::Trigger(PropChangeEvent::Change);
        } else
            totals[item.id] = SaturatedSum(totals[item.id], ParseInt(item.num).value());
    }
    std::vector<AcquirePropInfo> infos;
    for (const BoosterKind& booster : boosterKinds)
        infos.push_back({.id = booster.id, .num = totals[booster.id]});
    infos.push_back({.id = PropID::PetCoin, .num = totals[PropID::PetCoin]});
    infos.push_back({.id = PropID::MuseumCoin, .isBigNum = true, .bigNum = coins.value_or(BigNum())});
    PropsHelper::AcquireProp(infos);

    if (coins)
        PropsHelper::SendDepthReport(PropsHelper::Gained, PropID::MuseumCoin, coins->ToString(),
                                     PropsHelper::GetProp_MuseumCoin().ToString(), giftReportKey, "1");
    for (const BoosterKind& booster : boosterKinds)
        if (totals[booster.id] > 0)
            ReportBoosterGain(booster.id, totals[booster.id], giftReportKey, "1");
}

void GrantUnasked(const std::vector<AcquirePropInfo>& items) {
    const std::vector<AcquirePropInfo> granted = PropsHelper::Grant(items);
    if (!granted.empty())
        UnaskedQueue::I().ShowGift([granted] {
            PropsHelper::ShowAcquirePropWindow(granted);
            return true;
        });
}

void ReportBoosterGain(int propID, int amount, std::string_view key, std::string_view subKey) {
    if (!PropsHelper::ReportedName(propID).empty())
        PropsHelper::SendDepthReport(PropsHelper::Gained, propID, Concat(amount), Concat(PropsHelper::GetProp(propID)),
                                     key, subKey);
}

} // namespace vistrel

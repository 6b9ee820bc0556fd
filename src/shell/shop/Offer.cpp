#include "shell/shop/Offer.h"

#include "core/base/KeyValueUtils.h"
#include "core/base/SystemDefine.h"
#include "core/config/ConfigurationManager.h"
#include "shell/hub/PurchaseManager.h"
#include "shell/player/PropsHelper.h"
#include "shell/player/WeekCard.h"
#include "shell/windows/GameUtility.h"

namespace vistrel {

Offer Offer::OfAdRemoval() {
    return {SystemDefine::SkuTakeoutad(), {{AdRemoval}}};
}

Offer Offer::OfInfiniteGlass() {
    return {SystemDefine::sku_infinite_glass_only, {{InfiniteGlass}}};
}

Offer Offer::OfInfiniteGlassAndAdRemoval() {
    return {SystemDefine::SkuInfiniteGlass(), {{InfiniteGlass}, {AdRemoval}}};
}

Offer Offer::OfTimedSale() {
    return {SystemDefine::sku_salepkg, {{PropID::Glass, PurchaseManager::timedSaleGlass}}};
}

int Offer::Owned(int goodID) {
    switch (goodID) {
    case Vip:
        return KeyValueUtils::HasKey(SystemDefine::HasVip);
    case AdRemoval:
        return KeyValueUtils::HasKey(SystemDefine::HasTakeoutAD);
    case InfiniteGlass:
        return PropsHelper::HasInfiniteGlass();
    case BoughtWeekCard:
        return WeekCard::bought.IsHeld();
    default:
        return PropsHelper::GetProp(goodID);
    }
}

std::string Offer::PriceText() const {
    const auto& prices = ConfigurationManager::I().priceConfigs;
    const auto row = std::ranges::find(prices, sku, &PriceConfig::sku);
    return row == prices.end() || row->price.empty() ? GameUtility::GetText("Buy") : row->price;
}

void Offer::Request(AdjustHelper::PurchaseEvent origin) const {
    std::vector<int> ids, amounts, owned;
    for (const Good& good : goods) {
        ids.push_back(good.id);
        amounts.push_back(good.amount);
        owned.push_back(Owned(good.id));
    }
    origin.order_id = sku;
    origin.product_id = AdjustHelper::ToCustomString(ids);
    origin.product_num = AdjustHelper::ToCustomString(amounts);
    origin.num_before = AdjustHelper::ToCustomString(owned);
    PurchaseManager::I().Request(origin);
}

} // namespace vistrel

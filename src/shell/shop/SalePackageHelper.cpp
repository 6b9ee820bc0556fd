#include "shell/shop/SalePackageHelper.h"

#include "core/base/KeyValueUtils.h"
#include "core/base/SystemDefine.h"
#include "core/time/PersistentDate.h"
#include "core/time/TimeUtility.h"
#include "engine/base/Strings.h"
#include "shell/hub/PurchaseManager.h"
#include "shell/windows/contexts/OfferContexts.h"

namespace vistrel {
namespace {

constexpr std::string_view startKey = "sale_date";
constexpr std::string_view countKey = "salecount_count";
constexpr std::string_view periodKey = "salecount_date";
constexpr int salesPerPeriod = 1;

void CheckSaleCount() {
    if (TimeUtility::TickCount() - PersistentDate::LoadPastTimestamp(periodKey) < DateTime::secondsPerDay)
        return;
    KeyValueUtils::SetInt(countKey, salesPerPeriod);
    PersistentDate::SaveDatetime(periodKey);
}

} // namespace

bool SalePackageHelper::HasSale() {
    return KeyValueUtils::HasKey(PurchaseManager::SaleStateKey);
}

int SalePackageHelper::SaleCount() {
    return KeyValueUtils::GetInt(countKey, salesPerPeriod);
}

bool SalePackageHelper::OpenSalePackage() {
    // One that ran out with no countdown on the screen must not stand in the way of the next.
    CloseSaleIfOver();
    CheckSaleCount();
    if (SaleCount() < 1 || HasSale())
        return false;
    KeyValueUtils::SetFlag(PurchaseManager::SaleStateKey);
    PersistentDate::SaveTimestamp(startKey);
    KeyValueUtils::SetInt(countKey, SaleCount() - 1);
    return true;
}

void SalePackageHelper::CloseSale() {
    KeyValueUtils::DeleteKey(PurchaseManager::SaleStateKey);
}

void SalePackageHelper::CloseSaleIfOver() {
    if (HasSale() && GetRemainTime() < 0)
        CloseSale();
}

int64_t SalePackageHelper::GetRemainTime() {
    return PersistentDate::LoadPastTimestamp(startKey) + saleSeconds - TimeUtility::TickCount();
}

std::string SalePackageHelper::RemainTimeText() {
    const int64_t left = std::max<int64_t>(GetRemainTime(), 0);
    return Format("{0}:{1:d2}", left / 60, left % 60);
}

SalePackageContextData SalePackageHelper::ContextFor(int channel) {
    const SystemDefine& current = SystemDefine::I();
    return {.stage_type = static_cast<int>(current.CurrentGameType),
            .stage = current.CurrentLevelID,
            .stage_sub = current.CurrentChapterID,
            .channel = channel};
}

// Spares: nothing in the game calls these.
bool SalePackageHelper::FirstShow() {
    return KeyValueUtils::HasKey("ReturnMenuFirstShow");
}

} // namespace vistrel

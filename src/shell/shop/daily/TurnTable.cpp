#include "shell/shop/daily/TurnTable.h"

#include "core/reports/PlReportHelper.h"
#include "engine/base/Log.h"
#include "engine/data/Record.h"
#include "shell/player/PropsHelper.h"
#include "shell/player/TurnTableHelper.h"
#include "shell/windows/GameUtility.h"

#include <numeric>

namespace vistrel {
namespace {

constexpr std::string_view reportKey = "turntable";

} // namespace

std::optional<TurnTableConfig> TurnTable::CurrentSlots() {
    const std::optional<TurnTableInfo> event = TurnTableHelper::GetConfig();
    if (!event || event->configs.empty())
        return std::nullopt;
    const auto notReached = std::ranges::find_if(
        event->configs, [](const TurnTableConfig& slots) { return slots.operate > TurnTableHelper::GetTurnCount(); });
    return notReached == event->configs.begin() ? *notReached : *std::prev(notReached);
}

bool TurnTable::Fits(const TurnTableConfig& slots) {
    const auto fillsWheel = [](const std::vector<int>& column, auto isSound) {
        return column.size() == slotCount && std::ranges::all_of(column, isSound);
    };
    const int64_t totalWeight = std::accumulate(slots.weights.begin(), slots.weights.end(), int64_t{0});
    if (fillsWheel(slots.items_Ids, PropsHelper::GetPropConfig) &&
        fillsWheel(slots.num, [](int amount) { return amount > 0; }) &&
        fillsWheel(slots.weights, [](int weight) { return weight >= 0; }) && totalWeight > 0 &&
        totalWeight < std::numeric_limits<int>::max())
        return true;
    Log::Error("Vexel:WindowID_TurnTableWindow:RefreshItemList:these prizes do not fit the wheel: ", ToJsonText(slots));
    return false;
}

TurnTable::Prize TurnTable::GetReward(const TurnTableConfig& slots) {
    Prize prize{.slot = GameUtility::GetIndexByWeight(slots.weights)};
    const int propID = slots.items_Ids.at(prize.slot);
    const int amount = slots.num.at(prize.slot);
    TurnTableHelper::AddTurnCount();
    PropsHelper::AcquirePropByID(propID, amount, reportKey);
    prize.infos.push_back({.id = propID, .num = amount});
    if (propID == PropID::GlassFragment)
        if (const auto magnifiers = PropsHelper::ComposeFragments(*PropsHelper::GetPropConfig(propID),
                                                                  std::numeric_limits<int>::max(), reportKey))
            prize.infos.push_back(*magnifiers);
    PlReportHelper::ResGetReport(reportKey, Concat(propID), amount);
    return prize;
}

} // namespace vistrel

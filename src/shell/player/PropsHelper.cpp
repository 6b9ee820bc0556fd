#include "shell/player/PropsHelper.h"

#include "core/base/Counts.h"
#include "core/base/Search.h"
#include "core/base/StoredRecord.h"
#include "core/base/SystemDefine.h"
#include "core/config/ReadTable.h"
#include "core/reports/AdjustHelper.h"
#include "core/reports/PlReportHelper.h"
#include "host/VexelAgent.h"
#include "shell/player/PlayerDataHelper.h"
#include "shell/player/TaskHelper.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/OfferContexts.h"

namespace vistrel {

template <class F> void Describe(F& f, PropConfig& r) {
    f("id", r.id);
    f("nameTextId", r.nameTextId);
    f("propType", r.propType);
    f("isHugeNumber", r.isHugeNumber);
    f("isPiece", r.isPiece);
    f("propIcon", r.propIcon);
    f("propBareIcon", r.propBareIcon);
    f("composeNum", r.composeNum);
    f("linkLevelId", r.linkLevelId);
    f("petId", r.petId);
}

namespace {

struct PropTable : Single<PropTable> {
    const std::vector<PropConfig> rows = ReadResourcesCfg<std::vector<PropConfig>>("PropConfig");
};

std::string PropKey(int id) {
    return Concat("PropFlagHead", id);
}

bool IsHuge(int id) {
    const PropConfig* config = PropsHelper::GetPropConfig(id);
    return config && config->isHugeNumber;
}

// 0 for what makes no booster.
int BoosterOf(int fragmentID) {
    switch (fragmentID) {
    case PropID::GlassFragment:
    case PropID::TaskGlassFragment:
        return PropID::Glass;
    case PropID::TimerFragment:
    case PropID::TaskTimerFragment:
        return PropID::Timer;
    default:
        return 0;
    }
}

std::string_view ReportedResource(int id) {
    if (const BoosterKind* booster = FindRow(boosterKinds, &BoosterKind::id, id))
        return booster->resource;
    switch (id) {
    case PropID::MuseumCoin:
        return "4";
    case PropID::GlassFragment:
        return "5";
    case PropID::TimerFragment:
        return "6";
    default:
        return "0";
    }
}

std::string ReportedBalance(int id) {
    if (IsHuge(id))
        return PropsHelper::GetProp_BigNum(id).ToValueStr();
    const bool unlimited = id == PropID::Glass && PropsHelper::HasInfiniteGlass();
    return Concat(PropsHelper::GetProp(id), unlimited ? "+∞" : "");
}

int ChangedCount(int id, int quantity, bool force) {
    return std::max(0, force ? quantity : SaturatedSum(PropsHelper::GetProp(id), quantity));
}

int SizeOf(int negativeQuantity) {
    return SaturatedSum(0, -int64_t{negativeQuantity});
}

// Answers what there was to take.
BigNum TakeHuge(int id, BigNum amount) {
    const BigNum balance = PropsHelper::GetProp_BigNum(id);
    const BigNum taken = std::min(amount, balance);
    PropsHelper::AddProp(id, balance - taken, true);
    return taken;
}

} // namespace

const PropConfig* PropsHelper::GetPropConfig(int id) {
    return FindRow(PropTable::I().rows, &PropConfig::id, id);
}

int PropsHelper::GetProp(int id) {
    return std::max(0, KeyValueUtils::GetInt(PropKey(id)));
}

bool PropsHelper::HasInfiniteGlass() {
    return KeyValueUtils::HasKey(SystemDefine::HasInfiniteGlass);
}

void PropsHelper::SetProp(int id, int quantity) {
    if (IsHuge(id)) {
        AddProp(id, quantity, true);
        return;
    }
    KeyValueUtils::SetInt(PropKey(id), std::max(0, quantity));
    if (const BoosterKind* booster = FindRow(boosterKinds, &BoosterKind::id, id)) {
        PropChangeEvent::Trigger(booster->changeEvent);
        VexelAgent::SendMessage(SystemDefine::PropsConsumption, 0,
                                Concat(GetProp_Glass(), ',', GetProp_Timer(), ',', GetProp_Scanner()));
    }
    PropChangeEvent::Trigger(PropChangeEvent::Change);
}

int PropsHelper::ChangeProp(int id, int quantity, bool force) {
    if (!IsHuge(id))
        SetProp(id, ChangedCount(id, quantity, force));
    else if (quantity < 0 && !force)
        TakeHuge(id, SizeOf(quantity));
    else
        AddProp(id, quantity, force);
    return GetProp(id);
}

int PropsHelper::ChangeProp_Glass(int quantity, bool force) {
    const int count = ChangeProp(PropID::Glass, quantity, force);
    if (quantity < 0 && !force)
        PlayerDataHelper::AddRecord(PlayerRecord::GlassUsed, SizeOf(quantity));
    return count;
}

int PropsHelper::Spend(int id, const BoosterUse& use) {
    const int left = id == PropID::Glass ? ChangeProp_Glass(-1) : ChangeProp(id, -1);
    if (!use.place.empty())
        PlReportHelper::ResUseReport(ReportedName(id), use.place, 1, use.stepId, use.stepOrder);
    if (use.subject)
        SendDepthReport(Used, id, "-1", Concat(left), use.depthKey, *use.subject);
    return left;
}

bool PropsHelper::SpendMagnifier() {
    if (GetProp_Glass() < 1)
        return false;
    Spend(PropID::Glass, {.place = "step_level_prop"});
    return true;
}

std::optional<AcquirePropInfo> PropsHelper::ComposeFragments(const PropConfig& fragment, int mostSets,
                                                             std::string_view key, std::string_view key_sub,
                                                             int64_t position) {
    const int booster = BoosterOf(fragment.id);
    const int sets = fragment.composeNum > 0 ? std::min(mostSets, GetProp(fragment.id) / fragment.composeNum) : 0;
    if (!booster || sets < 1)
        return std::nullopt;
    if (key.empty()) {
        ChangeProp(fragment.id, -sets * fragment.composeNum);
        ChangeProp(booster, sets);
    } else {
        ConsumePropByID(fragment.id, sets * fragment.composeNum, key, key_sub, position);
        AcquirePropByID(booster, sets, key, key_sub, position);
    }
    return AcquirePropInfo{.id = booster, .num = sets};
}

bool PropsHelper::GrantGift(int id, int quantity) {
    if (quantity < 1 || !GetPropConfig(id)) {
        Log::Warning("A gift of ", quantity, " of prop ", id, " has been refused");
        return false;
    }
    ChangeProp(id, quantity);
    return true;
}

BigNum PropsHelper::GetProp_BigNum(int id) {
    return IsHuge(id) ? LoadRecord<BigNum>(PropKey(id)).value_or(BigNum()) : BigNum(GetProp(id));
}

BigNum PropsHelper::AddProp(int id, BigNum quantity, bool force) {
    if (!IsHuge(id)) {
        const BigNum limited = std::min<BigNum>(quantity, std::numeric_limits<int>::max() / 2);
        return ChangeProp(id, static_cast<int>(ParseDouble(limited.ToValueStr()).value_or(0)), force);
    }
    const BigNum amount = force ? quantity : GetProp_BigNum(id) + quantity;
    SaveRecord(PropKey(id), amount);
    PropChangeEvent::Trigger(PropChangeEvent::Change);
    return amount;
}

BigNum PropsHelper::AddProp_MuseumCoin(BigNum amount, bool force) {
    const BigNum before = GetProp_MuseumCoin();
    const BigNum after = AddProp(PropID::MuseumCoin, amount, force);
    const BigNum earned = force ? after - std::min(before, after) : amount;
    TaskHelper::UpdateTaskProcess(TaskTarget::CoinsEarned, ToJsonText(earned));
    return after;
}

BigNum PropsHelper::RemoveProp_MuseumCoin(BigNum amount) {
    TaskHelper::UpdateTaskProcess(TaskTarget::CoinsSpent, ToJsonText(TakeHuge(PropID::MuseumCoin, amount)));
    return GetProp_MuseumCoin();
}

int PropsHelper::ChangeProp_Pet2Food(int foodId, int change, bool force) {
    const int stock = ChangedCount(foodId, change, force);
    KeyValueUtils::SetInt(PropKey(foodId), stock);
    return stock;
}

std::vector<int> PropsHelper::GetAllUnlockedPetIDs() {
    std::vector<int> petIDs;
    for (const PropConfig& row : PropTable::I().rows)
        if (row.propType == PropConfig::petType && GetProp(row.id) > 0)
            petIDs.push_back(row.petId);
    return petIDs;
}

void PropsHelper::AcquirePropByID(int id, int num, std::string_view key, std::string_view key_sub, int64_t position) {
    ChangeProp(id, num);
    SendDepthReport(Gained, id, Concat(num), ReportedBalance(id), key, key_sub, position);
}

void PropsHelper::AcquirePropByID(int id, BigNum num, std::string_view key, std::string_view key_sub,
                                  int64_t position) {
    AddProp(id, num);
    SendDepthReport(Gained, id, num.ToValueStr(), ReportedBalance(id), key, key_sub, position);
}

void PropsHelper::ConsumePropByID(int id, int num, std::string_view key, std::string_view key_sub, int64_t position) {
    ChangeProp(id, -std::max(0, num));
    SendDepthReport(Used, id, Concat('-', num), ReportedBalance(id), key, key_sub, position);
}

void PropsHelper::SendDepthReport(ReportType type, int id, std::string_view change, std::string_view left,
                                  std::string_view key, std::string_view key_sub, int64_t position) {
    AdjustHelper::SendPropsDepthReport(type, ReportedResource(id), change, left, key, key_sub, position);
}

std::string_view PropsHelper::ReportedName(int id) {
    const BoosterKind* booster = FindRow(boosterKinds, &BoosterKind::id, id);
    return booster ? booster->name : "";
}

void PropsHelper::AddTo(std::vector<AcquirePropInfo>& sums, const AcquirePropInfo& more) {
    const auto sum = std::ranges::find(sums, more.id, &AcquirePropInfo::id);
    if (sum == sums.end())
        return sums.push_back(more);
    sum->num = SaturatedSum(sum->num, more.num);
    sum->bigNum += more.bigNum;
}

std::vector<AcquirePropInfo> PropsHelper::Grant(std::vector<AcquirePropInfo> infos) {
    std::erase_if(infos,
                  [](const AcquirePropInfo& info) { return info.isBigNum ? info.bigNum <= BigNum() : info.num <= 0; });
    for (const AcquirePropInfo& info : infos) {
        if (info.isBigNum)
            AddProp(info.id, info.bigNum);
        else
            ChangeProp(info.id, info.num);
    }
    return infos;
}

void PropsHelper::AcquireProp(std::vector<AcquirePropInfo> infos, Action closeCallback) {
    ShowAcquirePropWindow(Grant(std::move(infos)), std::move(closeCallback));
}

void PropsHelper::ShowAcquirePropWindow(std::vector<AcquirePropInfo> infos, Action closeCallback,
                                        std::string_view titleStr) {
    if (infos.empty())
        return Invoke(closeCallback);

    const Action closeOnce = [due = std::make_shared<Action>(std::move(closeCallback))] {
        Invoke(std::exchange(*due, {}));
    };
    AcquireContextData context;
    context.CloseCallback = closeOnce;
    context.titleStr = titleStr;
    for (const AcquirePropInfo& info : infos) {
        if (info.isBigNum)
            context.AddItems(info.id, info.bigNum);
        else
            context.AddItems(info.id, info.num);
    }

    auto& windows = UICenterMasterManager::I();
    windows.ShowWindow(WindowID_AcquireItem, std::move(context));
    // Whoever waits for a window that could not be made must still get on.
    if (!windows.GetGameWindow(WindowID_AcquireItem))
        closeOnce();
}

} // namespace vistrel

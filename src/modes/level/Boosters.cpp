#include "modes/level/Boosters.h"

#include "core/audio/AudioManager.h"
#include "core/base/KeyValueUtils.h"
#include "core/base/StoredRecord.h"
#include "modes/level/StageRecord.h"
#include "modes/level/views/GlassToolShowingItem.h"
#include "modes/level/views/ItemBase.h"
#include "shell/player/PropsHelper.h"

namespace vistrel {

void Boosters::Begin(std::string newLevel) {
    level = std::move(newLevel);
    usedToolsInLevel = false;
}

void Boosters::BeginStep(std::string id, int order) {
    stepId = std::move(id);
    stepOrder = order;
}

void Boosters::ForgetPaidMark() const {
    std::vector<std::string> marks = PaidMarks();
    if (const auto mark = std::ranges::find(marks, currentTagetID); mark != marks.end()) {
        marks.erase(mark);
        SaveRecord(paidMarksKey, marks);
    }
}

std::vector<std::string> Boosters::PaidMarks() const {
    return LoadRecord<std::vector<std::string>>(paidMarksKey).value_or(std::vector<std::string>());
}

bool Boosters::HasGlass(bool canUseInfiniteGlass) {
    return PropsHelper::GetProp_Glass() > 0 || (canUseInfiniteGlass && PropsHelper::HasInfiniteGlass());
}

bool Boosters::IsMarkPaid(std::string_view targetID) const {
    return std::ranges::count(PaidMarks(), targetID) > 0;
}

void Boosters::PayForMark(bool canUseInfiniteGlass) {
    SpendGlass(canUseInfiniteGlass);
    usedToolsInLevel = true;
    if (paidMarksKey.empty())
        return;
    std::vector<std::string> marks = PaidMarks();
    marks.push_back(currentTagetID);
    SaveRecord(paidMarksKey, marks);
}

void Boosters::SpendGlass(bool canUseInfiniteGlass) {
    record.CountUse(PropID::Glass);
    if (canUseInfiniteGlass && PropsHelper::HasInfiniteGlass())
        PropsHelper::SendDepthReport(PropsHelper::Used, PropID::Glass, "-1", "∞", BoosterUse::inLevel, currentTagetID);
    else
        Spend(PropID::Glass, currentTagetID);
}

void Boosters::SpendTimer() {
    record.CountUse(PropID::Timer);
    Spend(PropID::Timer, level);
    AudioManager::I().PlaySound(AudioName::TimerTool);
}

void Boosters::SpendScanner() {
    usedToolsInLevel = true;
    Spend(PropID::Scanner, level);
}

void Boosters::Spend(int propID, std::string subject) const {
    PropsHelper::Spend(propID, {.stepId = stepId, .stepOrder = stepOrder, .subject = std::move(subject)});
}

void Boosters::CloseGlassToolView() {
    GlassToolUsed = false;
    targetGlassItem = nullptr;
    GlassToolShowingItem::Hide();
}

} // namespace vistrel

#include "modes/level/Boosters.h"

#include "core/audio/AudioManager.h"
#include "core/reports/PlReportHelper.h"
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

bool Boosters::HasGlass(bool canUseInfiniteGlass) {
    return PropsHelper::GetProp_Glass() > 0 || (canUseInfiniteGlass && PropsHelper::HasInfiniteGlass());
}

void Boosters::SpendGlass(bool canUseInfiniteGlass) {
    record.CountUse(PropID::Glass);
    if (!canUseInfiniteGlass || !PropsHelper::HasInfiniteGlass())
        return Spend(PropID::Glass, currentTagetID);
    PropsHelper::SendDepthReport(PropsHelper::Used, PropID::Glass, "-1", "∞", BoosterUse::inLevel, currentTagetID);
    if (!stepId.empty())
        PlReportHelper::ResUseReport(PropsHelper::ReportedName(PropID::Glass), BoosterUse::inLevel, 1, stepId,
                                     stepOrder);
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

#include "modes/museum/MuseumLife.h"

#include "core/base/SystemDefine.h"
#include "core/config/ConfigurationManager.h"
#include "modes/museum/income/ProfitManager.h"

namespace vistrel::museum {

double MuseumEvents::GetEventRate() {
    const MuseumEventSaveData& saved = ConfigurationManager::I().museumEventSaveData;
    return 1 + (saved.EventRate2 + saved.EventRate5) / 100;
}

void MuseumTutorials::Start(const TutorialContextData& lesson) {
    constexpr int forFloorTableAndLevels = 160;
    constexpr int forFrame = 500;
    // A museum that has come from another device has had its start.
    if (!ConfigurationManager::I().IsFloorUnlocked(1) && (lesson.index == Opening || lesson.index == Funds))
        ProfitManager::I().AddCoin(lesson.index == Opening ? forFloorTableAndLevels : forFrame);
    SystemDefine::WriteMuseumTutorial(lesson.index);
    Invoke(lesson.onComplete);
}

} // namespace vistrel::museum

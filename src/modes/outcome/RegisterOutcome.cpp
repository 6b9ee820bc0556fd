#include "modes/outcome/RegisterOutcome.h"

#include "engine/scene/Templates.h"
#include "modes/outcome/success/ResultStars.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/WindowTable.h"

namespace vistrel {

constexpr WindowRow windows[] = {
    {WindowID_Pause, "Pause", ClassOf<class UIPauseWindow>},
    {WindowID_GameSuccessB, "GameSuccessB", ClassOf<class UIGameSuccessBWindow>},
    {WindowID_SkipLevel, "SkipLevel", ClassOf<class UISkipLevelWindow>},
};

void RegisterOutcome() {
    WindowTable::I().Add(windows);

    Templates& templates = Templates::I();
    templates.Register<ResultStars>("ResultStars");
}

} // namespace vistrel

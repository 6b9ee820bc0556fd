#include "shell/windows/RegisterWindows.h"

#include "engine/scene/Templates.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/WindowTable.h"
#include "shell/windows/effects/Confetti.h"
#include "shell/windows/effects/EffectAnim.h"
#include "shell/windows/widgets/AudioSwitches.h"
#include "shell/windows/widgets/HollowOutImage.h"
#include "shell/windows/widgets/IdleMotion.h"
#include "shell/windows/widgets/OperateHandle.h"
#include "shell/windows/widgets/ProcessOverlay.h"
#include "shell/windows/widgets/SelectedBar.h"

namespace vistrel {

constexpr WindowRow windows[] = {
    {WindowID_Tooltip, "Tooltip", ClassOf<class UITooltipWindow>},
    {WindowID_Confirm, "Confirm", ClassOf<class UIConfirmWindow>},
    {WindowID_Load, "Load", ClassOf<class UILoadWindow>},
    {WindowID_CommonTip, "CommonTip", ClassOf<class UICommonTipWindow>},
};

void RegisterWindows() {
    WindowTable::I().Add(windows);

    Templates& templates = Templates::I();
    templates.Register<AudioSwitches>("AudioSwitches");
    templates.Register<HollowOutImage>("HollowOutImage");
    templates.Register<IdleMotion>("IdleMotion");
    templates.Register<OperateHandle>("OperateHandle");
    templates.Register<OperateHandleThird>("OperateHandleThird");
    templates.Register<ProcessOverlay>("ProcessOverlay");
    templates.Register<SelectedBar>("SelectedBar");
    templates.Register<SelectedBtn>("SelectedBtn");
    templates.Register<BoomAnim>("BoomAnim");
    templates.Register<Confetti>("Confetti");
    templates.Register<FountainAnim>("FountainAnim");
    templates.Register<MoveAnim>("MoveAnim");
    templates.Register<SnowAnim>("SnowAnim");
    templates.Register<TwinkleAnim>("TwinkleAnim");
}

} // namespace vistrel

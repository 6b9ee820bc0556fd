#include "shell/shop/tasks/FragmentQuantity.h"

#include "core/base/ABTests.h"
#include "core/config/LevelStore.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "shell/hub/WindowRoles.h"
#include "shell/player/PropsHelper.h"
#include "shell/shop/PropViews.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/UIWindowBase.h"
#include "shell/windows/WindowID.h"

namespace vistrel {
namespace {

constexpr float countDelay = 1; // while the fragments fly in
constexpr float countSeconds = 0.5f;

} // namespace

int FragmentQuantity::GetPropID() const {
    return m_FragmentType == Glass ? ABTestCell_NewTask1::GetGlassFragmentID()
                                   : ABTestCell_NewTask1::GetTimerFragmentID();
}

void FragmentQuantity::Wake() {
    Fill = Child<Image>("Bar/Fill");
    Process = Child<Label>("Bar/Text");
    _propConfig = PropsHelper::GetPropConfig(GetPropID());
    Child<Image>("Icon")->sprite = PropViews::Icon(GetPropID());
    if (!_propConfig)
        SetNodeActive(false);
}

void FragmentQuantity::OnEnable() {
    if (_propConfig)
        Refresh(true);
}

void FragmentQuantity::Refresh(bool immediately) {
    const int current = PropsHelper::GetProp(_propConfig->id);
    const int last = std::exchange(_lastQuantity, current);
    if (immediately) {
        SetProcess(current);
        Process->SetText(Format("{0}/{1}", current, _propConfig->composeNum));
        return;
    }

    // Fewer than before means that a set has been composed meanwhile.
    const int end = current < last ? current + _propConfig->composeNum : current;
    process.Kill();
    process = tween::Value(this, last, end, countSeconds, [this](float quantity) { SetProcess(quantity); })
                  .SetDelay(countDelay)
                  .OnComplete([this] {
                      if (const std::optional<AcquirePropInfo> booster = CheckHasUnlockItem(*_propConfig))
                          PropsHelper::ShowAcquirePropWindow({*booster});
                      Refresh(true);
                  });
}

// Beyond a full set, the bar starts again.
void FragmentQuantity::SetProcess(float quantity) const {
    const float sets = quantity / std::max(1, _propConfig->composeNum);
    Fill->fillAmount = sets > 1 ? sets - std::floor(sets) : sets;
}

std::optional<AcquirePropInfo> FragmentQuantity::CheckHasUnlockItem(const PropConfig& target) {
    if (!target.isPiece || PropsHelper::GetProp(target.id) < target.composeNum)
        return std::nullopt;
    if (target.propType != PropConfig::levelPieceType)
        return PropsHelper::ComposeFragments(target, 1);
    LevelStore::I().UnlockLevel_Decode(target.linkLevelId, true);
    if (auto* menu = UICenterMasterManager::I().GetGameWindowScript<ITaskMenu>(WindowID_Menu))
        menu->ForceFreshCurrentRect();
    return std::nullopt;
}

} // namespace vistrel

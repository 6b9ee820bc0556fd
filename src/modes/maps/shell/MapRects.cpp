#include "modes/maps/shell/MapRects.h"

#include "engine/ui/CanvasGroup.h"
#include "modes/maps/shell/AppStart.h"
#include "modes/maps/shell/CommonUtils.h"
#include "modes/maps/shell/EventTrackDef.h"
#include "shell/hub/GameCenterController.h"
#include "shell/menu/UIMenuWindow.h"
#include "shell/windows/UICenterMasterManager.h"

namespace vistrel::maps {

void MapRect::Show(Action onComplete) {
    BigMapMiddlewareUtil::TransformAddress();
    SetNodeActive(true);
    if (_gameList) {
        // A change of language shows the menu afresh, even while it has stepped back for a map.
        AppStart::ShowListUI(_gameType, AppStart::I().IsShowRootList);
        return PlayShowAnimation(std::move(onComplete));
    }

    BlockMenu(true);
    const Action play = [this, onComplete] {
        AppStart::PlayGame(_gameType, WhileAlive(this, [this, onComplete](Node& list) {
                               _gameList = list;
                               BlockMenu(false);
                               if (IsRunning())
                                   PlayShowAnimation(onComplete);
                           }));
    };
    if (AppStart* app = AppStart::Instance()) {
        app->ChangeListRoot(GetNode());
        return play();
    }
    CommonUtils::Instantiate("Game", *GameCenterController::I().m_BigMapRoot);
    AppStart::I().Init(UICenterMasterManager::I().UINormalWindowRoot(), GetNode(), play);
}

// Unlike the other panels it fades in only once it has risen.
void MapRect::PlayShowAnimation(Action onComplete) {
    constexpr float riseDistance = 1000;
    CanvasGroup& group = GetNode().GetOrAdd<CanvasGroup>();
    group.alpha = 0;
    GetNode().SetY(-riseDistance);
    sq.Kill();
    sq = tween::Sequence(this)
             .Append(tween::MoveY(GetNode(), 0, moveSeconds))
             .Append(tween::Fade(group, 1, moveSeconds))
             .OnComplete(std::move(onComplete));
}

void MapRect::Hide() {
    sq.Kill();
    if (GetNode().IsActiveSelf())
        BigMapMiddlewareUtil::RestoreAddress();
    BaseMenuRect::Hide();
}

void MapRect::BlockMenu(bool block) const {
    if (UIMenuWindow* menu = GetNode().GetAbove<UIMenuWindow>())
        menu->ChangeMask(block);
}

void BigMapRect::ReleaseList() {
    if (_gameList)
        BigMapMiddlewareUtil::ReleaseLevelList(_gameType, true);
    MapRect::ReleaseList();
}

void OpenMapList(SubGameType gameType) {
    BigMapMiddlewareUtil::ReleaseAll();
    if (GameCenterController::I().InGameWindow)
        GameCenterController::I().ReturnToMenuWindow();
    // A mode's panel has the number of its area.
    UIMenuWindow::Find()->GotoTargetPanel(static_cast<int>(EventTrackDef::GetAreaID(gameType)), true, true);
}

} // namespace vistrel::maps

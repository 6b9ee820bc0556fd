#include "modes/maps/findlarge/MapManager.h"

#include "engine/base/Time.h"
#include "modes/maps/findlarge/MapSaveManager.h"
#include "modes/maps/findlarge/MapUI.h"
#include "modes/maps/findlarge/MiniMap.h"
#include "modes/maps/shell/AdsManager.h"
#include "modes/maps/shell/CommonUtils.h"
#include "modes/maps/shell/EventTrackDef.h"
#include "modes/maps/shell/GuideUI.h"
#include "modes/maps/shell/SPLimitAD.h"

namespace vistrel::maps {
namespace {

using Facade = BigMapMiddlewareUtil;

constexpr float hintFlightSeconds = 0.8f;
constexpr int overAllScenery = 1000;

} // namespace

// The magnifier

void MapManager::SP_FindOne(bool isFree) {
    if (!MapGo)
        return;
    HideAllTip();
    const bool costs = !isFree && !Facade::HasInfiniteGlass();
    const SubGameType place = IsMiniMapShow() ? SubGameType::MiniMap : gameType;
    if (costs && Facade::GetGlassNum() <= 0) {
        // The facade may refuse to open the shop, and then never calls back.
        AppStart::I().PauseGame = Facade::ShopBtnOnClick(EventTrackDef::GetAreaID(place), Entry(), [this] {
            OnSPItemChange();
            AppStart::I().Resume();
        });
        return;
    }

    std::optional<int> wave;
    if (!IsMiniMapShow())
        wave = HintOnMap();
    else if (MiniMapGo->IsHintShowing())
        Hud->ShowMiniMapTipText("Bm_minimap2", true);
    else if (MiniMapGo->ShowMiniSpTip())
        wave = 0;
    if (!wave)
        return;
    EventTrackDef::TrackUseSp(CurLevelData->MapID, CurLevelData->Data->Level, *wave, place);
    if (costs)
        Facade::ChangeGlassNum(-1);
    OnSPItemChange();
}

std::optional<int> MapManager::HintOnMap() {
    const std::vector<TargetObject*> targets = CurLevelData->GetAvailableTar(1);
    SpineObject* group = targets.empty() ? GetAvailableSpine(false) : nullptr;
    TargetObject* tar = group ? group->TargetObj.Get() : targets.empty() ? nullptr : targets[0];
    if (tar && IsTest) {
        OnFindTarObj(*tar);
        return {};
    }
    if (group) {
        group->ShowHint(true);
        MainCameraZoomTo(ZoomDefault, hintFlightSeconds, group->GetNode().Position());
        return 0;
    }
    if (tar) {
        tar->ShowHint(true);
        MapSaveManager::I().SetInsAndShowed(tar->Data); // it may be one of a later wave
        MainCameraZoomTo(ZoomDefault, hintFlightSeconds, tar->GetNode().Position());
        return tar->Data.Wave;
    }
    if (!IsEntranceOpen())
        return {};
    MainCameraZoomTo(MainCamera->halfHeight, 0.7f, MiniEnter->GetNode().WorldPosition(),
                     [this] { ShowEntranceFinger(); });
    return 0;
}

SpineObject* MapManager::GetAvailableSpine(bool closedOnly) const {
    for (SpineObject* group : SpineObjectList)
        if (group->TargetObj && !group->Data.IsShowHint && !group->isTriggerAni &&
            (!closedOnly || group->Box->IsEnabled()))
            return group;
    return nullptr;
}

void MapManager::ShowEntranceFinger() {
    if (!FingerTip)
        FingerTip = MiniSpGuide::Create(*MapGo);
    FingerTip->GetNode().SetPosition(MiniEnter->GetNode().Position());
    FingerTip->ShowHand();
    UseMiniTipOutside = true;
}

// The lessons

void MapManager::HideGuide() {
    CurGuide.reset();
    guideTarget = nullptr;
    Guide->Show(false);
    Hud->OverrideSortingrBtmCanvas(false);
    AdsManager::I().Pause = false;
}

void MapManager::ShowNextGuide() {
    HideGuide();
    CurGuide = GuideManager::I().GetCurGuide();
    if (CurGuide && CurGuide->GType == GuideType::Mini && !IsEntranceOpen())
        CurGuide.reset();
    if (CurGuide)
        m_guideTimer = CurGuide->DelayTime;
}

void MapManager::FinishGuide(GuideType type) {
    if (CurGuide && CurGuide->GType == type) {
        CurGuide->FinishGuide();
        ShowNextGuide();
    }
}

void MapManager::StepGuide() {
    constexpr float retrySeconds = 1;
    if (AppStart::I().PauseGame || Hud->IsShowSubUI())
        return;
    if (!CurGuide)
        return Hud->sPLimitAD->Step();
    if (CurGuide->IsShow || (m_guideTimer -= Time::Delta()) > 0)
        return;
    // A step that is shown locks the screen, so it must be one that can be done.
    AdsManager::I().Pause = CurGuide->IsShow = ShowGuide();
    m_guideTimer = retrySeconds;
}

bool MapManager::ShowGuide() {
    switch (CurGuide->GType) {
    case GuideType::Touch:
        for (TargetObject* tar : CurLevelData->GetAvailableTar(1)) {
            tar->GetNode().SetWorldPosition({-2.21f, 17.98f});
            tar->Image->sortingOrder = overAllScenery;
            tar->ShowImmediately();
            MapSaveManager::I().SetInsAndShowed(tar->Data);
            PointAt(tar->GetNode(), 0, {}, GuideUI::usualHole);
        }
        break;
    case GuideType::CollectAll:
        Hud->OverrideSortingrBtmCanvas(true);
        Guide->ShowCollectAll(*CurGuide, Hud->Require("Game_Progress"));
        return true;
    case GuideType::Pinch:
        Guide->ShowPinchTip(*CurGuide);
        return true;
    case GuideType::Trigger:
        if (SpineObject* group = GetAvailableSpine(true)) {
            // From its foot to its middle, whatever its size and the zoom.
            const Vec2 middle = group->Box->WorldBounds().Center() - group->GetNode().WorldPosition();
            PointAt(group->GetNode(), hintFlightSeconds, middle * UnitsPerWorld(), GuideUI::usualHole);
        }
        break;
    case GuideType::Mini:
        if (IsEntranceOpen())
            PointAt(MiniEnter->GetNode(), 0, {}, MiniEnter->WorldBounds().Size().x / 2 * UnitsPerWorld());
        break;
    }
    return static_cast<bool>(guideTarget);
}

float MapManager::UnitsPerWorld() const {
    return Facade::RealHeight() / (2 * MainCamera->halfHeight);
}

void MapManager::PointAt(Node& target, float seconds, Vec2 delta, float hole) {
    guideTarget = target;
    MainCameraZoomTo(MainCamera->halfHeight, seconds, target.WorldPosition(), [this, &target, delta, hole] {
        if (guideTarget == &target)
            Guide->ShowGuideRoundTip(target, delta, *CurGuide, hole);
    });
}

} // namespace vistrel::maps

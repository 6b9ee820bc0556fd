#include "modes/maps/findlarge/MapManager.h"

#include "core/base/KeyValueUtils.h"
#include "engine/base/Time.h"
#include "engine/input/Input.h"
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
constexpr float hintRestSeconds = 15; // in which no lesson leads the map away from what the magnifier shows
constexpr int overAllScenery = 1000;

// The preference that says that a magnifier has pointed at a target.
std::string HintKey(const TargetData& data) {
    return Concat("Hint_", data.MapID, "_", data.LevelID, "_", data.LocalKey());
}

} // namespace

// The magnifier

void MapManager::SP_FindOne(bool isFree) {
    // Who presses again while the map flies to a mark wants that one.
    if (!MapGo || (m_isCameraAnimation && !IsMiniMapShow()))
        return;
    HideAllTip();
    if (!IsMiniMapShow())
        m_guideTimer = std::max(m_guideTimer, hintRestSeconds);
    // Whoever comes back does not know any more where the marks are that he has paid for.
    const bool isFirst = !isFree && !IsMiniMapShow() && std::exchange(leadsToMark, false);
    if (ShowHintAgain() || (isFirst && FlyToMark()))
        return;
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
    if (tar)
        KeyValueUtils::SetInt(HintKey(tar->Data), 1);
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
    KeyValueUtils::SetInt(EntranceHintKey(), 1);
    PointAtEntrance();
    return 0;
}

bool MapManager::ShowHintAgain() {
    if (IsMiniMapShow()) {
        if (MiniMapGo->IsHintShowing())
            Hud->ShowMiniMapTipText("Bm_minimap2", true);
        return MiniMapGo->IsHintShowing();
    }
    const bool isEntranceNew =
        IsEntranceOpen() && KeyValueUtils::GetInt(EntranceHintKey()) != 1 && !MiniMapGo->IsHintShowing();
    if (CurLevelData->HasUnmarkedTar() || GetAvailableSpine(false) || isEntranceNew)
        return false;
    if (IsEntranceOpen()) {
        PointAtEntrance();
        return true;
    }
    FlyToMark();
    return true;
}

bool MapManager::FlyToMark() {
    const auto flyTo = [this](const Node& marked) {
        MainCameraZoomTo(ZoomDefault, hintFlightSeconds, marked.Position());
        return true;
    };
    for (const TargetObject* tar : CurLevelData->Objects())
        if (tar->Data.IsShowHint)
            return flyTo(tar->GetNode());
    for (const SpineObject* group : SpineObjectList)
        if (group->TargetObj && group->Data.IsShowHint)
            return flyTo(group->GetNode());
    return false;
}

void MapManager::RestoreHints() {
    const auto isPaid = [](const TargetData& data) { return KeyValueUtils::GetInt(HintKey(data)) == 1; };
    for (TargetObject* tar : CurLevelData->Objects())
        if (isPaid(tar->Data))
            tar->ShowHint(true);
    for (SpineObject* group : SpineObjectList)
        if (group->TargetObj && isPaid(group->TargetObj->Data))
            group->ShowHint(true);
}

SpineObject* MapManager::GetAvailableSpine(bool closedOnly) const {
    for (SpineObject* group : SpineObjectList)
        if (group->TargetObj && !group->Data.IsShowHint && !group->isTriggerAni &&
            (!closedOnly || group->Box->IsEnabled()))
            return group;
    return nullptr;
}

std::string MapManager::EntranceHintKey() const {
    return Concat("HintEntrance_", CurLevelData->MapID, "_", CurLevelData->Data->Level);
}

void MapManager::PointAtEntrance() {
    MainCameraZoomTo(MainCamera->halfHeight, 0.7f, MiniEnter->GetNode().WorldPosition(),
                     [this] { ShowEntranceFinger(); });
}

void MapManager::ShowEntranceFinger() {
    if (!FingerTip)
        FingerTip = MiniSpGuide::Create(*MapGo);
    FingerTip->GetNode().SetPosition(MiniEnter->GetNode().Position());
    FingerTip->ShowHand();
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
    constexpr double restSeconds = 1; // a lesson may move the map, and must not under a finger
    if (AppStart::I().PauseGame || Hud->IsShowSubUI())
        return;
    if (!CurGuide)
        return Hud->sPLimitAD->Step();
    const bool isAtRest = CurGuide->GType == GuideType::CollectAll || Input::I().IdleSeconds() >= restSeconds;
    if (CurGuide->IsShow || (m_guideTimer -= Time::Delta()) > 0 || !isAtRest)
        return;
    // A step that is shown locks the screen, so it must be one that can be done.
    AdsManager::I().Pause = CurGuide->IsShow = ShowGuide();
    m_guideTimer = retrySeconds;
}

bool MapManager::ShowGuide() {
    switch (CurGuide->GType) {
    case GuideType::Touch:
        for (TargetObject* tar : CurLevelData->GetAvailableTar(1)) {
            if (CurMapData->Data.ID == "1") { // the others do not keep this place clear
                tar->GetNode().SetWorldPosition({-2.21f, 17.98f});
                tar->Image->sortingOrder = overAllScenery;
            }
            tar->ShowImmediately();
            MapSaveManager::I().SetInsAndShowed(tar->Data);
            PointAt(tar->GetNode(), 0, {}, GuideUI::usualHole);
        }
        break;
    case GuideType::CollectAll:
        Hud->OverrideSortingrBtmCanvas(true);
        Guide->ShowCollectAll(*CurGuide, Hud->Require("Grid_TarIcon").ChildAt(0));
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

#include "modes/maps/findlarge/MapManager.h"

#include "engine/data/Preferences.h"
#include "engine/draw/Screen.h"
#include "engine/ui/SpriteEffects.h"
#include "modes/maps/findlarge/MapSaveManager.h"
#include "modes/maps/findlarge/MapUI.h"
#include "modes/maps/findlarge/MiniMap.h"
#include "modes/maps/shell/CommonUtils.h"
#include "modes/maps/shell/Effects.h"
#include "modes/maps/shell/EventTrackDef.h"
#include "modes/maps/shell/SoundEffectDef.h"

namespace vistrel::maps {
namespace {

constexpr float aniCameraSize = 16;
constexpr const char* miniMapEnteredKey = "minimapenter";

bool IsPaused() {
    return AppStart::I().PauseGame;
}

} // namespace

// Touches

void MapManager::InputEvent_(const EventArg& arg) {
    // Also over the interface. The double click that has made the first find ends no lesson that follows it.
    if (!Input::I().IsInSecondClick())
        FinishGuide(GuideType::CollectAll);
    MapModuleBase::InputEvent_(arg);
}

void MapManager::OnTouchBegin(const EventArg& arg) {
    if (IsMiniMapShow())
        MiniMapGo->OnTouchBegin(arg.pos);
}

void MapManager::OnTouchMove(const EventArg& arg) {
    HideAllTip();
    if (CheckGuideBlockExcept({GuideType::CollectAll}))
        return;
    MarkMoved(arg);
    if (IsMiniMapShow())
        return MiniMapGo->OnSwip(arg.pos);
    if (!IsPaused())
        DragCamera(arg.offset);
}

void MapManager::OnTouchEnd(const EventArg& arg) {
    if (IsMiniMapShow()) {
        HideAllTip();
        MiniMapGo->OnTouchEnd(arg.pos);
        return;
    }
    if (!touchBeginPixel || CheckGuideBlock({GuideType::Pinch}))
        return;
    HideAllTip();
    if (!IsPaused())
        Tap(MainCamera->ToWorld(arg.pos));
}

void MapManager::OnTouchLost(const EventArg& arg) {
    if (!IsMiniMapShow())
        return;
    // A tap beside the close button may slip onto it.
    const bool isTap = arg.eventType == InputManager::EventType::ScreenUp && !Input::I().IsInSecondClick();
    if (isTap && touchBeginPixel)
        MiniMapGo->OnTouchEnd(*touchBeginPixel);
    else
        MiniMapGo->LetGo();
}

bool MapManager::MayPinch() const {
    return !IsMiniMapShow() && !IsPaused() && !CheckGuideBlockExcept({GuideType::Pinch});
}

void MapManager::OnPinchBegin(const EventArg& arg) {
    if (MayPinch())
        MapModuleBase::OnPinchBegin(arg);
}

void MapManager::OnPinch(const EventArg& arg) {
    HideAllTip();
    if (MayPinch())
        MapModuleBase::OnPinch(arg);
}

void MapManager::OnPinchEnd() {
    if (!MayPinch())
        return;
    GuideManager::I().ForceFinshiGuide(GuideType::Pinch);
    FinishGuide(GuideType::Pinch);
}

// Taps

// Hit boxes are far larger than their pictures, so they often overlap.
BoxCollider* MapManager::HitAt(Vec2 world) const {
    const std::vector<BoxCollider*> hits = BoxCollider::AllAt(world, 1 << MapLayer::Default);
    for (BoxCollider* hit : hits)
        if (guideTarget == &hit->GetNode())
            return hit;
    const auto distance = [&](const BoxCollider* box) { return (box->WorldBounds().Center() - world).Length(); };
    return hits.empty() ? nullptr : std::ranges::min(hits, {}, distance);
}

void MapManager::Tap(Vec2 world) {
    SetTarClickSize();
    BoxCollider* hit = HitAt(world);
    if (!hit)
        return AnswerInVain(world);
    if (CheckGuideBlock({GuideType::Trigger, GuideType::Touch}) && guideTarget != &hit->GetNode())
        return;
    FinishGuide(GuideType::Trigger);
    FinishGuide(GuideType::Touch);
    CheckClick(hit->GetNode());
}

void MapManager::CheckClick(Node& hit) {
    if (MiniEnter && &hit == &MiniEnter->GetNode()) {
        if (FingerTip)
            FingerTip->SetNodeActive(false);
        FinishGuide(GuideType::Mini);
        EventTrackDef::TrackStart(CurLevelData->MapID, CurLevelData->Data->Level, SubGameType::MiniMap);
        ShowMiniMap(true);
    } else if (TargetObject* tar = hit.Get<TargetObject>()) {
        OnFindTarObj(*tar);
    } else if (SpineObject* group = hit.Get<SpineObject>()) {
        group->ClickCheck();
    }
}

void MapManager::AnswerInVain(Vec2 world) {
    constexpr float seconds = 1.2f;
    AppStart::I().PlayEffectAudio(SoundEffectDef::Eff_Blank);
    Node& ring = CommonUtils::Instantiate("RoundTip", *MapGo);
    ring.SetWorldPosition(world);
    tween::Fade(*ring.Get<SpriteRenderer>(), 0, seconds);
    tween::Scale(ring, 0.9f, seconds).OnComplete([&ring] { ring.Destroy(); });
}

void MapManager::HideAllTip() {
    Hud->tip->Hide();
}

// The further out the player has zoomed, the more they reach beyond their pictures.
void MapManager::SetTarClickSize() {
    for (TargetObject* tar : CurLevelData->Objects())
        SetTarSize(*tar, tar->Data.Scale);
    for (const SpineObject* group : SpineObjectList)
        if (group->TargetObj)
            SetTarSize(*group->TargetObj, {1, 1});
}

void MapManager::SetTarSize(TargetObject& tar, Vec2 factor) const {
    constexpr Vec2 smallest{1.39f, 0.93f};
    const Vec2 size = tar.Image->WorldBounds().Size() * factor * std::max(MainCamera->halfHeight / 5.3f, 3.f);
    tar.Box->size = Vec2{std::max(std::abs(size.x), smallest.x), std::max(std::abs(size.y), smallest.y)};
}

// Finds

void MapManager::OnFindTarObj(TargetObject& tar) {
    constexpr int flyingOrder = 1001;
    constexpr Vec2 Bubble_Pos{0, 1.5f};
    constexpr float highestBubble = 55.86f;

    for (SpineObject* group : SpineObjectList)
        if (group->TargetObj == &tar) {
            group->ShowHint(false);
            group->Box->SetEnabled(false);
            group->TargetObj = nullptr;
        }
    tar.ShowImmediately();
    tar.ShowHint(false);
    tar.Box->SetEnabled(false);
    if (!CurLevelData->Dic_TarType.contains(tar.Data.LocalID))
        return;
    CountFind(tar.Data);

    BigMapMiddlewareUtil::DoShake();
    AppStart::I().PlayEffectAudio(SoundEffectDef::Eff_Tar);
    Node& node = tar.GetNode();
    const TarType& kind = CurLevelData->Dic_TarType.at(tar.Data.LocalID);
    const Vec2 bubble = node.WorldPosition() + Bubble_Pos;
    Hud->tip->Show(*MainCamera, {bubble.x, std::min(bubble.y, highestBubble)}, package->FindIcon(tar.Data.ResName),
                   kind.FoundCount(), kind.NeedCount());

    tar.Image->sortingOrder = flyingOrder;
    const auto land = [&node](Vec2 icon) {
        tween::Scale(node, node.Scale() * Tar_DownScaleRate, Tar_DownDuration).SetEase(Tar_DownScaleEase);
        return tween::MoveWorld(node, icon, Tar_DownDuration).SetEase(Tar_MoveEase);
    };
    Fly(node, *MainCamera, Tar_UpHeight * aniCameraSize / MainCamera->halfHeight, kind.LocalID, land, {});
}

void MapManager::FindTarget_Mini(Node& target, const TargetData& data) {
    CountFind(data);
    if (MiniEnter && CurLevelData->IsMiniAllFound()) {
        MiniEnter->SetEnabled(false);
        MiniEnter->GetNode().Get<LightSweep>()->SetEnabled(false);
    }
    const auto land = [&target](Vec2 icon) { return tween::MoveWorld(target, icon, 0.3f).SetEase(Ease::OutQuad); };
    Fly(target, *MiniMapCamera, Tar_UpHeight, data.LocalID, land, [this] {
        Hud->RefreshMiniTar(MiniMapGo->GoalTarList);
        if (IsMiniMapShow() && MiniMapGo->CheckIsAllFound()) {
            EventTrackDef::TrackMapComplete(CurLevelData->MapID, CurLevelData->Data->Level, SubGameType::MiniMap);
            AppStart::I().PlayEffectAudio(SoundEffectDef::Eff_MiniDone);
            Hud->MiniMapUIAllFind();
        }
    });
}

void MapManager::CountFind(const TargetData& data) {
    CurLevelData->FindTarget(data);
    CheckLevelFinish();
}

// The key is saved together with the last find. Only the panel waits.
void MapManager::CheckLevelFinish() {
    if (!CurLevelData->CheckIsAllFound())
        return;
    MapSaveManager::I().AddKey(1);
    EventTrackDef::TrackMapComplete(CurLevelData->MapID, CurLevelData->Data->Level, gameType);
    HideGuide();
    tween::Delay(*MapGo, 1.5f, [this] {
        ShowMiniMap(false);
        HideAllTip();
        Hud->ShowNextLevelLayer();
    });
}

void MapManager::Fly(Node& find, const Camera& from, float riseUnits, int localID, std::function<Tween(Vec2)> land,
                     Action onLanded) {
    // The camera of the flight shows it at the same spot and size.
    AniCamera->halfHeight = aniCameraSize;
    const Vec2 start = CommonUtils::BetweenCameras(find.WorldPosition(), &from, AniCamera);
    tween::KillAll(find);
    find.SetParent(*flights, Node::Keep::World);
    find.SetLayers(MapLayer::TopUI);
    find.SetWorldPosition(start);
    find.SetScale(find.Scale() * (aniCameraSize / from.halfHeight));

    const auto arrive = [this, &find, localID, onLanded] {
        find.SetActive(false);
        Hud->Game_Refresh(false, localID);
        Invoke(onLanded);
        if (Node* cell = Hud->FindCell(localID); cell && CurLevelData->Dic_TarType.at(localID).IsAllFound()) {
            if (!BoomObj) {
                BoomObj = CommonUtils::Instantiate("boom", *cell);
                BoomObj->Get<BoomAnim>()->Init(1, 7, 100);
            }
            BoomObj->SetParent(*cell);
            BoomObj->Get<BoomAnim>()->Show(cell->WorldPosition());
        }
    };
    const auto descend = [this, localID, land, arrive] {
        if (const Node* cell = Hud->FindCell(localID))
            land(CommonUtils::BetweenCameras(cell->WorldPosition(), nullptr, AniCamera)).OnComplete(arrive);
        else
            arrive();
    };
    tween::Scale(find, find.Scale() * Tar_UpScaleRate, Tar_UpScaleDuration)
        .SetEase(Tar_UpScaleEase)
        .OnComplete([this, &find, riseUnits, localID, descend] {
            tween::MoveY(find, find.Position().y + riseUnits, Tar_UpDuration)
                .SetDelay(Tar_UpScalePause)
                .SetEase(Tar_UpMoveEase);
            tween::Delay(find, Hud->IconGridScrollTo(localID), descend);
        });
}

// The mini-map

bool MapManager::IsMiniMapShow() const {
    return MiniMapGo && MiniMapGo->GetNode().IsActiveSelf();
}

void MapManager::ShowMiniMap(bool show) {
    if (!MiniMapGo || show == IsMiniMapShow())
        return;
    MiniMapGo->LetGo();
    MiniMapGo->SetNodeActive(show);
    MiniMask->SetActive(show);
    Hud->ShowMiniMapUI(show);
    if (!show)
        return;
    // One hint is free the first time, and one after the magnifier has led here.
    const bool isFirst = Preferences::I().GetInt(miniMapEnteredKey) != 1;
    Preferences::I().SetInt(miniMapEnteredKey, 1);
    if (isFirst)
        SP_FindOne(true);
    if (std::exchange(UseMiniTipOutside, false))
        SP_FindOne(true);
}

} // namespace vistrel::maps

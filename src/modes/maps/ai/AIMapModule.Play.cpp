// The camera of an AI map, and what a tap does there.

#include "modes/maps/ai/AIMapModule.h"
#include "core/base/Search.h"
#include "engine/base/Time.h"
#include "engine/draw/Screen.h"
#include "engine/ui/BoxCollider.h"
#include "modes/maps/ai/AIMapUI.h"
#include "modes/maps/objects/HintMark.h"
#include "modes/maps/shell/AdsManager.h"
#include "modes/maps/shell/CommonUtils.h"
#include "modes/maps/shell/EventTrackDef.h"
#include "modes/maps/shell/SoundEffectDef.h"

namespace vistrel::maps {
namespace {

using Facade = BigMapMiddlewareUtil;

constexpr float jitterPixels = 1.5f;
constexpr int flyingOrder = 1001;
constexpr float growSeconds = 0.25f;
constexpr float flightSeconds = 0.35f;
constexpr int flightStars = 30;
constexpr int wrongVolume = 30;
constexpr float hintZoom = 10;
constexpr float hintFlightSeconds = 0.6f;

} // namespace

// The camera

Insets AIMapModule::Bars() const {
    Insets bars = static_cast<const AIMapUI*>(GetUI(UIType::Game))->Room->GetInsets();
    bars.bottom += AdsManager::I().BannerSize;
    return bars;
}

// Beside a column all of the picture shows, with its frame, and there is no use for more of the wall.
float AIMapModule::ZoomMax() const {
    if (!Screen::I().IsWide())
        return SearchModule::ZoomMax();
    constexpr float frame = 90;
    const Insets bars = Bars();
    const float height = Facade::RealHeight();
    const float fillingHeight = BGSizeY / 2 * height / (height - bars.top - bars.bottom - 2 * frame);
    return std::max(FillingSize(bars.right + 2 * frame), fillingHeight);
}

// Upright, the picture begins a little above the middle.
void AIMapModule::FitCamera() {
    fittedSize = ZoomMax();
    SetCameraSize(fittedSize);
    MainCamera->GetNode().SetLocalPosition(Screen::I().IsWide() ? GetBorderLimit(fittedSize).Center()
                                                                : Vec2{0, -Facade::RealHeight() / 1000});
}

void AIMapModule::SetCameraSize(float size) {
    MainCamera->halfHeight = AniCamera->halfHeight = size;
}

void AIMapModule::OnUpdate() {
    SearchModule::OnUpdate();
    CameraPosLimit(CameraPos(), false);
}

void AIMapModule::OnResized() {
    const bool wasFitting = MainCamera->halfHeight == fittedSize;
    SearchModule::OnResized();
    if (MapGo && wasFitting)
        FitCamera();
}

// Taps

void AIMapModule::OnTouchBegin(const EventArg&) {
    hasSlipped = false;
}

void AIMapModule::OnTouchMove(const EventArg& arg) {
    if (std::abs(arg.offset.x) < jitterPixels && std::abs(arg.offset.y) < jitterPixels)
        return;
    hasSlipped = true;
    SearchModule::OnTouchMove(arg);
}

void AIMapModule::OnTouchEnd(const EventArg& arg) {
    if (!touchBeginPixel || !MapGo)
        return;
    const Vec2 world = MainCamera->ToWorld(arg.pos);
    if (Target* target = MapGo->TargetAt(world))
        OnFind(*target, arg.pos);
    else if (Picture().Contains(world) && !hasSlipped)
        OnClickWrong(world);
}

void AIMapModule::OnFind(Target& target, Vec2 screenPixel) {
    target.isFound = true;
    if (IsAllFound()) {
        TakeWin();
        UI_AIMap().ShowAlphaBlock();
    }

    AppStart::I().PlayEffectAudio(SoundEffectDef::Eff_AI_Bounce);
    if (target.hint)
        target.hint->Destroy();
    Node& node = *target.node;
    node.Get<BoxCollider>()->SetEnabled(false);
    node.Get<SpriteRenderer>()->sortingOrder = flyingOrder;
    node.SetLayers(MapLayer::TopUI);
    node.SetWorldPosition(CommonUtils::BetweenCameras(node.WorldPosition(), MainCamera, AniCamera));
    PlayStarAni(node.WorldPosition(), true, MapLayer::TopUI, {});
    MapGo->StartRoutine(FlyToIcon(&target, screenPixel));
}

Routine AIMapModule::FlyToIcon(Target* target, Vec2 screenPixel) {
    AIMapUI& screen = UI_AIMap();
    AIMapTarCell& cell = screen.CellOf(target - MapGo->targets.data());
    Node& node = *target->node;
    co_await Seconds{screen.IconGridScrollTo(cell)};
    co_await tween::Scale(node, node.Scale() * 1.25f, growSeconds).SetEase(Ease::InSine);

    ShowStarMove(screenPixel, cell.GetNode(), flightStars);
    // Another find may move the strip meanwhile.
    const auto fly = [this, &node, &cell, from = node.WorldPosition()](float t) {
        const Vec2 icon = CommonUtils::BetweenCameras(cell.GetNode().WorldPosition(), nullptr, AniCamera);
        node.SetWorldPosition(Lerp(from, icon, t));
    };
    co_await tween::Value(node, 0, 1, flightSeconds, fly).SetEase(Ease::InSine);

    node.DestroyNow();
    screen.OnFindTarAnimate(cell);
    if (std::ranges::none_of(MapGo->targets, [](const Target& each) { return bool(each.node); }))
        screen.ShowBeforeLevelFinish();
}

void AIMapModule::OnClickWrong(Vec2 world) {
    PlayStarAni(world, false, MapLayer::Default, "animation");
    if (--LifeCount > 0) {
        AppStart::I().PlayEffectAudio(SoundEffectDef::Eff_WrongClick, wrongVolume);
    } else {
        EventTrackDef::TrackFailed(ReportID(), 0, SubGameType::AI);
        EventTrackDef::TrackReplay(ReportID(), 0, SubGameType::AI_Replay);
        AppStart::I().Pause();
        AppStart::I().PlayEffectAudio(SoundEffectDef::Eff_LevelFailed);
    }
    UI_AIMap().RefreshLife(LifeCount);
    UI_AIMap().ShowLifeLose();
    Facade::DoShake();
}

std::vector<Vec2> AIMapModule::OpenTargets() const {
    std::vector<Vec2> open;
    for (const Target& target : MapGo->targets)
        if (!target.isFound)
            open.push_back(target.node->WorldPosition());
    return open;
}

// The magnifier

Node* AIMapModule::NextTarget() {
    const Target* target =
        FindRow(MapGo->targets, [](const Target& each) { return !each.isFound && !each.data.IsShowHint; });
    return target ? target->node.Get() : nullptr;
}

void AIMapModule::PointAt(Node& node) {
    Target* target = FindRow(MapGo->targets, &Target::node, &node);
    target->data.IsShowHint = true;
    const float size = hintZoom < ZoomMax() ? hintZoom : NearestZoom();
    MainCameraZoomTo(size, hintFlightSeconds, node.WorldPosition(), [target] {
        if (target->isFound)
            return;
        target->hint = AddHint(*target->node);
        target->hint->Add<HintMark>().Show(true);
    });
}

} // namespace vistrel::maps

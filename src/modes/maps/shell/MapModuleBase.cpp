#include "modes/maps/shell/MapModuleBase.h"

#include "engine/base/Log.h"
#include "engine/base/Time.h"
#include "engine/draw/Screen.h"
#include "modes/maps/shell/AdsManager.h"
#include "modes/maps/shell/CommonUtils.h"
#include "modes/maps/shell/UIBase1.h"

namespace vistrel::maps {
namespace {

using Facade = BigMapMiddlewareUtil;

constexpr float designUnitsPerWorldUnit = 100;
constexpr float dragRate = 0.01f * 0.0625f;
constexpr float restingDistance = 1e-5f;

// Gestures are measured in design units, so that they feel the same in a window of any size.
template <class T> T InDesignUnits(T pixels) {
    return pixels / Screen::I().PixelsPerUnit();
}

} // namespace

MapModuleBase::MapModuleBase(SubGameType gameType)
    : gameType(gameType), MainCamera(AppStart::I().ModuleConfig.MainCamera),
      AniCamera(AppStart::I().ModuleConfig.AniCamera), Root(AppStart::I().ModuleConfig.Root),
      UIRoot(AppStart::I().ModuleConfig.UIRoot), ZoomDefault(MapModuleBase::ZoomMax()) {
    Facade::AddLanguageChangeListener(this, [this] { RefreshText(); });
}

// The panels

void MapModuleBase::RegUI(UIType type, UIBase1& panel) {
    if (!GetUI(type))
        Dic_UIs[type] = panel;
}

UIBase1* MapModuleBase::GetUI(UIType type) const {
    return Dic_UIs.contains(type) ? Dic_UIs.at(type).Get() : nullptr;
}

void MapModuleBase::ShowUI(UIType type) {
    for (const UIType each : {UIType::List, UIType::Game})
        if (UIBase1* panel = GetUI(each))
            panel->Show(each == type);
}

void MapModuleBase::ReleaseMapList(bool) {
    for (const auto& [type, panel] : std::exchange(Dic_UIs, {}))
        if (panel)
            panel->GetNode().DestroyNow();
}

// Into a map and out

void MapModuleBase::RegistEvent() {
    if (joined)
        return;
    Log::Info("InputEvent_ ????");
    joined = std::make_unique<Object>();
    AppStart::I().OnOneSecondUpdate.Add(*joined, [this] { OnOneSecondUpdate(); });
    AppStart::I().OnUpdate.Add(*joined, [this] { OnUpdate(); });
    InputManager::I().RegisterInputEvent(*joined, [this](const EventArg& arg) { InputEvent_(arg); });
    Facade::AddPropChangeListener(Facade::GetGlassPropID, *joined, [this] { OnSPItemChange(); });
    Facade::RegistInfiniteGlassPurchaseAction(*joined, [this] { OnSPItemUnlimit(); });
    // The finger that chose the map may still be lifting.
    touchBeganOnUI = true;
}

void MapModuleBase::UnRegistEvent() {
    joined.reset();
}

void MapModuleBase::BeginPlay() {
    entry = std::make_unique<Object>();
    inMap = true;
    windowPixels = Screen::I().pixelSize;
    CurGuide.reset();
    StopCamera();
    RegistEvent();
    ResetCamera(true);
    AdsManager::I().SetGameType(gameType);
    AdsManager::I().LeaveLevel();
    AppStart::I().IsShowRootList = false;
    Facade::EnterGame(gameType);
}

void MapModuleBase::EndPlay() {
    entry = std::make_unique<Object>();
    inMap = false;
    CurGuide.reset();
    StopCamera();
    UnRegistEvent();
    ResetCamera(false);
    Facade::StopDownload();
    AdsManager::I().LeaveLevel();
    AdsManager::I().HideBanner();
    AppStart& app = AppStart::I();
    app.PauseBgm();
    app.Pause();
    app.IsShowRootList = true;
    Facade::ExitGame(gameType);
}

void MapModuleBase::LoadMapRes(const std::string& group, const std::string& mapID) {
    Facade::LoadMapRes(group, Entry(), [this, mapID](Facade::ResState state) {
        state == Facade::ResState::Success ? RealLoadAction(mapID) : LoadActionFailed(mapID);
    });
}

void MapModuleBase::ResetCamera(bool isInGame, bool) {
    AppStart::I().globalCamera = MainCamera;
    CommonUtils::ClearTack();
    MainCamera->SetNodeActive(isInGame);
    AniCamera->SetNodeActive(isInGame);
    CommonUtils::RegisterCamera(nullptr, true);
    CommonUtils::RegisterCamera(AniCamera, true);
}

void MapModuleBase::OnUpdate() {
    if (std::exchange(windowPixels, Screen::I().pixelSize) != Screen::I().pixelSize)
        OnResized();
    InputManager::I().Update();
    if (ToPoint && !m_isCameraAnimation)
        CameraPosLimit(*ToPoint, true);
}

void MapModuleBase::OnResized() {
    AdsManager::I().MeasureBanner();
    RefreshBottom();
    SetCameraSize(WithinZoom(MainCamera->halfHeight));
    CameraPosLimit(shownPoint.value_or(CameraPos()), false);
}

void MapModuleBase::OnOneSecondUpdate() {
    AdsManager::I().OnOneSecondUpdate();
}

void MapModuleBase::InputEvent_(const EventArg& arg) {
    using enum InputManager::EventType;
    const bool isOverUI = CommonUtils::IsPointerOverUIObject(arg.fingerid1, arg.fingerid2);
    if (arg.eventType == ZoomBegin)
        OnTouchLost(arg);
    // The click of a button may have taken its panel away before the release gets here.
    if (arg.eventType == ScreenDown || arg.eventType == ZoomBegin)
        touchBeganOnUI = isOverUI;
    if (touchBeganOnUI || isOverUI) {
        Log::Info("InputEvent_ 222222");
        if (arg.eventType == ScreenUp && !touchBeganOnUI) {
            OnTouchLost(arg);
            touchBeginPixel.reset();
        }
        return;
    }
    Log::Info("InputEvent_ 1111111");

    switch (arg.eventType) {
    case ScreenDown:
        touchBeginPixel = arg.pos;
        return OnTouchBegin(arg);
    case ScreenMove:
        return OnTouchMove(arg);
    case ScreenUp:
        // Of a double click, only the first is a tap.
        if (touchBeginPixel && Input::I().IsInSecondClick())
            OnTouchLost(arg);
        else
            OnTouchEnd(arg);
        touchBeginPixel.reset();
        return;
    case ZoomBegin:
        touchBeginPixel.reset();
        return OnPinchBegin(arg);
    case Zoom:
        return OnPinch(arg);
    case ZoomEnd:
        return OnPinchEnd();
    case ScreenSwipe:
    case None:
        return;
    }
}

// Guides

bool MapModuleBase::IsGuideShown() const {
    return CurGuide && CurGuide->IsShow && !CurGuide->IsGuideFinish();
}

bool MapModuleBase::CheckGuideBlock(GuideTypes types) const {
    return IsGuideShown() && std::ranges::count(types, CurGuide->GType) > 0;
}

bool MapModuleBase::CheckGuideBlockExcept(GuideTypes types) const {
    return IsGuideShown() && !CheckGuideBlock(types);
}

bool MapModuleBase::AreButtonsLocked() const {
    return CheckGuideBlockExcept({GuideType::CollectAll});
}

// The camera

float MapModuleBase::ZoomMax() const {
    return Facade::RealHeight() / designUnitsPerWorldUnit;
}

float MapModuleBase::FillingSize(float spared) const {
    return BGSizeX / 2 * Facade::RealHeight() / (Facade::RealWidth() - spared);
}

Rect MapModuleBase::GetBorderLimit(float size) const {
    const Vec2 screen = Screen::I().pixelSize;
    const Vec2 reach{size * screen.x / screen.y, size};
    const float unit = 2 * size / Facade::RealHeight();
    const Insets bars = Bars();
    Rect limits = Picture().Shrunk({reach.x - bars.left * unit, reach.y - bars.top * unit, reach.x - bars.right * unit,
                                    reach.y - bars.bottom * unit});
    // Where the view is larger than the picture the limits cross, and the picture is centred. With bars above and below
    // it, it can be moved from the one to the other.
    if (limits.min.x > limits.max.x)
        limits.min.x = limits.max.x = limits.Center().x;
    if (limits.min.y > limits.max.y) {
        std::swap(limits.min.y, limits.max.y);
        if (Screen::I().IsWide())
            limits.min.y = limits.max.y = limits.Center().y;
    }
    return limits;
}

Vec2 MapModuleBase::WithinLimits(Vec2 point, float size) const {
    const Rect limits = GetBorderLimit(size);
    return {std::clamp(point.x, limits.min.x, limits.max.x), std::clamp(point.y, limits.min.y, limits.max.y)};
}

void MapModuleBase::CameraPosLimit(Vec2 point, bool isLerp) {
    const Vec2 from = CameraPos();
    const Vec2 to =
        Lerp(from, WithinLimits(point, MainCamera->halfHeight), isLerp ? Clamp01(Time::Delta() * MoveSpeed) : 1);
    if (isLerp && (to - from).Length() < restingDistance)
        ToPoint.reset();
    MainCamera->GetNode().SetLocalPosition(to);
}

void MapModuleBase::DragCamera(Vec2 pixelOffset) {
    if (m_isCameraAnimation)
        return;
    shownPoint.reset();
    ToPoint = CameraPos() - InDesignUnits(pixelOffset) * (dragRate * MoveSpeed * MainCamera->halfHeight);
}

void MapModuleBase::MarkMoved(const EventArg& arg) {
    if (touchBeginPixel && (arg.pos - *touchBeginPixel).Length() > Input::DragThreshold())
        touchBeginPixel.reset();
}

void MapModuleBase::OnPinchBegin(const EventArg& arg) {
    ToPoint.reset();
    shownPoint.reset();
    m_oldScreenPos = arg.pos;
    m_oldPos = MainCamera->ToWorld(arg.pos);
}

void MapModuleBase::OnPinch(const EventArg& arg) {
    const float size = WithinZoom(MainCamera->halfHeight + pinchRate * InDesignUnits(arg.scale));
    if (size == MainCamera->halfHeight)
        return;
    SetCameraSize(size);
    CameraPosLimit(CameraPos() + m_oldPos - MainCamera->ToWorld(m_oldScreenPos), false);
    m_oldScreenPos = MainCamera->ToPixel(m_oldPos);
}

void MapModuleBase::MainCameraZoomTo(float size, float duration, Vec2 point, Action call) {
    StopCamera();
    m_isCameraAnimation = true;
    shownPoint = point;
    const auto step = [this, size, fromSize = MainCamera->halfHeight, from = CameraPos(),
                       to = WithinLimits(point, size)](float t) {
        SetCameraSize(Lerp(fromSize, size, t));
        MainCamera->GetNode().SetLocalPosition(Lerp(from, to, t));
    };
    flight = tween::Value(this, 0, 1, duration, step).OnComplete([this, call] {
        m_isCameraAnimation = false;
        // A bar that was folded meanwhile has moved the limits, or the window has another size.
        ToPoint = shownPoint.value_or(CameraPos());
        Invoke(call);
    });
}

void MapModuleBase::StopCamera() {
    flight.Kill();
    m_isCameraAnimation = false;
    ToPoint.reset();
    shownPoint.reset();
}

} // namespace vistrel::maps

#pragma once

#include "engine/motion/Tween.h"
#include "modes/maps/shell/AppStart.h"
#include "modes/maps/shell/GuideManager.h"
#include "modes/maps/shell/InputManager.h"

namespace vistrel::maps {

class UIBase1;

// A mode of the map application, as the shell, the ad pacing and the reports see it, and what all modes share: the way
// into a map and out, touch routing, and a camera that is dragged, pinched and flown within limits.
class MapModuleBase : public Object {
public:
    using EventArg = InputManager::EventArg;
    using GuideTypes = std::initializer_list<GuideType>;

    enum class UIType { List, Game };
    // As reports name it.
    struct ReportedLevel {
        std::string mapid;
        int level = 0;
    };

    explicit MapModuleBase(SubGameType gameType);

    const SubGameType gameType;

    // What the shell asks of a mode

    virtual void LoadAllConfig(Action call) { Invoke(call); }
    // Builds the list under AppStart::LevelListRoot, or shows it again, and hands it over.
    virtual void LoadListUI(AppStart::ListAction completeAction) = 0;
    // Destroys the registered panels.
    virtual void ReleaseMapList(bool releaseRes);
    // The pause window's way back. Only the find-large mode is asked.
    virtual void ShowMapListLayer() {}
    // The ad prompt, which pauses the game. False when there is no room for it now.
    virtual bool ShowAdsLayer() { return false; }
    // The banner's height has changed.
    virtual void RefreshBottom() {}
    // The timed offer has paid out.
    virtual void GetSpAni() {}
    // Empty while the list is shown.
    virtual std::optional<ReportedLevel> GetReportedLevel() const { return {}; }
    // Whether the panels' buttons must not act.
    virtual bool AreButtonsLocked() const;

    // The panels

    // The first of a kind stays.
    void RegUI(UIType type, UIBase1& panel);
    UIBase1* GetUI(UIType type) const;
    // Shows that one and hides the other.
    void ShowUI(UIType type);

    // Into a map and out

    bool GetIsInMap() const { return inMap; }
    // Joins the ticks, the touches and the game's notifications. Doing so again changes nothing.
    void RegistEvent();
    void UnRegistEvent();
    // RegistEvent, the cameras and the facade's EnterGame; it also renews Entry. Call it for every map and level.
    void BeginPlay();
    // The reverse; it also silences the music, pauses, hides the banner and stops a download.
    void EndPlay();
    // The owner for loads, delays and flights: it ends with the next BeginPlay or EndPlay.
    Owner Entry() const { return *entry; }
    // Fetches the map's files if need be, then runs RealLoadAction or LoadActionFailed, unless the entry has ended.
    void LoadMapRes(const std::string& group, const std::string& mapID);
    // Switches the cameras on or off, and puts them in order: the interface comes last. A mode that lets things fly
    // over it may ask with `isUITop` for this order.
    virtual void ResetCamera(bool isInGame, bool isUITop = false);

    // The guide step that is current; its IsShow says whether it is on the screen.
    std::optional<GuideConfig> CurGuide;
    // Whether an unfinished step is shown whose type is, or is not, among these.
    bool CheckGuideBlock(GuideTypes types) const;
    bool CheckGuideBlockExcept(GuideTypes types) const;

    // The camera. Its size is half the height that it sees, in world units.

    Camera* const MainCamera;
    Camera* const AniCamera;
    Node* const Root;
    Node* const UIRoot;

    float BGSizeX = 20.48f;
    float BGSizeY = 13.65f;
    float MoveSpeed = 9;
    float ZoomMin = 7.5f;
    float ZoomDefault;
    std::optional<Vec2> ToPoint;      // where it eases to
    std::optional<Vec2> shownPoint;   // which it has flown to, and keeps in view until the player moves it
    bool m_isCameraAnimation = false; // MainCameraZoomTo is running

    // Where the picture lies in the world. Mostly it stands on the origin.
    virtual Rect Picture() const { return {{-BGSizeX / 2, 0}, {BGSizeX / 2, BGSizeY}}; }
    // Not even a very wide window may see past the picture's sides.
    float NearestZoom() const { return std::min(ZoomMin, FillingSize()); }
    virtual float ZoomMax() const;
    float WithinZoom(float size) const { return std::clamp(size, NearestZoom(), ZoomMax()); }
    // At which the picture is as wide as the view, but for so many design units.
    float FillingSize(float spared = 0) const;
    // Where a camera of that size may be, so that every edge of the picture can be seen clear of the bars.
    Rect GetBorderLimit(float size) const;
    // What the bars cover of the view, in design units.
    virtual Insets Bars() const { return {.bottom = GetBottomHeight()}; }
    virtual float GetBottomHeight() const { return 406; }
    virtual void SetCameraSize(float size) { MainCamera->halfHeight = size; }
    Vec2 CameraPos() const { return MainCamera->GetNode().LocalPosition(); }
    // Goes to the nearest point within the limits: at once, or by one frame's easing.
    void CameraPosLimit(Vec2 point, bool isLerp);
    // Sets ToPoint for a finger's move. A flight is not disturbed.
    void DragCamera(Vec2 pixelOffset);
    void MainCameraZoomTo(float size, float duration, Vec2 point, Action call = {});
    // Ends a flight, without its action, and the easing.
    void StopCamera();

    // Routes an event to the handlers below, unless its touch began on the interface or is over it.
    virtual void InputEvent_(const EventArg& arg);

protected:
    // Each frame in a map: reads the touches and eases the camera.
    virtual void OnUpdate();
    // The window's size has changed during play.
    virtual void OnResized();
    // Each second in a map: a step of the ad pacing.
    virtual void OnOneSecondUpdate();
    virtual void OnSPItemChange() {}
    virtual void OnSPItemUnlimit() { OnSPItemChange(); }
    // The language has changed; also heard in the list.
    virtual void RefreshText() {}
    virtual void RealLoadAction(const std::string& /*mapID*/) {}
    virtual void LoadActionFailed(const std::string& /*mapID*/) {}

    virtual void OnTouchBegin(const EventArg&) {}
    virtual void OnTouchMove(const EventArg& arg) {
        MarkMoved(arg);
        DragCamera(arg.offset);
    }
    virtual void OnTouchEnd(const EventArg&) {}
    // In place of OnTouchEnd: it has lifted over the interface or from a double click, or another finger has joined it.
    virtual void OnTouchLost(const EventArg&) {}
    // Notes the point that the pinch is to keep under the fingers.
    virtual void OnPinchBegin(const EventArg& arg);
    virtual void OnPinch(const EventArg& arg);
    virtual void OnPinchEnd() {}

    // A finger that has strayed makes no tap.
    void MarkMoved(const EventArg& arg);

    float pinchRate = 0.02f;             // of size, for each unit that the fingers close
    std::optional<Vec2> touchBeginPixel; // while a touch that may become a tap is down

private:
    Vec2 WithinLimits(Vec2 point, float size) const;
    bool IsGuideShown() const;

    std::map<UIType, Ref<UIBase1>> Dic_UIs;
    std::unique_ptr<Object> joined; // owns what RegistEvent has registered
    std::unique_ptr<Object> entry = std::make_unique<Object>();
    Tween flight;
    Vec2 m_oldScreenPos;
    Vec2 m_oldPos;
    Vec2 windowPixels;
    bool inMap = false;
    bool touchBeganOnUI = false;
};

} // namespace vistrel::maps

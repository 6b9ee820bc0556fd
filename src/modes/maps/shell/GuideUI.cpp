#include "modes/maps/shell/GuideUI.h"

#include "engine/draw/Screen.h"
#include "engine/skeleton/Skeleton.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "modes/maps/shell/AdsManager.h"
#include "modes/maps/shell/CommonUtils.h"
#include "modes/maps/shell/SoundEffectDef.h"
#include "shell/windows/widgets/HollowOutImage.h"

namespace vistrel::maps {
namespace {

constexpr const char* tapAnimation = "dianji";
constexpr const char* pinchAnimation = "suofang";

} // namespace

void GuideUI::Show(bool isShow, bool isShowBlack, bool isBlock) {
    HollowOutImage& dimmer = Require<HollowOutImage>("Dimmer");
    dimmer.takesTaps = isBlock;
    dimmer.color = Color::Black().WithAlpha(isShowBlack ? 0.5f : 0);
    Target = pointedControl = count = nullptr;
    SetChildActive("touchzone", false);
    SetNodeActive(isShow);
}

void GuideUI::SetRoundPos(std::optional<Vec2> center, float size) {
    HollowOutImage& dimmer = Require<HollowOutImage>("Dimmer");
    dimmer.origin = center.value_or(Vec2{});
    dimmer.radius = center ? size : 0;
}

void GuideUI::ShowTips(const GuideConfig& guide) {
    Node& bubble = Require("sp_tips");
    bubble.SetActive(!guide.Des.empty());
    tipsPos = guide.TipsPos;
    bubble.SetLocalPosition(tipsPos);
    SetTextKey("txt_tips", guide.Des);
    CommonUtils::ShowTipAni(bubble);
}

void GuideUI::ShowStep(const GuideConfig& guide, std::string_view handAnimation) {
    Show(true, true, guide.BlockClick);
    GetNode().MoveToFront();
    SetRoundPos({});
    ShowTips(guide);
    Skeleton& hand = Require<Skeleton>("Hand");
    hand.SetNodeActive(true);
    Require<Canvas>("Hand").SetEnabled(guide.GType == GuideType::CollectAll);
    hand.GetNode().SetEuler(guide.HandRotate);
    hand.GetNode().SetScale(guide.HandScale);
    hand.GetNode().SetLocalPosition(guide.HandPos);
    hand.Reset();
    hand.Play(handAnimation, Skeleton::forEver);
}

void GuideUI::ShowPinchTip(const GuideConfig& guide) {
    ShowStep(guide, pinchAnimation);
}

void GuideUI::ShowTouch(const GuideConfig& guide, TouchAction call, Node* control) {
    ShowStep(guide, tapAnimation);
    Button* zone = GetChild<Button>("touchzone");
    if (!zone)
        return;
    hole = usualHole;
    PointAt(guide.HandPos);
    pointedControl = control;
    LateUpdate();
    zone->SetNodeActive(true);
    zone->onClick.Clear();
    zone->onClick.Add(this, [guide, call = std::move(call)] {
        AppStart::I().PlayEffectAudio(SoundEffectDef::Eff_Button);
        Invoke(call, guide.CallFuncName, guide.GuideKey);
    });
}

void GuideUI::ShowGuideRoundTip(Node& target, Vec2 delta, const GuideConfig& guide, float size) {
    ShowStep(guide, tapAnimation);
    Target = target;
    targetDelta = delta;
    hole = size;
    LateUpdate();
}

void GuideUI::ShowCollectAll(GuideConfig& guide, Node& barCount) {
    guide.TipsPos.y += AdsManager::I().BannerSize;
    ShowStep(guide, tapAnimation);
    count = barCount;
    LateUpdate();
}

// The hand comes from below, or where there is no room for it from above. In a wide window the tip is at its far end.
void GuideUI::PointAt(Vec2 place) {
    constexpr float handLength = 290, fingerGap = 16, margin = 20;
    SetRoundPos(place, hole);
    Require("touchzone").SetLocalPosition(place);

    Node& tip = Require("sp_tips");
    const Vec2 half = GetNode().Size() / 2;
    const bool isWide = Screen::I().IsWide();
    const float length = handLength + (isWide ? tip.Size().y : 0);
    const bool isFromAbove = place.y - length < margin - half.y;
    const float side = isFromAbove ? 1 : -1;
    const float reach = half.x - tip.Size().x / 2 - margin;
    if (isWide)
        tip.SetLocalPosition({std::clamp(place.x, -reach, reach), place.y + side * (length - tip.Size().y / 2)});
    else
        tip.SetLocalPosition(tipsPos);
    Require("Hand").SetLocalPosition(place + Vec2{0, side * fingerGap});
    Require("Hand").SetRotation(isFromAbove ? 180 : 0);
}

void GuideUI::LateUpdate() {
    if (count) {
        const Rect box = count->WorldBounds();
        Require("Hand").SetLocalPosition(GetNode().ToLocal({box.Center().x, box.max.y}));
    }
    if (pointedControl)
        PointAt(GetNode().ToLocal(pointedControl->WorldBounds().Center()));
    if (!Target)
        return;
    const Camera* camera = AppStart::I().ModuleConfig.MainCamera;
    const Vec2 world = CommonUtils::BetweenCameras(Target->WorldPosition(), camera, nullptr);
    PointAt(GetNode().ToLocal(world) + targetDelta);
}

} // namespace vistrel::maps

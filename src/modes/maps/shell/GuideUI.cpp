#include "modes/maps/shell/GuideUI.h"

#include "engine/draw/Screen.h"
#include "engine/skeleton/Skeleton.h"
#include "engine/ui/Button.h"
#include "engine/ui/HoleMask.h"
#include "modes/maps/shell/AdsManager.h"
#include "modes/maps/shell/CommonUtils.h"
#include "modes/maps/shell/SoundEffectDef.h"

namespace vistrel::maps {
namespace {

constexpr const char* tapAnimation = "dianji";
constexpr const char* pinchAnimation = "suofang";

} // namespace

void GuideUI::Show(bool isShow, bool isShowBlack, bool isBlock) {
    HoleMask& dimmer = Require<HoleMask>("Dimmer");
    dimmer.takesTaps = isBlock;
    dimmer.color = Color::Black().WithAlpha(isShowBlack ? 0.5f : 0);
    Target = pointedControl = nullptr;
    SetChildActive("touchzone", false);
    SetNodeActive(isShow);
}

void GuideUI::SetRoundPos(std::optional<Vec2> center, float size) {
    HoleMask& dimmer = Require<HoleMask>("Dimmer");
    dimmer.center = center.value_or(Vec2{});
    dimmer.radius = center ? size : 0;
    dimmer.halfSize = {dimmer.radius, dimmer.radius};
}

void GuideUI::ShowTips(const GuideConfig& guide) {
    Node& bubble = Require("sp_tips");
    bubble.SetActive(!guide.Des.empty());
    bubble.SetLocalPosition(guide.TipsPos);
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
    PointAt(guide.HandPos, usualHole);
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
    targetHole = size;
    LateUpdate();
}

void GuideUI::ShowCollectAll(GuideConfig guide) {
    // It points at the bar, which on a taller screen is further from the middle.
    const float rise = AdsManager::I().BannerSize - (BigMapMiddlewareUtil::RealHeight() - Screen::designSize.y) / 2;
    guide.HandPos.y += rise;
    guide.TipsPos.y += rise;
    ShowStep(guide, tapAnimation);
}

// The finger aims at the middle and stops short of it, so that what it points at can be seen.
void GuideUI::PointAt(Vec2 center, float size) {
    SetRoundPos(center, size);
    Require("touchzone").SetLocalPosition(center);
    Require("Hand").SetLocalPosition(center + Vec2{-0.12f, -0.4f} * size);
}

void GuideUI::LateUpdate() {
    if (pointedControl)
        PointAt(GetNode().ToLocal(pointedControl->WorldBounds().Center()), usualHole);
    if (!Target)
        return;
    const Camera* camera = AppStart::I().ModuleConfig.MainCamera;
    const Vec2 world = CommonUtils::BetweenCameras(Target->WorldPosition(), camera, nullptr);
    PointAt(GetNode().ToLocal(world) + targetDelta, targetHole);
}

} // namespace vistrel::maps

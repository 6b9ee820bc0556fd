#include "modes/maps/shell/GuideUI.h"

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
    Target = nullptr;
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

void GuideUI::ShowTouch(const GuideConfig& guide, TouchAction call) {
    ShowStep(guide, tapAnimation);
    Button* zone = GetChild<Button>("touchzone");
    if (!zone)
        return;
    SetRoundPos(guide.HandPos);
    zone->SetNodeActive(true);
    zone->GetNode().SetLocalPosition(guide.HandPos);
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
    guide.HandPos.y += AdsManager::I().BannerSize;
    guide.TipsPos.y += AdsManager::I().BannerSize;
    ShowStep(guide, tapAnimation);
}

void GuideUI::LateUpdate() {
    if (!Target)
        return;
    const Camera* camera = AppStart::I().ModuleConfig.MainCamera;
    const Vec2 at = GetNode().ToLocal(CommonUtils::BetweenCameras(Target->WorldPosition(), camera, nullptr));
    SetRoundPos(at + targetDelta, targetHole);
    // Off the middle, so that it does not hide what it points at.
    Require("Hand").SetLocalPosition(at + targetDelta + Vec2{0.35f, -0.45f} * targetHole);
}

} // namespace vistrel::maps

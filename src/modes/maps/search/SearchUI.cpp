#include "modes/maps/search/SearchUI.h"

#include "modes/maps/search/SearchModule.h"
#include "modes/maps/shell/AdsManager.h"
#include "modes/maps/shell/GuideUI.h"
#include "shell/windows/GameUtility.h"

namespace vistrel::maps {

using Facade = BigMapMiddlewareUtil;

void SearchUI::Init() {
    UIBase1::Init();
    EventRegister::MMEventStartListening<PurchaseEvent>(this);
    Require<GuideUI>("Layer_Guide").Init();
    PosY = Require("bg_btm").Position().y;
    RegButtonEvent("btn_back", [this] { module->BackToList(); });
    RegButtonEvent("btn_sp", [this] { module->Sp_FindOne(false); });
    RegButtonEvent("btn_ads", [this] {
        ShowGameLayer();
        AdsManager::I().ShowInterstitalAds_InGame();
    });
    RegLeavingButton("btn_nextClose", [this] { module->BackToList(); });
}

void SearchUI::OnMMEvent(const PurchaseEvent&) {
    AdsManager::I().MeasureBanner();
}

void SearchUI::RegLeavingButton(std::string_view childName, Action leave) {
    RegButtonEvent(childName, [leave = std::move(leave)] {
        leave();
        AdsManager::I().ShowInterstitalAds_Common();
    });
}

void SearchUI::Show(bool flag) {
    StopRoutines();
    SetNodeActive(flag);
    ShowGameLayer();
    SPItemsRefresh();
}

void SearchUI::RefreshBottom() {
    Require("bg_btm").SetY(PosY + AdsManager::I().BannerSize);
}

void SearchUI::SPItemsRefresh() {
    const int count = Facade::GetGlassNum();
    const bool isUnlimited = Facade::HasInfiniteGlass();
    SetText("lb_spcount", Concat(count));
    SetChildActive("lb_spcount", !isUnlimited && count != 0);
    SetChildActive("img_add", !isUnlimited && count == 0);
    SetChildActive("img_unlimit", isUnlimited);
}

void SearchUI::GetSpAni() {
    constexpr float flightSeconds = 0.5f;
    Node& icon = Require("img_flysp");
    icon.SetActive(true);
    icon.SetWorldPosition(Require("img_flysp1").WorldPosition());
    tween::KillAll(icon);
    tween::MoveWorld(icon, Require("btn_sp").WorldPosition(), flightSeconds).OnComplete([this, &icon] {
        SPItemsRefresh();
        icon.SetActive(false);
    });
}

void SearchUI::SetAdsText(std::string_view key, int leftToFind) {
    SetText("txt_progress", GameUtility::GetFormattedText(key, Concat("<color=#FF8B00>", leftToFind, "</color>")));
}

Tween BounceIcon(Node& icon, Vec2 scale) {
    constexpr float halfSeconds = 0.15f;
    tween::KillAll(icon);
    return tween::Sequence(icon)
        .Append(tween::Scale(icon, scale * 1.5f, halfSeconds))
        .Append(tween::Scale(icon, scale, halfSeconds).SetEase(Ease::OutSine));
}

} // namespace vistrel::maps

#include "modes/cases/dialogs/Dialogs.h"

#include "core/config/PlayerStore.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Label.h"
#include "modes/cases/module/DetectiveGameModeMiddleWare.h"
#include "modes/cases/module/PrefsData.h"
#include "modes/cases/module/Widgets.h"
#include "shell/ads/TableADHelper.h"
#include "shell/ads/VideoOffer.h"
#include "shell/hub/GameCenterController.h"
#include "shell/hub/MessageManager.h"
#include "shell/hub/PurchaseManager.h"
#include "shell/player/PropsHelper.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UnaskedQueue.h"

namespace vistrel::cases {

void StoryDialog::Open(Node& parent, Node& target, int resIndex, const GameBean& bean, SpritePtr picture,
                       Action callback) {
    StoryDialog& dialog = Create<StoryDialog>(parent);
    dialog.target = target;
    dialog.hideEnd = std::move(callback);
    dialog.SetText("story_title", bean.title);
    dialog.SetText("time_title", GameUtility::GetText("ui_game_time") + ":");
    dialog.SetText("time_content", bean.timeDsc);
    dialog.SetText("pos_title", GameUtility::GetText("ui_game_location") + ":");
    dialog.SetText("pos_content", bean.locationDsc);
    dialog.SetText("dsc_title", GameUtility::GetText("ui_game_event") + ":");
    dialog.SetText("dsc_content", bean.storyDsc);
    ShowCropped(*dialog.Field<Image>("img"), std::move(picture), BuildConfig::GetAlignment(resIndex));
}

Tween StoryDialog::Leave() {
    constexpr float flightSeconds = 0.38f;
    return tween::Sequence(this)
        .Append(tween::MoveWorld(*animationObj, target->WorldPosition(), flightSeconds))
        .Join(tween::Scale(*animationObj, 0, flightSeconds));
}

void TurlyDialog::Open(Node& parent, std::string content, Action callback) {
    TurlyDialog& dialog = Create<TurlyDialog>(parent);
    dialog.hideEnd = std::move(callback);
    dialog.SetText("content", std::move(content));
}

void FailDialog::Open(Node& parent, int hearCount, bool tipCosts, Action closeCallback, Action tipCallback) {
    FailDialog& dialog = Create<FailDialog>(parent);
    dialog.hideEnd = std::move(closeCallback);
    ShowHearts(*dialog.Field("heartObj"), hearCount);
    Node& magnifiers = *dialog.Field("magnifiers");
    magnifiers.SetActive(tipCosts);
    magnifiers.Child<Label>("Text")->SetText(Concat(PropsHelper::GetProp_Glass()));
    dialog.OnClick("Tip", [&dialog, tipCallback] { dialog.OnDismiss(tipCallback); });
}

void TipDialog::Open(Node& parent, std::string content, int resIndex, int curDoubts) {
    TipDialog& dialog = Create<TipDialog>(parent);
    dialog.SetText("content", content);
    dialog.OnClick("Unknown", [=, &dialog] {
        dialog.Child("Container/Unknown")->SetActive(false);
        Bridge::I().ShowTipsFeedBackWindow(Concat(Bridge::FLAG, "_unknow_lv", resIndex, "_", curDoubts + 1), content);
    });
}

void VideoDialog::OfferVideo(std::string offerId, std::string videoId, Action reward) {
    VideoOffer{.adId = std::move(offerId)}.ReportShown();
    OnClick("Video", [this, videoId, reward] {
        Bridge::ShowIncentiveVideo(videoId, {.pay = reward, .show = WhileAlive(this, [this] { OnDismiss(); })});
    });
}

void GetLoveDialog::Open(Node& parent) {
    GetLoveDialog& dialog = Create<GetLoveDialog>(parent);
    ShowHearts(*dialog.Field("heartObj"), 0);
    dialog.OfferVideo("del_get_heart", "heart");
}

void GetTipDialog::Open(Node& parent, Action videoCall, Action buyCall) {
    GetTipDialog& dialog = Create<GetTipDialog>(parent);
    dialog.SetText("btn_video", Concat("+", BuildConfig::VIDEO_TIP));
    dialog.OfferVideo("del_get_tip", "del_get_tip", std::move(videoCall));
    dialog.OnClick("Buy", [&dialog, buyCall] { dialog.OnDismiss(buyCall); });
}

void ExitDialog::Open(Node& parent, Action callback) {
    ExitDialog& dialog = Create<ExitDialog>(parent);
    dialog.OnClick("Exit", [&dialog, callback] { dialog.OnDismiss(callback); });
}

void OverDialog::Open(Node& parent, int listIndex, Action artCallback, Action nextCallback, Action closeCallback) {
    OverDialog& dialog = Create<OverDialog>(parent);
    UnaskedQueue::I().OnResult(dialog.GetNode());
    dialog.listIndex = listIndex;
    dialog.FixAdState();
    dialog.Field("museumLock")->SetActive(!PlayerStore::I().props.unlockMuseum);
    const IncentiveVideoButtons ads = MessageManager::GetIncentiveVideoButtons();
    dialog.OnClick("Next", [=, &dialog] { dialog.LeaveBy(TableADHelper::NextStage, ads.NextLevel, nextCallback, {}); });
    dialog.OnClick("Museum",
                   [=, &dialog] { dialog.LeaveBy(TableADHelper::ReturnArt, ads.ReturnMuseum, {}, artCallback); });
    dialog.OnClick("Home",
                   [=, &dialog] { dialog.LeaveBy(TableADHelper::ReturnMenu, ads.ReturnMenu, {}, closeCallback); });
    dialog.OnClick("RemoveAds", [&dialog] {
        Bridge::I().PurchaseTakeoutAD(dialog, [&dialog] {
            dialog.FixAdState();
            Bridge::HideBanner();
        });
    });
}

void OverDialog::ShowEnd() {
    BaseDialog::ShowEnd();
    if (PrefsData::IsLevelGift(listIndex))
        Bridge::I().ShowPassLevelPackage([level = listIndex] { PrefsData::UpLevelGift(level, true); });
}

void OverDialog::FixAdState() {
    Field("adObj")->SetActive(!PurchaseManager::HasTakeOutAd());
}

void OverDialog::LeaveBy(int exit, bool hasAd, Action afterAd, Action atOnce) {
    hideEnd = afterAd;
    if (hasAd)
        hideEnd = [=] { Bridge::I().ShowInterstitial(afterAd, "del__over_dialog", exit); };
    OnDismiss(std::move(atOnce));
}

// Spares: nothing in the game calls these.
void TurlyDialog::ShowNativeAD() {
    constexpr float belowMiddle = 344;
    const float y = animationObj->Scale().x * belowMiddle + std::floor(Screen::I().pixelSize.y / 2);
    showNativeAD = GameCenterController::I().ShowTypeNativeAd(NativeADType::DelWindow, static_cast<int>(std::ceil(y)));
}

void TurlyDialog::HideNativeAD() {
    if (std::exchange(showNativeAD, false))
        GameCenterController::I().HideNativeAd(GameCenterController::NativeADID_2());
}

} // namespace vistrel::cases

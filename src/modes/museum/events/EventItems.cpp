#include "modes/museum/events/EventItems.h"

#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "modes/museum/MuseumCommon.h"
#include "modes/museum/MuseumResources.h"
#include "modes/museum/events/MuseumEventManager.h"
#include "modes/museum/income/ProfitManager.h"
#include "modes/museum/page/MuseumRect.h"
#include "modes/museum/page/PaintingListWindow.h"
#include "modes/museum/tutorials/MuseumTutorials.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"

namespace vistrel::museum {
namespace {

using Events = MuseumEventManager;

UICenterMasterManager& Windows() {
    return UICenterMasterManager::I();
}

} // namespace

void CallingEventItem::Wake() {
    avatarBtn = Child<Button>("avatarBtn");
    face = Child<Image>("avatarBtn/Face");
    tipImageBtn = Child<Button>("tipImageBtn");
    tipText = Child<Label>("tipImageBtn/tipText");
    for (Button* button : {avatarBtn, tipImageBtn})
        button->onClick.Add(this, [this] {
            tweenSeq.Kill();
            face->GetNode().SetScale(1);
            ButtonOnClick();
        });
}

void CallingEventItem::Appear(bool calls) {
    constexpr float restSeconds = 2;
    constexpr float beatSeconds = 0.15f;
    if (std::exchange(isFirstShow, true))
        return;
    SetNodeActive(true);
    tipImageBtn->SetNodeActive(calls);
    face->GetNode().SetScale(1);
    if (!calls)
        return;
    const Tween beats = tween::Scale(face->GetNode(), 1.2f, beatSeconds).SetEase(Ease::Flash);
    tweenSeq = tween::Sequence(this).Wait(restSeconds).Append(beats.SetLoops(4, LoopType::Yoyo)).SetLoops(Forever);
}

void CallingEventItem::Hide() {
    tweenSeq.Kill();
    isFirstShow = false;
    SetNodeActive(false);
}

void CallingEventItem::SetLook(const MuseumEventConfig& config, const std::string& picture, const char* tipKey) {
    if (std::exchange(eventID, config.id) != config.id)
        face->sprite = MuseumResources::GetSpriteWithName("badges/" + picture);
    tipText->SetText(GameUtility::GetText(tipKey));
}

void ManEventItem::Wake() {
    CallingEventItem::Wake();
    timeText = Child<Label>("timeGo/timeText");
    ic_go = Child("tipImageBtn/ic_go");
}

void ManEventItem::SetInfo(const MuseumEventConfig& config, int64_t secondsLeft) {
    constexpr Color colorRed{208 / 255.f, 2 / 255.f, 27 / 255.f, 1};
    constexpr Color colorBlue{18 / 255.f, 90 / 255.f, 129 / 255.f, 1};
    const bool isBonus = config.trigger_type == MuseumTriggerType::starBuff;
    const bool isStar = config.event_type == MuseumEventType::star;
    const char* tipKey = isStar                                        ? "MysteryGuestCome"
                         : config.event_type == MuseumEventType::thief ? "ThiefCome"
                                                                       : "RichCome";
    SetLook(config, Concat("Man_", static_cast<int>(config.event_type), isBonus ? "_0" : ""), tipKey);
    ic_go->SetActive(!isStar);
    timeText->SetText(MuseumCommon::SetTimeTextNoHour(secondsLeft));
    timeText->color = isBonus ? colorBlue : colorRed;
}

void ManEventItem::ButtonOnClick() {
    tipImageBtn->SetNodeActive(false);
    const MuseumEventConfig* config = Events::FindConfig(eventID);
    const MuseumEventData* record = Events::FindRecord(eventID);
    if (!config || !record)
        return;
    if (config->event_type != MuseumEventType::star)
        MuseumRect::I()->paintingListWindow->HideTowards(std::max(Events::I().curEventFloorID, 1));
    else if (config->trigger_type == MuseumTriggerType::starBuff)
        Windows().ShowWindow(WindowID_MuseumStarRequiteWindow,
                             MuseumEventConfigContextData{.config = *config, .data = *record});
    else
        Windows().ShowWindow(WindowID_MuseumFoundStarWindow,
                             MuseumFoundStarWindowContextData{.config = *config, .data = *record});
}

void AdHoboEventItem::Show(const MuseumEventConfig& config) {
    SetLook(config, Concat("Hobo_", static_cast<int>(config.event_type)),
            config.event_type == Events::dog ? "WangWang" : "PleaseHelpMe");
    Appear(true);
}

void AdHoboEventItem::ButtonOnClick() {
    const MuseumEventConfig* config = Events::FindConfig(eventID);
    if (!config || !Events::IsActive(eventID))
        return;
    Windows().ShowWindow(WindowID_UIMuseumHoboEventWindow,
                         MuseumEventConfigContextData{.config = *config, .callBack = [config = *config](bool isHelp) {
                                                          HoboResult(config, isHelp);
                                                      }});
}

void AdHoboEventItem::HoboResult(const MuseumEventConfig& config, bool isHelp) {
    isHelp ? Events::I().GiveHelp(config) : Events::I().UpdateDogOrPoorMan(config);
}

void AdPermanentEventItem::Wake() {
    timeGo = Child("timeGo");
    timeText = Child<Label>("timeGo/timeText");
    Child<Button>("adwindowBtn")->onClick.Add(this, [] {
        if (const MuseumEventConfig* config = Events::FindConfig(Events::PermanentID))
            Windows().ShowWindow(WindowID_MuseumPermanentEventWindow,
                                 MuseumPermanentConfigContextData{.config = *config});
    });
}

void AdPermanentEventItem::HideTime() {
    timeGo->SetActive(false);
}

void AdPermanentEventItem::UpdateTimeSpan(int64_t secondsLeft) {
    timeGo->SetActive(true);
    timeText->SetText(MuseumCommon::SetTimeText(secondsLeft));
}

void GiftEventItem::Wake() {
    group = &GetNode().GetOrAdd<CanvasGroup>();
    QBtn = Child("QBtn");
    for (const char* button : {"giftBtn", "QBtn"})
        Child<Button>(button)->onClick.Add(this, [] {
            if (const MuseumEventConfig* config = Events::FindConfig(Events::GiftID))
                Windows().ShowWindow(WindowID_MuseumGiftWindow, MuseumEventConfigContextData{.config = *config});
        });
}

// It may fly over what a lesson points at, whose tap it must not take.
void GiftEventItem::Update() {
    group->blocksTaps = !MuseumTutorials::I().IsRunning();
}

void GiftEventItem::SetInfo(bool playFloat, Action call) {
    std::vector<Vec2> way;
    for (const auto& anchor : GetNode().Parent()->Child("udAnchors")->Children())
        way.push_back(anchor->LocalPosition());
    seq.Kill();
    if (way.empty())
        return;
    GetNode().SetLocalPosition(playFloat ? way.front() : way.back());
    SetFlying(playFloat);
    if (playFloat)
        seq = tween::FollowPath(GetNode(), {way.begin() + 1, way.end()}, duration, PathType::CatmullRom)
                  .SetEase(Ease::Linear)
                  .OnComplete([this, call] {
                      SetFlying(false);
                      Invoke(call);
                  });
}

void GiftEventItem::SetFlying(bool flying) {
    QBtn->SetActive(flying);
    balloon.Wear(ProfitManager::I().floorArmatures, "qiqiu", *Child("giftBtn"));
    balloon.Play(flying ? "float" : "float2");
}

} // namespace vistrel::museum

#include "shell/shop/daily/CheckIn.h"

#include "core/base/Counts.h"
#include "core/base/KeyValueUtils.h"
#include "core/base/SystemDefine.h"
#include "core/reports/AdjustHelper.h"
#include "core/reports/PlReportHelper.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "host/VexelAgent.h"
#include "shell/ads/AdDefine.h"
#include "shell/ads/VideoOffer.h"
#include "shell/player/CheckInUtils.h"
#include "shell/player/PropsHelper.h"
#include "shell/player/RedDotHelper.h"
#include "shell/shop/PropViews.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UIPopupWindow.h"

namespace vistrel {
namespace {

constexpr const char* adID = "checkin";
constexpr const char* weekCountKey = "checkin_week_count";

struct DayReward {
    int propID;
    int amount;
};

constexpr DayReward rewards[] = {{PropID::Timer, 1}, {PropID::Glass, 1}, {PropID::Timer, 1}, {PropID::Glass, 2},
                                 {PropID::Timer, 2}, {PropID::Glass, 2}, {PropID::Glass, 3}};
constexpr int lastDay = std::ssize(rewards);
constexpr int lastDayToldToHost = 2;

// Only then is there a plain button, and a video doubles the reward. Later a video is the only way to check in.
bool IsNewcomersWeek() {
    return KeyValueUtils::GetInt(weekCountKey) == 0 && !SystemDefine::IsOldPlayer();
}

// It needs no window, since a video may end after the window has gone. Who has checked in meanwhile gets the day's
// reward for it once more.
void CheckIn(bool byVideo) {
    const bool isDue = CheckInUtils::CanCheckIn();
    if (!isDue && !byVideo)
        return;
    const int multiples = isDue && byVideo && IsNewcomersWeek() ? 2 : 1;
    if (isDue)
        CheckInUtils::CheckIn();
    const int day = std::clamp(CheckInUtils::GetCheckDayCount(), 1, lastDay);
    const int propID = rewards[day - 1].propID;
    const int amount = rewards[day - 1].amount * multiples;
    PropsHelper::AcquirePropByID(propID, amount, "signin", adID);
    if (isDue && day == lastDay)
        AddToCount(weekCountKey, 1);

    AdjustHelper::SendOccasion(Concat("checkIn.", day));
    if (day <= lastDayToldToHost)
        VexelAgent::SendMessage(SystemDefine::Firebase_Checkin, 0, Concat(day));
    PlReportHelper::ResGetReport(byVideo ? "ad" : "signin", Concat(propID), amount);
    if (byVideo)
        AdjustHelper::SendOccasion("checkIn.video");

    RedDotHelper::RedDotEvent::Trigger(RedDotHelper::CheckinRedDot);
    PropsHelper::ShowAcquirePropWindow({{.id = propID, .num = amount}});
}

VideoOffer Video() {
    const AdjustHelper::ADEvent_Old event{.type = 1, .type_sub = 2, .channel = 2, .reward_type = 10};
    return {.video = AdDefine::AD_CheckIn, .adId = adID, .contexts = {event.ToText()}};
}

} // namespace

void CheckInByVideo() {
    CheckIn(true);
}

// The board of the seven-day check-in.
class UIDailyBonusWindow : public UIPopupWindow, public MMEventListener<RedDotHelper::RedDotEvent> {
public:
    void ShowWindow(const WindowContext& context) override;
    void RefreshText() override;
    using UIPopupWindow::OnMMEvent;
    void OnMMEvent(const RedDotHelper::RedDotEvent& event) override;

private:
    struct Slot {
        Image* dayImage;
        Node* okImage;
        Node* todayMark;
        Label* dayText;
    };

    WindowTraits InitWindowCoreData() const override { return {.PageType = popupPage}; }
    void InitWindowOnAwake() override;
    void SetDaysShowingImg(bool canCheckIn) const;
    void RefreshBtnShow(bool canCheckIn) const;

    std::vector<Slot> slots;
    Label* labelText = nullptr;
    Node* m_OriginCheckInBtn = nullptr;
    Button* m_OriginDoubleCheckInBtn = nullptr;
    Image* m_OriginDoubleCheckInBtnImage = nullptr;
    Label* m_OriginDoubleCheckInBtnText = nullptr;
    Node* m_OriginDoubleCheckInADImg = nullptr;
};

void UIDailyBonusWindow::InitWindowOnAwake() {
    for (const DayReward& reward : rewards) {
        const Node& day = *Child(Concat("Container/Days/Day", slots.size() + 1));
        day.Child<Image>("Icon")->sprite = PropViews::Picture(reward.propID);
        day.Child<Label>("Amount")->SetText(Concat("x", reward.amount));
        slots.push_back({day.Child<Image>("Leaf"), day.Child("okImg"), day.Child("Today"), day.Child<Label>("Text")});
    }
    labelText = Child<Label>("Container/Label");
    m_OriginCheckInBtn = Field("m_OriginCheckInBtn");
    m_OriginDoubleCheckInBtn = Field<Button>("m_OriginDoubleCheckInBtn");
    m_OriginDoubleCheckInBtnImage = Field<Image>("m_OriginDoubleCheckInBtn");
    m_OriginDoubleCheckInBtnText = Field<Label>("m_OriginDoubleCheckInBtnText");
    m_OriginDoubleCheckInADImg = Field("m_OriginDoubleCheckInADImg");
    OnClick("m_OriginCheckInBtn", [] { CheckIn(false); });
    OnClick("m_OriginDoubleCheckInBtn", [] { Video().Ask(); });
    EventRegister::MMEventStartListening<RedDotHelper::RedDotEvent>(this);
}

void UIDailyBonusWindow::ShowWindow(const WindowContext& context) {
    UIPopupWindow::ShowWindow(context);
    RefreshText();
    if (CheckInUtils::CanCheckIn())
        Video().ReportShown();
}

void UIDailyBonusWindow::OnMMEvent(const RedDotHelper::RedDotEvent& event) {
    if (event.RedDotType == RedDotHelper::CheckinRedDot && !IsClosing())
        RefreshText();
}

void UIDailyBonusWindow::RefreshText() {
    const bool canCheckIn = CheckInUtils::CanCheckIn();
    labelText->SetText(GameUtility::GetFormattedText("SignedUp", CheckInUtils::GetCheckDayCount()));
    SetDaysShowingImg(canCheckIn);
    RefreshBtnShow(canCheckIn);
}

void UIDailyBonusWindow::SetDaysShowingImg(bool canCheckIn) const {
    const int claimed = CheckInUtils::GetCheckDayCount() % lastDay; // the board is clean once the week is over
    for (int day = 1; const Slot& slot : slots) {
        const bool isClaimed = day <= claimed;
        slot.dayImage->SetSprite(Concat("rewards/days/", day == lastDay ? "last" : "day", isClaimed ? "_claimed" : ""));
        slot.okImage->SetActive(isClaimed);
        slot.todayMark->SetActive(canCheckIn && day == claimed + 1);
        slot.dayText->SetText(GameUtility::GetFormattedText("DayCount", day++));
    }
}

void UIDailyBonusWindow::RefreshBtnShow(bool canCheckIn) const {
    m_OriginCheckInBtn->SetActive(canCheckIn && IsNewcomersWeek());
    m_OriginDoubleCheckInBtn->interactable = canCheckIn;
    m_OriginDoubleCheckInBtnImage->grey = !canCheckIn;
    m_OriginDoubleCheckInADImg->SetActive(canCheckIn);
    const char* offerKey = IsNewcomersWeek() ? "ABTestTarget_9" : "ABTestTarget_8";
    m_OriginDoubleCheckInBtnText->SetText(GameUtility::GetText(canCheckIn ? offerKey : "Received"));
}

template WindowClass ClassOf<UIDailyBonusWindow>();

} // namespace vistrel

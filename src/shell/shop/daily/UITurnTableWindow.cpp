#include "core/audio/AudioManager.h"
#include "core/audio/AudioName.h"
#include "core/reports/PlReportHelper.h"
#include "engine/base/Random.h"
#include "engine/skeleton/Skeleton.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "shell/ads/AdDefine.h"
#include "shell/ads/VideoOffer.h"
#include "shell/hub/GameCenterController.h"
#include "shell/player/PropsHelper.h"
#include "shell/player/TurnTableHelper.h"
#include "shell/shop/PropViews.h"
#include "shell/shop/daily/TurnTable.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/Curves.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/contexts/OfferContexts.h"

namespace vistrel {
namespace {

constexpr int area_id = static_cast<int>(PlAreaID::TurnTable);
constexpr const char* adID = "turntable";

constexpr float slotDegrees = 360.f / TurnTable::slotCount;
constexpr float strayDegrees = 25;
constexpr float extraDegrees = 7 * 360;
constexpr float rollSeconds = 8;
constexpr float lightInterval = 0.2f;
constexpr float flickDegrees = 22;
constexpr float flickSeconds = 0.16f;

constexpr std::string_view idleAnimation = "xiao";
constexpr std::string_view swayAnimation = "baidong";

std::string CountOf(int count, int needed) {
    return Concat(count, "/<size=35>", needed, "</size>");
}

// For `--window`, when no event is running.
TurnTableConfig SampleSlots() {
    return {.items_Ids = {PropID::GlassFragment, PropID::Timer, PropID::GlassFragment, PropID::Glass,
                          PropID::GlassFragment, PropID::Scanner},
            .weights = {1, 1, 1, 1, 1, 1},
            .num = {1, 1, 2, 1, 3, 1}};
}

struct TurnTableSample : BaseWindowContextData {};

} // namespace

// The prize wheel. The prize is granted before the wheel moves, so the turning is only a show.
class UITurnTableWindow : public UIWindowBase, public MMEventListener<PropChangeEvent> {
public:
    static WindowContext SampleContext() { return TurnTableSample{}; }

    void ShowWindow(const WindowContext& context) override;
    void HideWindow(Action onComplete) override;
    void RefreshText() override;
    using UIWindowBase::OnMMEvent;
    // What is bought in the shop changes the way to pay. A prize stays a secret until the wheel rests.
    void OnMMEvent(const PropChangeEvent&) override { RefreshText(); }

private:
    struct TurnTableItem {
        Image* icon;
        Label* amount;
    };

    // Behind the shop, to which it leads.
    WindowTraits InitWindowCoreData() const override { return {.PageType = popupPage, .sortID = 5}; }
    void InitWindowOnAwake() override;

    bool RefreshItemList();
    void RefreshDaysLeft() const;
    void RefreshCounters() const;
    void FreeBtnOnClick();
    void GlassBtnOnClick();
    void ADBtnOnClick();

    void SetTurning(bool turning);
    void Spin();
    void FlickPointerAtPegs();
    void OnWheelStopped();
    Routine BlinkLights();
    Routine Idle();
    Routine CountDays();

    Node* m_TurnTable = nullptr;
    Node* m_Pointer = nullptr;
    std::vector<TurnTableItem> m_ItemList;
    Skeleton* m_Armature = nullptr;
    Node* m_Light_1 = nullptr;
    Node* m_Light_2 = nullptr;
    Node* m_Mask = nullptr;
    Node* m_Dialog = nullptr;
    // These two make way, too, while the wheel turns.
    Node* m_CloseBtn = nullptr;
    Node* m_GetGlassMark = nullptr;
    Node* m_FreeBtn = nullptr;
    Node* m_GlassBtn = nullptr;
    Node* m_ADBtn = nullptr;
    Label* m_StarNumText = nullptr;
    Label* m_GlassFragmentNumText = nullptr;
    Label* m_GlassNumText = nullptr;
    Label* m_ComposeNumText = nullptr;
    Label* m_DesLeftText = nullptr;
    Label* m_CountDownText = nullptr;

    TurnTableConfig config;
    bool isSample = false;
    bool isTurning = false;
    std::vector<AcquirePropInfo> unshownPrize;
    int slotAtPointer = 0;
    Tween flick;
};

void UITurnTableWindow::InitWindowOnAwake() {
    m_TurnTable = Field("m_TurnTable");
    m_Pointer = Field("m_Pointer");
    for (int number = 1; number <= TurnTable::slotCount; ++number) {
        const Node& cell = *m_TurnTable->Child(Concat("Slot", number));
        m_ItemList.push_back({cell.Child<Image>("Icon"), cell.Child<Label>("Text")});
    }
    m_Armature = Field<Skeleton>("m_Armature");
    m_Light_1 = Field("m_Light_1");
    m_Light_2 = Field("m_Light_2");
    m_Mask = Field("m_Mask");
    m_Dialog = Field("m_Dialog");
    m_CloseBtn = Field("m_CloseBtn");
    m_GetGlassMark = Field("m_GetGlassMark");
    m_FreeBtn = Field("m_FreeBtn");
    m_GlassBtn = Field("m_GlassBtn");
    m_ADBtn = Field("m_ADBtn");
    m_StarNumText = Field<Label>("m_StarNumText");
    m_GlassFragmentNumText = Field<Label>("m_GlassFragmentNumText");
    m_GlassNumText = Field<Label>("m_GlassNumText");
    m_ComposeNumText = Field<Label>("m_ComposeNumText");
    m_DesLeftText = Field<Label>("m_DesLeftText");
    m_CountDownText = Field<Label>("m_CountDownText");

    OnClick("m_CloseBtn", [this] { CloseWindow(); });
    returnPreLogic = [this] { return isTurning; };
    OnGatedClick("m_FreeBtn", [this] { FreeBtnOnClick(); });
    OnGatedClick("m_GlassBtn", [this] { GlassBtnOnClick(); });
    OnGatedClick("m_ADBtn", [this] { ADBtnOnClick(); });
    OnClick("m_GetGlassBtn", [] {
        GameCenterController::I().ShowShopWindow({ShopContextData{.AdjustLevelContext = "", .area_id = area_id}});
    });
    EventRegister::MMEventStartListening<PropChangeEvent>(this);
}

void UITurnTableWindow::ShowWindow(const WindowContext& context) {
    UIWindowBase::ShowWindow(context);
    isSample = context.As<TurnTableSample>() != nullptr;
    if (!RefreshItemList())
        return;
    RefreshText();
    StartRoutine(Idle());
    StartRoutine(CountDays());
    PlReportHelper::PublicContentReport(static_cast<PlAreaID>(area_id));
}

// When it is closed in the middle of a spin, the player still learns what was won.
void UITurnTableWindow::HideWindow(Action onComplete) {
    PlReportHelper::PublicContentReport(PlAreaID{});
    UIWindowBase::HideWindow(std::move(onComplete));
    PropsHelper::ShowAcquirePropWindow(std::exchange(unshownPrize, {}));
}

// Closes the window, and answers false, when there are no sound prizes to show.
bool UITurnTableWindow::RefreshItemList() {
    std::optional<TurnTableConfig> slots = TurnTable::CurrentSlots();
    if (!slots && isSample)
        slots = SampleSlots();
    if (!slots || !TurnTable::Fits(*slots)) {
        CloseWindow();
        if (slots)
            GameUtility::ShowTip(GameUtility::GetText("LoadFail"));
        return false;
    }
    config = *slots;
    for (size_t i = 0; i < m_ItemList.size(); ++i) {
        m_ItemList[i].icon->sprite = PropViews::Picture(config.items_Ids[i]);
        m_ItemList[i].amount->SetText(Concat("×", config.num[i]));
    }
    return true;
}

void UITurnTableWindow::RefreshText() {
    m_DesLeftText->SetText(GameUtility::GetFormattedText("ActivityTurntable_4", TurnTable::starTurnCost));
    RefreshDaysLeft();
    if (!isTurning)
        RefreshCounters();
}

void UITurnTableWindow::RefreshDaysLeft() const {
    m_CountDownText->SetText(GameUtility::GetFormattedText("ActivityTurntable_3", TurnTableHelper::GetRemainTime()));
}

void UITurnTableWindow::RefreshCounters() const {
    const int stars = TurnTableHelper::GetStarCount();
    const int magnifiers = PropsHelper::GetProp_Glass();
    const int composeNum = PropsHelper::GetPropConfig(PropID::GlassFragment)->composeNum;
    m_StarNumText->SetText(CountOf(stars, TurnTable::starTurnCost));
    m_GlassFragmentNumText->SetText(CountOf(PropsHelper::GetProp(PropID::GlassFragment), composeNum));
    m_GlassNumText->SetText(Concat(magnifiers));
    m_ComposeNumText->SetText(Concat("×", composeNum));

    const bool hasStars = stars >= TurnTable::starTurnCost;
    m_FreeBtn->SetActive(hasStars);
    m_GlassBtn->SetActive(!hasStars && magnifiers > 0);
    m_ADBtn->SetActive(!hasStars && magnifiers == 0);
}

void UITurnTableWindow::FreeBtnOnClick() {
    if (isTurning || TurnTableHelper::GetStarCount() < TurnTable::starTurnCost)
        return RefreshText();
    PlReportHelper::BtnClickReport("turn_one_free_button");
    TurnTableHelper::ChangeStarCount(-TurnTable::starTurnCost);
    Spin();
}

void UITurnTableWindow::GlassBtnOnClick() {
    if (isTurning || PropsHelper::GetProp_Glass() < 1)
        return;
    PlReportHelper::BtnClickReport("turn_one_button");
    PropsHelper::Spend(PropID::Glass, {.place = adID});
    Spin();
}

void UITurnTableWindow::ADBtnOnClick() {
    PlReportHelper::BtnClickReport("turn_one_ad_button");
    const auto spin = [window = Ref(this), slots = config] {
        if (window && window->IsShown() && !window->isTurning)
            window->Spin();
        else
            PropsHelper::ShowAcquirePropWindow(TurnTable::GetReward(slots).infos);
    };
    VideoOffer{.video = AdDefine::AD_TurnTable, .adId = adID}.Ask({.pay = spin});
}

// Nothing can be pressed then, so nothing looks as if it could.
void UITurnTableWindow::SetTurning(bool turning) {
    isTurning = turning;
    m_Mask->SetActive(turning);
    for (Node* node : {m_Dialog, m_CloseBtn, m_GetGlassMark})
        node->SetActive(!turning);
}

void UITurnTableWindow::Spin() {
    RefreshCounters();
    SetTurning(true);
    const TurnTable::Prize prize = TurnTable::GetReward(config);
    unshownPrize = prize.infos;

    m_Armature->Play(swayAnimation, {.times = 1, .blendSeconds = 0.1f});
    StartRoutine(BlinkLights());

    const float endAngle = -slotDegrees * (prize.slot + 1) - Random::Range(-strayDegrees, strayDegrees);
    tween::Spin(*m_TurnTable, endAngle - extraDegrees - std::remainder(m_TurnTable->Rotation(), 360.f), rollSeconds)
        .SetEase(Curves::I().TurnTableCurve)
        .EndsWith(this)
        .OnUpdate([this] { FlickPointerAtPegs(); })
        .OnComplete([this] { OnWheelStopped(); });
}

void UITurnTableWindow::FlickPointerAtPegs() {
    const int slot = std::lround(m_TurnTable->Rotation() / slotDegrees) % TurnTable::slotCount;
    if (std::exchange(slotAtPointer, slot) == slot)
        return;
    AudioManager::I().PlaySound(AudioName::WheelTick);
    flick.Kill();
    m_Pointer->SetRotation(flickDegrees);
    flick = tween::Rotate(*m_Pointer, 0, flickSeconds).SetEase(Ease::OutBack);
}

void UITurnTableWindow::OnWheelStopped() {
    SetTurning(false);
    RefreshCounters();
    PropsHelper::ShowAcquirePropWindow(std::exchange(unshownPrize, {}));
    RefreshItemList();
}

Routine UITurnTableWindow::BlinkLights() {
    for (bool isFirstLit = true;; isFirstLit = !isFirstLit) {
        m_Light_1->SetActive(isFirstLit || !isTurning);
        m_Light_2->SetActive(!isFirstLit && isTurning);
        if (!isTurning)
            co_return;
        co_await Seconds{lightInterval};
    }
}

Routine UITurnTableWindow::Idle() {
    for (float xiaoInterval = 5;; xiaoInterval = Random::Range(6.f, 10.f)) {
        co_await Seconds{xiaoInterval};
        if (!isTurning)
            m_Armature->Play(idleAnimation, 1);
    }
}

Routine UITurnTableWindow::CountDays() {
    for (;; co_await Seconds{1})
        RefreshDaysLeft();
}

template WindowClass ClassOf<UITurnTableWindow>();

} // namespace vistrel

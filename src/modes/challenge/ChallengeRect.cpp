#include "modes/challenge/ChallengeRect.h"

#include "core/base/SystemDefine.h"
#include "engine/base/Time.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "host/VexelAgent.h"
#include "modes/challenge/race/PVPFailHelper.h"
#include "modes/challenge/ranking/PVPDataHelper.h"
#include "modes/challenge/ranking/RankHelper.h"
#include "shell/player/RedDotHelper.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"

namespace vistrel::challenge {
namespace {

constexpr float MinusScaleFactor = 0.3f;
constexpr float MaxSpeed = 3000;
constexpr float flickShare = 0.7f; // of the greatest speed
constexpr float beyondEdge = 80.1f;
constexpr float widestHalf = 720; // the cards of a wide screen stay side by side

void ShowArrow(Image& arrow, bool isActive) {
    arrow.SetSprite(isActive ? "ui/round_orange" : "ui/round_grey");
}

std::string ScoreLine(std::string_view key, int score) {
    return Concat(GameUtility::GetText(key), ":", score);
}

} // namespace

void SliderGroup::Wake() {
    m_Contents = Field("Contents");
    m_Mode1 = Field("Mode1");
    m_Mode2 = Field("Mode2");
    m_LeftBtnImage = Field<Image>("LeftBtn");
    m_RightBtnImage = Field<Image>("RightBtn");
    m_ModeText = Field<Label>("ModeText");
    m_PlayIconTransform = Field("PlayIcon");
    m_CountdownTransform = Field("Countdown");
    m_CountdownText = m_CountdownTransform->Child<Label>("Text");
    m_HightestScoreText = Field<Label>("HightestScoreText");
    m_WeekScoreText = Field<Label>("WeekScoreText");
    Field<Button>("LeftBtn")->onClick.Add(this, [this] { OnChangeButtonClick(-1); });
    Field<Button>("RightBtn")->onClick.Add(this, [this] { OnChangeButtonClick(1); });
    Field<Button>("PlayBtn")->onClick.Add(this, [this] { OnPlayButtonClick(); });
    Field<Button>("RankBtn")->onClick.Add(this, [] { UICenterMasterManager::I().ShowWindow(WindowID_Rank); });
    ResetToTargetItem(Endless);
}

bool SliderGroup::AdaptPad() {
    const float offset = std::min(Screen::I().CanvasSize().x / 2, widestHalf) + beyondEdge;
    return std::exchange(m_PaddingOffset, offset) != offset;
}

void SliderGroup::FitHeight() const {
    constexpr float contentsHeight = 1150; // twice from the middle to below the play button
    m_Contents->SetScale(std::min(1.f, m_Contents->Parent()->Size().y / contentsHeight));
}

void SliderGroup::ResetToTargetItem(int index) {
    m_CurrentModeID = std::clamp<int>(index, Race, Endless);
    AdaptPad();
    m_Xcache = m_CurrentModeID == Endless ? -m_PaddingOffset : 0;
    // A wide window has both cards in its middle, and all else below the one in front.
    const float toMiddle = -(m_Xcache + m_PaddingOffset / 2);
    m_Contents->SetX(Screen::I().IsWide() ? toMiddle : 0);
    PlaceCards();
    RefreshView();
}

void SliderGroup::PlaceCards() {
    for (const auto& [card, x] : {std::pair{m_Mode1, m_Xcache}, {m_Mode2, m_Xcache + m_PaddingOffset}}) {
        card->SetX(x);
        card->SetScale(1 - MinusScaleFactor * Clamp01(std::abs(x) / m_PaddingOffset));
    }
}

void SliderGroup::RefreshView() {
    const bool isRace = m_CurrentModeID == Race;
    ShowArrow(*m_LeftBtnImage, !isRace);
    ShowArrow(*m_RightBtnImage, isRace);
    m_ModeText->SetText(GameUtility::GetText(isRace ? "ChallengeMode_Different" : "JustFindit"));
    needCountdown = isRace && PVPFailHelper::GetRemainTime() > 0;
    m_PlayIconTransform->SetActive(!needCountdown);
    m_CountdownTransform->SetActive(needCountdown);
    timer = 1;
    RefreshScoreText();
}

void SliderGroup::RefreshScoreText() {
    const bool isRace = m_CurrentModeID == Race;
    const auto score = isRace ? PVPDataHelper::GetDifferentScore : PVPDataHelper::GetChallengeScore;
    m_WeekScoreText->SetText(ScoreLine("ChallengeMode_WeekHightest", score(true)));
    m_HightestScoreText->SetText(ScoreLine(isRace ? "ChallengeMode_WeekWins" : "HighestScore", score(false)));
}

void SliderGroup::Update() {
    if (AdaptPad())
        ResetToTargetItem(m_CurrentModeID);
    FitHeight();
    timer += Time::Delta();
    if (timer < 1)
        return;
    timer = 0;
    // The week may end while the page is open.
    if (RankHelper::GetWeekRemainTime() <= 0)
        RankHelper::I().Check_OpenGame();
    RefreshScoreText();
    if (needCountdown)
        CountDown();
}

void SliderGroup::CountDown() {
    if (PVPFailHelper::GetRemainTime() < 1)
        RefreshView();
    else
        m_CountdownText->SetText(PVPFailHelper::RemainText());
}

void SliderGroup::OnChangeButtonClick(int index) {
    ResetToTargetItem(m_CurrentModeID + index);
}

void SliderGroup::OnClick(const PointerEvent& event) {
    for (const auto& [card, mode] : {std::pair{m_Mode1, Race}, {m_Mode2, Endless}})
        if (mode != m_CurrentModeID && card->WorldBounds().Contains(event.world))
            return ResetToTargetItem(mode);
}

void SliderGroup::OnDrag(const PointerEvent& event) {
    const float most = Time::Delta() * MaxSpeed;
    lastStep = m_Mode1->Parent()->World().Inverse().Vector(event.worldDelta).x;
    lastStepFrame = Time::Frame();
    m_Xcache += std::clamp(lastStep, -most, most);
    PlaceCards();
}

void SliderGroup::OnDragEnd(const PointerEvent&) {
    ResetNearBy(Time::Frame() - lastStepFrame <= 1 ? lastStep : 0);
}

void SliderGroup::ResetNearBy(float speed) {
    int nearer = m_PaddingOffset / 2 > -m_Xcache ? Race : Endless;
    if (nearer == m_CurrentModeID && speed != 0 && std::abs(speed) >= Time::Delta() * MaxSpeed * flickShare)
        nearer += speed > 0 ? -1 : 1;
    ResetToTargetItem(nearer);
}

void SliderGroup::OnPlayButtonClick() {
    ResetNearBy(0);
    const WindowID race = PVPFailHelper::GetRemainTime() < 1 ? WindowID_PVPDifferentMode : WindowID_PVPWait;
    UICenterMasterManager::I().ShowWindow(m_CurrentModeID == Endless ? WindowID_FifthMode : race);
}

void ChallengeRect::Wake() {
    m_SliderGroup = Child<SliderGroup>("SliderGroup");
}

void ChallengeRect::Show(Action onComplete) {
    VexelAgent::SendMessage(SystemDefine::UMengModeIdleTime, 0, "challenge");
    BaseMenuRect::Show(std::move(onComplete));
    RankHelper::I().Check_OpenGame(); // at the start, the date may have been in doubt
    m_SliderGroup->RefreshView();
    RedDotHelper::RedDotEvent::Trigger(RedDotHelper::ChallengeRect);
}

} // namespace vistrel::challenge

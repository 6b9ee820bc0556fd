#include "shell/menu/prompts/UICommentViceWindow2.h"

#include "core/base/ABTests.h"
#include "core/base/KeyValueUtils.h"
#include "core/base/SystemDefine.h"
#include "core/reports/AdjustHelper.h"
#include "core/reports/PlReportHelper.h"
#include "engine/base/Time.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Image.h"
#include "host/VexelAgent.h"
#include "shell/hub/GameCenterController.h"
#include "shell/hub/MessageManager.h"
#include "shell/windows/contexts/LevelContexts.h"
#include "shell/windows/widgets/SelectedBar.h"

namespace vistrel {
namespace {

enum RatingLayout { WithConfirmButton = 2, WithDemonstration = 3 };

constexpr float showDelay = 0.6f;
constexpr float EndTime = 2;
constexpr int starCount = 5;
constexpr int mostStarsForFeedback = 3;

constexpr float handEndX = 400;
constexpr float handSeconds = 1;
constexpr float hintAlpha = 0.3f;
constexpr float hintSeconds = 0.5f;
constexpr float starSeconds = 0.25f;
constexpr float restSeconds = 0.2f;
constexpr float iconSeconds = 0.3f;

} // namespace

void UICommentViceWindow2::InitWindowOnAwake() {
    m_SelectedBar = Field<SelectedBar>("m_SelectedBar");
    m_CloseBtn = Child<Button>("Container/Close");
    m_CommentBtn = Field<Button>("m_CommentBtn");
    m_ConfirmBtn = Field("m_ConfirmBtn");
    m_CommentBtnIcon = Field("m_CommentBtnIcon");
    m_HandImg = Field("m_HandImg");
    m_ClickDesText = Field<Graphic>("m_ClickDesText");
    m_Mask = Field("m_Mask");

    m_SelectedBar->Init(this, [this] { SetCanRate(!hasRated && m_SelectedBar->Selected() > 0); });
    OnClick("m_ConfirmBtn", [this] { CloseWindow(); });
    OnClick("m_CommentBtn", [this] { Rate(); });
    MessageManager::I().RegistMessageAction(SystemDefine::CloseCommentVice, this, [this] { CloseWindow(); });
    Screen::I().onFocus.Add(this, [this](bool focused) {
        _focus = focused;
        if (focused && hasRated)
            CloseWindow();
    });
}

void UICommentViceWindow2::ShowWindow(const WindowContext& context) {
    closeCallback = context.Get<PauseContextData>().closeCallback;
    GameCenterController::I().CanPopWindow.Hold(this);
    RefreshShow();
    PlReportHelper::WindowShowReport("rate");
    SetNodeActive(false);
    const auto appear = [this] {
        Time::BeginEra(); // a window that the player has opened meanwhile must not stop this one
        UIPopupWindow::ShowWindow({});
    };
    tween::Delay(this, showDelay, appear).SetUnscaled();
}

void UICommentViceWindow2::BeforeDestroyWindow() {
    if (GameCenterController* hub = GameCenterController::Find())
        hub->CanPopWindow.Release(this);
}

void UICommentViceWindow2::RefreshShow() {
    constexpr int layout = ABTest_023::ContainCommentBtn();
    constexpr bool demonstrates = layout == WithDemonstration;
    SetCanRate(false);
    m_ConfirmBtn->SetActive(layout == WithConfirmButton);
    m_CloseBtn->SetNodeActive(layout != WithConfirmButton);
    m_CloseBtn->interactable = !demonstrates;
    m_CommentBtnIcon->SetScale(demonstrates ? 0 : 1);
    m_HandImg->SetActive(demonstrates);
    m_ClickDesText->SetNodeActive(demonstrates);
    m_Mask->SetActive(demonstrates);
}

void UICommentViceWindow2::SetCanRate(bool canRate) const {
    m_CommentBtn->interactable = canRate;
    m_CommentBtnIcon->Get<Image>()->grey = !canRate;
}

void UICommentViceWindow2::OnEntered() {
    if constexpr (ABTest_023::ContainCommentBtn() == WithDemonstration)
        StartRoutine(Demonstrate());
}

Routine UICommentViceWindow2::Demonstrate() {
    tween::MoveX(*m_HandImg, handEndX, handSeconds).SetEase(Ease::Linear).OnComplete([hand = m_HandImg] {
        hand->SetActive(false);
    });
    const Tween blinking =
        tween::Fade(*m_ClickDesText, hintAlpha, hintSeconds).SetEase(Ease::Linear).SetLoops(Forever, LoopType::Yoyo);
    for (int star = 0; star < starCount; ++star) {
        m_SelectedBar->ChangeState(star);
        co_await Seconds{starSeconds};
    }
    co_await Seconds{restSeconds};

    blinking.Kill();
    m_ClickDesText->SetNodeActive(false);
    m_SelectedBar->ChangeState(-1);
    m_Mask->SetActive(false);
    co_await tween::Scale(*m_CommentBtnIcon, 1, iconSeconds).SetEase(Ease::Linear);
    m_CloseBtn->interactable = true;
}

void UICommentViceWindow2::Rate() {
    if (std::exchange(hasRated, true))
        return;
    const int stars = m_SelectedBar->Selected();
    KeyValueUtils::SetFlag(SystemDefine::Commented);
    PlReportHelper::BtnClickReport("rate", stars);
    SetCanRate(false);
    if (stars > mostStarsForFeedback) {
        VexelAgent::SendMessage(SystemDefine::GradeCode, 1);
        AdjustHelper::SendOccasion("rating");
    } else {
        VexelAgent::SendMessage(SystemDefine::ShowCustomFeedBack, 0);
        CloseWindow();
    }
}

void UICommentViceWindow2::Update() {
    // In case the host shows nothing of its own, and so never takes the focus.
    if (hasRated && _focus && (_timer += Time::UnscaledDelta()) > EndTime)
        CloseWindow();
}

} // namespace vistrel

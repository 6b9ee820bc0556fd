#include "modes/stories/EndWindows.h"

#include "core/audio/AudioName.h"
#include "engine/scene/Templates.h"
#include "engine/skeleton/Skeleton.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "modes/scenes/engine/ClipImage.h"
#include "modes/scenes/engine/ZuTrigger.h"
#include "modes/stories/DetectiveManager.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UnaskedQueue.h"

namespace vistrel::stories {
namespace {

constexpr int itemsInRow = 4;
constexpr float oneRowHeight = 800;
constexpr float twoRowsHeight = 980;
constexpr int twinklingStars = 10;
constexpr float twinkleRadius = 240;

} // namespace

void AllComplete::Wake() {
    for (int id = 0; const auto& entry : Field("storyModules")->Children()) {
        selectedMarks.push_back(entry->Child("Selected"));
        DetectiveManager::OnGatedClick(*entry, this, [this, chosen = ++id] { Select(chosen); });
    }
    Select(1);
}

void AllComplete::Select(int id) {
    for (int entry = 0; Node * mark : selectedMarks)
        mark->SetActive(++entry == id);
}

void GameOverWindow::Wake() {
    m_ContentBg = Child("Container");
    m_LabaAnim = Field<Skeleton>("m_LabaAnim");
    m_CaidaiAnim = Field<Skeleton>("m_CaidaiAnim");
    for (Skeleton* behindPanel : {m_CaidaiAnim, m_LabaAnim})
        behindPanel->GetNode().SetSiblingIndex(m_ContentBg->SiblingIndex());
    m_LabaAnim->onComplete.Add(this, [this](const std::string&) {
        m_CaidaiAnim->SetNodeActive(true);
        m_CaidaiAnim->Play("caidai", Skeleton::forEver);
    });
    m_ItemRoot1 = Field("m_ItemRoot1");
    m_ItemRoot2 = Field("m_ItemRoot2");
    m_HasNxt = Field("m_HasNxt");
    m_AllComplete = Field("m_AllComplete");
    m_AllComplete->Add<AllComplete>();
    DetectiveManager::OnGatedClick(*Field("nextStoryBtn"), this, [this] { onNext.Emit(); });
    for (Node* button : {Child("Container/Close"), Field("toListBtn"), Field("m_EnterBtn")})
        DetectiveManager::OnGatedClick(*button, this, [this] { onClose.Emit(); });
}

void GameOverWindow::Show(std::span<const Question> questions, bool hasNext) {
    SetNodeActive(true);
    UnaskedQueue::I().OnResult(GetNode());
    DetectiveManager::PlaySound(AudioName::EndLevel);
    m_ItemRoot1->DestroyChildren();
    m_ItemRoot2->DestroyChildren();
    for (int index = 0; const Question& question : questions) {
        Node& row = *(index++ < itemsInRow ? m_ItemRoot1 : m_ItemRoot2);
        Node& item = Templates::I().Instantiate("UIPrefab/stories/OverItem", row);
        item.Child<Image>("Target")->sprite = question.goals.front()->Img().sprite;
        item.Child<Label>("Count")->SetText(question.goals.size() > 1 ? Concat("x", question.goals.size()) : "");
    }
    m_HasNxt->SetActive(hasNext);
    m_AllComplete->SetActive(!hasNext);
    m_LabaAnim->SetNodeActive(hasNext);
    m_CaidaiAnim->SetNodeActive(false);
    if (hasNext)
        m_LabaAnim->Play("laba", 1);
    m_ContentBg->SetHeight(questions.size() > itemsInRow ? twoRowsHeight : oneRowHeight);
    m_ContentBg->SetScale(0.7f);
    tween::Scale(*m_ContentBg, 1.f, 0.3f).SetEase(Ease::OutBack);
}

void GiftWindow::Wake() {
    m_Box = Field("giftBox");
    m_PropIcon = Field("m_PropIcon");
    m_Stars = Field("giftStars");
    m_NumText = Field<Label>("giftText");
    m_Offers = Field("giftOffers");
    m_CloseBtn = Field("giftCloseBtn");
    DetectiveManager::OnGatedClick(*Field("m_FreeBtn"), this, [this] { Grant(1)(); });
    DetectiveManager::OnGatedClick(*Field("m_AdBtn"), this, [this] {
        DetectiveManager::ShowVideo(&DetectiveManager::I(), Grant(2), "ad_detective_double_gift", 2);
    });
    m_CloseBtn->Get<Button>()->onClick.Add(this, [this] {
        twinkle.DestroyAll();
        SetNodeActive(false);
    });
}

void GiftWindow::Show(const Story& solved) {
    story = solved;
    SetNodeActive(true);
    StartRoutine(Unwrap());
}

Routine GiftWindow::Unwrap() {
    for (Node* node : {m_PropIcon, m_Offers, m_CloseBtn})
        node->SetActive(false);
    m_NumText->SetAlpha(0);
    m_Box->SetActive(true);
    co_await tween::ShakeRotation(*m_Box, 0.8f, {.strength = 14, .fadeOut = false});
    m_Box->SetActive(false);

    DetectiveManager::PlaySound(AudioName::Reward);
    twinkle.TakeFree(*m_Stars, 1, twinklingStars, twinkleRadius).Show(m_Stars->WorldPosition());
    ShowCount(1);
    m_PropIcon->SetActive(true);
    m_PropIcon->SetScale(0);
    co_await tween::Scale(*m_PropIcon, 1.f, 0.4f).SetEase(Ease::OutBack);
    co_await tween::Fade(*m_NumText, 1, 0.3f).SetEase(Ease::Linear);
    m_Offers->SetActive(true);
}

void GiftWindow::ShowCount(int count) {
    m_NumText->SetText(Format("{0} x{1}", GameUtility::GetText("AI_reward_1"), count));
}

Action GiftWindow::Grant(int count) {
    const Action show = WhileAlive(this, [this, count] {
        ShowCount(count);
        m_Offers->SetActive(false);
        m_CloseBtn->SetActive(true);
    });
    return [solved = story, count, show] {
        StoryProgress& progress = DetectiveManager::I().progress;
        // The plain gift may have been taken while the video for two was still to come.
        const int due = count - std::exchange(progress.Info(solved).getReward, true);
        if (due <= 0)
            return;
        DetectiveManager::ChangeGlassNum(due, "detective_gift");
        progress.WriteInfo();
        show();
    };
}

} // namespace vistrel::stories

#include "modes/stories/DialogManager.h"

#include "engine/draw/Screen.h"
#include "engine/scene/Templates.h"
#include "engine/ui/Label.h"
#include "modes/scenes/engine/ClipImage.h"
#include "modes/scenes/engine/ZuTrigger.h"
#include "modes/scenes/format/Script.h"
#include "modes/stories/DetectiveManager.h"

namespace vistrel::stories {
namespace {

constexpr float stampSeconds = 0.2f;

void ShowInSlot(Node& slot, bool found, bool showAsImg) {
    slot.Child("Unknown")->SetActive(!found && !showAsImg);
    slot.Child("Shadow")->SetActive(!found && showAsImg);
    slot.Child("Target")->SetActive(found);
}

} // namespace

void DialogManager::Wake() {
    m_Asking = Field("m_Asking");
    m_QestionText = Field<Label>("m_QestionText");
    m_AnswersRoot = Field("m_AnswersRoot");
    m_Tip = Field("m_Tip");
    m_DesText = Field<Label>("m_DesText");
    m_BackBtn = Field("skipQuestionBtn");
    m_TulRt = Field("m_TulRt");
    m_CompleteIcon = Field<Image>("m_CompleteIcon");
}

void DialogManager::Hide() {
    m_AnswersRoot->DestroyChildren();
    slots.clear();
    m_QestionText->SetText("");
    m_CompleteIcon->SetNodeActive(false);
    HideTip();
}

void DialogManager::RefreshShow(const Question& question, std::string text) {
    Hide();
    m_QestionText->SetText(std::move(text));
    for (const scenes::ZuTrigger* goal : question.goals) {
        Node& slot = Templates::I().Instantiate("UIPrefab/stories/AnswerItem", *m_AnswersRoot);
        slot.Child<Image>("Target")->sprite = slot.Child<Image>("Shadow")->sprite = goal->Img().sprite;
        ShowInSlot(slot, goal->found, goal->Script().showAsImg);
        slots[goal->Id()] = &slot;
    }
}

void DialogManager::ShowFound(const scenes::ZuTrigger& goal) {
    if (const auto slot = slots.find(goal.Id()); slot != slots.end()) {
        ShowInSlot(*slot->second, true, false);
        HideTip();
    }
}

Vec2 DialogManager::SlotPosition(const scenes::ZuTrigger& goal) const {
    return slots.at(goal.Id())->WorldPosition();
}

void DialogManager::ShowTip(std::string text) {
    m_DesText->SetText(std::move(text));
    m_Tip->SetActive(true);
    MakeRoomForTip();
}

void DialogManager::HideTip() {
    m_Tip->SetActive(false);
    MakeRoomForTip();
}

// A column has room for both.
void DialogManager::MakeRoomForTip() {
    m_Asking->SetActive(Screen::I().IsWide() || !m_Tip->IsActiveSelf());
}

Routine DialogManager::ShowComplete() {
    Node& stamp = m_CompleteIcon->GetNode();
    stamp.SetActive(true);
    stamp.SetScale(3);
    m_CompleteIcon->SetAlpha(1);
    co_await tween::Scale(stamp, 1.f, stampSeconds);
    DetectiveManager::PlaySound("scene_thud");
    co_await Seconds{1 - stampSeconds};
    co_await tween::Fade(*m_CompleteIcon, 0, stampSeconds);
    stamp.SetActive(false);
}

} // namespace vistrel::stories

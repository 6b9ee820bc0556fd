#include "modes/museum/pets/PetStage.h"

#include "core/config/MuseumStore.h"
#include "engine/base/Random.h"
#include "engine/base/Time.h"
#include "engine/skeleton/Skeleton.h"
#include "engine/ui/Label.h"
#include "shell/windows/GameUtility.h"

namespace vistrel::museum {
namespace {

constexpr float walkSeconds = 3.9f;
constexpr float blendSeconds = 0.1f;
constexpr float lineSeconds = 3;
constexpr float popSeconds = 0.25f;

} // namespace

void PetFigure::Wake() {
    component = Child<Skeleton>("Body");
}

void PetFigure::Show(std::string_view skeletonName, Habits newHabits) {
    Invoke(std::exchange(animCompleteAction, {}));
    habits = newHabits;
    component->SetData(skeletonName.empty() ? nullptr : SkeletonData::Load(Concat("museum/pets/", skeletonName)));
    component->SetNodeActive(component->Data() != nullptr);
    restsNext = true;
    BeginPhase(habits.walk, walkSeconds);
}

void PetFigure::PlayAnim(std::string_view animName, float duration, Action complete) {
    restsNext = true;
    animCompleteAction = std::move(complete);
    BeginPhase(animName, duration);
}

float PetFigure::Reach() const {
    return component->Data() ? component->LocalRect().max.x * component->GetNode().Scale().x : 0;
}

void PetFigure::BeginPhase(std::string_view animName, float duration) {
    secondsLeft = duration;
    if (component->Data() && (component->Current() != animName || !component->IsPlaying()))
        component->Play(animName, {.blendSeconds = component->Current().empty() ? 0 : blendSeconds});
}

void PetFigure::Update() {
    if ((secondsLeft -= Time::Delta()) > 0)
        return;
    Invoke(std::exchange(animCompleteAction, {}));
    if (std::exchange(restsNext, !restsNext))
        BeginPhase(habits.rest, habits.restSeconds);
    else
        BeginPhase(habits.walk, walkSeconds);
}

PetSpeech::State PetSpeech::StateOf(int mood, bool isPressed) {
    if (isPressed)
        return Stroked;
    return mood >= 300 ? Happy : mood >= 100 ? Content : Sad;
}

void PetSpeech::Wake() {
    m_Dialog = Child("Bubble");
    m_DialogText = Child<Label>("Bubble/Text");
}

void PetSpeech::Update() {
    const std::optional<State> state = getState ? getState() : std::nullopt;
    if (!state || (dialogTimer += Time::Delta()) <= dialogInterval || showing.IsActive())
        return;
    dialogTimer = 0;
    dialogInterval = Random::Range(2.f, 8.f) + lineSeconds;
    Say(*state);
}

void PetSpeech::Say(State state) {
    const MuseumPetDialogConfig* lines = MuseumStore::I().GetPetDialogConfigByStateID(state);
    if (!lines || lines->text.empty())
        return;
    m_DialogText->SetText(GameUtility::GetText(lines->text[Random::Range(0, static_cast<int>(lines->text.size()))]));
    m_Dialog->SetActive(true);
    m_Dialog->SetScale(0.6f);
    showing = tween::Sequence(this)
                  .Append(tween::Scale(*m_Dialog, 1, popSeconds).SetEase(Ease::OutBack))
                  .Wait(lineSeconds - popSeconds)
                  .OnComplete([this] { CloseDialog(); });
}

void PetSpeech::CloseDialog() {
    showing.Kill();
    m_Dialog->SetActive(false);
}

} // namespace vistrel::museum

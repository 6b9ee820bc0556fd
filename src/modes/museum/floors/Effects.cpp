#include "modes/museum/floors/Effects.h"

#include "engine/skeleton/Skeleton.h"
#include "engine/ui/Label.h"
#include "modes/museum/income/ProfitManager.h"
#include "shell/windows/effects/EffectAnim.h"

namespace vistrel::museum {

void LevelUpEffect::Play(TableType type, int givenLevels) {
    constexpr float lifeSeconds = 2;
    constexpr float numDur = 0.5f;
    constexpr float belowTheSign = 180;
    const bool isFrame = type == TableType::Frame;
    GetNode().SetLocalPosition({});
    Skeleton& animator = *Child<Skeleton>("animator");
    animator.GetNode().SetScale(isFrame ? 1.2f : 1);
    animator.timeScale = ProfitManager::I().BeginEffect();
    animator.Play("effet_lvUp", 1);

    Node& numRect = *Child("numRect");
    numRect.SetActive(false);
    if (givenLevels > 0) {
        numRect.Get<Label>()->SetText(Concat("Lv.+", givenLevels));
        numRect.SetY(0);
        numRect.SetScale(0.5f);
        tween::Sequence(this)
            .Wait(numDur)
            .Call([&numRect] { numRect.SetActive(true); })
            .Append(tween::MoveY(numRect, isFrame ? belowTheSign : 200, numDur).SetEase(Ease::Linear))
            .Join(tween::Scale(numRect, 1, numDur).SetEase(Ease::Linear))
            .Wait(numDur)
            .Call([&numRect] { numRect.SetActive(false); });
    }
    tween::Delay(this, lifeSeconds, [this] { ProfitManager::I().PushLvUpEffect(*this); });
}

void LoadAnim_Skeleton::PlayAnimation(Action onComplete) {
    Skin skin;
    Skeleton* skeleton = skin.Wear(ProfitManager::I().floorArmatures, animationRes, GetNode());
    if (!skeleton)
        return;
    skeleton->Play(animationName, 1);
    skeleton->onComplete.Add(this, [this, skin, onComplete](const std::string& clip) mutable {
        if (clip != animationName)
            return;
        skin.Get()->onComplete.Remove(this);
        skin.Shed();
        Invoke(onComplete);
    });
}

void EventRect::PlayParticle(int type) {
    FountainAnim& anim = *Child<FountainAnim>("anim");
    canShow = type == 1 || type == 2;
    if (canShow)
        anim.Init(type, 11, 50);
    else
        anim.Hide();
}

void EventRect::ShowAnim() {
    FountainAnim& anim = *Child<FountainAnim>("anim");
    anim.Hide();
    if (canShow)
        anim.Show(GetNode().WorldPosition());
}

void PopTip::Show(std::string text, float seconds) {
    constexpr float popSeconds = 0.2f;
    Child<Label>("lockTipText")->SetText(std::move(text));
    SetNodeActive(true);
    GetNode().SetScale(0);
    tipTween.Kill();
    tipTween = tween::Sequence(this)
                   .Append(tween::Scale(GetNode(), 1, popSeconds).SetEase(Ease::OutBack))
                   .Wait(seconds - popSeconds)
                   .OnComplete([this] { Hide(); });
}

void PopTip::Hide() {
    tipTween.Kill();
    SetNodeActive(false);
}

} // namespace vistrel::museum

#include "modes/level/picture/Scanner.h"

#include "core/audio/AudioManager.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "modes/level/picture/PictureView.h"
#include "modes/level/views/SpriteClip.h"
#include "modes/level/views/TargetRings.h"
#include "shell/player/ScanHelper.h"
#include "shell/windows/GameUtility.h"

namespace vistrel {
namespace {

constexpr float darkenSeconds = 0.3f;
constexpr float sweepDownSeconds = 1;
constexpr float revealSeconds = 0.2f; // from one target to the next
constexpr float countSeconds = 4;
constexpr float ringScale = 1.1f;

void Pulse(Node& node, float scale, float seconds, int loops) {
    tween::KillAll(node);
    node.SetScale(1);
    tween::Scale(node, scale, seconds).SetEase(Ease::InOutSine).SetLoops(loops, LoopType::Yoyo);
}

// Lays a node exactly over one that has another parent.
void Cover(Node& copy, const Node& original) {
    const Affine place = copy.Parent()->World().Inverse() * original.World();
    const float scaleX = place.xAxis.Length();
    copy.SetPivot(original.Pivot());
    copy.SetSize(original.Size());
    copy.SetLocalPosition(place.origin);
    copy.SetRotation(Degrees(std::atan2(place.xAxis.y, place.xAxis.x)));
    copy.SetScale({scaleX, scaleX > 0 ? place.Determinant() / scaleX : 0});
}

} // namespace

void Scanner::Wake() {
    m_View = Field<PictureView>("view");
    scanMask = Field<CanvasGroup>("scanMask");
    m_Likenesses = Field("scanLikenesses");
    scanImage = Field("scanImage");
    scanIcon = Field("scanIcon");
    m_ScanCount = Field("scanCount");
    scanGetNumText = Field<Label>("scanGetNumText");
    m_Rings = Field("rings");
}

std::vector<SpriteClip*> Scanner::Unrevealed(const std::vector<SpriteClip*>& targets) const {
    std::vector<SpriteClip*> open;
    for (SpriteClip* target : targets)
        if (!target->completed && !findScanItemDic.contains(target->id))
            open.push_back(target);
    return open;
}

void Scanner::Scan(const std::vector<SpriteClip*>& candidates, Pace pace, Action onEnd) {
    const int available = static_cast<int>(candidates.size());
    const int goal = std::min(ScanHelper::GetScanGoalNum(ScanHelper::GetScanType(available)), available);
    std::vector<Ref<SpriteClip>> chosen;
    for (const int index : GameUtility::GetRandomRangeIndex(0, available, goal)) {
        chosen.emplace_back(candidates[index]);
        findScanItemDic[candidates[index]->id] = nullptr;
    }
    std::ranges::sort(chosen, {}, [](const Ref<SpriteClip>& target) { return target->GetCenterWorldPosition().y; });
    countHiding.Kill();
    sweep.Stop(); // it may still be fading
    Brighten();
    sweep = StartRoutine(Sweep(std::move(chosen), pace, std::move(onEnd)));
}

Routine Scanner::Sweep(std::vector<Ref<SpriteClip>> chosen, Pace pace, Action onEnd) {
    AudioManager::I().PlaySound(AudioName::Scan);
    m_View->GlideTo(1, {}, darkenSeconds);
    scanMask->SetNodeActive(true);
    scanMask->alpha = 0;
    Tween step = tween::Fade(*scanMask, 1, darkenSeconds);
    co_await step;

    scanGetNumText->SetText("0");
    ShowCount(true);
    Pulse(*scanIcon, 1.2f, 0.15f, 8);
    step = MoveBeam(-1, sweepDownSeconds);
    co_await step;

    StartRoutine(Reveal(chosen, pace.firstRevealSeconds));
    step = MoveBeam(1, pace.sweepUpSeconds);
    co_await step;
    Invoke(onEnd);

    step = tween::Fade(*scanMask, 0, darkenSeconds);
    co_await step;
    Brighten();
}

// From beyond one edge of the view to beyond the other, with its glow trailing.
Tween Scanner::MoveBeam(float direction, float seconds) {
    const float reach = m_View->GetNode().Size().y / 2;
    scanImage->SetActive(true);
    scanImage->SetScale({1, -direction});
    scanImage->SetY(-direction * reach);
    const float overrun = direction > 0 ? scanImage->Size().y : 0;
    return tween::MoveY(*scanImage, direction * (reach + overrun), seconds).SetEase(Ease::InOutSine);
}

Routine Scanner::Reveal(std::vector<Ref<SpriteClip>> chosen, float firstSeconds) {
    countHiding = tween::Delay(this, countSeconds, [this] { ShowCount(false); });
    int count = 0;
    for (const Ref<SpriteClip>& target : chosen) {
        co_await Seconds{count == 0 ? firstSeconds : revealSeconds};
        findScanItemDic[target->id] = FindScanItem::Show(*m_Rings, *target, ringScale);
        likenesses.push_back({&m_Likenesses->AddChild("likeness").Add<Image>(), target});
        LateUpdate();
        scanGetNumText->SetText(Concat(++count));
    }
    Pulse(scanGetNumText->GetNode(), 1.3f, 0.3f, 2);
}

void Scanner::LateUpdate() {
    for (const auto& [image, target] : likenesses)
        if (target) {
            image->sprite = target->GetSprite();
            Cover(image->GetNode(), target->GetNode());
        }
}

void Scanner::Brighten() {
    likenesses.clear();
    m_Likenesses->DestroyChildren();
    for (Node* node : {&scanMask->GetNode(), scanImage}) {
        tween::KillAll(*node);
        node->SetActive(false);
    }
}

void Scanner::ShowCount(bool show) {
    scanIcon->SetActive(show);
    m_ScanCount->SetActive(!show);
}

void Scanner::Forget(const SpriteClip& target) {
    if (const auto entry = findScanItemDic.extract(target.id); entry && entry.mapped())
        entry.mapped()->Hide();
}

void Scanner::Clear() {
    StopRoutines();
    Brighten();
    countHiding.Kill();
    ShowCount(false);
    findScanItemDic.clear();
}

} // namespace vistrel

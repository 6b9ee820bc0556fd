#include "modes/maps/findlarge/Decorations.h"

#include "engine/skeleton/Skeleton.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "modes/maps/shell/CommonUtils.h"
#include "shell/hub/facade/BigMapMiddlewareUtil.h"

namespace vistrel::maps {
namespace {

constexpr float Bubble_FadeInDuration = 0.3f;
constexpr float Bubble_FadeOutDuration = 0.18f;
constexpr float Bubble_ScaleDuration = 0.2f;
constexpr float closedCloudX = 300;
constexpr float openCloudX = 1300;

} // namespace

Tween FlyBetween(Node& flier, const Node& from, const Node& to, float seconds) {
    return tween::Value(flier, 0, 1, seconds, [&](float t) {
        flier.SetActive(t < 1);
        flier.SetWorldPosition(Lerp(from.WorldPosition(), to.WorldPosition(), t));
    });
}

void TargetTip::Show(const Camera& mapCamera, Vec2 world, SpritePtr icon, int foundCount, int needCount) {
    IsShow = true;
    camera = mapCamera;
    place = world;
    SetSprite("Icon", std::move(icon));
    SetText("Count", Concat(foundCount, "/", needCount));
    SetChildActive("Count", foundCount < needCount);
    SetChildActive("BG_AllFound", foundCount >= needCount);

    Node& node = GetNode();
    CanvasGroup& group = *node.Get<CanvasGroup>();
    tween::KillAll(node);
    node.SetActive(true);
    node.SetScale(0);
    group.alpha = 0;
    tween::Fade(group, 1, Bubble_FadeInDuration);
    tween::Scale(node, 1, Bubble_ScaleDuration).SetEase(Ease::InSine);
}

void TargetTip::Hide() {
    if (!std::exchange(IsShow, false))
        return;
    tween::KillAll(GetNode());
    tween::Fade(*GetNode().Get<CanvasGroup>(), 0, Bubble_FadeOutDuration).OnComplete([this] {
        SetSprite("Icon", nullptr);
        SetNodeActive(false);
    });
}

void TargetTip::LateUpdate() {
    Node& node = GetNode();
    const Vec2 at = node.Parent()->ToLocal(CommonUtils::BetweenCameras(place, camera.Get(), nullptr));
    const Vec2 reach = (node.Parent()->Size() - node.Size()) / 2;
    node.SetLocalPosition({std::clamp(at.x, -reach.x, reach.x), std::min(at.y, reach.y)});
}

void Yun::Show(Action call) {
    Child<Image>("Bottom")->SetAlpha(0);
    Move(closedCloudX, 1, 0.5f, std::move(call));
}

void Yun::Hide(Action call) {
    Child<Image>("Bottom")->SetAlpha(1);
    Move(openCloudX, 0, 0.6f, [this, call = std::move(call)] {
        SetNodeActive(false);
        Invoke(call);
    });
}

// The clouds fade too, since on a wide screen they never leave it.
void Yun::Move(float cloudX, float alpha, float seconds, Action call) {
    tween::KillAll(this);
    SetNodeActive(true);
    Image& bottom = *Child<Image>("Bottom");
    CanvasGroup& clouds = *Child<CanvasGroup>("Clouds");
    tween::Sequence(this)
        .Append(tween::Fade(bottom, alpha, seconds))
        .Join(tween::MoveX(*Child("Clouds/Left"), -cloudX, seconds))
        .Join(tween::MoveX(*Child("Clouds/Right"), cloudX, seconds))
        .Join(tween::Fade(clouds, alpha, seconds).SetEase(alpha > 0 ? Ease::OutCubic : Ease::InCubic))
        .OnComplete(std::move(call));
}

void Yun::Update() {
    const std::optional<float> progress = BigMapMiddlewareUtil::GetDownloadProgress();
    Child("Download")->SetActive(progress.has_value());
    Child<Image>("Download/Bar/Fill")->fillAmount = progress.value_or(0);
}

void LevelFinishAni::Play(const char* skeleton, const char* animation, bool shown) {
    Skeleton& player = *Child<Skeleton>(skeleton);
    player.SetNodeActive(shown);
    player.Play(animation, 1);
}

void LevelFinishAni::Show(bool flag) {
    SetNodeActive(flag);
    Play("p1", "laba", true);
    Play("p2", "chang", false);
    Play("p3", "caidai", true);
}

void LevelFinishAni::ShowMiniFinsh(bool flag, Action call) {
    SetNodeActive(flag);
    Play("p1", "laba", false);
    Play("p2", "chang", true);
    Play("p3", "caidai", false);
    Skeleton& seal = *Child<Skeleton>("p2");
    seal.onComplete.Clear();
    seal.onComplete.Add(this, [&seal, call = std::move(call)](const std::string&) {
        seal.SetNodeActive(false);
        Invoke(call);
    });
}

} // namespace vistrel::maps

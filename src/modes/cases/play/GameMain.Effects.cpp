#include "modes/cases/play/GameMain.h"

#include "core/base/PlatformUtils.h"
#include "engine/base/Time.h"
#include "engine/draw/Screen.h"
#include "engine/motion/Tween.h"
#include "engine/text/Unicode.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "modes/cases/module/AudioManager.h"
#include "modes/cases/play/DetectiveGame.h"

namespace vistrel::cases {

// The picture is as large as its shape allows on its desk, and takes the title and the story's button along unless
// there is a column for them.
void GameMain::InitPlaySize() {
    aboveBanner->SetInsets({.bottom = PlatformUtils::GetBannerHeight()});
    const Vec2 room = gameMask->Parent()->Size();
    const Vec2 shape = BuildConfig::GAME_VIEW_SIZE;
    gameMask->SetSize(shape * std::max(0.1f, std::min(room.x / shape.x, room.y / shape.y)));
    for (Node* part : {&titleText->GetNode(), storeObj})
        part->SetParent(Screen::I().IsWide() ? *column : *gameMask);
}

void GameMain::HideEffects() {
    for (Node* effect : {handObj, searchAnimObj, doneObj, rightObj, overObj, &circleImg->GetNode()}) {
        tween::KillAll(effect);
        effect->SetActive(false);
    }
}

Routine GameMain::ShowDoubtsContentAnimation(std::string text) {
    const auto length = static_cast<int>(unicode::ToUtf16(text).size());
    const int unitsPerStep = BuildConfig::Data::I().curLang.starts_with("zh") ? 8 : 15;
    contentText->style.size = 55 - 5 * std::min(3, length / unitsPerStep);
    AudioManager::PlaySound(Sounds::text_input_clip);
    const float seconds = std::min(0.1f * length, 2.f);
    const int letters = unicode::CountGraphemes(text);
    for (float elapsed = 0; elapsed < seconds; elapsed += Time::Delta()) {
        const auto typed = static_cast<int>(letters * elapsed / seconds);
        contentText->SetText(text.substr(0, unicode::GraphemeOffset(text, typed)) + "|");
        co_await NextFrame();
    }
    contentText->SetText(std::move(text));
    AudioManager::StopSound();
}

// It stays on its place there when the window gets another size.
void GameMain::PutOnPicture(Node& effect, Vec2 point) {
    const Rect frame = gameMask->WorldBounds();
    const Vec2 offset = point - frame.min;
    const Vec2 share{offset.x / frame.Size().x, offset.y / frame.Size().y};
    effect.SetActive(true);
    effect.SetAnchors(share, share);
    effect.SetPosition({});
}

void GameMain::ShowHand(Vec2 point) {
    PutOnPicture(*handObj, point);
    handObj->SetScale(1);
    tween::Scale(*handObj, 0.8f, 0.3f).SetLoops(Forever, LoopType::Yoyo);
}

Routine GameMain::DrawCircle(Vec2 point) {
    PutOnPicture(circleImg->GetNode(), point);
    circleImg->fillAmount = 0;
    co_await tween::Fill(*circleImg, 1, 0.3f);
}

Routine GameMain::ShowSearchTarget() {
    constexpr float passSeconds = 2;
    Node& bar = *searchAnimObj->Child("anim");
    const float height = searchAnimObj->Size().y;
    searchAnimObj->SetActive(true);
    const auto pass = [&bar, height](float from) {
        tween::KillAll(bar);
        bar.SetScale({1, from});
        bar.SetY(from * height);
        tween::MoveY(bar, -from * height * 2 / 3, passSeconds);
    };
    pass(1);
    co_await Seconds{passSeconds};
    pass(-1);
    co_await Seconds{passSeconds / 2};
    Run(DrawCircle(detectiveGame->GetTargetPos(curDoubts)));
    co_await Seconds{passSeconds / 2};
    searchAnimObj->SetActive(false);
}

Routine GameMain::ShowFindAnimation() {
    CanvasGroup& group = *doneObj->Get<CanvasGroup>();
    Node& glass = *doneObj->Child("Band/anim");
    const float reach = glass.Parent()->Size().x / 3;
    AudioManager::PlaySound(Sounds::right_before_cilp);
    doneObj->SetActive(true);
    group.alpha = 0;
    glass.SetX(-reach);
    co_await tween::Sequence(doneObj)
        .Append(tween::Fade(group, 1, 0.3f))
        .Append(tween::MoveX(glass, reach, 0.4f))
        .Wait(0.4f)
        .Append(tween::Fade(group, 0, 0.2f));
    doneObj->SetActive(false);
}

Routine GameMain::ShowRightAnimation() {
    CanvasGroup& group = *rightObj->Get<CanvasGroup>();
    rightObj->SetActive(true);
    rightObj->SetScale(3);
    group.alpha = 1;
    co_await tween::Sequence(rightObj).Append(tween::Scale(*rightObj, 1, 0.3f)).Insert(1, tween::Fade(group, 0, 0.3f));
    rightObj->SetActive(false);
}

Routine GameMain::ShowOverTextAnimation() {
    AudioManager::PlaySound(Sounds::over_clip);
    overObj->SetActive(true);
    overObj->SetScale(2.5f);
    co_await tween::Scale(*overObj, 1, 0.15f);
    AudioManager::PlaySound(Sounds::douts_finish);
    tween::Scale(*gameMask, 0.9f, 0.1f).SetLoops(2, LoopType::Yoyo);
    co_await Seconds{1};
}

} // namespace vistrel::cases

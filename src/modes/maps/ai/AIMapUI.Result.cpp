// The end of an AI map: its stars land, fly into the bar, and may open a gift.

#include "modes/maps/ai/AIMapUI.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "modes/maps/search/SearchList.h"
#include "modes/maps/shell/SoundEffectDef.h"
#include "shell/windows/UnaskedQueue.h"

namespace vistrel::maps {
namespace {

constexpr float dur_scale = 0.5f;
constexpr float dur_fade = 0.5f;
constexpr float dur_heartMove = 0.5f;
constexpr float dur_starMove = 0.8f;
constexpr float dur_progressFill = 1;
constexpr float scaleDur = 0.2f;
constexpr float glowSeconds = 0.25f;
constexpr float jolt = 0.15f;

struct RewardLook {
    const char* sprite;
    const char* nameKey;
};
constexpr RewardLook rewardLooks[] = {
    {"ui/magnifier", "AI_reward_1"}, {"ui/scanner", "AI_reward_3"}, {"ui/timer", "AI_reward_2"}};

std::string StarName(int number) {
    return Concat("star", number);
}

// To that scale and back.
Tween Jolt(Node& node, Vec2 scale) {
    return tween::Sequence(node).Append(tween::Scale(node, scale, jolt)).Append(tween::Scale(node, 1, jolt));
}

} // namespace

void AIMapUI::FadeIn(std::string_view childName, float seconds) {
    CanvasGroup& group = Require(childName).GetOrAdd<CanvasGroup>();
    group.SetNodeActive(true);
    group.alpha = 0;
    tween::Fade(group, 1, seconds);
}

void AIMapUI::PopIn(std::string_view childName) {
    Node& node = Require(childName);
    node.SetActive(true);
    node.SetScale(0);
    tween::Scale(node, 1, dur_scale).SetEase(Ease::OutBack);
}

void AIMapUI::ShowStarProgress(int spendable, int cost, float fillSeconds) {
    SetText("txt_level", Format("{0}/{1}", spendable, cost));
    tween::Fill(Require<Image>("progress_img"), Clamp01(ShareOf(spendable, cost)), fillSeconds);
}

Routine AIMapUI::Celebrate() {
    ShowLayer_({Layer::BeforeFinish});
    Skeleton* const poppers[] = {&Require<Skeleton>("p2_l"), &Require<Skeleton>("p2_r")};
    for (Skeleton* popper : poppers) {
        popper->color = Color::White();
        popper->Reset();
        popper->Play("chang", 1);
    }
    co_await Seconds{0.7};
    Mode().OnLevelFinish();
    co_await Seconds{0.6};
    for (Skeleton* popper : poppers)
        tween::Fade(*popper, 0, dur_fade);
}

void AIMapUI::ShowLevelFinish(const AIMapWin& win) {
    ShowLayer_({Layer::LevelFinish, Layer::BeforeFinish, Layer::Mask});
    StartRoutine(OnNextShow(win));
}

Routine AIMapUI::OnNextShow(AIMapWin win) {
    AppStart::I().PlayEffectAudio(SoundEffectDef::Eff_LevelFinish);
    for (const char* name : {"img_heart1", "btn_continue", "btn_nextClose"})
        SetChildActive(name, false);
    for (int i = 1; i <= AIMapJson::mostStars; ++i) {
        SetChildActive(StarName(i), i <= win.stars - win.gain);
        SetChildActive(StarName(i) + "_shadow", false);
    }
    PopIn("img_titlebg");
    PopIn("ani_claw");
    Require<Skeleton>("ani_claw").Play("idle", Skeleton::forEver);
    FadeIn("progress_di", dur_scale);
    ShowStarProgress(win.banked - win.gain, win.giftCost, 0);

    if (win.gain > 0) {
        co_await Seconds{dur_scale};
        co_await FlyHeart("img_heart1", "img_titlebg", dur_heartMove / 2, dur_heartMove / 2);
        co_await LandStars(win.stars, win.gain);
        co_await Seconds{0.4};
        co_await BankStars(win);
    }
    if (win.gift) {
        co_await Seconds{dur_progressFill};
        co_await OpenGift(*win.gift);
    }
    FadeIn("btn_continue", 0.2f);
    co_await Seconds{0.3};
    FadeIn("btn_nextClose", 0.3f);
    UnaskedQueue::I().OnResult(Require("btn_nextClose"));
}

Routine AIMapUI::LandStars(int stars, int gain) {
    for (int i = stars - gain + 1; i <= stars; ++i) {
        Image& star = Require<Image>(StarName(i));
        star.SetNodeActive(true);
        star.SetAlpha(0.25f);
        star.GetNode().SetScale(2);
        tween::Fade(star, 1, scaleDur);
        co_await tween::Scale(star.GetNode(), 1, scaleDur);

        Image& glow = Require<Image>(StarName(i) + "_shadow");
        glow.SetNodeActive(true);
        glow.SetAlpha(1);
        glow.GetNode().SetScale(1);
        tween::Scale(glow.GetNode(), 1.4f, glowSeconds).SetEase(Ease::OutCubic);
        tween::Fade(glow, 0, glowSeconds).SetEase(Ease::InQuart);
        Jolt(Require("img_titlebg"), {0.88f, 0.88f});
        if (i < stars)
            co_await Seconds{glowSeconds};
    }
}

Routine AIMapUI::BankStars(AIMapWin win) {
    Node& bank = Require("star_");
    for (int i = win.stars - win.gain + 1; i <= win.stars; ++i) {
        Node& flier = Require(Concat("star_", i));
        flier.SetActive(true);
        flier.SetScale(2);
        flier.SetWorldPosition(Require(StarName(i)).WorldPosition());
        tween::Scale(flier, 1, dur_starMove);
        tween::MoveWorld(flier, bank.WorldPosition(), dur_starMove).OnComplete([&flier] { flier.SetActive(false); });
    }
    co_await Seconds{dur_starMove};
    Jolt(bank, {1.21f, 1.21f});
    ShowStarProgress(win.banked, win.giftCost, dur_progressFill);
    AppStart::I().PlayEffectAudio(SoundEffectDef::Eff_AI_Progress);
}

Routine AIMapUI::OpenGift(AIGiftRewardData gift) {
    ShowLayer_({Layer::GetReward, Layer::LevelFinish, Layer::Mask});
    for (const char* name : {"ani_claw", "p_getItem", "txt_claimTitle", "btn_claim", "txt_spName"})
        SetChildActive(name, false);
    Skeleton& box = Require<Skeleton>("ani_box");
    box.SetNodeActive(true);
    box.Reset();
    box.Play("dakai", 1);
    AppStart::I().PlayEffectAudio(SoundEffectDef::Eff_AI_Box);
    co_await Seconds{0.9};

    OnShowReward(gift);
    ShowStarProgress((*Mode().MapSave)->CurStarCount, Mode().GetGiftRequireStar(), 0.3f);
    for (const char* name : {"txt_claimTitle", "btn_claim", "txt_spName"})
        FadeIn(name, dur_fade);
    co_await Seconds{0.2};
    box.SetNodeActive(false);
    co_await Seconds{0.8};
}

void AIMapUI::OnShowReward(const AIGiftRewardData& gift) {
    const bool isKnown = gift.RewardType >= 0 && gift.RewardType < std::ssize(rewardLooks);
    const RewardLook look = isKnown ? rewardLooks[gift.RewardType] : RewardLook{"", ""};
    SetChildActive("p_getItem", true);
    SetText("txt_spName", Format("{0} X {1}", AppStart::GetI18nContent(look.nameKey), gift.RewardCount));
    Image& item = Require<Image>("img_getitem");
    item.SetNodeActive(isKnown);
    item.sprite = Sprite::Load(look.sprite);
    item.GetNode().SetScale(0);
    tween::Scale(item.GetNode(), 1, 0.3f).SetDelay(0.2f);
}

void AIMapUI::OnClaim() {
    ShowLayer_({Layer::LevelFinish, Layer::Mask});
    PopIn("ani_claw");
}

} // namespace vistrel::maps

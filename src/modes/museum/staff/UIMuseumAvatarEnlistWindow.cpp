#include "modes/museum/staff/UIMuseumAvatarEnlistWindow.h"

#include "core/audio/AudioManager.h"
#include "core/audio/AudioName.h"
#include "engine/skeleton/Skeleton.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "modes/museum/MuseumCommon.h"
#include "modes/museum/income/ProfitManager.h"
#include "modes/museum/staff/AvatarResources.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"

namespace vistrel::museum {
namespace {

constexpr float flashSeconds = 0.6f;
constexpr float figureScale = 2.8f;

} // namespace

WindowContext UIMuseumAvatarEnlistWindow::SampleContext() {
    MuseumCommon::ReadTablesIfMissing();
    return AvatarEnlistContextData{.avatar = AvatarResources::OfQuality(MuseumAvatarQuality::epic).at(0)};
}

void UIMuseumAvatarEnlistWindow::InitWindowOnAwake() {
    contentRect = Child("contentRect");
    armatureHolder = Field("Armature");
    mask = Child<Image>("mask");
    okBtn = OnClick("okBtn", [this] { CloseWindow(); });
}

void UIMuseumAvatarEnlistWindow::ShowWindow(const WindowContext& context) {
    UIWindowBase::ShowWindow(context);
    data = context.Get<AvatarEnlistContextData>();
    ProfitManager::I().HoldBack(this, data.coins.value_or(0));
    Paint(data.avatar.quality);
    RefreshText();
    if (Skeleton* skeleton =
            figure.Wear(ProfitManager::I().avatarArmatures, data.avatar.animatorKey, *armatureHolder, figureScale))
        skeleton->StopAt("idle", 0);
    contentRect->SetActive(false);
    tween::Fade(*mask, 1, flashSeconds).SetEase(Ease::Flash).OnComplete([this] { ShowPanel(); });
}

void UIMuseumAvatarEnlistWindow::Paint(MuseumAvatarQuality quality) {
    struct Colors {
        const char *wallTop, *wallFoot, *floorTop, *floorFoot, *spotLight, *plat;
    };
    constexpr std::array<Colors, 3> byQuality{{{"#12402E", "#3E9A5C", "#2A7448", "#123524", "#EAFFC8", "#A8E890"},
                                               {"#12305C", "#3C8FD0", "#28659F", "#10274A", "#D8F4FF", "#9CD8FA"},
                                               {"#5A1E2C", "#E07A30", "#A84E26", "#481A22", "#FFF0B8", "#FFD070"}}};
    const Colors& colors = byQuality.at(static_cast<size_t>(quality));
    const auto shade = [](Image& image, const char* top, const char* foot) {
        image.gradientTop = *Color::Parse(top);
        image.gradientBottom = *Color::Parse(foot);
    };
    shade(*Field<Image>("wall"), colors.wallTop, colors.wallFoot);
    shade(*Field<Image>("bot"), colors.floorTop, colors.floorFoot);
    Field<Image>("spotLight")->color = *Color::Parse(colors.spotLight);
    Field<Image>("plat")->color = *Color::Parse(colors.plat);
}

void UIMuseumAvatarEnlistWindow::RefreshText() {
    const int level = data.formerLevel + 1;
    const std::string kind = GameUtility::GetText(AvatarResources::QualityKey("Avatar_list_", data.avatar.quality));
    Field<Label>("titleText")
        ->SetText(level > 1 ? GameUtility::GetText("Avatar_levelup")
                            : GameUtility::GetFormattedText("Avatar_getavatar", kind));
    Field<Label>("nameText")->SetText(Format("{0} (+{1})", GameUtility::GetText(data.avatar.nameKey), level));
    Node& list = *Field("list");
    if (!data.coins)
        return AvatarResources::ShowSlots(list, AvatarResources::DescribeSlots(data.avatar.ID, level));
    list.Child<Label>("overFlow/gold/goldText")->SetText(Format("x{0}", data.coins->ToString()));
}

void UIMuseumAvatarEnlistWindow::ShowPanel() {
    constexpr float delay = 0.3f;
    constexpr float away = 500;
    constexpr float btnOffY = 81;
    constexpr Vec2 scaleTar{1.2f, 0.8f};
    Invoke(data.bookPanelCloseCall, false);
    AudioManager::I().PlaySound(AudioName::museum_enlist);
    Invoke(std::exchange(data.callBack, {}));
    contentRect->SetActive(true);

    const auto comeFrom = [](Node& node, float offset, float seconds) {
        const float restY = node.Position().y;
        node.SetY(restY + offset);
        return tween::MoveY(node, restY, seconds).SetEase(Ease::Flash);
    };
    tween::Sequence(this)
        .Wait(delay)
        .Append(comeFrom(*armatureHolder, away, 0.25f))
        .Join(tween::Fade(*mask, 0, 0.15f).SetEase(Ease::Flash))
        .Join(comeFrom(*Field("content"), -away, 0.15f))
        .Join(comeFrom(okBtn->GetNode(), -btnOffY, 0.25f).SetEase(Ease::InSine))
        .Append(tween::Scale(*armatureHolder, scaleTar, 0.1f).SetLoops(2, LoopType::Yoyo))
        .OnComplete([this] {
            mask->SetNodeActive(false);
            figure.Play("idle");
        });
}

// However it goes, the book is given back.
void UIMuseumAvatarEnlistWindow::BeforeDestroyWindow() {
    Invoke(data.callBack);
    Invoke(data.bookPanelCloseCall, true);
    figure.Shed();
    ProfitManager::I().HoldBack(this, 0);
    if (data.coins)
        ProfitManager::I().ShowerCoins(*data.coins);
}

} // namespace vistrel::museum

template vistrel::WindowClass vistrel::ClassOf<vistrel::museum::UIMuseumAvatarEnlistWindow>();

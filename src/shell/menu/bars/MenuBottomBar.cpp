#include "shell/menu/bars/MenuBottomBar.h"

#include "core/base/ABTests.h"
#include "core/base/KeyValueUtils.h"
#include "core/config/PetMoodHelper.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "shell/player/AcquirePicHelper.h"

namespace vistrel {
namespace {

struct Mode {
    ModeFamily family;
    std::string_view button;
    std::string_view redDotEvent;
};

constexpr Mode modes[] = {
    {ModeFamily::Decode, "decode", RedDotHelper::DecodeRect},
    {ModeFamily::Detective, "detective"},
    {ModeFamily::Museum, "museum", RedDotHelper::MuseumRect},
    {ModeFamily::Find, "findmode", RedDotHelper::FindItemRect},
    {ModeFamily::Challenge, "challenge", RedDotHelper::ChallengeRect},
};

constexpr float lockedAlpha = 0.8f;
constexpr float selectedLift = 12;
constexpr float selectedScale = 1.12f;
constexpr float selectSeconds = 0.25f;

bool IsUnvisited(int panelID, std::string_view key) {
    return MenuPanels::IsOpen(panelID) && !KeyValueUtils::HasKey(key);
}

bool IsUnvisited(int panelID) {
    return IsUnvisited(panelID, MenuPanels::Find(panelID)->visitedKey);
}

bool HasNews(ModeFamily family) {
    switch (family) {
    case ModeFamily::Decode:
        return IsUnvisited(PanelID::Decode) ||
               AcquirePicHelper::HasTargetAcquireStateDecodeLevel(AcquireState::TimeComplete);
    case ModeFamily::Museum:
        return IsUnvisited(PanelID::Museum, "FirstEnterMuseumFlag");
    case ModeFamily::Find:
        return AcquirePicHelper::AreFindHidePicturesShown() &&
               AcquirePicHelper::HasTargetAcquireStateFindHideLevel(AcquireState::TimeComplete);
    case ModeFamily::Challenge:
        return IsUnvisited(PanelID::Challenge);
    case ModeFamily::Detective:
        break;
    }
    return false;
}

} // namespace

void MenuBottomBar::Wake() {
    for (const Mode& mode : modes) {
        Button* button = Child<Button>(mode.button);
        button->onClick.Add(this, [this, family = mode.family] { onChosen.Emit(family); });
        buttons.push_back(&button->GetNode());
    }
    RefreshModeSequence();

    m_HintShelf = Child("HintShelf");
    m_RightTipDialog = Child("findmode/Hint");
    m_RightTipDialog->Get<Button>()->onClick.Add(this, [this] { onChosen.Emit(ModeFamily::Find); });
    EventRegister::MMEventStartListening<RedDotHelper::RedDotEvent>(this);
    EventRegister::MMEventStartListening<PetMoodEmptyEvent>(this);
}

void MenuBottomBar::RefreshModeSequence() {
    constexpr float overhang = 60; // hides the round corner of the tab at the screen's edge
    std::vector<Node*> order = buttons;
    if (!ABTest_007::FromDecodeStart())
        std::swap(order[static_cast<int>(ModeFamily::Decode)], order[static_cast<int>(ModeFamily::Find)]);
    const float share = 1.f / order.size();
    for (size_t place = 0; place < order.size(); ++place) {
        order[place]->SetAnchors({share * place, 0}, {share * (place + 1), 1});
        Node& tab = *order[place]->Child("Selected");
        Insets insets = tab.GetInsets();
        insets.left = place == 0 ? -overhang : 0;
        insets.right = place + 1 == order.size() ? -overhang : 0;
        tab.SetInsets(insets);
    }
}

void MenuBottomBar::Select(ModeFamily family) {
    selectedFamily = family;
    for (const Mode& mode : modes) {
        const Node& button = ButtonOf(mode.family);
        const bool selected = mode.family == family;
        button.Child("Selected")->SetActive(selected);
        button.Child<Label>("Text")->color = selected ? defaultTextColor : *Color::Parse("cream");

        Node& icon = *button.Child("Image");
        tween::KillAll(icon);
        tween::Scale(icon, selected ? selectedScale : 1, selectSeconds).SetEase(Ease::OutBack);
        tween::MoveY(icon, selected ? selectedLift : 0, selectSeconds).SetEase(Ease::OutBack);
    }
}

void MenuBottomBar::RefreshLocks() {
    for (const Mode& mode : modes) {
        const Node& button = ButtonOf(mode.family);
        const bool locked = !MenuPanels::IsOpen(mode.family);
        button.Child("LockIcon")->SetActive(locked);
        button.Child<Image>("Image")->SetAlpha(locked ? lockedAlpha : 1);
        button.Child<Image>("Image")->grey = locked && mode.family == ModeFamily::Find;
        // The museum's may be a pet's call, which a change of panel must not silence.
        if (mode.family != ModeFamily::Museum)
            RefreshRedDot(mode.family);
    }
}

void MenuBottomBar::ShowFindModeHint(bool show) {
    m_HintShelf->SetActive(show);
    m_RightTipDialog->SetActive(show);
}

float MenuBottomBar::FindModeHintHeight() const {
    return m_HintShelf->IsActiveSelf() ? m_HintShelf->Position().y + m_HintShelf->Size().y : 0;
}

void MenuBottomBar::RefreshRedDot(ModeFamily family) {
    ButtonOf(family).Child("RedDot")->SetActive(HasNews(family));
}

void MenuBottomBar::OnMMEvent(const RedDotHelper::RedDotEvent& event) {
    for (const Mode& mode : modes)
        if (event.RedDotType == mode.redDotEvent || event.RedDotType == RedDotHelper::Menu)
            RefreshRedDot(mode.family);
}

void MenuBottomBar::OnMMEvent(const PetMoodEmptyEvent&) {
    if (selectedFamily != ModeFamily::Museum && MenuPanels::IsOpen(ModeFamily::Museum))
        ButtonOf(ModeFamily::Museum).Child("RedDot")->SetActive(true);
}

} // namespace vistrel

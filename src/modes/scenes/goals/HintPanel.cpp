#include "modes/scenes/goals/HintPanel.h"

#include "core/base/Search.h"
#include "core/content/LevelRecords.h"
#include "engine/base/Time.h"
#include "engine/draw/Screen.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Label.h"
#include "shell/windows/GameUtility.h"

namespace vistrel::scenes {
namespace {

constexpr float openSeconds = 0.2f;
constexpr float textMargin = 3;
constexpr float bgAddtionHeight = 140;
constexpr float leastAdditionHeight = 64;
constexpr float gapToGoals = 20;
constexpr float leastRoomInColumn = 300; // below goals that scroll
constexpr float screenMargin = 30;
constexpr float pointerMargin = 80; // keeps it off the round corners
constexpr float secondsBetweenHops = 3;

} // namespace

std::string GetTipsStrByTag(const TipClause* tips, std::string_view tag) {
    const TipClip* tip = tips ? FindRow(tips->contexts, &TipClip::name, tag) : nullptr;
    return tip ? GameUtility::GetArabicText(tip->context) : "No Language Configuration";
}

void HintPanel::Wake() {
    tipscg = &GetNode().GetOrAdd<CanvasGroup>();
    tipsText = Child<Label>("Text");
    resetText = Child<Label>("resetText");
    getTipBtn = Child("getBtn");
    resetBtn = Child("resetBtn");
    m_FeedBackBtn = Child("feedBackBtn");
    m_FeedBackImg = Child("feedBackBtn/Image");
    m_Pointer = Child("PointerDown");
    m_Selected = Child("Selected");
}

void HintPanel::ShowTips(const Node& entry, std::optional<std::string> hint, bool forbidden) {
    SetNodeActive(true);
    feedBtnTween.Complete();
    pointedAt = entry;
    PointAt(entry);

    const bool showsHint = hint && !forbidden;
    tipsText->SetNodeActive(showsHint);
    resetText->SetNodeActive(!showsHint);
    Label& shown = showsHint ? *tipsText : *resetText;
    shown.SetText(showsHint ? *hint : GameUtility::GetText(forbidden ? "Operationfailed" : "NoHint"));
    FitText();

    getTipBtn->SetActive(!hint && !forbidden);
    resetBtn->SetActive(forbidden);
    m_FeedBackBtn->SetActive(showsHint);

    GetNode().SetScale(0);
    tipscg->alpha = 0;
    Animate(1);
}

void HintPanel::FitText() {
    Label& shown = tipsText->GetNode().IsActiveSelf() ? *tipsText : *resetText;
    fittedWidth = GetNode().Size().x;
    float textHeight = shown.PreferredHeight() + textMargin;
    float height = textHeight + bgAddtionHeight;
    // In a column, a long hint first fills the bubble and then shrinks, rather than cover a goal.
    if (Screen::I().IsWide()) {
        height = std::min(height, RoomInColumn());
        textHeight = std::min(textHeight, height - leastAdditionHeight);
    }
    shown.GetNode().SetHeight(textHeight);
    GetNode().SetHeight(height);
}

float HintPanel::RoomInColumn() const {
    if (!pointedAt)
        return leastRoomInColumn;
    float lowest = pointedAt->WorldBounds().min.y;
    for (const std::unique_ptr<Node>& goal : pointedAt->Parent()->Children())
        lowest = std::min(lowest, goal->WorldBounds().min.y);
    const float top = GetNode().Parent()->ToLocal({0, lowest}).y - gapToGoals;
    return std::max(top - GetNode().LocalPosition().y, leastRoomInColumn);
}

void HintPanel::CloseTips() {
    if (!tipsActive || forbidClose)
        return;
    Animate(0);
    seq.OnComplete([this] { SetNodeActive(false); });
}

void HintPanel::Reset() {
    seq.Kill();
    tipsActive = forbidClose = false;
    SetNodeActive(false);
}

void HintPanel::Animate(float target) {
    tipsActive = tipscg->interactable = tipscg->blocksTaps = target > 0;
    tipShowDuration = 0;
    seq.Kill();
    seq = tween::Sequence(this)
              .Append(tween::Scale(GetNode(), target, openSeconds))
              .Join(tween::Fade(*tipscg, target, openSeconds));
}

void HintPanel::Update() {
    if (GetNode().Size().x != fittedWidth)
        FitText();
    if (pointedAt)
        PointAt(*pointedAt);
    if (!tipsActive || !m_FeedBackBtn->IsActiveSelf() || feedBtnTween.IsActive())
        return;
    tipShowDuration += Time::Delta();
    if (tipShowDuration <= secondsBetweenHops)
        return;
    tipShowDuration = 0;
    feedBtnTween = Hop(this, *m_FeedBackImg);
}

// Upright, the bubble points at the entry. In a column it lies below all of them, and a frame marks this one.
void HintPanel::PointAt(const Node& entry) {
    const Node& parent = *GetNode().Parent();
    const Rect place = entry.WorldBounds();
    const Vec2 middle = parent.ToLocal(place.Center());
    const float half = GetNode().Size().x / 2;
    const float room = std::max(0.f, parent.Size().x / 2 - half - screenMargin);
    GetNode().SetX(std::clamp(middle.x, -room, room));
    m_Pointer->SetActive(!Screen::I().IsWide());
    m_Pointer->SetX(std::clamp(middle.x - GetNode().Position().x, pointerMargin - half, half - pointerMargin));
    m_Selected->SetActive(Screen::I().IsWide());
    m_Selected->SetPosition(middle - parent.ToLocal(GetNode().WorldPosition()));
    m_Selected->SetSize(parent.ToLocal(place.max) - parent.ToLocal(place.min));
}

Tween Hop(Owner owner, Node& image) {
    return tween::Sequence(owner)
        .Append(tween::ScaleY(image, 0.6f, 0.2f))
        .Join(tween::MoveY(image, -20, 0.2f))
        .Append(tween::MoveY(image, 35, 0.3f).SetEase(Ease::OutCubic))
        .Join(tween::ScaleY(image, 1, 0.2f))
        .Append(tween::MoveY(image, 0, 0.3f).SetEase(Ease::InCubic))
        .Append(tween::MoveY(image, 20, 0.3f).SetEase(Ease::OutCubic))
        .Append(tween::MoveY(image, 0, 0.3f).SetEase(Ease::InCubic));
}

const std::string& HintPanel::HintText() const {
    return tipsText->Text();
}

// Spares: nothing in the game calls these.
void HintPanel::settext() {
    const std::string space = "\u3000";
    std::string indented = space + space;
    for (const char letter : HintText())
        indented += letter == ' ' ? space : letter == '\n' ? letter + space + space : std::string(1, letter);
    tipsText->SetText(std::move(indented));
}

} // namespace vistrel::scenes

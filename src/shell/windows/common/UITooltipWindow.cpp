#include "engine/draw/Screen.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/UIWindowBase.h"
#include "shell/windows/contexts/CommonContexts.h"

namespace vistrel {
namespace {

constexpr float maxTextWidth = 780;
constexpr float maxWidthBeside = 540;  // between the buttons at both ends of a bar
constexpr Vec2 roomInColumn{340, 220}; // for the bubble between those at the foot of a wide window's column
constexpr float minBubbleWidth = 240;
constexpr Insets textPadding{48, 30, 48, 38};
constexpr float goMarkRoom = 84;
constexpr float screenMargin = 24;
constexpr float pointerLength = 36;
constexpr float pointerCornerGap = 76; // keeps it off the bubble's round corners
constexpr float popFromScale = 0.7f;
constexpr float popSeconds = 0.25f;
constexpr float fadeSeconds = 0.15f;

// Unlike std::clamp, it copes with a range that is too small.
float KeepWithin(float value, float min, float max) {
    return std::max(min, std::min(value, max));
}

} // namespace

// A bubble with a short text that goes away by itself. It never stops the game, and takes a tap only when it leads
// somewhere.
class UITooltipWindow : public UIWindowBase {
public:
    static WindowContext SampleContext() { return TooltipContextData{.context = GameUtility::GetText("AdsNotReady")}; }

    void ShowWindow(const WindowContext& context) override;
    void UpdataWindow(const WindowContext& context) override;
    void HideWindow(Action onComplete) override;
    void HideWindowDirectly() override;

private:
    WindowTraits InitWindowCoreData() const override {
        return {.sortID = 2200, .windowData = {.navigationMode = IgnoreNavigation, .isNotice = true}};
    }
    void InitWindowOnAwake() override;
    bool KeepWhenHidden() const override { return true; }

    void FitBubble();
    void FitBubble(float widestText);
    void PlaceBubble();
    void OnGo();

    Node* m_Bubble = nullptr;
    CanvasGroup* m_Group = nullptr;
    Label* m_Text = nullptr;
    Node* m_Go = nullptr;
    Node* m_PointerUp = nullptr;
    Node* m_PointerDown = nullptr;
    Node* m_PointerSide = nullptr;
    TooltipContextData tip;
    bool fitsInColumn = false;
    Ref<UIWindowBase> shownOver;
    Tween animation;
};

void UITooltipWindow::InitWindowOnAwake() {
    m_Bubble = Child("Bubble");
    m_Group = Child<CanvasGroup>("Bubble");
    m_Text = Child<Label>("Bubble/Text");
    m_Go = Child("Bubble/Go");
    m_PointerUp = Child("Bubble/PointerUp");
    m_PointerDown = Child("Bubble/PointerDown");
    m_PointerSide = Child("Bubble/PointerSide");
    Child<Button>("Bubble")->onClick.Add(this, [this] { OnGo(); });
    // One that leads somewhere must not take the taps of a window that opens under it.
    UICenterMasterManager::I().onFrontChanged.Add(this, [this] {
        if (tip.gotoAction && UICenterMasterManager::I().FrontWindow() != shownOver)
            UICenterMasterManager::I().CloseTootip();
    });
}

void UITooltipWindow::ShowWindow(const WindowContext& context) {
    UIWindowBase::ShowWindow(context);
    UpdataWindow(context);
}

void UITooltipWindow::UpdataWindow(const WindowContext& context) {
    tip = context.Get<TooltipContextData>();
    shownOver = UICenterMasterManager::I().FrontWindow();
    m_Text->SetText(tip.context);
    m_Go->SetActive(tip.gotoAction != nullptr);
    m_Group->blocksTaps = tip.gotoAction != nullptr;
    FitBubble();
    PlaceBubble();

    animation.Kill();
    m_Group->alpha = 0;
    m_Bubble->SetScale(popFromScale);
    animation = tween::Sequence(this)
                    .Append(tween::Scale(*m_Bubble, 1, popSeconds).SetEase(Ease::OutBack))
                    .Join(tween::Fade(*m_Group, 1, fadeSeconds))
                    .Wait(std::max(tip.duration - popSeconds, 0.f))
                    .SetUnscaled()
                    .OnComplete([this] { CloseWindow(); });
}

void UITooltipWindow::HideWindow(Action onComplete) {
    animation.Kill();
    tip.gotoAction = nullptr;
    m_Group->blocksTaps = false;
    animation = tween::Fade(*m_Group, 0, fadeSeconds).SetUnscaled().OnComplete([this, onComplete] {
        UIWindowBase::HideWindow(onComplete);
    });
}

void UITooltipWindow::HideWindowDirectly() {
    animation.Kill();
    tip.gotoAction = nullptr;
    UIWindowBase::HideWindowDirectly();
}

void UITooltipWindow::OnGo() {
    const Action action = tip.gotoAction;
    CloseWindow();
    Invoke(action);
}

void UITooltipWindow::FitBubble() {
    const bool isWide = Screen::I().IsWide();
    fitsInColumn = false;
    const bool isAtFoot = tip.targetTf && tip.targetTf->WorldBounds().Center().y < GetNode().WorldBounds().Center().y;
    if (tip.beside && isWide && isAtFoot) {
        FitBubble(roomInColumn.x - textPadding.left - textPadding.right);
        fitsInColumn = m_Bubble->Size().x <= roomInColumn.x && m_Bubble->Size().y <= roomInColumn.y;
    }
    if (!fitsInColumn)
        FitBubble(tip.beside && !isWide ? maxWidthBeside : maxTextWidth);
}

void UITooltipWindow::FitBubble(float widestText) {
    Insets padding = textPadding;
    if (tip.gotoAction)
        padding.right += goMarkRoom;
    m_Text->GetNode().SetInsets(padding);
    const auto makeRoomFor = [&](float textWidth) {
        m_Bubble->SetWidth(std::max(std::ceil(textWidth) + 1 + padding.left + padding.right, minBubbleWidth));
        m_Bubble->SetHeight(std::ceil(m_Text->PreferredHeight()) + 1 + padding.top + padding.bottom);
    };
    makeRoomFor(std::min(m_Text->PreferredWidth(), widestText));
    // Wrapped lines are evened out, which leaves them shorter than the room that they had.
    makeRoomFor(m_Text->Layout().Bounds().Size().x);
}

// A pointing bubble stands above its target, or below it when there is no room, or beside it within a bar. The window's
// own node is the safe area.
void UITooltipWindow::PlaceBubble() {
    const Vec2 half = m_Bubble->Size() / 2;
    const Vec2 reach = half + Vec2{screenMargin, screenMargin};
    const Rect area = GetNode().LocalRect();
    const Rect allowed{area.min + reach, area.max - reach};
    const Rect target = tip.targetTf ? GetNode().World().Inverse().Bounds(tip.targetTf->WorldBounds())
                                     : Rect::Around(area.Center(), {});

    const float side = target.Center().x > area.Center().x ? 1 : -1; // where the target is, from the bubble
    const float aboveY = target.max.y + pointerLength + half.y;
    const bool above = aboveY <= allowed.max.y;
    const bool beside = fitsInColumn || (tip.beside && !above);
    const bool points = tip.targetTf && tip.type == TooltipContextData::pointing && !beside;
    Vec2 center = target.Center();
    if (points)
        center.y = above ? aboveY : target.min.y - pointerLength - half.y;
    if (beside)
        center.x -= side * (target.Size().x / 2 + pointerLength + half.x);
    center = {KeepWithin(center.x, allowed.min.x, allowed.max.x), KeepWithin(center.y, allowed.min.y, allowed.max.y)};
    m_Bubble->SetLocalPosition(center);

    const float pointerX =
        KeepWithin(target.Center().x - center.x, pointerCornerGap - half.x, half.x - pointerCornerGap);
    m_PointerDown->SetActive(points && above);
    m_PointerUp->SetActive(points && !above);
    m_PointerDown->SetX(pointerX);
    m_PointerUp->SetX(pointerX);
    m_PointerSide->SetActive(beside);
    m_PointerSide->SetX(side * half.x);
}

template WindowClass ClassOf<UITooltipWindow>();

} // namespace vistrel

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "shell/player/PropsHelper.h"
#include "shell/shop/PropViews.h"
#include "shell/shop/RewardContexts.h"
#include "shell/shop/acquire/AcquireWindow.h"
#include "shell/windows/ClassOf.h"

namespace vistrel {
namespace {

constexpr size_t rowCount = 3;
// For one, two and three rows.
constexpr Vec2 positions[rowCount][rowCount] = {{{0, 0}}, {{-120, 0}, {120, 0}}, {{-140, -38}, {140, -38}, {0, 200}}};

// One fragment, with a bar that moves from its old count to its new one.
class TaskFragmentItem {
public:
    explicit TaskFragmentItem(Node& row)
        : root(&row), m_RewardIcon(row.Child<Image>("Icon")), m_ProcessFill(row.Child<Image>("Bar/Fill")),
          m_ProcessText(row.Child<Label>("Bar/Text")), m_Fragment(row.Child("Fragment")) {}

    void Show(const TaskFragment& fragment, Vec2 position) const;
    void Hide() const { root->SetActive(false); }

private:
    static constexpr float FillMaxLength = 182;
    static constexpr float barDelay = 0.8f;
    static constexpr float barSeconds = 0.5f;

    Node* root;
    Image* m_RewardIcon;
    Image* m_ProcessFill;
    Label* m_ProcessText;
    Node* m_Fragment;
};

void TaskFragmentItem::Show(const TaskFragment& fragment, Vec2 position) const {
    const PropConfig& prop = fragment.TargetProp;
    root->SetActive(true);
    root->SetPosition(position);
    m_RewardIcon->sprite = PropViews::Icon(prop.id);
    m_ProcessText->SetText(Format("{0}/{1}", fragment.CurrentCount, prop.composeNum));
    m_Fragment->SetActive(prop.isPiece);

    // Beyond a full set, the bar shows what is missing to the next.
    const auto refreshProcess = [fill = m_ProcessFill](float sets) {
        fill->fillAmount = PropViews::BarFill(sets > 1 ? std::ceil(sets) - sets : sets, FillMaxLength);
    };
    const float composeNum = std::max(1, prop.composeNum);
    const float from = std::min(fragment.LastCount / composeNum, 1.f);
    refreshProcess(from);
    tween::KillAll(root);
    tween::Value(root, from, fragment.CurrentCount / composeNum, barSeconds, refreshProcess)
        .SetDelay(barDelay)
        .SetEase(Ease::OutSine);
}

} // namespace

// Shows up to three kinds of fragments side by side.
class UIAcquireTaskFragmentWindow : public AcquireWindow {
public:
    static WindowContext SampleContext();

    void ShowWindow(const WindowContext& context) override;

private:
    void InitWindowOnAwake() override;
    bool KeepWhenHidden() const override { return true; }

    std::vector<TaskFragmentItem> TaskFragmentItems;
};

WindowContext UIAcquireTaskFragmentWindow::SampleContext() {
    return AcquireTaskFragmentContextData{
        .TaskFragments = {{*PropsHelper::GetPropConfig(PropID::GlassFragment), 1, 3},
                          {*PropsHelper::GetPropConfig(PropID::TimerFragment), 3, 4}}};
}

void UIAcquireTaskFragmentWindow::InitWindowOnAwake() {
    for (size_t i = 0; i < rowCount; ++i)
        TaskFragmentItems.emplace_back(*m_Person->Child(Concat("Rows/Row", i)));
}

void UIAcquireTaskFragmentWindow::ShowWindow(const WindowContext& context) {
    AcquireWindow::ShowWindow(context);
    const AcquireTaskFragmentContextData& given = context.Get<AcquireTaskFragmentContextData>();
    closeCallback = given.OnCloseCallback;
    const size_t count = std::min(given.TaskFragments.size(), rowCount);
    for (size_t i = 0; i < rowCount; ++i) {
        if (i < count)
            TaskFragmentItems[i].Show(given.TaskFragments[i], positions[count - 1][i]);
        else
            TaskFragmentItems[i].Hide();
    }
}

template WindowClass ClassOf<UIAcquireTaskFragmentWindow>();

} // namespace vistrel

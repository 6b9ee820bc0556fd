#include "core/audio/AudioManager.h"
#include "core/audio/AudioName.h"
#include "core/content/SpriteManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "shell/hub/GameCenterController.h"
#include "shell/hub/WindowRoles.h"
#include "shell/player/PropsHelper.h"
#include "shell/shop/acquire/ItemCollectManager.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/Curves.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/OfferContexts.h"
#include "shell/windows/effects/EffectAnim.h"

namespace vistrel {
namespace {

constexpr float picShowTime = 0.3f;
constexpr float fadeTime = 0.5f;
constexpr int burstStars = 14;
constexpr float burstRadius = 420;

} // namespace

// Shows what the player has been given, an item a tap. It grants nothing, so nothing is lost when it goes early.
class UIAcquireItemWindow : public UIWindowBase {
public:
    static WindowContext SampleContext();

    void ShowWindow(const WindowContext& context) override;
    void UpdataWindow(const WindowContext& context) override { Enqueue(context.Get<AcquireContextData>()); }
    void RefreshText() override;

private:
    // A prop and its amount, as it is printed.
    using Item = std::pair<const PropConfig*, std::string>;

    WindowTraits InitWindowCoreData() const override {
        return {.PageType = popupPage, .sortID = 1200, .windowData = {.navigationMode = IgnoreNavigation}};
    }
    void InitWindowOnAwake() override;
    void BeforeDestroyWindow() override;

    void Enqueue(const AcquireContextData& more);
    static void EnqueueItem(std::deque<Item>& queue, int propID, std::string quantity);
    void OnCloseButtonClick();
    void CheckItems();
    void Finish();
    void ShowLoopAnimation();

    Image* m_Item = nullptr;
    Image* m_MaskImage = nullptr;
    Label* m_TitleText = nullptr;
    Label* m_NameText = nullptr;
    Label* m_TipText = nullptr;
    CanvasGroup* m_LightCanvasGroup = nullptr;
    CanvasGroup* m_OtherCanvasGroup = nullptr;
    BoomAnim* m_StarParticle = nullptr;
    float maskAlpha = 0;

    std::deque<Item> items;
    std::deque<Item> bignumItems; // shown after the others
    std::vector<Action> closeCallbacks;
    std::string titleStr;
    Item current;
    Tween animation;
};

WindowContext UIAcquireItemWindow::SampleContext() {
    AcquireContextData sample;
    sample.AddItems(PropID::Scanner, 10);
    return sample;
}

void UIAcquireItemWindow::InitWindowOnAwake() {
    m_Item = Field<Image>("m_Item");
    m_MaskImage = Field<Image>("m_MaskImage");
    m_TitleText = Field<Label>("m_TitleText");
    m_NameText = Field<Label>("m_NameText");
    m_TipText = Field<Label>("m_TipText");
    m_LightCanvasGroup = Field<CanvasGroup>("m_LightCanvasGroup");
    m_OtherCanvasGroup = Field<CanvasGroup>("m_OtherCanvasGroup");
    m_StarParticle = Field<BoomAnim>("m_StarParticle");
    m_StarParticle->Init(1, burstStars, burstRadius);
    maskAlpha = std::exchange(m_MaskImage->color.a, 0);
    Field<Button>("m_CloseBtn")->onClick.Add(this, [this] { OnCloseButtonClick(); });
}

void UIAcquireItemWindow::ShowWindow(const WindowContext& context) {
    UIWindowBase::ShowWindow(context);
    const AcquireContextData& first = context.Get<AcquireContextData>();
    titleStr = first.titleStr;
    GameCenterController::I().CanPopWindow.Hold(this);
    Enqueue(first);
    CheckItems();
}

void UIAcquireItemWindow::BeforeDestroyWindow() {
    if (GameCenterController* hub = GameCenterController::Find())
        hub->CanPopWindow.Release(this);
}

void UIAcquireItemWindow::Enqueue(const AcquireContextData& more) {
    for (const auto& [propID, amount] : more.Items)
        EnqueueItem(items, propID, Concat(amount));
    for (const auto& [propID, amount] : more.BigNumItems)
        EnqueueItem(bignumItems, propID, amount.ToString());
    closeCallbacks.push_back(more.CloseCallback);
}

void UIAcquireItemWindow::EnqueueItem(std::deque<Item>& queue, int propID, std::string quantity) {
    if (const PropConfig* prop = PropsHelper::GetPropConfig(propID))
        queue.emplace_back(prop, std::move(quantity));
    else
        Log::Warning("There is no prop ", propID, " to show");
}

void UIAcquireItemWindow::OnCloseButtonClick() {
    const auto* menu = UICenterMasterManager::I().GetGameWindowScript<ITaskMenu>(WindowID_Menu);
    if (menu && current.first && current.first->propType == PropConfig::badgeType && menu->Level().IsActive())
        ItemCollectEvent::Trigger(m_Item->sprite, m_Item->GetNode().WorldPosition(), menu->Level(), 1);
    CheckItems();
}

void UIAcquireItemWindow::CheckItems() {
    std::deque<Item>& queue = items.empty() ? bignumItems : items;
    if (queue.empty())
        return Finish();
    current = std::move(queue.front());
    queue.pop_front();
    m_Item->sprite = SpriteManager::I().GetPropDisplay(current.first->propBareIcon);
    RefreshText();
    ShowLoopAnimation();
}

// The callbacks run once it has gone, so that one that gives more gets a window of its own.
void UIAcquireItemWindow::Finish() {
    UICenterMasterManager::I().HideWindow(ID(), [callbacks = std::move(closeCallbacks)] {
        for (const Action& callback : callbacks)
            Guard("a reward's callback", [&] { Invoke(callback); });
    });
}

void UIAcquireItemWindow::RefreshText() {
    const auto& [prop, quantity] = current;
    if (!prop)
        return;
    const std::string name = GameUtility::GetText(prop->nameTextId);
    m_TitleText->SetText(titleStr.empty() ? GameUtility::GetText("Cdk_rewardGuide") : titleStr);
    m_NameText->SetText(prop->propType == PropConfig::badgeType ? name : Concat(name, "x", quantity));
    m_TipText->SetText(prop->id == PropID::Scanner ? GameUtility::GetText("Scanner_1") : "");
}

// The button takes no tap before it shows, so that a double tap skips nothing. The mask stays between two items.
void UIAcquireItemWindow::ShowLoopAnimation() {
    Node& item = m_Item->GetNode();
    animation.Kill();
    item.SetScale(0);
    m_LightCanvasGroup->alpha = 0;
    m_OtherCanvasGroup->alpha = 0;
    m_OtherCanvasGroup->blocksTaps = false;
    AudioManager::I().PlaySound(AudioName::Reward);
    m_StarParticle->Hide();
    m_StarParticle->Show(item.WorldPosition());
    animation = tween::Sequence(this)
                    .Append(tween::Scale(item, 1, picShowTime).SetEase(Curves::I().AcquireItemShowCurves))
                    .Call([this] { m_OtherCanvasGroup->blocksTaps = true; })
                    .Append(tween::Fade(*m_LightCanvasGroup, 1, fadeTime))
                    .Join(tween::Fade(*m_OtherCanvasGroup, 1, fadeTime))
                    .Insert(0, tween::Fade(*m_MaskImage, maskAlpha, fadeTime))
                    .SetUnscaled();
}

template WindowClass ClassOf<UIAcquireItemWindow>();

} // namespace vistrel

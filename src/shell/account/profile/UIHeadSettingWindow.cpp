#include "core/config/PlayerStore.h"
#include "core/content/SpriteManager.h"
#include "engine/scene/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "shell/account/AccountViews.h"
#include "shell/hub/AccountEvents.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/UIPopupWindow.h"
#include "shell/windows/WindowID.h"

namespace vistrel {

// Where the player picks a profile picture among those that are unlocked.
class UIHeadSettingWindow : public UIPopupWindow {
public:
    void ShowWindow(const WindowContext& context) override {
        UIPopupWindow::ShowWindow(context);
        SetProfilesTransparent(true, 0);
        currentSelectHeadIndex = PlayerStore::I().props.currentHeadIndex;
        if (IsUnlocked(currentSelectHeadIndex)) // a cloud save may have taken it
            Selected(currentSelectHeadIndex);
    }

    void HideWindow(Action onComplete) override {
        SetProfilesTransparent(false, 0.3f);
        UIPopupWindow::HideWindow(std::move(onComplete));
    }

private:
    WindowTraits InitWindowCoreData() const override { return {.PageType = popupPage, .sortID = 1001}; }

    void InitWindowOnAwake() override {
        Node& m_ItemsRoot = *Field("m_ItemsRoot");
        for (int index = 0; index < SpriteManager::I().HeadCount(); ++index)
            SpawnItem(m_ItemsRoot, index);
        OnClick("Container/confirm", [this] { OnConfirmButtonClick(); });
    }

    void BeforeDestroyWindow() override { SetProfilesTransparent(false, 0); }

    static bool IsUnlocked(int index) { return std::ranges::count(PlayerStore::I().props.unlcokHeads, index) > 0; }

    void SpawnItem(Node& grid, int index) {
        const bool unlock = IsUnlocked(index);
        Node& item = Templates::I().Instantiate("UIPrefab/HeadSettingItem", grid);
        item.name = Concat("Head_", index);
        Image& head = *item.Child<Image>("Head");
        head.sprite = SpriteManager::I().GetHead(index);
        head.grey = !unlock;
        item.Child("Lock")->SetActive(!unlock);
        Button& button = *item.Child<Button>("");
        button.interactable = unlock;
        button.onClick.Add(this, [this, index] { Selected(index); });
        selectionMarks.push_back(item.Child("Selected"));
    }

    void Selected(int index) {
        currentSelectHeadIndex = index;
        for (int i = 0; i < std::ssize(selectionMarks); ++i)
            selectionMarks[i]->SetActive(i == index);
    }

    void OnConfirmButtonClick() {
        if (!PlayerStore::I().ChangeHead(currentSelectHeadIndex))
            return;
        ProfileChangedEvent::Trigger();
        CloseWindow();
    }

    static void SetProfilesTransparent(bool transparent, float delay) {
        for (const WindowID profile : {WindowID_Personal, WindowID_Personal2})
            SetProfileTransparent(profile, transparent, delay);
    }

    std::vector<Node*> selectionMarks;
    int currentSelectHeadIndex = 0;
};

template WindowClass ClassOf<UIHeadSettingWindow>();

} // namespace vistrel

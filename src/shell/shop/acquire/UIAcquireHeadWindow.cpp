#include "core/content/SpriteManager.h"
#include "engine/ui/Image.h"
#include "shell/shop/RewardContexts.h"
#include "shell/shop/acquire/AcquireWindow.h"
#include "shell/windows/ClassOf.h"

namespace vistrel {

// Shows a new profile picture.
class UIAcquireHeadWindow : public AcquireWindow {
public:
    static WindowContext SampleContext() { return AcquireHeadContextData{.sprite = SpriteManager::I().GetHead(1)}; }

    void ShowWindow(const WindowContext& context) override {
        AcquireWindow::ShowWindow(context);
        m_Item->sprite = context.Get<AcquireHeadContextData>().sprite;
    }

private:
    WindowTraits InitWindowCoreData() const override {
        return {.PageType = popupPage, .sortID = 1200, .windowData = {.navigationMode = IgnoreNavigation}};
    }
    void InitWindowOnAwake() override { m_Item = Field<Image>("m_Item"); }

    Image* m_Item = nullptr;
};

template WindowClass ClassOf<UIAcquireHeadWindow>();

} // namespace vistrel

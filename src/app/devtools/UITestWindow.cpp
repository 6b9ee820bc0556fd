#include "app/devtools/LabelledButton.h"
#include "shell/windows/ClassOf.h"

namespace vistrel {

// A page of buttons on which a developer hangs what is being tried out.
class UITestWindow : public UIWindowBase {
public:
    void ShowWindow(const WindowContext& context) override {
        UIWindowBase::ShowWindow(context);
        AddLabelledButton(*m_TestBtn, *m_Content, "加载所有\n本地关卡资源", LoadAllLocalLevelAsset);
    }

private:
    WindowTraits InitWindowCoreData() const override { return {.windowData = {.windowSite = UIWindowSite::Normal}}; }

    void InitWindowOnAwake() override {
        m_Content = Field("m_Content");
        m_TestBtn = Field("m_TestBtn");
        OnClick("m_CloseBtn", [this] { CloseWindow(); });
    }

    // The empty place for a trial.
    static void LoadAllLocalLevelAsset() {}

    Node* m_Content = nullptr;
    Node* m_TestBtn = nullptr;
};

template WindowClass ClassOf<UITestWindow>();

} // namespace vistrel

#include "engine/ui/Button.h"
#include "modes/challenge/ChallengePopup.h"
#include "modes/challenge/timed/LimitTimeWindow.h"
#include "shell/ads/AdDefine.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/UICenterMasterManager.h"

namespace vistrel::challenge {

// The time of a limited-time level has run out: again, away, or a magnifier for the next try.
class UILimitTimeFailWindow : public ChallengePopup {
public:
    void ShowWindow(const WindowContext& context) override {
        ChallengePopup::ShowWindow(context);
        ShowOffer(magnifier, *m_GlassBtn);
    }

private:
    WindowTraits InitWindowCoreData() const override {
        return {.PageType = popupPage, .windowData = {.navigationMode = IgnoreNavigation}};
    }

    void InitWindowOnAwake() override {
        OnClick("closeBtn", [] { TellLevels(&LimitTimeWindow::LeaveAfterFailed); });
        OnClick("returnBtn", [] { TellLevels(&LimitTimeWindow::LeaveAfterFailed); });
        OnClick("restartBtn", [this] {
            CloseWindow();
            TellLevels(&LimitTimeWindow::RestartLevel_action);
        });
        m_GlassBtn = OnClick("getGlassBtn", [this] { Ask(magnifier); });
    }

    static void TellLevels(void (LimitTimeWindow::*step)()) {
        for (const TimedLevel& level : timedLevels)
            if (auto* window = UICenterMasterManager::I().GetGameWindowScript<LimitTimeWindow>(level.window))
                (window->*step)();
    }

    const VideoOffer magnifier = ChallengeVideo(AdDefine::AD_LimitTimeFailGetGlass, "failed_LimitTime",
                                                {.stage_type = 7, .type_sub = 3, .reward_type = 1});
    Button* m_GlassBtn = nullptr;
};

} // namespace vistrel::challenge

template vistrel::WindowClass vistrel::ClassOf<vistrel::challenge::UILimitTimeFailWindow>();

#pragma once

#include "core/base/SystemDefine.h"
#include "core/time/TimeUtility.h"
#include "shell/player/PropsHelper.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/UIWindowBase.h"
#include "shell/windows/WindowID.h"
#include "support/StartedGameTest.h"

namespace vistrel {

// A started game, with what the tests of presents and prompts share.
class RewardsTest : public StartedGameTest {
public:
    static constexpr int secondsPerDay = 86400;

    void Open(WindowID id, const WindowContext& context = {}) {
        UICenterMasterManager::I().ShowWindow(id, context);
        Wait(1);
    }

    void CloseAll() {
        for (const Ref<UIWindowBase>& window : UICenterMasterManager::I().ShownWindows())
            if (window && window->ID() != WindowID_Menu)
                UICenterMasterManager::I().HideWindowDirectly(window->ID());
        Frames();
    }

    void SkipDays(int days) {
        clock->Skip(days * secondsPerDay);
        TimeUtility::UpdateTime();
    }

    // What the reward window names, an item a tap.
    std::vector<std::string> Collect() {
        std::vector<std::string> names;
        Frames(3);
        while (const Node* name = Find("UIAcquireItemWindow/Name")) {
            names.emplace_back(Trim(TextOf(*name)));
            Tap("UIAcquireItemWindow/Collect");
        }
        return names;
    }

    static bool Shows(std::string_view path, std::string_view text) {
        const Node* node = Find(path);
        return node && TextOf(*node).find(text) != std::string::npos;
    }

    using Names = std::vector<std::string>;

protected:
    void SetUp() override {
        StartedGameTest::SetUp();
        Wait(1.2); // for the menu to settle
        host.ClearTraffic();
    }
};

} // namespace vistrel

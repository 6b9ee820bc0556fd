#pragma once

#include "core/base/SystemDefine.h"
#include "core/config/ConfigurationManager.h"
#include "core/time/TimeUtility.h"
#include "core/time/TrustedClock.h"
#include "engine/draw/Screen.h"
#include "engine/scene/Node.h"
#include "modes/challenge/ChallengeCommands.h"
#include "shell/player/PropsHelper.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/UIWindowBase.h"
#include "support/StartedGameTest.h"

namespace vistrel::challenge {

// A player who has seen the guides of the endless mode and of the race.
class ChallengeTest : public StartedGameTest {
public:
    static constexpr int endlessGuide = 2;
    static constexpr int raceGuide = 3;

    ChallengeTest() {
        SystemDefine::WriteTutorial(endlessGuide);
        SystemDefine::WriteTutorial(raceGuide);
    }

    static UICenterMasterManager& Windows() { return UICenterMasterManager::I(); }
    static ConfigurationManager& Config() { return ConfigurationManager::I(); }
    static bool IsShown(WindowID id) { return Windows().HasWindowShown(id); }

    [[nodiscard]] bool Shows(WindowID id, double withinSeconds = 10) {
        return RunUntil([id] { return IsShown(id); }, withinSeconds);
    }

    template <class Window> Window& Play(WindowID id) {
        Windows().ShowWindow(id);
        return InPlay<Window>(id);
    }

    template <class Window> Window& InPlay(WindowID id) {
        const auto window = [id] { return Windows().GetGameWindowScript<Window>(id); };
        if (!RunUntil([&] { return window() && window()->IsInGame(); }, 30))
            throw std::runtime_error(WindowName(id) + " did not come into play");
        return *window();
    }

    static void SetNow(DateTime date) {
        TimeUtility::UpdateTime();
        TrustedClock::I().Skip(date.Millis() - TimeUtility::Now().Millis());
        TimeUtility::UpdateTime();
    }

    static void SkipSeconds(double seconds) { SetNow(TimeUtility::Now().AddSeconds(seconds)); }
};

} // namespace vistrel::challenge

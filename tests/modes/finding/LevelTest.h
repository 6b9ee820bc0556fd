#pragma once

#include "core/base/SystemDefine.h"
#include "core/config/ConfigurationManager.h"
#include "modes/level/picture/FindCommands.h"
#include "modes/level/picture/PictureView.h"
#include "modes/level/picture/TargetBarGameWindow.h"
#include "modes/level/views/ShowingItem_FindObj.h"
#include "shell/hub/GameCenterController.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/LevelContexts.h"
#include "support/StartedGameTest.h"

namespace vistrel {

// A player who has seen the guide, and opens find-objects levels.
class LevelTest : public StartedGameTest {
protected:
    void SetUp() override {
        StartedGameTest::SetUp();
        SystemDefine::WriteTutorial(1);
    }

    static UICenterMasterManager& Windows() { return UICenterMasterManager::I(); }
    static TargetBarGameWindow* FindLevel() {
        return Windows().GetGameWindowScript<TargetBarGameWindow>(WindowID_SixthMode);
    }
    static TargetBarGameWindow& Level() { return *Ref(FindLevel()); }
    static bool IsInPlay() { return FindLevel() && FindLevel()->IsInGame(); }

    static const std::string& AssetOf(int levelID) {
        return ConfigurationManager::I().GetWebAssetConfig_FindObj(levelID)->assetName;
    }
    static NormalLevelInfo& Saved(int levelID) {
        return *ConfigurationManager::I().GetWebLevelInfo_FindObjForName(AssetOf(levelID));
    }

    static void Request(int levelID, std::string assetName) {
        Windows().ShowWindow(WindowID_SixthMode, LevelContextData{.levelID = levelID, .assetName = assetName});
    }

    void WaitForPlay() {
        if (!RunUntil(IsInPlay))
            throw std::runtime_error("the level did not come into play");
    }

    void Open(int levelID) {
        Request(levelID, AssetOf(levelID));
        WaitForPlay();
    }

    void UseScreen(Vec2 pixelSize) {
        options.engine.pixelSize = pixelSize;
        StartAgain();
    }

    bool WaitForOutcome() {
        return RunUntil([] { return Windows().HasWindowShown(WindowID_GameSuccessB); }, 3);
    }
};

} // namespace vistrel

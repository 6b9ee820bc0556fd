#pragma once

#include "cloud/CloudServer.h"
#include "core/base/SystemDefine.h"
#include "core/config/ConfigurationManager.h"
#include "engine/data/Files.h"
#include "engine/data/Settings.h"
#include "shell/menu/MenuGuides.h"
#include "support/StartedGameTest.h"

#include <thread>

namespace vistrel {

// A started game beside the real local server.
class AccountTest : public GameTest {
protected:
    void SetUp() override { StartDevice("first"); }

    // Ends the game, and starts it on the data folder of that name.
    void StartDevice(std::string_view name) {
        options.engine.dataFolder = Concat(dataFolder, "/", name);
        Restart();
        for (const char* setting : {"account.url", "giftCodes.url"})
            Settings::I().Override(setting, cloud->Address());
        SystemDefine::WriteTutorial(MenuGuides::decodeEnter);
        StartGame(*this);
    }

    // Runs frames while the server takes real time, of which little passes in the game.
    bool Await(const std::function<bool()>& condition, int tries = 20'000) {
        for (; tries > 0 && !condition(); --tries) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            app->engine.Frame(0.0001f);
        }
        return condition();
    }

    static ConfigurationManager& Config() { return ConfigurationManager::I(); }

    const std::string served = Folders::I().content + "/cloud";
    std::optional<CloudServer> cloud{std::in_place, served, 0, dataFolder + "/store"};
};

} // namespace vistrel

#include "app/App.h"

#include "app/devtools/PerformanceSystem.h"
#include "core/audio/AudioManager.h"
#include "core/base/PathUtilsEx.h"
#include "core/config/ConfigurationManager.h"
#include "core/content/DownloadManager.h"
#include "engine/draw/Atlas.h"
#include "engine/motion/Tween.h"
#include "host/DeskLink.h"
#include "host/HostComponents.h"
#include "host/InternalVexelContext.h"
#include "modes/finding/FindingComponents.h"
#include "modes/museum/MuseumResidents.h"
#include "modes/museum/MuseumUpkeep.h"
#include "modes/outcome/OutcomeComponents.h"
#include "shell/ads/ServicesComponents.h"
#include "shell/hub/GameCenterController.h"
#include "shell/hub/TaskTipManager.h"
#include "shell/menu/MenuComponents.h"
#include "shell/player/PlayerComponents.h"
#include "shell/shop/ShopComponents.h"
#include "shell/windows/WindowsComponents.h"

namespace vistrel {
namespace {

// Those that listen or keep time from the first moment. The others are made when they are first asked for.
void WakeManagers() {
    PerformanceSystem::I();
    GameCenterController::I();
    ConfigurationManager::I();
    AudioManager::I();
    DownloadManager::I();
    TaskTipManager::I();
    MuseumUpkeep::I();
    MuseumResidents::I();
}

// Once the menu is up: the large pictures of the windows that come next, each of which would cost some frames.
void PreloadAtlases() {
    constexpr float menuSeconds = 0.5f;
    tween::Delay(GameCenterController::I(), menuSeconds, [] {
        for (const char* path : {"load/find", "shop", "Sprites/Atlas/PropDisplayAtlas"})
            Atlas::Preload(path);
    });
}

} // namespace

App::App(const AppOptions& options) : engine(options.engine) {
    DeskLink::I().Open(options.hostScript);
    RegisterHostComponents();
    RegisterServicesComponents();
    RegisterPlayerComponents();
    RegisterWindowsComponents();
    RegisterFindingComponents();
    RegisterOutcomeComponents();
    RegisterMenuComponents();
    RegisterShopComponents();
}

void App::Start() {
    InternalVexelContext::Install();
    PathUtilsEx::Loader();
    WakeManagers();
    PreloadAtlases();
    DeskLink::I().StartGame();
}

} // namespace vistrel

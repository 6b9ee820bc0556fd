#include "app/App.h"

#include "app/devtools/PerformanceSystem.h"
#include "app/devtools/RegisterDeveloperTools.h"
#include "core/audio/AudioManager.h"
#include "core/base/PathUtilsEx.h"
#include "core/base/StartUp.h"
#include "core/config/ConfigurationManager.h"
#include "core/content/DownloadManager.h"
#include "engine/data/SaveStore.h"
#include "engine/draw/Atlas.h"
#include "host/DeskLink.h"
#include "host/InternalVexelContext.h"
#include "host/RegisterHost.h"
#include "modes/cases/RegisterCases.h"
#include "modes/challenge/RegisterChallenge.h"
#include "modes/finding/RegisterFinding.h"
#include "modes/level/RegisterLevel.h"
#include "modes/maps/RegisterMaps.h"
#include "modes/museum/RegisterMuseum.h"
#include "modes/outcome/RegisterOutcome.h"
#include "modes/puzzle/RegisterPuzzle.h"
#include "modes/scenes/authoring/RegisterAuthoring.h"
#include "modes/stories/RegisterStories.h"
#include "shell/account/RegisterAccount.h"
#include "shell/ads/RegisterAds.h"
#include "shell/guides/RegisterGuides.h"
#include "shell/hub/GameCenterController.h"
#include "shell/hub/TaskTipManager.h"
#include "shell/menu/RegisterMenu.h"
#include "shell/player/RegisterPlayer.h"
#include "shell/shop/RegisterShop.h"
#include "shell/windows/RegisterWindows.h"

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
    StartUp::I().Run();
}

} // namespace

void RegisterRooms() {
    RegisterHost();
    RegisterWindows();
    RegisterPlayer();
    RegisterAds();
    RegisterShop();
    RegisterGuides();
    RegisterMenu();
    RegisterAccount();
    RegisterLevel();
    RegisterFinding();
    stories::RegisterStories();
    cases::RegisterCases();
    challenge::RegisterChallenge();
    RegisterPuzzle();
    maps::RegisterMaps();
    RegisterMuseum();
    RegisterOutcome();
    scenes::RegisterAuthoring();
    RegisterDeveloperTools();
}

App::App(const AppOptions& options) : engine(options.engine) {
    DeskLink::I().Open(options.hostScript);
    RegisterRooms();
}

void App::Start() {
    InternalVexelContext::Install();
    PathUtilsEx::Loader();
    SaveFile::FinishErasing();
    const SaveStore::Batch firstSaves;
    WakeManagers();
    // The menu's own atlases are there by now; no other picture may stall a frame.
    Atlas::DecodeInBackground();
    DeskLink::I().StartGame();
}

} // namespace vistrel

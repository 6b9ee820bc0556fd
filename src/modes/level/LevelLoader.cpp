#include "modes/level/LevelLoader.h"

#include "core/content/DownloadManager.h"
#include "core/content/ResourcesUtils.h"
#include "core/reports/PlReportHelper.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/common/UILoadWindow.h"
#include "shell/windows/contexts/CommonContexts.h"

namespace vistrel {
namespace {

constexpr float downloadShare = 0.5f; // of the bar
constexpr float secondsAfterLoad = 1.5f;
constexpr float secondsAfterFailure = 0.5f;

UILoadWindow* LoadWindow() {
    return UICenterMasterManager::I().GetGameWindowScript<UILoadWindow>(WindowID_Load);
}

void ShowProcess(float value) {
    if (UILoadWindow* window = LoadWindow())
        window->SetProcess(value);
}

// Only a download can be given up.
void OfferWayOut(bool offer) {
    if (UILoadWindow* window = LoadWindow())
        window->OfferWayOut(offer);
}

} // namespace

void LevelLoader::Start(Request newRequest) {
    request = std::move(newRequest);
    delivered = {};
    isLoading = true;
    DownloadManager::I().Pause();
    LoadContextData screen{.index = request.tipIndex};
    if (request.bundle && request.mayGiveUp)
        screen.closeCallback = WhileAlive(this, [this] { LoadCloseBtnCallback(); });
    UICenterMasterManager::I().ShowWindow(WindowID_Load, screen);
    OfferWayOut(false);
    if (request.bundle)
        request.bundle->StartDownload();
    routine = Routines::I().Start(this, request.bundle ? ShowLoadWindow() : FillAndFinish());
}

std::shared_ptr<const Bundle> LevelLoader::LoadedBundle() const {
    return request.bundle->Asset();
}

void LevelLoader::DeleteSavedCopy() const {
    request.bundle->DeleteSavedCopy();
}

Routine LevelLoader::ShowLoadWindow() {
    // Never inside the window's own show, which a failure would undo.
    do {
        co_await NextFrame{};
        ShowProcess(request.bundle->DownloadProcess() * downloadShare);
        OfferWayOut(request.bundle->UseDownLoad);
    } while (!request.bundle->LoadCompelte());
    OfferWayOut(false);
    DownloadManager::I().Resume();

    co_await WaitUntil([this] { return delivered != nullptr; });
    bool isPlayable = false;
    Guard("a level's picture", [&] { isPlayable = std::exchange(delivered, {})(); });
    if (!isPlayable) {
        co_await Seconds{secondsAfterFailure};
        Fail();
        co_return;
    }
    if (request.bundle->UseDownLoad)
        PlReportHelper::LevelDownloadReport(true, request.area, request.assetName);
    co_await FillAndFinish();
}

// Meanwhile the picture is drawn behind the screen, which takes its textures to the graphics card.
Routine LevelLoader::FillAndFinish() {
    const Tween filling = tween::Value(this, downloadShare, 1, secondsAfterLoad, ShowProcess);
    filling.SetEase(Ease::InOutQuint);
    co_await filling;
    Finish();
    Invoke(request.onLoaded);
}

void LevelLoader::LoadCloseBtnCallback() {
    if (!isLoading || request.bundle->LoadCompelte())
        return;
    const Action leave = request.leave;
    Release();
    leave();
}

void LevelLoader::Fail() {
    PlReportHelper::LevelDownloadReport(false, request.area, request.assetName);
    if (request.bundle->IsValid())
        request.bundle->Discard();
    Finish();
    Invoke(request.leave);
    GameUtility::ShowTip(GameUtility::GetText("LoadFail"));
}

void LevelLoader::Finish() {
    if (!std::exchange(isLoading, false))
        return;
    tween::KillAll(this);
    DownloadManager::I().Resume();
    UICenterMasterManager::I().CloseWindow(WindowID_Load);
}

void LevelLoader::Release() {
    routine.Stop();
    Finish();
    delivered = {};
    if (const std::shared_ptr<ABAsset> bundle = std::exchange(request, {}).bundle) {
        bundle->StopDownload();
        ResourcesUtils::RemoveAssetBundle(bundle);
    }
}

} // namespace vistrel

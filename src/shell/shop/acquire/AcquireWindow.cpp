#include "shell/shop/acquire/AcquireWindow.h"

#include "core/audio/AudioManager.h"
#include "core/audio/AudioName.h"
#include "shell/hub/GameCenterController.h"

namespace vistrel {

void AcquireWindow::Wake() {
    OnClick("m_CloseBtn", [this] { OnCloseButtonClick(); });
    PopInWindow::Wake();
}

void AcquireWindow::ShowWindow(const WindowContext& context) {
    PopInWindow::ShowWindow(context);
    AudioManager::I().PlaySound(AudioName::Reward);
    if (HoldsPopups())
        GameCenterController::I().CanPopWindow.Hold(this);
}

void AcquireWindow::OnDisable() {
    if (GameCenterController* hub = GameCenterController::Find())
        hub->CanPopWindow.Release(this);
}

void AcquireWindow::Finish() {
    const Action callback = std::exchange(closeCallback, {});
    CloseWindow();
    Invoke(callback);
}

} // namespace vistrel

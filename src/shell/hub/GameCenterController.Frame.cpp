#include "shell/hub/GameCenterController.h"
#include "core/audio/AudioManager.h"
#include "core/audio/AudioName.h"
#include "core/base/ClickGate.h"
#include "engine/base/MainThread.h"
#include "engine/base/Time.h"
#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "host/DeskNotice.h"
#include "shell/player/NotifyHelper.h"
#include "shell/player/PropsHelper.h"
#include "shell/player/TimeUtility.h"
#include "shell/windows/UICenterMasterManager.h"

namespace vistrel {
namespace {

constexpr float clockTickSeconds = 1;

} // namespace

GameCenterController& GameCenterController::I() {
    return instance ? *instance : Scene::Root().AddChild("Hub").Add<GameCenterController>();
}

void GameCenterController::Wake() {
    instance = this;
    AbsGameEntrance::Wake();
    EventRegister::MMEventStartListening<PropChangeEvent>(this);

    Button::Any::I().onClick.Add(this, [](const Button& button) {
        if (!button.silent)
            AudioManager::I().PlaySound(AudioName::Click);
    });
    Screen::I().onFocus.Add(this, [this](bool focused) {
        if (!StartGameOver)
            return;
        TimeUtility::UpdateTime(); // hours may lie between two frames
        if (!focused)
            NotifyHelper::SendNotifyData();
    });
    // Posted, because whoever tried to open the level may still go on to hide the list.
    UICenterMasterManager::I().onLevelFailed.Add(
        this, [this] { MainThread::Post(WhileAlive(this, [this] { ReturnToMenuWindow(); })); });
}

void GameCenterController::Update() {
    CheckClickCooldown(Time::Delta());

    clockTimer += Time::UnscaledDelta();
    if (clockTimer > clockTickSeconds) {
        clockTimer = 0;
        TimeUtility::UpdateTime();
    }

    // The host's notice lies over the game and takes the key itself.
    if (Input::I().WasKeyPressed(Key::Back) && !DeskNotice::IsShown())
        OnBackKey();
}

void GameCenterController::OnBackKey() {
    if (UICenterMasterManager::I().OfferBackKey())
        return;
    if (!IsInMainGame)
        returnLogicAction.Run();
    else if (CanPopWindow.IsOpen() && CanPopWindowTwo.IsOpen())
        UICenterMasterManager::I().PopNavigationWindow();
}

bool GameCenterController::CanClickBtn() {
    return ClickGate::I().Pass();
}

void GameCenterController::CheckClickCooldown(float addTime) {
    ClickGate::I().Advance(addTime);
}

} // namespace vistrel

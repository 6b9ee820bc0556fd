#pragma once

#include "engine/motion/Tween.h"
#include "host/MessageCallback.h"
#include "modes/cases/module/DetectiveGameModeMiddleWare.h"
#include "shell/menu/panels/BaseMenuRect.h"

namespace vistrel::cases {

// The menu's panel of the cases. It holds the list, makes the menu step back while a case is open, and times the play.
class DetectiveRect : public BaseMenuRect, public IMessageCallback, public MMEventListener<DetectiveGameStateEvent> {
public:
    // Null unless the menu has it.
    static DetectiveRect* Find();

    void SetCurrentLevelData(int levelID, int uid);
    void StartTimer() { duration = 0; }
    // Gives the seconds since the start.
    float StopTimer() { return std::exchange(duration, {}).value_or(0); }

    void Hide() override;
    void DestroyUnUseRes() override;
    float StopInterval() const override;
    bool StaysOnReentry() const override { return true; }

    void Wake() override;
    void Update() override;
    void OnMMEvent(const DetectiveGameStateEvent& event) override;
    void OnMessageReceived(const Message& msg) override;

private:
    void EnterGame();
    void ExitGame();
    void ShowOther(bool show);

    Node* detectiveLevelList = nullptr;
    Node* m_LoadCover = nullptr;
    int currentLevelID = 0;
    int currentUID = 0;
    Bridge::GameState currentGameState = Bridge::GameState::Exit;
    std::optional<float> duration;
    Tween hideOther;
};

} // namespace vistrel::cases

#pragma once

#include "engine/motion/Routine.h"
#include "engine/scene/Node.h"
#include "modes/cases/module/CaseFiles.h"
#include "modes/cases/module/GlobalManager.h"

namespace vistrel {
class CanvasGroup;
class Image;
class Label;
class OpenAnimation;
} // namespace vistrel

namespace vistrel::cases {

class DetectiveGame;

// The screen on which cases are played, one after the other: the story, then each doubt, then the outcome. It stands
// in front of the menu and is no window. Its animations are in GameMain.Effects.cpp.
//
// All that is still to happen in a case belongs to `run`, which a restart or the next case replaces.
class GameMain : public Component, public OnTipsCallback, public OnScannerCallback, public OnReturnLogicCallback {
public:
    static void OpenGame(int listIndex);
    // Null unless it is open.
    static GameMain* Find();

    void BackGame();

    bool TakesTaps() const { return canClickTarget && !HasDialog(); }
    int CurrentDoubt() const { return curDoubts; }
    const DetectiveGame& Scene() const { return *detectiveGame; }

    void Wake() override;
    void Update() override;
    void OnTipsChange() override;
    void OnScannerChange() override;
    void OnReturnLogic() override;

private:
    bool HasDialog() const { return topLayerObj->ChildCount() > 0; }
    // Calls off whatever the case was about to do.
    void BeginRun();
    void Run(Routine step);
    Action InRun(Action action) const { return WhileAlive(*run, std::move(action)); }

    void LoadListIndexGame(int index);
    void Refuse(std::string_view reason);
    Routine StartAnimation();
    void ResetGameState();
    void StartGame();
    void ShowStoryDialog(Action then);
    Routine ShowDoubtsInfo();
    void OnClickTarget(Vec2 point);
    Routine ShowClickResult(Vec2 point);
    void OnWrongAnswer();
    Routine AfterTruth();
    void UpCurLevelData() const;
    void ShowOverDialog();
    void ShowExitDialog();
    void OnClickReset();

    // Hearts and aids
    void RefreshHearts();
    void ShowGetLoveDialog();
    void ShowTipDialog();
    void OnClickBottomLight();

    // Layout and effects
    void InitPlaySize();
    void HideEffects();
    Routine ShowDoubtsContentAnimation(std::string text);
    void PutOnPicture(Node& effect, Vec2 point);
    void ShowHand(Vec2 point);
    Routine DrawCircle(Vec2 point);
    Routine ShowSearchTarget();
    Routine ShowFindAnimation();
    Routine ShowRightAnimation();
    Routine ShowOverTextAnimation();

    OpenAnimation* openAnimation = nullptr;
    DetectiveGame* detectiveGame = nullptr;
    Node* gameRoot = nullptr;
    Node* aboveBanner = nullptr;
    Node* gameMask = nullptr;
    Node* column = nullptr;
    Node* topLayerObj = nullptr;
    Node* loveObj = nullptr;
    CanvasGroup* timeObj = nullptr;
    Node* storeObj = nullptr; // the story's button
    Node* handObj = nullptr;
    Node* searchAnimObj = nullptr;
    Node* doneObj = nullptr;
    Node* rightObj = nullptr;
    Node* overObj = nullptr;
    Image* circleImg = nullptr;
    Label* titleText = nullptr;
    Node* questionPanel = nullptr;
    Label* numberText = nullptr;
    Label* contentText = nullptr;
    Label* timeText = nullptr;
    Label* hitsText = nullptr;
    Label* btmHitsText = nullptr;

    std::unique_ptr<Object> run = std::make_unique<Object>();
    RoutineHandle typing;
    RoutineHandle sweep;
    GameBean gameBean;
    GameConfig gameConfig;
    SpritePtr picture;
    int listIndex = 0;
    int resIndex = 0;
    int curDoubts = 0;
    // When the picture was last laid out: the size of its desk, and whether ads are removed.
    std::pair<Vec2, bool> fitted;
    bool isSolved = false; // which has been reported, so leaving is no end any more
    bool isAsking = false; // a doubt stands on the screen
    bool canClickTarget = false;
    bool isSearchTip = false; // the scanner has been used on this doubt
};

} // namespace vistrel::cases

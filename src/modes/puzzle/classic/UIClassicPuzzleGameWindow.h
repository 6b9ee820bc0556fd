#pragma once

#include "core/content/TextureManager.h"
#include "modes/level/picture/TargetBarGameWindow.h"

namespace vistrel {

class Image;
class PuzzleBoard;

// What the lists of decode and of the festivals hold beside scenes: a picture to put together from its pieces, or one
// in which to find things.
class UIClassicPuzzleGameWindow : public TargetBarGameWindow {
public:
    UIClassicPuzzleGameWindow();
    static WindowContext SampleContext();

    std::string AdjustLevelContext() const override;
    PuzzleBoard& Board() const { return *board; }
    bool IsFindPhase() const { return puzzleOrHideSwitch; }

    void Update() override;

    // Spares: nothing in the game calls these.

    // For developers: ends the puzzle as if it were finished.
    void ForceOver();

private:
    // Opening
    void InitWindowOnAwake() override;
    void Initialize() override;
    // Each phase sets its own star thresholds.
    void SetPassLevelConfig() override {}
    std::shared_ptr<ABAsset> RequestLevel(Owner owner) override;
    void RefreshMode();
    void Adapt() override;
    bool LoadClassicPuzzle(const SpriteMap& sprites);
    bool LoadFindHide(const SpriteMap& sprites, const LevelTextureConfig& config);
    Routine EnterAnimation() override;
    void ClearPicture() override;

    // Playing
    void ShowFind(SpriteClip& target, bool passed) override;
    void ShowProgress() override;
    // Whether the finished puzzle is then searched as a picture. Never, as its experiment has been decided.
    bool IsSearchedNext() const;
    void OnPiecePlaced();
    void CheckPuzzleComplete();
    void PassPuzzle();
    void EndPuzzle();

    // Outcome
    void NextButtonOnclick() override;
    void ShowCompleteWindow(bool immediate) override;
    std::string OutcomeLabel() const override;
    void RealEnterNextLevel() override;

    std::string FinishKey() const { return "FinishPuzzle_" + m_LevelData->assetName; }

    PuzzleBoard* board = nullptr;
    Image* img_mainImg = nullptr;
    ProcessOverlay* m_ProcessOverlay = nullptr;
    LevelSave save;
    bool puzzleOrHideSwitch = false; // the find phase
    bool announcesFindPhase = false;
    bool canBeSearched = false; // the bundle says what is hidden in the picture
};

} // namespace vistrel

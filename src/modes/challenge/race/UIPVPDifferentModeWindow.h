#pragma once

#include "modes/challenge/ChallengeGameWindow.h"
#include "modes/challenge/race/RaceContexts.h"
#include "modes/level/picture/SitePicture.h"
#include "shell/guides/GuideRoles.h"

namespace vistrel {
class PicturePair;
class PictureView;
struct SublevelSet;
} // namespace vistrel

namespace vistrel::challenge {

class PersonItems;
class PVPDifferentFoundItemsBar;

// The differences race. A round ends when somebody has found all the differences of its pictures; whoever has found
// the fewest by then is out, and the last one left wins.
class UIPVPDifferentModeWindow : public ChallengeGameWindow, public IZoomLessonHost {
public:
    bool PlaysOnBehindWindows() const override { return true; } // its opponents do not wait
    vistrel::GameType GameType() const override { return vistrel::GameType::PvpDifferent; }
    std::string ModeName() const override { return "PVPDifferent"; }
    std::string AdjustLevelContext() const override;

    // Those of the first copy of the picture that is shown.
    const std::vector<SpriteClip*>& Targets() const { return spriteClips_1; }
    // Decides the round, unless that has been done.
    void CheckStepResult();

    void ShowWindow(const WindowContext& context) override;
    void LeaveOn() override;
    void OnClick(const PointerEvent& event) override;
    ItemBase* FindOneItem() override;
    void Update() override;

    void CloseZoom(bool close) override;
    void CloseScroll(bool close) override;
    void Tutor_Zoom(float seconds) override;
    const Node* Tutor_Picture() const override;

    // Spares: nothing in the game calls these.

    // Leaves without the level's reports. No shipped template has a button for it.
    void LeaveClick();

private:
    static constexpr int fullChances = 2;

    // One picture of the race, from its request on.
    struct PictureLoader {
        const SublevelSet* set = nullptr;
        int round = 0;
        std::shared_ptr<ABAsset> asset;
        std::optional<SitePicture> picture; // none when it cannot be played
        bool flag = false;                  // it has arrived, well or badly
    };

    void InitWindowOnAwake() override;
    void Initialize() override;
    void EndPlay() override;
    bool CanRestart() const override { return false; }
    void RealRestartLevel() override;
    void RealLeaveOn() override;
    void MarkItem(ItemBase& item) override;
    void CloseGlassToolView() override;

    // Opening
    void RequestPictures();
    Routine Match();
    void GiveUpLoading();
    void ScheduleOpponents() const;
    Routine EnterAnimation();

    // Pictures
    void LoadImage();
    void ShrinkPictures();
    Routine ChangePicture();
    bool IsLastPicture() const; // of its round
    int RoundTotal() const;

    // Taps
    void ClickSuccessHandle(SpriteClip& target);
    void LandStar();
    void SendDataBack();
    void ClickFailHandle(Vec2 screenPixel);
    void LoseChance();

    // Outcomes
    void DecideRound();
    void ShowFailure();
    void ShowSuccess();
    void CloseOtherWindows() const;
    void NextRound();
    void Forfeit();

    PicturePair* m_Pair = nullptr;
    std::vector<PictureView*> views;
    PersonItems* m_PersonItems = nullptr;
    PVPDifferentFoundItemsBar* m_FoundItemsBar = nullptr;

    std::vector<PictureLoader> loaders; // by round, then by picture
    size_t current = 0;                 // among the loaders
    std::vector<SpriteClip*> spriteClips_1;
    // Lives until the round is over, and owns what must not go on after that.
    std::unique_ptr<Object> openRound;
    int levelid = 0;
    int round = 0;
    int foundItemCount = 0; // in this picture, as far as their stars have landed
    int chance = fullChances;
    int continuesErrorAmount = 0;
    std::optional<PVPGameSuccessContextData> win; // once the race is won
    double lastTime = 0;                          // of a miss
    float dataBackTimer = 0;
    std::vector<int> dataBackClips; // seconds from find to find
};

} // namespace vistrel::challenge

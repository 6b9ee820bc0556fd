#pragma once

#include "modes/museum/MuseumReports.h"
#include "shell/windows/UIWindowBase.h"

namespace vistrel {
class Image;
class Label;
class Skeleton;
} // namespace vistrel

namespace vistrel::museum {

// The capsule machine. It gives pets in the first pet system, and food in the second. What is drawn is stored before
// the machine begins to move.
class UIPetGashaponWindow : public UIWindowBase {
public:
    // What the pets' windows do at a tap on the machine.
    static void OpenByButton();

    // From the current pool, in which every copy that the player owns makes a pet rarer. -1 when it is empty.
    static int LotteryPet();
    // Counts the draws, which move on from pool to pool. A pool that can give nothing is logged, and ends the list.
    static std::vector<int> GetPetFoodList(int times);
    static void AddFoodProp(const std::vector<int>& foodList);

    Button* openButton = nullptr;
    Button* GetADBtn() const { return m_AdGetBtn; }
    Button* GetCloseBtn() const { return m_CloseBtn; }
    // The video button then draws once without a video, while that lesson runs.
    void SetTutorial(const Object& lesson) { tutorial = lesson; }
    // Runs once, when the next foods are shown.
    void SetAnimOverAction(Action action) { animOverAction = std::move(action); }

    void ShowWindow(const WindowContext& context) override;
    void HideWindow(Action onComplete) override;
    void RefreshText() override;

private:
    WindowTraits InitWindowCoreData() const override {
        return {.sortID = 1020, .windowData = {.windowSite = UIWindowSite::Normal}};
    }
    void InitWindowOnAwake() override;
    void BeforeDestroyWindow() override;

    // These three store their draw even when the window has gone, as it may have by the end of a video.
    static void OnMessageReceived(UIPetGashaponWindow* window);
    static void DrawPet(UIPetGashaponWindow* window, int petID, bool isFree);
    static void DrawFood(UIPetGashaponWindow* window, int times);

    VideoOffer Video() const;
    void Ask(const VideoOffer& video);
    void CheckFirstVisit();
    void OnOpenButtonClick();
    void FreeGetBtnOnClick();
    void AdGetBtnOnClick();
    void RefreshFreeBtn();
    Routine CountDownToFreeDraw();

    Routine ShowPet(int petID);
    Routine ShowFood(std::vector<int> foodList);
    Routine RunMachine(int quality);
    // While it is, taps and the back key wait.
    void SetBusy(bool isBusy);
    Action EndOfDraw();

    Skeleton* m_DBComponent = nullptr;
    Image* m_BallImage = nullptr;
    Component* chuteClip = nullptr;
    Node* m_BtnList = nullptr;
    Button* m_FreeGetBtn = nullptr;
    Button* m_AdGetBtn = nullptr;
    Button* m_CloseBtn = nullptr;
    Label* m_FreeGetText = nullptr;
    Node* m_Mask = nullptr;

    bool first = false;
    int targetPetID = 0;
    Ref<const Object> tutorial;
    Action animOverAction;
    RoutineHandle countDown;
    Tween fade;
};

} // namespace vistrel::museum

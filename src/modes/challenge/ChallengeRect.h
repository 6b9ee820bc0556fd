#pragma once

#include "engine/input/Pointer.h"
#include "shell/menu/panels/BaseMenuRect.h"

namespace vistrel {
class Image;
class Label;
} // namespace vistrel

namespace vistrel::challenge {

// The cards of the race and of the endless mode, side by side. The one in front shows its scores and can be played.
class SliderGroup : public Component, public ClickHandler, public DragHandler {
public:
    enum Mode { Race = 1, Endless = 2 };

    void RefreshView();
    void ResetToTargetItem(int index);

    void Wake() override;
    void Update() override;
    // A card that stands behind comes to the front.
    void OnClick(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnDragEnd(const PointerEvent& event) override;

private:
    // Whether the screen has another width than before.
    bool AdaptPad();
    // The page of a wide window is lower.
    void FitHeight() const;
    void PlaceCards();
    void OnChangeButtonClick(int index);
    void OnPlayButtonClick();
    // The speed is in design units a frame.
    void ResetNearBy(float speed);
    void CountDown();
    void RefreshScoreText();

    Node* m_Contents = nullptr;
    Node* m_Mode1 = nullptr;
    Node* m_Mode2 = nullptr;
    Image* m_LeftBtnImage = nullptr;
    Image* m_RightBtnImage = nullptr;
    Label* m_ModeText = nullptr;
    Node* m_PlayIconTransform = nullptr;
    Node* m_CountdownTransform = nullptr;
    Label* m_CountdownText = nullptr;
    Label* m_HightestScoreText = nullptr;
    Label* m_WeekScoreText = nullptr;
    int m_CurrentModeID = Endless;
    float m_PaddingOffset = 0;
    float m_Xcache = 0;
    float lastStep = 0;
    int64_t lastStepFrame = 0;
    bool needCountdown = false;
    float timer = 1;
};

// The menu's panel for the race, the endless mode and the ranking.
class ChallengeRect : public BaseMenuRect {
public:
    void Show(Action onComplete) override;
    void Wake() override;

private:
    SliderGroup* m_SliderGroup = nullptr;
};

} // namespace vistrel::challenge

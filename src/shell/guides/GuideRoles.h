#pragma once

// What the guides ask of the level windows that they teach. The windows implement these.

namespace vistrel {

class Node;

// A window whose picture can be zoomed.
class IZoomLessonHost {
public:
    // True switches the pinch off.
    virtual void CloseZoom(bool close) = 0;
    virtual void CloseScroll(bool /*close*/) {}
    // Zooms in by half and out again; each of the two, and the rest between them, takes that long.
    virtual void Tutor_Zoom(float seconds) = 0;
    // Where the fingers are shown. Null: in the middle of the screen.
    virtual const Node* Tutor_Picture() const { return nullptr; }

protected:
    ~IZoomLessonHost() = default;
};

// The classic big map.
class IBigMapGuideHost : public IZoomLessonHost {
public:
    // The first entry of the target list and the first goal that is still to be found; null when there is none.
    virtual Node* GetFirstBigMapShowItem() = 0;
    virtual Node* GetFirstItem() = 0;
    // Marks that goal. Its node becomes inactive when it is found.
    virtual void MarkTulItem(Node& goal) = 0;

protected:
    ~IBigMapGuideHost() = default;
};

// The endless mode.
class IEndlessGuideHost {
public:
    // While it is set, taps on targets count although play has not started.
    bool onTutorial = false;

    virtual Node& Tutor_GetTargetTypePos() = 0;
    virtual Node& Tutor_GetRemainSizeTextPos() = 0;
    virtual Node& Tutor_GetTimerPos() = 0;
    // Puts the magnifier on the spawned item of that index, if there is one.
    virtual void MarkItem(int index) = 0;
    // True until the player has found that item.
    virtual bool HasMarkedItem() const = 0;

protected:
    ~IEndlessGuideHost() = default;
};

} // namespace vistrel

#pragma once

// The small parts of the museum's page and windows.

#include "engine/ui/Button.h"
#include "modes/museum/Contexts.h"

namespace vistrel {
class Label;
}

namespace vistrel::museum {

// A button that tells when it is pressed and released.
class MuseumButton : public Button {
public:
    Signal<> onPointerDown;
    Signal<> onPointerUp;

    void OnPress(const PointerEvent& event) override;
    void OnRelease(const PointerEvent& event) override;
};

// Leads to the task of the moment, and shows whether it is done.
class MuseumTaskBtn : public Component {
public:
    // The tip comes after all that the UnaskedQueue holds.
    void CheckTask(bool showTip);
    Button* GetTaskBtn() const { return GetNode().Get<Button>(); }

    void Wake() override;
    void Update() override;

private:
    bool isTipDue = false;
};

// A panel that slides up over the foot of the page, for one stand. In a wide window it takes the corner away from that.
// It is no window of the manager's.
class StandPanel : public Component {
public:
    virtual void ShowWindow(const PaintingListWindowContextData& stand);
    // The list of floors goes back to where it was.
    virtual void HideWindow(Action onComplete);
    // The same, but the next panel returns there too.
    void HideKeepingPosition();
    // The list goes to that floor.
    void HideTowards(int floorID);
    void HideWindowDirectly();

    bool IsShown() const { return isShown; }
    Button* GetCloseBtn() const { return Child<Button>("Container/Close"); }
    const PaintingListWindowContextData& CurrentData() const { return currentData; }

    void Wake() override;
    void LateUpdate() override;

protected:
    virtual void OnHiding() {}
    int Key() const { return StandID::Key(currentData.floorID, currentData.tableID); }
    bool IsTable() const { return currentData.type == WebMuseumThingsConfig::curio; }
    // How the depth reports name the stand.
    std::string Target() const { return Concat(currentData.floorID, currentData.tableID); }

    PaintingListWindowContextData currentData;

private:
    void SlideOut(Action onComplete);

    Node* containerRect = nullptr;
    float lockY = 0;
    bool isShown = false;
    Tween enterTwn;
};

// Spares: nothing in the game uses these.

// These size a list of the staff's windows to its children, and answer the height.
class LayoutGroupBase : public Component {
public:
    virtual float Repaire() { return 0; }
    virtual void Repaire(float /*height*/) {}
};

class GridLayoutCtrl : public LayoutGroupBase {
public:
    using LayoutGroupBase::Repaire;
    float Repaire() override;
};

class VerticalLayoutCtrl : public LayoutGroupBase {
public:
    float Repaire() override;
    void Repaire(float height) override { GetNode().SetHeight(height); }
};

// For developers: writes the frame rate into the label on its node, and shows the sprites of the shipped bundle
// "LEL/Atlas.vexel3d" if someone has put one there.
class ShowFPS : public Component {
public:
    void Wake() override;
    void Update() override;

private:
    Label* label = nullptr;
    float seconds = 0;
    int frames = 0;
};

} // namespace vistrel::museum

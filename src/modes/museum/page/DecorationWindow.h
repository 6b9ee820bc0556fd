#pragma once

#include "modes/museum/page/Widgets.h"

namespace vistrel {
class Image;
class Label;
class ScrollView;
} // namespace vistrel

namespace vistrel::museum {

class DecorationWindow;
class PopTip;

// The card of one look in that panel.
class TableFrameItem : public Component {
public:
    void SetInfo(const MuseumAppearanceConfig& look, DecorationWindow& panel);
    void RefreshInfo();

    void Wake() override;

private:
    enum class State { Video, Available, NotObtained, InUse };

    State CurrentState() const;
    void PutButtonOnClick();

    MuseumAppearanceConfig config;
    DecorationWindow* decorationWindow = nullptr;
    Image* showingImg = nullptr;
    Image* stageImage = nullptr;
    Node* selectedImage = nullptr;
    Node* freeTip = nullptr;
    Label* stageText = nullptr;
};

// The panel of a stand in decoration mode: the looks that it can be given, and those still to be earned.
class DecorationWindow : public StandPanel {
public:
    void ShowWindow(const PaintingListWindowContextData& stand) override;
    void PutTableFrameInfo(const MuseumAppearanceConfig& look);
    // Says what a look needs, or asks for its video.
    void ShowTipAnimtion(const MuseumAppearanceConfig& look);
    void RefreshAllItems();

    void Wake() override;

private:
    void OnHiding() override;
    void AskForVideo(int lookID);

    Label* titleText = nullptr;
    PopTip* lockTip = nullptr;
    ScrollView* list = nullptr;
    Node* generalContent = nullptr;
    Node* levelContent = nullptr;
};

} // namespace vistrel::museum

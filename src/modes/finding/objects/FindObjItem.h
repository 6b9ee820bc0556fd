#pragma once

#include "engine/scene/Component.h"
#include "modes/level/lists/LevelItemData.h"

namespace vistrel {

class Image;
class Label;

// The card of a find-objects level. A tap plays it, offers the video that opens it, or says what must come first.
class FindObjItem : public Component {
public:
    // Once. `previousID` is of the level whose pass opens this one.
    void SetInfo(const LevelItemData& level, int previousID);
    const LevelItemData& Data() const { return data; }

    // The caller saves the progress.
    void Unlock();
    void EnterGame() const;

    void Wake() override;
    void OnDestroy() override;

private:
    void DrawState();
    void SetShowingImage();
    void PlayButtonOnClick();
    void OfferVideo();
    void PackageButtonOnClick();
    void SetPackageButton();

    LevelItemData data;
    Image* showingImg = nullptr;
    Label* levelnameText = nullptr;
};

} // namespace vistrel

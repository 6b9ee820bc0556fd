#pragma once

#include "core/base/MMEventManager.h"
#include "engine/scene/Component.h"
#include "modes/level/lists/ChapterItemData.h"
#include "shell/player/RedDotHelper.h"

#include <memory>

namespace vistrel {

class Image;
class Label;
class Node;

// The card of a find-hidden chapter, with its stars or the countdown to the next free picture. A tap opens the chapter
// window, or says how many stars the chapter asks for.
class ChapterItem : public Component, public MMEventListener<RedDotHelper::RedDotEvent> {
public:
    void SetInfo(std::shared_ptr<ChapterItemData> data);

    void Wake() override;
    void Update() override;
    void OnMMEvent(const RedDotHelper::RedDotEvent& event) override;

protected:
    virtual void SetShowingImage();

    std::shared_ptr<ChapterItemData> chapterData;
    Image* showingImg = nullptr;

private:
    void SetTexts();
    void CheckRedImg();
    void PlayButtonOnClick() const;

    Image* homeImg = nullptr;
    Label* titleText = nullptr;
    Label* descriptionText = nullptr;
    Node* starImg = nullptr;
    Node* lockImg = nullptr;
    Node* newImg = nullptr;
    Node* redImg = nullptr;
    double nextTickTime = 0;
};

// The banner of the daily or the special chapter, which has an emblem in place of a preview.
class FindHideSpChapter : public ChapterItem {
private:
    void SetShowingImage() override;
};

} // namespace vistrel

#pragma once

#include "engine/scene/Node.h"

namespace vistrel {

class VideoPlayer;

// An entry of the more-games panel. Every entry plays the same video.
struct MoreGameItemInfo {
    int index = 0; // counted from 1
};

// A cell of that panel: a still picture that gives way to the looping video once that runs.
class VideoItem : public Component {
public:
    // For another entry than before, it goes back to the still picture.
    void SetInfo(MoreGameItemInfo info);
    void StartLoad();
    int Index() const { return itemInfo.index; }

    void Wake() override;

private:
    MoreGameItemInfo itemInfo;
    Node* m_ADImage = nullptr;
    VideoPlayer* videoPlayer = nullptr;
};

// A column of promotion videos, which shows itself when it starts. Only the cells in view exist.
class MoreGameRect : public Component {
public:
    void Show(Action onComplete);

    void Wake() override;
    void Start() override { Show({}); }

private:
    void Recycle();

    Node* layout = nullptr;
    std::vector<VideoItem*> videoItemList;
};

} // namespace vistrel

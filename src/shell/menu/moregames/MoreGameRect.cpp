#include "shell/menu/moregames/MoreGameRect.h"

#include "core/base/Debuger.h"
#include "core/base/SystemDefine.h"
#include "core/content/ResourcesUtils.h"
#include "engine/scene/Templates.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/ScrollView.h"
#include "engine/video/VideoPlayer.h"

namespace vistrel {
namespace {

constexpr int entryCount = 8;
constexpr float cellHeight = 1100;
constexpr float cellStep = cellHeight + 60;
constexpr float topOffset = 100;
constexpr float bottomMargin = 54;
constexpr float riseUnits = 1000;
constexpr float riseSeconds = 0.3f;

} // namespace

void VideoItem::Wake() {
    m_ADImage = Child("Still");
    videoPlayer = Child<VideoPlayer>("Video");
    videoPlayer->onStarted.Add(this, [this] { m_ADImage->SetActive(false); });
}

void VideoItem::SetInfo(MoreGameItemInfo info) {
    if (info.index == itemInfo.index)
        return;
    itemInfo = info;
    videoPlayer->Stop();
    m_ADImage->SetActive(true);
}

void VideoItem::StartLoad() {
    Debuger::Log("Loading the video of entry ", itemInfo.index);
    videoPlayer->Play(ResourcesUtils::GetVideoStreamingPathByName("FacebookVideo.mp4"));
}

void MoreGameRect::Wake() {
    layout = Child("Viewport/Content");
    layout->SetHeight(cellStep * entryCount + 2 * bottomMargin);
    Child<ScrollView>("Viewport")->onMoved.Add(this, [this] { Recycle(); });
}

void MoreGameRect::Show(Action onComplete) {
    const int viewCount = std::min<int>(entryCount, std::ceil(SystemDefine::RealHeight() / cellHeight) + 1);
    while (std::ssize(videoItemList) < viewCount)
        videoItemList.push_back(Templates::I().Instantiate("UIPrefab/VideoItem", *layout).Get<VideoItem>());
    Recycle();

    CanvasGroup& m_CG = GetNode().GetOrAdd<CanvasGroup>();
    m_CG.alpha = 0;
    const float restY = GetNode().Position().y;
    GetNode().SetY(restY - riseUnits);
    tween::Sequence(this)
        .Append(tween::MoveY(GetNode(), restY, riseSeconds))
        .Join(tween::Fade(m_CG, 1, riseSeconds))
        .OnComplete(std::move(onComplete));
}

// An entry always falls to the same cell, so a fling past several entries leaves no gap.
void MoreGameRect::Recycle() {
    const int viewCount = std::ssize(videoItemList);
    const int passed = std::floor((layout->Position().y - topOffset) / cellStep);
    const int first = std::clamp(passed, 0, entryCount - viewCount);
    for (int row = first; row < first + viewCount; ++row) {
        VideoItem& cell = *videoItemList[row % viewCount];
        if (cell.Index() == row + 1)
            continue;
        cell.SetInfo({row + 1});
        cell.GetNode().SetY(-(cellHeight / 2 + cellStep * row));
        cell.StartLoad();
    }
}

} // namespace vistrel

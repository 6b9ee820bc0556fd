// From a tap on the picture to a find or a miss.

#include "modes/level/picture/PictureGameWindow.h"

#include "engine/input/Input.h"
#include "modes/level/picture/PictureView.h"
#include "modes/level/views/ErrorItem.h"
#include "modes/level/views/SpriteClip.h"

namespace vistrel {
namespace {

constexpr int missesPerRound = 5;

} // namespace

void PictureGameWindow::OnClick(const PointerEvent& event) {
    const std::vector<Node*> hits = Input::I().RayCast(event.screenPixel);
    if (!IsInGame() || hits.empty() || !hits.front()->GetAbove<PictureView>())
        return;
    CloseTipWindow();
    SpriteClip* target = TargetAt(hits);
    const bool isMarkRunning = GetErrorItem().Activate();
    if (target && !isMarkRunning)
        return ClickSuccessHandle(*target);
    if (!target && std::ranges::count(hits, missAreaTag, &Node::tag) == 0 && !(isMarkRunning && traits.missSpreads))
        return;
    if (!isMarkRunning)
        clickErrorCount = (clickErrorCount + 1) % missesPerRound;
    ClickFailHandle(event.screenPixel);
}

void PictureGameWindow::FullMarks() {
    for (SpriteClip* target : spriteClips)
        if (!target->completed)
            ClickSuccessHandle(*target);
}

// The front-most one. A tap area on a second copy of the picture stands for the target with its id.
SpriteClip* PictureGameWindow::TargetAt(const std::vector<Node*>& hits) const {
    const auto hit = std::ranges::find(hits, SpriteClip::tapAreaTag, &Node::tag);
    if (hit == hits.end())
        return nullptr;
    const auto target = std::ranges::find(spriteClips, (*hit)->GetAbove<SpriteClip>()->id, &SpriteClip::id);
    return target == spriteClips.end() ? nullptr : *target;
}

void PictureGameWindow::ClickSuccessHandle(SpriteClip& target) {
    const bool wasPassed = progress->IsPassed();
    clickErrorCount = 0;
    target.Complete();
    SendAdjust_FoundItem(target.index);
    progress->RecordFind(target.id);
    ComputeStarCount(FoundCount());

    CheckCloseGlassToolView(target);
    ShowFind(target, progress->IsPassed() && !wasPassed);
}

} // namespace vistrel

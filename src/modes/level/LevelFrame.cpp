#include "modes/level/LevelFrame.h"

#include "core/base/PlatformUtils.h"

namespace vistrel {
namespace {

// For what hangs on one edge; else zero.
Vec2 BeyondItsEdge(const Node& bar) {
    return (bar.AnchorMin() + bar.AnchorMax() - Vec2{1, 1}) * bar.Size();
}

} // namespace

LevelFrame::LevelFrame(const Node& window)
    : m_Room(window.Field("aboveBanner")), m_TopBar(window.Field("topContainer")), m_Tray(window.Field("bar")),
      m_Boosters(window.FindField("boosters")), m_Mask(window.Field("maskObj")) {}

void LevelFrame::Fit() {
    bannerHeight = PlatformUtils::GetBannerHeight();
    m_Room->Stretch({.bottom = bannerHeight});
    fittedSize = m_Room->Size();
}

bool LevelFrame::TakeResize() {
    const Vec2 before = std::exchange(fittedSize, m_Room->Size());
    return before != fittedSize;
}

float LevelFrame::TopBarHeight() const {
    return BeyondItsEdge(*m_TopBar).y;
}

Tween LevelFrame::Enter(const Object& play) {
    Tween entering = tween::Sequence(play);
    for (Node* bar : {m_TopBar, m_Tray, m_Boosters}) {
        if (!bar)
            continue;
        // The edge is looked up in every frame, since the layout may change meanwhile.
        const auto slide = [bar](float left) {
            if (const Vec2 away = BeyondItsEdge(*bar); away != Vec2{})
                bar->SetPosition(away * left);
        };
        slide(1);
        entering.Join(tween::Value(*bar, 1, 0, enterSeconds, slide).SetEase(Ease::OutCubic));
    }
    return entering;
}

} // namespace vistrel

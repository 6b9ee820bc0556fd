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

bool LevelFrame::HasColumn() const {
    return m_Tray->AnchorMin().y != m_Tray->AnchorMax().y;
}

Tween LevelFrame::Enter(const Object& play) {
    Tween entering = tween::Sequence(play);
    for (Node* bar : {m_TopBar, m_Tray, m_Boosters}) {
        const Vec2 away = bar ? BeyondItsEdge(*bar) : Vec2{};
        if (away == Vec2{})
            continue;
        bar->SetPosition(away);
        entering.Join(tween::Move(*bar, {}, enterSeconds).SetEase(Ease::OutCubic));
    }
    return entering;
}

} // namespace vistrel

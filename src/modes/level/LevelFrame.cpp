#include "modes/level/LevelFrame.h"

#include "core/base/PlatformUtils.h"

namespace vistrel {

LevelFrame::LevelFrame(const Node& window)
    : m_Room(window.Field("aboveBanner")), m_TopBar(window.Field("topContainer")), m_Tray(window.Field("bar")),
      m_Mask(window.Field("maskObj")) {}

void LevelFrame::Fit() {
    bannerHeight = PlatformUtils::GetBannerHeight();
    m_Room->Stretch({.bottom = bannerHeight});
}

float LevelFrame::TopBarHeight() const {
    return m_TopBar->Size().y;
}

Tween LevelFrame::Enter(const Object& play) {
    m_TopBar->SetY(m_TopBar->Size().y);
    m_Tray->SetY(-m_Tray->Size().y);
    return tween::Sequence(play)
        .Append(tween::MoveY(*m_TopBar, 0, enterSeconds).SetEase(Ease::OutCubic))
        .Join(tween::MoveY(*m_Tray, 0, enterSeconds).SetEase(Ease::OutCubic));
}

} // namespace vistrel

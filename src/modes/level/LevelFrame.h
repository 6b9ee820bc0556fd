#pragma once

#include "engine/motion/Tween.h"

namespace vistrel {

// What surrounds every level: the top bar, the tray, the room that a banner leaves them, and the mask over it all. Its
// nodes are those of the template parts "Parts/LevelFrame" and "challenge/Frame".
class LevelFrame {
public:
    static constexpr float enterSeconds = 0.5f;

    explicit LevelFrame(const Node& window);

    // For each play: a banner is not always the same.
    void Fit();
    float BannerHeight() const { return bannerHeight; }
    float TopBarHeight() const;
    // Slides both bars in.
    Tween Enter(const Object& play);

    // The mask takes all taps, also those on the buttons.
    void SetMasked(bool masked) { m_Mask->SetActive(masked); }
    bool IsMasked() const { return m_Mask->IsActiveSelf(); }

private:
    Node* m_Room;
    Node* m_TopBar;
    Node* m_Tray;
    Node* m_Mask;
    float bannerHeight = 0;
};

} // namespace vistrel

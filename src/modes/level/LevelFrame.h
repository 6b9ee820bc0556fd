#pragma once

#include "engine/motion/Tween.h"

namespace vistrel {

// What surrounds every level: the top bar, the tray, the room that a banner leaves them, and the mask over it all. Its
// nodes are those of the template parts "Parts/LevelFrame" and "challenge/Frame".
//
// In a wide window, a level's controls can stand in one column on its right, 900 wide. Its template decides that, with
// "Parts/ColumnLevel" in place of "Parts/LevelFrame". Any other template does the same by hand: what belongs into the
// column gets `"WidePlace": {"anchor": "right-stretch", "size": [900, 0]}`, the hindmost of that has a child
// "Parts/Column" for its ground, and the picture gets `"WidePlace": {"anchor": "stretch", "inset": [0, 0, 900, 0]}`.
// The code of such a level asks Screen::IsWide() whether the column is there.
class LevelFrame {
public:
    static constexpr float enterSeconds = 0.5f;

    explicit LevelFrame(const Node& window);

    // For each play: a banner is not always the same.
    void Fit();
    // True once after the room has changed.
    bool TakeResize();
    float BannerHeight() const { return bannerHeight; }
    // What the top bar takes of the picture's height: nothing in a column.
    float TopBarHeight() const;
    // Slides the bars in, from the edges on which they hang.
    Tween Enter(const Object& play);

    // The mask takes all taps, also those on the buttons.
    void SetMasked(bool masked) { m_Mask->SetActive(masked); }

private:
    Node* m_Room;
    Node* m_TopBar;
    Node* m_Tray;
    Node* m_Boosters; // null where they are part of the top bar
    Node* m_Mask;
    float bannerHeight = 0;
    Vec2 fittedSize;
};

} // namespace vistrel

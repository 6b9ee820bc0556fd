#pragma once

#include "engine/motion/Routine.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Component.h"

namespace vistrel {

class CanvasGroup;
class FindScanItem;
class Image;
class Label;
class Node;
class PictureView;
class SpriteClip;

// The scanner booster: a beam sweeps down and up the darkened picture and leaves rings around some open targets.
// It sits on the window's root.
class Scanner : public Component {
public:
    struct Pace {
        float firstRevealSeconds = 0.2f;
        float sweepUpSeconds = 1.2f;
    };

    // Those that are neither found nor revealed.
    std::vector<SpriteClip*> Unrevealed(const std::vector<SpriteClip*>& targets) const;
    // Reveals a few of the candidates; the more there are, the more.
    void Scan(const std::vector<SpriteClip*>& candidates, Pace pace, Action onEnd);
    // The target has been found.
    void Forget(const SpriteClip& target);
    // For a new picture.
    void Clear();

    void Wake() override;
    void LateUpdate() override;

private:
    // A bright copy of a revealed target, in front of the darkness.
    struct Likeness {
        Image* image;
        Ref<SpriteClip> target;
    };

    Routine Sweep(std::vector<Ref<SpriteClip>> chosen, Pace pace, Action onEnd);
    Routine Reveal(std::vector<Ref<SpriteClip>> chosen, float firstSeconds);
    Tween MoveBeam(float direction, float seconds);
    void Brighten();
    // How many were revealed, in place of how many scanners are left.
    void ShowCount(bool show);

    PictureView* m_View = nullptr;
    CanvasGroup* scanMask = nullptr;
    Node* m_Likenesses = nullptr;
    Node* scanImage = nullptr;
    Node* scanIcon = nullptr;
    Node* m_ScanCount = nullptr;
    Label* scanGetNumText = nullptr;
    Node* m_Rings = nullptr;

    std::map<int, Ref<FindScanItem>> findScanItemDic; // by clip id, from the moment that a target is chosen
    std::vector<Likeness> likenesses;
    Tween countHiding;
    RoutineHandle sweep;
};

} // namespace vistrel

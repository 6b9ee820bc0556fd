#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

#include <vector>

namespace vistrel {

class Image;
class PictureView;
class SpriteClip;
struct SitePicture;

// The two copies of a picture of differences, which pan and zoom together: the template part "Parts/PicturePair". Each
// difference is drawn over the first copy, and has an unseen twin on the second that takes taps too.
class PicturePair : public Component {
public:
    // Returns the targets of the first copy.
    std::vector<SpriteClip*> Build(const SitePicture& picture);
    void Clear();
    // The target with the same id on the other copy; null when there is none.
    SpriteClip* GetOtherSpriteClip(const SpriteClip& target) const;
    // Takes a difference out of play, and circles it on both copies.
    void SetSuccessTip(SpriteClip& target, bool animated);

    void Wake() override;
    void Update() override;

private:
    struct Copy {
        PictureView* view = nullptr;
        Image* mainImage = nullptr;
        std::vector<SpriteClip*> spriteClips;
        std::vector<std::pair<SpriteClip*, Node*>> circles;
    };

    void Fit();
    // On the screen, tap areas and circles have a least size.
    static void FitMarks(const Copy& copy);

    std::array<Copy, 2> copies;
    Vec2 fittedSize;
};

} // namespace vistrel

#include "modes/level/picture/PicturePair.h"

#include "engine/scene/Templates.h"
#include "engine/ui/Image.h"
#include "modes/level/picture/PictureView.h"
#include "modes/level/picture/SitePicture.h"
#include "modes/level/views/SpriteClip.h"
#include "modes/level/views/SuccessedTip.h"
#include "shell/windows/widgets/OperateHandle.h"

namespace vistrel {
namespace {

constexpr float gap = 28;
constexpr float circleSeconds = 0.35f;
constexpr float circleMargin = 1.25f;
constexpr float largestCircle = 0.32f; // of the picture's width

Node& Circle(SpriteClip& target, bool animated) {
    Node& circle = Templates::I().Instantiate("UIPrefab/SuccessedTip", *target.GetNode().Parent());
    circle.Get<SuccessedTip>()->Show({}, &target.GetNode());
    if (animated) {
        Image& ring = *circle.Get<Image>();
        ring.fillAmount = 0;
        tween::Fill(ring, 1, circleSeconds);
    }
    return circle;
}

void FitCircle(Node& circle, const SpriteClip& target) {
    const Vec2 area = target.GetRaycastRect().Size();
    const float side = std::min(std::max(area.x, area.y) * circleMargin, largestCircle * circle.Parent()->Size().x);
    circle.SetSize({side, side});
}

} // namespace

void PicturePair::Wake() {
    for (size_t i = 0; i < copies.size(); ++i) {
        const Node& frame = *Child(Concat("mainImage_", i + 1));
        copies[i].view = frame.Child<PictureView>("View");
        copies[i].mainImage = frame.Child<Image>("View/mainImage");
        copies[i].view->onFitted.Add(this, [&copy = copies[i]] { FitMarks(copy); });
    }
    GetNode().GetOrAdd<OperateHandleThird>().SetTargetRects(copies[0].view->Content(), copies[1].view->Content());
}

void PicturePair::Update() {
    if (GetNode().Size() != fittedSize)
        Fit();
}

// Both copies are as large as the room allows, in the picture's own proportions: one above the other, or side by side.
void PicturePair::Fit() {
    fittedSize = GetNode().Size();
    const Vec2 picture = copies[0].view->Content().Size();
    const auto scaleIn = [&](Vec2 room) { return std::min(room.x / picture.x, room.y / picture.y); };
    const float stacked = scaleIn({fittedSize.x, (fittedSize.y - gap) / 2});
    const float abreast = scaleIn({(fittedSize.x - gap) / 2, fittedSize.y});
    const Vec2 size = picture * std::max(stacked, abreast);
    const Vec2 first = abreast > stacked ? Vec2{-(size.x + gap) / 2, 0} : Vec2{0, (size.y + gap) / 2};
    for (float side = 1; const Copy& copy : copies) {
        Node& frame = *copy.view->GetNode().Parent();
        frame.SetSize(size);
        frame.SetPosition(first * std::exchange(side, -1));
    }
}

std::vector<SpriteClip*> PicturePair::Build(const SitePicture& picture) {
    Clear();
    copies[0].view->Content().SetSize(picture.size);
    Fit();
    for (Copy& copy : copies) {
        copy.mainImage->sprite = picture.main;
        copy.view->SetPicture(picture.size, picture.size);
        for (const SitePicture::Piece& piece : picture.pieces) {
            SpriteClip& target = picture.PlaceTarget(piece, piece.id, copy.mainImage->GetNode(), &copy != &copies[0]);
            copy.spriteClips.push_back(&target);
        }
        FitMarks(copy);
    }
    return copies[0].spriteClips;
}

void PicturePair::FitMarks(const Copy& copy) {
    for (SpriteClip* target : copy.spriteClips)
        target->FitTapArea(SpriteClip::minLength / copy.view->RestScale());
    for (const auto& [target, circle] : copy.circles)
        FitCircle(*circle, *target);
}

void PicturePair::Clear() {
    for (Copy& copy : copies) {
        copy.spriteClips.clear();
        copy.circles.clear();
        copy.mainImage->sprite = nullptr;
        copy.mainImage->GetNode().DestroyChildren();
    }
}

SpriteClip* PicturePair::GetOtherSpriteClip(const SpriteClip& target) const {
    for (const Copy& copy : copies)
        for (SpriteClip* other : copy.spriteClips)
            if (other->id == target.id && other != &target)
                return other;
    return nullptr;
}

void PicturePair::SetSuccessTip(SpriteClip& target, bool animated) {
    for (Copy& copy : copies)
        for (SpriteClip* clip : copy.spriteClips)
            if (clip->id == target.id) {
                clip->Complete();
                Node& circle = Circle(*clip, animated);
                FitCircle(circle, *clip);
                copy.circles.emplace_back(clip, &circle);
            }
}

} // namespace vistrel

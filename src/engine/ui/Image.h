#pragma once

#include "engine/draw/Sprite.h"
#include "engine/ui/Graphic.h"

namespace vistrel {

// Which part of an image its fill amount shows: from the left, from the bottom, or clockwise from the top. Templates
// write "horizontal", "vertical" and "radial".
enum class FillMethod { Horizontal, Vertical, Radial };
bool ReadJson(const Json& json, FillMethod& method);

// A sprite in its node's rectangle, tinted by the colour; without a sprite, the plain colour. A sprite with a border is
// drawn as a nine-slice, unless it is tiled, rounded or filled radially.
class Image : public Graphic {
public:
    SpritePtr sprite;
    bool preserveAspect = false; // as large as fits, in the middle
    bool cover = false;          // keeps its aspect and fills the rectangle; the rest is cropped
    float borderScale = 1;       // of a nine-slice; borders also shrink by themselves where there is no room
    float cornerRadius = 0;

    bool tiled = false; // repeated at its own size times the tile scale
    float tileScale = 1;
    Vec2 uvOffset; // scrolls the picture, which repeats; in whole pictures, y up

    // A nine-slice or a rounded image gets shorter and keeps its ends; any other is cut off.
    float fillAmount = 1;
    FillMethod fillMethod = FillMethod::Horizontal;
    bool fillReversed = false; // from the right, from the top, or anticlockwise

    // Both are multiplied with the colour.
    Color gradientTop;
    Color gradientBottom;
    bool grey = false;
    bool additive = false;
    // It points in the reading direction, as an arrow does. Nine-slices and partly filled images flip by themselves.
    bool flips = false;

    // By path, as Sprite::Load. One that is missing is logged as an error, and the old one stays.
    void SetSprite(std::string_view path);
    // A unit for each of the sprite's pixels.
    void SetNativeSize();

    void Draw(DrawList& list) override;
    bool Flips() const override;
    Vec2 PreferredSize() override;

    template <class F> friend void Describe(F& f, Image& r) {
        Describe(f, static_cast<Graphic&>(r));
        f("sprite", r.sprite);
        f("preserveAspect", r.preserveAspect);
        f("cover", r.cover);
        f("borderScale", r.borderScale);
        f("cornerRadius", r.cornerRadius);
        f("tiled", r.tiled);
        f("tileScale", r.tileScale);
        f("uvOffset", r.uvOffset);
        f("fillAmount", r.fillAmount);
        f("fillMethod", r.fillMethod);
        f("fillReversed", r.fillReversed);
        f("gradientTop", r.gradientTop);
        f("gradientBottom", r.gradientBottom);
        f("grey", r.grey);
        f("additive", r.additive);
        f("flips", r.flips);
    }
};

namespace tween {

// Owned by the image's node.
Tween Fill(Image& image, float amount, float seconds);

} // namespace tween

} // namespace vistrel

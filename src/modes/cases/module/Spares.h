#pragma once

// Spares: small parts for the module's templates that none of them uses at present.

#include "engine/ui/Image.h"

namespace vistrel::cases {

// The outline of an ellipse, in its graphic's colour.
class CircleView : public Graphic {
public:
    int segments = 48;
    float xradius = 50;
    float yradius = 50;
    float lineWidth = 4;

    // Clockwise from the top, and back to it.
    std::vector<Vec2> CreatePoints() const;
    void Draw(DrawList& list) override;

    template <class F> friend void Describe(F& f, CircleView& r) {
        Describe(f, static_cast<Graphic&>(r));
        f("segments", r.segments);
        f("xradius", r.xradius);
        f("yradius", r.yradius);
        f("lineWidth", r.lineWidth);
    }
};

// An ordinary image under another name.
class MaskImage : public Image {};

// The base of a slot in the list that holds something other than a case.
class HomeItemBase : public Component {
public:
    using OnClickItemCallback = std::function<void(int listIndex, int resIndex)>;

    virtual void OnClickItem() {
        if (onClickItemCallback)
            onClickItemCallback(listIndex, resIndex);
    }
    virtual void SetImage(SpritePtr) {}
    virtual void SetItemInfo(int listPos, int resPos) { std::tie(listIndex, resIndex) = std::pair(listPos, resPos); }
    virtual void FixViewState(int /*curLevel*/) {}

    int GetListIndex() const { return listIndex; }
    int GetResIndex() const { return resIndex; }
    void SetOnClickItemCallback(OnClickItemCallback callback) { onClickItemCallback = std::move(callback); }

private:
    int listIndex = -1;
    int resIndex = -1;
    OnClickItemCallback onClickItemCallback;
};

class HomeItemAd : public HomeItemBase {
public:
    Ref<Image> img;
};

} // namespace vistrel::cases

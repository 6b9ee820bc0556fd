#include "modes/finding/objects/ClipAnimations.h"

#include "engine/base/Time.h"
#include "engine/ui/Image.h"
#include "modes/level/picture/FindSprite.h"

namespace vistrel {
namespace {

constexpr float shortestSeconds = 0.1f;

Action RestorePosition(Node& node) {
    return [&node, start = node.Position()] { node.SetPosition(start); };
}

class DoMove : public BaseAnimation {
    Action Begin() override {
        Loop(tween::Move(GetNode(), ToVec2(record.endValue).value_or(Vec2{}), Duration()));
        return RestorePosition(GetNode());
    }
};

class DoRotate : public BaseAnimation {
    // The record's angles are the world's.
    Vec3 InParent(Vec3 euler) const { return euler + Vec3{0, 0, -GetNode().Parent()->WorldRotation()}; }

    void ApplyStartValue() override {
        if (const auto start = ToVec3(record.startValue))
            GetNode().SetEuler(InParent(*start));
    }

    Action Begin() override {
        Loop(tween::Rotate(GetNode(), InParent(ToVec3(record.endValue).value_or(Vec3{})), Duration()));
        return [this, start = GetNode().Euler()] { GetNode().SetEuler(start); };
    }
};

class DoScale : public BaseAnimation {
    void ApplyStartValue() override { GetNode().SetScale(ToVec2(record.startValue).value_or(GetNode().Scale())); }

    Action Begin() override {
        Loop(tween::Scale(GetNode(), ToVec2(record.endValue).value_or(Vec2{1, 1}), Duration()));
        return [this, start = GetNode().Scale()] { GetNode().SetScale(start); };
    }
};

class DOColor : public BaseAnimation {
    void ApplyStartValue() override {
        image = &GetNode().GetOrAdd<Image>();
        image->color = ToColor(record.startValue).value_or(image->color);
    }

    Action Begin() override {
        Loop(tween::Tint(*image, ToColor(record.endValue).value_or(Color::White()), Duration()));
        return [this, start = image->color] { image->color = start; };
    }

    Image* image = nullptr;
};

class DoPath : public BaseAnimation {
    Action Begin() override {
        const std::vector<double>& numbers = record.wayPoints;
        if (numbers.empty() || numbers.size() % 3 != 0)
            return {};
        std::vector<Vec2> wayPoints;
        for (size_t i = 0; i < numbers.size(); i += 3)
            wayPoints.push_back({static_cast<float>(numbers[i]), static_cast<float>(numbers[i + 1])});
        const PathType type = record.pathType == 0 ? PathType::Linear : PathType::CatmullRom;
        Loop(tween::FollowPath(GetNode(), std::move(wayPoints), Duration(), type, record.closePath));
        return RestorePosition(GetNode());
    }
};

class DoFrameAnim : public BaseAnimation {
public:
    DoFrameAnim(const std::vector<std::string>& names, std::span<const SpritePtr> sprites) {
        for (const std::string& name : names)
            spriteAtlas.push_back(FindSprite(sprites, name));
    }

    void RestartValue() override {
        spriteAtlas.clear();
        record.framClipsName.clear();
    }

    void Update() override {
        if (!onPlayMode || spriteAtlas.size() < 2)
            return;
        timer += Time::Delta();
        if (timer < Duration() + Rest())
            return;
        timer = 0;
        startFrame = false;
        index = (index + 1) % spriteAtlas.size();
        Show(spriteAtlas[index]);
    }

private:
    Action Begin() override {
        image = &GetNode().GetOrAdd<Image>();
        timer = static_cast<float>(record.duration);
        startFrame = true;
        index = 0;
        return [this, startSprite = image->sprite, startSize = GetNode().Size()] {
            Show(startSprite);
            GetNode().SetSize(startSize);
        };
    }

    // How much longer than the others this frame stays.
    double Rest() const {
        if (startFrame)
            return record.startDelayTime;
        return index + 1 == spriteAtlas.size() ? record.startDelayTime + record.endDelayTime : 0;
    }

    // An image without a sprite would be a white square.
    void Show(const SpritePtr& sprite) {
        image->SetEnabled(sprite != nullptr);
        if (!sprite)
            return;
        image->sprite = sprite;
        image->SetNativeSize();
    }

    Image* image = nullptr;
    std::vector<SpritePtr> spriteAtlas;
    float timer = 0;
    size_t index = 0;
    bool startFrame = true;
};

// What an animation of that type changes, as its record holds it.
std::vector<double> ValueOf(const Node& node, int type) {
    if (type == BaseAnimation::Rotate)
        return {node.Euler().x, node.Euler().y, node.WorldRotation()};
    if (type == BaseAnimation::Scale)
        return {node.Scale().x, node.Scale().y, 1};
    if (const Image* image = node.Get<Image>(); image && type == BaseAnimation::Colour)
        return {image->color.r, image->color.g, image->color.b, image->color.a};
    return {node.Position().x, node.Position().y, 0};
}

BaseAnimation* AddOfType(Node& node, const ClipAnimation& record, std::span<const SpritePtr> sprites) {
    switch (record.animtionType) {
    case BaseAnimation::Move:
        return &node.Add<DoMove>();
    case BaseAnimation::Rotate:
        return &node.Add<DoRotate>();
    case BaseAnimation::Scale:
        return &node.Add<DoScale>();
    case BaseAnimation::Colour:
        return &node.Add<DOColor>();
    case BaseAnimation::Frames:
        return &node.Add<DoFrameAnim>(record.framClipsName, sprites);
    case BaseAnimation::Path:
        return &node.Add<DoPath>();
    default:
        return nullptr;
    }
}

} // namespace

BaseAnimation* BaseAnimation::Add(Node& node, const ClipAnimation& record, std::span<const SpritePtr> sprites) {
    BaseAnimation* animation = AddOfType(node, record, sprites);
    if (animation) {
        animation->record = record;
        animation->ApplyStartValue();
    }
    return animation;
}

void BaseAnimation::RestartValue() {
    if (record.animtionType == Path)
        record.wayPoints.clear();
    else
        record.endValue = ValueOf(GetNode(), record.animtionType);
}

void BaseAnimation::PlayAnimation() {
    if (onPlayMode)
        return;
    restore = Begin();
    onPlayMode = restore != nullptr;
}

float BaseAnimation::Duration() const {
    return std::max(static_cast<float>(record.duration), shortestSeconds);
}

void BaseAnimation::Loop(const Tween& pass) {
    seq = tween::Sequence(this)
              .Wait(static_cast<float>(record.startDelayTime))
              .Append(pass.SetEase(static_cast<Ease>(record.curve)))
              .Wait(static_cast<float>(record.endDelayTime))
              .SetLoops(Forever, static_cast<LoopType>(record.loopType));
}

// Spares: nothing in the game calls these.
ClipAnimation BaseAnimation::GetClipAnimation() const {
    ClipAnimation written = record;
    if (record.animtionType != Frames && !onPlayMode)
        written.startValue = ValueOf(GetNode(), record.animtionType);
    if (written.framClipsName.size() < 2)
        written.framClipsName.clear();
    return written;
}

void BaseAnimation::StopAnimation() {
    onPlayMode = false;
    seq.Kill();
    Invoke(std::exchange(restore, {}));
}

} // namespace vistrel

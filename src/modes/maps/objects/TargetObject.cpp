#include "modes/maps/objects/TargetObject.h"

#include "modes/maps/objects/HintMark.h"
#include "modes/maps/shell/CommonUtils.h"

namespace vistrel::maps {

TargetObject& TargetObject::Create(const TargetData& data, Node& parent) {
    Node& node = CommonUtils::Instantiate("GoalObj", parent);
    node.SetLayers(parent.layer);
    TargetObject& target = node.GetOrAdd<TargetObject>();
    target.Init(data);
    return target;
}

void TargetObject::Init(const TargetData& data) {
    Image = &GetNode().GetOrAdd<SpriteRenderer>();
    Box = &GetNode().GetOrAdd<BoxCollider>();
    Data = data.Copy();
}

void TargetObject::SetParam() {
    Node& node = GetNode();
    if (Data.Pos != Vec2{})
        node.SetPosition(Data.Pos);
    if (Data.Scale != Vec2{})
        node.SetScale(Data.Scale);
    node.SetEuler(Data.Rotation);
    if (Data.Layer > 0)
        Image->sortingOrder = Data.Layer;
    node.name = Data.Name;
}

void TargetObject::SetShowTime(int seconds) {
    constexpr float leadSeconds = 0.1f;
    constexpr float fadeSeconds = 0.6f;
    m_fadeTween.Kill();
    SetNodeActive(true);
    if (seconds <= 0)
        return Appear();
    Box->SetEnabled(false);
    Image->SetAlpha(0);
    m_fadeTween = tween::Fade(*Image, 1, fadeSeconds).SetDelay(leadSeconds + seconds).OnComplete([this] { Appear(); });
}

void TargetObject::Appear() {
    ShowImmediately();
    onAppeared.Emit();
}

void TargetObject::ShowImmediately() {
    std::exchange(m_fadeTween, {}).Kill();
    SetNodeActive(true);
    Box->SetEnabled(true);
    Image->SetAlpha(1);
}

void TargetObject::ShowHint(bool flag) {
    Data.IsShowHint = flag;
    if (flag)
        ShowImmediately();
    const Vec2 scale = GetNode().Scale();
    Child<HintMark>(HintMark::nodeName)->Show(flag, {1 / scale.x, 1 / scale.y});
}

// Spares: nothing in the game calls these.
void TargetObject::SetTarSize(float rateX, float rateY) {
    const Vec2 size = Image->WorldBounds().Size();
    const Vec2 scale = GetNode().Scale();
    Box->size = Vec2{std::abs(rateX * size.x / scale.x), std::abs(rateY * size.y / scale.y)};
}

void TargetObject::SaveConfig() {
    const Node& node = GetNode();
    Data.Pos = node.Position();
    Data.Rotation = node.Euler();
    Data.Scale = node.Scale();
    Data.Layer = Image->sortingOrder;
    const bool isTarget =
        Data.tType == TargetType::TargetType_Target || Data.tType == TargetType::TargetType_TargetCommon;
    const std::string& group = node.Parent()->name;
    if (isTarget && node.name != Concat("wave_", Data.Wave) && group.find("wave_") != group.npos)
        Data.Wave = ParseInt(Split(group, '_')[1]).value_or(Data.Wave);
}

} // namespace vistrel::maps

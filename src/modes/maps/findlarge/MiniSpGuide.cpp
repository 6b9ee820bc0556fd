#include "modes/maps/findlarge/MiniSpGuide.h"

#include "modes/maps/shell/CommonUtils.h"

namespace vistrel::maps {
namespace {

constexpr Vec2 HandPosDelta{0.4f, -0.3f};
constexpr const char* tap = "dianji";

void Mark(Node& mark, Vec2 place) {
    mark.SetActive(true);
    mark.SetPosition(place);
}

} // namespace

MiniSpGuide& MiniSpGuide::Create(Node& parent) {
    Node& node = CommonUtils::Instantiate("MiniSpTip", parent);
    node.SetLayers(parent.layer);
    return *node.Get<MiniSpGuide>();
}

void MiniSpGuide::Wake() {
    SpHand = Child<Skeleton>("SpHand");
    Tip_Green = Child("Tip_Green");
    Tip_White1 = Child("Tip_White1");
    Tip_White2 = Child("Tip_White2");
}

void MiniSpGuide::Hide() {
    tween::KillAll(SpHand->GetNode());
    for (Node* part : {&SpHand->GetNode(), Tip_Green, Tip_White1, Tip_White2})
        part->SetActive(false);
}

void MiniSpGuide::PlaceHand(Vec2 place, int times) {
    Hide();
    Mark(SpHand->GetNode(), place + HandPosDelta);
    if (!SpHand->IsPlaying())
        SpHand->Play(tap, times);
}

void MiniSpGuide::ShowTap(Vec2 place, Action call) {
    PlaceHand(place, 1);
    Mark(*Tip_White1, place);
    tween::Delay(SpHand->GetNode(), 0.5f, std::move(call));
}

void MiniSpGuide::ShowDrag(Vec2 start, Vec2 end, Action call) {
    PlaceHand(start, 1);
    Mark(*Tip_White1, start);
    Mark(*Tip_White2, end);
    tween::Move(SpHand->GetNode(), end + HandPosDelta, 1.5f).OnComplete(std::move(call));
}

void MiniSpGuide::ShowTarget(Vec2 place) {
    Hide();
    Mark(*Tip_Green, place);
}

void MiniSpGuide::ShowHand() {
    SetNodeActive(true);
    PlaceHand({}, Skeleton::forEver);
}

} // namespace vistrel::maps

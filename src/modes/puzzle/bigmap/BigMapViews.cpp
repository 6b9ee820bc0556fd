#include "modes/puzzle/bigmap/BigMapViews.h"

#include "engine/scene/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "modes/scenes/engine/ClipImage.h"
#include "modes/scenes/engine/ZuTrigger.h"
#include "modes/scenes/format/Script.h"

namespace vistrel {
namespace {

constexpr float smallestTapSide = 120;
constexpr float driftUnits = 200;
constexpr float driftSeconds = 1.5f;

} // namespace

BigMapClip::BigMapClip(scenes::ZuTrigger& trigger)
    : trigger(trigger), id(trigger.Id()), goalName(trigger.clipName), area(trigger.Script().goalItemLevel) {
    const Vec2 size = trigger.GetNode().Size();
    const float x = std::min(size.x - smallestTapSide, 0.f) / 2;
    const float y = std::min(size.y - smallestTapSide, 0.f) / 2;
    trigger.Img().tapPadding = {x, y, x, y};
}

void BigMapClip::Reveal(bool isOpen) const {
    // The group takes along the skeleton that a clip may have in place of its picture.
    CanvasGroup& group = GetNode().GetOrAdd<CanvasGroup>();
    group.alpha = isOpen ? 1 : 0;
    group.blocksTaps = isOpen;
    trigger.ChangeRaycast(isOpen);
}

// The bar

void BigMapShowItem::Wake() {
    ShowingItem::Wake();
    m_ProcessText = Field<Label>("m_ProcessText");
    GetNode().Get<Button>()->onClick.Add(this, [this] { onTap.Emit(); });
}

void BigMapShowItem::SetNum(int cur, int max) {
    m_ProcessText->SetText(Format("{0}/{1}", cur, max));
    ShowCompleted(cur >= max);
    SetNodeActive(!completed);
}

void BigMapGoalBar::AddEntry(const std::string& goalName, SpritePtr sprite) {
    if (EntryOf(goalName))
        return;
    auto& entry = Templates::I().Instantiate("UIPrefab/bigmap/BigMapShowItem", Row()).Add<BigMapShowItem>();
    if (sprite)
        entry.LoadSprite(static_cast<int>(_showItemPairs.size()), std::move(sprite));
    entry.GetNode().name = goalName;
    entry.onTap.Add(this, [this, &entry] { onEntryTapped.Emit(entry); });
    _showItemPairs.push_back(&entry);
}

BigMapShowItem* BigMapGoalBar::EntryOf(std::string_view goalName) const {
    const auto found = std::ranges::find(_showItemPairs, goalName, &BigMapShowItem::SpriteName);
    return found == _showItemPairs.end() ? nullptr : *found;
}

void BigMapGoalBar::RefreshItemShowBar() {
    std::vector<ShowingItem*> open;
    std::ranges::remove_copy_if(_showItemPairs, std::back_inserter(open), &ShowingItem::completed);
    LayOut(std::move(open));
}

void BigMapGoalBar::Clear() {
    Rewind();
    for (const BigMapShowItem* entry : std::exchange(_showItemPairs, {}))
        entry->GetNode().DestroyNow();
}

// Clouds

void BigMapCloudAnim::Wake() {
    m_Group = GetNode().Get<CanvasGroup>();
    m_Birds = Child("Birds");
    for (const auto& cloud : Child("Clouds")->Children())
        m_Clouds.emplace_back(cloud.get(), cloud->Position());
}

void BigMapCloudAnim::Show() {
    drift.Kill();
    for (const auto& [cloud, place] : m_Clouds)
        cloud->SetPosition(place);
    m_Group->alpha = 1;
    m_Birds->SetActive(true);
    SetNodeActive(true);
}

void BigMapCloudAnim::Hide() {
    drift.Kill();
    SetNodeActive(false);
}

void BigMapCloudAnim::HideCloudAnim() {
    m_Birds->SetActive(false);
    drift.Kill();
    drift = tween::Sequence(this).Append(tween::Fade(*m_Group, 0, driftSeconds).SetEase(Ease::Linear));
    for (const auto& [cloud, place] : m_Clouds) {
        const float x = place.x + (place.x > 0 ? driftUnits : -driftUnits);
        drift.Join(tween::MoveX(*cloud, x, driftSeconds).SetEase(Ease::Linear));
    }
    drift.OnComplete([this] { SetNodeActive(false); });
}

} // namespace vistrel

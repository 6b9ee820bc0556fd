#include "engine/ui/DrawOrder.h"

#include "engine/base/Log.h"
#include "engine/draw/DrawList.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/ImageMask.h"
#include "engine/ui/RectClip.h"
#include "engine/ui/SpriteRenderer.h"

namespace vistrel {
namespace {

using Role = Component::Role;

// Among cameras of one depth the older is drawn first, and the interface last.
std::pair<int, ptrdiff_t> Turn(const Camera* camera) {
    const std::vector<Camera*>& all = Camera::All();
    return {camera ? camera->depth : 0, std::ranges::find(all, camera) - all.begin()};
}

// The front one of those that have a background hides all that is behind it.
const Camera* RearmostSeenCamera() {
    const Camera* rearmost = nullptr;
    for (const Camera* camera : Camera::All())
        if (camera->background && (!rearmost || Turn(rearmost) < Turn(camera)))
            rearmost = camera;
    return rearmost;
}

void DrawGraphic(Graphic& graphic, const Affine& worldToPixel, float alpha, DrawList& list) {
    list.Place(worldToPixel * graphic.DrawnToWorld(), alpha);
    try {
        graphic.Draw(list);
    } catch (...) {
        Log::CaughtException(graphic.GetNode().Path());
    }
}

} // namespace

void DrawOrder::Collect() {
    entries.clear();
    clips.clear();
    masks.clear();
    Visit(Scene::Root(), {});

    if (const Camera* rearmost = RearmostSeenCamera())
        std::erase_if(entries, [&](const Entry& entry) { return Turn(entry.setting.camera) < Turn(rearmost); });
    const auto isBehind = [](const Entry& a, const Entry& b) {
        return a.setting.camera == b.setting.camera ? a.setting.sortingOrder < b.setting.sortingOrder
                                                    : Turn(a.setting.camera) < Turn(b.setting.camera);
    };
    if (!std::is_sorted(entries.begin(), entries.end(), isBehind))
        std::stable_sort(entries.begin(), entries.end(), isBehind);
}

void DrawOrder::Visit(const Node& node, Setting setting) {
    const RectClip* clip = nullptr;
    const ImageMask* mask = nullptr;
    for (const auto& component : node.Components()) {
        if (!component->IsRunning())
            continue;
        if (component->GetRole() == Role::Canvas) {
            const auto& canvas = static_cast<const Canvas&>(*component);
            setting.sortingOrder = canvas.sortingOrder;
            if (!std::exchange(setting.inCanvas, true))
                setting.camera = canvas.camera.Get();
            if (setting.camera && !setting.camera->IsRunning())
                return;
        } else if (component->GetRole() == Role::CanvasGroup) {
            const auto& group = static_cast<const CanvasGroup&>(*component);
            setting.alpha *= Clamp01(group.alpha);
            setting.blocksTaps &= group.blocksTaps;
        } else if (component->GetRole() == Role::RectClip) {
            clip = static_cast<const RectClip*>(component.get());
        } else if (component->GetRole() == Role::ImageMask) {
            mask = static_cast<const ImageMask*>(component.get());
        }
    }

    const auto beginMask = [&](Graphic& shape) {
        Narrow(setting, shape.GetNode().World().Bounds(shape.LocalRect()));
        masks.push_back({&shape, setting.clip, setting.mask});
        setting.mask = static_cast<int>(masks.size()) - 1;
        mask = nullptr;
    };
    if (mask && mask->shape)
        beginMask(*mask->shape);
    for (const auto& component : node.Components()) {
        const Role role = component->GetRole();
        if (!component->IsRunning() || (role != Role::Graphic && role != Role::SpriteRenderer))
            continue;
        auto& graphic = static_cast<Graphic&>(*component);
        Add(graphic, setting, !mask || mask->showsShape);
        if (mask)
            beginMask(graphic);
    }
    if (clip)
        Narrow(setting, node.World().Bounds(node.LocalRect().Shrunk(clip->padding)));

    for (const auto& child : node.Children())
        if (child->IsActive())
            Visit(*child, setting);
}

void DrawOrder::Add(Graphic& graphic, Setting setting, bool seen) {
    if (!seen)
        setting.alpha = 0;
    if (graphic.GetRole() == Role::SpriteRenderer && !setting.inCanvas)
        setting.sortingOrder = static_cast<const SpriteRenderer&>(graphic).sortingOrder;
    if (setting.inCanvas || Camera::All().empty()) {
        entries.push_back({&graphic, setting});
        return;
    }
    for (Camera* camera : Camera::All())
        if (camera->Shows(graphic.GetNode().layer)) {
            setting.camera = camera;
            entries.push_back({&graphic, setting});
        }
}

void DrawOrder::Narrow(Setting& setting, const Rect& worldClip) {
    clips.push_back(setting.clip == none ? worldClip : worldClip.Intersection(clips[setting.clip]));
    setting.clip = static_cast<int>(clips.size()) - 1;
}

void DrawOrder::Draw(DrawList& list) {
    Collect();
    if (const Camera* rearmost = RearmostSeenCamera())
        list.AddQuad({}, {{}, list.PixelSize()}, {}, rearmost->background->WithAlpha(1));
    for (auto first = entries.begin(); first != entries.end();) {
        const auto end = std::find_if(first, entries.end(), [&](const Entry& entry) {
            return entry.setting.camera != first->setting.camera || entry.setting.mask != first->setting.mask;
        });
        DrawRun({first, end}, list);
        first = end;
    }
}

// The entries of a run share their camera and their mask.
void DrawOrder::DrawRun(std::span<const Entry> run, DrawList& list) const {
    const Affine worldToPixel = WorldToPixel(run.front().setting.camera);
    const int mask = run.front().setting.mask;
    if (mask != none) {
        SetClip(masks[mask].clip, worldToPixel, list);
        const auto isSeen = [](const Entry& entry) { return entry.setting.alpha > 0; };
        if (list.IsClippedAway() || std::ranges::none_of(run, isSeen))
            return;
        list.AddStep(DrawList::Step::BeginLayer);
    }
    std::optional<int> clip;
    for (const auto& [graphic, setting] : run) {
        if (std::exchange(clip, setting.clip) != setting.clip)
            SetClip(setting.clip, worldToPixel, list);
        if (setting.alpha > 0 && !list.IsClippedAway())
            DrawGraphic(*graphic, worldToPixel, setting.alpha, list);
    }
    if (mask != none)
        CutLayer(mask, worldToPixel, list);
}

void DrawOrder::CutLayer(int mask, const Affine& worldToPixel, DrawList& list) const {
    SetClip(masks[mask].clip, worldToPixel, list);
    for (; mask != none; mask = masks[mask].outer) {
        list.AddStep(DrawList::Step::BeginShape);
        DrawGraphic(*masks[mask].shape, worldToPixel, 1, list);
        list.AddStep(DrawList::Step::CutByShape);
    }
    list.AddStep(DrawList::Step::EndLayer);
}

void DrawOrder::SetClip(int clip, const Affine& worldToPixel, DrawList& list) const {
    list.SetClip(clip == none ? Rect{{}, list.PixelSize()}
                              : Rect{worldToPixel.Point(clips[clip].min), worldToPixel.Point(clips[clip].max)});
}

std::vector<DrawOrder::Hit> DrawOrder::RayCast(Vec2 screenPixel, bool everything) {
    Collect();
    std::vector<Hit> hits;
    for (auto entry = entries.rbegin(); entry != entries.rend(); ++entry)
        if (IsHit(*entry, screenPixel, everything))
            hits.push_back({&entry->graphic->GetNode(), entry->setting.camera});
    return hits;
}

bool DrawOrder::IsHit(const Entry& entry, Vec2 screenPixel, bool everything) const {
    const auto& [graphic, setting] = entry;
    const bool takesTaps = graphic->takesTaps && setting.blocksTaps;
    if (!takesTaps && !(everything && setting.alpha * graphic->color.a > 0))
        return false;
    const Vec2 world = WorldToPixel(setting.camera).Inverse().Point(screenPixel);
    const Node& node = graphic->GetNode();
    return (setting.clip == none || clips[setting.clip].Contains(world)) && node.World().Determinant() != 0 &&
           graphic->IsHit(node.ToLocal(world));
}

} // namespace vistrel

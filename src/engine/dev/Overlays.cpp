#include "engine/dev/Overlays.h"

#include "engine/base/Strings.h"
#include "engine/base/Time.h"
#include "engine/draw/Renderer.h"
#include "engine/input/Input.h"
#include "engine/ui/DrawOrder.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

#include <ctime>

namespace vistrel {
namespace {

constexpr double secondsPerReading = 0.5;

// A dark band along the bottom (0) or the top (1) of the parent.
Label* AddCaption(Node& parent, float edge, float height) {
    Node& band = parent.AddChild("Caption");
    band.SetAnchors({0, edge}, {1, edge});
    band.SetPivot({0.5f, edge});
    band.SetSizeDelta({0, height});
    band.Add<Image>().color = Color::Black().WithAlpha(0.75f);

    Node& text = band.AddChild("Text");
    text.Stretch({16, 4, 16, 4});
    Label& label = text.Add<Label>();
    label.color = Color::White();
    label.style = {.size = 30, .wrap = true, .richText = false};
    return &label;
}

double ProcessorSeconds() {
    return static_cast<double>(std::clock()) / CLOCKS_PER_SEC;
}

std::string Summary(const Node& node) {
    std::string text = Format("{0}\n{1:0.#} x {2:0.#} at {3:0.#}, {4:0.#}", node.Path(), node.Size().x, node.Size().y,
                              node.Position().x, node.Position().y);
    for (const auto& component : node.Components())
        text += Concat(" · ", TypeName(typeid(*component.get())));
    return text;
}

} // namespace

void FrameStatistics::Wake() {
    label = AddCaption(GetNode(), 1, 56);
    processorSecondsBefore = ProcessorSeconds();
}

void FrameStatistics::Update() {
    ++frames;
    seconds += Time::UnscaledDelta();
    if (seconds < secondsPerReading)
        return;
    const double processorSeconds = ProcessorSeconds() - processorSecondsBefore;
    std::string text =
        Format("{0:F0} fps · {1:F1} ms · time x{2}", frames / seconds, 1000 * processorSeconds / frames, Time::Scale());
    if (Renderer::Exists()) {
        const DrawList& list = Renderer::I().LastList();
        text += Concat(" · ", list.Batches().size(), " batches · ", list.Indices().size() / 3, " triangles");
    }
    label->SetText(text);
    processorSecondsBefore += processorSeconds;
    seconds = frames = 0;
}

void Inspector::Wake() {
    label = AddCaption(GetNode(), 0, 130);
}

void Inspector::LateUpdate() {
    outlinePixels.reset();
    label->SetText({});
    for (const auto& [node, camera] : DrawOrder::I().RayCast(Input::I().PointerPixel(), true))
        if (!node->IsWithin(GetNode())) {
            outlinePixels = (WorldToPixel(camera) * node->World()).Bounds(node->Get<Graphic>()->LocalRect());
            label->SetText(Summary(*node));
            return;
        }
}

void Inspector::Draw(DrawList& list) {
    constexpr float lineWidth = 4;
    constexpr Color magenta{1, 0, 1, 1};
    if (!outlinePixels)
        return;
    const auto [min, max] = list.Transform().Inverse().Bounds(*outlinePixels);
    for (const Rect& side : {Rect{min, {min.x + lineWidth, max.y}}, Rect{min, {max.x, min.y + lineWidth}},
                             Rect{{max.x - lineWidth, min.y}, max}, Rect{{min.x, max.y - lineWidth}, max}})
        list.AddQuad({}, side, {}, magenta);
}

} // namespace vistrel

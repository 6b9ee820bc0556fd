#include "modes/cases/play/DetectiveGame.h"

#include "engine/base/Strings.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Image.h"

namespace vistrel::cases {

void DetectiveGame::InitResView(const GameConfig& config, SpritePtr picture) {
    if (content)
        content->DestroyNow();
    content = &GetNode().AddChild("content");
    const Vec2 whole = picture->Size() * config.scale;
    content->SetSize(whole);
    Image& image = content->Add<Image>();
    image.sprite = std::move(picture);
    image.takesTaps = true;

    std::map<std::string, Node*> nodes;
    for (const GameObjInfo& part : config.part) {
        Node& node = content->AddChild(part.nodeName);
        const Vec2 size{part.width * config.scale, part.height * config.scale};
        node.SetSize(size);
        // The files' offsets are not scaled, and a scaled part grows upwards.
        node.SetPosition({part.dx + (size.x - whole.x) / 2, (whole.y + size.y) / 2 - part.height - part.dy});
        node.SetActive(std::ranges::count(config.hideList, part.name) == 0);
        nodes.emplace(part.nodeName, &node);
    }
    items.clear();
    for (const auto& [doubt, names] : config.decrypt)
        for (const std::string& name : names)
            if (nodes.contains(name))
                items[doubt].push_back(nodes[name]);
    InitContentSize();
}

void DetectiveGame::InitContentSize() {
    if (!content)
        return;
    const Vec2 room = GetNode().Size();
    content->SetScale(std::min(room.x / content->Size().x, room.y / content->Size().y));
}

bool DetectiveGame::IsClickTarget(Vec2 point, int targetIndex) const {
    constexpr float reach = tolerancePixels - 0.01f; // the way through world units blurs whole pixels
    const auto parts = items.find(Concat(targetIndex + 1));
    return parts != items.end() && std::ranges::any_of(parts->second, [&](const Node* part) {
               const Vec2 offPixels = Screen::I().ToPixel(point) - Screen::I().ToPixel(part->WorldPosition());
               return part->WorldBounds().Contains(point) ||
                      (std::abs(offPixels.x) < reach && std::abs(offPixels.y) < reach);
           });
}

Vec2 DetectiveGame::GetTargetPos(int targetIndex) const {
    return items.at(Concat(targetIndex + 1)).front()->WorldPosition();
}

} // namespace vistrel::cases

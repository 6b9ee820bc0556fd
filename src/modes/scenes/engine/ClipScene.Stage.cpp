#include "modes/scenes/engine/ClipScene.h"
#include "core/audio/AudioManager.h"
#include "core/base/Search.h"
#include "engine/base/Time.h"
#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "engine/ui/Image.h"
#include "engine/ui/ScrollView.h"
#include "modes/level/views/Surroundings.h"
#include "modes/scenes/engine/ClipImage.h"
#include "modes/scenes/engine/DecodePage.h"

#include <ranges>

namespace vistrel::scenes {
namespace {

constexpr float screensFootUnits = 50;
constexpr size_t mostVibrations = 8; // or a script that starts one in every frame would fill the memory

Routine VibrateTimes(int count) {
    constexpr float gapSeconds = 0.5f;
    for (int i = 0; i < count; ++i) {
        AudioManager::I().PlayVibrate();
        co_await Seconds{gapSeconds};
    }
}

} // namespace

void ClipScene::ShowSurroundings(Surroundings& surroundings) const {
    for (const DecodePage* page : decodePages)
        if (const ClipImage& picture = page->MainImage(); picture.sprite)
            surroundings.Show(picture.GetNode(), art.FindSprite(Surroundings::NameOf(picture.sprite->name)));
}

void ClipScene::ChangeRoom(const RoomMessage& message) {
    for (const RoomInfo& room : message.roomInfos) {
        DecodePage* const* page = FindRow(decodePages, [&](const DecodePage* p) { return p->Info().id == room.id; });
        if (!page) {
            Log::Warning("a script names the room ", room.id, ", which the scene does not have");
            continue;
        }
        (*page)->Active(false);
        if (room.aniInfos.empty())
            return;
        (*page)->Change(room.aniInfos, room.id == message.actId);
    }
}

void ClipScene::Vibrate(int count) {
    std::erase_if(vibrations, [](const RoutineHandle& vibration) { return !vibration.IsRunning(); });
    if (vibrations.size() < mostVibrations)
        vibrations.push_back(Routines::I().Start(this, VibrateTimes(count)));
}

void ClipScene::ActiveScroll(bool on) {
    if (scroll)
        scroll->SetEnabled(on);
}

void ClipScene::FocusWithTrigger(const ZuTrigger& clip, float seconds, Ease ease) {
    const Vec2 size = GetNode().Size();
    if (!scroll || size.x <= 0 || size.y <= 0)
        return;
    const Vec2 place = -ScrollRectSnapTo(clip.GetNode());
    const Vec2 target{Clamp01(place.x / size.x + 0.5f), Clamp01(place.y / size.y + 0.5f)};
    const auto get = [this] { return scroll->NormalizedPosition(); };
    const auto set = [this](Vec2 position) { scroll->SetNormalizedPosition(position); };
    scrollTween.Kill();
    scrollTween = tween::To(this, get, set, target, seconds).SetEase(ease);
}

void ClipScene::MoveSceneCanvas(const ZuTrigger& dragged) {
    if (!scrollInfo || !scroll->IsEnabled())
        return;
    const Node& clip = dragged.GetNode();
    const Rect reach = Rect::Around(clip.WorldPosition(), GetNode().World().Vector(clip.Size() * clip.Scale()));
    // A clip hangs above the finger. Where the scene fills the screen, the finger ends before the clip is over the
    // edge.
    const bool isAtScreensFoot = Input::I().PointerPixel().y < screensFootUnits * Screen::I().PixelsPerUnit();
    // Only one side counts, even when the scene can go no further that way.
    Vec2 way;
    if (reach.min.x < contentRect.min.x)
        way.x = -1;
    else if (reach.max.x > contentRect.max.x)
        way.x = 1;
    else if (reach.max.y > contentRect.max.y)
        way.y = 1;
    else if (reach.min.y < contentRect.min.y || isAtScreensFoot)
        way.y = -1;
    else
        return;
    const Vec2 position = scroll->NormalizedPosition() + way * (scrollInfo->moveSpeed * Time::Delta());
    scroll->SetNormalizedPosition({Clamp01(position.x), Clamp01(position.y)});
}

void ClipScene::Tutorial(ZuTrigger& clip) {
    if (!tutorialMask) {
        tutorialMask = &GetNode().AddChild("TutorialMask");
        // A page may reach beyond the scene's own rectangle on a screen of another shape.
        const Vec2 margin = Screen::designSize;
        tutorialMask->Stretch({-margin.x, -margin.y, -margin.x, -margin.y});
        Image& image = tutorialMask->Add<Image>();
        image.color = Color::Clear();
        image.takesTaps = true;
    }
    tutorialMask->SetActive(true);

    Node& node = clip.GetNode();
    if (FindRow(lifted, &TutorialInfo::clip, &node))
        return;
    lifted.push_back({&node, node.Parent(), node.SiblingIndex()});
    node.SetParent(GetNode(), Node::Keep::World);
}

void ClipScene::RecoverTutorialTrigger() {
    if (tutorialMask) {
        tutorialMask->SetActive(false);
        tutorialMask->MoveToFront();
    }
    // The last first, so that each finds its siblings as it left them.
    for (const auto& [clip, parent, sibling] : std::exchange(lifted, {}) | std::views::reverse)
        if (!parent->IsWithin(*clip)) {
            clip->SetParent(*parent, Node::Keep::World);
            clip->SetSiblingIndex(sibling);
        }
}

} // namespace vistrel::scenes

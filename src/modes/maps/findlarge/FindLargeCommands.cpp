#include "modes/maps/findlarge/FindLargeCommands.h"
#include "engine/draw/Screen.h"
#include "engine/script/ScriptVocabulary.h"
#include "modes/maps/findlarge/MapManager.h"
#include "modes/maps/findlarge/MapSaveManager.h"
#include "modes/maps/findlarge/MiniMap.h"
#include "modes/maps/shell/CommonUtils.h"
#include "modes/maps/shell/GuideUI.h"
#include "modes/maps/shell/MapRects.h"

namespace vistrel::maps {
namespace {

using Text = const std::string&;
using Words = const Script::Words&;

constexpr int mostMoves = 1000;

bool IsInPlay() {
    return MapManager::Instance() && (MapManager::I().GetIsInMap() || Pilot::Find("MapUI/Yun"));
}

// "2_3" is level 3 of map 2, and "2" its current level.
void Open(Text asset) {
    const std::vector<std::string> parts = Split(asset, '_');
    OpenMapList(SubGameType::FindLarge);
    MapData* map = MapManager::I().GetMap(parts[0]);
    const int level = parts.size() > 1 ? Script::Integer(parts[1]) : MapManager::currentLevel;
    if (!map || (parts.size() > 1 && !map->GetLevel(level)))
        throw std::runtime_error(Concat("there is no map level \"", asset, "\""));
    MapManager::I().LoadMap(parts[0], level);
}

// A point of the box, on the screen and clear of the interface, that `isRight` accepts. The middle is tried first.
std::optional<Vec2> PixelOn(const Node& node, const Camera& camera, const std::function<bool(Vec2)>& isRight) {
    constexpr float shares[] = {0, -0.15f, 0.15f, -0.3f, 0.3f, -0.45f, 0.45f};
    const Rect box = node.Get<BoxCollider>()->WorldBounds();
    for (const float x : shares)
        for (const float y : shares)
            if (const Vec2 pixel = camera.ToPixel(box.Center() + box.Size() * Vec2{x, y});
                Rect{{}, Screen::I().pixelSize}.Contains(pixel) && isRight(pixel) && !CommonUtils::IsOverUI(pixel))
                return pixel;
    return {};
}

// Taps it if it is in reach, and otherwise drags the map towards it.
void Approach(Pilot& pilot, const Node& node) {
    constexpr float longestDrag = 400;
    MapManager& manager = MapManager::I();
    const Camera& camera = *manager.MainCamera;
    // A tap slips, and counts where it ends, but not over the interface.
    const auto hitsIt = [&](Vec2 pixel) {
        pixel += Pilot::slipPixels;
        return manager.HitAt(camera.ToWorld(pixel)) == node.Get<BoxCollider>() && !CommonUtils::IsOverUI(pixel);
    };
    if (const std::optional<Vec2> pixel = PixelOn(node, camera, hitsIt); pixel && !manager.m_isCameraAnimation)
        return pilot.TapAt(*pixel);
    const Vec2 way = (Screen::I().pixelSize / 2 - camera.ToPixel(node.WorldPosition())) / Screen::I().PixelsPerUnit();
    pilot.Drag(*manager.UIRoot,
               {std::clamp(way.x, -longestDrag, longestDrag), std::clamp(way.y, -longestDrag, longestDrag)});
}

void PlayStep(Pilot& pilot, const Node& object, Vec2 pixel) {
    const Camera& camera = *MapManager::I().MiniMapCamera;
    const TriggerEvent* step = MapManager::I().MiniMapGo->WaitingStep(object);
    if (!step || step->OpTyps == MiniMap::Kind::Touch)
        return pilot.TapAt(pixel);
    const Vec2 slipped = pixel + Pilot::slipPixels;
    const bool isHold = step->OpTyps == MiniMap::Kind::Press;
    const Vec2 end = isHold ? slipped : camera.ToPixel(object.Parent()->ToWorld(step->DragPoint_End));
    Pilot::FingerDown(pixel);
    pilot.Frames();
    Pilot::FingerTo(slipped);
    pilot.Wait(step->PressTime + 0.1);
    Pilot::FingerTo(end);
    pilot.Frames(2);
    Pilot::FingerUp(end);
    pilot.Frames(2);
}

void MoveInMiniMap(Pilot& pilot) {
    MapManager& manager = MapManager::I();
    const MiniMap& mini = *manager.MiniMapGo;
    if (manager.CurLevelData->IsMiniAllFound()) {
        pilot.Wait(1);
        if (Node* close = Pilot::Find("btn_miniClose"); close && !manager.CurLevelData->CheckIsAllFound())
            pilot.TapAt(Pilot::MiddlePixel(*close));
        return;
    }
    for (const BoxCollider* box : mini.GetNode().GetAll<BoxCollider>(false)) {
        const Node& object = box->GetNode();
        if (!mini.WaitingStep(object) && !mini.IsCollectable(object))
            continue;
        if (const auto pixel =
                PixelOn(object, *manager.MiniMapCamera, [&](Vec2 at) { return mini.ObjectAt(at) == &object; }))
            return PlayStep(pilot, object, *pixel);
    }
    pilot.Wait(0.2);
}

// The nearest target or closed hiding place, and when none is left the entrance. Null while a wave is on its way.
const Node* NextOnMap() {
    MapManager& manager = MapManager::I();
    std::vector<const BoxCollider*> open;
    for (const TargetObject* target : manager.CurLevelData->Objects())
        open.push_back(target->Box);
    for (const SpineObject* group : manager.SpineObjectList)
        if (group->TargetObj)
            open.insert(open.end(), {group->Box, group->TargetObj->Box});
    std::erase_if(open, [](const BoxCollider* box) { return !box->IsRunning(); });
    if (open.empty())
        return manager.MiniEnter && manager.MiniEnter->IsRunning() ? &manager.MiniEnter->GetNode() : nullptr;
    const auto distance = [&](const BoxCollider* box) {
        return (box->GetNode().WorldPosition() - manager.CameraPos()).Length();
    };
    return &std::ranges::min(open, {}, distance)->GetNode();
}

// One touch, or a short wait.
void Move(Pilot& pilot) {
    MapManager& manager = MapManager::I();
    if (Pilot::Find("btn_ads"))
        pilot.Tap("btn_ads");
    else if (AppStart::I().PauseGame || manager.m_isCameraAnimation)
        pilot.Wait(0.2);
    else if (manager.CheckGuideBlock({GuideType::Pinch}))
        pilot.Pinch(*manager.UIRoot, 0.9f);
    else if (manager.IsMiniMapShow())
        MoveInMiniMap(pilot);
    else if (const Node* next = manager.Guide->Target ? manager.Guide->Target.Get() : NextOnMap())
        Approach(pilot, *next);
    else
        pilot.Wait(0.2);
}

void MoveUntil(Pilot& pilot, const std::function<bool()>& isDone) {
    WaitForMap(pilot);
    for (int moves = 0; !isDone(); ++moves) {
        if (moves == mostMoves) {
            const Node* next = NextOnMap();
            throw std::runtime_error(Concat("the map cannot be played on", next ? " at " + next->name : ""));
        }
        Move(pilot);
    }
}

void WaitForLesson(Pilot& pilot) {
    constexpr double longestDelay = 30;
    WaitForMap(pilot);
    if (!pilot.RunUntil([] { return Pilot::Find("GuideUI"); }, longestDelay))
        throw std::runtime_error("no lesson is shown");
    pilot.Wait(0.5);
}

MapSaveManager& LoadedSave() {
    if (!MapSaveManager::I().GetMap("1"))
        MapSaveManager::I().LoadSave(AllMapConfig::Load());
    return MapSaveManager::I();
}

std::string IsUnlocked(Text mapID) {
    const MapJson* map = LoadedSave().GetMap(mapID);
    return map && map->IsUnlock ? "1" : "0";
}

} // namespace

void WaitForMap(Pilot& pilot) {
    const auto isReady = [] { return IsInPlay() && MapManager::I().IsInLevel() && !Pilot::Find("MapUI/Yun"); };
    if (!pilot.RunUntil(isReady, pilot.patience))
        throw std::runtime_error("no map has opened");
}

void FindOnMap(Pilot& pilot, int count) {
    WaitForMap(pilot);
    const MapLevelData& level = *MapManager::I().CurLevelData;
    const int goal = level.GetProgress().found + std::min(count, level.GetProgress().total - level.GetProgress().found);
    MoveUntil(pilot, [&] { return level.GetProgress().found >= goal; });
}

void EnterMiniMap(Pilot& pilot) {
    WaitForMap(pilot);
    MapManager& manager = MapManager::I();
    for (int moves = 0; !manager.IsMiniMapShow(); ++moves) {
        if (!manager.MiniEnter || moves == mostMoves)
            throw std::runtime_error("no mini-map can be entered");
        if (manager.CheckGuideBlockExcept({GuideType::CollectAll}))
            Move(pilot);
        else
            Approach(pilot, manager.MiniEnter->GetNode());
    }
}

void RegisterFindLargeCommands() {
    ScriptVocabulary& words = ScriptVocabulary::I();
    const auto solve = [](Pilot& pilot) {
        FindOnMap(pilot, mostMoves);
        pilot.WaitFor("btn_continue");
    };
    words.modes["maps"] = {Open, IsInPlay, solve};
    words.commands["maps.find"] = {1, [](Pilot& pilot, Words count) { FindOnMap(pilot, Script::Integer(count[0])); }};
    words.commands["maps.enter"] = {0, [](Pilot& pilot, Words) { EnterMiniMap(pilot); }};
    words.commands["maps.lesson"] = {0, [](Pilot& pilot, Words) { WaitForLesson(pilot); }};
    words.commands["maps.move"] = {0, [](Pilot& pilot, Words) {
                                       WaitForMap(pilot);
                                       Move(pilot);
                                   }};
    words.values["maps.keys"] = {
        [](Text) { return Concat(LoadedSave().KeyNum()); },
        [](Text, Text number) { LoadedSave().AddKey(Script::Integer(number) - LoadedSave().KeyNum()); }};
    words.values["maps.unlocked"] = {IsUnlocked};
}

} // namespace vistrel::maps

#include "modes/maps/search/SearchCommands.h"

#include "engine/draw/Screen.h"
#include "engine/script/ScriptVocabulary.h"
#include "modes/maps/shell/CommonUtils.h"

namespace vistrel::maps {
namespace {

SearchModule* InPlay(SubGameType gameType) {
    auto* mode = static_cast<SearchModule*>(AppStart::FindMapModule(gameType));
    return mode && mode->IsReady() ? mode : nullptr;
}

SearchModule& AwaitPlay(Pilot& pilot, SubGameType gameType) {
    if (!pilot.RunUntil([=] { return InPlay(gameType); }, pilot.patience))
        throw std::runtime_error("no such map is open");
    return *InPlay(gameType);
}

} // namespace

void TapOnMap(Pilot& pilot, MapModuleBase& mode, Vec2 world, bool slips) {
    for (const float size : {mode.MainCamera->halfHeight, mode.NearestZoom(), mode.ZoomMax()}) {
        mode.StopCamera();
        mode.SetCameraSize(size);
        mode.CameraPosLimit(world, false);
        const Vec2 pixel = mode.MainCamera->ToPixel(world);
        if (Rect{{}, Screen::I().pixelSize}.Contains(pixel) && !CommonUtils::IsOverUI(pixel))
            return pilot.TapAt(pixel, slips ? Pilot::slipPixels : Vec2{});
    }
    throw std::runtime_error(Format("the point {0}, {1} of the map cannot be reached", world.x, world.y));
}

void ClearTheView(Pilot& pilot, SearchModule& mode) {
    if (mode.CheckGuideBlock({GuideType::Pinch})) {
        Input::I().FeedWheel(Screen::I().pixelSize / 2, 1);
        pilot.Frames();
    }
    for (const char* button : {"Layer_Guide/touchzone", "Layer_Ads/btn_ads"})
        if (Pilot::Find(button))
            pilot.Tap(button);
    std::ignore = pilot.RunUntil([&] { return !mode.m_isCameraAnimation && !AppStart::I().PauseGame; });
}

void FindTargets(Pilot& pilot, SearchModule& mode, int count) {
    const int goal = std::min(mode.FindCount() + count, mode.TotalCount());
    for (int tries = 3 * count; mode.FindCount() < goal; --tries) {
        if (tries == 0)
            throw std::runtime_error("a target cannot be found");
        ClearTheView(pilot, mode);
        if (const std::vector<Vec2> open = mode.OpenTargets(); open.empty())
            mode.Sp_FindOne(true);
        else
            TapOnMap(pilot, mode, open.front());
    }
}

void TapBesideTargets(Pilot& pilot, SearchModule& mode) {
    ClearTheView(pilot, mode);
    const std::vector<Vec2> open = mode.OpenTargets();
    const auto room = [&](Vec2 point) {
        float nearest = INFINITY;
        for (const Vec2 target : open)
            nearest = std::min(nearest, (target - point).Length());
        return nearest;
    };
    const Vec2 middle = mode.gameType == SubGameType::AI ? Vec2{} : mode.CameraPos();
    std::vector<Vec2> points;
    for (float x = -5; x <= 5; ++x)
        for (float y = -5; y <= 5; ++y)
            points.push_back(middle + Vec2{x, y});
    TapOnMap(pilot, mode, std::ranges::max(points, {}, room), false);
}

void RegisterSearchCommands(const std::string& name, SubGameType gameType,
                            std::function<void(const std::string&)> enter) {
    const auto open = [gameType, enter](const std::string& asset) {
        OpenMapList(gameType);
        enter(asset);
    };
    const auto solve = [gameType](Pilot& pilot) {
        SearchModule& mode = AwaitPlay(pilot, gameType);
        FindTargets(pilot, mode, mode.TotalCount());
        pilot.WaitFor("Layer_NextLevel/btn_nextClose");
    };
    const auto find = [gameType](Pilot& pilot, const Script::Words& count) {
        FindTargets(pilot, AwaitPlay(pilot, gameType), Script::Integer(count[0]));
    };
    const auto miss = [gameType](Pilot& pilot, const Script::Words&) {
        TapBesideTargets(pilot, AwaitPlay(pilot, gameType));
    };
    ScriptVocabulary& words = ScriptVocabulary::I();
    words.modes[name] = {open, [gameType] { return InPlay(gameType) != nullptr; }, solve};
    words.commands[name + ".find"] = {1, find};
    words.commands[name + ".miss"] = {0, miss};
}

} // namespace vistrel::maps

#include "modes/maps/shell/CommonUtils.h"

#include "engine/data/Files.h"
#include "engine/input/Input.h"
#include "engine/scene/Templates.h"
#include "engine/ui/Layout.h"
#include "modes/maps/shell/AppStart.h"
#include "modes/maps/shell/InputManager.h"

namespace vistrel::maps {
namespace {

constexpr float aniSeconds = 0.4f;

Tween ScaleBetween(Node& node, float from, float to) {
    node.SetScale(from);
    return tween::Scale(node, to, aniSeconds).SetEase(Ease::OutQuad);
}

} // namespace

Tween CommonUtils::ShowTipAni(Node& node) {
    return ScaleBetween(node, 0, 1);
}

Tween CommonUtils::HideTipAni(Node& node) {
    return ScaleBetween(node, 1, 0);
}

Tween CommonUtils::ShowButtonScaleAni(Node& node) {
    return ScaleBetween(node, 0.5f, 1).SetUnscaled(); // also behind the pause window that the button opens
}

Tween CommonUtils::ShowWindowAni(Node& node, Action onDone) {
    constexpr float dropHeight = 1000;
    node.SetLocalPosition({0, dropHeight});
    return tween::MoveWorld(node, {}, aniSeconds).SetEase(Ease::OutBounce).OnComplete(std::move(onDone));
}

bool CommonUtils::IsOverUI(Vec2 screenPixel) {
    return !Input::I().RayCast(screenPixel).empty();
}

bool CommonUtils::IsPointerOverUIObject(int fingerid1, int fingerid2) {
    const std::vector<Touch>& touches = Input::I().Touches();
    if (fingerid1 != InputManager::noFinger &&
        IsOverUI(touches.empty() ? Input::I().PointerPixel() : touches[0].screenPixel))
        return true;
    return fingerid2 != InputManager::noFinger && touches.size() > 1 && IsOverUI(touches[1].screenPixel);
}

void CommonUtils::RegisterCamera(Camera* camera, bool atFront) {
    AppStart& app = AppStart::I();
    std::vector<Camera*>& stack = app.cameraStack;
    if (std::ranges::count(stack, camera) > 0)
        return;
    stack.insert(atFront ? stack.begin() : stack.end(), camera);
    // The interface is always at depth 0.
    int depth = static_cast<int>(stack.begin() - std::ranges::find(stack, nullptr));
    app.globalCamera->depth = depth - 1;
    for (Camera* each : stack) {
        if (each)
            each->depth = depth;
        ++depth;
    }
}

void CommonUtils::ClearTack() {
    AppStart::I().cameraStack.clear();
}

Vec2 CommonUtils::BetweenCameras(Vec2 world, const Camera* from, const Camera* to) {
    return WorldToPixel(to).Inverse().Point(WorldToPixel(from).Point(world));
}

float CommonUtils::IconGridX(const ScrollView& strip, const Node& icon) {
    constexpr int iconsBefore = 3;
    const Node& icons = strip.Content();
    const GridLayout& grid = *icons.Get<GridLayout>();
    const float step = (grid.cellSize.x + grid.spacing.x) * icons.Scale().x;
    const int index = icon.SiblingIndex();
    const float x = index <= iconsBefore ? 0 : (iconsBefore - index) * step - 2 * grid.spacing.x;
    return strip.Clamped({x, 0}).x;
}

Node& CommonUtils::Instantiate(std::string_view name, Node& parent) {
    return Templates::I().Instantiate(Concat("UIPrefab/maps/", name), parent);
}

std::string PathUtils::SandBoxDataPath() {
    return Folders::I().data + "/BW/Android/";
}

// Spares: nothing in the game calls these.
std::string CommonUtils::ResetPath(std::string_view from, std::string_view root, std::string_view split) {
    const std::vector<std::string> pieces = Split(ReplaceAll(from, split, "@"), '@');
    return pieces.size() < 2 ? std::string(from) : ReplaceAll(Concat(root, pieces[1]), "//", "/");
}

std::string PathUtils::RawDataPath() {
    return Folders::I().content;
}

std::string PathUtils::ConvertToStreamingURL(std::string_view path) {
    return Concat("file://", RawDataPath(), "/", path);
}

} // namespace vistrel::maps

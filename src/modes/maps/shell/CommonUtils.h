#pragma once

#include "engine/draw/Camera.h"
#include "engine/motion/Tween.h"
#include "engine/ui/ScrollView.h"

namespace vistrel::maps {

struct CommonUtils {
    // Each takes 0.4 s.
    static Tween ShowTipAni(Node& node);
    static Tween HideTipAni(Node& node);
    static Tween ShowButtonScaleAni(Node& node);
    static Tween ShowWindowAni(Node& node, Action onDone = {});

    // Whether something of the interface takes taps there.
    static bool IsOverUI(Vec2 screenPixel);
    // Tests the first touch unless the first id is -1, and the second likewise. The mouse stands in for the first.
    static bool IsPointerOverUIObject(int fingerid1, int fingerid2);

    // The order in which the cameras are drawn over AppStart::globalCamera. Null stands for the interface. One that is
    // there already keeps its place.
    static void RegisterCamera(Camera* camera, bool atFront);
    static void ClearTack();

    // The point that the second camera shows where the first shows this one. Null is the interface's camera.
    static Vec2 BetweenCameras(Vec2 world, const Camera* from, const Camera* to);

    // How far a strip of icons is scrolled so that this one comes into view, with three before it.
    static float IconGridX(const ScrollView& strip, const Node& icon);

    // The template "maps/" + name.
    static Node& Instantiate(std::string_view name, Node& parent);

    // Spares: nothing in the game calls these.

    // `root`, and then what stands between the first and the second `split`. Without a `split`, the path itself.
    static std::string ResetPath(std::string_view from, std::string_view root, std::string_view split);
};

// The application's own folders.
struct PathUtils {
    static std::string SandBoxDataPath();

    // Spares: nothing in the game calls these.
    static std::string RawDataPath();
    static std::string SandBoxBundlePath() { return SandBoxDataPath() + "AB/"; }
    static std::string GetSandBoxPath(std::string_view subPath) { return SandBoxDataPath().append(subPath); }
    static std::string GetAssetBundlePath(std::string_view subPath) { return SandBoxBundlePath().append(subPath); }
    static std::string ConvertToStreamingURL(std::string_view path);
};

} // namespace vistrel::maps

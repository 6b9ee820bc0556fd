#pragma once

#include "engine/base/Math.h"
#include "engine/base/Ref.h"

namespace vistrel {

class Node;

// Plays the game as a player would, through the real input path, running the engine's frames as it goes. It drives
// scripted plays and tests. Whatever cannot be done throws std::runtime_error, saying why.
//
// A path names an active node. Its first name is looked for anywhere, and each further one anywhere below the last:
// "UIPauseWindow/close". Of several matches the front-most counts.
class Pilot {
public:
    // How long it waits, in seconds of frames, for a node to appear or to be in reach.
    double patience = 15;

    // How it taps. Many people double-click everything, and mean one click. A slow hand takes as long as a double
    // click, so that one can compare where the two end.
    enum class Taps { Quick, Slow, Double };
    Taps taps = Taps::Quick;

    void Frames(int count = 1);
    void Wait(double seconds);
    // False when it takes longer.
    [[nodiscard]] bool RunUntil(const std::function<bool()>& condition, double maxSeconds = 10);

    // Null when there is none.
    static Node* Find(std::string_view path);
    Node& WaitFor(std::string_view path);
    void WaitUntilGone(std::string_view path);

    // As under any hand, the finger slips a little before it lifts.
    static constexpr Vec2 slipPixels{0, -2};
    // Waits until the node has come to rest with nothing in front of it, then taps its middle.
    void Tap(std::string_view path);
    void Tap(Node& node, Vec2 slip = slipPixels);
    // Whatever is there, and at once unless that made a double click.
    void TapAt(Vec2 screenPixel, Vec2 slip = slipPixels);
    // From the node's middle, by design units. The finger rests before it lifts, unless it is a fling.
    void Drag(Node& node, Vec2 byUnits, bool fling = false);
    // Two fingers around the node's middle spread (above 1) or close by that factor.
    void Pinch(Node& node, float factor);
    // Drags the scroll views around the node until it is in view.
    void ScrollTo(Node& node);
    // Likewise, in a list that builds its cards only while they are in view.
    void Seek(Node& list, std::string_view path);
    void Back();
    void Type(std::string text);

    // What every gesture is made of. No finger leaves the screen.
    static void FingerDown(Vec2 screenPixel, int finger = 0);
    static void FingerTo(Vec2 screenPixel, int finger = 0);
    static void FingerUp(Vec2 screenPixel, int finger = 0);
    static Vec2 OnScreen(Vec2 pixel);

    // The texts of the active labels on and below the node, a line each.
    static std::string TextOf(const Node& node);
    static Vec2 MiddlePixel(const Node& node);
    // Writes the screen as a PNG.
    static void Shot(const std::string& file);

private:
    void PressAt(Vec2 screenPixel, Vec2 slip);
    void DragPixels(Vec2 from, Vec2 to, bool fling);
};

} // namespace vistrel

#pragma once

#include "engine/base/Math.h"

#include <memory>
#include <vector>

namespace vistrel {

class FolderLock;

// How often what moves is drawn: every other time, or only so while nobody touches anything, or always.
enum class Quality { Low, Standard, High };

struct EngineOptions {
    std::string contentFolder; // empty: "content" beside the program's folder
    std::string dataFolder;    // empty: the user's own
    std::optional<Vec2> pixelSize;
    std::optional<uint64_t> seed;
    // No window and no sound; the screen is drawn only when a picture is asked for.
    bool headless = false;
    float speed = 1;
    std::string title = "Vistrel";
    std::string icon = "app/icon"; // a sprite's path
    // Decoded while the window opens.
    std::vector<std::string> firstAtlases = {"ui", "menu", "Sprites/Atlas/HeadsAtlas"};
};

// The life of everything: all single instances go with it, so there is one engine at a time. It runs the frames.
class Engine {
public:
    static constexpr float frameSeconds = 1 / 60.f;

    // Throws, with a line for the player, when the window cannot be opened or another game has the data folder.
    explicit Engine(const EngineOptions& options);
    Engine(const Engine&) = delete;
    ~Engine();

    static Engine& I();

    // Posted work, input, component steps, late steps, routines, tweens, layout, destruction; then it is drawn.
    void Frame(float seconds = frameSeconds);
    // Frames in real time, until Quit or the window is closed.
    void Run();

    void Quit() { quitting = true; }
    bool IsQuitting() const { return quitting; }
    bool IsHeadless() const { return headless; }

    Quality quality = Quality::Standard;
    // Whether this frame is left out.
    bool SkipsDrawing() const;

private:
    void Step(float seconds);

    std::unique_ptr<FolderLock> dataLock;
    bool headless;
    bool quitting = false;
};

} // namespace vistrel

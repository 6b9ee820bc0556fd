/*
 * Runs the engine with a real SDL window on an offscreen driver and feeds it events, sizes and
 * scenes. Input and window tests push SDL events or resize the window, run frames and read the
 * engine's state. Drawing tests call the renderer directly: its result tells whether it had
 * anything to draw, and the pixels read back tell whether the picture is right. The fixture has to
 * set the driver and the options before it restarts the engine, because the window is created
 * during the start.
 */
#include "engine/draw/Display.h"

#include "engine/base/Random.h"
#include "engine/data/Files.h"
#include "engine/data/Preferences.h"
#include "engine/data/SaveStore.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "support/GameTest.h"

#include <SDL2/SDL.h>
#include <csignal>
#include <fstream>

#include <unistd.h>

namespace vistrel {
namespace {

// The engine with a window of 200 x 400, on a driver that needs no desktop.
class Windowed : public GameTest {
public:
    Windowed() {
        setenv("SDL_VIDEODRIVER", "offscreen", true);
        options.engine.headless = false;
        options.engine.pixelSize = Vec2{200, 400};
        Restart();
        Frames();
    }
    // The environment belongs to the whole process, so tests that follow would otherwise inherit
    // the driver.
    ~Windowed() override { unsetenv("SDL_VIDEODRIVER"); }

    // What the next frame puts into the window.
    static std::vector<uint8_t> Draw() {
        const Vec2 size = Screen::I().pixelSize;
        // Bytes in a row, four for each pixel: a window of 200 x 400 gives 800 a row and 320,000
        // in all.
        const int pitch = 4 * static_cast<int>(size.x);
        std::vector<uint8_t> pixels(pitch * static_cast<size_t>(size.y));
        Renderer::I().DrawScene();
        SDL_RenderReadPixels(SDL_GetRenderer(Display::I().Handle()), nullptr, SDL_PIXELFORMAT_RGBA32, pixels.data(),
                             pitch);
        return pixels;
    }

    void Send(SDL_Event event) {
        // SDL copies the event into its queue, and the frame after it takes it out again.
        SDL_PushEvent(&event);
        Frames();
    }
};

TEST_F(Windowed, ControlMirrorsTheMouseAndLosingFocusLetsGo) {
    std::optional<bool> focus;
    Screen::I().onFocus.Add(Owner::None(), [&](bool focused) { focus = focused; });
    SDL_SetModState(KMOD_LCTRL);
    Send({.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_LEFT, .x = 90, .y = 190}});
    Send({.motion = {.type = SDL_MOUSEMOTION, .x = 50, .y = 100}});
    // A reference to the live list, so the check after the loss of focus sees the new phases.
    const std::vector<Touch>& touches = Input::I().Touches();
    ASSERT_EQ(touches.size(), 2u);
    // SDL counts y from the top and the engine from the bottom, so 100 becomes 300 in a window 400
    // high. The second touch is the first mirrored through the centre (100, 200): (50, 300) gives
    // (150, 100).
    EXPECT_LT((touches[0].screenPixel - Vec2{50, 300}).Length(), 1);
    EXPECT_LT((touches[1].screenPixel - Vec2{150, 100}).Length(), 1);

    Send({.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_FOCUS_LOST}});
    EXPECT_EQ(focus, false);
    EXPECT_EQ(touches.at(1).phase, TouchPhase::Cancelled);
}

TEST_F(Windowed, KeysResizingAndClosingArrive) {
    Send({.key = {.type = SDL_KEYDOWN, .keysym = {.sym = SDLK_ESCAPE}}});
    EXPECT_TRUE(Input::I().WasKeyPressed(Key::Back));
    // A key that is held down sends repeats, which must not count as new presses.
    Send({.key = {.type = SDL_KEYDOWN, .repeat = 1, .keysym = {.sym = SDLK_ESCAPE}}});
    EXPECT_FALSE(Input::I().WasKeyPressed(Key::Back));

    // The keyboard writes Russian.
    Send({.key = {.type = SDL_KEYDOWN, .keysym = {SDL_SCANCODE_V, 0x43C, KMOD_LCTRL}}});
    // The key code is a Cyrillic letter, so the shortcut has to be recognised by the key's place
    // on the keyboard.
    EXPECT_TRUE(Input::I().WasKeyPressed(Key::Paste));

    SDL_SetWindowSize(Display::I().Handle(), 300, 320);
    Send({.type = SDL_QUIT});
    EXPECT_EQ(Screen::I().pixelSize, (Vec2{300, 320}));
    EXPECT_TRUE(Engine::I().IsQuitting());
}

TEST_F(Windowed, TheWindowComesBackAsThePlayerLeftIt) {
    // Without a size in the options the window chooses its own, or takes the one it had last time.
    options.engine.pixelSize = {};
    Restart();
    Frames();
    const Vec2 first = Screen::I().pixelSize;
    EXPECT_GE(first.x, 1.25f * first.y) << "a desktop is wide";

    SDL_SetWindowSize(Display::I().Handle(), 500, 600);
    Frames();
    // The window's size must not be stored among the preferences, or this would lose it.
    Preferences::I().DeleteAll(); // as a logout does
    Restart();
    Frames();
    EXPECT_EQ(Screen::I().pixelSize, (Vec2{500, 600}));

    SDL_SetWindowSize(Display::I().Handle(), 510, 610);
    Wait(1.5);
    Display::I().ToggleFullScreen();
    Wait(1.5);
    Restart();
    // The size is the one from before full screen, so that leaving it later can restore the
    // window.
    EXPECT_EQ(files::Read(dataFolder + "/window.json"),
              R"({"width":510,"height":610,"maximised":false,"fullScreen":true})");

    // The app has to be gone before the file is replaced, or what it writes while closing could
    // cover the bad numbers.
    app.reset();
    clock = nullptr;
    files::Replace(dataFolder + "/window.json", R"({"width": 90000, "height": -3})");
    Restart();
    Frames();
    // The absurd width is cut down to something below 90,000, and the negative height gives way to
    // the default.
    EXPECT_GE(Screen::I().pixelSize.x, first.x);
    EXPECT_LT(Screen::I().pixelSize.x, 90'000);
    EXPECT_EQ(Screen::I().pixelSize.y, first.y);
}

TEST_F(Windowed, ADisplayThatGoesTakesNoSaveAlong) {
    const std::string path = dataFolder + "/star.json";
    SaveStore::I().Flush();
    const auto loseDisplay = [&] {
        // The batch is still open when the process ends, and std::exit doesn't run the destructors
        // of locals. The save must reach the disk without the batch being closed.
        const SaveStore::Batch frame;
        SaveStore::I().Write(path, 3);
        // The signal's default action would kill the process; the test expects it to survive and
        // leave with code 1.
        std::raise(SIGPIPE);
        std::exit(1); // as Xlib does
    };
    // The lambda runs in a child process, so the file is all that the parent can check.
    EXPECT_EXIT(loseDisplay(), testing::ExitedWithCode(1), "");
    EXPECT_EQ(files::Read(path), "3");
}

TEST_F(Windowed, AFrameIsDrawnOnlyWhenItDiffersOrTheWindowNeedsIt) {
    Node& node = Make(R"({"Canvas": {}, "children": [{"name": "Box", "size": [300, 300], "Image": {}}]})").ChildAt(0);
    Image& image = *node.Get<Image>();
    const Pixels dot{1, 1, {1, 2, 3, 255}};
    // Letting go of the old sprite first means that the new texture may get the same address. With
    // the same pixels as well, only a renderer that doesn't compare bare pointers notices the
    // change, which is why this step comes twice.
    const auto show = [&] {
        image.sprite = nullptr;
        image.sprite = Sprite::Whole(std::make_shared<Texture>(dot));
    };
    const Action changes[] = {[&] { node.SetPosition({5, 0}); },
                              [&] { image.color.a = 0.5f; },
                              show,
                              show,
                              [&] { image.sprite->texture->Update(0, 0, dot); },
                              [] { Screen::I().background = Color::Clear(); }};
    Frames();
    for (const Action& change : changes) {
        // Each change must be used up by one draw; otherwise the next round would start with
        // something left to do.
        EXPECT_FALSE(Renderer::I().DrawScene());
        change();
        EXPECT_TRUE(Renderer::I().DrawScene()) << &change - changes;
    }

    SDL_HideWindow(Display::I().Handle());
    node.SetPosition({9, 0});
    // The frames must leave the moved node undrawn while the window is hidden, so that the direct
    // call below still finds a difference.
    Frames();
    EXPECT_TRUE(Renderer::I().DrawScene()) << "it was drawn while nobody could see it";
}

// As a video does behind a window, or while the game is minimised.
TEST_F(Windowed, APictureThatChangesUnseenDoesNotFillTheMemory) {
    const auto megabytes = [] {
        long pages = 0;
        // The first number in the file is the total size and the second the resident one; reading
        // twice into the same variable keeps the second. 25,600 pages of 4,096 bytes would be 100
        // megabytes.
        std::ifstream("/proc/self/statm") >> pages >> pages;
        return static_cast<double>(pages) * sysconf(_SC_PAGESIZE) / (1 << 20);
    };
    Node& node = Make(R"({"Canvas": {}, "children": [{"name": "Box", "size": [300, 300], "Image": {}}]})").ChildAt(0);
    // 512 x 512 pixels of four bytes are exactly one megabyte, so a thousand updates that were all
    // kept would take about 1,000, twice the limit below.
    Pixels picture{512, 512, std::vector<uint8_t>(1 << 20, 255)};
    const TexturePtr texture = std::make_shared<Texture>(picture);
    node.Get<Image>()->sprite = Sprite::Whole(texture);
    // Drawn once before the node is hidden, so the texture is already in use when the updates
    // begin.
    const std::vector<uint8_t> white = Draw();

    node.SetActive(false);
    const double before = megabytes();
    std::ranges::fill(picture.rgba, 128);
    for (int i = 0; i < 1000; ++i)
        texture->Update(0, 0, picture);
    EXPECT_LT(megabytes() - before, 500);
    node.SetActive(true);
    EXPECT_TRUE(Draw() != white) << "the last one is seen";
}

// Small things that move, come, go, change places and colours, some of them behind a mask.
TEST_F(Windowed, WhatIsDrawnInPartsLooksAsIfDrawnAtOnce) {
    constexpr int thingCount = 40;
    Node& canvas = Make(R"({"Canvas": {}, "children": [
        {"anchor": "stretch", "Image": {"color": "#4080C0"}},
        {"name": "Round", "size": [700, 700], "Image": {"cornerRadius": 350}, "ImageMask": {"showsShape": true}},
        {"name": "Plain", "size": [900, 1700]},
        {"name": "Text", "pos": [0, 800], "size": [900, 100], "Label": {"size": 60}}]})");
    const SpritePtr picture = Sprite::Whole(
        std::make_shared<Texture>(Pixels{2, 2, {255, 0, 0, 255, 0, 255, 0, 128, 0, 0, 255, 255, 9, 9, 9, 255}}));
    std::vector<Node*> things;
    const auto place = [](Node& thing) {
        thing.SetPosition({Random::Range(-400.f, 400.f), Random::Range(-800.f, 700.f)});
        thing.SetRotation(Random::Range(0.f, 360.f));
    };
    for (int i = 0; i < thingCount; ++i) {
        // Every third thing goes under the round mask, the others under the plain node.
        Node& thing = canvas.Child(i % 3 ? "Plain" : "Round")->AddChild(Concat(i));
        thing.SetSize({Random::Range(20.f, 120.f), Random::Range(20.f, 120.f)});
        place(thing);
        // Its edges lie in the middle of pixels.
        if (i % 4 == 0) {
            // The size of one pixel in canvas units. A thing 21 pixels wide, centred on a whole
            // pixel position, has its edges 10.5 pixels away, where rounding could differ between
            // a partial and a full draw.
            const float unit = 1 / Screen::I().PixelsPerUnit();
            thing.SetRotation(0);
            thing.SetSize({21 * unit, 21 * unit});
            thing.SetPosition(Vec2{i * 3 - 50.f, i * 4 - 70.f} * unit);
        }
        Image& image = thing.Add<Image>();
        image.sprite = i % 2 ? picture : nullptr;
        image.color.a = Random::Range(0.3f, 1.f);
        things.push_back(&thing);
    }
    for (int round = 0; round < 40; ++round) {
        std::vector<uint8_t> inParts;
        // Five frames build the picture up in parts, each on top of the one before, and only the
        // last is compared. The picks are independent, so one thing may be moved, hidden and
        // recoloured in the same frame.
        for (int frame = 0; frame < 5; ++frame) {
            Node& thing = *things[Random::Range(0, thingCount)];
            place(thing);
            Node& other = *things[Random::Range(0, thingCount)];
            other.SetActive(!other.IsActive());
            // Puts the thing behind its siblings, so overlaps change even where nothing has moved.
            things[Random::Range(0, thingCount)]->SetSiblingIndex(0);
            things[Random::Range(0, thingCount)]->Get<Image>()->grey ^= true;
            // Not in the last frame, so the text has to survive a later draw that didn't touch it.
            if (frame == 3)
                canvas.Child<Label>("Text")->SetText(Concat("Round ", round));
            inParts = Draw();
        }
        // Makes the renderer draw everything anew. The scene hasn't changed since the last partial
        // draw, so both pictures must match byte for byte.
        Renderer::I().ForgetScreen();
        ASSERT_TRUE(inParts == Draw()) << "in round " << round;
    }
}

} // namespace
} // namespace vistrel

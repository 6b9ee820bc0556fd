#pragma once

#include "engine/base/Single.h"
#include "engine/draw/DrawList.h"

struct SDL_Texture;

namespace vistrel {

// Hands the scene to the graphics card. Without a window it draws off the screen, and only for Capture. Making it
// throws, with a line for the player, when nothing can be drawn.
class Renderer : public Single<Renderer> {
public:
    Renderer();
    ~Renderer();

    // A picture of the scene as it is now, of the screen's size.
    Pixels Capture();

    // For the engine: draws the scene into the window, to be seen once it is presented. False, with nothing
    // drawn, when the window shows just this already.
    bool DrawScene();
    void Present();
    // The next frame is drawn in any case.
    void ForgetScreen() { shown.Reset({}); }

    // What was drawn last.
    const DrawList& LastList() const { return list; }

private:
    friend struct UploadedTexture;
    struct Card;

    void ListScene();
    bool IsOnScreen() const;
    void Draw(SDL_Texture* screen);
    void Submit(const DrawList::Batch& batch, SDL_Texture* screen);
    void DrawTriangles(const DrawList::Batch& batch);
    void Prepare(const Texture& texture, bool grey);

    std::shared_ptr<Card> card;
    DrawList list;
    DrawList shown; // its textures may be gone: they are only compared
    Color shownBackground;
};

} // namespace vistrel

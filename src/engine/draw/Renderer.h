#pragma once

#include "engine/base/Single.h"
#include "engine/draw/DrawList.h"

struct SDL_Texture;

namespace vistrel {

// Hands the scene to the graphics card. Without a window it draws off the screen, and only for Capture. Making it
// throws, with a line for the player, when nothing can be drawn.
//
// Where little has changed, only that is drawn anew. A window loses its last picture, so this happens on a copy, which
// is then laid on the window.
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
    std::vector<Rect> FindChanges() const;
    void Draw(SDL_Texture* screen, std::span<const Rect> areas);
    void Submit(const DrawList::Batch& batch, SDL_Texture* screen, const Rect& area);
    void DrawTriangles(const DrawList::Batch& batch, const Rect& area);
    std::span<const int> TrianglesIn(const DrawList::Batch& batch, const Rect& area);
    void Prepare(const Texture& texture, bool grey);

    std::shared_ptr<Card> card;
    DrawList list;
    std::vector<int> seenIndices;
    DrawList shown; // its textures may be gone: they are only compared
    Color shownBackground;
    bool isKept = false; // the card's copy of the screen shows the same
};

} // namespace vistrel

// A picture in tiles that are swapped by dragging.

#include "app/devtools/trials/TestScenes.h"
#include "core/base/Debuger.h"
#include "engine/base/Random.h"
#include "engine/input/Input.h"
#include "engine/scene/Templates.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"

#include <numeric>

namespace vistrel::trials {
namespace {

constexpr const char* pieceTag = "Cell";

// A piece. It is at home in the cell that has its name.
class DragOnPic : public Component, public DragHandler {
public:
    void OnDragBegin(const PointerEvent&) override {
        cell = GetNode().Parent();
        GetNode().SetParent(GetNode().GetAbove<Canvas>()->GetNode(), Node::Keep::World);
        GetNode().Get<Image>()->takesTaps = false;
    }

    void OnDrag(const PointerEvent& event) override { GetNode().SetWorldPosition(event.world); }

    void OnDragEnd(const PointerEvent& event) override {
        const std::vector<Node*> hits = Input::I().RayCast(event.screenPixel);
        if (!hits.empty() && hits[0]->tag == pieceTag) {
            Node& freed = *std::exchange(cell, hits[0]->Parent());
            Place(*hits[0], freed);
        }
        Place(GetNode(), *cell);
        GetNode().Get<Image>()->takesTaps = true;
        if (CheckWin(*cell->Parent()))
            Debuger::Log("Win!!!");
    }

private:
    static void Place(Node& piece, Node& cell) {
        piece.SetParent(cell);
        piece.SetLocalPosition({});
    }

    static bool CheckWin(const Node& board) {
        return std::ranges::all_of(board.Children(), [](const auto& cell) { return cell->Find(cell->name); });
    }

    Node* cell = nullptr;
};

// The board. It cuts its picture into three rows of three.
class ImageCreater : public Component {
public:
    void Wake() override {
        constexpr int side = 3;
        const Vec2 size = picture->Size() / side;
        std::array<int, side * side> tiles;
        std::iota(tiles.begin(), tiles.end(), 0);
        for (int index = 0; index < side * side; ++index) {
            std::swap(tiles[index], tiles[Random::Range(index, side * side)]);
            const int tile = tiles[index];
            const int row = tile / side;
            const Vec2 corner = picture->area.min + size * Vec2(tile % side, row);

            Node& piece = GetNode().AddChild(Concat(index)).AddChild(Concat(tile));
            piece.tag = pieceTag;
            piece.SetSize(GetNode().Size() / side - Vec2{6, 6});
            Image& image = piece.Add<Image>();
            image.sprite = std::make_shared<Sprite>(piece.name, picture->texture, Rect{corner, corner + size});
            image.takesTaps = true;
            piece.Add<DragOnPic>();
        }
    }

    template <class F> friend void Describe(F& f, ImageCreater& r) { f("picture", r.picture); }

private:
    SpritePtr picture;
};

} // namespace

void RegisterTilePuzzle() {
    Templates::I().Register<ImageCreater>("Trials.ImageCreater");
}

} // namespace vistrel::trials

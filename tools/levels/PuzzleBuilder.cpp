#include "levels/PuzzleBuilder.h"

#include "base/Zip.h"
#include "picture/ImageFiles.h"
#include "picture/Svg.h"

namespace vistrel::tools {
namespace {

constexpr std::string_view Mark = "CP";
constexpr int Columns = 8;
constexpr int Rows = 10;
constexpr int CellSide = 120;

} // namespace

bool IsPuzzle(const fs::path& level) {
    return level.parent_path().filename() == "classicpuzzle" && level.filename().string().starts_with(Mark);
}

void BuildPuzzle(const fs::path& level, Outputs& outputs) {
    const Svg drawing(level, 1, Svg::Shadows::Off);
    const Box board = drawing.Bounds();
    if (board.left != 0 || board.top != 0 || board.right != Columns * CellSide || board.bottom != Rows * CellSide)
        throw ContentError(level, 0, "a puzzle has the view box 0 0 960 1200");
    Image picture(board, {255, 255, 255, 255});
    picture.Draw(drawing.Render());

    // The game leaves the mark out of the names of the bundle and of the cells, but not of the preview.
    const LevelName name{"classicpuzzle", "ClassicPuzzle", level.stem()};
    const std::string plain = name.asset.substr(Mark.size());
    std::vector<ZipEntry> entries{{"sprites/maintexture.jpg", EncodeJpeg(picture)}};
    for (int cell = 0; cell < Columns * Rows; ++cell) {
        const Box box = Box{0, 0, CellSide, CellSide}.Moved(cell % Columns * CellSide, cell / Columns * CellSide);
        entries.push_back(
            {"sprites/" + plain.substr(0, 2) + "_" + std::to_string(cell) + ".jpg", EncodeJpeg(picture.Cropped(box))});
    }
    WriteBundle({name.folder, name.group, plain, "classicpuzzle_"}, PackZip(entries),
                drawing.Root().Get("data-cloud") != "true", outputs);
    WritePreview(name, picture, board, outputs);
    WritePainting(name.asset, picture, board, outputs);
}

} // namespace vistrel::tools

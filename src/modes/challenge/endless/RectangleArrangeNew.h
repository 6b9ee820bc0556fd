#pragma once

#include "engine/draw/Sprite.h"

#include <span>

namespace vistrel::challenge {

// Where a picture goes. Board units are picture pixels, and y is the depth below the board's top edge.
struct SpawnItemData {
    // The room that it takes.
    Vec2 Footprint() const { return rotation ? Vec2{sprite->Size().y, sprite->Size().x} : sprite->Size(); }

    Vec2 position; // of a packed picture its top left corner; of a replacement the item's anchored position
    SpritePtr sprite;
    bool rotation = false; // by a quarter turn
};

// Fills the endless board with pictures drawn at random. It is a skyline packer: the filled part grows down from the
// top edge and ends in a row of lines, and the gaps that a picture closes off are filled first.
class RectangleArrangeNew {
public:
    // The places in the result that the guide's two pictures take.
    static constexpr size_t tutorialPlaces[] = {25, 50};

    struct Settings {
        Vec2 regionSize;
        int refreshCount = 1; // so many different pictures are drawn before one may come again
        int intervalPixel = 0;
        int paddingPixel = 0;
        std::span<const std::string_view> tutorial; // none, or a name for each of tutorialPlaces
        int rejectCount = 0;                        // it stops after one failure more
        int mergedThreshold = 0;                    // a line that is no longer joins a neighbour
    };

    struct Line {
        int x = 0;
        int y = 0;
        int length = 0;

        bool operator==(const Line&) const = default;
    };

    // In the order of placing.
    static std::vector<SpawnItemData> Arrange(std::span<const SpritePtr> pictures, const Settings& settings);
    // Sorts the lines from left to right, and merges the short ones.
    static void RefreshMainLine(std::vector<Line>& mainLines, int mergedThreshold);
    // Another picture that fits in the place of that one; none when a hundred tries find none.
    static std::optional<SpawnItemData> GenerateNewSpawnItemData(std::span<const SpritePtr> pictures,
                                                                 const SpawnItemData& shown);

private:
    struct Rectangle {
        int Area() const { return width * height; }

        int x = 0;
        int y = 0;
        int width = 0;
        int height = 0;
    };

    RectangleArrangeNew(std::span<const SpritePtr> pictures, const Settings& settings);

    SpritePtr DrawCandidate();
    // Places the picture at that corner, turned only if it must be, when it fits into that room.
    std::optional<Rectangle> TryPlace(const SpritePtr& picture, const Rectangle& room, int margin);
    bool IsFree(const Rect& area) const;
    bool PlaceInClosedRectangle(const SpritePtr& picture);
    bool PlaceOnOneLine(const SpritePtr& picture);
    bool PlaceAcrossLines(const SpritePtr& picture);
    void CoverLines(size_t first, size_t last, const Rectangle& placed);
    std::vector<size_t> ShallowestFirst() const;

    const std::span<const SpritePtr> pictures;
    const Settings& settings;
    const Rect usable;
    std::vector<int> pool;
    std::vector<Line> mainLines;
    std::vector<Rectangle> closeRectangles;
    std::vector<SpawnItemData> results;
};

} // namespace vistrel::challenge

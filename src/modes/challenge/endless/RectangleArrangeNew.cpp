#include "modes/challenge/endless/RectangleArrangeNew.h"

#include "engine/base/Random.h"
#include "modes/level/picture/FindSprite.h"
#include "shell/windows/GameUtility.h"

#include <numeric>

namespace vistrel::challenge {

RectangleArrangeNew::RectangleArrangeNew(std::span<const SpritePtr> pictures, const Settings& settings)
    : pictures(pictures), settings(settings),
      usable{{}, settings.regionSize - Vec2{2, 2} * static_cast<float>(settings.paddingPixel)},
      mainLines{{0, 0, static_cast<int>(usable.max.x)}} {}

std::vector<SpawnItemData> RectangleArrangeNew::Arrange(std::span<const SpritePtr> pictures, const Settings& settings) {
    constexpr float directStepAbove = 0.9f;
    if (pictures.empty())
        return {};
    RectangleArrangeNew packer(pictures, settings);
    for (int failures = 0; failures <= settings.rejectCount;) {
        const SpritePtr picture = packer.DrawCandidate();
        if (packer.PlaceInClosedRectangle(picture) ||
            (Random::Value() > directStepAbove && packer.PlaceOnOneLine(picture)))
            continue;
        failures = packer.PlaceAcrossLines(picture) ? 0 : failures + 1;
    }
    for (SpawnItemData& result : packer.results)
        result.position += Vec2{1, 1} * static_cast<float>(settings.paddingPixel);
    return std::move(packer.results);
}

SpritePtr RectangleArrangeNew::DrawCandidate() {
    const int count = static_cast<int>(pictures.size());
    if (pool.empty())
        pool = GameUtility::GetRandomRangeIndex(0, count, std::clamp(settings.refreshCount, 1, count));
    const auto drawn = pool.begin() + Random::Range(0, static_cast<int>(pool.size()));
    const SpritePtr& picture = pictures[*drawn];
    pool.erase(drawn);

    for (size_t i = 0; i < std::min(settings.tutorial.size(), std::size(tutorialPlaces)); ++i)
        if (results.size() == tutorialPlaces[i])
            if (SpritePtr forced = FindSprite(pictures, settings.tutorial[i]))
                return forced;
    return picture;
}

std::optional<RectangleArrangeNew::Rectangle> RectangleArrangeNew::TryPlace(const SpritePtr& picture,
                                                                            const Rectangle& room, int margin) {
    const Vec2 corner{static_cast<float>(room.x), static_cast<float>(room.y)};
    for (const bool turned : {false, true}) {
        const Vec2 upright = picture->Size();
        const Vec2 size = turned ? Vec2{upright.y, upright.x} : upright;
        if (size.x + margin > room.width || size.y + margin > room.height || !IsFree({corner, corner + size}))
            continue;
        results.push_back({corner, picture, turned});
        return Rectangle{room.x, room.y, static_cast<int>(size.x), static_cast<int>(size.y)};
    }
    return {};
}

// Lines and closed rectangles only roughly follow the free room: each split shifts its parts by an interval, and a
// merge may drop a span. So the pictures themselves have the last word.
bool RectangleArrangeNew::IsFree(const Rect& area) const {
    return usable.Contains(area.min) && usable.Contains(area.max) &&
           std::ranges::none_of(results, [&](const SpawnItemData& other) {
               return area.Overlaps({other.position, other.position + other.Footprint()});
           });
}

bool RectangleArrangeNew::PlaceInClosedRectangle(const SpritePtr& picture) {
    const int gap = settings.intervalPixel;
    for (auto at = closeRectangles.begin(); at != closeRectangles.end(); ++at) {
        const Rectangle room = *at;
        const std::optional<Rectangle> placed = TryPlace(picture, room, gap);
        if (!placed)
            continue;
        closeRectangles.erase(at);
        if (const int below = room.height - placed->height; below >= 1)
            closeRectangles.push_back({room.x + gap, room.y + placed->height + gap, placed->width, below});
        if (const int beside = room.width - placed->width; beside >= 1)
            closeRectangles.push_back({room.x + placed->width + gap, room.y + gap, beside, room.height});
        return true;
    }
    return false;
}

std::vector<size_t> RectangleArrangeNew::ShallowestFirst() const {
    std::vector<size_t> order(mainLines.size());
    std::iota(order.begin(), order.end(), 0);
    std::ranges::stable_sort(order, {}, [this](size_t index) { return mainLines[index].y; });
    return order;
}

bool RectangleArrangeNew::PlaceOnOneLine(const SpritePtr& picture) {
    const int gap = settings.intervalPixel;
    for (const size_t index : ShallowestFirst()) {
        const Line line = mainLines[index];
        const Rectangle room{line.x, line.y, line.length, static_cast<int>(usable.max.y) - line.y};
        const std::optional<Rectangle> placed = TryPlace(picture, room, 2 * gap);
        if (!placed)
            continue;
        mainLines[index] = {line.x, line.y + placed->height + gap, placed->width + gap};
        if (line.length - placed->width >= 1)
            mainLines.push_back({line.x + placed->width + gap, line.y, line.length - placed->width - gap});
        RefreshMainLine(mainLines, settings.mergedThreshold);
        return true;
    }
    return false;
}

bool RectangleArrangeNew::PlaceAcrossLines(const SpritePtr& picture) {
    bool isSorted = false;
    for (const size_t index : ShallowestFirst()) {
        const int depth = mainLines[index].y;
        size_t first = index, last = index;
        int total = mainLines[index].length;
        while (first > 0 && mainLines[first - 1].y <= depth)
            total += mainLines[--first].length;
        while (last + 1 < mainLines.size() && mainLines[last + 1].y <= depth)
            total += mainLines[++last].length;

        const Rectangle room{mainLines[first].x, depth, total, static_cast<int>(usable.max.y) - depth};
        if (const std::optional<Rectangle> placed = TryPlace(picture, room, 2 * settings.intervalPixel)) {
            CoverLines(first, last, *placed);
            return true;
        }
        if (!std::exchange(isSorted, true))
            std::ranges::stable_sort(closeRectangles, {}, &Rectangle::Area);
    }
    return false;
}

void RectangleArrangeNew::CoverLines(size_t first, size_t last, const Rectangle& placed) {
    const int gap = settings.intervalPixel;
    int need = placed.width + 2 * gap;
    size_t end = first; // of the lines that go
    for (; end <= last; ++end) {
        Line& line = mainLines[end];
        if (line.length >= need) {
            if (line.length > need)
                line = {line.x + need - gap, line.y, line.length - need + gap};
            else
                ++end;
            break;
        }
        if (line.length != 0 && line.y != placed.y)
            closeRectangles.push_back({line.x, line.y, line.length, placed.y - line.y});
        need -= line.length;
    }
    mainLines.erase(mainLines.begin() + first, mainLines.begin() + end);
    mainLines.push_back({placed.x, placed.y + gap + placed.height, placed.width + gap});
    RefreshMainLine(mainLines, settings.mergedThreshold);
}

void RectangleArrangeNew::RefreshMainLine(std::vector<Line>& mainLines, int mergedThreshold) {
    std::ranges::stable_sort(mainLines, {}, &Line::x);
    std::vector<size_t> kept;
    for (size_t i = 0; i < mainLines.size(); ++i) {
        const Line line = mainLines[i];
        Line* target = nullptr;
        if (line.length <= mergedThreshold)
            for (const size_t side : {i - 1, i + 1})
                if (side < mainLines.size() && mainLines[side].y >= line.y &&
                    (!target || mainLines[side].y < target->y))
                    target = &mainLines[side];
        if (target)
            *target = {std::min(line.x, target->x), target->y, line.length + target->length};
        else
            kept.push_back(i);
    }
    for (size_t i = 0; i < kept.size(); ++i)
        mainLines[i] = mainLines[kept[i]];
    mainLines.resize(kept.size());
}

std::optional<SpawnItemData> RectangleArrangeNew::GenerateNewSpawnItemData(std::span<const SpritePtr> pictures,
                                                                           const SpawnItemData& shown) {
    constexpr int mostTries = 100;
    const Vec2 room = shown.sprite->Size();
    for (int tries = 0; tries < mostTries && !pictures.empty(); ++tries) {
        const SpritePtr& picture = pictures[Random::Range(0, static_cast<int>(pictures.size()))];
        if (picture->name == shown.sprite->name)
            continue;
        const Vec2 size = picture->Size();
        if (size.x <= room.x && size.y <= room.y)
            return SpawnItemData{shown.position, picture, shown.rotation};
        if (size.x <= room.y && size.y <= room.x)
            return SpawnItemData{shown.position, picture, !shown.rotation};
    }
    return {};
}

} // namespace vistrel::challenge

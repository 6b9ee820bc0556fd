#include "shell/ads/TimedOffers.h"

#include "engine/data/Record.h"

namespace vistrel {

template <class F> void Describe(F& f, PriceDiscriminateInfo& r) {
    f("purchaseCount", r.purchaseCount);
    f("ADCount", r.ADCount);
    f("itemNum", r.itemNum);
    f("time", r.time);
}

std::optional<OfferTable> ParseOfferTable(std::string_view text) {
    std::optional<OfferTable> table = ParseRecord<OfferTable>(text);
    if (table)
        std::erase_if(*table, [](const PriceDiscriminateInfo& row) {
            return row.time < 0 || row.itemNum < 0 || row.purchaseCount < 0 || row.ADCount < 0;
        });
    return table;
}

const PriceDiscriminateInfo* FindOffer(std::span<const PriceDiscriminateInfo> table, float seconds, int purchases,
                                       int videos) {
    for (auto row = table.rbegin(); row != table.rend(); ++row)
        if (seconds >= row->time && purchases <= row->purchaseCount && videos <= row->ADCount)
            return &*row;
    return nullptr;
}

float TimeOfOffer(std::span<const PriceDiscriminateInfo> table, int shownCount) {
    constexpr float secondsWithoutTable = 300;
    constexpr float secondsAfterLastRow = 30;
    if (table.empty())
        return static_cast<float>(shownCount + 1) * secondsWithoutTable;
    return shownCount < std::ssize(table) ? table[shownCount].time : table.back().time + secondsAfterLastRow;
}

} // namespace vistrel

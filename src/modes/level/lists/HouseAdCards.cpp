#include "modes/level/lists/HouseAdCards.h"

#include "core/base/Debuger.h"
#include "core/base/SystemDefine.h"
#include "engine/scene/Templates.h"
#include "host/MessageFlow.h"
#include "host/Schedulers.h"
#include "modes/level/lists/ADItem.h"
#include "shell/ads/BlockAdManager.h"
#include "shell/ads/HostAds.h"

namespace vistrel {
namespace {

constexpr size_t mostHostCards = 20;

} // namespace

void HouseAdCards::Wake() {
    grid = GetNode().Get<LevelGrid>();
    for (const int key : {SystemDefine::ADListCode, SystemDefine::RefreshADCode})
        MessageFlow::Register(key, this, Schedulers::MainFramelet());
}

void HouseAdCards::SetBlockADItems(int levelCount) {
    HideADItems();
    BlockAdManager& houseAds = BlockAdManager::I();
    if (!houseAds.CanPlaceCards())
        return;
    int placed = 0;
    for (int row = houseAds.Ads.Offset; row < levelCount; row = houseAds.Ads.NextIndex(row + 1)) {
        Debuger::Log(Format(style.logText, row));
        GetADItem().Bind(style.firstSlot + row + placed++, houseAds.Ads.Next());
    }
}

// A card's id counts the levels and the cards before it.
void HouseAdCards::InsertInto(std::vector<LevelGrid::Cell>& cells) {
    std::ranges::stable_sort(adItems, {}, &ADItem::id);
    for (const ADItem* card : adItems)
        if (card->IsShown()) {
            const auto index = std::clamp<ptrdiff_t>(ptrdiff_t{card->id} - style.firstSlot, 0, std::ssize(cells));
            cells.insert(cells.begin() + index, LevelGrid::Cell::Of(card->GetNode()));
        }
}

void HouseAdCards::OnMessageReceived(const Message& msg) {
    if (msg.DataType != Message::TypeString || !IsRunning())
        return;
    const std::string text = msg.CovertData<std::string>().value_or("");
    if (msg.Key == SystemDefine::ADListCode)
        OnHostAdList(text);
    else
        OnHostAd(msg.State, text);
    Invoke(onChanged);
}

void HouseAdCards::OnHostAdList(std::string_view text) {
    std::optional<MsgAd> list = MsgAd::Parse(text);
    if (!list || list->tag != style.tag)
        return;
    HideADItems();
    list->adList.resize(std::min(list->adList.size(), mostHostCards));
    for (const ADData& ad : list->adList)
        GetADItem().SetInfo(ad.position, ad.name, ad.image);
}

void HouseAdCards::OnHostAd(int slot, std::string_view text) {
    const std::optional<MsgAdUpdate> update = MsgAdUpdate::Parse(text);
    if (!update || update->tag != style.tag || !style.takesSingleUpdates)
        return;
    ADItem& card = GetADItem(slot);
    if (update->adInfo)
        card.SetInfo(slot, update->adInfo->name, update->adInfo->image);
    else
        card.Hide();
}

// The card that is shown in that slot, else a spare one.
ADItem& HouseAdCards::GetADItem(std::optional<int> slot) {
    auto found = std::ranges::find_if(adItems, [&](const ADItem* ad) { return ad->IsShown() && ad->id == slot; });
    if (found == adItems.end())
        found = std::ranges::find(adItems, false, &ADItem::IsShown);
    ADItem* card = found == adItems.end() ? nullptr : *found;
    if (!card)
        card =
            adItems.emplace_back(Templates::I().Instantiate("UIPrefab/" + style.pattern, grid->Cells()).Get<ADItem>());
    card->SetADlistType(style.tag);
    card->SetBg(style.showvice, static_cast<int>(style.look));
    return *card;
}

void HouseAdCards::HideADItems() {
    for (ADItem* card : adItems)
        card->Hide();
}

} // namespace vistrel

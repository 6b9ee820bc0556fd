#include "modes/finding/objects/FindObjRect.h"

#include "core/base/ABTests.h"
#include "core/base/Debuger.h"
#include "core/base/StringExtension.h"
#include "core/base/SystemDefine.h"
#include "core/config/ConfigurationManager.h"
#include "core/content/DownloadManager.h"
#include "core/content/ResourcesUtils.h"
#include "core/content/TexturePool.h"
#include "core/reports/AdjustHelper.h"
#include "engine/scene/Templates.h"
#include "engine/ui/Label.h"
#include "host/MessageFlow.h"
#include "host/Schedulers.h"
#include "host/VexelAgent.h"
#include "modes/finding/objects/FindObjItem.h"
#include "modes/level/StarRule.h"
#include "modes/level/lists/ADItem.h"
#include "shell/ads/AdManager.h"
#include "shell/ads/BlockAdManager.h"
#include "shell/ads/HostAds.h"
#include "shell/menu/panels/LevelGrid.h"
#include "shell/player/RedDotHelper.h"
#include "shell/windows/GameUtility.h"

namespace vistrel {
namespace {

constexpr int mostLevelsWithoutTopButton = 5;
constexpr size_t mostHostCards = 20;
constexpr size_t assetContext = 2; // of a video's contexts

// The classic big map can take the place of this mode.
struct LevelSource {
    const std::vector<NormalLevelConfig>& levels;
    const Progress<NormalLevelInfo>& progress;
    std::string_view group;
};

LevelSource Source() {
    const ConfigurationManager& config = ConfigurationManager::I();
    if (ABTest_025::IsBigMapMode())
        return {config.bigMapConfig, config.levelInfos_BigMap, ResourcesUtils::GroupType_BigMap};
    return {config.findObjConfig, config.levelInfos_findObj, ResourcesUtils::GroupType_FindObj};
}

} // namespace

void FindObjRect::Wake() {
    grid = Child<LevelGrid>("List");
    m_StarsText = Child<Label>("Header/Stars");
    unCompleteItem = grid->Cells().Child("UncompleteItem");
    m_UrgeBtn.Bind(this, unCompleteItem->Child<Button>("button"), WindowID_Pushmore);

    for (const int key : {SystemDefine::ADListCode, SystemDefine::RefreshADCode})
        MessageFlow::Register(key, this, Schedulers::MainFramelet());
    AdManager::I().onVideoGranted.Add(this, [this](const IncentiveVideoMessage& video) { OnVideoGranted(video); });
}

void FindObjRect::Show(Action onComplete) {
    SetNodeActive(true);
    VexelAgent::SendMessage(SystemDefine::UMengModeIdleTime, 0, std::string_view("findObj"));
    grid->InitMoveBtn();
    grid->onBottomButton = [this] { MoveToFirstUnlockItem(); };
    m_UrgeBtn.Offer();

    DownloadManager::I().ClearStack();
    const FindObjItem* firstNew = ReadInfo();
    SetBlockADItems();
    Arrange();

    // The list is on its way to the player's level while it rises.
    if (firstNew)
        grid->MoveTo(firstNew->GetNode(), false);
    else if (!ABTest_025::IsBigMapMode())
        MoveToFirstUnlockItem();
    BaseMenuRect::Show(std::move(onComplete));
    RedDotHelper::RedDotEvent::Trigger(RedDotHelper::FindItemRect);
}

void FindObjRect::Hide() {
    if (!GetNode().IsActiveSelf())
        return;
    RemoveLevelItems();
    TexturePool::ClearPool();
    BaseMenuRect::Hide();
}

// Levels

FindObjItem* FindObjRect::ReadInfo() {
    RemoveLevelItems();
    ConfigurationManager& config = ConfigurationManager::I();
    const LevelSource source = Source();
    FindObjItem* firstNew = nullptr;
    int previousID = 0;
    int freeCount = 0;
    int starCount = 0;

    for (const NormalLevelConfig& level : source.levels) {
        LevelItemData data;
        data.ResetConfig(0, source.group, level);
        if (const auto entry = source.progress.Find(level.assetName)) {
            const bool isNew = !hasNewLevel && std::ranges::count(config.NewLevelsInfo, entry) > 0;
            data.ChangeInfo(entry->unlockLevel, entry->passLevel, entry->starCount,
                            GameUtility::GetText(level.levelName), entry->packageAcquired, isNew);
        }

        Node& card = Templates::I().Instantiate("UIPrefab/FindObjItem", grid->Cells());
        card.name = Concat("Level_", level.levelID);
        FindObjItem* item = levelItems.emplace_back(card.Get<FindObjItem>());
        item->SetInfo(data, previousID);

        if (data.m_NewLevel && !firstNew)
            firstNew = item;
        if (!level.adUnlock) {
            previousID = level.levelID;
            ++freeCount;
        }
        starCount += data.m_StarCount;
    }

    hasNewLevel |= firstNew != nullptr;
    config.SetAdjustCount_FindObj(freeCount);
    m_StarsText->SetText(
        GameUtility::GetFormattedText("Menu_StarsWon", starCount, StarRule::maxStars * source.levels.size()));
    return firstNew;
}

void FindObjRect::RemoveLevelItems() {
    for (FindObjItem* item : std::exchange(levelItems, {}))
        item->GetNode().DestroyNow();
}

void FindObjRect::MoveToFirstUnlockItem() {
    const auto isOpen = [](const FindObjItem* item) { return item->Data().m_Unlock; };
    const auto next = std::ranges::find_if(
        levelItems, [&](const FindObjItem* item) { return isOpen(item) && !item->Data().m_PassLevel; });
    if (next == levelItems.end())
        return grid->InitMoveBtn();
    grid->MoveTo((*next)->GetNode(), std::ranges::count_if(levelItems, isOpen) > mostLevelsWithoutTopButton);
}

void FindObjRect::UnlockAllADLevel() {
    for (FindObjItem* item : levelItems)
        if (item->Data().m_AdUnlock)
            item->Unlock();
}

// What has been watched is granted even when the list has gone meanwhile.
void FindObjRect::OnVideoGranted(const IncentiveVideoMessage& video) {
    Debuger::Log("Vexel:FindObjrect:IncentiveVideo");
    ConfigurationManager& config = ConfigurationManager::I();
    const std::string asset = video.Context(assetContext);
    if (video.VideoName != AdDefine::AD_UnlockObjLevel || !config.GetWebLevelInfo_FindObjForName(asset))
        return;
    AdjustHelper::SendOccasion("levelUnlockedByVideo");
    config.UnlockLevel_FindObj(asset);
    config.WriteFindObjInfo();

    for (FindObjItem* item : levelItems)
        if (StringExtension::EqualsFirst(item->Data().m_AssetName, asset)) {
            item->Unlock();
            return item->EnterGame();
        }
}

// House ads

void FindObjRect::SetBlockADItems() {
    HideADItems();
    BlockAdManager& houseAds = BlockAdManager::I();
    if (!houseAds.CanPlaceCards())
        return;
    const auto& levels = ConfigurationManager::I().findObjConfig;
    const auto leadingFree = std::ranges::find(levels, true, &NormalLevelConfig::adUnlock) - levels.begin();
    int placed = 0;
    for (int row = houseAds.Ads.Offset; row < leadingFree; row = houseAds.Ads.NextIndex(row + 1)) {
        Debuger::Log(Format("寻物free列表广告位置:{0}", row));
        GetADItem().Bind(row + placed++, houseAds.Ads.Next());
    }
}

void FindObjRect::OnMessageReceived(const Message& msg) {
    if (msg.DataType != Message::TypeString || !IsRunning())
        return;
    const std::string text = msg.CovertData<std::string>().value_or("");
    if (msg.Key == SystemDefine::ADListCode)
        OnHostAdList(text);
    else
        OnHostAd(msg.State, text);
    Arrange();
}

void FindObjRect::OnHostAdList(std::string_view text) {
    Debuger::Log("Vexel:FindObjrect:ADListCode");
    std::optional<MsgAd> list = MsgAd::Parse(text);
    if (!list || list->tag != SystemDefine::adlist_findobj_free)
        return;
    HideADItems();
    list->adList.resize(std::min(list->adList.size(), mostHostCards));
    for (const ADData& ad : list->adList)
        GetADItem().SetInfo(ad.position, ad.name, ad.image);
}

void FindObjRect::OnHostAd(int slot, std::string_view text) {
    Debuger::Log("Vexel:FindObjrect:RefreshADCode");
    const std::optional<MsgAdUpdate> update = MsgAdUpdate::Parse(text);
    if (!update || update->tag != SystemDefine::adlist_findobj_free)
        return;
    ADItem& card = GetADItem(slot);
    if (update->adInfo)
        card.SetInfo(slot, update->adInfo->name, update->adInfo->image);
    else
        card.Hide();
}

// The card that is shown in that slot, else a spare one.
ADItem& FindObjRect::GetADItem(std::optional<int> slot) {
    auto card = std::ranges::find_if(_adItemsFree, [&](const ADItem* ad) { return ad->IsShown() && ad->id == slot; });
    if (card == _adItemsFree.end())
        card = std::ranges::find(_adItemsFree, false, &ADItem::IsShown);
    if (card != _adItemsFree.end())
        return **card;
    return *_adItemsFree.emplace_back(
        Templates::I().Instantiate("UIPrefab/FindObjADItem", grid->Cells()).Get<ADItem>());
}

void FindObjRect::HideADItems() {
    for (ADItem* card : _adItemsFree)
        card->Hide();
}

// A card's id counts the levels and the cards before it.
void FindObjRect::Arrange() {
    std::vector<Node*> order;
    for (const FindObjItem* item : levelItems)
        order.push_back(&item->GetNode());
    std::ranges::stable_sort(_adItemsFree, {}, &ADItem::id);
    for (const ADItem* card : _adItemsFree)
        if (card->IsShown())
            order.insert(order.begin() + std::clamp<ptrdiff_t>(card->id, 0, std::ssize(order)), &card->GetNode());
    order.push_back(unCompleteItem);

    for (Node* cell : order)
        cell->MoveToFront();
    grid->RecalculateContentLength();
}

} // namespace vistrel

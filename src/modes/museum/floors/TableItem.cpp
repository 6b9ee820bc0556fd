#include "modes/museum/floors/TableItem.h"

#include "core/audio/AudioManager.h"
#include "core/audio/AudioName.h"
#include "core/base/ABTests.h"
#include "core/base/Lists.h"
#include "core/config/MuseumStore.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "modes/museum/MuseumReports.h"
#include "modes/museum/MuseumResources.h"
#include "modes/museum/events/MuseumEvents.h"
#include "modes/museum/floors/Effects.h"
#include "modes/museum/floors/FloorItem.h"
#include "modes/museum/income/ProfitManager.h"
#include "modes/museum/page/DecorationWindow.h"
#include "modes/museum/page/MuseumRect.h"
#include "modes/museum/page/PaintingListWindow.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"

namespace vistrel::museum {
namespace {

constexpr float placeSeconds = 0.4f;
constexpr Vec2 largestCurio{210, 196};

} // namespace

void TableItem::Wake() {
    body = Child("Body");
    levelImg = Child<Image>("Body/levelImg");
    showingImg = Child<Image>("Body/showingImg");
    tableImage_default = Child("Body/tableImage_default");
    light = Child("Light");
    animation = Child<LoadAnim_Skeleton>("animation");
    unlockButton = Child<Button>("unlockButton");
    levelAndPutBtn = Child<Button>("levelAndPutBtn");
    DecorationLock = Child<Button>("DecorationLock");
    unlockButton->onClick.Add(this, [this] { UnlockButtonOnClick(); });
    levelAndPutBtn->onClick.Add(this, [this] { UpLevelAndPutButtonOnClick(); });
    DecorationLock->onClick.Add(this, [this] { ShowDecorationTip(); });
}

int TableItem::ThingType() const {
    return Type() == TableType::Table ? WebMuseumThingsConfig::curio : WebMuseumThingsConfig::painting;
}

int TableItem::Key() const {
    return StandID::Key(floorItem->ID(), id);
}

TableInfo& TableItem::Data() const {
    return *MuseumStore::I().GetStand(Key());
}

std::array<float, 2> TableItem::SeatList() const {
    const float x = GetNode().Position().x;
    return {x - reach, x + reach};
}

void TableItem::SetInfo(FloorItem& floor) {
    floorItem = &floor;
    isDecorating = false;
    SetNodeActive(MuseumStore::I().GetStand(Key()) != nullptr);
    if (IsRunning())
        Refresh();
}

void TableItem::Refresh() {
    const TableInfo& data = Data();
    const bool isBarred = isDecorating && data.level < MuseumCommon::DecorationLevel;
    DecorationLock->SetNodeActive(isBarred);
    unlockButton->SetNodeActive(!data.unlock && !isBarred);
    levelAndPutBtn->interactable = data.unlock && !isBarred;

    levelImg->SetNodeActive(data.unlock || Type() == TableType::Table);
    levelImg->sprite = MuseumResources::GetStandSprite(ThingType(), data.unlock ? data.stage : 1);
    levelImg->SetAlpha(data.unlock ? 1 : 0.45f);
    const bool shows = data.unlock && data.thingsInfo;
    tableImage_default->SetActive(data.unlock && !shows && !isBarred);
    light->SetActive(shows);
    showingImg->SetNodeActive(shows);
    showingImg->sprite = nullptr;
    // Only what is in view needs its picture. The stand's copy of the exhibit may still name an older one.
    if (shows && floorItem->IsInView()) {
        const MuseumThingsInfo* thing = MuseumStore::I().GetMuseumThingsInfo(data.thingsInfo->id);
        showingImg->sprite = MuseumResources::I().GetThingOrPaint(thing ? *thing : *data.thingsInfo);
    }
    if (showingImg->sprite && Type() == TableType::Table) {
        const Vec2 size = showingImg->sprite->Size();
        showingImg->GetNode().SetSize(size * std::min(largestCurio.x / size.x, largestCurio.y / size.y));
    }
}

void TableItem::UnlockButtonOnClick() {
    const WebMuseumTableUnlockConfig* config = MuseumStore::I().GetWebMuseumTableUnlockConfig(Key());
    if (config && !Data().unlock)
        UICenterMasterManager::I().ShowWindow(
            WindowID_UnlockTable,
            UnlockTableContextData{.type = ThingType(),
                                   .unlockCallback = WhileAlive(this, [this](bool byVideo) { UnlockTable(byVideo); }),
                                   .config = *config});
}

void TableItem::UnlockTable(bool byVideo) {
    const WebMuseumTableUnlockConfig* config = MuseumStore::I().GetWebMuseumTableUnlockConfig(Key());
    if (!config || std::exchange(Data().unlock, true))
        return;
    const int floorID = floorItem->ID();
    PayForUnlock(byVideo, config->cost, "booth_unlocked", config->id);
    MuseumStore::I().WriteMuseumFloorInfos();
    Refresh();
    floorItem->SetPeopleLines();
    MuseumTaskHelper::CheckMuseumTask();
    Celebrate();

    MuseumRect& page = *MuseumRect::I();
    MuseumEvents::I().GetGiftTypeEvent();
    page.SetPetBtns();
    if (ABTest_022::ContainNewAvatar())
        page.SetAdminAndGroupBtns(false);
    page.StartLessonOfStand();

    if (floorID == MuseumStore::I().webMuseumConfig.back().id && MuseumStore::I().CheckMuseumFloorTableState(floorID))
        ReportMilestone("complete");
    ReportUnlock(byVideo, config->cost, floorID, id);
}

void TableItem::Celebrate() {
    animation->PlayAnimation();
    AudioManager::I().PlaySound(AudioName::museum_levelup);
}

void TableItem::UpLevelAndPutButtonOnClick() {
    const TableInfo& data = Data();
    if (!data.unlock)
        return;
    PaintingListWindowContextData stand{.tableID = id,
                                        .floorID = floorItem->ID(),
                                        .stage = data.stage,
                                        .level = data.level,
                                        .type = ThingType(),
                                        .isPlace = data.isPlace,
                                        .decoration = data.decoration,
                                        .targetRect = GetNode()};
    MuseumRect& page = *MuseumRect::I();
    if (page.GetDecoration())
        return page.decorationWindow->ShowWindow(stand);
    stand.upLevelCallBack = WhileAlive(this, [this] { UpLevelTable(); });
    page.paintingListWindow->ShowWindow(stand);
}

void TableItem::SetLevel(const WebMuseumBasicOutputConfig& row) {
    TableInfo& data = Data();
    data.level = row.level;
    if (!data.decoration)
        data.stage = row.stage;
    MuseumStore::I().WriteMuseumFloorInfos();
}

void TableItem::UpLevelTable() {
    const auto* configOutput = MuseumStore::I().GetWebMuseumBasicOutputConfig(Key(), Data().level);
    const auto* newConfigOutput = MuseumStore::I().GetWebMuseumBasicOutputConfig(Key(), Data().level + 1);
    if (!configOutput || !newConfigOutput)
        return;
    ProfitManager& profit = ProfitManager::I();
    profit.ReduceCoin(BigNum(configOutput->upConsumption));
    SetLevel(*newConfigOutput);
    Refresh();
    if (newConfigOutput->stage != configOutput->stage && !Data().decoration)
        Celebrate();
    floorItem->SetPeopleLines();
    profit.PopLvUpEffect(GetNode()).Play(Type());
    MuseumEvents::I().GetHoboTypeEvent();
}

void TableItem::UpLevelTableEvent(int levels) {
    for (givenLevels = levels; givenLevels > 0; --givenLevels)
        if (const auto* row = MuseumStore::I().GetWebMuseumBasicOutputConfig(Key(), Data().level + givenLevels))
            return SetLevel(*row);
}

void TableItem::UpLevelTableEventShowRefresh() {
    Refresh();
    if (Data().unlock && givenLevels > 0)
        ProfitManager::I().PopLvUpEffect(GetNode()).Play(Type(), givenLevels);
}

void TableItem::PutMuseumThingsInfo(const MuseumThingsInfo& thing) {
    Data().thingsInfo = thing;
    Data().isPlace = true;
    MuseumStore::I().WriteMuseumFloorInfos();
    Refresh();
    const bool isTable = Type() == TableType::Table;
    Node& grown = isTable ? showingImg->GetNode() : *body;
    tween::KillAll(grown);
    grown.SetScale(isTable ? 0 : 0.5f);
    tween::Scale(grown, 1, placeSeconds).SetEase(Ease::OutBack);
}

void TableItem::RemoveMuseumThingsInfo() {
    Data().thingsInfo.reset();
    Data().isPlace = false;
    MuseumStore::I().WriteMuseumFloorInfos();
    Refresh();
}

void TableItem::UpdateAllTableDecoration(bool on) {
    isDecorating = on;
    Refresh();
}

void TableItem::ShowDecorationTip() {
    constexpr float halfATip = 95;
    floorItem->ShowTip(GameUtility::GetFormattedText("DecorateUnlockCondition", MuseumCommon::DecorationLevel),
                       GetNode().Position() + Vec2{0, GetNode().Size().y / 2 + halfATip});
}

void TableItem::SetFloorTablesDecoration(const MuseumAppearanceConfig& look) {
    Data().stage = look.original_stage;
    Data().decoration = true;
    AddOnce(floorItem->Data().decorationPinot, look.id);
    MuseumStore::I().WriteMuseumFloorInfos();
    Refresh();
}

void TableItem::ForbidInteract(bool forbid) {
    GetNode().GetOrAdd<CanvasGroup>().blocksTaps = !forbid;
}

} // namespace vistrel::museum

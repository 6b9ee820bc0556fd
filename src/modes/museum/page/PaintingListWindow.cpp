#include "modes/museum/page/PaintingListWindow.h"

#include "core/audio/AudioManager.h"
#include "core/audio/AudioName.h"
#include "core/base/KeyValueUtils.h"
#include "core/base/Search.h"
#include "core/config/MuseumStore.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "modes/museum/MuseumCommon.h"
#include "modes/museum/MuseumReports.h"
#include "modes/museum/MuseumResources.h"
#include "modes/museum/income/ProfitManager.h"
#include "modes/museum/page/MuseumRect.h"
#include "shell/menu/UIMenuWindow.h"
#include "shell/player/PlayerDataHelper.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"

namespace vistrel::museum {
namespace {

constexpr double levelSeconds = 0.1;
constexpr int putControl = 32;
constexpr int removeControl = 33;

// Floor 0 is the store.
void SetPlace(MuseumThingsInfo& thing, int floorID, int tableID, bool isCurrent) {
    thing.floorID = floorID;
    thing.tableID = tableID;
    thing.isPlace = floorID != 0;
    thing.isCurrent = isCurrent;
    if (thing.isPlace)
        MuseumRect::I()->PutMuseumThingsInfo(thing);
    MuseumStore::I().WriteMuseumThingsInfos();
}

} // namespace

void MuseumThingsItem::Wake() {
    putBtn = Child<Button>("putBtn");
    removeBtn = Child<Button>("removeBtn");
    replaceBtn = Child<Button>("replaceBtn");
    exhibit = Child("Exhibit");
    blackImage = Child("blackImage");
    tipText = Child<Label>("blackImage/tipText");
    putBtn->onClick.Add(this, [this] { paintingListWindow->PutMuseumThingsInfo(id); });
    removeBtn->onClick.Add(this, [this] { RemoveButtonOnClick(); });
    replaceBtn->onClick.Add(this, [this] { ReplaceButtonOnClick(); });
}

void MuseumThingsItem::SetInfo(int thingID, PaintingListWindow& panel) {
    id = thingID;
    paintingListWindow = &panel;
    GetNode().name = Concat("Thing_", id);
    ShowExhibit(*exhibit, *MuseumStore::I().GetMuseumThingsInfo(id));
    RefreshSetInfo();
}

void MuseumThingsItem::RefreshSetInfo() {
    const MuseumThingsInfo& info = *MuseumStore::I().GetMuseumThingsInfo(id);
    const bool isHere = &info == paintingListWindow->GetPaintingListCurInfo();
    removeBtn->SetNodeActive(isHere);
    replaceBtn->SetNodeActive(info.isPlace && !isHere);
    putBtn->SetNodeActive(!info.isPlace);
    blackImage->SetActive(info.isPlace);
    tipText->SetText(GameUtility::GetText(isHere ? "CurrentPlaced" : "Placed"));
}

void MuseumThingsItem::Ask(WindowID prompt, const char* neverKey, Action action) const {
    if (!KeyValueUtils::GetString(neverKey).empty())
        return action();
    UICenterMasterManager::I().ShowWindow(prompt,
                                          PaintingTransferContextData{.transferCallback = WhileAlive(this, action),
                                                                      .type = paintingListWindow->CurrentData().type});
}

void MuseumThingsItem::RemoveButtonOnClick() {
    Ask(WindowID_PaintingRemoveWindow, "PaintingRemoveHint",
        [this] { paintingListWindow->RemoveMuseumThingsInfo(id); });
}

// Only a move that leaves a stand empty is asked about.
void MuseumThingsItem::ReplaceButtonOnClick() {
    const Action put = [this] { paintingListWindow->PutMuseumThingsInfo(id); };
    if (paintingListWindow->GetPaintingListCurInfo())
        put();
    else
        Ask(WindowID_PaintingTransferWindow, "PaintingReplaceHint", put);
}

void PaintingListWindow::Wake() {
    StandPanel::Wake();
    upLevelBtn = Field<MuseumButton>("upLevelBtn");
    list = Field<ScrollView>("List");
    getNew = Field("getNew");
    tipText = getNew->Child<Label>("tipText");
    stageImage = Field<Image>("stageImage");
    slider = Field<Image>("slider");
    levelText = Field<Label>("levelText");
    stageName = Field<Label>("stageName");
    costText = Field<Label>("costText");
    outputText = Field<Label>("outputText");
    peopleText = Field<Label>("peopleText");
    costLine = Field("costLine");
    fullLevel = Field("FullLevel");
    upLevelDisabledBtn = Field<Button>("upLevelDisabledBtn");
    upLevelBtn->onPointerDown.Add(this, [this] { OnPointerDown(); });
    upLevelBtn->onPointerUp.Add(this, [this] { OnPointerUp(); });
    getNew->Get<Button>()->onClick.Add(this, [this] { MuseumGotoDecodeOnClick(); });
    upLevelDisabledBtn->onClick.Add(this, [] { GameUtility::ShowTip(GameUtility::GetText("MuseumTip_1")); });
    for (const int index : {levelPage, exhibitPage}) {
        const Node& tab = *Field(Concat("Tab", index));
        tabs[index] = {tab.Child<Label>("Text"), tab.Child("Selected"), Field(Concat("Page", index))};
        tab.Get<Button>()->onClick.Add(this, [this, index] {
            if (index != page)
                ChangePage(index);
        });
    }
}

void PaintingListWindow::ShowWindow(const PaintingListWindowContextData& stand) {
    OnPointerUp();
    StandPanel::ShowWindow(stand);
    UpdateConfigs();
    const WebMuseumTableUnlockConfig* row = MuseumStore::I().GetWebMuseumTableUnlockConfig(Key());
    const std::string name = row ? GameUtility::GetFormattedText(row->textID, row->nameNum) : "";
    tabs[levelPage].caption->SetText(GameUtility::GetFormattedText("TableLevelUp", name));
    tabs[exhibitPage].caption->SetText(GameUtility::GetText(IsTable() ? "QiwuChange" : "PaintingChange"));
    ChangePage(stand.isPlace ? levelPage : exhibitPage);
}

void PaintingListWindow::HideWindow(Action onComplete) {
    const bool wasShown = IsShown();
    StandPanel::HideWindow(std::move(onComplete));
    if (wasShown)
        MuseumRect::I()->StartNextLesson();
}

void PaintingListWindow::ChangePage(int index) {
    page = index == exhibitPage ? exhibitPage : levelPage;
    for (const auto& [each, tab] : tabs) {
        tab.selected->SetActive(each == page);
        tab.page->SetActive(each == page);
    }
    if (page == exhibitPage)
        ShowPaintingList();
    else
        SetLevelUpData();
}

// Levels

const WebMuseumBasicOutputConfig* PaintingListWindow::Output(int level) const {
    return MuseumStore::I().GetWebMuseumBasicOutputConfig(Key(), level);
}

void PaintingListWindow::SetLevelUpData() {
    const WebMuseumBasicOutputConfig* row = Output(currentData.level);
    if (!row)
        return;
    if (!currentData.decoration)
        currentData.stage = row->stage;
    stageImage->sprite = MuseumResources::GetStandSprite(currentData.type, currentData.stage);
    levelText->SetText(Concat("Lv.", row->level));
    const std::string nameKey = Concat(IsTable() ? "Table" : "Frame", "name_", currentData.stage);
    stageName->SetText(GameUtility::GetText(nameKey));
    costText->SetText(BigNum(row->upConsumption).ToString());
    outputText->SetText(BigNum(row->outputGold).ToString() + "/S");
    peopleText->SetText(Concat(MuseumCommon::Percent(row->peopleNum)));
    slider->fillAmount = Clamp01(1.f * (row->level - row->minLevel) / std::max(row->maxLevel - row->minLevel, 1));
}

void PaintingListWindow::RefreshPrice() {
    const WebMuseumBasicOutputConfig* config = Output(currentData.level);
    const bool isTop = !Output(currentData.level + 1);
    const bool canPay = config && BigNum(config->upConsumption) <= ProfitManager::GetUserProfit();
    upLevelBtn->SetNodeActive(canPay);
    upLevelDisabledBtn->SetNodeActive(!canPay);
    costLine->SetActive(!isTop);
    fullLevel->SetActive(isTop);
}

void PaintingListWindow::UpdateConfigs() {
    RefreshPrice();
    if (fullLevel->IsActiveSelf())
        ReportLevels();
}

void PaintingListWindow::OnPointerDown() {
    if (std::exchange(isHeld, true))
        return;
    lastLevel = currentData.level;
    totalCost = 0;
    levelling = StartRoutine(KeepLevelling());
}

Routine PaintingListWindow::KeepLevelling() {
    while (isHeld) {
        UpLevelOnClick();
        co_await Seconds{levelSeconds};
    }
}

void PaintingListWindow::OnPointerUp() {
    if (!std::exchange(isHeld, false))
        return;
    levelling.Stop();
    ReportLevels();
    ProfitManager::I().ResetEffect();
    MuseumTaskHelper::CheckMuseumTask();
}

void PaintingListWindow::UpLevelOnClick() {
    // An event may have raised the stand since the panel opened.
    currentData.level = MuseumStore::I().GetStand(Key())->level;
    const WebMuseumBasicOutputConfig* config = Output(currentData.level);
    if (!config || !Output(currentData.level + 1) || BigNum(config->upConsumption) > ProfitManager::GetUserProfit())
        return;
    totalCost += BigNum(config->upConsumption);
    AudioManager::I().PlaySound(AudioName::museum_lvUp);
    ++currentData.level;
    Invoke(currentData.upLevelCallBack);
    SetLevelUpData();
    PlayerDataHelper::AddMuseumLvUpCount(1);
    UpdateConfigs();
}

void PaintingListWindow::ReportLevels() const {
    AdjustHelper::SendGalleryControlEvent({.control = 4,
                                           .layer = currentData.floorID,
                                           .control_sub = currentData.tableID,
                                           .control_type = 31,
                                           .change_before = lastLevel,
                                           .change_after = currentData.level,
                                           .cost_type = 1,
                                           .cost_num = totalCost.ToString()});
    AdjustHelper::SendMuseumDepthReport("table", Concat(currentData.floorID), Target(),
                                        GetAppearanceID(currentData.type, currentData.stage), lastLevel,
                                        currentData.level, Concat(PropID::MuseumCoin));
}

// Exhibits

MuseumThingsInfo* PaintingListWindow::GetPaintingListCurInfo() const {
    return FindRow(MuseumStore::I().webMuseumThingsInfos.infos, [this](const MuseumThingsInfo& thing) {
        return thing.isPlace && StandID::Key(thing.floorID, thing.tableID) == Key();
    });
}

void PaintingListWindow::ClearRows() {
    for (MuseumThingsItem* row : std::exchange(thingsItems, {}))
        row->GetNode().DestroyNow();
}

void PaintingListWindow::ShowPaintingList() {
    ClearRows();
    const MuseumThingsInfo* curInfo = GetPaintingListCurInfo();
    std::vector<int> ids;
    bool isLastBtn = false;
    for (MuseumThingsInfo& thing : MuseumStore::I().webMuseumThingsInfos.infos)
        if (thing.unlock && thing.type == currentData.type) {
            thing.isCurrent = &thing == curInfo;
            isLastBtn |= !thing.isPlace;
            ids.insert(thing.isCurrent ? ids.begin() : ids.end(), thing.id);
        }
    for (const int id : ids) {
        thingsItems.push_back(
            MuseumResources::Instantiate("MuseumThingsItem", list->Content()).Get<MuseumThingsItem>());
        thingsItems.back()->SetInfo(id, *this);
    }
    tipText->SetText(GameUtility::GetText(IsTable() ? "GetQiwu" : "GetPainting"));
    isLastBtn ? getNew->MoveToFront() : getNew->MoveToBack();
    Layouts::RebuildNow(list->Content());
    list->SetNormalizedPosition({0, 0});
}

void PaintingListWindow::RefreshThingsItems() {
    for (MuseumThingsItem* row : thingsItems)
        row->RefreshSetInfo();
}

void PaintingListWindow::PutMuseumThingsInfo(int thingID) {
    MuseumThingsInfo& target = *MuseumStore::I().GetMuseumThingsInfo(thingID);
    MuseumThingsInfo* old = GetPaintingListCurInfo();
    if (old == &target)
        return;
    if (old)
        SetPlace(*old, target.isPlace ? target.floorID : 0, target.isPlace ? target.tableID : 0, false);
    else if (target.isPlace)
        MuseumRect::I()->RemoveMuseumThingsInfo(target.floorID, target.tableID);
    SetPlace(target, currentData.floorID, currentData.tableID, true);
    RefreshThingsItems();
    ReportExhibit(putControl, old ? old->id : 0, thingID);
}

void PaintingListWindow::RemoveMuseumThingsInfo(int thingID) {
    MuseumThingsInfo* thing = GetPaintingListCurInfo();
    if (!thing || thing->id != thingID)
        return;
    ReportExhibit(removeControl, thingID, 0);
    MuseumRect::I()->RemoveMuseumThingsInfo(thing->floorID, thing->tableID);
    SetPlace(*thing, 0, 0, false);
    RefreshThingsItems();
}

void PaintingListWindow::ReportExhibit(int controlType, int before, int after) const {
    AdjustHelper::SendGalleryControlEvent({.control = 4,
                                           .layer = currentData.floorID,
                                           .control_sub = currentData.tableID,
                                           .control_type = controlType,
                                           .change_before = before,
                                           .change_after = after});
}

void PaintingListWindow::MuseumGotoDecodeOnClick() const {
    if (KeyValueUtils::GetString("MuseumGotoDecode").empty())
        UICenterMasterManager::I().ShowWindow(WindowID_MuseumGotoDecodeWindow,
                                              PaintingTransferContextData{.type = currentData.type});
    else if (UIMenuWindow* menu = UIMenuWindow::Find())
        menu->MuseumGotoDecode();
}

Button* PaintingListWindow::GetFirstQiwuItemPutBtn() {
    if (thingsItems.empty())
        return nullptr;
    list->SetNormalizedPosition({0, 0});
    return thingsItems.front()->GetPutBtn();
}

void PaintingListWindow::MoveToRightPoint() {
    if (list)
        list->SetNormalizedPosition({1, 0});
}

} // namespace vistrel::museum

#include "modes/museum/page/DecorationWindow.h"

#include "core/base/KeyValueUtils.h"
#include "core/base/SystemDefine.h"
#include "core/config/MuseumStore.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "modes/museum/MuseumReports.h"
#include "modes/museum/MuseumResources.h"
#include "modes/museum/floors/Effects.h"
#include "modes/museum/floors/TableItem.h"
#include "modes/museum/page/MuseumRect.h"
#include "shell/ads/AdDefine.h"
#include "shell/windows/GameUtility.h"

namespace vistrel::museum {
namespace {

enum Condition { StandLevel = 1, Ranking = 2, DecodeLevel = 3, Video = 4 };

int KindOf(const MuseumAppearanceConfig& look) {
    return look.condition.empty() ? 0 : look.condition.front();
}

int ValueOf(const MuseumAppearanceConfig& look) {
    return look.condition.size() < 2 ? 0 : look.condition[1];
}

constexpr const char* adId = "unlock_item";

VideoOffer VideoFor(int lookID) {
    return MuseumVideo(AdDefine::AD_MuseumUnlockNewTableFrame, adId,
                       {.reward_num = 8, .reward_num_sub = Concat(lookID)});
}

} // namespace

void TableFrameItem::Wake() {
    showingImg = Child<Image>("showingImg");
    stageImage = Child<Image>("stageImage");
    selectedImage = Child("selectedImage");
    freeTip = Child("freeTip");
    stageText = Child<Label>("stageText");
    GetNode().Get<Button>()->onClick.Add(this, [this] { PutButtonOnClick(); });
}

void TableFrameItem::SetInfo(const MuseumAppearanceConfig& look, DecorationWindow& panel) {
    config = look;
    decorationWindow = &panel;
    GetNode().name = Concat("Look_", look.id);
    showingImg->sprite = MuseumResources::GetStandSprite(look.app_type, look.original_stage);
    RefreshInfo();
}

TableFrameItem::State TableFrameItem::CurrentState() const {
    const PaintingListWindowContextData& stand = decorationWindow->CurrentData();
    if (stand.stage == config.original_stage)
        return State::InUse;
    if (KindOf(config) == StandLevel ? stand.level >= ValueOf(config)
                                     : MuseumStore::I().HasMuseumAppearanceID(config.id))
        return State::Available;
    return KindOf(config) == Video ? State::Video : State::NotObtained;
}

void TableFrameItem::RefreshInfo() {
    constexpr struct {
        const char* color;
        const char* textKey;
    } looks[] = {{"#BFE3F7", "Free"}, {"#FFFFFF", "Available"}, {"#D9CFC0", "NotObtained"}, {"#CDEBB4", "InUse"}};
    const State state = CurrentState();
    const auto& [color, textKey] = looks[static_cast<int>(state)];
    stageImage->color = *Color::Parse(color);
    selectedImage->SetActive(state == State::InUse);
    freeTip->SetActive(state == State::Video);
    stageText->SetNodeActive(state != State::Video);
    stageText->SetText(GameUtility::GetText(textKey));
    if (state == State::Video)
        VideoFor(config.id).ReportEvent("buttonShow");
}

void TableFrameItem::PutButtonOnClick() {
    if (const State state = CurrentState(); state == State::Available)
        decorationWindow->PutTableFrameInfo(config);
    else if (state != State::InUse)
        decorationWindow->ShowTipAnimtion(config);
}

void DecorationWindow::Wake() {
    StandPanel::Wake();
    titleText = Field<Label>("titleText");
    lockTip = Field<PopTip>("lockTip");
    list = Field<ScrollView>("List");
    generalContent = Field("generalContent");
    levelContent = Field("levelContent");
}

void DecorationWindow::ShowWindow(const PaintingListWindowContextData& stand) {
    StandPanel::ShowWindow(stand);
    lockTip->Hide();
    titleText->SetText(GameUtility::GetText(IsTable() ? "Table" : "Frame"));
    for (Node* group : {generalContent, levelContent})
        group->DestroyChildren();
    for (const MuseumAppearanceConfig& look : MuseumStore::I().museumAppearanceConfig) {
        if (look.app_type != stand.type)
            continue;
        Node& card =
            MuseumResources::Instantiate("TableFrameItem", look.use_type == 1 ? *levelContent : *generalContent);
        card.Get<TableFrameItem>()->SetInfo(look, *this);
        if (look.use_type != 1 && KindOf(look) == Video)
            card.MoveToBack();
    }
    Layouts::RebuildNow(list->Content());
    list->SetNormalizedPosition({0, 1});
}

void DecorationWindow::OnHiding() {
    lockTip->Hide();
}

void DecorationWindow::RefreshAllItems() {
    for (TableFrameItem* card : GetNode().GetAll<TableFrameItem>())
        card->RefreshInfo();
}

void DecorationWindow::PutTableFrameInfo(const MuseumAppearanceConfig& look) {
    constexpr const char* firstChangeKey = SystemDefine::FirstTime_ChangeItem_Key;
    AdjustHelper::SendGalleryControlEvent({.control = 3,
                                           .layer = currentData.floorID,
                                           .control_sub = currentData.tableID,
                                           .control_type = 21,
                                           .change_before = currentData.stage,
                                           .change_after = look.original_stage});
    if (!KeyValueUtils::HasKey(firstChangeKey))
        AdjustHelper::SendMuseumDepthReport("useItemFirst", Concat(currentData.floorID), Target(), Concat(look.id));
    KeyValueUtils::SetFlag(firstChangeKey);
    AdjustHelper::SendMuseumDepthReport("useItem", Concat(currentData.floorID), Target(), Concat(look.id));

    currentData.stage = look.original_stage;
    if (TableItem* stand = MuseumRect::I()->GetStand(currentData.floorID, currentData.tableID))
        stand->SetFloorTablesDecoration(look);
    RefreshAllItems();
}

void DecorationWindow::ShowTipAnimtion(const MuseumAppearanceConfig& look) {
    const int kind = KindOf(look);
    if (kind == Video)
        return AskForVideo(look.id);
    const char* key = kind == Ranking       ? "DecorationPKTip"
                      : kind == DecodeLevel ? "DecorationDecodeTip"
                      : IsTable()           ? "DecorationTableTip"
                                            : "DecorationFrameTip";
    lockTip->Show(GameUtility::GetFormattedText(key, ValueOf(look)), 2);
}

void DecorationWindow::AskForVideo(int lookID) {
    const auto unlock = [lookID, floorID = currentData.floorID, target = Target()] {
        MuseumStore::I().WriteMuseumAppearanceByID(lookID, true);
        AdjustHelper::SendADEventNew(adId, AdjustHelper::OfferedReady);
        AdjustHelper::SendMuseumDepthReport("unlockItem", Concat(floorID), target, Concat(lookID));
    };
    VideoFor(lookID).Ask({.pay = unlock, .show = WhileAlive(this, [this] { RefreshAllItems(); })});
}

} // namespace vistrel::museum

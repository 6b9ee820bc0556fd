#include "modes/museum/floors/FloorItem.h"

#include "core/audio/AudioManager.h"
#include "core/audio/AudioName.h"
#include "core/base/ABTests.h"
#include "core/base/Debuger.h"
#include "core/base/Search.h"
#include "core/base/SystemDefine.h"
#include "core/config/LevelStore.h"
#include "core/config/MuseumStore.h"
#include "core/reports/PlReportHelper.h"
#include "core/time/PersistentDate.h"
#include "engine/base/Time.h"
#include "engine/skeleton/Skeleton.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "modes/museum/Contexts.h"
#include "modes/museum/MuseumReports.h"
#include "modes/museum/MuseumResources.h"
#include "modes/museum/events/MuseumEvents.h"
#include "modes/museum/floors/Effects.h"
#include "modes/museum/floors/TableItem.h"
#include "modes/museum/income/ProfitManager.h"
#include "modes/museum/page/MuseumRect.h"
#include "modes/museum/pets/Pet2Helper.h"
#include "modes/museum/tutorials/MuseumTutorials.h"
#include "shell/player/NotifyHelper.h"
#include "shell/player/TaskHelper.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/MuseumContexts.h"

namespace vistrel::museum {
namespace {

constexpr const char* targetTimeKey = "targetTime";
constexpr const char* curtainKey = "floor_unlock";
constexpr const char* curtainDown = "floor_unlock_down";
constexpr const char* curtainOpen = "floor_unlock_open";

UICenterMasterManager& Windows() {
    return UICenterMasterManager::I();
}

ArmaturePool& Effects() {
    return ProfitManager::I().floorArmatures;
}

WaitUntil Played(const Skin& skin, std::string_view animation) {
    skin.Play(animation);
    return WaitUntil([&skin] { return !skin.IsPlaying(); });
}

} // namespace

void FloorUnlockHelper::SetTargetTime(int64_t secondsFromNow) {
    PersistentDate::SaveTimestamp(targetTimeKey, PersistentDate::GetCurrentTimestamp() + secondsFromNow);
}

void FloorUnlockHelper::ChangeTargetTime(int64_t bySeconds) {
    PersistentDate::SaveTimestamp(targetTimeKey, GetFloorTargetTime() + bySeconds);
}

int64_t FloorUnlockHelper::GetFloorTargetTime() {
    return PersistentDate::LoadTimestamp(targetTimeKey);
}

int64_t FloorUnlockHelper::GetFloorRemainTime() {
    return GetFloorTargetTime() - PersistentDate::GetCurrentTimestamp();
}

void FloorItem::Wake() {
    canvasGroup = &GetNode().GetOrAdd<CanvasGroup>();
    levelImg = Child<Image>("levelImg");
    hall = Child("Hall");
    lockGo = Child("lockGo");
    lockImage = Child("lockGo/lockImage");
    lockClick = Field<Button>("lockClick");
    mubuAnimationTran = Child("mubuAnimationTran");
    timerGo = Child("timerGo");
    slider = Field<Image>("slider");
    timeText = Field<Label>("timeText");
    nameText = Field<Label>("nameText");
    speedText = Child<Label>("Hall/Speed/Text");
    touristText = Child<Label>("Hall/Tourists/Text");
    administratorBtn = Child<Button>("Hall/administratorBtn");
    lockTip = Child<PopTip>("lockTip");

    viFloor.row = &GetNode();
    for (int line = 0; line < Visitor_FloorInfo::LineCount; ++line)
        viFloor.lines.push_back(hall->Child(Concat("Line", line)));
    for (int layer = 0; layer < 3; ++layer)
        viFloor.avatarLines.push_back(hall->Child(Concat("AvaLine", layer)));
    viFloor.coinContent = {hall->Child("FrameCoins"), hall->Child("TableCoins")};
    viFloor.avatarAnchors = patrol;
    viFloor.avatarClickCall = [this] { OpenSupervisorWindow(); };

    lockClick->onClick.Add(this, [this] { OnLockClick(); });
    administratorBtn->onClick.Add(this, [this] { OpenSupervisorWindow(); });
    addSpeedBtn = Field("AddSpeedBtn");
    addSpeedBtn->Get<Button>()->onClick.Add(this, [this] {
        Windows().ShowWindow(WindowID_MuseumReduceTimeWindow, MuseumReduceTimeContextData{.item = this});
    });
    EventRegister::MMEventStartListening<Avatar2StateChangeEvent>(this);
}

void FloorItem::OnDisable() {
    isCounting = false;
    Invoke(std::exchange(afterStage, {}));
}

void FloorItem::OnMMEvent(const Avatar2StateChangeEvent& event) {
    if (IsRunning() && event.EventType == Avatar2Helper::AvatarStateChangedEvent && Data().unlock)
        SetPeopleLines();
}

FloorInfo& FloorItem::Data() const {
    return *MuseumStore::I().GetWebMuseumFloorInfosForID(floorID);
}

TableItem* FloorItem::GetTargetTable(int tableID) const {
    const auto found = std::ranges::find(stands, tableID, &TableItem::id);
    return found == stands.end() ? nullptr : *found;
}

CoinTutorial FloorItem::GetCoinTutorial() const {
    return {viFloor.coinContent, -430, 520};
}

void FloorItem::SetInfo(int id) {
    floorID = id;
    GetNode().name = Concat("Floor_", id);
    const WebMuseumConfig* config = MuseumStore::I().GetWebMuseumConfig(id);
    nameText->SetText(config ? GameUtility::GetText(config->floorname_id) : "");
    lockTip->Hide();
    curtain.Shed();
    performer.Shed();
    // A clock that was ahead must not make it take longer than it does.
    if (Data().showTime && FloorUnlockHelper::GetFloorRemainTime() > Data().time)
        FloorUnlockHelper::SetTargetTime(Data().time);

    lockGo->SetActive(!Data().unlock);
    hall->SetActive(Data().unlock);
    CheckShowTime();
    if (Data().unlock) {
        LayOutStands();
        UpdateAllTableDecoration(false);
        SetPeopleLines();
    }
    RefreshPicture();
}

void FloorItem::SetInView(bool value) {
    if (std::exchange(inView, value) != value)
        RefreshPicture();
}

void FloorItem::RefreshPicture() {
    canvasGroup->alpha = inView ? 1 : 0;
    const std::string name = Data().unlock ? Concat("floor_", floorID) : "floor_locked";
    levelImg->sprite = inView ? MuseumResources::I().GetBackdrop(name) : nullptr;
    for (TableItem* stand : stands)
        stand->Refresh();
}

void FloorItem::LayOutStands() {
    stands.clear();
    const std::string frames = Concat("Frames", Data().frameInfos.size());
    for (const char* name : {"Frames1", "Frames2", "Frames3", "Tables"}) {
        Node& group = *hall->Child(name);
        group.SetActive(name == frames || name == std::string_view("Tables"));
        if (!group.IsActiveSelf())
            continue;
        for (TableItem* stand : group.GetAll<TableItem>()) {
            stand->SetInfo(*this);
            if (stand->GetNode().IsActiveSelf())
                stands.push_back(stand);
        }
    }
}

void FloorItem::SetPeopleLines() {
    const FloorInfoProducePeople produce = MuseumStore::I().GetFloorProducePeopleByID(floorID);
    speedText->SetText((produce.profitSp * MuseumEvents::GetEventRate()).ToString() + "/S");
    touristText->SetText(Concat(MuseumCommon::Percent(produce.peopleNum)));

    viFloor.id = floorID;
    viFloor.avatarID = Data().admin_ID != 0 ? Data().admin_ID : -1;
    viFloor.popularity = produce.peopleNum;
    viFloor.star = produce.starBuff;
    viFloor.thief = produce.thiefBuff;
    viFloor.thingBuff = produce.thingBuff;
    viFloor.avaProfitBuff = produce.avaProfitBuff;
    viFloor.artPlats.clear();
    viFloor.artPlatsUnlock.clear();
    for (const TableItem* stand : stands) {
        const TabelProfit* income = FindRow(produce.tabelProfits, &TabelProfit::table_ID, stand->id);
        const Visitor_ArtPlatInfo seat{stand->id, stand->ThingType(), income ? income->profitSp : 0, stand->SeatList()};
        if (stand->Data().unlock)
            viFloor.artPlatsUnlock.push_back(seat);
        if (stand->Data().unlock && stand->Data().isPlace)
            viFloor.artPlats.push_back(seat);
    }
    SetAdminBtn(false);
    ProfitManager::I().AddShowFloor(viFloor);
}

void FloorItem::ShowTip(std::string text, Vec2 at) {
    const float room = (MuseumCommon::floorSize.x - lockTip->GetNode().Size().x) / 2;
    lockTip->GetNode().SetPosition({std::clamp(at.x, -room, room), at.y});
    lockTip->Show(std::move(text), 2.2f);
}

// Building

void FloorItem::OnLockClick() {
    constexpr Vec2 overTheLock{0, 780};
    if (!MuseumStore::I().CheckMuseumFloorTableState(floorID - 1))
        return ShowTip(GameUtility::GetFormattedText("FloorUnlockTip", floorID - 1), overTheLock);
    const WebMuseumConfig* config = MuseumStore::I().GetWebMuseumConfig(floorID);
    if (!config)
        return Log::Error("配置不存在: the museum has no row for floor ", floorID);
    const auto begin = WhileAlive(this, [this](bool byVideo) { BeginBuilding(byVideo); });
    Windows().ShowWindow(WindowID_UnlockFloor, UnlockFloorContextData{.unlockCallback = begin, .config = *config});
}

void FloorItem::BeginBuilding(bool byVideo) {
    const WebMuseumConfig* config = MuseumStore::I().GetWebMuseumConfig(floorID);
    if (!config || Data().unlock || std::exchange(Data().showTime, true))
        return;
    PayForUnlock(byVideo, config->cost, "floor_unlock", floorID);
    FloorUnlockHelper::SetTargetTime(Data().time);
    NotifyHelper::SetNotifyData(SystemDefine::NotifyEventID_4, true, Data().time, {floorID});
    MuseumStore::I().WriteMuseumFloorInfos();
    lockClick->SetNodeActive(false);
    StartRoutine(DropCurtain());
    MuseumRect::I()->CheckDecoration();
    ReportUnlock(byVideo, config->cost, floorID);
}

Routine FloorItem::DropCurtain() {
    curtain.Wear(Effects(), curtainKey, *mubuAnimationTran);
    co_await Played(curtain, curtainDown);
    CheckShowTime();
    timerGo->SetScale(0);
    tween::Scale(*timerGo, 1, 0.5f).SetEase(Ease::OutBack);
}

void FloorItem::CheckShowTime() {
    isCounting = Data().showTime && !Data().unlock;
    timer = 1;
    timerGo->SetActive(isCounting);
    lockImage->SetActive(!isCounting);
    lockClick->SetNodeActive(!isCounting);
    if (!isCounting)
        return;
    RefreshRemainTime();
    if (Skeleton* skeleton = curtain.Wear(Effects(), curtainKey, *mubuAnimationTran))
        skeleton->StopAtProgress(curtainDown, 1);
}

void FloorItem::RefreshRemainTime() {
    remainItem = std::max<int64_t>(FloorUnlockHelper::GetFloorRemainTime(), 0);
    addSpeedBtn->SetActive(remainItem > 0);
    timeText->SetText(MuseumCommon::SetTimeText(remainItem));
    slider->fillAmount = Clamp01(1 - 1.f * remainItem / std::max<int64_t>(Data().time, 1));
}

void FloorItem::Update() {
    if (!isCounting || (timer += Time::Delta()) < 1)
        return;
    timer = 0;
    RefreshRemainTime();
    if (remainItem == 0) {
        isCounting = false;
        StartRoutine(FinishBuilding());
    }
}

Routine FloorItem::FinishBuilding() {
    constexpr int newFloorPrompt = 3;
    co_await Seconds{1};
    if (Windows().HasWindowShown(WindowID_MuseumReduceTimeWindow))
        Windows().CloseWindow(WindowID_MuseumReduceTimeWindow);
    UnlockFloor();
    co_await Seconds{1.2};
    if (floorID > 1)
        NotifyHelper::ShowOpenNotifyWindow(newFloorPrompt);
}

void FloorItem::UnlockFloor() {
    MuseumRect& page = *MuseumRect::I();
    Debuger::Log(Format("美术馆 解锁楼层{0}", floorID));
    PlReportHelper::PublicContentReport(PlAreaID::Art, Concat(floorID));
    NotifyHelper::SetNotifyData(SystemDefine::NotifyEventID_4, false);
    ReportMilestone(Concat(floorID));
    Data().unlock = true;
    Data().showTime = false;
    OpenLevels();
    TaskHelper::UpdateTaskProcess(TaskTarget::FloorOpen);
    MuseumTaskHelper::CheckMuseumTask();
    const WebMuseumConfig* next = MuseumStore::I().GetWebMuseumConfig(floorID + 1);
    if (next && !MuseumStore::I().GetWebMuseumFloorInfosForID(next->id)) {
        MuseumStore::I().webMuseumFloorInfos.infos.push_back(MuseumStore::CreateFloorData(*next, false));
        page.AddNewFloorItems(next->id);
    }
    MuseumStore::I().WriteMuseumFloorInfos();

    timerGo->SetActive(false);
    hall->SetActive(true);
    LayOutStands();
    RefreshPicture();
    UpdateAllTableDecoration(page.GetDecoration());
    SetPeopleLines();
    StartRoutine(OpenCurtain());
    Pet2Helper::CheckPetUnlock();
    if (ABTest_022::ContainNewAvatar())
        page.SetAdminAndGroupBtns(false);
    page.StartNextLesson();
}

// Until the curtain is gone, the lock's layer keeps taps from the stands.
Routine FloorItem::OpenCurtain() {
    AudioManager::I().PlaySound(AudioName::museum_unlock);
    curtain.Wear(Effects(), curtainKey, *mubuAnimationTran);
    co_await Played(curtain, curtainOpen);
    curtain.Shed();
    lockGo->SetActive(false);
    MuseumEvents::I().GetGiftTypeEvent();
}

void FloorItem::OpenLevels() const {
    using Notice = UnlockLevelByMuseumContextData;
    constexpr int levelsBeforeNotices = 12;
    const auto announce = [](const Notice& notice) {
        MuseumTutorials::I().ShowOutside([notice] {
            Windows().ShowWindow(WindowID_UnlockLevelByMuseumWindow, notice);
            return true;
        });
    };
    if constexpr (ABTest_019::ContainLimitTimeLevelUnlockByMuseum())
        if (floorID >= ABTest_019::GetUnlockLimitTimeLevelCondition())
            if (const int index = LevelStore::I().UnlockAllLevel_LimitTime(); index != -1)
                announce({.type = Notice::LimitTimeLevels, .index = index});
    std::optional<int> first;
    for (const int id : ABTest_019::GetUnlockDecodeLevelList(floorID))
        if (const NormalLevelConfig* level = LevelStore::I().GetWebAssetConfig_Decode(id);
            level && !LevelStore::I().DecodeLevelUnlockd(id)) {
            LevelStore::I().UnlockLevel_Decode(level->assetName, false);
            first = first.value_or(id);
        }
    if (!first)
        return;
    LevelStore::I().WriteDecodeInfo();
    if (LevelStore::I().GetMaxLevel_Decode(true) > levelsBeforeNotices)
        announce({.type = Notice::DecodeLevels, .index = *first});
}

// Staff, decoration and events

void FloorItem::OpenSupervisorWindow() const {
    Windows().ShowWindow(WindowID_MuseumFloorSupervisorWindow,
                         MuseumFloorSupervisorContextData{.floorID = floorID, .admin_ID = Data().admin_ID});
}

void FloorItem::SetAdminInfo(int adminID, bool assign) {
    std::vector<int>& assigned = MuseumStore::I().webMuseumFloorInfos.assignedAdmin;
    std::erase(assigned, std::exchange(Data().admin_ID, assign ? adminID : 0));
    std::erase(assigned, adminID);
    if (assign)
        assigned.push_back(adminID);
    MuseumStore::I().WriteMuseumFloorInfos();
    SetPeopleLines();
}

void FloorItem::SetAdminBtn(bool force) {
    const bool hasStaff =
        !ABTest_022::ContainNewAvatar() && (force || SystemDefine::CompletedMuseumTutorial(MuseumTutorials::Staff) ||
                                            MuseumTutorials::I().Current() == MuseumTutorials::Staff);
    administratorBtn->SetNodeActive(hasStaff && Data().admin_ID == 0 && !MuseumRect::I()->GetDecoration());
}

void FloorItem::UpdateAllTableDecoration(bool on) {
    lockTip->Hide();
    SetAdminBtn(false);
    for (const auto& layers : {viFloor.lines, viFloor.avatarLines, {viFloor.coinContent[0], viFloor.coinContent[1]}})
        for (Node* layer : layers)
            layer->SetActive(!on);
    for (TableItem* stand : stands)
        stand->UpdateAllTableDecoration(on);
}

void FloorItem::UpdateAllTableLevel(int levels, bool show) {
    for (TableItem* stand : stands)
        show ? stand->UpLevelTableEventShowRefresh() : stand->UpLevelTableEvent(levels);
}

void FloorItem::ShowStarStage(Action onComplete) {
    Invoke(std::exchange(afterStage, std::move(onComplete)));
    StartRoutine(PlayStarStage());
}

Routine FloorItem::PlayStarStage() {
    performer.Wear(Effects(), "Stage", *mubuAnimationTran);
    co_await Played(performer, "stage1");
    AudioManager::I().PlaySound(AudioName::museum_event_star);
    co_await Played(performer, "stage2");
    performer.Shed();
    Invoke(std::exchange(afterStage, {}));
}

void FloorItem::ShowDogAnimation(Action action) {
    constexpr float secondsUntilTheGift = 7;
    tween::Delay(this, secondsUntilTheGift, std::move(action));
    StartRoutine(PlayDog());
}

Routine FloorItem::PlayDog() {
    constexpr float walkSeconds = 3;
    const Ref dog = performer.Wear(Effects(), "Dog", *viFloor.lines[Visitor_FloorInfo::StrollLine], personScale);
    if (!dog)
        co_return;
    dog->GetNode().SetX(-offstageX);
    performer.Play("walk");
    co_await tween::MoveX(dog->GetNode(), 0, walkSeconds).SetEase(Ease::Linear);
    performer.Play("idle");
    curtain.Wear(Effects(), curtainKey, *mubuAnimationTran);
    co_await Played(curtain, curtainDown);
    AudioManager::I().PlaySound(AudioName::museum_event_dog);
    co_await Seconds{2};
    co_await Played(curtain, curtainOpen);
    curtain.Shed();
    performer.Play("walk");
    co_await tween::MoveX(dog->GetNode(), offstageX, walkSeconds).SetEase(Ease::Linear);
    performer.Shed();
}

} // namespace vistrel::museum

#include "modes/museum/page/MuseumRect.h"

#include "core/base/ClickGate.h"
#include "core/base/KeyValueUtils.h"
#include "core/base/SystemDefine.h"
#include "core/config/MuseumStore.h"
#include "core/content/DownloadManager.h"
#include "core/reports/AdjustHelper.h"
#include "core/reports/PlReportHelper.h"
#include "engine/base/Time.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/RectClip.h"
#include "engine/ui/ScrollView.h"
#include "host/VexelAgent.h"
#include "modes/museum/MuseumResources.h"
#include "modes/museum/events/MuseumEvents.h"
#include "modes/museum/floors/FloorItem.h"
#include "modes/museum/floors/TableItem.h"
#include "modes/museum/income/ProfitManager.h"
#include "modes/museum/page/DecorationWindow.h"
#include "modes/museum/page/PaintingListWindow.h"
#include "modes/museum/page/Widgets.h"
#include "modes/museum/pets/MuseumPets.h"
#include "modes/museum/pets/Pet2Helper.h"
#include "shell/player/RedDotHelper.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/UnaskedQueue.h"
#include "shell/windows/WindowID.h"

namespace vistrel::museum {
namespace {

constexpr float zoomSeconds = 0.2f;
constexpr float zoomHeight = 1000; // above the page's foot
constexpr int timeStep = 5;

} // namespace

MuseumRect* MuseumRect::I() {
    return ProfitManager::I().page.Get();
}

// The menu reads every panel's template when it starts, so this one's body, which needs the museum's sprites, is apart.
void MuseumRect::Wake() {
    MuseumResources::Instantiate("MuseumPage", GetNode());
    scrollRect = Field<ScrollView>("Floors");
    freeLayout = &scrollRect->Content();
    columns = Field("Columns");
    TopContainer = Field("MuseumTopMenu");
    BottomContainer = Field("MuseumButtons");
    goldText = TopContainer->Child<Label>("home_magnifier_bg/goldText");
    totalSpeedText = TopContainer->Child<Label>("TotalSpeed/Text");
    museumTask = TopContainer->Child<MuseumTaskBtn>("museumTask");
    paintingListWindow = Field<PaintingListWindow>("PaintingListWindow");
    decorationWindow = Field<DecorationWindow>("DecorationWindow");
    BindButtons();

    ProfitManager::I().SetDisplayInfo(*this, scrollRect->GetNode(), *TopContainer->Child("home_magnifier_bg/Icon"));
    MuseumTaskHelper::SetPage(this, *this);
    EventRegister::MMEventStartListening<PropChangeEvent>(this);
    EventRegister::MMEventStartListening<Avatar2StateChangeEvent>(this);
}

void MuseumRect::BindButtons() {
    const auto bind = [this](const char* field, const char* report, Action handler) {
        Button* button = Field<Button>(field);
        button->onClick.Add(this, [report, handler] {
            if (report)
                AdjustHelper::SendMuseumBtnDepthReport(report);
            handler();
        });
        return button;
    };
    const auto show = [](WindowID id) { UICenterMasterManager::I().ShowWindow(id); };
    groupBtn = bind("groupBtn", nullptr, [=] { show(WindowID_MuseumThingGroupWindow); });
    SupervisorBtn = bind("SupervisorBtn", "manager", [=] { show(StaffWindow()); });
    m_GashaponBtn = bind("GashaponBtn", "gashapon", [=] { show(WindowID_PetGashaponWindow); });
    petTaskBtn = bind("PetTaskBtn", nullptr, [=] { show(WindowID_PetTask); });
    PetBtn = bind("PetBtn", nullptr, [=, this] {
        if (!ClickGate::I().Pass())
            return;
        MuseumPets::I().isCalling = false;
        SetPetBtns();
        AdjustHelper::SendMuseumBtnDepthReport("pet");
        show(PetWindow());
    });
    decorationBtn = bind("decorationBtn", "decoration", [this] {
        MuseumEvents::I().HideGift();
        paintingListWindow->HideKeepingPosition();
        SetDecorationMode(true, zoomSeconds);
        ProfitManager::I().HideAllFloor();
    });
    decoratBackBtn = bind("decoratBackBtn", nullptr, [this] {
        decorationWindow->HideKeepingPosition();
        SetDecorationMode(false, zoomSeconds);
        StartLessonOnPets();
    });
}

// The visit

void MuseumRect::Show(Action) {
    SetNodeActive(false);
    ProfitManager::I().Show();
}

void MuseumRect::Open() {
    BaseMenuRect::Show({});
    isOpened = true;
    VexelAgent::SendMessage(SystemDefine::UMengModeIdleTime, 0, "museum");
    SetDecorationMode(false, 0);
    SetAdminAndGroupBtns(false);
    SetDecorationBtns();
    SetPetBtns();
    LoadInfo();
    OpenScrollRect(false);
    museumTask->CheckTask(false);
    ProfitManager::I().RefreshCounter();
    SetMuseumProductAll();
    ReportVisit();

    KeyValueUtils::SetFlag("FirstEnterMuseumFlag");
    RedDotHelper::RedDotEvent::Trigger(RedDotHelper::MuseumRect);
    museum_Duration = 0;
    KeyValueUtils::SetInt(KeyValueUtils::MUSEUM_TIME_SAVE_KEY, 0);
    VexelAgent::SendMessage(SystemDefine::ModeOpenOrClose, 1, "8");
    if (!CheckTutorials(false))
        ProfitManager::I().ShowOffLineWindow();
    Pet2Helper::CheckPetUnlock();
}

void MuseumRect::ReportVisit() const {
    const std::vector<FloorInfo>& floors = MuseumStore::I().webMuseumFloorInfos.infos;
    const ptrdiff_t top = std::ssize(floors) - (!floors.empty() && floors.back().unlock ? 1 : 2);
    PlReportHelper::PublicContentReport(PlAreaID::Art, Concat(top < 0 ? 0 : floors[top].id));
}

// The menu hides all its panels at every switch, so most calls find it closed.
void MuseumRect::Hide() {
    ProfitManager::I().StopLoading();
    if (std::exchange(isOpened, false)) {
        paintingListWindow->HideWindowDirectly();
        decorationWindow->HideWindowDirectly();
        UnaskedQueue::I().gate.Release(this);
        if (isZoomed)
            freeLayout->SetY(oldPosition.value_or(0));
        scrolling.Kill();
        isZoomed = false;
        oldPosition.reset();
        MuseumEvents::I().HideGift();
        ProfitManager::I().HideAllFloor();
        MuseumStore::I().WriteMuseumThingsInfos();
        MuseumStore::I().WriteMuseumFloorInfos();

        VexelAgent::SendMessage(SystemDefine::ModeOpenOrClose, 0, "8");
        const int total =
            KeyValueUtils::GetInt(KeyValueUtils::MUSEUM_TIME_SAVE_KEY) + static_cast<int>(museum_Duration);
        GameUtility::UmengAdjust("museum_time", "duration", Concat(total));
        PlReportHelper::MuseumTimeCostReport(total);
    }
    BaseMenuRect::Hide();
}

void MuseumRect::DestroyUnUseRes() {
    for (const auto& [id, row] : floorItems)
        row->SetInView(false);
    for (const Node* scenery : {columns, Field("ParkLeft"), Field("ParkRight")})
        for (Image* image : scenery->GetAll<Image>())
            image->sprite = nullptr;
    paintingListWindow->ClearRows();
    ProfitManager::I().Unload();
}

float MuseumRect::StopInterval() const {
    return ProfitManager::I().IsUnloadAssets() ? 0.6f : usualStopInterval;
}

void MuseumRect::Reload() {
    const bool wasOpened = isOpened;
    Hide();
    ProfitManager::I().ClearFloors();
    for (const auto& [id, row] : std::exchange(floorItems, {}))
        row->GetNode().DestroyNow();
    freeLayout->SetY(0);
    if (wasOpened)
        Show({});
}

void MuseumRect::Update() {
    if (!isOpened)
        return;
    if ((museum_Duration += Time::Delta()) >= timeStep) {
        museum_Duration = 0;
        const char* key = KeyValueUtils::MUSEUM_TIME_SAVE_KEY;
        KeyValueUtils::SetCounter(key, KeyValueUtils::GetInt(key) + timeStep);
    }
    ProfitManager::I().Update();
    MuseumEvents::I().Update();
}

// Tweens and the scroll view move the list after this, so a row is made ready a little before it is seen.
void MuseumRect::LateUpdate() {
    constexpr float margin = 250;
    if (!isOpened)
        return;
    if (CurrentPlan() != plan)
        Arrange();
    const float bottom = -freeLayout->Position().y - margin;
    const float top = bottom + GetNode().Size().y + 2 * margin;
    for (const auto& [id, row] : floorItems) {
        const float foot = plan.PlaceOf(id).y;
        row->SetInView(foot + plan.FloorSize().y > bottom && foot < top);
    }
}

void MuseumRect::OnMMEvent(const PropChangeEvent&) {
    ProfitManager::I().RefreshCounter();
    if (paintingListWindow->IsShown())
        paintingListWindow->RefreshPrice();
}

void MuseumRect::OnMMEvent(const Avatar2StateChangeEvent& event) {
    if (event.EventType == Avatar2Helper::HasCanHireNormalAvatar)
        SupervisorBtn->GetNode().Child("RedDot")->SetActive(event.have);
}

void MuseumRect::SetMuseumGold(BigNum num) {
    goldText->SetText(num.ToString());
}

void MuseumRect::SetMuseumProductAll() {
    totalSpeedText->SetText(
        Format("{0}/S", (MuseumStore::I().GetALLFloorProduce().profitSp * MuseumEvents::GetEventRate()).ToString()));
}

// Floors and stands

void MuseumRect::LoadInfo() {
    DownloadManager::I().ClearStack();
    UnlockWonExhibits();
    for (const FloorInfo& floor : MuseumStore::I().webMuseumFloorInfos.infos)
        AddRow(floor.id);
    Arrange();
}

void MuseumRect::AddRow(int floorID) {
    FloorItem*& row = floorItems[floorID];
    if (!row)
        row = MuseumResources::Instantiate("FloorItem", *freeLayout).Get<FloorItem>();
    row->SetInfo(floorID);
}

// One that begins a column moves the others aside.
void MuseumRect::AddNewFloorItems(int floorID) {
    constexpr float makeRoomSeconds = 0.6f;
    const float before = plan.PlaceOf(1).x;
    AddRow(floorID);
    Arrange();
    if (const float way = before - plan.PlaceOf(1).x; way != 0) {
        freeLayout->SetX(way);
        tween::MoveX(*freeLayout, 0, makeRoomSeconds);
    }
}

FloorPlan MuseumRect::CurrentPlan() const {
    return FloorPlan::For(GetNode().Size(), floorItems.empty() ? 1 : floorItems.rbegin()->first);
}

void MuseumRect::Arrange() {
    scrolling.Complete();
    const FloorPlan old = std::exchange(plan, CurrentPlan());
    for (const auto& [id, row] : floorItems) {
        Node& node = row->GetNode();
        node.SetScale(plan.scale);
        node.SetPosition(plan.PlaceOf(id));
        node.Get<RectClip>()->SetEnabled(plan.hasPark);
    }
    PlaceColumns();
    PlacePark();
    freeLayout->SetHeight(plan.Height());

    const float position = freeLayout->Position().y;
    watchedFloor = old.FloorAt(oldPosition.value_or(position), watchedFloor);
    freeLayout->SetY(old.Carry(position, watchedFloor, plan));
    if (oldPosition)
        oldPosition = old.Carry(*oldPosition, watchedFloor, plan);
    if (isZoomed && zoomedStand)
        freeLayout->SetY(plan.isWide ? oldPosition.value_or(freeLayout->Position().y) : ZoomedTo(*zoomedStand));
}

void MuseumRect::PlaceColumns() {
    const SpritePtr ground = MuseumResources::I().GetBackdrop("ground");
    const SpritePtr roof = MuseumResources::I().GetBackdrop(plan.hasPark ? "roof_open" : "roof");
    while (columns->ChildCount() < plan.columns)
        MuseumResources::Instantiate("Column", *columns);
    for (int i = 0; i < columns->ChildCount(); ++i) {
        Node& column = columns->ChildAt(i);
        column.SetActive(i < plan.columns);
        column.SetScale(plan.scale);
        column.SetX(plan.PlaceOf(i + 1).x);
        column.Child<Image>("ground")->sprite = ground;
        column.Child<Image>("roof")->sprite = roof;
        column.Child("roof")->SetY(FloorPlan::groundHeight + MuseumCommon::floorSize.y * plan.StoreysOf(i));
    }
}

// It reaches half a floor beyond the page, for when the building moves. The page's buttons stand in front of it.
void MuseumRect::PlacePark() {
    constexpr float height = 1000;
    const float wall = plan.columns * plan.FloorSize().x / 2;
    const float width = std::max(GetNode().Size().x / 2 - wall, 0.f) / plan.scale + MuseumCommon::floorSize.x / 2;
    Field("WideSky")->SetActive(plan.hasPark);
    for (const auto& [name, side] : {std::pair{"ParkLeft", -1.f}, {"ParkRight", 1.f}}) {
        Node& park = *Field(name);
        park.SetActive(plan.hasPark);
        park.SetSize({width, height});
        park.SetScale({side * plan.scale, plan.scale});
        park.SetX(side * wall);
        park.Get<Image>()->sprite = plan.hasPark ? MuseumResources::I().GetBackdrop("park") : nullptr;
    }
    BottomContainer->SetInsets({.right = plan.hasPark ? wall : 0});
}

FloorItem* MuseumRect::GetFloorByID(int id) const {
    const auto found = floorItems.find(id);
    return found == floorItems.end() ? nullptr : found->second;
}

TableItem* MuseumRect::GetStand(int floorID, int tableID) const {
    const FloorItem* row = GetFloorByID(floorID);
    return row ? row->GetTargetTable(tableID) : nullptr;
}

void MuseumRect::ChangeAllFloorSpeed() {
    for (const auto& [id, row] : floorItems)
        if (row->Data().unlock)
            row->SetPeopleLines();
}

void MuseumRect::SetMuseumAdmin(int floorID, int admin_ID, bool isAssign) {
    if (FloorItem* row = GetFloorByID(floorID))
        row->SetAdminInfo(admin_ID, isAssign);
}

void MuseumRect::RefrenshAllFloorAdminBtn(bool force) {
    for (const auto& [id, row] : floorItems)
        row->SetAdminBtn(force);
}

void MuseumRect::SetFloorAllTableUpLevel(int floorID, int levelNum, bool isShow) {
    FloorItem* row = GetFloorByID(floorID);
    if (!row || !row->Data().unlock)
        return;
    row->UpdateAllTableLevel(levelNum, isShow);
    if (!isShow)
        row->SetPeopleLines();
}

void MuseumRect::PutMuseumThingsInfo(const MuseumThingsInfo& info) {
    if (TableItem* stand = GetStand(info.floorID, info.tableID)) {
        stand->PutMuseumThingsInfo(info);
        GetFloorByID(info.floorID)->SetPeopleLines();
    }
}

void MuseumRect::RemoveMuseumThingsInfo(int floorID, int tableID) {
    if (TableItem* stand = GetStand(floorID, tableID)) {
        stand->RemoveMuseumThingsInfo();
        GetFloorByID(floorID)->SetPeopleLines();
    }
}

void MuseumRect::SetDecorationMode(bool on, float seconds) {
    isDecoration = on;
    if (on)
        UnaskedQueue::I().gate.Hold(this);
    else
        UnaskedQueue::I().gate.Release(this);
    oldPosition.reset();
    const auto showBars = [this](bool shown) {
        TopContainer->SetActive(shown);
        BottomContainer->SetActive(shown);
        decoratBackBtn->SetNodeActive(!shown);
    };
    showBars(true);
    barsTween.Kill();
    barsTween = tween::Sequence(this)
                    .Append(tween::MoveY(*TopContainer, on ? 300 : 0, seconds).SetEase(Ease::Flash))
                    .Join(tween::MoveY(*BottomContainer, on ? -210 : 0, seconds).SetEase(Ease::Flash))
                    .OnComplete([=] { showBars(!on); });
    for (const auto& [id, row] : floorItems)
        if (row->Data().unlock)
            row->UpdateAllTableDecoration(on);
}

// Scrolling

void MuseumRect::CloseScrollRect(bool selectMask) {
    unzooming.Kill();
    scrollRect->vertical = false;
    scrollRect->StopMovement();
    if (!selectMask)
        ProfitManager::I().UserCanSelectCoin(false);
}

void MuseumRect::OpenScrollRect(bool selectMask) {
    unzooming.Kill();
    scrollRect->vertical = true;
    if (!selectMask && !ProfitManager::I().IsTutorial)
        ProfitManager::I().UserCanSelectCoin(true);
}

bool MuseumRect::CanScroll() const {
    return scrollRect->vertical && !ProfitManager::I().IsTutorial;
}

void MuseumRect::EndSweep() {
    if (!isZoomed)
        OpenScrollRect(false);
}

void MuseumRect::ScrollTo(float y, float seconds, Action onComplete) {
    scrollRect->StopMovement();
    scrolling.Kill();
    // Beyond its limits, the list would be pulled back on the way.
    if (!isZoomed)
        y = std::clamp(y, std::min(GetNode().Size().y - freeLayout->Size().y, 0.f), 0.f);
    scrolling = tween::MoveY(*freeLayout, y, seconds).OnComplete(std::move(onComplete));
}

void MuseumRect::MoveToTargetSite(int floorID, Action onComplete) {
    ScrollTo(plan.PlaceOf(1).y - plan.PlaceOf(floorID).y, moveSeconds, std::move(onComplete));
}

// In a wide window the panel opens beside the stand.
float MuseumRect::ZoomedTo(const Node& stand) const {
    return plan.isWide ? freeLayout->Position().y : zoomHeight - freeLayout->ToLocal(stand.WorldPosition()).y;
}

void MuseumRect::ZoomTo(const Node& stand) {
    isZoomed = true;
    zoomedStand = stand;
    oldPosition = oldPosition.value_or(freeLayout->Position().y);
    CloseScrollRect(plan.isWide); // where the building stays in view, its coins can be taken
    ScrollTo(ZoomedTo(stand), zoomSeconds);
}

void MuseumRect::ZoomBack(bool forget) {
    isZoomed = false;
    ScrollTo(isDecoration || !oldPosition ? freeLayout->Position().y : *oldPosition, zoomSeconds);
    // Scrolling would take the list back inside its limits at once.
    unzooming = tween::Delay(this, zoomSeconds, [this] { OpenScrollRect(false); });
    if (forget)
        oldPosition.reset();
}

void MuseumRect::ZoomBackTo(int floorID) {
    const float foot = plan.PlaceOf(floorID).y;
    const float roomAroundARow = GetNode().Size().y - plan.FloorSize().y;
    oldPosition = foot == plan.PlaceOf(1).y ? 0 : roomAroundARow / 2 - foot;
    ZoomBack(true);
}

// Tasks

void MuseumRect::CheckTask(bool showTip) {
    museumTask->CheckTask(showTip && isOpened && !ProfitManager::I().IsTutorial);
}

void MuseumRect::ClickTargetTableBtn(int standKey) {
    TableItem* stand = GetStand(StandID::FloorOf(standKey), StandID::IdOf(standKey));
    if (!stand)
        return;
    if (!stand->Data().unlock)
        return stand->UnlockButtonOnClick();
    // The panel closes on that floor, not where the list stood before.
    scrolling.Complete();
    stand->UpLevelAndPutButtonOnClick();
}

} // namespace vistrel::museum

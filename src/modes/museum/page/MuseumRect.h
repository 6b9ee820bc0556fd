#pragma once

#include "core/config/MuseumSaveRecords.h"
#include "modes/museum/page/FloorPlan.h"
#include "shell/menu/panels/BaseMenuRect.h"
#include "shell/player/Avatar2Helper.h"
#include "shell/player/MuseumTaskHelper.h"
#include "shell/player/PropsHelper.h"

namespace vistrel {
enum class WindowID : int;
class Image;
class Label;
class ScrollView;
} // namespace vistrel

namespace vistrel::museum {

class DecorationWindow;
class FloorItem;
class MuseumTaskBtn;
class PaintingListWindow;
class TableItem;

// The museum's panel of the menu: the floors, the counters, the buttons of its side features, and the
// two panels for a stand. It drives the income engine and the events while it is shown.
class MuseumRect : public BaseMenuRect,
                   public IMuseumTaskPage,
                   public MMEventListener<PropChangeEvent>,
                   public MMEventListener<Avatar2StateChangeEvent> {
public:
    // Null until the museum has been entered.
    static MuseumRect* I();

    // The income engine calls Open when it is ready.
    void Show(Action onComplete) override;
    void Open();
    void Hide() override;
    void DestroyUnUseRes() override;
    float StopInterval() const override;
    // The saves have been replaced: builds everything anew from them.
    void Reload();

    void SetMuseumGold(BigNum num);
    void SetMuseumProductAll();

    // Floors and stands. Look-ups give null when they find nothing.

    FloorItem* GetFloorByID(int id) const;
    TableItem* GetStand(int floorID, int tableID) const;
    void AddNewFloorItems(int floorID);
    void ChangeAllFloorSpeed();
    void SetMuseumAdmin(int floorID, int admin_ID, bool isAssign);
    void RefrenshAllFloorAdminBtn(bool force);
    void SetFloorAllTableUpLevel(int floorID, int levelNum, bool isShow);
    // On the stand that the exhibit names.
    void PutMuseumThingsInfo(const MuseumThingsInfo& info);
    void RemoveMuseumThingsInfo(int floorID, int tableID);
    bool GetDecoration() const { return isDecoration; }

    // Scrolling. Without `selectMask`, these two also switch the taking of coins.

    void CloseScrollRect(bool selectMask);
    void OpenScrollRect(bool selectMask);
    // Not in a lesson, nor while a panel or a sweep holds the list.
    bool CanScroll() const;
    // The finger that took coins has lifted.
    void EndSweep();
    void MoveToTargetSite(int floorID, Action onComplete) override;
    // Holds a stand in view above a panel.
    void ZoomTo(const Node& stand);
    // Back to where the list was; with `forget`, the next zoom notes its start anew.
    void ZoomBack(bool forget);
    // Ends the zoom on that floor.
    void ZoomBackTo(int floorID);

    // Tasks

    void CheckTask(bool showTip) override;
    void MoveToTargetSite(int floorID) override { MoveToTargetSite(floorID, {}); }
    void ClickTargetTableBtn(int standKey) override;

    // What comes with progress: MuseumRect.Progress.cpp

    // In its turn, if one is due: the next of the museum's own row, what a stand that has opened leads to, or that on
    // pets.
    void StartNextLesson();
    void StartLessonOfStand();
    void StartLessonOnPets();
    // These start it at once. True when a lesson runs or has begun.
    bool CheckTutorials(bool forceCheck);
    bool CheckPet();
    bool CheckAvatarTutorail();
    void CheckDecoration();
    // In its turn, the first of what is due: a lesson on staff, events or pets, or new sets.
    void CheckShowUIMuseumGroupTipWindow();
    void SetPetBtns();
    void SetAdminAndGroupBtns(bool forceShow);

    // For the lessons to point at.
    Button* GetFirstFloorUnlockBtn() const;
    TableItem* GetFirstFloorTable() const { return GetStand(1, StandID::firstTable); }
    Button* GetFirstFloorTableUnlockBtn() const;
    Button* GetFirstFloorTableLevelAndPutBtn() const;
    // 0 is the button that unlocks it.
    Button* GetFirstFloorFrameBtn(int index) const;
    Button* GetFirstFloorAdminBtn() const;
    void BrustTutorialCoin();

    PaintingListWindow* paintingListWindow = nullptr;
    DecorationWindow* decorationWindow = nullptr;
    MuseumTaskBtn* museumTask = nullptr;
    Node* TopContainer = nullptr;
    Node* BottomContainer = nullptr;
    Button* groupBtn = nullptr;
    Button* SupervisorBtn = nullptr;
    Button* decorationBtn = nullptr;
    Button* PetBtn = nullptr;
    Button* m_GashaponBtn = nullptr;
    Button* petTaskBtn = nullptr;

    void Wake() override;
    void Update() override;
    void LateUpdate() override;
    void OnMMEvent(const PropChangeEvent& event) override;
    void OnMMEvent(const Avatar2StateChangeEvent& event) override;

    // Spares: nothing in the game calls these.

    // Only the lesson on the first frame, without a successor.
    void CheckTutorial2_2();

private:
    void BindButtons();
    void LoadInfo();
    void AddRow(int floorID);
    void Arrange();
    void PlaceColumns();
    void PlacePark();
    void ReportVisit() const;
    void ScrollTo(float y, float seconds, Action onComplete = {});
    FloorPlan CurrentPlan() const;
    float ZoomedTo(const Node& stand) const;
    void SetDecorationMode(bool on, float seconds);

    // Adds to the UnaskedQueue what is due only while this page is open.
    void ShowInTurn(std::function<bool()> show);
    void StartInTurn(std::function<bool()> check);
    static void UnlockWonExhibits();
    bool ShowUIMuseumGroupTipWindow();
    void StartTutorial(int lesson, bool chained);
    void SetDecorationBtns();
    void JumpToTheFoot();
    // Of the systems in force.
    static WindowID StaffWindow();
    static WindowID PetWindow();

    ScrollView* scrollRect = nullptr;
    Node* freeLayout = nullptr;
    Node* columns = nullptr;
    Label* goldText = nullptr;
    Label* totalSpeedText = nullptr;
    Button* decoratBackBtn = nullptr;

    std::map<int, FloorItem*> floorItems;
    FloorPlan plan;
    int watchedFloor = 1; // at the last change of the plan
    bool isOpened = false;
    bool isDecoration = false;
    bool isZoomed = false;
    float museum_Duration = 0;
    std::optional<float> oldPosition;
    Ref<const Node> zoomedStand;
    Tween scrolling;
    Tween unzooming;
    Tween barsTween;
};

} // namespace vistrel::museum

#pragma once

#include "engine/motion/Routine.h"
#include "modes/museum/floors/FloorVisitorDisplay.h"
#include "shell/player/Avatar2Helper.h"

namespace vistrel {
class CanvasGroup;
class Image;
class Label;
} // namespace vistrel

namespace vistrel::museum {

class PopTip;
class TableItem;
struct CoinTutorial;

// When the floor that is being built will be ready. There is never more than one.
struct FloorUnlockHelper {
    static void SetTargetTime(int64_t secondsFromNow);
    static void ChangeTargetTime(int64_t bySeconds);
    static int64_t GetFloorTargetTime();
    // Negative when it is over.
    static int64_t GetFloorRemainTime();
};

// The row of one floor: locked, being built behind its curtain, or open with its stands. It shows the floor's entry of
// the save, and is the one to change it.
class FloorItem : public Component, public MMEventListener<Avatar2StateChangeEvent> {
public:
    int ID() const { return floorID; }
    FloorInfo& Data() const;
    // Null when the floor is not open, or has none of that id.
    TableItem* GetTargetTable(int tableID) const;
    CoinTutorial GetCoinTutorial() const;

    void SetInfo(int id);
    // A row out of view is not drawn, and holds no pictures.
    void SetInView(bool value);
    bool IsInView() const { return inView; }
    // Works out the floor's income anew, and hands it to the income engine.
    void SetPeopleLines();
    void UnlockFloor();
    // Reads the time that its building still takes.
    void RefreshRemainTime();
    // Near a point of the row, as far as the screen allows.
    void ShowTip(std::string text, Vec2 at);

    void SetAdminInfo(int adminID, bool assign);
    void SetAdminBtn(bool force);
    void UpdateAllTableDecoration(bool on);
    // An event's gift of levels: first given, then shown.
    void UpdateAllTableLevel(int levels, bool show);
    // The two shows of the events. Their actions run even if the page is left.
    void ShowStarStage(Action onComplete);
    void ShowDogAnimation(Action action);

    int64_t remainItem = 0; // seconds
    Button* lockClick = nullptr;
    Button* administratorBtn = nullptr;

    void Wake() override;
    void Update() override;
    void OnDisable() override;
    void OnMMEvent(const Avatar2StateChangeEvent& event) override;

    template <class F> friend void Describe(F& f, FloorItem& r) { f("patrol", r.patrol); }

private:
    void RefreshPicture();
    void LayOutStands();
    void OnLockClick();
    void BeginBuilding(bool byVideo);
    void CheckShowTime();
    Routine DropCurtain();
    Routine FinishBuilding();
    Routine OpenCurtain();
    void OpenLevels() const;
    void OpenSupervisorWindow() const;
    Routine PlayStarStage();
    Routine PlayDog();

    std::vector<Vec2> patrol; // the supervisor's way, from the middle of the row's foot

    int floorID = 0;
    bool inView = false;
    bool isCounting = false;
    float timer = 0;
    std::vector<TableItem*> stands; // those that the floor has: its frames, then its tables
    Visitor_FloorInfo viFloor;
    Skin curtain;
    Skin performer;
    Action afterStage;

    CanvasGroup* canvasGroup = nullptr;
    Image* levelImg = nullptr;
    Node* hall = nullptr;
    Node* lockGo = nullptr;
    Node* lockImage = nullptr;
    Node* timerGo = nullptr;
    Node* addSpeedBtn = nullptr;
    Node* mubuAnimationTran = nullptr;
    Image* slider = nullptr;
    Label* timeText = nullptr;
    Label* nameText = nullptr;
    Label* speedText = nullptr;
    Label* touristText = nullptr;
    PopTip* lockTip = nullptr;
};

} // namespace vistrel::museum

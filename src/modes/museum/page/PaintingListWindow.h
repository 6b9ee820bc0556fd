#pragma once

#include "engine/motion/Routine.h"
#include "modes/museum/page/Widgets.h"

#include <map>

namespace vistrel {
class Image;
class Label;
class ScrollView;
} // namespace vistrel

namespace vistrel::museum {

class PaintingListWindow;

// The card of an exhibit in that panel, with the one button that suits it.
class MuseumThingsItem : public Component {
public:
    void SetInfo(int thingID, PaintingListWindow& panel);
    void RefreshSetInfo();
    Button* GetPutBtn() const { return putBtn; }

    void Wake() override;

private:
    void RemoveButtonOnClick();
    void ReplaceButtonOnClick();
    // Runs it at once when the player has said never to ask again.
    void Ask(WindowID prompt, const char* neverKey, Action action) const;

    int id = 0;
    PaintingListWindow* paintingListWindow = nullptr;
    Button* putBtn = nullptr;
    Button* removeBtn = nullptr;
    Button* replaceBtn = nullptr;
    Node* exhibit = nullptr;
    Node* blackImage = nullptr;
    Label* tipText = nullptr;
};

// The panel of a stand, with a page for its level and one for its exhibit.
class PaintingListWindow : public StandPanel {
public:
    static constexpr int levelPage = 1;
    static constexpr int exhibitPage = 2;

    void ShowWindow(const PaintingListWindowContextData& stand) override;
    void HideWindow(Action onComplete) override;
    void ChangePage(int index);
    void ClearRows();
    // Whether the next level can be paid for.
    void RefreshPrice();

    // Buys one level, if there is one and the coins suffice.
    void UpLevelOnClick();
    // Puts the exhibit here. What stood here takes its former place, or else goes into store.
    void PutMuseumThingsInfo(int thingID);
    void RemoveMuseumThingsInfo(int thingID);

    // The exhibit on this stand, or null.
    MuseumThingsInfo* GetPaintingListCurInfo() const;
    // For the lessons. The first is null when the player has no such exhibit.
    Button* GetFirstQiwuItemPutBtn();
    void MoveToRightPoint();
    int GetCurrentLevel() const { return currentData.level; }
    Button* GetUpLevelBtn() const { return upLevelBtn; }
    Button* GetNewBtn() const { return getNew->Get<Button>(); }

    void Wake() override;

    // Spares: nothing in the game calls these.

    // 0 while the button is held, else -1.
    int GetState() const { return isHeld ? 0 : -1; }

private:
    struct Tab {
        Label* caption = nullptr;
        Node* selected = nullptr;
        Node* page = nullptr;
    };

    void OnHiding() override { OnPointerUp(); }
    void OnPointerDown();
    void OnPointerUp();
    Routine KeepLevelling();
    void SetLevelUpData();
    void UpdateConfigs();
    void ReportLevels() const;
    const WebMuseumBasicOutputConfig* Output(int level) const;

    void ShowPaintingList();
    void RefreshThingsItems();
    void MuseumGotoDecodeOnClick() const;
    void ReportExhibit(int controlType, int before, int after) const;

    std::map<int, Tab> tabs;
    int page = 0;

    MuseumButton* upLevelBtn = nullptr;
    Button* upLevelDisabledBtn = nullptr;
    Image* stageImage = nullptr;
    Image* slider = nullptr;
    Label* levelText = nullptr;
    Label* stageName = nullptr;
    Label* costText = nullptr;
    Label* outputText = nullptr;
    Label* peopleText = nullptr;
    Node* costLine = nullptr;
    Node* fullLevel = nullptr;

    ScrollView* list = nullptr;
    Node* getNew = nullptr;
    Label* tipText = nullptr;
    std::vector<MuseumThingsItem*> thingsItems;

    RoutineHandle levelling;
    bool isHeld = false;
    int lastLevel = 0;
    BigNum totalCost;
};

} // namespace vistrel::museum

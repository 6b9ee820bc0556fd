#pragma once

#include "core/base/SystemDefine.h"
#include "core/time/TimeUtility.h"
#include "engine/input/Input.h"
#include "modes/museum/MuseumCommands.h"
#include "modes/museum/events/MuseumEvents.h"
#include "modes/museum/floors/FloorItem.h"
#include "modes/museum/floors/TableItem.h"
#include "modes/museum/income/ProfitManager.h"
#include "modes/museum/page/MuseumRect.h"
#include "modes/museum/tutorials/MuseumTutorials.h"
#include "shell/menu/MenuGuides.h"
#include "shell/menu/MenuTest.h"
#include "shell/windows/WindowID.h"

namespace vistrel::museum {

inline double Number(BigNum amount) {
    return amount.TempValue() * std::pow(1000, amount.Unit());
}

struct NoEvents : MuseumEvents {
    void CheckAndUpdateEvent() override { CanUpdate = true; }
    void Update() override {}
    void GetGiftTypeEvent() override {}
    void GetHoboTypeEvent() override {}
    void HideGift() override {}
    bool CheckEventTutorail() override { return false; }
    void RichManEnd(EventAvatarDisplay&) override {}
};

// At the menu, with the museum's first lessons behind the player. Random events come only to a test that asks for them.
class MuseumTest : public MenuTest {
public:
    explicit MuseumTest(bool withEvents = false) : withEvents(withEvents) {
        SystemDefine::WriteTutorial(MenuGuides::decodeEnter);
        for (int lesson = MuseumTutorials::Opening; lesson <= MuseumTutorials::Staff; ++lesson)
            SystemDefine::WriteMuseumTutorial(lesson);
        Begin();
    }

    static ProfitManager& Profit() { return ProfitManager::I(); }
    static MuseumRect& Page() { return *MuseumRect::I(); }
    static TableInfo& Stand(int key) { return *Config().GetStand(key); }
    static double Balance() { return Number(ProfitManager::GetUserProfit()); }
    static SeatProfitData& Seat(int key) {
        return Config().museumProfitSaveData.floorProfitDatas[StandID::FloorOf(key)].seatProfitDatas[StandID::IdOf(
            key)];
    }

    static double Lying() {
        double sum = 0;
        for (const auto& [floorID, floor] : Config().museumProfitSaveData.floorProfitDatas) {
            for (const auto& [id, seat] : floor.seatProfitDatas)
                for (const auto& [slot, value] : seat.coinProfitPair)
                    sum += Number(value);
            for (const auto& [number, value] : floor.spCoinBigNum)
                sum += Number(value);
        }
        return sum;
    }

    // So many floors with every stand filled, at that level, and no set or pet to announce.
    static void Furnish(int floors, int level = 1) {
        FurnishMuseum(floors);
        if (floors > 1)
            SystemDefine::WriteMuseumTutorial(MuseumTutorials::Pets);
        for (FloorInfo& floor : Config().webMuseumFloorInfos.infos)
            for (auto* stands : {&floor.tableInfos, &floor.frameInfos})
                for (TableInfo& stand : *stands) {
                    stand.level = level;
                    stand.stage = Config().GetWebMuseumBasicOutputConfig(1101, level)->stage;
                }
        for (const WebMuseumThingsGroupConfig& book : Config().webMuseumThingsGroupConfig)
            for (const GroupInfo& set : book.infos)
                Config().webGroupInfos.infos.push_back({.group_id = set.group_id});
        Config().WriteMuseumGroupInfos();
        Config().WriteMuseumFloorInfos();
    }

    void Enter() {
        Menu().GotoTargetPanel(PanelID::Museum);
        WaitFor("Floor_1");
        Wait(0.8); // until what comes unasked has had its turn
    }

    // Other news may come first.
    void WaitForNews(WindowID awaited) {
        ASSERT_TRUE(RunUntil([=] {
            for (const Ref<UIWindowBase>& window : Windows().ShownWindows())
                if (window->ID() != WindowID_Menu && window->ID() != awaited)
                    window->HideWindowDirectly();
            return Windows().HasWindowShown(awaited);
        }));
    }

    void Leave() { Menu().GotoTargetPanel(PanelID::Decode); }

    void Skip(double seconds) {
        clock->Skip(seconds);
        TimeUtility::UpdateTime();
    }

    void StartAgain() {
        Restart();
        Begin();
    }

    std::vector<CoinButton*> Coins() { return WaitFor("Floor_1").GetAll<CoinButton>(false); }

private:
    void Begin() {
        if (!withEvents)
            MuseumEvents::Replace(std::make_unique<NoEvents>());
        StartGame(*this);
    }

    bool withEvents;
};

} // namespace vistrel::museum

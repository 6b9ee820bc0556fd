#include "modes/museum/RegisterMuseum.h"

#include "core/base/DecodePassedEvent.h"
#include "core/base/StartUp.h"
#include "core/base/SystemDefine.h"
#include "core/base/ZuSingleton.h"
#include "core/config/MuseumStore.h"
#include "core/config/PetMoodHelper.h"
#include "core/content/CheckedTable.h"
#include "engine/scene/Templates.h"
#include "modes/museum/CheckMuseumTables.h"
#include "modes/museum/MuseumCommands.h"
#include "modes/museum/MuseumResidents.h"
#include "modes/museum/MuseumUpkeep.h"
#include "modes/museum/events/RegisterEvents.h"
#include "modes/museum/floors/Effects.h"
#include "modes/museum/floors/FloorItem.h"
#include "modes/museum/floors/TableItem.h"
#include "modes/museum/income/ProfitManager.h"
#include "modes/museum/page/DecorationWindow.h"
#include "modes/museum/page/MuseumRect.h"
#include "modes/museum/page/PaintingListWindow.h"
#include "modes/museum/pets/MuseumPets.h"
#include "modes/museum/pets/Pet2Helper.h"
#include "modes/museum/pets/RegisterPets.h"
#include "modes/museum/staff/RegisterStaff.h"
#include "modes/museum/tutorials/LessonCommands.h"
#include "modes/museum/tutorials/MuseumTutorials.h"
#include "shell/hub/AccountEvents.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/WindowTable.h"

namespace vistrel::museum {

constexpr WindowRow windows[] = {
    {WindowID_UnlockTable, "UnlockTable", ClassOf<class UIUnlockTableWindow>},
    {WindowID_UnlockFloor, "UnlockFloor", ClassOf<class UIUnlockFloorWindow>},
    {WindowID_PaintingTransferWindow, "PaintingTransferWindow", ClassOf<class UIPaintingTransferWindow>},
    {WindowID_PaintingRemoveWindow, "PaintingRemoveWindow", ClassOf<class UIPaintingRemoveWindow>},
    {WindowID_MuseumThingGroupWindow, "MuseumThingGroupWindow", ClassOf<class UIMuseumThingGroupWindow>},
    {WindowID_MuseumMapDetailsWindow, "MuseumMapDetailsWindow", ClassOf<class UIMuseumMapDetailsWindow>},
    {WindowID_MuseumGroupTipWindow, "MuseumGroupTipWindow", ClassOf<class UIMuseumGroupTipWindow>},
    {WindowID_MuseumReduceTimeWindow, "MuseumReduceTimeWindow", ClassOf<class UIMuseumReduceTimeWindow>},
    {WindowID_MuseumOfflineProfitInfo, "MuseumOfflineProfitInfo", ClassOf<class UIMuseumOfflineProfitWindow>},
    {WindowID_MuseumLoadWindow, "MuseumLoadWindow", ClassOf<class UIMuseumLoadWindow>},

    // Spares: nothing in the game opens these.
    {WindowID_ReduceTimeWindow, "ReduceTimeWindow", ClassOf<class UIReduceTimeWindow>},
};

// Hears what concerns the museum, whether or not its page has been made.
class MuseumListener : public ZuSingleton<MuseumListener>,
                       public MMEventListener<DecodePassedEvent>,
                       public MMEventListener<PetMoodEmptyEvent>,
                       public MMEventListener<CloudSaveAppliedEvent> {
public:
    void Wake() override {
        ZuSingleton::Wake();
        EventRegister::MMEventStartListening<DecodePassedEvent>(this);
        EventRegister::MMEventStartListening<PetMoodEmptyEvent>(this);
        EventRegister::MMEventStartListening<CloudSaveAppliedEvent>(this);
    }

    void OnMMEvent(const DecodePassedEvent&) override { Pet2Helper::CheckPetUnlock(); }

    void OnMMEvent(const PetMoodEmptyEvent&) override {
        if (const MuseumRect* page = MuseumRect::I(); !page || !page->IsRunning())
            MuseumPets::I().isCalling = true;
    }

    void OnMMEvent(const CloudSaveAppliedEvent&) override {
        // A floor that has gone must not earn on.
        MuseumStore& store = MuseumStore::I();
        auto& earning = store.museumProfitSaveData.floorProfitDatas;
        for (const auto& [id, floor] : InsertionMap(earning))
            if (!store.IsFloorUnlocked(id))
                earning.erase(id);
        store.WriteMuseumProfitSaveData();
        // The opening lessons also pay for the first floor and its stands. They skip whatever is there.
        if (const auto& floors = store.webMuseumFloorInfos.infos; !floors.empty() && !floors[0].unlock)
            for (const int lesson : {MuseumTutorials::Opening, MuseumTutorials::Funds, MuseumTutorials::FirstFrame})
                SystemDefine::ResetMuseumTutorial(lesson);
        if (MuseumRect* page = MuseumRect::I())
            page->Reload();
    }
};

void RegisterComponents() {
    Templates& templates = Templates::I();
    templates.Register<MuseumRect>("MuseumRect");
    templates.Register<Coin_Particle>("Museum.Coin_Particle");
    templates.Register<CoinButton>("Museum.CoinButton");
    templates.Register<DecorationWindow>("Museum.DecorationWindow");
    templates.Register<EventRect>("Museum.EventRect");
    templates.Register<FloorItem>("Museum.FloorItem");
    templates.Register<LevelUpEffect>("Museum.LevelUpEffect");
    templates.Register<LoadAnim_Skeleton>("Museum.LoadAnim_Skeleton");
    templates.Register<MuseumButton>("Museum.MuseumButton");
    templates.Register<MuseumTaskBtn>("Museum.MuseumTaskBtn");
    templates.Register<MuseumThingsItem>("Museum.MuseumThingsItem");
    templates.Register<PaintingListWindow>("Museum.PaintingListWindow");
    templates.Register<PopTip>("Museum.PopTip");
    templates.Register<TableFrameItem>("Museum.TableFrameItem");
    templates.Register<TableItem>("Museum.TableItem");
    templates.Register<Visitor_Coin>("Museum.Visitor_Coin");
}

} // namespace vistrel::museum

namespace vistrel {

void RegisterMuseum() {
    museum::RegisterPets();
    WindowTable::I().Add(museum::windows);
    museum::RegisterComponents();
    museum::RegisterMuseumCommands();
    museum::RegisterEvents();
    museum::RegisterStaff();
    museum::RegisterLessonCommands();
    MuseumTaskHelper::SetIncome(museum::ProfitManager::AllFloorsProfitWithTime);
    ContentChecks::I().Add(CheckMuseumTables);
    StartUp::I().Add([] {
        MuseumUpkeep::I();
        MuseumResidents::I();
        museum::MuseumListener::I();
    });
}

} // namespace vistrel

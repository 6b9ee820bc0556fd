#pragma once

#include "core/config/MuseumSaveRecords.h"
#include "engine/base/Ref.h"
#include "modes/museum/events/MuseumEvents.h"

#include <map>

namespace vistrel::museum {

class AdHoboEventItem;
class AdPermanentEventItem;
class EventVisitor;
class GiftEventItem;
class ManEventItem;

// Decides, in every frame of the page, which events begin, run and end. All that it knows is in the events' save: a
// record for each event, whose date and span say how long it runs or rests.
class MuseumEventManager : public MuseumEvents, public Object {
public:
    static constexpr int tutEvent1ID = 120002;
    static constexpr int PermanentID = 120004;
    static constexpr int tutEvent3ID = 120005;
    static constexpr int GiftID = 120007;
    static constexpr int StarBuffID = 120008;
    static constexpr int TutrailTableID = 102;
    // Those who ask for help share their numbers with the visitors.
    static constexpr MuseumEventType dog = MuseumEventType::rich;
    static constexpr MuseumEventType hobo = MuseumEventType::star;

    MuseumEventManager();
    ~MuseumEventManager() override;
    static MuseumEventManager& I() { return dynamic_cast<MuseumEventManager&>(MuseumEvents::I()); }

    // Null when there is none. A record moves when another one is added or deleted.
    static const MuseumEventConfig* FindConfig(int id);
    static MuseumEventData* FindRecord(int id);
    static bool IsActive(int id);
    // Of a span that begins at the record's date. It has passed once this is negative.
    static int64_t SecondsLeft(MuseumEventData& record, int span);

    void CheckAndUpdateEvent() override;
    void Update() override;

    // Visitors

    // Draws from that pool, as the staff's skills weigh it. Null, and logged, when it gives nobody.
    static const MuseumEventConfig* GetType1Event(int poolID);
    void StartVisitor(const MuseumEventConfig& config);
    // The figure of the current visitor event, while it is on a floor.
    EventVisitor* CurrentVisitor() const;
    // Of the star or the rich man. A yes is rewarded even if it comes after a no, or when the visitor has gone.
    void AnswerOffer(const MuseumEventConfig& config, bool accepted);
    void RichManEnd(EventAvatarDisplay& figure) override;
    // Opens the thief's window, whose closing ends the event.
    void ThiefEnd(const MuseumEventConfig& config, bool caught);
    // The star's offer has been accepted.
    void StarPerform(const MuseumEventConfig& star);

    BigNum curEventDeficit; // what the thief of the moment steals
    int curEventFloorID = 1;

    // Help

    void GetHoboTypeEvent() override;
    void StartHelp(const MuseumEventConfig& config);
    // Gives the reward and ends the event at once, and then shows the reward in its window.
    void GiveHelp(const MuseumEventConfig& config);
    // After that window: the dog's show on the floor that it has improved. The pause counts from its end.
    void DogOrPoorManLevelUp(const MuseumEventConfig& config, int floorID);
    // Ends it, and lets its pause begin.
    void UpdateDogOrPoorMan(const MuseumEventConfig& config);

    // The balloon

    void GetGiftTypeEvent() override;
    void StartGift();
    void HideGift() override;
    void ResetGiftEvent();

    // The bonus for a video

    void PermanentEvent();
    static bool PermanentEventExist() { return IsActive(PermanentID); }
    static void ResetPermanentEvent();

    // The lesson, which holds back all visitors until it has begun

    bool CheckEventTutorail() override;
    bool MuseumEventStartTutorial();
    // For scripts and measurements: as if its star had come and gone.
    void SkipTutorial();
    // The staff's windows call this when they have closed.
    void ContinueStaffTutorial();

    bool IsTutorial = false; // the lesson on staff leads on to it

    // On the page, once that has been entered.
    Ref<ManEventItem> manEventItem;
    Ref<AdHoboEventItem> adHoboEventItem;
    Ref<AdPermanentEventItem> adPermanentEventItem;
    Ref<GiftEventItem> giftEventItem;

private:
    void Init();
    void AddWidgets();
    void StepVisitor(const MuseumEventConfig& config, MuseumEventData& record);
    void StepPermanent(MuseumEventData& record);
    void StepHelp(const MuseumEventConfig& config, MuseumEventData& record);
    void StepGift(MuseumEventData& record);
    void StepStarBuff(const MuseumEventConfig& config, MuseumEventData& record);

    void EventAvatarShow(const MuseumEventConfig& config, MuseumEventData& record);
    void SetCurEventProfit(const MuseumEventConfig& config);
    void ShowBalloon(const MuseumEventData& record);

    std::map<int, std::unique_ptr<EventVisitor>> eventDisplayPair;
    bool firstIn = true;
    bool isSettlingThief = false;
};

// A date in the preferences, to count down to. The bonus for a video has its record instead.
struct PermanentEventHelper {
    // Spares: nothing in the game calls these.
    static int64_t GetTargetTime();
    static void SetTargetTime(int64_t secondsFromNow);
    static void ChangeTargetTime(int64_t bySeconds);
    static int64_t GetRemainTime();
    static void DeleteTarget();
};

} // namespace vistrel::museum

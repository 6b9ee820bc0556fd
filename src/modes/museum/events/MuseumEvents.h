#pragma once

#include "core/base/BigNum.h"
#include "engine/base/Single.h"

namespace vistrel::museum {

class EventAvatarDisplay;

// What the page and the income engine ask of the random events. MuseumEventManager is its body; tests of the economy
// replace it with one under which nothing happens.
class MuseumEvents : public Single<MuseumEvents> {
public:
    static std::unique_ptr<MuseumEvents> MakeDefault();
    virtual ~MuseumEvents() = default;

    // The factor on all income.
    static double GetEventRate();

    bool CanUpdate = false;
    BigNum curEventProfit; // what the rich guest of the moment gives in all

    // On every entry, before or right after the page is shown.
    virtual void CheckAndUpdateEvent() = 0;
    // In every frame of the page, after the income engine.
    virtual void Update() = 0;
    // After a floor or a stand has opened, and after a level was bought.
    virtual void GetGiftTypeEvent() = 0;
    virtual void GetHoboTypeEvent() = 0;
    // The page is left, or its decoration mode begins.
    virtual void HideGift() = 0;
    // True when a lesson on staff or events runs or has begun.
    virtual bool CheckEventTutorail() = 0;
    virtual void RichManEnd(EventAvatarDisplay& figure) = 0;
};

} // namespace vistrel::museum

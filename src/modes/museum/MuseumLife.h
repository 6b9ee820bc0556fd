#pragma once

// What the page and the income engine ask of the random events, the pets and the lessons. The classes of the
// events and the lessons are a museum without them; whoever brings them puts a derived one in its place with Replace.

#include "core/base/BigNum.h"
#include "engine/base/Single.h"
#include "shell/windows/contexts/CommonContexts.h"

namespace vistrel::museum {

class EventAvatarDisplay;

class MuseumEvents : public Single<MuseumEvents> {
public:
    virtual ~MuseumEvents() = default;

    // The factor on all income.
    static double GetEventRate();

    bool CanUpdate = false;
    BigNum curEventProfit; // what the rich guest of the moment gives in all

    // On every entry, before or right after the page is shown.
    virtual void CheckAndUpdateEvent() { CanUpdate = true; }
    // In every frame of the page, after the income engine.
    virtual void Update() {}
    // After a floor or a stand has opened, and after a level was bought.
    virtual void GetGiftTypeEvent() {}
    virtual void GetHoboTypeEvent() {}
    // The page is left, or its decoration mode begins.
    virtual void HideGift() {}
    // True when a lesson on staff or events runs or has begun.
    virtual bool CheckEventTutorail() { return false; }
    virtual void RichManEnd(EventAvatarDisplay&) {}
};

struct MuseumPets : Single<MuseumPets> {
    bool isCalling = false; // one has become sad since the player last looked
};

class MuseumTutorials : public Single<MuseumTutorials> {
public:
    enum Lesson {
        Opening = 1,
        Funds = 2,
        FirstFrame = 3,
        Staff = 4,
        Event = 5,
        Decoration = 6,
        Pets = 7,
        FirstPet = 9,
        Pets2 = 10,
        Feeding = 11,
        Staff2 = 12,
        FirstHire = 13
    };

    virtual ~MuseumTutorials() = default;

    // Whether a lesson's overlay is up.
    virtual bool IsRunning() const { return false; }
    // Here a lesson is over at once, and the player gets the coins that it gives.
    virtual void Start(const TutorialContextData& lesson);
    // Takes the overlay down, if that is the lesson that runs.
    virtual void Abort(int /*lesson*/) {}
};

} // namespace vistrel::museum

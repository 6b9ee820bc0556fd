#pragma once

#include "engine/base/Single.h"
#include "shell/windows/UnaskedQueue.h"
#include "shell/windows/contexts/CommonContexts.h"

#include <set>

namespace vistrel::museum {

// Starts and stops the museum's lessons. One runs at a time, and only while the page is open.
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
        StartFromMuseum = 8,
        FirstPet = 9,
        Pets2 = 10,
        Feeding = 11,
        Staff2 = 12,
        FirstHire = 13
    };

    // 0 when none runs.
    int Current() const;
    bool IsRunning() const { return Current() != 0; }
    // It takes the place of the one that runs.
    void Start(const TutorialContextData& lesson);
    // The same for one that counts as done from its start, unless it is done.
    void StartOnce(int lesson);
    // Opens a window at once, or once the lesson that runs is over, since that takes all taps.
    void ShowOutside(UnaskedQueue::Show show) const;
    // Takes the overlay down, if that is the lesson that runs.
    void Abort(int lesson);
    // The page starts an unfinished lesson again. One that fails a second time counts as done, or it would come back
    // for ever.
    void NoteEarlyEnd(int lesson);

private:
    std::set<int> endedEarly;
};

} // namespace vistrel::museum

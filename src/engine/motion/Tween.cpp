/*
 * Plays tweens and sequences by seeking to a time, so they can also run backwards. Tweens holds
 * the tracks; a Tween is a weak handle whose setters do nothing once its track is gone. Step adds
 * the frame time to elapsed and calls Play, Seek picks the loop, Show eases the time and applies
 * it, and a sequence then seeks its parts in the same way. Add plays nothing yet, so delay, loops
 * and parts can be set before the next Step.
 */
#include "engine/motion/Tween.h"

#include "engine/base/Log.h"
#include "engine/base/Time.h"
#include "engine/motion/Transitions.h"

#include <limits>

namespace vistrel {

template class Single<Tweens>;

// A tween or a sequence as a stretch of time that can be sought in, both ways. Loops of whole sequences follow from it.
struct Track {
    struct Part {
        double start;
        std::shared_ptr<Track> track;
    };

    // Frame times are rounded, and 6 frames must count as 0.1 s.
    static constexpr double tolerance = 1e-5;

    bool IsAlive() const { return !killed && owner.IsAlive() && secondOwner.IsAlive(); }
    bool IsEndless() const { return loops < 0; }
    double Length() const { return IsEndless() ? std::numeric_limits<double>::infinity() : delay + duration * loops; }

    // `base` counts the finished rounds of incremental loops around this track. Any callback may kill `root`.
    void Seek(double time, int base, const Track& root) {
        if (!IsAlive() || !root.IsAlive())
            return;
        // Before its start a track goes back to where it began, if it was shown at all. A sequence
        // running backwards undoes its later parts this way.
        if (time < delay - tolerance) {
            Rewind();
            return;
        }
        const bool atEnd = time >= Length() - tolerance;
        if (atEnd && completed)
            return;

        const double played = std::max(0.0, time - delay);
        // The end belongs to the last loop, not to one after it: with 3 loops of 2 s and a delay
        // of 1 s, 4.5 s is loop 1 at 1.5 s, and 7 s is loop 2 at 2 s. The cap of 1e9 keeps the
        // cast within int.
        const int loop = atEnd ? loops - 1 : duration > 0 ? static_cast<int>(std::min(played / duration, 1e9)) : 0;
        // Comes before currentLoop changes, as TurnLoop still shows the loop that is left.
        if (loop != currentLoop && !parts.empty())
            TurnLoop(loop > currentLoop, base, root);
        currentLoop = loop;
        Show(atEnd ? duration : played - loop * duration, base, root);

        if (onUpdate && root.IsAlive())
            Invoke(onUpdate);
        completed = atEnd;
        if (completed && IsAlive() && root.IsAlive()) {
            // The root is done for good, while a part stays alive because its sequence may loop or
            // run back.
            killed = this == &root;
            Invoke(onComplete);
        }
    }

    // A sequence plays out the loop that it leaves, so that no step or call is skipped.
    void TurnLoop(bool forwards, int base, const Track& root) {
        Show(forwards ? duration : 0, base, root);
        if (loopType == LoopType::Yoyo || !root.IsAlive())
            return;
        // Last to first, so that where two parts change one value, the start of the earlier one is
        // what remains.
        for (auto part = parts.rbegin(); part != parts.rend(); ++part)
            part->track->Rewind();
    }

    void Show(double timeInLoop, int base, const Track& root) {
        const bool mirrored = loopType == LoopType::Yoyo && currentLoop % 2 == 1;
        const float linear = duration > 0 ? static_cast<float>(timeInLoop / duration) : 1;
        const float t = mirrored ? 1 - linear : linear;
        const float eased = curve.points.empty() ? Evaluate(ease, t) : curve.Evaluate(t);
        // Incremental loops add whole rounds to the eased value, so loop 2 at 0.25 applies 2.25.
        // Parts inherit the rounds as their base.
        const int rounds = base + (loopType == LoopType::Incremental ? currentLoop : 0);
        touched = true;
        // Runs once, when the track is first shown, so that a tween with a delay or inside a
        // sequence can start from the value of that moment. Rewind returns there with apply(0).
        if (begin)
            apply = std::exchange(begin, {})();
        if (apply) {
            apply(eased + rounds);
            if (!root.IsEndless())
                Transitions::I().Note();
        }

        const double time = eased * duration;
        // The exchange stands left of && so that shownTime is updated for the other loop types
        // too.
        const bool backwards = time < std::exchange(shownTime, time) && loopType == LoopType::Yoyo;
        for (size_t i = 0; i < parts.size(); ++i) {
            const Part& part = parts[backwards ? parts.size() - 1 - i : i];
            part.track->Seek(time - part.start, rounds, root);
        }
    }

    void Rewind() {
        // A track not shown since its last rewind is left alone; applying its start again could
        // overwrite what another part has set.
        if (!std::exchange(touched, false) || !IsAlive())
            return;
        completed = false;
        currentLoop = 0;
        if (apply)
            apply(0);
        for (auto part = parts.rbegin(); part != parts.rend(); ++part)
            part->track->Rewind();
    }

    void Play(double time) {
        if (!Guard("a tween", [&] { Seek(time, 0, *this); }))
            killed = true;
    }

    // Must stay the first member: Add builds the aggregate from an owner alone.
    Owner owner;
    Owner secondOwner = Owner::None();
    const int era = Time::Era();
    double duration = 0;
    double delay = 0;
    double elapsed = 0;
    double shownTime = 0;
    int loops = 1;
    int currentLoop = 0;
    LoopType loopType = LoopType::Restart;
    Ease ease = Ease::Linear;
    bool unscaled = false;
    bool paused = false;
    bool nested = false;
    bool touched = false;
    bool completed = false;
    bool killed = false;
    Curve curve;
    std::function<Tweens::Apply()> begin;
    Tweens::Apply apply;
    Action onUpdate;
    Action onComplete;
    std::vector<Part> parts;
    // Where Join puts its tween: the start of the latest insertion or of the latest Wait.
    double lastStart = 0;
};

template <class F> Tween Tween::Change(F change) const {
    if (const std::shared_ptr<Track> live = track.lock())
        change(*live);
    return *this;
}

Tween Tween::SetEase(Ease ease) const {
    return Change([&](Track& self) { self.ease = ease; });
}

Tween Tween::SetEase(Curve curve) const {
    // Show prefers a curve with points, whichever of the two SetEase calls came last.
    return Change([&](Track& self) { self.curve = std::move(curve); });
}

Tween Tween::SetDelay(float seconds) const {
    return Change([&](Track& self) { self.delay = std::max(0.f, seconds); });
}

Tween Tween::SetLoops(int count, LoopType type) const {
    return Change([&](Track& self) {
        self.loops = count == 0 ? 1 : count;
        self.loopType = type;
    });
}

Tween Tween::SetUnscaled() const {
    return Change([](Track& self) { self.unscaled = true; });
}

Tween Tween::EndsWith(Owner secondOwner) const {
    return Change([&](Track& self) { self.secondOwner = std::move(secondOwner); });
}

Tween Tween::OnUpdate(Action action) const {
    return Change([&](Track& self) { self.onUpdate = std::move(action); });
}

Tween Tween::OnComplete(Action action) const {
    return Change([&](Track& self) { self.onComplete = std::move(action); });
}

Tween Tween::Insert(float atSeconds, const Tween& other) const {
    return Change([&](Track& self) {
        const std::shared_ptr<Track> part = other.track.lock();
        // Refuses a tween that is gone, the sequence itself and a tween that already has a
        // sequence, since two parents would seek one track to different times.
        if (!part || part.get() == &self || std::exchange(part->nested, true))
            return;
        part->loops = std::max(part->loops, 1);
        self.lastStart = atSeconds;
        // The length is read here, so delay and loops of the part must be set before. Inserted at
        // 0.5 s, a delay of 0.25 s and a duration of 1 s make the sequence at least 1.75 s long.
        self.duration = std::max(self.duration, atSeconds + part->Length());
        // In order of time, so that of two changes to one value the later one holds.
        const auto slot = std::ranges::upper_bound(self.parts, self.lastStart, {}, &Track::Part::start);
        self.parts.insert(slot, {self.lastStart, part});
    });
}

Tween Tween::Append(const Tween& other) const {
    return Change([&](Track& self) { Insert(static_cast<float>(self.duration), other); });
}

Tween Tween::Join(const Tween& other) const {
    // After an Append of 1 s, a Join of 2 s starts together with it, and the next Append starts at
    // 2 s.
    return Change([&](Track& self) { Insert(static_cast<float>(self.lastStart), other); });
}

Tween Tween::Wait(float seconds) const {
    return Change([&](Track& self) {
        self.lastStart = self.duration;
        self.duration += std::max(0.f, seconds);
    });
}

Tween Tween::Call(Action action) const {
    // A part of no length with the action as its onComplete; a restarting sequence rewinds it and
    // so calls it again.
    return Change([&](Track& self) { Append(tween::Delay(self.owner, 0, std::move(action))); });
}

bool Tween::IsActive() const {
    const std::shared_ptr<Track> live = track.lock();
    return live && live->IsAlive() && !live->completed;
}

void Tween::Pause() const {
    Change([](Track& self) { self.paused = true; });
}

void Tween::Resume() const {
    Change([](Track& self) { self.paused = false; });
}

void Tween::Kill() const {
    Change([](Track& self) { self.killed = true; });
}

void Tween::Complete() const {
    Change([](Track& self) {
        // An endless tween has no end to show and stops where it is.
        if (!self.IsEndless())
            self.Play(self.Length());
        self.killed = true;
    });
}

Tween Tweens::Add(Owner owner, float seconds, std::function<Apply()> begin) {
    const auto track = std::make_shared<Track>(std::move(owner));
    track->duration = std::max(0.f, seconds);
    // Unset eases as OutQuad. A sequence or a delay has no begin, and passes its time on evenly.
    track->ease = begin ? Ease::Unset : Ease::Linear;
    track->begin = std::move(begin);
    tracks.push_back(track);
    Tween handle;
    handle.track = track;
    return handle;
}

void Tweens::KillAll(const Owner& owner) {
    // Parts are left to their sequence, even when the owner matches.
    for (const auto& track : tracks)
        if (track->owner == owner && !track->nested)
            track->killed = true;
}

void Tweens::Step() {
    // What a callback adds starts in the next frame.
    for (size_t i = 0, count = tracks.size(); i < count; ++i)
        if (Track& track = *tracks[i]; !track.nested && !track.paused) {
            Time::Enter(track.era);
            track.Play(track.elapsed += track.unscaled ? Time::UnscaledDelta() : Time::Delta());
        }
    Time::LeaveEra();

    // Freed only after the list is whole again: what a callback captured may add tweens as it goes.
    std::vector<std::shared_ptr<Track>> ended;
    // Nested tracks leave the list too, as their sequence holds them from now on.
    for (auto& track : tracks)
        if (track->nested || !track->IsAlive())
            ended.push_back(std::move(track));
    std::erase(tracks, nullptr);
}

void Tweens::Clear() {
    // The list is empty before the old tracks are destroyed, so what their callbacks captured can
    // add tweens as it goes.
    std::exchange(tracks, {});
}

Tween tween::Sequence(Owner owner) {
    return Tweens::I().Add(std::move(owner), 0, {});
}

Tween tween::Delay(Owner owner, float seconds, Action action) {
    return Tweens::I().Add(std::move(owner), seconds, {}).OnComplete(std::move(action));
}

Tween tween::Value(Owner owner, float from, float to, float seconds, std::function<void(float)> set) {
    return To(std::move(owner), [from] { return from; }, std::move(set), to, seconds);
}

} // namespace vistrel

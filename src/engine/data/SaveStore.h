#pragma once

#include "engine/base/Single.h"
#include "engine/data/SaveJournal.h"

#include <future>
#include <set>
#include <vector>

namespace vistrel {

// The one way of every save to the disk. All that a frame writes, preferences included, arrives there together or not
// at all, from a thread of its own. What cannot be written is kept, and tried again every few seconds and at the end. A
// single file that refuses keeps no other off the disk.
class SaveStore : public Single<SaveStore> {
public:
    // What is written during its life belongs together. Every frame is one; outside of one, a write waits for the disk.
    class Batch {
    public:
        Batch();
        Batch(const Batch&) = delete;
        ~Batch();
    };

    // What the player must be told. The log has the reasons.
    struct Trouble {
        enum class Kind { NothingIsWritten, NotWritten, NotRead } kind;
        std::vector<std::string> files; // those that are concerned, unless it is all of them
    };

    SaveStore();
    ~SaveStore();

    // What was last written, whether or not it is on the disk yet; none for a new player. A file that cannot be read is
    // left alone for this run, in which its backup stands in for it.
    std::optional<Json> Read(const std::string& path, const saves::ShapeTest& isUsable = {});
    void Write(const std::string& path, Json json);
    // With its backup.
    void Erase(const std::string& path);

    // Has the running batch wait for the disk when it ends.
    void Hurry() { isHurried = true; }
    // Waits for the disk. False when something is left unsaved.
    bool Flush();
    // Drops what is unsaved and lets no write be under way, so that files can be deleted.
    void Abandon();
    // Nothing is written from now on.
    void Close() { isClosed = true; }

    // Each file is given once.
    std::optional<Trouble> TakeTrouble();

    // Without a window every batch waits, which makes runs repeatable.
    bool waitsForDisk = true;

private:
    void Put(const std::string& path, std::shared_ptr<const Json> json);
    void EndBatch();
    void StartWriting(std::launch where);
    void FinishWriting();
    // Of what is not kept.
    void WarnOnce(const std::string& file, std::string_view reason);
    void Note(Trouble::Kind kind, const std::string& file, const std::string& reason);

    const std::string journal;
    saves::Changes unsaved;
    saves::Changes standIns; // for the files that could not be read
    saves::Changes beingWritten;
    std::future<saves::Writing> writing;
    std::optional<double> retryTime; // while something could not be written
    std::vector<Trouble> troubles;
    int openBatches = 0;
    bool hasNews = false;
    bool isHurried = false;
    bool isClosed = false;
    std::set<std::pair<Trouble::Kind, std::string>> noted;
    std::set<std::string> warned;
};

} // namespace vistrel

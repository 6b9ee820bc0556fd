#pragma once

#include "engine/data/Json.h"

namespace vistrel {

// One of the player's JSON files. It is never written before it has been read, nor after a logout.
class SaveFile {
public:
    enum class Shape { Object, List, Progress };

    // `recordName` is what the log calls it.
    SaveFile(std::string name, std::string recordName, Shape shape = Shape::Object);

    std::string Path() const;
    // None for a new player. A damaged file is set aside and its backup is tried.
    std::optional<Json> Read();
    bool HasBeenRead() const { return hasBeenRead; }
    void Write(const Json& json) const;

    // Deletes every save with its backups, and the files of the map folder. No save is written from then on.
    static void EraseAll();
    static bool AreAllErased();

private:
    std::string name;
    std::string recordName;
    Shape shape;
    bool hasBeenRead = false;
};

} // namespace vistrel

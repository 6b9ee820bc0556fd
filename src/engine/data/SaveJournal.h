#pragma once

#include "engine/data/Json.h"

#include <functional>
#include <map>
#include <memory>

// How saves lie on the disk: JSON, with the version before as a backup beside each. These calls wait for the disk, and
// keep no state. The game goes through SaveStore.
namespace vistrel::saves {

// May refuse JSON of the wrong shape. Without one, any object or array will do.
using ShapeTest = std::function<bool(const Json&)>;

struct Reading {
    std::optional<Json> json; // none for a new player
    // Why a file that is there could not be read. It must not be overwritten; `json` is then its backup, if any.
    std::string problem;
};

// A save that is missing takes its backup. So does one whose bytes do not parse, which is set aside for good.
Reading Read(const std::string& path, const ShapeTest& isUsable = {});

// The new content by path; null erases a save with its backup.
using Changes = std::map<std::string, std::shared_ptr<const Json>>;

struct Writing {
    std::string failure; // why nothing has been written, or empty
    // The files that alone stood in their own way, such as a protected one, with the reason. All others are written.
    std::map<std::string, std::string> refused;

    // Any of these; empty when all is written.
    const std::string& Problem() const { return refused.empty() ? failure : refused.begin()->second; }
};

// Makes all of the changes or none, whenever the process dies: each is written aside, then `journal` names them, and
// only then do they take their places. A single change needs no journal.
Writing Write(const Changes& changes, const std::string& journal = {});
// The changes of a Write that was cut short after its journal, or refused. The next Write finishes it.
Changes Unfinished(const std::string& journal);

} // namespace vistrel::saves

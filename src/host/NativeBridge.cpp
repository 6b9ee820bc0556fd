/*
 * Picks the library the bridge opens: the copy in the program's folder if it exists, otherwise the
 * bare file name, which leaves the search to the system.
 */
#include "host/NativeBridge.h"

#include "engine/data/Files.h"
#include "host/InternalVexelContext.h"

namespace vistrel {
namespace {

std::string LibraryPath() {
    const std::string name = "libvexel-agent.so";
    const std::string besideProgram = Folders::I().program + "/" + name;
    return files::Exists(besideProgram) ? besideProgram : name;
}

} // namespace

NativeBridge::NativeBridge() : NativeBridge(LibraryPath()) {}

// Spares: nothing in the game calls these.
void NativeBridge::DebugInfo(std::string_view text) {
    InternalDebug::Log(text);
}

} // namespace vistrel

#pragma once

#include "engine/base/Ref.h"
#include "engine/base/Single.h"

#include <string>

namespace vistrel {

class Json;

// What the desk host borrows from the game, having no process of its own: the folders, the frames and the window.
// With another host's library it does nothing but start the game.
class DeskLink : public Single<DeskLink>, public Object {
public:
    // Before anything else speaks to the host. The script is a file's path, or empty.
    void Open(const std::string& scriptFile);
    // A faulty script is logged as an error and changes nothing.
    void AddScript(const std::string& json, std::string_view source);

    // Hands the start text to the entrance, as the host application would.
    void StartGame();
    // Lets the host send what is due, and does what it wishes. Runs by itself at the start of each frame.
    void Step(double seconds);

private:
    void StepNextFrame();
    void Fulfil(const Json& wish);

    bool isDesk = false;
};

} // namespace vistrel

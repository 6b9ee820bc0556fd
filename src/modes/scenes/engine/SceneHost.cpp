#include "modes/scenes/engine/SceneHost.h"

#include "core/audio/AudioManager.h"

namespace vistrel::scenes {

void SceneHost::OperateSound(const std::string& name, AnimationOperationType operation) {
    if (operation == AnimationOperationType::Stop)
        AudioManager::I().StopSound(name);
    else if (operation == AnimationOperationType::Pause)
        AudioManager::I().PauseSound(name);
    else if (operation == AnimationOperationType::Resume)
        AudioManager::I().ResumeSound(name);
}

} // namespace vistrel::scenes

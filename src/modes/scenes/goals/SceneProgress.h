#pragma once

#include <string>

namespace vistrel::scenes {

// The saved side of a level that is a scene.
class SceneProgress {
public:
    virtual ~SceneProgress() = default;

    // Of the scene itself. Empty, so that it is not saved, where its finds would not be.
    virtual std::string ScenePath() const = 0;
    // Forgets the finds.
    virtual void Restart() = 0;
};

} // namespace vistrel::scenes

#pragma once

// What the windows share that play a scene for its goals, between a top bar and a tray.

#include "core/audio/AudioManager.h"
#include "engine/data/SaveStore.h"
#include "modes/scenes/engine/ClipScene.h"
#include "modes/scenes/format/SceneLevel.h"
#include "shell/windows/contexts/LevelContexts.h"

namespace vistrel::scenes {

// The scale at which the part of a scene that every screen must show fits between the bars.
float ScaleBetweenBars(float bannerHeight);

// Empty, with an error in the log, for a description that is broken or has no goal.
std::optional<SceneLevel> ReadPlayableLevel(const Json& description, const Dialect& dialect, std::string_view name);

// For a level that has been found playable: starts it afresh if a restart was asked for, and loads its sounds.
template <class Progress> void PrepareLevel(LevelContextData& level, Progress& progress, const SceneArt& art) {
    if (std::exchange(level.restart, false)) {
        if (const std::string path = progress.ScenePath(); !path.empty())
            SaveStore::I().Erase(path);
        progress.Restart();
    }
    AudioManager::I().LoadMusicFile(art.bundle);
}

} // namespace vistrel::scenes

#pragma once

#include "picture/Image.h"
#include "pipeline/Job.h"

namespace vistrel::tools {

// Checks a level and writes its bundle and its preview, both where the game ships them and where the cloud serves them.
void BuildLevel(const fs::path& level, Outputs& outputs);

struct LevelName {
    std::string folder;
    std::string group;
    std::string asset;
    std::string bundleHead; // empty: the folder and "level_"
};

void WriteBundle(const LevelName& name, const std::string& bundle, bool isShipped, Outputs& outputs);
void WritePreview(const LevelName& name, const Image& picture, const Box& playArea, Outputs& outputs);

// What the museum shows of a level of decode.
void WritePainting(const std::string& asset, const Image& picture, const Box& seen, Outputs& outputs);

} // namespace vistrel::tools

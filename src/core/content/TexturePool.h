#pragma once

#include "core/content/Assets.h"

namespace vistrel {

// Keeps the previews that the lists have shown, counts the entries that use each, and unloads unused ones beyond a
// few. An entry adds its reference before it asks for the picture.
class TexturePool {
public:
    static constexpr int maxCount = 10;

    static void AddTexture(const std::string& name, ImageAssetPtr asset);
    static void AddReference(const std::string& name);
    static void AddReference(std::string_view assetName, std::string_view group);
    static void MinusReference(const std::string& name);
    static void MinusReference(std::string_view assetName, std::string_view group);

    static void CheckPool();
    // In a pool that is too full, unloads this picture whatever its count.
    static void CheckPool(const std::string& name);
    static void ClearPool();

    static int Count();
};

} // namespace vistrel

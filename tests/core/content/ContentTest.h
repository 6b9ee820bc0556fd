#pragma once

#include "base/Zip.h"
#include "cloud/CloudServer.h"
#include "core/content/ResourcesUtils.h"
#include "core/content/TextureManager.h"
#include "engine/data/Files.h"
#include "engine/data/Settings.h"
#include "support/GameTest.h"

namespace vistrel {

// A game with a real cloud server, which serves a folder of the test's own.
class ContentTest : public GameTest {
public:
    ContentTest() { UseCloud(); }

    void UseCloud() { Settings::I().Override("cloud.storage", cloud.Address()); }
    void Publish(const std::string& object, std::string_view bytes) {
        files::Replace(cloudFolder + "/" + object, bytes);
    }
    static void Save(const std::string& name, std::string_view bytes) {
        files::Replace(ResourcesUtils::GetSavedPathByName(name), bytes);
    }

    static std::string Png(int width, int height = 2) {
        return Pixels{width, height, std::vector<uint8_t>(width * height * 4, 255)}.EncodePng();
    }

    [[nodiscard]] bool Completes(const AssetBase& asset) {
        return RunUntil([&] { return asset.LoadCompelte(); }, 40);
    }

    static std::vector<std::string> TempFiles() { return files::List(ResourcesUtils::GetTempSavePath()); }

    const std::string cloudFolder = dataFolder + "/cloud";
    CloudServer cloud{cloudFolder};
    Object window;
};

} // namespace vistrel

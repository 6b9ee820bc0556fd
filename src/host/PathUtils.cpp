#include "host/PathUtils.h"

#include "engine/base/Log.h"
#include "engine/data/Files.h"
#include "host/NativeBridge.h"

#include <algorithm>

namespace vistrel {
namespace {

struct HostFolders : Single<HostFolders> {
    OptionalText files;
    OptionalText cache;
};

std::string AskHost(SharedFunction<void(char*, int32_t*)>& entryPoint, std::string_view warning,
                    const std::string& fallback) {
    try {
        std::string folder(vexelFolderCapacity, 0);
        int32_t length = 0;
        entryPoint(folder.data(), &length);
        return folder.substr(0, std::clamp(length, 0, vexelFolderCapacity));
    } catch (const std::exception& error) {
        Log::Warning(warning, error.what());
        return fallback;
    }
}

} // namespace

const std::string& PathUtils::FilesDir() {
    OptionalText& folder = HostFolders::I().files;
    if (!folder)
        folder = AskHost(NativeBridge::I().GetFileDir, "PathUtils#FilesDirImpl()=>", Folders::I().data);
    return *folder;
}

const std::string& PathUtils::CacheDir() {
    OptionalText& folder = HostFolders::I().cache;
    if (!folder)
        folder = AskHost(NativeBridge::I().GetCacheDir, "PathUtils#CacheDirImpl()=>", Folders::I().cache);
    return *folder;
}

} // namespace vistrel

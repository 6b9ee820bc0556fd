#include "modes/cases/module/BuildConfig.h"

#include "engine/base/Log.h"
#include "engine/data/Record.h"
#include "engine/io/Resources.h"
#include "engine/motion/Background.h"

namespace vistrel::cases {
namespace {

Routine Load(std::vector<std::string> paths, LoadUtil::LoadComplete<std::vector<SpritePtr>> complete) {
    std::vector<Background<std::optional<Pixels>>> decodings;
    for (const std::string& path : paths)
        decodings.emplace_back([bytes = Resources::I().Read(path).value_or("")] { return Pixels::Decode(bytes); });
    std::vector<SpritePtr> sprites;
    for (size_t index = 0; index < paths.size(); ++index) {
        co_await decodings[index];
        std::optional<Pixels>& pixels = decodings[index].Result();
        if (!pixels)
            Log::Error("未找到资源:", paths[index]);
        sprites.push_back(pixels ? Sprite::Whole(std::make_shared<Texture>(std::move(*pixels), paths[index]))
                                 : nullptr);
    }
    complete(std::move(sprites));
}

} // namespace

BuildConfig::Data::Data() {
    std::vector<CaseEntry> rows;
    FromJson(Json::ParseOrLog(Resources::I().Read(tablePath).value_or(""), tablePath), rows);
    for (const CaseEntry& row : rows) {
        ResList.push_back(row.resource);
        GameResMap[row.resource] = row.picture;
        GAME_LIST[row.resource] = row.alignment;
    }
}

std::string BuildConfig::GetGameResName(int resIndex) {
    const auto& names = Data::I().GameResMap;
    const auto name = names.find(resIndex);
    return name == names.end() ? "" : name->second;
}

int BuildConfig::GetAlignment(int resIndex) {
    const auto& alignments = Data::I().GAME_LIST;
    const auto alignment = alignments.find(resIndex);
    return alignment == alignments.end() ? CaseEntry::Middle : alignment->second;
}

std::string PathConstant::GetGameLvPath(int resIndex) {
    return Concat("Assets/Del/Textures/level/level_", resIndex);
}

std::string PathConstant::GetPicturePath(int resIndex) {
    return Concat(GetGameLvPath(resIndex), "/", BuildConfig::GetGameResName(resIndex));
}

std::string PathConstant::GetDialogPath(std::string_view name) {
    return Concat("UIPrefab/Del/dialog/", name);
}

void LoadUtil::LoadRes(Owner owner, std::string key, LoadComplete<SpritePtr> complete, LoadError error) {
    LoadResAll(std::move(owner), {key}, [=](const std::vector<SpritePtr>& sprites) {
        if (sprites.front())
            complete(sprites.front());
        else if (error)
            error(std::runtime_error(key + " cannot be loaded"));
    });
}

void LoadUtil::LoadResAll(Owner owner, std::vector<std::string> paths, LoadComplete<std::vector<SpritePtr>> complete) {
    std::erase_if(handleList, [](const RoutineHandle& handle) { return !handle.IsRunning(); });
    handleList.push_back(Routines::I().Start(std::move(owner), Load(std::move(paths), std::move(complete))));
}

void LoadUtil::ReleaseAllRes() {
    for (const RoutineHandle& handle : std::exchange(handleList, {}))
        handle.Stop();
}

} // namespace vistrel::cases

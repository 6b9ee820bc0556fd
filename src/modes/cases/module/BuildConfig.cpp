#include "modes/cases/module/BuildConfig.h"

#include "engine/base/Log.h"
#include "engine/data/Record.h"
#include "engine/io/Resources.h"
#include "engine/motion/Background.h"
#include "host/text/I18n.h"
#include "modes/cases/module/CaseCodes.h"

namespace vistrel::cases {

std::string CaseEntry::File(std::string_view name) const {
    return Concat(PathConstant::GetGameLvPath(resource), "/", name);
}

BuildConfig::BuildConfig() {
    FromJson(Json::ParseOrLog(Resources::I().Read(tablePath).value_or(""), tablePath), ResList);
}

std::string BuildConfig::curLang() {
    return std::string(CodeOf(I18n::I().CurrentLanguageExtend().tag));
}

std::string PathConstant::GetGameLvPath(int resIndex) {
    return Concat("Assets/Del/Textures/level/level_", resIndex);
}

std::string PathConstant::GetDialogPath(std::string_view name) {
    return Concat("UIPrefab/Del/dialog/", name);
}

Routine LoadUtil::LoadPicture(std::string path, std::function<void(SpritePtr)> complete) {
    Background<std::optional<Pixels>> decoding(
        [bytes = Resources::I().Read(path).value_or("")] { return Pixels::Decode(bytes); });
    co_await decoding;
    std::optional<Pixels>& pixels = decoding.Result();
    if (!pixels)
        Log::Error("未找到资源:", path);
    complete(pixels ? Sprite::Whole(std::make_shared<Texture>(std::move(*pixels), path)) : nullptr);
}

} // namespace vistrel::cases

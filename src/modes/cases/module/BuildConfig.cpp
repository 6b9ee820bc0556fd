#include "modes/cases/module/BuildConfig.h"

#include "engine/base/Log.h"
#include "engine/data/Record.h"
#include "engine/io/Resources.h"
#include "engine/motion/Background.h"
#include "host/text/I18n.h"

namespace vistrel::cases {

std::string CaseEntry::File(std::string_view name) const {
    return Concat(PathConstant::GetGameLvPath(resource), "/", name);
}

BuildConfig::BuildConfig() {
    FromJson(Json::ParseOrLog(Resources::I().Read(tablePath).value_or(""), tablePath), ResList);
}

std::string BuildConfig::curLang() {
    constexpr std::pair<std::string_view, const char*> codes[] = {{"ChineseSimplified", "zh"},
                                                                  {"ChineseTraditional", "zh-Hant"},
                                                                  {"Arabic", "ar"},
                                                                  {"French", "fr"},
                                                                  {"German", "de"},
                                                                  {"Indonesian", "id"},
                                                                  {"Italian", "it"},
                                                                  {"Japanese", "ja"},
                                                                  {"Korean", "ko"},
                                                                  {"Portuguese", "pt"},
                                                                  {"Russian", "ru"},
                                                                  {"Spanish", "es"},
                                                                  {"Thai", "th"},
                                                                  {"Turkish", "tr"},
                                                                  {"Vietnamese", "vi"},
                                                                  {"Hindi", "hindi"},
                                                                  {"Malay", "ms"},
                                                                  {"Polish", "pl"}};
    for (const auto& [name, code] : codes)
        if (name == I18n::I().CurrentLanguageExtend().Name)
            return code;
    return "en";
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

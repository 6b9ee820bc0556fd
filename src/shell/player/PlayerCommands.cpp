#include "shell/player/PlayerCommands.h"

#include "core/base/KeyValueUtils.h"
#include "core/time/TimeUtility.h"
#include "core/time/TrustedClock.h"
#include "engine/script/ScriptVocabulary.h"
#include "shell/player/PropsHelper.h"

namespace vistrel {
namespace {

using Text = const std::string&;

void SkipTime(Pilot& pilot, const Script::Words& words) {
    if (!words[0].starts_with('+'))
        throw std::runtime_error("the clock only moves forward: write +SECONDS");
    TrustedClock::I().Skip(int64_t{1000} * Script::Integer(words[0].substr(1)));
    TimeUtility::UpdateTime();
    pilot.Frames();
}

ScriptVocabulary::Value Booster(int id) {
    return {[id](Text) { return Concat(PropsHelper::GetProp(id)); },
            [id](Text, Text count) { PropsHelper::ChangeProp(id, Script::Integer(count), true); }};
}

} // namespace

void RegisterPlayerCommands() {
    ScriptVocabulary& words = ScriptVocabulary::I();
    words.commands["clock"] = {1, SkipTime};
    words.values["magnifiers"] = Booster(PropID::Glass);
    words.values["timers"] = Booster(PropID::Timer);
    words.values["scanners"] = Booster(PropID::Scanner);
    words.values["prop"] = {[](Text id) { return Booster(Script::Integer(id)).get({}); },
                            [](Text id, Text count) { Booster(Script::Integer(id)).set({}, count); }};
    words.values["coins"] = {
        [](Text) { return PropsHelper::GetProp_MuseumCoin().ToString(); },
        [](Text, Text count) { PropsHelper::AddProp(PropID::MuseumCoin, BigNum(Script::Integer(count)), true); }};
    words.values["preference"] = {[](Text key) { return Concat(KeyValueUtils::GetInt(key)); },
                                  [](Text key, Text number) { KeyValueUtils::SetInt(key, Script::Integer(number)); }};
}

} // namespace vistrel

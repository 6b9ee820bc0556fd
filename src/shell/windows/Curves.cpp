#include "shell/windows/Curves.h"

#include "engine/data/Record.h"
#include "engine/io/Resources.h"

namespace vistrel {

template class Single<Curves>;

Curves::Curves() {
    constexpr std::string_view path = "Curves";
    const Json json = Json::ParseOrLog(Resources::I().Read(path).value_or(""), path);
    const auto read = [&](std::string_view name) {
        Curve curve{{{0, 0}, {1, 1}}};
        FromJson(json[name], curve.points);
        return curve;
    };
    WindowEnterCurve = read("WindowEnterCurve");
    WindowExitCurve = read("WindowExitCurve");
    ElasticityCurve = read("ElasticityCurve");
    AttenuationCurve = read("AttenuationCurve");
    AcquireItemShowCurves = read("AcquireItemShowCurves");
    TurnTableCurve = read("TurnTableCurve");
}

} // namespace vistrel

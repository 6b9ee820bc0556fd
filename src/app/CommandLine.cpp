#include "app/CommandLine.h"

namespace vistrel {
namespace {

constexpr int smallestSide = 100;
constexpr int largestSide = 8192;

[[noreturn]] void Refuse(std::string_view option, std::string_view value) {
    throw std::invalid_argument(Concat(option, " cannot use \"", value, "\"; see --help"));
}

Vec2 ParseSize(const std::string& text) {
    const std::vector<std::string> sides = Split(text, 'x');
    const auto side = [&](size_t index) {
        const int pixels = sides.size() == 2 ? ParseInt(sides[index]).value_or(0) : 0;
        if (pixels < smallestSide || pixels > largestSide)
            Refuse("--size", text);
        return static_cast<float>(pixels);
    };
    return {side(0), side(1)};
}

uint64_t ParseSeed(const std::string& text) {
    const std::optional<int64_t> seed = ParseInt64(text);
    if (!seed)
        Refuse("--seed", text);
    return *seed;
}

float ParseSpeed(const std::string& text) {
    const double speed = ParseDouble(text).value_or(0);
    if (speed <= 0 || speed > 100)
        Refuse("--speed", text);
    return static_cast<float>(speed);
}

} // namespace

const std::string_view CommandLine::usage = R"(Vistrel, a picture-searching puzzle game.

  --script FILE       play a script (see tests/plays), then end
  --shots DIR         where the script's pictures go
  --shot FILE         write a picture of the screen, then end
  --window ID         open a window, by number or name
  --level MODE ASSET  open a level, such as findobj 04_bakery
  --author TOOL LEVEL open an authoring tool, such as pages 01_treehouse (see src/modes/scenes/authoring)
  --size WxH          the screen, in pixels
  --lang CODE         the language, such as en, zh, ar or th
  --data DIR          where the saves are kept
  --host FILE         a script for the desk host
  --cloud ADDRESS     the server of levels, cloud saves and gift codes
  --seed N            make chance repeat itself
  --speed X           run the game's time X times as fast
  --headless          no window and no sound; for --script and --shot
  --check-content     look for mistakes in tables, templates and texts, then end
  --developer         let F8 open the debug window, and F6 show the whole log
  --verbose           print the whole log
)";

CommandLine CommandLine::Parse(std::span<const std::string> arguments) {
    CommandLine line;
    EngineOptions& engine = line.app.engine;
    const std::map<std::string_view, bool*> switches = {{"--headless", &engine.headless},
                                                        {"--check-content", &line.checkContent},
                                                        {"--developer", &line.developer},
                                                        {"--verbose", &line.verbose},
                                                        {"--help", &line.help}};
    const std::map<std::string_view, std::string*> texts = {
        {"--script", &line.script},       {"--shots", &line.shotFolder}, {"--shot", &line.shot},
        {"--window", &line.window},       {"--lang", &line.language},    {"--data", &engine.dataFolder},
        {"--host", &line.app.hostScript}, {"--cloud", &line.cloud}};

    for (size_t at = 0; at < arguments.size(); ++at) {
        const std::string& option = arguments[at];
        const auto value = [&]() -> const std::string& {
            if (++at == arguments.size() || arguments[at].starts_with("--"))
                throw std::invalid_argument(option + " needs a value; see --help");
            return arguments[at];
        };
        if (switches.contains(option))
            *switches.at(option) = true;
        else if (texts.contains(option))
            *texts.at(option) = value();
        else if (option == "--level")
            std::tie(line.levelMode, line.level) = std::pair{value(), value()};
        else if (option == "--author")
            std::tie(line.tool, line.toolLevel) = std::pair{value(), value()};
        else if (option == "--size")
            engine.pixelSize = ParseSize(value());
        else if (option == "--seed")
            engine.seed = ParseSeed(value());
        else if (option == "--speed")
            engine.speed = ParseSpeed(value());
        else
            throw std::invalid_argument(Concat("there is no option ", option, "; see --help"));
    }

    engine.headless |= line.checkContent;
    if (engine.headless && !line.checkContent && line.script.empty() && line.shot.empty())
        throw std::invalid_argument("--headless needs --script or --shot");
    return line;
}

} // namespace vistrel

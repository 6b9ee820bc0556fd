#include "engine/script/Script.h"

#include "engine/base/Strings.h"
#include "engine/data/Files.h"
#include "engine/draw/Screen.h"
#include "engine/scene/Node.h"
#include "engine/script/ScriptVocabulary.h"

namespace vistrel {

template class Single<ScriptVocabulary>;
namespace {

constexpr int maxCallDepth = 16;

Script::Words SplitWords(std::string_view line) {
    Script::Words words;
    while (!(line = Trim(line)).empty() && line[0] != '#') {
        const bool quoted = line[0] == '"';
        const size_t end = std::min(quoted ? line.find('"', 1) : line.find_first_of(" \t"), line.size());
        words.emplace_back(line.substr(quoted, end - quoted));
        line.remove_prefix(std::min(end + 1, line.size()));
    }
    return words;
}

float Number(const std::string& word) {
    const std::optional<double> number = ParseDouble(word);
    return number ? static_cast<float>(*number) : throw std::runtime_error(Concat("\"", word, "\" is no number"));
}

template <class T> const T& Entry(const std::map<std::string, T>& table, const std::string& name, const char* kind) {
    const auto found = table.find(name);
    if (found == table.end())
        throw std::runtime_error(Concat("there is no ", kind, " \"", name, "\""));
    return found->second;
}

// Of "NAME" or "NAME:ARGUMENT".
std::pair<const ScriptVocabulary::Value&, std::string> ValueAndArgument(const std::string& word) {
    const size_t colon = word.find(':');
    return {Entry(ScriptVocabulary::I().values, word.substr(0, colon), "value"),
            colon == word.npos ? "" : word.substr(colon + 1)};
}

void CheckValue(Pilot& pilot, const std::string& name, const std::string& expected) {
    const auto [value, argument] = ValueAndArgument(name);
    if (!pilot.RunUntil([&] { return value.get(argument) == expected; }, pilot.patience))
        throw std::runtime_error(Concat("it is ", value.get(argument)));
}

void SetValue(const std::string& name, const std::string& text) {
    const auto [value, argument] = ValueAndArgument(name);
    if (!value.set)
        throw std::runtime_error("it can only be checked");
    value.set(argument, text);
}

// That of "PATH DX DY", in design units. The script gives it in those in which the node lies, since a scene is larger
// in a wide window.
Vec2 Way(const Node& node, const Script::Words& words) {
    return node.Parent()->World().Vector({Number(words[1]), Number(words[2])}) / Screen::worldPerUnit;
}

void SetTaps(Pilot& pilot, const std::string& way) {
    static const std::map<std::string, Pilot::Taps> ways{
        {"quick", Pilot::Taps::Quick}, {"slow", Pilot::Taps::Slow}, {"double", Pilot::Taps::Double}};
    pilot.taps = Entry(ways, way, "way to tap");
}

// A line of the player's own, from the middle of one node to that of the next.
void Draw(Pilot& pilot, const std::string& paths) {
    constexpr int framesToTheNext = 12;
    const Script::Words through = SplitWords(paths);
    Vec2 finger = Pilot::MiddlePixel(pilot.WaitFor(through.at(0)));
    Pilot::FingerDown(finger);
    for (const std::string& path : through) {
        const Vec2 from = std::exchange(finger, Pilot::MiddlePixel(pilot.WaitFor(path)));
        for (int frame = 1; frame <= framesToTheNext; ++frame) {
            pilot.Frames();
            Pilot::FingerTo(Lerp(from, finger, float(frame) / framesToTheNext));
        }
    }
    pilot.Frames(2);
    Pilot::FingerUp(finger);
    pilot.Frames();
}

void Solve(Pilot& pilot) {
    const auto& modes = ScriptVocabulary::I().modes;
    const auto inPlay = [&] {
        return std::ranges::find_if(modes, [](const auto& mode) { return mode.second.isInPlay(); });
    };
    if (!pilot.RunUntil([&] { return inPlay() != modes.end(); }, pilot.patience))
        throw std::runtime_error("no level came into play");
    inPlay()->second.solve(pilot);
}

} // namespace

Script::Script(std::string shotFolder) {
    Define("tap", 1, [this](const Words& w) { pilot.Tap(w[0]); });
    Define("drag", 3, [this](const Words& w) {
        Node& node = pilot.WaitFor(w[0]);
        pilot.Drag(node, Way(node, w));
    });
    Define("taps", 1, [this](const Words& w) { SetTaps(pilot, w[0]); });
    Define("slip", 3, [this](const Words& w) {
        Node& node = pilot.WaitFor(w[0]);
        pilot.Tap(node, Way(node, w) * Screen::I().PixelsPerUnit());
    });
    Define("draw", 1, [this](const Words& w) { Draw(pilot, w[0]); });
    Define("pinch", 2, [this](const Words& w) { pilot.Pinch(pilot.WaitFor(w[0]), Number(w[1])); });
    Define("scroll", 1, [this](const Words& w) { pilot.ScrollTo(pilot.WaitFor(w[0])); });
    Define("seek", 2, [this](const Words& w) { pilot.Seek(pilot.WaitFor(w[0]), w[1]); });
    Define("back", 0, [this](const Words&) { pilot.Back(); });
    Define("type", 1, [this](const Words& w) { pilot.Type(w[0]); });
    Define("resize", 2, [](const Words& w) { Screen::I().pixelSize = {Number(w[0]), Number(w[1])}; });
    Define("gone", 1, [this](const Words& w) { pilot.WaitUntilGone(w[0]); });
    Define("wait", 1, [this](const Words& w) {
        if (const std::optional<double> seconds = ParseDouble(w[0]))
            pilot.Wait(*seconds);
        else
            pilot.WaitFor(w[0]);
    });
    Define("expect", 2, [this](const Words& w) {
        const auto text = [&] { return Pilot::TextOf(pilot.WaitFor(w[0])); };
        if (!pilot.RunUntil([&] { return text().find(w[1]) != std::string::npos; }, pilot.patience))
            throw std::runtime_error(Concat("it reads \"", text(), "\""));
    });
    Define("call", 1, [this](const Words& w) { PlayFile(folder / w[0]); });
    Define("check", 2, [this](const Words& w) { CheckValue(pilot, w[0], w[1]); });
    Define("set", 2, [](const Words& w) { SetValue(w[0], w[1]); });
    Define("level", 2, [](const Words& w) { Entry(ScriptVocabulary::I().modes, w[0], "mode").open(w[1]); });
    Define("solve", 0, [this](const Words&) { Solve(pilot); });
    Define("shot", 1, [shotFolder](const Words& w) {
        if (!files::IsPlainName(w[0]))
            throw std::runtime_error("a picture's name must be a plain one");
        Pilot::Shot(Concat(shotFolder, "/", w[0], ".png"));
    });
}

int Script::Integer(const std::string& word) {
    const std::optional<int> number = ParseInt(word);
    return number ? *number : throw std::runtime_error(Concat("\"", word, "\" is no whole number"));
}

void Script::Define(std::string name, int argumentCount, Command command) {
    commands[std::move(name)] = {argumentCount, std::move(command)};
}

void Script::Run(const Words& words) {
    const Words arguments(words.begin() + 1, words.end());
    const auto requireCount = [&](int count) {
        if (std::ssize(arguments) != count)
            throw std::runtime_error(Concat("it takes ", count, " arguments"));
    };
    if (const auto own = commands.find(words[0]); own != commands.end()) {
        requireCount(own->second.first);
        return own->second.second(arguments);
    }
    const ScriptVocabulary::Command& added = Entry(ScriptVocabulary::I().commands, words[0], "command");
    requireCount(added.argumentCount);
    added.run(pilot, arguments);
}

void Script::PlayFile(const std::string& path) {
    const std::optional<std::string> text = files::Read(path);
    if (!text)
        throw std::runtime_error("cannot read " + path);
    if (depth == maxCallDepth)
        throw std::runtime_error("the scripts call each other without end");
    const std::filesystem::path callersFolder = std::exchange(folder, std::filesystem::path(path).parent_path());
    ++depth;
    Play(*text, path);
    --depth;
    folder = callersFolder;
}

void Script::Play(std::string_view text, std::string_view source) {
    int number = 0;
    for (const std::string& line : Split(text, '\n')) {
        ++number;
        try {
            if (const Words words = SplitWords(line); !words.empty())
                Run(words);
        } catch (const std::exception& failure) {
            throw std::runtime_error(Concat(source, ":", number, ": ", Trim(line), ": ", failure.what()));
        }
    }
}

} // namespace vistrel

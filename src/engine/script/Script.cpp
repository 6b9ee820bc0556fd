#include "engine/script/Script.h"

#include "engine/base/Strings.h"
#include "engine/data/Files.h"
#include "engine/scene/Node.h"

namespace vistrel {
namespace {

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

} // namespace

Script::Script(std::string shotFolder) {
    Define("tap", 1, [this](const Words& w) { pilot.Tap(w[0]); });
    Define("drag", 3, [this](const Words& w) { pilot.Drag(pilot.WaitFor(w[0]), {Number(w[1]), Number(w[2])}); });
    Define("pinch", 2, [this](const Words& w) { pilot.Pinch(pilot.WaitFor(w[0]), Number(w[1])); });
    Define("scroll", 1, [this](const Words& w) { pilot.ScrollTo(pilot.WaitFor(w[0])); });
    Define("back", 0, [this](const Words&) { pilot.Back(); });
    Define("type", 1, [this](const Words& w) { pilot.Type(w[0]); });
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
    Define("shot", 1, [shotFolder](const Words& w) {
        if (!files::IsPlainName(w[0]))
            throw std::runtime_error("a picture's name must be a plain one");
        Pilot::Shot(Concat(shotFolder, "/", w[0], ".png"));
    });
}

void Script::Define(std::string name, int argumentCount, Command command) {
    commands[std::move(name)] = {argumentCount, std::move(command)};
}

void Script::Run(const Words& words) {
    const auto found = commands.find(words[0]);
    if (found == commands.end())
        throw std::runtime_error("there is no such command");
    const auto& [argumentCount, command] = found->second;
    if (std::ssize(words) != argumentCount + 1)
        throw std::runtime_error(Concat("it takes ", argumentCount, " arguments"));
    command({words.begin() + 1, words.end()});
}

void Script::PlayFile(const std::string& path) {
    const std::optional<std::string> text = files::Read(path);
    if (!text)
        throw std::runtime_error("cannot read " + path);
    Play(*text, path);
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

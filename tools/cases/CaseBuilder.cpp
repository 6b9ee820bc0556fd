#include "cases/CaseBuilder.h"

#include "base/ContentError.h"
#include "base/Json.h"
#include "base/Strings.h"
#include "picture/ImageFiles.h"
#include "picture/Kit.h"
#include "picture/Svg.h"

namespace vistrel::tools {
namespace {

constexpr Box ViewBox{0, 0, 900, 1060};
constexpr double PixelsPerUnit = 1.5;
constexpr int PreviewWidth = 360;
constexpr int PreviewHeight = 424;
constexpr int SmallestClue = 40; // units along its shorter side
constexpr double LargestClueShare = 0.2;
constexpr size_t FewestDoubts = 3;
constexpr size_t MostDoubts = 4;
constexpr const char* Languages[] = {"en", "zh", "ar", "th"};

// A heading of the case's description, and the texts below it by language.
struct Passage {
    std::string heading;
    std::vector<std::string> clues; // the ids behind "doubt"
    std::map<std::string, std::string> texts;
    int line = 0;
};

class Case {
public:
    explicit Case(const fs::path& file)
        : file(file), svg(file, TakePassages(ReadSvg(file)), PixelsPerUnit, Svg::Shadows::Off) {
        if (svg.Bounds() != Box{0, 0, Round(ViewBox.right * PixelsPerUnit), Round(ViewBox.bottom * PixelsPerUnit)})
            throw ContentError(file, 1, "the view box of a case is \"0 0 900 1060\"");
        CheckPassages();
        for (const Passage& passage : passages)
            if (passage.heading == "doubt")
                MeasureClues(passage);
    }

    Image Render() const { return svg.Render(); }
    const std::map<std::string, Box>& Clues() const { return clues; }

    std::string PictureName() const {
        const std::string name = svg.Root().Get("data-picture");
        if (name.empty() || name.find_first_of("/\\.") != name.npos)
            throw ContentError(file, 1, "data-picture must give the picture's name in the catalogue");
        return name;
    }

    Json Config() const {
        Json parts, answers;
        for (const auto& [id, box] : clues)
            parts.Push(Json::Object({{"name", id},
                                     {"width", box.Width()},
                                     {"height", box.Height()},
                                     {"dx", box.left},
                                     {"dy", box.top},
                                     {"nodeName", id},
                                     {"target", true}}));
        for (const Passage& passage : passages)
            if (passage.heading == "doubt")
                answers.Set(std::to_string(answers.Entries().size() + 1),
                            Json::Array(passage.clues.begin(), passage.clues.end()));
        return Json::Object({{"version", 2},
                             {"width", svg.Bounds().Width()},
                             {"height", svg.Bounds().Height()},
                             {"scale", 1},
                             {"part", parts},
                             {"hideList", Json::Object()},
                             {"decrypt", answers}});
    }

    Json Texts() const {
        return Json::Object({{"title", Single("title")},
                             {"storyDsc", Single("story")},
                             {"locationDsc", Single("place")},
                             {"timeDsc", Single("time")},
                             {"doubts", Listed("doubt")},
                             {"turly", Listed("truth")},
                             {"tips", Listed("hint")}});
    }

private:
    // Reads the description, and gives the drawing without it.
    XmlNode TakePassages(XmlNode root) {
        const auto desc = std::ranges::find(root.children, "desc", &XmlNode::name);
        if (desc == root.children.end())
            throw ContentError(file, 1, "a case tells its story in a <desc>");
        int line = desc->line;
        for (const std::string& row : Split(desc->InnerText(), '\n'))
            ReadLine(std::string(Trim(row)), line++);
        root.children.erase(desc);
        return root;
    }

    void ReadLine(const std::string& text, int line) {
        if (text.empty())
            return;
        const std::string first = text.substr(0, text.find(' '));
        const std::string rest(Trim(std::string_view(text).substr(first.size())));
        if (first.ends_with(':') && !passages.empty()) {
            passages.back().texts[first.substr(0, first.size() - 1)] = rest;
            return;
        }
        passages.push_back({first, Split(rest, ' '), {}, line});
        std::erase(passages.back().clues, "");
    }

    void CheckPassages() const {
        constexpr const char* opening[] = {"title", "time", "place", "story"};
        constexpr const char* round[] = {"doubt", "hint", "truth"};
        const auto expected = [&](size_t index) -> std::string {
            return index < std::size(opening) ? opening[index] : round[(index - std::size(opening)) % std::size(round)];
        };
        for (size_t index = 0; index < passages.size(); ++index) {
            const Passage& passage = passages[index];
            if (passage.heading != expected(index))
                throw ContentError(file, passage.line, "expected \"" + expected(index) + "\"");
            for (const std::string language : Languages)
                if (!passage.texts.contains(language) || passage.texts.at(language).empty())
                    throw ContentError(file, passage.line, "this " + passage.heading + " has no text in " + language);
        }
        if (const std::string next = expected(passages.size()); next != "doubt")
            throw ContentError(file, 0, "the description ends before its \"" + next + "\"");
        if (const size_t doubts = (passages.size() - std::size(opening)) / std::size(round);
            doubts < FewestDoubts || doubts > MostDoubts)
            throw ContentError(file, 0, "a case has 3 or 4 doubts");
    }

    void MeasureClues(const Passage& doubt) {
        if (doubt.clues.empty())
            throw ContentError(file, doubt.line, "this doubt has no answer: name the ids of its clues behind it");
        for (const std::string& id : doubt.clues) {
            const auto refuse = [&](const std::string& fault) {
                throw ContentError(file, doubt.line, "the clue \"" + id + "\" " + fault);
            };
            const XmlNode* node = svg.Find(id);
            if (!node)
                refuse("is not in the picture");
            const Box box = svg.Render(std::array{node}).InkBounds(64).Intersection(svg.Bounds());
            if (std::min(box.Width(), box.Height()) < SmallestClue * PixelsPerUnit)
                refuse("is too small: it needs " + std::to_string(SmallestClue) + " units each way");
            if (box.Width() * box.Height() > LargestClueShare * svg.Bounds().Width() * svg.Bounds().Height())
                refuse("is too large: it covers more than a fifth of the picture");
            clues[id] = box;
        }
    }

    Json Single(const std::string& heading) const {
        Json texts;
        for (const auto& [language, text] : std::ranges::find(passages, heading, &Passage::heading)->texts)
            texts.Set(language, text);
        return texts;
    }

    // In every language that the title has; a passage that lacks one is in English there.
    Json Listed(const std::string& heading) const {
        Json lists;
        for (const auto& [language, title] : passages.front().texts) {
            Json list;
            for (const Passage& passage : passages)
                if (passage.heading == heading)
                    list.Push(passage.texts.at(passage.texts.contains(language) ? language : "en"));
            lists.Set(language, list);
        }
        return lists;
    }

    fs::path file;
    std::vector<Passage> passages;
    Svg svg;
    std::map<std::string, Box> clues; // in pixels
};

} // namespace

bool IsCase(const fs::path& drawing) {
    return fs::absolute(drawing).parent_path().filename() == "cases";
}

void BuildCase(const fs::path& drawing, Outputs& outputs) {
    const std::string name = drawing.stem();
    const std::optional<int> resource = ParseInt(name.substr(0, name.find('_')));
    if (!resource)
        throw ContentError(drawing, 0, "the name of a case begins with its resource number, as in 18_teatime.svg");
    const Case source(drawing);
    const Image picture = source.Render();
    const fs::path folder = "Resources/Assets/Del/Textures/level/level_" + std::to_string(*resource);
    outputs.Write(folder / (source.PictureName() + ".jpg"), EncodeJpeg(picture));
    outputs.Write(folder / "preview.jpg", EncodeJpeg(picture.Resized(PreviewWidth, PreviewHeight)));
    outputs.Write(folder / "config.json", source.Config().Dump(2));
    outputs.Write(folder / "dsc.json", source.Texts().Dump(2));
}

void PreviewCase(const fs::path& drawing, const fs::path& picture) {
    constexpr Pixel magenta{255, 0, 255, 255};
    const Case source(drawing);
    Image image = source.Render();
    for (const auto& [id, box] : source.Clues())
        for (int y = box.top; y < box.bottom; ++y)
            for (int x = box.left; x < box.right; ++x)
                if (!box.Grown(-2).Contains(x, y))
                    image.At(x, y) = magenta;
    ReplaceFile(picture, EncodeDraftPng(image));
}

} // namespace vistrel::tools

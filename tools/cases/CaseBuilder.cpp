/*
 * Turns a case, a drawing with its story in a <desc>, into the picture, preview, clue boxes and
 * texts of a level. Description reads the story into passages and checks their order. Case takes
 * them out of the drawing, renders each clue by itself to find its box, and then answers from what
 * it has gathered. BuildCase writes the results, PreviewCase draws the clue boxes onto the
 * picture, and ListCaseTexts needs the description alone.
 */
#include "cases/CaseBuilder.h"

#include "base/ContentError.h"
#include "base/Json.h"
#include "base/Strings.h"
#include "modes/cases/module/CaseCodes.h"
#include "picture/ImageFiles.h"
#include "picture/Kit.h"
#include "picture/Svg.h"

#include <set>

namespace vistrel::tools {
namespace {

constexpr Box ViewBox{0, 0, 900, 1060};
constexpr double PixelsPerUnit = 1.5;
// Both sides are 0.4 of the view box's units, 900 by 1060, so the preview isn't distorted.
constexpr int PreviewWidth = 360;
constexpr int PreviewHeight = 424;
constexpr int SmallestClue = 40; // units along its shorter side
// A share of the picture's area, not of its sides.
constexpr double LargestClueShare = 0.2;
constexpr int ClueMargin = 30; // units; a slip beside a clue would cost a heart
constexpr size_t FewestDoubts = 3;
constexpr size_t MostDoubts = 4;

// A heading of the case's description, and the text below it.
struct Passage {
    std::string heading;
    std::vector<std::string> clues; // the ids behind "doubt"
    LevelText text;
};

// The description must run title, time, place, story, and then doubt, hint, truth for each round.
// Each heading stands on a row of its own with its English text on a row below. The constructor
// throws at the first fault, so a finished Description is complete and in order.
class Description {
public:
    Description(const fs::path& file, const XmlNode& root) : file(file), keyHead(TextKeysOf(file)) {
        const auto desc = std::ranges::find(root.children, "desc", &XmlNode::name);
        if (desc == root.children.end())
            throw ContentError(file, 1, "a case tells its story in a <desc>");
        int line = desc->line;
        for (const std::string& row : Split(desc->InnerText(), '\n'))
            ReadLine(std::string(Trim(row)), line++);
        Check();
    }

    std::vector<Passage> Passages() const { return passages; }

private:
    void ReadLine(const std::string& text, int line) {
        if (text.empty())
            return;
        const std::string first = text.substr(0, text.find(' '));
        // A row such as "en: ..." belongs to the heading above it, and a second one replaces the
        // first. Before any heading it is taken for a heading itself, which Check then refuses.
        if (first.ends_with(':') && !passages.empty()) {
            LevelText& said = passages.back().text;
            said.text = ReadEnglish(text, said.key, {file, line});
            return;
        }
        std::vector<std::string> clues = SplitAtAny(std::string_view(text).substr(first.size()), " ");
        // A round goes by the first clue of its doubt, wherever it stands.
        if (first == "doubt" && !clues.empty())
            round = clues[0] + "/";
        const bool isOfRound = first == "doubt" || first == "hint" || first == "truth";
        passages.push_back({first, std::move(clues), {keyHead + (isOfRound ? round : "") + first, "", {file, line}}});
    }

    void Check() const {
        constexpr const char* opening[] = {"title", "time", "place", "story"};
        constexpr const char* rounds[] = {"doubt", "hint", "truth"};
        // The heading due at an index: 0 to 3 are the opening, then the three of a round repeat.
        // Index 5 gives (5 - 4) % 3 = 1, a "hint".
        const auto expected = [&](size_t index) -> std::string {
            return index < std::size(opening) ? opening[index]
                                              : rounds[(index - std::size(opening)) % std::size(rounds)];
        };
        std::set<std::string> keys;
        for (size_t index = 0; index < passages.size(); ++index) {
            const Passage& passage = passages[index];
            const int line = passage.text.place.line;
            if (passage.heading != expected(index))
                throw ContentError(file, line, "expected \"" + expected(index) + "\"");
            if (passage.text.text.empty())
                throw ContentError(file, line, "this " + passage.heading + " needs a line \"en: ...\" below it");
            if (passage.heading == "doubt" && passage.clues.empty())
                throw ContentError(file, line, "this doubt has no answer: name the ids of its clues behind it");
            if (!keys.insert(passage.text.key).second)
                throw ContentError(file, line, "another doubt begins with the same clue");
        }
        // A whole description is one after which a new doubt could begin. With 13 passages, (13 -
        // 4) % 3 = 0, and there are 9 / 3 = 3 doubts. Fewer than four passages fail here, so the
        // unsigned subtraction below can't wrap round.
        if (const std::string next = expected(passages.size()); next != "doubt")
            throw ContentError(file, 0, "the description ends before its \"" + next + "\"");
        if (const size_t doubts = (passages.size() - std::size(opening)) / std::size(rounds);
            doubts < FewestDoubts || doubts > MostDoubts)
            throw ContentError(file, 0, "a case has 3 or 4 doubts");
    }

    // A reference, so the path must outlive the Description. Passages gives copies, which may be
    // kept longer.
    const fs::path& file;
    const std::string keyHead;
    std::string round;
    std::vector<Passage> passages;
};

// A case that has passed its checks: once the constructor is done, the description is in order and
// each clue has a box within the picture.
class Case {
public:
    explicit Case(const fs::path& file)
        : file(file), svg(file, TakePassages(ReadSvg(file)), PixelsPerUnit, Svg::Shadows::Off) {
        // In pixels this is 1350 by 1590.
        if (svg.Bounds() != Box{0, 0, Round(ViewBox.right * PixelsPerUnit), Round(ViewBox.bottom * PixelsPerUnit)})
            throw ContentError(file, 1, "the view box of a case is \"0 0 900 1060\"");
        for (const Passage& passage : passages)
            if (passage.heading == "doubt")
                MeasureClues(passage);
    }

    Image Render() const { return svg.Render(); }
    const std::map<std::string, Box>& Clues() const { return clues; }

    std::string PictureName() const {
        const std::string name = svg.Root().Get("data-picture");
        // The name becomes a file name, so without slashes and dots it stays in the level's
        // folder.
        if (name.empty() || name.find_first_of("/\\.") != name.npos)
            throw ContentError(file, 1, "data-picture must give the picture's name in the catalogue");
        return name;
    }

    Json Config() const {
        Json parts, answers;
        // The boxes are in pixels, like the width and height given below. The map lists them by
        // id, and a clue that two doubts share appears once.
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

    // Doubts, truths and hints are separate lists that belong together by their place, which holds
    // because Check demands all three in each round. It also demands one of each opening heading,
    // so at(0) finds a text.
    Json Texts(const Translations& translations) const {
        const auto texts = [&](const std::string& heading, bool isList) {
            Json byLanguage;
            for (const Language& language : translations.Languages()) {
                Json::Array said;
                for (const auto& [own, clues, text] : passages)
                    if (own == heading)
                        said.push_back(translations.Find(language.code, text.key, text.text));
                byLanguage.Set(cases::CodeOf(language.code), isList ? Json(said) : said.at(0));
            }
            return byLanguage;
        };
        return Json::Object({{"title", texts("title", false)},
                             {"storyDsc", texts("story", false)},
                             {"locationDsc", texts("place", false)},
                             {"timeDsc", texts("time", false)},
                             {"doubts", texts("doubt", true)},
                             {"turly", texts("truth", true)},
                             {"tips", texts("hint", true)}});
    }

private:
    // Reads the description, and gives the drawing without it.
    XmlNode TakePassages(XmlNode root) {
        passages = Description(file, root).Passages();
        std::erase_if(root.children, [](const XmlNode& node) { return node.name == "desc"; });
        return root;
    }

    // The clue is rendered alone, so that its neighbours don't count, and the part outside the
    // picture is cut off. Its shorter side needs 40 * 1.5 = 60 pixels, and its area may be at most
    // 0.2 * 1350 * 1590 = 429300. Both limits apply to the clue itself, before the margin.
    void MeasureClues(const Passage& doubt) {
        for (const std::string& id : doubt.clues) {
            // Always throws, so the code after a refusal can rely on what was tested, such as
            // `node` not being null.
            const auto refuse = [&](const std::string& fault) {
                throw ContentError(file, doubt.text.place.line, "the clue \"" + id + "\" " + fault);
            };
            const XmlNode* node = svg.Find(id);
            if (!node)
                refuse("is not in the picture");
            const Box box = svg.Render(std::array{node}).InkBounds(64).Intersection(svg.Bounds());
            if (std::min(box.Width(), box.Height()) < SmallestClue * PixelsPerUnit)
                refuse("is too small: it needs " + std::to_string(SmallestClue) + " units each way");
            if (box.Width() * box.Height() > LargestClueShare * svg.Bounds().Width() * svg.Bounds().Height())
                refuse("is too large: it covers more than a fifth of the picture");
            // The margin is 30 * 1.5 = 45 pixels, and the second cut keeps the grown box within
            // the picture.
            clues[id] = box.Grown(Round(ClueMargin * PixelsPerUnit)).Intersection(svg.Bounds());
        }
    }

    fs::path file;
    // Must stay above `svg`: members are set up in this order, and TakePassages fills the passages
    // while `svg` is being made. Below it, they would be emptied again.
    std::vector<Passage> passages;
    Svg svg;
    std::map<std::string, Box> clues; // in pixels
};

} // namespace

bool IsCase(const fs::path& drawing) {
    // The path is made absolute first, so a bare file name works from inside the folder too.
    return fs::absolute(drawing).parent_path().string().ends_with("/levels/cases");
}

// Neither renders the picture nor looks for clues, so a description can be listed while its clues
// are still missing from the drawing.
std::vector<LevelText> ListCaseTexts(const fs::path& drawing) {
    std::vector<LevelText> texts;
    for (const Passage& passage : Description(drawing, ReadXml(drawing)).Passages())
        texts.push_back(passage.text);
    return texts;
}

void BuildCase(const fs::path& drawing, const Translations& translations, Outputs& outputs) {
    const std::string name = drawing.stem();
    // "18_teatime" gives 18. Without an underscore the whole name has to be the number.
    const std::optional<int> resource = ParseInt(name.substr(0, name.find('_')));
    if (!resource)
        throw ContentError(drawing, 0, "the name of a case begins with its resource number, as in 18_teatime.svg");
    // The description and clues are checked here, so a drawing that fails on them leaves no output
    // behind.
    const Case source(drawing);
    const Image picture = source.Render();
    const fs::path folder = "Resources/Assets/Del/Textures/level/level_" + std::to_string(*resource);
    outputs.Write(folder / (source.PictureName() + ".jpg"), EncodeJpeg(picture));
    outputs.Write(folder / "preview.jpg", EncodeJpeg(picture.Resized(PreviewWidth, PreviewHeight)));
    outputs.Write(folder / "config.json", source.Config().Dump(2));
    outputs.Write(folder / "dsc.json", source.Texts(translations).Dump(2));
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

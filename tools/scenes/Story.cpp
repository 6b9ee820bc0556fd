/*
 * Ties each goal of a story to the question it answers and reshapes the bundle to suit.
 * FinishStory first gathers the answers by goal id and checks that every goal has exactly one.
 * WithAnswers then marks the clips whose trigger carries such an id, page by page, and last the
 * entries are dropped, renamed and added. The config and tips.json must be in `files` before the
 * call.
 */
#include "scenes/Story.h"

namespace vistrel::tools {
namespace {

struct Answer {
    int question = 0;
    bool showAsImg = false;
};

void DemandText(const Scene& scene, const Sentence& sentence, const std::string& name) {
    const auto isNamed = [&](const Json& text) { return text["name"].AsString() == name; };
    // Only the first entry of scene.texts is searched; with no entries the text counts as lacking.
    if (scene.texts.empty() || std::ranges::none_of(scene.texts.begin()->second.Items(), isNamed))
        throw sentence.Error("the story needs a \"text " + name + "\"");
}

Json WithAnswers(Json page, const std::map<int, Answer>& answers) {
    Json::Array clips;
    for (Json clip : page["clipInfos"].Items()) {
        Json trigger = clip["triggerInfo"];
        // Clips and answers meet by the trigger's id. A clip whose trigger is no answer goes
        // through unchanged.
        if (const auto answer = answers.find(trigger["id"].AsInt()); answer != answers.end()) {
            trigger.Set("belongTo", answer->second.question);
            trigger.Set("showAsImg", answer->second.showAsImg);
            clip.Set("triggerInfo", trigger);
        }
        clips.push_back(std::move(clip));
    }
    page.Set("clipInfos", clips);
    if (!page.Find("pageInfo"))
        page.Set("pageInfo", Json::Object({{"id", 0}, {"oriScale", 1.0}, {"oriAlpha", 1.0}, {"isActive", true}}));
    return page;
}

} // namespace

void FinishStory(Scene& scene, SceneFiles& files) {
    std::map<int, Answer> answers; // by the goal's id
    Json order = Json::Array{};
    for (const Sentence& sentence : scene.foreign) {
        Words words(sentence);
        words.Expect("question");
        const int question = words.Integer();
        words.Expect("is answered by");
        const std::vector<SceneClip*> goals = scene.Clips(words);
        const bool showAsImg = words.Take("in outline");
        words.ExpectEnd();
        DemandText(scene, sentence, "ChapterName");
        DemandText(scene, sentence, std::to_string(question));
        // All goals of one sentence share its question and outline flag. try_emplace reports false
        // when the id is already there, so a goal named twice is refused, whether in one sentence
        // or in two.
        for (const SceneClip* goal : goals)
            if (!goal->isGoal || !answers.try_emplace(goal->id, Answer{question, showAsImg}).second)
                throw sentence.Error("\"" + goal->name + "\" must be a goal, and answer only one question");
        // The sentences' order becomes the order in Sort.json: question 2 written above question 1
        // gives [2, 1].
        order.Push(question);
    }
    for (const SceneClip* goal : scene.goals)
        if (!answers.contains(goal->id))
            throw ContentError(scene.soundFolder.string() + ".scene", 0, "\"" + goal->name + "\" answers no question");
    if (!scene.scrollInfo.IsNull())
        throw ContentError(scene.soundFolder.string() + ".scene", 0, "a story scrolls without a \"scroll\" line");

    Json::Array pages;
    // The config comes as one page or as an array of pages, and leaves as an array either way.
    if (files.config.IsArray())
        for (const Json& page : files.config.Items())
            pages.push_back(WithAnswers(page, answers));
    else
        pages.push_back(WithAnswers(files.config, answers));
    files.config = pages;

    // A story has no goal bar, and so neither its order nor its icons.
    std::erase_if(files.entries, [](const ZipEntry& entry) {
        return entry.name == "tipsSort.json" || entry.name.ends_with("-d.png");
    });
    std::ranges::find(files.entries, "tips.json", &ZipEntry::name)->name = "Tips.json";
    files.entries.push_back({"Sort.json", order.Dump()});
}

} // namespace vistrel::tools

/*
 * Turns the files of a content folder into a list of jobs; the building itself is left to the
 * functions that the jobs carry. Those run later and on other threads, when the planners have
 * returned, so they capture what they need by value. What a job reads from the content must stand
 * among its inputs or in its facts, or an edit to it goes unnoticed. The text after the function
 * names the folder of code whose version counts for the job.
 */
#include "pipeline/Plan.h"

#include "art/Atlas.h"
#include "backdrops/Backdrop.h"
#include "base/ContentError.h"
#include "base/Json.h"
#include "boards/BoardBuilder.h"
#include "cases/CaseBuilder.h"
#include "levels/LevelBuilder.h"
#include "maps/MapBuilder.h"
#include "picture/Fonts.h"
#include "scenes/SceneBuilder.h"
#include "skeletons/SkeletonBuilder.h"
#include "sound/SoundBuilder.h"
#include "texts/LanguageFiles.h"
#include "video/VideoBuilder.h"

#include <map>

namespace vistrel::tools {
namespace {

const fs::path Resources = "Resources";

struct CopiedFolder {
    const char* from;
    const char* to;
};

constexpr CopiedFolder CopiedFolders[] = {
    {"templates", "Resources/UIPrefab"},
    {"tables", "Resources"},
    {"shipped", "DefaultRes"},
    {"cloud", "cloud"},
};

Job CopyJob(const fs::path& from, const fs::path& to) {
    return {from,
            {from},
            [=](Outputs& outputs) {
                // A fault here leaves the last good copy in place, as nothing has been written
                // yet.
                if (from.extension() == ".json")
                    ReadJson(from); // a slip is better heard of now than in the game
                outputs.Write(to, ReadFile(from));
            },
            "base",
            false};
}

void LinkFonts(const fs::path& list, Outputs& outputs) {
    const Json fonts = ReadJson(list);
    for (const auto& [name, font] : fonts.Entries()) {
        // An empty name is not looked up, and is reported in the same way as a font that is
        // missing.
        const auto file = font.AsString().empty() ? std::nullopt : FindFont(font.AsString());
        if (!file)
            throw ContentError(list, 0, name + ": the font \"" + font.AsString() + "\" is not installed");
        // A collection keeps its extension; all else is named .ttf, so an .otf file gets a link
        // that ends in .ttf.
        const char* extension = file->extension() == ".ttc" ? ".ttc" : ".ttf";
        ReplaceWithLink(outputs.Claim(Resources / "Fonts" / (name + extension)), *file);
    }
}

void PlanAtlases(const fs::path& art, std::vector<Job>& jobs) {
    std::map<fs::path, std::vector<fs::path>> folders;
    // A backdrop gets a job of its own, a drawing with a skeleton script is left to PlanSkeletons,
    // and the other drawings are gathered by folder: art/ui/a.svg and art/ui/b.svg share one atlas
    // job, named after art/ui.
    for (const fs::path& file : ListFiles(art))
        if (IsBackdrop(file))
            jobs.push_back({file,
                            {file},
                            [=](Outputs& outputs) {
                                BuildBackdrop(file, Resources / file.parent_path().lexically_relative(art), outputs);
                            },
                            "backdrops"});
        else if (file.extension() == ".svg" && !fs::exists(SkeletonScriptOf(file)))
            folders[file.parent_path()].push_back(file);
    for (const auto& [folder, files] : folders)
        jobs.push_back({folder, files,
                        [=](Outputs& outputs) {
                            // Checked in the job rather than in the plan, so that this job fails
                            // and the others still run. A folder is entered together with its
                            // first file, so files[0] exists.
                            if (folder == art)
                                throw ContentError(files[0], 0, "must lie in a folder, which names its atlas");
                            BuildAtlas(files, Resources / folder.lexically_relative(art), outputs);
                        },
                        "art"});
}

void PlanSkeletons(const fs::path& content, std::vector<Job>& jobs) {
    const fs::path art = content / "art", shared = content / "motions";
    for (const fs::path& script : ListByExtension(art, ".skeleton")) {
        const fs::path drawing = fs::path(script).replace_extension(".svg");
        // The shared motions are inputs of all skeletons, so an edit to one motion makes all of
        // these jobs due.
        std::vector<fs::path> inputs = ListByExtension(shared, ".skeleton");
        // The drawing is listed even if it does not exist; its coming then makes the job due.
        inputs.insert(inputs.end(), {drawing, script});
        jobs.push_back({script, inputs,
                        [=](Outputs& outputs) {
                            BuildSkeleton(drawing, shared, Resources / script.parent_path().lexically_relative(art),
                                          outputs);
                        },
                        "skeletons"});
    }
}

void PlanMaps(const fs::path& folder, std::vector<Job>& jobs) {
    const std::vector<fs::path> maps = ListByExtension(folder, ".svg");
    for (const fs::path& map : maps)
        jobs.push_back({map, ListMapInputs(map), [=](Outputs& outputs) { BuildMap(map, outputs); }, "maps"});
    // One more job, named after the folder, covers all the maps together, so a change to any map
    // makes the tables anew. Without maps there are no tables.
    if (!maps.empty())
        jobs.push_back({folder, maps, [=](Outputs& outputs) { BuildMapTables(maps, outputs); }, "maps", false});
}

void PlanTexts(const fs::path& content, std::vector<Job>& jobs) {
    std::vector<fs::path> inputs = ListTextInputs(content);
    if (!inputs.empty())
        jobs.push_back({content / "texts", std::move(inputs),
                        [=](Outputs& outputs) { BuildLanguageFiles(content, outputs); }, "texts"});
}

void PlanLevels(const fs::path& content, std::vector<Job>& jobs) {
    // Read once and shared by the jobs, which keep it alive after this function returns. It is
    // const, as several workers may use it at once.
    const auto translations = std::make_shared<const Translations>(content);
    for (const fs::path& level : ListByExtension(content / "levels", ".svg")) {
        Job job{level, {level}};
        if (IsCase(level)) {
            job.run = [=](Outputs& outputs) { BuildCase(level, *translations, outputs); };
            job.code = "cases";
            // The translations are not among the inputs, so what they mean for this level has to
            // count through this digest.
            job.facts = translations->Digest(level);
        } else if (IsScene(level)) {
            // Replaces the list that held the level alone.
            job.inputs = ListSceneInputs(level);
            job.run = [=](Outputs& outputs) { BuildScene(level, *translations, outputs); };
            job.code = "scenes";
            job.facts = translations->Digest(level);
        } else if (!IsMap(level)) {
            job.run = [=](Outputs& outputs) { BuildLevel(level, outputs); };
            job.code = "levels";
        } else {
            // PlanJobs plans the maps from their own folders, levels/maps and levels/bigmap.
            continue;
        }
        jobs.push_back(std::move(job));
    }
}

void PlanVideos(const fs::path& videos, std::vector<Job>& jobs) {
    for (const fs::path& clip : ListByExtension(videos, ".json")) {
        // Just the file name is kept: videos/intro.json makes DefaultRes/VideoClip/intro.mp4.
        const fs::path file = "DefaultRes/VideoClip" / clip.filename().replace_extension(".mp4");
        jobs.push_back(
            {clip, {clip, PictureOfVideo(clip)}, [=](Outputs& outputs) { BuildVideo(clip, file, outputs); }, "video"});
    }
}

void PlanCopies(const fs::path& content, std::vector<Job>& jobs) {
    // Folders further down are kept, so templates/shop/a.json goes to
    // Resources/UIPrefab/shop/a.json. Python files and Markdown notes stay behind.
    for (const auto& [from, to] : CopiedFolders)
        for (const fs::path& file : ListFiles(content / from))
            if (file.extension() != ".py" && file.extension() != ".pyc" && file.extension() != ".md")
                jobs.push_back(CopyJob(file, to / file.lexically_relative(content / from)));
    if (fs::exists(content / "settings.json"))
        jobs.push_back(CopyJob(content / "settings.json", "settings.json"));
}

} // namespace

std::vector<Job> PlanJobs(const fs::path& content) {
    std::vector<Job> jobs;
    // The longest jobs first, so that no worker is left with one at the end.
    PlanMaps(content / "levels/maps", jobs);
    for (const fs::path& map : ListByExtension(content / "levels/bigmap", ".svg"))
        jobs.push_back({map, {map}, [=](Outputs& outputs) { BuildClassicMap(map, outputs); }, "maps"});
    for (const fs::path& score : ListByExtension(content / "sounds", ".json"))
        jobs.push_back({score,
                        {score},
                        [=](Outputs& outputs) {
                            BuildSound(score, Resources / "AudioClip" / score.lexically_relative(content / "sounds"),
                                       outputs);
                        },
                        "sound"});
    PlanAtlases(content / "art", jobs);
    PlanSkeletons(content, jobs);

    PlanLevels(content, jobs);
    for (const fs::path& board : ListByExtension(content / "boards", ".svg"))
        jobs.push_back({board, {board}, [=](Outputs& outputs) { BuildBoard(board, outputs); }, "boards"});
    PlanVideos(content / "videos", jobs);
    PlanTexts(content, jobs);

    // Not worth caching, since the outputs are mere links to fonts installed on this machine.
    if (const fs::path list = content / "fonts.json"; fs::exists(list))
        jobs.push_back({list, {list}, [=](Outputs& outputs) { LinkFonts(list, outputs); }, "picture", false});
    PlanCopies(content, jobs);
    return jobs;
}

} // namespace vistrel::tools

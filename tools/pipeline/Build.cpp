/*
 * Brings the output folder up to date by running those jobs of the plan whose fingerprint differs
 * from the last manifest or whose files are gone. Consider picks them on one thread and fills the
 * table of hashes, which the workers of RunDue then read without a lock. Results stay in the
 * workers' own tasks until all threads have ended, and are then recorded on one thread. The old
 * manifest is saved without the due fingerprints before any job runs, so the next run can make
 * good one that was killed.
 */
#include "pipeline/Build.h"

#include "base/ContentError.h"
#include "base/Strings.h"
#include "picture/Kit.h"
#include "pipeline/Cache.h"
#include "pipeline/FolderLock.h"
#include "pipeline/Manifest.h"
#include "pipeline/Plan.h"
#include "pipeline/Versions.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cstdio>
#include <mutex>
#include <set>
#include <thread>

#include <unistd.h>

namespace vistrel::tools {
namespace {

// A level in the making holds some hundred megabytes.
constexpr unsigned MaxWorkers = 8;

// One run of the builder.
class Build {
public:
    Build(const fs::path& content, const fs::path& output, const fs::path& cache)
        : content(content), output(output), cache(cache), manifestFile(output / ".manifest.json"),
          before(Manifest::Load(manifestFile)) {}

    bool Run() {
        const auto start = std::chrono::steady_clock::now();
        for (Job& job : PlanJobs(content))
            Consider(std::move(job));
        // With nothing due, all planned jobs were found in the old manifest, so a differing count
        // can only mean that sources are gone.
        if (!due.empty() || after.jobs.size() != before.jobs.size()) {
            DistrustDue();
            RunDue();
            // Clashes clear fingerprints and so must be found before Save. RemoveStale comes
            // before it too: until then the old manifest still lists the stale files, and a killed
            // run leaves them to the next.
            FindClashes();
            RemoveStale();
            after.Save(manifestFile);
            if (!cache.empty())
                Cache(cache).Shrink();
        }

        for (const std::string& error : errors)
            std::fprintf(stderr, "%s\n", error.c_str());
        const std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
        const auto count = [&](Outcome outcome) {
            return static_cast<size_t>(std::ranges::count(due, outcome, &Task::outcome));
        };
        // A due job whose key turns out the same counts as up to date: with 200 jobs, 5 due and 2
        // of those unchanged, it is 197.
        std::printf("content: %zu built, %zu up to date, %zu from the cache, %zu failed in %.2f s\n",
                    count(Outcome::Built), after.jobs.size() - due.size() + count(Outcome::Unchanged),
                    count(Outcome::Cached), count(Outcome::Failed), time.count());
        return errors.empty();
    }

private:
    enum class Outcome { Failed, Built, Cached, Unchanged };

    struct Task {
        Job job;
        std::string name;
        std::string fingerprint;
        Outputs outputs;
        // Empty unless those files are whole, so that Make does not take missing files for
        // unchanged ones.
        std::string keyOfFiles; // that the output folder already holds
        std::string key;
        std::string error;
        Outcome outcome = Outcome::Failed;
    };

    std::string NameOf(const fs::path& source) const { return source.lexically_relative(content).generic_string(); }

    // Reads a file at most once per run. A missing input hashes as "absent", so its coming or
    // going changes the fingerprint. It writes to the table, so it must not be called from the
    // workers.
    const std::string& HashOf(const fs::path& file) {
        const auto [entry, isNew] = hashes.try_emplace(file);
        if (isNew)
            entry->second = fs::is_regular_file(file) ? Digest(ReadFile(file)) : "absent";
        return entry->second;
    }

    // Quick to take, but it changes with every edit of a kit file that the job refers to.
    std::string Fingerprint(const Job& job) {
        std::string all = CodeVersions().at(job.code) + job.facts;
        for (const fs::path& input : job.inputs) {
            all += "\n" + NameOf(input) + " " + HashOf(input);
            if (input.extension() == ".svg")
                for (const fs::path& file : ListKitFiles(input))
                    all += " " + HashOf(file);
        }
        return Digest(all);
    }

    // Slower, but it only changes with the pieces of the kit that the job uses.
    std::string Key(const Task& task) const {
        std::string all = CodeVersions().at(task.job.code) + task.job.facts + task.name;
        for (const fs::path& input : task.job.inputs) {
            // Fingerprint has hashed these inputs already, so this lookup changes nothing and
            // workers may do it at the same time.
            all += "\n" + NameOf(input) + " " + hashes.at(input);
            if (input.extension() == ".svg" && !ListKitFiles(input).empty())
                ReadSvg(input).Write(all);
        }
        return Digest(all);
    }

    void Consider(Job job) {
        const std::string name = NameOf(job.source);
        const std::string fingerprint = Fingerprint(job);
        Manifest::Entry& entry = after.jobs[name];
        if (const auto known = before.jobs.find(name); known != before.jobs.end())
            entry = known->second;
        const auto isThere = [&](const std::string& file) { return fs::exists(output / file); };
        // A job that made no files can be whole too. The fingerprint is empty for a job that is
        // new, failed, clashed or was cut short.
        const bool isWhole = !entry.fingerprint.empty() && std::ranges::all_of(entry.files, isThere);
        if (!isWhole || entry.fingerprint != fingerprint)
            due.push_back({std::move(job), name, fingerprint, Outputs(output), isWhole ? entry.key : ""});
    }

    // Should this run be killed, the next must not take what it left for the outcome of older sources.
    void DistrustDue() {
        for (const Task& task : due)
            before.jobs[task.name].fingerprint.clear();
        before.Save(manifestFile);
    }

    Outcome Make(Task& task) const {
        task.key = Key(task);
        // An edit to a part of the kit that the job does not use ends here; Record then notes the
        // new fingerprint and keeps the files.
        if (task.key == task.keyOfFiles)
            return Outcome::Unchanged;
        if (!cache.empty() && task.job.isWorthCaching)
            return Cache(cache).Run(task.job, task.key, task.outputs) ? Outcome::Built : Outcome::Cached;
        task.job.run(task.outputs);
        return Outcome::Built;
    }

    void RunTask(Task& task) const {
        // An exception that left a worker's thread would end the whole program, so a fault is kept
        // as text for Record.
        try {
            task.outcome = Make(task);
        } catch (const ContentError& error) {
            task.error = error.what();
        } catch (const std::exception& error) {
            task.error = ContentError(task.job.source, 0, error.what()).what();
        }
    }

    // The first build takes a minute, in which nothing else would be seen to happen.
    void CountOnTerminal() {
        const std::scoped_lock lock(counting);
        std::printf("content: %zu of %zu\r", ++ended, due.size());
        std::fflush(stdout);
    }

    void RunDue() {
        const bool hasWatcher = isatty(STDOUT_FILENO);
        std::atomic<size_t> next = 0;
        std::vector<std::thread> workers;
        // hardware_concurrency may give 0, hence the lower bound. On 16 threads, 3 due jobs get 3
        // workers and 20 get 8.
        while (workers.size() <
               std::min<size_t>(due.size(), std::clamp(std::thread::hardware_concurrency(), 1u, MaxWorkers)))
            workers.emplace_back([&] {
                // The shared counter gives out each index once, so no two workers touch the same
                // task, and jobs start in the order of the plan.
                for (size_t index; (index = next++) < due.size();) {
                    RunTask(due[index]);
                    if (hasWatcher)
                        CountOnTerminal();
                }
            });
        for (std::thread& worker : workers)
            worker.join();
        for (const Task& task : due)
            Record(task);
    }

    void Record(const Task& task) {
        Manifest::Entry& entry = after.jobs[task.name];
        if (task.outcome != Outcome::Failed) {
            entry = {task.fingerprint, task.outcome == Outcome::Unchanged ? entry.files : task.outputs.Files(),
                     task.key};
            return;
        }
        // The empty fingerprint makes the job due again next time. Files that it claimed before it
        // failed join the old ones, so that they can still be removed later.
        entry.fingerprint.clear();
        for (const std::string& file : task.outputs.Files())
            if (std::ranges::find(entry.files, file) == entry.files.end())
                entry.files.push_back(file);
        for (const std::string& line : SplitAtAny(task.error, "\n"))
            if (std::ranges::find(errors, line) == errors.end())
                errors.push_back(line);
    }

    void RemoveStale() {
        std::set<std::string> wanted;
        for (const auto& [name, entry] : after.jobs)
            wanted.insert(entry.files.begin(), entry.files.end());
        for (const auto& [name, entry] : before.jobs)
            for (const std::string& file : entry.files)
                if (!wanted.contains(file))
                    RemoveWithEmptyFolders(file);
    }

    void RemoveWithEmptyFolders(fs::path file) const {
        std::error_code stillInUse;
        // For "a/b/c.png" this tries the file, then a/b, then a, and stops at the first that
        // cannot be removed, such as a folder with other files in it. The empty path ends it
        // before the output folder itself.
        while (!file.empty() && fs::remove(output / file, stillInUse))
            file = file.parent_path();
    }

    void FindClashes() {
        std::map<std::string, std::string> makers;
        for (auto& [name, entry] : after.jobs) {
            for (const std::string& file : entry.files) {
                const auto [first, isNew] = makers.emplace(file, name);
                if (isNew)
                    continue;
                errors.push_back(
                    ContentError(content / name, 0, "makes " + file + ", as " + first->second + " does").what());
                // Both makers become due again, so the clash is reported in each run until it is
                // settled.
                entry.fingerprint = after.jobs[first->second].fingerprint = "";
            }
        }
    }

    fs::path content;
    fs::path output;
    fs::path cache;
    // Must be declared before the manifest that is loaded from it, as members are set up in the
    // order of declaration.
    fs::path manifestFile;
    std::map<fs::path, std::string> hashes;
    Manifest before;
    Manifest after;
    std::vector<Task> due;
    std::mutex counting;
    size_t ended = 0;
    std::vector<std::string> errors;
};

} // namespace

bool BuildContent(const fs::path& content, const fs::path& output, const fs::path& cache) {
    if (!fs::is_directory(content))
        throw ContentError(content, 0, "there is no such folder");
    // Held until the build is over, and taken before Build loads the manifest, so a second builder
    // reads what the first one saved.
    const FolderLock lock(output);
    // Fingerprints hold paths, which the game's F5 key spells in another way than the build does.
    return Build(fs::absolute(content).lexically_normal(), output, cache).Run();
}

} // namespace vistrel::tools

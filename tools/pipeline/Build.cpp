#include "pipeline/Build.h"

#include "base/ContentError.h"
#include "base/Strings.h"
#include "pipeline/Manifest.h"
#include "pipeline/Plan.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cstdio>
#include <fcntl.h>
#include <set>
#include <sys/file.h>
#include <thread>
#include <unistd.h>

namespace vistrel {
namespace {

// A level in the making holds some hundred megabytes.
constexpr unsigned MaxWorkers = 8;

// Makes builders that share an output folder take turns.
class FolderLock {
public:
    explicit FolderLock(const fs::path& folder) : descriptor(open(folder.c_str(), O_RDONLY | O_CLOEXEC)) {
        flock(descriptor, LOCK_EX);
    }
    FolderLock(const FolderLock&) = delete;
    ~FolderLock() { close(descriptor); }

private:
    int descriptor;
};

std::string Hash(const std::string& bytes) {
    return std::to_string(std::hash<std::string>{}(bytes));
}

// One run of the builder.
class Build {
public:
    Build(const fs::path& content, const fs::path& output)
        : content(content), output(output), manifestFile(output / ".manifest.json"),
          before(Manifest::Load(manifestFile)) {}

    bool Run() {
        const auto start = std::chrono::steady_clock::now();
        for (Job& job : PlanJobs(content))
            Consider(std::move(job));
        if (!due.empty() || after.jobs.size() != before.jobs.size()) {
            DistrustDue();
            RunDue();
            FindClashes();
            RemoveStale();
            after.Save(manifestFile);
        }

        for (const std::string& error : errors)
            std::fprintf(stderr, "%s\n", error.c_str());
        const std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
        std::printf("content: %zu built, %zu up to date, %zu failed in %.2f s\n", due.size() - failedCount,
                    after.jobs.size() - due.size(), failedCount, time.count());
        return errors.empty();
    }

private:
    struct Task {
        Job job;
        std::string name;
        std::string fingerprint;
        Outputs outputs;
        std::string error;
    };

    std::string NameOf(const fs::path& source) const { return source.lexically_relative(content).generic_string(); }

    std::string Fingerprint(const Job& job) const {
        std::string all = builderVersion;
        for (const fs::path& input : job.inputs)
            all += "\n" + NameOf(input) + " " + (fs::exists(input) ? Hash(ReadFile(input)) : "absent");
        return Hash(all);
    }

    void Consider(Job job) {
        const std::string name = NameOf(job.source);
        const std::string fingerprint = Fingerprint(job);
        Manifest::Entry& entry = after.jobs[name];
        if (const auto known = before.jobs.find(name); known != before.jobs.end())
            entry = known->second;
        const auto isThere = [&](const std::string& file) { return fs::exists(output / file); };
        if (entry.fingerprint != fingerprint || !std::ranges::all_of(entry.files, isThere))
            due.push_back({std::move(job), name, fingerprint, Outputs(output)});
    }

    // Should this run be killed, the next must not take what it left for the outcome of older sources.
    void DistrustDue() {
        for (const Task& task : due)
            before.jobs[task.name].fingerprint.clear();
        before.Save(manifestFile);
    }

    static void RunTask(Task& task) {
        try {
            task.job.run(task.outputs);
        } catch (const ContentError& error) {
            task.error = error.what();
        } catch (const std::exception& error) {
            task.error = ContentError(task.job.source, 0, error.what()).what();
        }
    }

    void RunDue() {
        std::atomic<size_t> next = 0;
        std::vector<std::thread> workers;
        while (workers.size() <
               std::min<size_t>(due.size(), std::clamp(std::thread::hardware_concurrency(), 1u, MaxWorkers)))
            workers.emplace_back([&] {
                for (size_t index; (index = next++) < due.size();)
                    RunTask(due[index]);
            });
        for (std::thread& worker : workers)
            worker.join();
        for (const Task& task : due)
            Record(task);
    }

    void Record(const Task& task) {
        Manifest::Entry& entry = after.jobs[task.name];
        if (task.error.empty()) {
            entry = {task.fingerprint, task.outputs.Files()};
            return;
        }
        ++failedCount;
        entry.fingerprint.clear();
        for (const std::string& file : task.outputs.Files())
            if (std::ranges::find(entry.files, file) == entry.files.end())
                entry.files.push_back(file);
        for (const std::string& line : Split(task.error, "\n"))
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
                entry.fingerprint = after.jobs[first->second].fingerprint = "";
            }
        }
    }

    fs::path content;
    fs::path output;
    fs::path manifestFile;
    std::string builderVersion = Hash(ReadFile("/proc/self/exe"));
    Manifest before;
    Manifest after;
    std::vector<Task> due;
    std::vector<std::string> errors;
    size_t failedCount = 0;
};

} // namespace

bool BuildContent(const fs::path& content, const fs::path& output) {
    if (!fs::is_directory(content))
        throw ContentError(content, 0, "there is no such folder");
    fs::create_directories(output);
    const FolderLock lock(output);
    return Build(content, output).Run();
}

} // namespace vistrel

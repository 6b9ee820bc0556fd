/*
 * Keeps the outputs of jobs in one folder per key and shares them with output folders by hard
 * links. An entry counts as whole once its list of files stands, so a run that fails on the way
 * leaves one that the next caller fills again. The lock on the entry makes builders that want the
 * same key wait for the first.
 */
#include "pipeline/Cache.h"

#include "base/Strings.h"
#include "pipeline/FolderLock.h"

#include <algorithm>

namespace vistrel::tools {
namespace {

constexpr size_t MaxEntries = 1600; // two versions of all the content, about 4 GB

// Outputs are only ever replaced, never rewritten, so two folders can share one file.
void Share(const fs::path& from, const fs::path& to) {
    std::error_code error;
    if (fs::equivalent(from, to, error))
        return;
    ReplaceWith(to, [&](const fs::path& aside) {
        // A hard link cannot cross file systems; a copy takes its place then.
        fs::create_hard_link(from, aside, error);
        if (error)
            fs::copy_file(from, aside, fs::copy_options::overwrite_existing);
    });
}

} // namespace

bool Cache::Run(const Job& job, const std::string& key, Outputs& outputs) const {
    const fs::path entry = folder / key, list = entry / "files.txt";
    const FolderLock lock(entry);
    // Marks the entry as used just now, which is the time that Shrink goes by.
    fs::last_write_time(entry, fs::file_time_type::clock::now());
    if (fs::exists(list)) {
        const std::vector<std::string> files = SplitAtAny(ReadFile(list), "\n");
        if (std::ranges::all_of(files, [&](const std::string& file) { return fs::exists(entry / file); })) {
            for (const std::string& file : files)
                Share(entry / file, outputs.Claim(file));
            return false;
        }
    }

    job.run(outputs);
    std::string names;
    for (const std::string& file : outputs.Files()) {
        Share(outputs.Root() / file, entry / file);
        names += file + "\n";
    }
    ReplaceFile(list, names); // last, since it marks the entry as whole
    return true;
}

void Cache::Shrink() const {
    std::error_code takenByAnother;
    std::vector<std::pair<fs::file_time_type, fs::path>> entries;
    // Anything whose name is not as long as a digest is left alone.
    for (const fs::directory_entry& entry : fs::directory_iterator(folder, takenByAnother))
        if (entry.path().filename().string().size() == Digest("").size())
            entries.emplace_back(entry.last_write_time(takenByAnother), entry.path());
    // Newest first, so of 1603 entries the last 3, unused the longest, are removed.
    std::ranges::sort(entries, std::greater{});
    for (size_t index = MaxEntries; index < entries.size(); ++index)
        fs::remove_all(entries[index].second, takenByAnother);
}

} // namespace vistrel::tools

#pragma once

#include "base/Files.h"

#include <functional>

namespace vistrel::tools {

// Where a job puts its files, by paths within the output folder. It remembers them, so that they can be removed
// once their source is gone.
class Outputs {
public:
    explicit Outputs(fs::path root) : root(std::move(root)) {}

    void Write(const fs::path& file, std::string_view bytes) { ReplaceFile(Claim(file), bytes); }

    // For a file that the job makes by itself: gives its whole path.
    fs::path Claim(const fs::path& file) {
        files.push_back(file.generic_string());
        return root / file;
    }

    const fs::path& Root() const { return root; }
    const std::vector<std::string>& Files() const { return files; }

private:
    fs::path root;
    std::vector<std::string> files;
};

// One piece of work that needs no other. It is run again when any of its inputs changes, comes or goes.
struct Job {
    fs::path source; // the file or folder that names the job
    std::vector<fs::path> inputs;
    std::function<void(Outputs&)> run;
    // The folder of the builder's code that does the work. A change to code that it does not use leaves the outputs
    // as they are; the pipeline uses all of it.
    std::string code = "pipeline";
    bool isWorthCaching = true;
    std::string facts; // what else the outcome depends on, for a job that needs only a part of a shared file
};

} // namespace vistrel::tools

/*
 * Keeps the manifest as a JSON object with one member per job. Loading drops listed paths that
 * could lead outside the output folder, and gives an empty manifest when the file cannot be read.
 */
#include "pipeline/Manifest.h"

#include "base/ContentError.h"
#include "base/Json.h"

#include <algorithm>

namespace vistrel::tools {
namespace {

// The listed files get deleted, so none may lie outside the output folder.
bool StaysInside(const fs::path& file) {
    // Refuses "", "/tmp/a" and "../a", but also "a/../b", since any ".." is enough.
    return !file.empty() && file.is_relative() && std::find(file.begin(), file.end(), "..") == file.end();
}

} // namespace

Manifest Manifest::Load(const fs::path& file) {
    Manifest manifest;
    try {
        const Json all = ReadJson(file);
        for (const auto& [name, job] : all.Entries()) {
            Entry& entry =
                manifest.jobs[name] = {.fingerprint = job["fingerprint"].AsString(), .key = job["key"].AsString()};
            for (const Json& output : job["files"].Items())
                if (StaysInside(output.AsString()))
                    entry.files.push_back(output.AsString());
        }
    } catch (const ContentError&) {
        // The entries read so far are dropped as well, so a damaged file does not count in part.
        return {};
    }
    return manifest;
}

void Manifest::Save(const fs::path& file) const {
    Json all = Json::Object();
    for (const auto& [name, entry] : jobs)
        all.Set(name, Json::Object({{"fingerprint", entry.fingerprint},
                                    {"key", entry.key},
                                    {"files", Json::Array(entry.files.begin(), entry.files.end())}}));
    ReplaceFile(file, all.Dump());
}

} // namespace vistrel::tools

#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace vistrel {

// What the cloud-save service is sent and what it answers. Of its answers, only the fields that are read are named.

struct GetAllSaveResponseResultFile {
    std::string name;
    std::string url;
    std::optional<std::string> sha2;
    int64_t updatedAt = 0;
};
template <class F> void Describe(F& f, GetAllSaveResponseResultFile& r) {
    f("name", r.name);
    f("url", r.url);
    f("sha2", r.sha2);
    f("updatedAt", r.updatedAt);
}

// One book of the player's library.
struct GetAllSaveResponseResult {
    std::string id;
    int version = 0;
    std::vector<GetAllSaveResponseResultFile> files;
    int64_t updatedAt = 0;
};
template <class F> void Describe(F& f, GetAllSaveResponseResult& r) {
    f("id", r.id);
    f("version", r.version);
    f("files", r.files);
    f("updatedAt", r.updatedAt);
}

struct GetAllSaveResponse {
    std::optional<std::vector<GetAllSaveResponseResult>> result;
    int code = 0;
};
template <class F> void Describe(F& f, GetAllSaveResponse& r) {
    f("result", r.result);
    f("code", r.code);
}

struct CreateSaveFileRequest {
    std::string name;
    int version = 0;
    std::string description = "Vexel Upload";
    std::optional<std::string> extends;
};
template <class F> void Describe(F& f, CreateSaveFileRequest& r) {
    f("name", r.name);
    f("version", r.version);
    f("description", r.description);
    f("extends", r.extends);
}

struct CreateSaveFileResponse {
    std::string result; // the new book's id
    int code = 0;
};
template <class F> void Describe(F& f, CreateSaveFileResponse& r) {
    f("result", r.result);
    f("code", r.code);
}

struct UpdateCommand {
    std::optional<std::string> name;
    int version = 0;
    std::string description = "Vexel Upload";
    std::optional<std::string> extends;
    std::optional<std::vector<std::string>> deleteFiles;
};
template <class F> void Describe(F& f, UpdateCommand& r) {
    f("name", r.name);
    f("version", r.version);
    f("description", r.description);
    f("extends", r.extends);
    f("deleteFiles", r.deleteFiles);
}

struct UpdateSaveFileResponse {
    bool result = false;
    int code = 0;
};
template <class F> void Describe(F& f, UpdateSaveFileResponse& r) {
    f("result", r.result);
    f("code", r.code);
}

using DeleteSaveFileResponse = UpdateSaveFileResponse;

} // namespace vistrel

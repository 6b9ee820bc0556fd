/*
 * Packs named byte strings into a zip archive that is built in memory and returned as a string.
 * Add registers each entry, zip_close does the writing, and the same memory is then opened again
 * to be read. A step that Require finds failed throws.
 */
#include "base/Zip.h"

#include <memory>
#include <stdexcept>
#include <zip.h>

namespace vistrel::tools {
namespace {

constexpr zip_uint16_t FirstDosDay = 0x21;

void Require(bool succeeded) {
    if (!succeeded)
        throw std::runtime_error("cannot pack the bundle");
}

void Add(zip_t* archive, const ZipEntry& entry) {
    // The source borrows the entry's bytes, and they are read as late as zip_close, so the entries
    // must live until then.
    zip_source_t* source = zip_source_buffer(archive, entry.bytes.data(), entry.bytes.size(), 0);
    const zip_int64_t index = zip_file_add(archive, entry.name.c_str(), source, ZIP_FL_ENC_UTF_8);
    // The archive owns the source once it is added; after a failure it is still ours to free.
    if (index < 0)
        zip_source_free(source);
    Require(index >= 0);
    // A fixed date in place of the current time keeps the output the same from run to run.
    zip_file_set_dostime(archive, index, 0, FirstDosDay, 0);
    // Pictures are compressed already.
    zip_set_file_compression(archive, index, entry.name.ends_with(".json") ? ZIP_CM_DEFLATE : ZIP_CM_STORE, 0);
}

} // namespace

std::string PackZip(const std::vector<ZipEntry>& entries) {
    const std::unique_ptr<zip_source_t, decltype(&zip_source_free)> memory(
        zip_source_buffer_create(nullptr, 0, 0, nullptr), zip_source_free);
    std::unique_ptr<zip_t, decltype(&zip_discard)> archive(zip_open_from_source(memory.get(), ZIP_TRUNCATE, nullptr),
                                                           zip_discard);
    Require(archive != nullptr);
    zip_source_keep(memory.get()); // the archive gives up its source when it closes
    for (const ZipEntry& entry : entries)
        Add(archive.get(), entry);
    Require(zip_close(archive.get()) == 0);
    // A successful zip_close has freed the archive, so zip_discard must not run on it. After a
    // failed one it still has to.
    archive.release();

    zip_stat_t status;
    Require(zip_source_stat(memory.get(), &status) == 0 && zip_source_open(memory.get()) == 0);
    std::string bytes(status.size, '\0');
    Require(zip_source_read(memory.get(), bytes.data(), bytes.size()) == std::ssize(bytes));
    return bytes;
}

} // namespace vistrel::tools

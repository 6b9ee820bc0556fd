#include "engine/io/Bundle.h"

#include "engine/data/Files.h"
#include "engine/data/Paths.h"
#include "engine/draw/PictureSize.h"

#include <zip.h>

namespace vistrel {
namespace {

struct Refusal : std::runtime_error {
    using runtime_error::runtime_error;
};

Bundle::Kind KindOf(std::string_view path) {
    if (path.starts_with("sprites/"))
        return Bundle::Kind::Sprite;
    return path.ends_with(".wav") || path.ends_with(".ogg") ? Bundle::Kind::Sound : Bundle::Kind::Data;
}

// An estimate from the bytes alone, so that a small file cannot make the game find out by trying. A picture may claim
// more than a size_t holds.
double OpenedSize(std::string_view bytes) {
    constexpr size_t bytesPerPixel = 4;
    constexpr size_t bytesPerLetter = 8;  // parsing, records and labels each keep copies
    constexpr size_t bytesPerValue = 256; // even an empty "{}" becomes a whole record
    if (const std::optional<Vec2> size = PictureSize(bytes))
        return bytes.size() + double{size->x} * size->y * bytesPerPixel;
    // No parser reads past a zero, which binary data has early on.
    const std::string_view text = bytes.substr(0, bytes.find('\0'));
    double size = bytes.size() + text.size() * bytesPerLetter;
    for (const char mark : {',', '[', '{'})
        for (size_t at = text.find(mark); at != text.npos; at = text.find(mark, at + 1))
            size += bytesPerValue;
    return size;
}

} // namespace

// Fills a bundle within its limits.
class Bundle::Reader {
public:
    template <class Fill> static BundlePtr Build(const BundleLimits& limits, std::string* error, Fill fill) {
        try {
            Reader reader(limits);
            fill(reader);
            if (reader.bundle->entries.empty())
                throw Refusal("it is empty");
            return reader.bundle;
        } catch (const Refusal& refusal) {
            if (error)
                *error = refusal.what();
            return nullptr;
        }
    }

    void AddFolder(const std::string& folder) {
        for (const std::string& path : files::List(folder, true))
            Add(path, ReadFile(folder + "/" + path, Room()));
    }

    void AddZip(std::string_view zip) {
        zip_source_t* source = zip_source_buffer_create(zip.data(), zip.size(), 0, nullptr);
        const std::unique_ptr<zip_t, decltype(&zip_discard)> archive(zip_open_from_source(source, ZIP_RDONLY, nullptr),
                                                                     zip_discard);
        if (!archive) {
            zip_source_free(source);
            throw Refusal("it is no zip file");
        }
        for (zip_int64_t index = 0; index < zip_get_num_entries(archive.get(), 0); ++index) {
            zip_stat_t status;
            if (zip_stat_index(archive.get(), index, 0, &status) != 0 || !status.name)
                throw Refusal("its directory is damaged");
            if (!std::string_view(status.name).ends_with('/'))
                Add(status.name, Unpack(archive.get(), status));
        }
    }

    static std::string ReadFile(const std::string& path, size_t sizeLimit) {
        std::optional<std::string> bytes = files::Read(path, sizeLimit);
        if (!bytes)
            throw Refusal("a file is missing or too large");
        return std::move(*bytes);
    }

private:
    explicit Reader(const BundleLimits& limits) : limits(limits) {}

    size_t Room() const { return std::min(limits.entryBytes, limits.totalBytes - usedBytes); }

    std::string Unpack(zip_t* archive, const zip_stat_t& status) const {
        if (status.size > Room())
            throw Refusal("an entry is too large");
        const std::unique_ptr<zip_file_t, decltype(&zip_fclose)> file(zip_fopen_index(archive, status.index, 0),
                                                                      zip_fclose);
        std::string bytes(status.size, '\0');
        // The checksum is only compared by a read that finds the end.
        char beyond = 0;
        if (!file || zip_fread(file.get(), bytes.data(), bytes.size()) != std::ssize(bytes) ||
            zip_fread(file.get(), &beyond, 1) != 0)
            throw Refusal("an entry is damaged");
        return bytes;
    }

    void Add(std::string_view path, std::string bytes) {
        if (bundle->entries.size() == limits.entries)
            throw Refusal("it has too many entries");
        usedBytes += bytes.size();
        openedBytes += OpenedSize(bytes);
        if (openedBytes > limits.openedBytes)
            throw Refusal("its pictures and texts would take too much memory");
        bundle->entries.push_back({std::string(paths::Stem(path)), KindOf(path), std::move(bytes)});
    }

    const BundleLimits& limits;
    std::shared_ptr<Bundle> bundle = std::make_shared<Bundle>();
    size_t usedBytes = 0;
    double openedBytes = 0;
};

BundlePtr Bundle::Open(const std::string& path, std::string* error, const BundleLimits& limits) {
    return Reader::Build(limits, error, [&](Reader& reader) {
        if (files::IsFolder(path))
            reader.AddFolder(path);
        else
            reader.AddZip(Reader::ReadFile(path, limits.totalBytes));
    });
}

BundlePtr Bundle::FromZip(std::string_view zip, std::string* error, const BundleLimits& limits) {
    return Reader::Build(limits, error, [&](Reader& reader) { reader.AddZip(zip); });
}

const Bundle::Entry* Bundle::Find(std::string_view name, Kind kind) const {
    const auto found = std::find_if(entries.rbegin(), entries.rend(),
                                    [&](const Entry& entry) { return entry.name == name && entry.kind == kind; });
    return found == entries.rend() ? nullptr : &*found;
}

} // namespace vistrel

#pragma once

// The two binary formats of the texts. Readers never leave their data: what ends too early throws std::out_of_range.

#include <map>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace vistrel {

class BadLanguageTextAsset : public std::runtime_error {
public:
    BadLanguageTextAsset() : runtime_error("LanguageTextAsset not supported.") {}
};

// The keys and texts of one language, or the index of all languages.
struct LanguageTextAsset {
    using Items = std::vector<std::pair<std::string, std::optional<std::string>>>;

    // In file order. A file of a later version has no items.
    static Items Reader(std::string_view bytes);

    // Spares: nothing in the game calls these.

    // Throws std::invalid_argument for a key or a text that is too long.
    static std::string Writer(const Items& items);
};

// Several named files in one blob.
struct FilePackageTextAsset {
    struct FileHandle {
        std::string Name;
        std::string Bytes;
    };

    class Reader {
    public:
        explicit Reader(std::string bytes) : bytes(std::move(bytes)) {}

        void ReadHeader();
        // A view into the blob. An unknown name throws std::out_of_range, a file outside the blob
        // std::invalid_argument.
        std::string_view GetFile(const std::string& name) const;

        // Spares: nothing in the game calls these.
        std::vector<std::string> FileNames() const;

    private:
        struct FileInfo {
            int64_t Start;
            int32_t Length;
        };

        std::string bytes;
        std::map<std::string, FileInfo> fileInfos;
    };

    // Spares: nothing in the game calls these.
    static std::string Writer(std::span<const FileHandle> files);
};

} // namespace vistrel

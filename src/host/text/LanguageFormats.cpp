/*
 * Reads and writes two binary layouts: a list of keys with optional texts, and a package whose
 * index comes before the bytes of its files. Both start with a four-letter magic and a version.
 * ReadHeader must run before GetFile, because it fills the map of offsets that GetFile searches.
 * Those offsets count from the start of the blob, so a file is cut out only when asked for.
 */
#include "host/text/LanguageFormats.h"

#include "engine/base/Strings.h"
#include "host/NativeDataStreams.h"

namespace vistrel {
namespace {

constexpr std::string_view textMagic = "QLTA";
constexpr std::string_view packageMagic = "VSFP";
constexpr uint32_t currentVersion = 1;
constexpr uint8_t entryFlag = 0;
constexpr uint8_t moreBytesBit = 0x80;

// Gives false for a later version, of which nothing is read.
bool ReadMagicAndVersion(NativeDataReader& reader, std::string_view magic) {
    const std::string_view found = AsText(reader.Take(magic.size()));
    if (found != magic)
        throw BadLanguageTextAsset();
    // The cast turns a negative version into a huge one, so it counts as later: -1 becomes
    // 4294967295.
    return static_cast<uint32_t>(reader.ReadInt()) <= currentVersion;
}

void WriteMagicAndVersion(NativeDataWriter& writer, std::string_view magic) {
    writer.Append(AsBytes(magic));
    writer.Write(int32_t{currentVersion});
}

// Seven bits a byte, lowest first, in at most five bytes.
size_t ReadShortCount(NativeDataReader& reader) {
    size_t count = 0;
    for (int shift = 0; shift < 35; shift += 7) {
        const uint8_t byte = reader.ReadByte();
        // 300 is stored as 0xAC 0x02: the first byte gives 44, the second 2 << 7 = 256.
        count |= static_cast<size_t>(byte & ~moreBytesBit) << shift;
        if (!(byte & moreBytesBit))
            return count;
    }
    throw std::out_of_range("A name's length does not end.");
}

void WriteShortCount(NativeDataWriter& writer, size_t count) {
    // The cast keeps the low seven bits and the flag, so 300 gives 0xAC and leaves 2 for the last
    // byte. A count below 128 takes one byte.
    for (; count >= moreBytesBit; count >>= 7)
        writer.Write(static_cast<uint8_t>(count | moreBytesBit));
    writer.Write(static_cast<uint8_t>(count));
}

} // namespace

LanguageTextAsset::Items LanguageTextAsset::Reader(std::string_view bytes) {
    NativeDataReader reader(AsBytes(bytes));
    Items items;
    if (!ReadMagicAndVersion(reader, textMagic))
        return items;
    while (reader.Remaining() > 0) {
        const uint8_t flag = reader.ReadByte();
        const uint8_t keyLength = reader.ReadByte();
        const uint16_t valueField = reader.ReadShort(); // one more than the length; 0 for no text at all
        if (flag != entryFlag)
            continue;
        auto& [key, value] = items.emplace_back(AsText(reader.Take(keyLength)), std::nullopt);
        // A field of 1 takes no bytes and gives an empty text, which stays distinct from no text.
        if (valueField > 0)
            value = AsText(reader.Take(valueField - 1));
    }
    return items;
}

void FilePackageTextAsset::Reader::ReadHeader() {
    fileInfos.clear();
    NativeDataReader reader(AsBytes(bytes));
    if (!ReadMagicAndVersion(reader, packageMagic))
        return;
    // The index gets a reader of its own, which leaves the outer one at the first file's bytes.
    NativeDataReader index(reader.Take(static_cast<uint32_t>(reader.ReadInt())));
    // With an index of 20 bytes this is 4 + 4 + 4 + 20 = 32.
    int64_t start = bytes.size() - reader.Remaining();
    while (index.Remaining() > 0) {
        const int32_t length = index.ReadInt();
        const std::string name(AsText(index.Take(ReadShortCount(index))));
        // A repeated name keeps its last entry, but the start still moves past both files.
        fileInfos[name] = {start, length};
        start += length;
    }
}

std::string_view FilePackageTextAsset::Reader::GetFile(const std::string& name) const {
    const auto found = fileInfos.find(name);
    if (found == fileInfos.end())
        throw std::out_of_range("The package has no file " + name);
    const auto [start, length] = found->second;
    // Offsets are checked here, not in ReadHeader. Without this, substr would silently shorten a
    // file that runs past the end.
    if (start < 0 || length < 0 || start + length > std::ssize(bytes))
        throw std::invalid_argument("The file " + name + " lies outside its package");
    return std::string_view(bytes).substr(start, length);
}

// Spares: nothing in the game calls these.
std::string LanguageTextAsset::Writer(const Items& items) {
    NativeDataWriter writer;
    WriteMagicAndVersion(writer, textMagic);
    for (const auto& [key, value] : items) {
        const size_t valueField = value ? value->size() + 1 : 0;
        if (key.size() > UINT8_MAX)
            throw std::invalid_argument(Format("Key length: {0}, It is bigger.", key.size()));
        if (valueField > UINT16_MAX)
            throw std::invalid_argument(Format("Value length: {0}, It is bigger.", valueField));
        writer.Write(entryFlag);
        writer.Write(static_cast<uint8_t>(key.size()));
        // The cast keeps the bits: 65535 is written as -1, and Reader gets it back by storing the
        // field as uint16_t.
        writer.Write(static_cast<int16_t>(valueField));
        writer.Append(AsBytes(key));
        writer.Append(AsBytes(value.value_or("")));
    }
    return std::string(AsText(writer.Data()));
}

std::vector<std::string> FilePackageTextAsset::Reader::FileNames() const {
    std::vector<std::string> names;
    // The map yields the names sorted, not in package order.
    for (const auto& [name, info] : fileInfos)
        names.push_back(name);
    return names;
}

std::string FilePackageTextAsset::Writer(std::span<const FileHandle> files) {
    NativeDataWriter index;
    for (const FileHandle& file : files) {
        index.WriteCount(file.Bytes.size());
        WriteShortCount(index, file.Name.size());
        index.Append(AsBytes(file.Name));
    }
    NativeDataWriter writer;
    WriteMagicAndVersion(writer, packageMagic);
    writer.WriteBytes(index.Data());
    // The files must follow in index order, since ReadHeader works out each start by adding up the
    // lengths.
    for (const FileHandle& file : files)
        writer.Append(AsBytes(file.Bytes));
    return std::string(AsText(writer.Data()));
}

} // namespace vistrel

#pragma once

#include "engine/data/Record.h"

namespace vistrel {

// One of the player's JSON files. It is never written before it has been read, nor after a logout. SaveStore takes it
// to the disk, together with all else that the frame writes. A mode keeps its record in a `Saved`, below.
class SaveFile {
public:
    enum class Shape { Object, List, Progress };

    // `name` is one of the names that follow "saved", or a whole path. `recordName` is what the log calls it.
    SaveFile(std::string name, std::string recordName, Shape shape = Shape::Object);

    // Has a logout erase the files whose path begins like this, in that folder alone. A mode claims its saves when it
    // registers; those beside and in the folder "saved", and those of the map folder, need no claim. `titleKey` is the
    // text that a player knows them by.
    static void Claim(std::string pathStart, std::string titleKey = {});
    // Empty for what no player would miss.
    static std::string TitleKeyOf(std::string_view path);

    std::string Path() const;
    // None for a new player. A missing or damaged file takes its backup.
    std::optional<Json> Read();
    // False, with a new record, for a new player. Values of the wrong kind are logged and keep their defaults. Saved
    // numbers are outside input: a `void KeepInRange(Record&)` beside the record is applied to what was read.
    template <class Record> bool Read(Record& record) {
        const std::optional<Json> json = Read();
        ReadProblems problems;
        record = {};
        if (json)
            FromJson(*json, record, &problems);
        Report(problems);
        if constexpr (requires { KeepInRange(record); })
            KeepInRange(record);
        return json.has_value();
    }
    bool HasBeenRead() const { return hasBeenRead; }
    void Write(Json json) const;
    // With its backup.
    void Erase() const;

    // For a logout: deletes every save and the preferences, with their backups. Nothing is written from then on.
    static void EraseAll();
    // At the start: completes a logout that the end of the process cut short.
    static void FinishErasing();

private:
    void Report(const ReadProblems& problems) const;

    std::string name;
    std::string recordName;
    Shape shape;
    bool hasBeenRead = false;
};

// A record with its file, read when it is made:
//
//     Saved<MapSave> save{Folders::I().data + "/MapSave.json"};
//     ++save->keys;
//     save.Write();
//
// Writing waits for no disk and may be done in every frame.
template <class Record> class Saved {
public:
    explicit Saved(const std::string& name) : Saved(name, name) { Read(); }
    // For the stores, which call Read themselves.
    Saved(std::string name, std::string recordName,
          SaveFile::Shape shape = detail::isA<Record, std::vector> ? SaveFile::Shape::List : SaveFile::Shape::Object)
        : file(std::move(name), std::move(recordName), shape) {}

    Record& operator*() { return record; }
    const Record& operator*() const { return record; }
    Record* operator->() { return &record; }
    const Record* operator->() const { return &record; }

    // False, with a new record, for a new player.
    bool Read() {
        isNew = !read(file, record);
        return !isNew;
    }
    // There was no file to read.
    bool IsNew() const { return isNew; }
    void Write() const { file.Write(write(record)); }
    std::string Path() const { return file.Path(); }
    // Deletes the file and begins a new record.
    void Erase() {
        file.Erase();
        record = {};
        isNew = true;
    }

private:
    SaveFile file;
    Record record{};
    bool isNew = true;
    // Pointers to functions: only who makes a Saved compiles the record's description, and not all who write it.
    bool (*read)(SaveFile& file, Record& record) = [](SaveFile& from, Record& to) { return from.Read(to); };
    Json (*write)(const Record& record) = &ToJson<Record>;
};

} // namespace vistrel

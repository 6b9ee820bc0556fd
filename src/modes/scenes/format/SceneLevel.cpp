#include "modes/scenes/format/SceneLevel.h"

#include "engine/data/Record.h"

#include <limits>

namespace vistrel::scenes {
namespace {

using detail::isA;

// Both the reader and the writer walk a record's Keys.
class Reader {
public:
    static constexpr bool reads = true;

    Reader(const Json& object, const Dialect& dialect) : dialect(dialect), object(object) {}

    bool Lacks(std::string_view key) const { return object[key].IsNull(); }

    template <class T> void operator()(std::string_view key, T& field) const {
        Within(key, [&] { Read(object[key], field); });
    }

    template <class T> void Optional(std::string_view key, T& field) const {
        if (!Lacks(key))
            (*this)(key, field);
    }

    template <class T> void NullBelow(size_t, std::string_view key, T& list) const { Optional(key, list); }

    // This object is the list's only record.
    template <class T> void Sole(std::vector<T>& list) const { list.emplace_back().Keys(*this); }

    // The kind's number, then its own keys.
    template <class Variant, class Enum = int>
    void Kind(std::string_view key, Variant& record, KindSet<Enum> unknown = {}) const {
        int number = 0;
        (*this)(key, number);
        record = UnknownKind{number};
        if (!unknown.Has(static_cast<Enum>(number)))
            Become(record, number, std::make_index_sequence<std::variant_size_v<Variant> - 1>());
        std::visit([&](auto& kind) { kind.Keys(*this); }, record);
    }

    template <class T> void Read(const Json& json, T& value) const {
        if constexpr (std::same_as<T, bool>) {
            Expect(json.IsBool(), "true or false");
            value = json.AsBool();
        } else if constexpr (std::same_as<T, int> || std::is_enum_v<T>) {
            Expect(json.IsInteger(), "an integer");
            value = static_cast<T>(static_cast<int>(json.AsInt64()));
        } else if constexpr (std::same_as<T, float>) {
            Expect(json.IsNumber() && std::abs(json.AsDouble()) <= std::numeric_limits<float>::max(), "a number");
            value = static_cast<float>(json.AsDouble());
        } else if constexpr (std::same_as<T, std::string>) {
            Expect(json.IsString(), "a text");
            value = json.AsString();
        } else if constexpr (std::same_as<T, Color>) {
            Expect(ReadJson(json, value), "a colour");
        } else if constexpr (std::same_as<T, Vec2>) {
            ReadComponents(json, {&value.x, &value.y});
        } else if constexpr (std::same_as<T, Vec3>) {
            ReadComponents(json, {&value.x, &value.y, &value.z});
        } else if constexpr (isA<T, std::optional>) {
            Read(json, value.emplace());
        } else if constexpr (isA<T, std::vector>) {
            ReadList(json, value);
        } else {
            Expect(json.IsObject(), "an object");
            Reader inner(json, dialect);
            value.Keys(inner);
        }
    }

    const Dialect& dialect;

private:
    static void Expect(bool holds, const char* what) {
        if (!holds)
            throw FormatError(Concat(" must be ", what));
    }

    // The place of a mistake is put together on the way out, so that a sound file pays nothing for it.
    static void Within(const auto& place, const auto& step) {
        try {
            step();
        } catch (const FormatError& error) {
            throw FormatError(Concat("/", place, error.what()));
        }
    }

    template <class Variant, size_t... Index>
    static void Become(Variant& record, size_t index, std::index_sequence<Index...>) {
        ((Index == index ? void(record.template emplace<Index>()) : void()), ...);
    }

    // A vector of another length keeps its default.
    void ReadComponents(const Json& json, std::initializer_list<float*> components) const {
        if (json.Items().size() != components.size() || !std::ranges::all_of(json.Items(), &Json::IsNumber))
            return;
        size_t index = 0;
        for (float* component : components)
            Read(json.At(index++), *component);
    }

    template <class T> void ReadList(const Json& json, std::vector<T>& list) const {
        Expect(json.IsArray(), "a list");
        list.clear();
        list.reserve(json.Items().size());
        for (const Json& element : json.Items()) {
            T item{};
            Within(list.size(), [&] { Read(element, item); });
            list.push_back(std::move(item));
        }
    }

    const Json& object;
};

class Writer {
public:
    static constexpr bool reads = false;

    explicit Writer(const Dialect& dialect) : dialect(dialect) {}

    bool Lacks(std::string_view) const { return false; }

    template <class T> void operator()(std::string_view key, const T& field) { object.Set(key, Write(field)); }

    template <class T> void Optional(std::string_view key, const T& field) { (*this)(key, field); }
    template <class T> void Optional(std::string_view key, const std::optional<T>& field) {
        if (field)
            (*this)(key, *field);
    }

    template <class T> void Sole(const std::vector<T>&) {}

    template <class T> void NullBelow(size_t count, std::string_view key, const T& list) {
        object.Set(key, list.size() < count ? Json() : Write(list));
    }

    template <class Variant> void Kind(std::string_view key, Variant& record, auto...) {
        const UnknownKind* unknown = std::get_if<UnknownKind>(&record);
        (*this)(key, unknown ? unknown->number : static_cast<int>(record.index()));
        std::visit([&](auto& kind) { kind.Keys(*this); }, record);
    }

    template <class T> Json Write(const T& value) const {
        if constexpr (std::same_as<T, float>) {
            return static_cast<double>(value);
        } else if constexpr (std::same_as<T, Vec2>) {
            return Json::Array{Write(value.x), Write(value.y)};
        } else if constexpr (std::same_as<T, Vec3>) {
            return Json::Array{Write(value.x), Write(value.y), Write(value.z)};
        } else if constexpr (isA<T, std::vector>) {
            Json::Array items;
            for (const typename T::value_type& item : value)
                items.push_back(Write(item));
            return items;
        } else if constexpr (std::is_scalar_v<T> || std::same_as<T, std::string> || std::same_as<T, Color>) {
            return ToJson(value);
        } else {
            Writer inner(dialect);
            const_cast<T&>(value).Keys(inner); // one description serves both ways; the writer only reads
            return std::move(inner.object);
        }
    }

    const Dialect& dialect;
    Json object = Json::Object();
};

template <class T> T ReadRecord(const Json& json, const Dialect& dialect) {
    T record;
    Reader(json, dialect).Read(json, record);
    return record;
}

} // namespace

SceneLevel ReadLevel(const Json& json, const Dialect& dialect) {
    constexpr size_t mostParts = 2000;
    SceneLevel level;
    Reader reader(json, dialect);
    if (json.IsArray()) {
        level.layout = SceneLevel::Layout::PageList;
        reader.Read(json, level.pages);
    } else if (json.Find("mainWidth")) {
        level.pages.emplace_back().PictureKeys(reader);
    } else {
        level.layout = SceneLevel::Layout::ScrolledPages;
        reader("scrollInfo", level.scrollInfo);
        reader("pages", level.pages);
    }
    size_t parts = level.pages.size();
    for (const ScenePage& page : level.pages)
        parts += page.clipInfos.size();
    if (parts > mostParts)
        throw FormatError("it has too many pages or clips");
    return level;
}

Json WriteLevel(const SceneLevel& level, const Dialect& dialect) {
    Writer writer(dialect);
    if (level.layout == SceneLevel::Layout::PageList)
        return writer.Write(level.pages);
    if (level.layout == SceneLevel::Layout::SinglePage) {
        const_cast<ScenePage&>(level.pages.at(0)).PictureKeys(writer);
    } else {
        writer("scrollInfo", level.scrollInfo);
        writer("pages", level.pages);
    }
    return std::move(writer.object);
}

Json WriteClip(const ClipInfo& clip, const Dialect& dialect) {
    return Writer(dialect).Write(clip);
}

TriggerInfo ReadTrigger(const Json& json, const Dialect& dialect) {
    return ReadRecord<TriggerInfo>(json, dialect);
}

Json WriteTrigger(const TriggerInfo& trigger, const Dialect& dialect) {
    return Writer(dialect).Write(trigger);
}

} // namespace vistrel::scenes

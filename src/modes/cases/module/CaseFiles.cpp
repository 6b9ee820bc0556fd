#include "modes/cases/module/CaseFiles.h"

#include "core/content/CheckedTable.h"

namespace vistrel::cases {
namespace {

template <class... T> void Require(bool holds, const T&... complaint) {
    if (!holds)
        throw std::runtime_error(Concat(complaint...));
}

Json ParseObject(std::string_view text, std::string_view file) {
    const Json json = Json::Parse(text).value_or(Json());
    Require(json.IsObject(), file, " is missing or broken");
    return json;
}

// What is missing keeps its default.
template <class T> void Read(const Json& json, std::string_view key, T& value) {
    const Json* found = json.Find(key);
    Require(!found || ReadJson(*found, value), '"', key, "\" has the wrong form");
}

std::vector<std::string> Texts(const Json& array) {
    std::vector<std::string> texts;
    for (const Json& item : array.Items())
        texts.push_back(item.IsString() ? item.AsString() : item.Dump());
    return texts;
}

// Arabic is shown without them.
std::string WithoutVowelMarks(std::string_view text) {
    std::string plain;
    for (size_t at = 0; at < text.size(); ++at)
        if (const std::string_view letter = text.substr(at, 2); letter >= "\u064B" && letter <= "\u0652")
            ++at;
        else
            plain += text[at];
    return plain;
}

} // namespace

GameConfig GameConfig::Parse(std::string_view text) {
    const Json json = ParseObject(text, "config.json");
    GameConfig config;
    Read(json, "version", config.version);
    Read(json, "width", config.width);
    Read(json, "height", config.height);
    Read(json, "scale", config.scale);
    Require(config.scale > 0, "the scale must be above 0");
    Require(json["part"].IsNull() || json["part"].IsArray(), "the parts are no array");
    for (const Json& item : json["part"].Items()) {
        Require(item.IsObject(), "a part is no object");
        GameObjInfo& part = config.part.emplace_back();
        Read(item, "name", part.name);
        Read(item, "width", part.width);
        Read(item, "height", part.height);
        Read(item, "dx", part.dx);
        Read(item, "dy", part.dy);
        Read(item, "nodeName", part.nodeName);
        Read(item, "target", part.target);
    }
    Require(json["hideList"].IsNull() || json["hideList"].IsObject(), "the hidden parts are no object");
    for (const auto& [key, name] : json["hideList"].Entries())
        config.hideList.push_back(name.AsString());
    if (config.version == 1 || config.version == 2) {
        Require(json["decrypt"].IsNull() || json["decrypt"].IsObject(), "the answers are no object");
        for (const auto& [doubt, nodes] : json["decrypt"].Entries()) {
            Require(config.version == 1 ? nodes.IsString() : nodes.IsArray(), "doubt ", doubt, " has the wrong form");
            config.decrypt[doubt] = config.version == 1 ? std::vector{nodes.AsString()} : Texts(nodes);
        }
    }
    return config;
}

GameBean GameBean::Parse(std::string_view text, std::string_view language) {
    const Json json = ParseObject(language == "ar" ? WithoutVowelMarks(text) : text, "dsc.json");
    const auto pick = [&](std::string_view field) {
        const Json& texts = json[field];
        for (const std::string_view code : {language, std::string_view("en")})
            if (const Json* found = texts.Find(code))
                return *found;
        return texts.Entries().empty() ? Json() : texts.Entries().front().second;
    };
    GameBean bean{pick("title").AsString(),   pick("storyDsc").AsString(), pick("locationDsc").AsString(),
                  pick("timeDsc").AsString(), Texts(pick("doubts")),       Texts(pick("turly")),
                  Texts(pick("tips"))};
    Require(!bean.doubts.empty(), "there is no doubt");
    Require(std::min(bean.turly.size(), bean.tips.size()) >= bean.doubts.size(), "a doubt lacks its truth or its hint");
    return bean;
}

CaseFiles CaseFiles::Read(int resIndex) {
    const auto read = [folder = PathConstant::GetGameLvPath(resIndex)](std::string_view name) {
        return Resources::I().Read(Concat(folder, "/", name)).value_or("");
    };
    CaseFiles files{GameConfig::Parse(read("config")), GameBean::Parse(read("dsc"), BuildConfig::Data::I().curLang)};
    GameConfig& config = files.config;
    std::erase_if(config.part, [background = BuildConfig::GetGameResName(resIndex)](const GameObjInfo& part) {
        return part.name == background;
    });
    for (int doubt = 1; doubt <= files.bean.count(); ++doubt) {
        std::vector<std::string>& nodes = config.decrypt[Concat(doubt)];
        std::erase_if(nodes, [&](const std::string& name) {
            return std::ranges::count(config.part, name, &GameObjInfo::nodeName) == 0;
        });
        Require(!nodes.empty(), "no node answers doubt ", doubt);
    }
    return files;
}

void CheckCases(std::vector<std::string>& problems) {
    const CheckedTable<std::vector<CaseEntry>> table(BuildConfig::tablePath, problems);
    table.RequireUnique(table.rows, "resource", &CaseEntry::resource);
    for (const CaseEntry& entry : table.rows) {
        table.Require(Resources::I().FilePath(PathConstant::GetPicturePath(entry.resource)).has_value(), "case ",
                      entry.resource, " has no picture \"", entry.picture, '"');
        try {
            CaseFiles::Read(entry.resource);
        } catch (const std::runtime_error& error) {
            table.Require(false, "case ", entry.resource, ": ", error.what());
        }
    }
}

} // namespace vistrel::cases

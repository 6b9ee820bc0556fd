#include "app/checks/CheckSources.h"

#include "engine/base/Strings.h"
#include "engine/data/Files.h"
#include "engine/io/Resources.h"
#include "host/text/I18n.h"

namespace vistrel {
namespace {

// The modes whose tables name a level as its picture is named.
constexpr const char* listedModes[] = {"findobj", "findhide", "different", "decode", "bigmap"};

std::string AllResources(std::string_view folder) {
    std::string text;
    for (const std::string& path : Resources::I().List(folder))
        text += Resources::I().Read(path).value_or("");
    return text;
}

// The first arguments of all calls of a function or function template, where the argument is one plain string literal.
std::vector<std::string> LiteralArguments(std::string_view code, std::string_view function) {
    std::vector<std::string> literals;
    for (size_t at = code.find(function, 1); at != code.npos; at = code.find(function, at + 1)) {
        const size_t end = at + function.size();
        if (std::isalnum(static_cast<unsigned char>(code[at - 1])) || code.find_first_of("<(", end) != end)
            continue;
        const size_t open = code.find('(', end);
        if (open == code.npos || code.substr(open, 2) != "(\"")
            continue;
        const size_t close = code.find('"', open + 2);
        if (close != code.npos && code.find_first_of(",)", close) == close + 1)
            literals.emplace_back(code.substr(open + 2, close - open - 2));
    }
    return literals;
}

void CheckCode(const std::string& folder, std::vector<std::string>& problems) {
    // Those that the builder writes have no space after a colon.
    const std::string templates = ReplaceAll(AllResources("UIPrefab/"), "\":\"", "\": \"");
    const auto templatesHave = [&](std::string_view key, std::string_view value) {
        return templates.find(Concat('"', key, "\": \"", value, '"')) != templates.npos;
    };
    // A node without a name is called as the template that it uses.
    const auto usesTemplate = [&](std::string_view name) {
        return templates.find(Concat('/', name, '"')) != templates.npos;
    };
    for (const std::string& file : files::List(folder, true)) {
        const std::string code = files::Read(Concat(folder, "/", file)).value_or("");
        for (const char* call : {"GameUtility::GetText", "GameUtility::GetFormattedText"})
            for (const std::string& key : LiteralArguments(code, call))
                if (!I18n::I().GetTextOrNull(key))
                    problems.push_back(Concat("src/", file, ": there is no text \"", key, "\""));
        for (const std::string& field : LiteralArguments(code, "Field"))
            if (!templatesHave("field", field))
                problems.push_back(Concat("src/", file, ": no template has the field \"", field, "\""));
        for (const std::string& path : LiteralArguments(code, "Child"))
            for (const std::string& name : Split(path, '/'))
                if (!name.empty() && !templatesHave("name", name) && !usesTemplate(name))
                    problems.push_back(Concat("src/", file, ": no template has the node \"", name, "\""));
    }
}

void CheckLevelPictures(const std::string& folder, std::vector<std::string>& problems) {
    const std::string tables = AllResources("Configs/");
    for (const char* mode : listedModes)
        for (const std::string& file : files::List(Concat(folder, "/", mode)))
            if (file.ends_with(".svg") && tables.find(Concat('"', file.substr(0, file.find('.')), '"')) == tables.npos)
                problems.push_back(Concat("content/levels/", mode, "/", file, ": no table has a row for it"));
}

} // namespace

std::vector<std::string> CheckSources(const std::string& repository) {
    std::vector<std::string> problems;
    CheckCode(repository + "/src", problems);
    CheckLevelPictures(repository + "/content/levels", problems);
    return problems;
}

} // namespace vistrel

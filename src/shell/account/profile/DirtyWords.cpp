#include "shell/account/profile/DirtyWords.h"

#include "engine/base/Strings.h"
#include "engine/data/Files.h"
#include "engine/io/Resources.h"
#include "engine/text/Unicode.h"

namespace vistrel {
namespace {

DirtyWords FromLines(const std::optional<std::string>& text, std::string_view source) {
    if (!text)
        throw std::runtime_error(Concat("the word list ", source, " cannot be read"));
    const std::vector<std::string> lines = Split(ReplaceAll(*text, "\r", "\n"), '\n');
    return DirtyWords({lines.begin(), lines.end()});
}

struct DefaultList : Single<DefaultList> {
    static constexpr const char* path = "DirtyWords/dws";

    const DirtyWords words = FromLines(Resources::I().Read(path), path);
};

} // namespace

DirtyWords::DirtyWords(const std::set<std::string>& words) {
    for (const std::string& word : words) {
        const std::u16string units = unicode::ToUtf16(word);
        size_t now = 0;
        for (size_t i = 0; i < units.size(); ++i) {
            now = nodes[now].Next.try_emplace(units[i], nodes.size()).first->second;
            if (now == nodes.size())
                nodes.emplace_back();
            nodes[now].State |= i == 0 ? Dfa::StateHead : i + 1 == units.size() ? Dfa::StateEnd : Dfa::StateBody;
        }
    }
}

int DirtyWords::Check(std::u16string_view text, DirtyWordsMatchMode mode, size_t index) const {
    if (mode != DirtyWordsMatchMode::Min && mode != DirtyWordsMatchMode::Max)
        throw std::out_of_range(Concat("mode ", static_cast<int>(mode)));
    int count = 0;
    bool hasEnded = false;
    for (const Dfa* now = &nodes.front(); index + count < text.size();) {
        const auto next = now->Next.find(text[index + count]);
        if (next == now->Next.end() || (hasEnded && mode == DirtyWordsMatchMode::Min))
            break;
        now = &nodes[next->second];
        hasEnded |= (now->State & Dfa::StateEnd) != 0;
        ++count;
    }
    return hasEnded ? count : 0;
}

bool DirtyWords::Contains(std::string_view text, DirtyWordsMatchMode mode, bool trimSpaceMode) const {
    std::u16string units = unicode::ToUtf16(text);
    if (trimSpaceMode)
        std::erase_if(units, [](char16_t unit) {
            return std::u16string_view(u" *-\u3000").find(unit) != std::u16string_view::npos;
        });
    return Contains(unicode::ToUtf8(units), mode, 0, units.size());
}

bool DirtyWords::Contains(std::string_view text, DirtyWordsMatchMode mode, size_t beginIndex, size_t length) const {
    const std::u16string units = unicode::ToUtf16(text);
    for (size_t at = beginIndex; at < units.size() && at - beginIndex < length; ++at)
        if (Check(units, mode, at) > 0)
            return true;
    return false;
}

const DirtyWords& DirtyWordsFactory::CreateDefault() {
    return DefaultList::I().words;
}

bool IsAcceptableName(std::string_view name) {
    constexpr std::u16string_view whiteSpace =
        u" \t\n\v\f\r\u0085\u00A0\u1680\u2000\u2001\u2002\u2003\u2004\u2005\u2006\u2007\u2008\u2009\u200A"
        u"\u2028\u2029\u202F\u205F\u3000";
    const std::u16string units = unicode::ToUtf16(name);
    // They are the same for a single character, and for none.
    return units.find_first_not_of(whiteSpace) != units.find_last_not_of(whiteSpace) &&
           !DirtyWordsFactory::CreateDefault().Contains(name, DirtyWordsMatchMode::Min, false);
}

// Spares: nothing in the game calls these.
std::optional<std::string> DirtyWords::Replace(std::string_view text, DirtyWordsMatchMode mode, char16_t mask,
                                               size_t beginIndex, size_t length) const {
    if (text.empty())
        return {};
    const std::u16string units = unicode::ToUtf16(text);
    std::u16string masked;
    for (size_t at = beginIndex; at < units.size() && at - beginIndex < length;) {
        const int match = Check(units, mode, at);
        masked += match > 0 ? mask : units[at];
        at += std::max(match, 1);
    }
    return unicode::ToUtf8(masked);
}

std::string DirtyWords::ToString(size_t node) const {
    std::string text = Concat(nodes[node].State, "{");
    for (const auto& [unit, child] : nodes[node].Next)
        text += Concat(unicode::ToUtf8({&unit, 1}), ":", ToString(child));
    return text + "}";
}

DirtyWords DirtyWordsFactory::CreateFromFile(const std::string& filePath) {
    return FromLines(files::Read(filePath), filePath);
}

} // namespace vistrel

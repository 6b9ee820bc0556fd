#pragma once

#include <string_view>

namespace vistrel {

// How a writing system is set. The fonts' own measures are of no use here: they differ too much to be mixed in a line.
struct ScriptTraits {
    std::string_view code; // ISO 15924
    std::string_view font;
    float lineHeight; // in ems
    float middle;     // the height over the baseline that looks central, in ems
};

inline constexpr ScriptTraits plainScript{"Latn", "Sans", 1.25f, 0.34f};

inline constexpr ScriptTraits otherScripts[] = {
    {"Arab", "Arabic", 1.55f, 0.29f}, {"Hebr", "Hebrew", 1.25f, 0.30f},     {"Thai", "Thai", 1.5f, 0.33f},
    {"Hani", "CJK", 1.35f, 0.37f},    {"Hira", "CJK", 1.35f, 0.37f},        {"Kana", "CJK", 1.35f, 0.37f},
    {"Hang", "CJK", 1.35f, 0.37f},    {"Deva", "Devanagari", 1.45f, 0.35f},
};

constexpr const ScriptTraits& TraitsOf(std::string_view code) {
    for (const ScriptTraits& script : otherScripts)
        if (script.code == code)
            return script;
    return plainScript;
}

} // namespace vistrel

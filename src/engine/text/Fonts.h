#pragma once

#include "engine/base/Single.h"

#include <map>
#include <string>
#include <string_view>

struct FT_LibraryRec_;

namespace vistrel {

class Font;

// The fonts under "Fonts/", each opened when a letter first needs it, and the language that texts are set for.
class Fonts : public Single<Fonts> {
public:
    Fonts();
    ~Fonts();

    // A code such as "en", "ar", "ja" or "zh_Hant". It picks the forms of Han characters and the direction of mixed
    // texts; every label follows by itself.
    void SetLanguage(std::string code);
    const std::string& Language() const { return language; }
    bool IsLanguageRightToLeft() const;

    // Null when it is missing or broken, which is logged once.
    const Font* Find(std::string_view name);
    // The font for one grapheme of a script (by its four-letter code). Null only when no font can be opened at all.
    const Font* Choose(std::u16string_view grapheme, std::string_view script, std::string_view preferred);

    size_t OpenedCount() const { return fonts.size(); }

private:
    FT_LibraryRec_* library = nullptr;
    std::map<std::pair<std::string, int>, std::unique_ptr<Font>> fonts; // by name and face
    std::string language = "en";
};

} // namespace vistrel

#pragma once

#include "engine/text/ShapedText.h"

namespace vistrel {

// A text with its tags taken out. What is no known, well-formed tag stays as it is written; a tag that is never closed
// holds to the end.
struct RichText {
    struct Span {
        int begin; // in `letters`; it ends where the next begins
        TextLook look;
    };

    std::u16string letters;
    std::vector<Span> spans;

    static RichText Parse(std::string_view text, const TextStyle& style);
};

} // namespace vistrel

#include "engine/ui/TextField.h"

#include "engine/base/Time.h"
#include "engine/draw/DrawList.h"
#include "engine/input/Device.h"
#include "engine/input/Input.h"
#include "engine/text/Unicode.h"

namespace vistrel {
namespace {

constexpr double blinkSeconds = 1.06;
constexpr float caretWidth = 3;
constexpr float caretHeight = 1.1f; // in ems

struct KeyFocus : Single<KeyFocus> {
    Ref<TextField> field;
};

// Valid UTF-8 without control characters.
std::string Cleaned(std::string_view text, bool multiline) {
    std::u16string letters = unicode::ToUtf16(text);
    std::ranges::replace_if(
        letters, [&](char16_t letter) { return letter == '\t' || (letter == '\n' && !multiline); }, u' ');
    std::erase_if(letters, [](char16_t letter) { return (letter < ' ' && letter != '\n') || letter == 0x7F; });
    return unicode::ToUtf8(letters);
}

// The shift along one axis that is nearest to the present one, shows the caret and leaves no needless gap.
float Scrolled(float shift, float viewMin, float viewMax, float textMin, float textMax, float caretMin,
               float caretMax) {
    shift = std::clamp(shift, std::min(0.f, viewMax - textMax), std::max(0.f, viewMin - textMin));
    return std::min(std::max(shift, viewMin - caretMin), viewMax - caretMax);
}

} // namespace

TextField::TextField() {
    color = defaultTextColor;
    takesTaps = true;
}

void TextField::SetText(std::string_view text) {
    const std::string copy(text); // it may be our own
    m_text.clear();
    caret = 0;
    Insert(copy);
}

void TextField::Focus() {
    KeyFocus::I().field = this;
    MoveCaret(Length());
}

void TextField::Blur() {
    if (IsFocused())
        KeyFocus::I().field = nullptr;
}

bool TextField::IsFocused() const {
    return KeyFocus::I().field.Get() == this;
}

void TextField::OnClick(const PointerEvent& event) {
    const Vec2 tapped = DrawnToWorld().Inverse().Point(event.world) - Arrange();
    const std::vector<Vec2>& carets = layout.Carets();
    const auto nearest = std::ranges::min_element(
        carets, {}, [&](Vec2 place) { return std::pair(std::abs(place.y - tapped.y), std::abs(place.x - tapped.x)); });
    Focus();
    MoveCaret(static_cast<int>(nearest - carets.begin()));
}

void TextField::Update() {
    if (!IsFocused())
        return;
    const Input& input = Input::I();
    if (input.WasPointerPressed()) {
        const std::vector<Node*> hits = input.RayCast(input.PointerPixel());
        if (hits.empty() || hits.front() != &GetNode())
            return Blur();
    }

    const std::string before = m_text;
    Edit();
    if (m_text != before)
        onChanged.Emit(std::string(m_text));
    if (!multiline && input.WasKeyPressed(Key::Enter)) {
        Blur();
        onSubmit.Emit(std::string(m_text));
    }
}

void TextField::Edit() {
    const Input& input = Input::I();
    if (!input.TypedText().empty())
        Insert(input.TypedText());
    if (input.WasKeyPressed(Key::Paste))
        Insert(Device::I().Clipboard());
    if (multiline && input.WasKeyPressed(Key::Enter))
        Insert("\n");
    if (input.WasKeyPressed(Key::Backspace) && caret > 0)
        Erase(caret - 1);
    if (input.WasKeyPressed(Key::Delete))
        Erase(caret);
    if (input.WasKeyPressed(Key::Home))
        MoveCaret(0);
    if (input.WasKeyPressed(Key::End))
        MoveCaret(Length());
    if (const int right = input.WasKeyPressed(Key::Right) - input.WasKeyPressed(Key::Left)) {
        Arrange();
        MoveCaret(caret + (layout.IsRightToLeft() ? -right : right));
    }
}

// What does not fit is cut from the new text, never from the old.
void TextField::Insert(std::string_view typed) {
    const size_t at = unicode::GraphemeOffset(m_text, caret);
    const std::string tail = m_text.substr(at);
    std::string head = m_text.substr(0, at) + Cleaned(typed, multiline);
    if (maxLength > 0)
        head.resize(std::max(at, unicode::GraphemeOffset(head, maxLength - unicode::CountGraphemes(tail))));
    m_text = head + tail;
    MoveCaret(unicode::CountGraphemes(head));
}

void TextField::Erase(int grapheme) {
    const size_t begin = unicode::GraphemeOffset(m_text, grapheme);
    m_text.erase(begin, unicode::GraphemeOffset(m_text, grapheme + 1) - begin);
    MoveCaret(grapheme);
}

void TextField::MoveCaret(int grapheme) {
    caret = std::clamp(grapheme, 0, Length());
    caretMovedAt = Time::UnscaledNow();
}

int TextField::Length() const {
    return unicode::CountGraphemes(m_text);
}

Rect TextField::Inner() const {
    return GetNode().LocalRect().Shrunk(padding);
}

// Lays out the text or the placeholder, and gives the place of the layout's origin.
Vec2 TextField::Arrange() {
    const Rect inner = Inner();
    layout.SetText(m_text.empty() ? placeholder : m_text, {.size = size,
                                                           .align = align,
                                                           .valign = multiline ? TextVAlign::Top : TextVAlign::Middle,
                                                           .wrap = multiline,
                                                           .fit = m_text.empty(),
                                                           .richText = false});
    layout.Arrange(inner.Size());

    if (IsFocused() && !m_text.empty()) {
        const Rect& text = layout.Bounds();
        const Rect mark = Rect::Around(layout.Carets().at(caret), {0, size * caretHeight});
        scroll.x =
            multiline ? 0 : Scrolled(scroll.x, 0, inner.Size().x, text.min.x, text.max.x, mark.min.x, mark.max.x);
        scroll.y =
            multiline ? Scrolled(scroll.y, -inner.Size().y, 0, text.min.y, text.max.y, mark.min.y, mark.max.y) : 0;
    } else {
        scroll = {};
    }
    return Vec2{inner.min.x, inner.max.y} + scroll;
}

void TextField::Draw(DrawList& list) {
    const Vec2 origin = Arrange();
    // Marks above and below the letters may reach into the padding.
    const Rect clip = GetNode().LocalRect().Shrunk({padding.left - caretWidth, 0, padding.right - caretWidth, 0});
    painter.Draw(list, layout, {.origin = origin, .color = m_text.empty() ? placeholderColor : color, .clip = clip});

    if (IsFocused() && std::fmod(Time::UnscaledNow() - caretMovedAt, blinkSeconds) < blinkSeconds / 2)
        list.AddQuad({}, Rect::Around(origin + layout.Carets().at(caret), {caretWidth, size * caretHeight}), {}, color);
}

} // namespace vistrel

#include "engine/ui/TextField.h"

#include "engine/base/Time.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/Screen.h"
#include "engine/input/Device.h"
#include "engine/input/Input.h"
#include "engine/text/Unicode.h"

namespace vistrel {
namespace {

constexpr double blinkSeconds = 1.06;
constexpr Color selectionColor{0.35f, 0.72f, 0.92f, 0.45f};
constexpr float caretWidth = 3;
constexpr float caretHeight = 1.1f; // in ems

struct KeyFocus : Single<KeyFocus> {
    Ref<TextField> field;
    std::string keptComposition; // of the field that had the keys last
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
    caret = anchor = 0;
    Insert(copy);
}

void TextField::Focus() {
    if (IsFocused())
        return;
    KeyFocus::I().field = this;
    wasTapped = false;
    if (selectsAll)
        SelectAll();
    else
        MoveCaret(Length());
    const Rect bounds = GetNode().WorldBounds();
    Device::I().SetTypingArea(Rect{Screen::I().ToPixel(bounds.min), Screen::I().ToPixel(bounds.max)});
}

void TextField::Blur() {
    anchor = caret;
    if (!IsFocused())
        return;
    // What the input method was still putting together has looked like the rest of the text.
    KeyFocus::I().keptComposition = composition;
    if (!composition.empty()) {
        Insert(std::exchange(composition, {}));
        Input::I().FeedComposition({});
        onChanged.Emit(std::string(m_text));
    }
    KeyFocus::I().field = nullptr;
    Device::I().SetTypingArea({});
}

bool TextField::IsFocused() const {
    return KeyFocus::I().field.Get() == this;
}

int TextField::CaretAt(Vec2 world) {
    const Vec2 point = DrawnToWorld().Inverse().Point(world) - Arrange();
    const std::vector<Vec2>& carets = layout.Carets();
    const auto nearest = std::ranges::min_element(
        carets, {}, [&](Vec2 place) { return std::pair(std::abs(place.y - point.y), std::abs(place.x - point.x)); });
    return static_cast<int>(nearest - carets.begin());
}

void TextField::OnClick(const PointerEvent& event) {
    const bool staysSelected = selectsAll && (!IsFocused() || (!wasTapped && SelectedText() == m_text));
    const int tapped = CaretAt(event.world);
    Focus();
    wasTapped = true;
    if (!staysSelected)
        MoveCaret(tapped);
}

void TextField::SelectAll() {
    anchor = 0;
    MoveCaret(Length(), true);
}

void TextField::OnDragBegin(const PointerEvent& event) {
    OnClick({.world = event.pressWorld});
}

void TextField::OnDrag(const PointerEvent& event) {
    MoveCaret(CaretAt(event.world), true);
}

std::pair<size_t, size_t> TextField::SelectedBytes() const {
    const size_t begin = unicode::GraphemeOffset(m_text, std::min(caret, anchor));
    return {begin, unicode::GraphemeOffset(m_text, std::max(caret, anchor)) - begin};
}

std::string TextField::SelectedText() const {
    const auto [begin, count] = SelectedBytes();
    return m_text.substr(begin, count);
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
    if (!multiline && composition.empty() && input.WasKeyPressed(Key::Enter)) {
        Blur();
        onSubmit.Emit(std::string(m_text));
    }
}

void TextField::Edit() {
    const Input& input = Input::I();
    // Some input methods commit what a field has kept only when the next one gets the keys.
    std::string& kept = KeyFocus::I().keptComposition;
    if (!input.TypedText().empty() && std::exchange(kept, {}) != input.TypedText())
        Insert(input.TypedText());
    // While it composes, the keys are the input method's.
    composition = Cleaned(input.Composition(), false);
    if (!composition.empty())
        kept.clear();
    if (!composition.empty())
        return EraseSelection();

    const auto pressed = [&](Key key) { return input.WasKeyPressed(key); };
    if ((pressed(Key::Copy) || pressed(Key::Cut)) && anchor != caret)
        Device::I().SetClipboard(SelectedText());
    if (pressed(Key::Paste))
        Insert(Device::I().Clipboard());
    if (multiline && pressed(Key::Enter))
        Insert("\n");
    if (const int ahead = pressed(Key::Delete) - pressed(Key::Backspace); ahead != 0 || pressed(Key::Cut)) {
        if (anchor == caret)
            MoveCaret(caret + ahead, true);
        EraseSelection();
    }
    if (pressed(Key::SelectAll))
        SelectAll();
    if (pressed(Key::Home) || pressed(Key::End))
        MoveCaret(pressed(Key::Home) ? 0 : Length(), pressed(Key::Shift));
    if (const int right = pressed(Key::Right) - pressed(Key::Left)) {
        Arrange();
        MoveCaret(caret + (layout.IsRightToLeft() ? -right : right), pressed(Key::Shift));
    }
}

// What does not fit is cut from the new text, never from the old.
void TextField::Insert(std::string_view typed) {
    EraseSelection();
    const size_t at = unicode::GraphemeOffset(m_text, caret);
    const std::string tail = m_text.substr(at);
    std::string head = m_text.substr(0, at) + Cleaned(typed, multiline);
    if (maxLength > 0)
        head.resize(std::max(at, unicode::GraphemeOffset(head, maxLength - unicode::CountGraphemes(tail))));
    m_text = head + tail;
    MoveCaret(unicode::CountGraphemes(head));
}

void TextField::EraseSelection() {
    const auto [begin, count] = SelectedBytes();
    m_text.erase(begin, count);
    MoveCaret(std::min(caret, anchor));
}

std::string TextField::ShownText() const {
    return std::string(m_text).insert(unicode::GraphemeOffset(m_text, caret), composition);
}

int TextField::ShownCaret() const {
    return std::min<int>(caret + unicode::CountGraphemes(composition), layout.Carets().size() - 1);
}

void TextField::MoveCaret(int grapheme, bool selecting) {
    caret = std::clamp(grapheme, 0, Length());
    if (!selecting)
        anchor = caret;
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
    const std::string shown = ShownText();
    layout.SetText(shown.empty() ? placeholder : shown, {.size = size,
                                                         .align = align,
                                                         .valign = multiline ? TextVAlign::Top : TextVAlign::Middle,
                                                         .wrap = multiline,
                                                         .fit = shown.empty(),
                                                         .richText = false});
    layout.Arrange(inner.Size());

    if (IsFocused() && !shown.empty()) {
        const Rect& text = layout.Bounds();
        const Rect mark = Rect::Around(layout.Carets().at(ShownCaret()), {0, size * caretHeight});
        scroll.x =
            multiline ? 0 : Scrolled(scroll.x, 0, inner.Size().x, text.min.x, text.max.x, mark.min.x, mark.max.x);
        scroll.y =
            multiline ? Scrolled(scroll.y, -inner.Size().y, 0, text.min.y, text.max.y, mark.min.y, mark.max.y) : 0;
    } else {
        scroll = {};
    }
    return Vec2{inner.min.x, inner.max.y} + scroll;
}

// A band along those graphemes, between two heights from the middle of their line.
void TextField::DrawBetween(DrawList& list, Vec2 origin, int first, int last, float bottom, float top,
                            Color tint) const {
    const Rect inner = Inner();
    for (int i = first; i < last; ++i) {
        const Vec2 from = origin + layout.Carets().at(i);
        const Vec2 to = origin + layout.Carets().at(i + 1);
        const float left = std::max(std::min(from.x, to.x), inner.min.x);
        const float right = std::min(std::max(from.x, to.x), inner.max.x);
        if (from.y == to.y && left < right && GetNode().LocalRect().Contains({left, from.y}))
            list.AddQuad({}, {{left, from.y + bottom}, {right, from.y + top}}, {}, tint);
    }
}

void TextField::Draw(DrawList& list) {
    const Vec2 origin = Arrange();
    const float half = size * caretHeight / 2;
    DrawBetween(list, origin, std::min(caret, anchor), std::max(caret, anchor), -half, half, selectionColor);
    DrawBetween(list, origin, caret, ShownCaret(), -half - caretWidth, -half, color);
    // Marks above and below the letters may reach into the padding.
    const Rect clip = GetNode().LocalRect().Shrunk({padding.left - caretWidth, 0, padding.right - caretWidth, 0});
    painter.Draw(list, layout,
                 {.origin = origin, .color = ShownText().empty() ? placeholderColor : color, .clip = clip});

    if (IsFocused() && std::fmod(Time::UnscaledNow() - caretMovedAt, blinkSeconds) < blinkSeconds / 2)
        list.AddQuad({}, Rect::Around(origin + layout.Carets().at(ShownCaret()), {caretWidth, size * caretHeight}), {},
                     color);
}

} // namespace vistrel

#pragma once

#include "engine/base/Signal.h"
#include "engine/input/Pointer.h"
#include "engine/text/TextPainter.h"
#include "engine/ui/Graphic.h"

namespace vistrel {

// A text that the player edits, by whole graphemes. A tap gives it the keys and a press elsewhere takes them away.
// Dragging or Shift selects, and the system's input method composes at the caret.
// It draws the text and the caret, scrolled so that the caret shows; its background is an image behind it.
class TextField : public Graphic, public ClickHandler, public DragHandler {
public:
    TextField();

    std::string placeholder;
    Color placeholderColor = defaultTextColor.WithAlpha(0.4f);
    float size = 44;
    TextAlign align = TextAlign::Start;
    Insets padding{24, 12, 24, 12};
    int maxLength = 0; // in graphemes; 0: no limit
    bool multiline = false;
    bool selectsAll = false; // getting the keys selects the whole text, and the first tap leaves it so

    // For what the player does, not for SetText. Enter submits a single line.
    Signal<const std::string&> onChanged;
    Signal<const std::string&> onSubmit;

    const std::string& Text() const { return m_text; }
    // Keeps to the limits, and puts the caret at the end.
    void SetText(std::string_view text);

    std::string SelectedText() const;

    void Focus();
    void Blur();
    bool IsFocused() const;

    void OnClick(const PointerEvent& event) override;
    void OnDragBegin(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void Update() override;
    void OnDisable() override { Blur(); }
    void Draw(DrawList& list) override;

    template <class F> friend void Describe(F& f, TextField& r) {
        Describe(f, static_cast<Graphic&>(r));
        f("text", r.m_text);
        f("placeholder", r.placeholder);
        f("placeholderColor", r.placeholderColor);
        f("size", r.size);
        f("align", r.align);
        f("padding", r.padding);
        f("maxLength", r.maxLength);
        f("multiline", r.multiline);
        f("selectsAll", r.selectsAll);
    }

private:
    void Edit();
    void Insert(std::string_view typed);
    void EraseSelection();
    void SelectAll();
    void MoveCaret(int grapheme, bool selecting = false);
    int CaretAt(Vec2 world);
    // The first byte of the selection, and how many it has.
    std::pair<size_t, size_t> SelectedBytes() const;
    // With the composition at the caret.
    std::string ShownText() const;
    int ShownCaret() const;
    void DrawBetween(DrawList& list, Vec2 origin, int first, int last, float bottom, float top, Color tint) const;
    int Length() const;
    Rect Inner() const;
    Vec2 Arrange();

    std::string m_text;
    int caret = 0;          // how many graphemes are before it
    int anchor = 0;         // the other end of the selection
    bool wasTapped = false; // since it got the keys
    std::string composition;
    double caretMovedAt = 0;
    Vec2 scroll;
    TextLayout layout;
    TextPainter painter;
};

} // namespace vistrel

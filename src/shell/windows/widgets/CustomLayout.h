#pragma once

#include "engine/scene/Node.h"

namespace vistrel {

// Something that takes room in a CustomLayout: a level's entry, a title, a card or a gap.
class SortElement {
public:
    virtual Vec2 Size() const = 0;
    // The gap after it.
    virtual Vec2 Spacing() const = 0;
    // The node that the layout moves. None: the element only gets a position, for a pooled view to take.
    virtual Node* SortRectTransform() const { return nullptr; }

protected:
    ~SortElement() = default;
};

// Lines up elements of different sizes, downward from the middle of its top edge or rightward from that of its left
// edge, and tells which are near the screen. Elements are Objects; one that has gone is left out.
class CustomLayout : public Component {
public:
    static constexpr float screenMargin = 500;

    bool horizontal = false;
    float startPadding = 0;
    float endPadding = 0;

    void ClearElement() { entries.clear(); }
    template <class T> void AddElement(T* element) { entries.push_back({element, Owner(element)}); }
    // An index outside the list means last.
    template <class T> void InsertElement(T* element, int index) { Insert({element, Owner(element)}, index); }
    // -1 when it is not there.
    int IndexOf(const SortElement* element) const;

    // Places the elements and gives the node their length, which ends after `last` when there is one.
    void Sort(const SortElement* last = nullptr);

    // These three tell of the last Sort. The position is the element's middle, from the layout's start.
    Vec2 GetPositon(const SortElement* element) const;
    float TotalLength() const { return totalLength; }
    std::vector<SortElement*> GetInScreenElements() const;

    template <class F> friend void Describe(F& f, CustomLayout& r) {
        f("horizontal", r.horizontal);
        f("startPadding", r.startPadding);
        f("endPadding", r.endPadding);
    }

private:
    struct Entry {
        SortElement* element;
        Owner owner;
        float start = 0;
        float length = 0;
    };

    void Insert(Entry entry, int index);
    Vec2 PositionOf(const Entry& entry) const;

    std::vector<Entry> entries;
    float totalLength = 0;
};

} // namespace vistrel

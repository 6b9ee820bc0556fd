#pragma once

#include "engine/scene/Node.h"

namespace vistrel {
class ScrollView;
}

namespace vistrel::maps {

// A list of any number of equal cells, on the node of a ScrollView. Only the cells in view exist; the others wait in a
// pool. The content's first child is the model of a cell.
class LoopScroll : public Component {
public:
    // The index counts from 1.
    using CellAction = std::function<void(Node& cell, int index)>;

    int m_Row = 1; // cells side by side, across the direction of scrolling; 0: as many as there is room for, centred
    float m_Spacing = 0;
    bool m_IsClearList = false;       // ShowList keeps none of the cells that it finds
    std::string m_PointingFirstArrow; // the names of nodes below that show when there is more list that way
    std::string m_PointingEndArrow;

    // Later calls only replace the action.
    void Init(CellAction fillCell);
    // Another count than the last goes back to the start. `bottomOffset` is room below a vertical list.
    void ShowList(int num, float bottomOffset = 0);
    // Fill the cells in view again.
    void UpdateList();
    void UpdateCell(int index);
    // After the view has changed its size, or code has moved the content.
    void UpdateSize();

    // From the start of the list to the line of that cell, which counts from 0.
    float LineOf(int cell) const { return LineStep() * (cell / Row()); }

    void Update() override;

    template <class F> friend void Describe(F& f, LoopScroll& r) {
        f("row", r.m_Row);
        f("spacing", r.m_Spacing);
        f("clearList", r.m_IsClearList);
        f("firstArrow", r.m_PointingFirstArrow);
        f("endArrow", r.m_PointingEndArrow);
    }

    // Spares: nothing in the game calls these.
    void DisposeAll() { m_FuncCallBackFunc = {}; }

private:
    struct CellInfo {
        Vec2 pos;
        Node* obj = nullptr;
    };

    bool IsVertical() const;
    float LineStep() const;
    int Row() const;
    void HangFromStart(Node& node) const;
    bool IsOutRange(Vec2 pos) const;
    void Refill();
    void UpdateArrows();
    Node& GetPoolsObj();
    void SetPoolsObj(CellInfo& cell);

    ScrollView* m_ScrollRect = nullptr;
    Node* m_CellGameObject = nullptr;
    Vec2 cellSize;
    float length = 0; // of all lines
    float bottomRoom = 0;
    int shownRow = 0;
    CellAction m_FuncCallBackFunc;
    std::vector<CellInfo> m_CellInfos;
    std::vector<Node*> pool;
};

} // namespace vistrel::maps

#include "modes/maps/shell/LoopScroll.h"

#include "engine/base/Strings.h"
#include "engine/ui/ScrollView.h"

namespace vistrel::maps {

void LoopScroll::Init(CellAction fillCell) {
    m_FuncCallBackFunc = std::move(fillCell);
    if (m_ScrollRect)
        return;
    m_ScrollRect = &*Ref<ScrollView>(GetNode().Get<ScrollView>());
    Node& model = m_ScrollRect->Content().ChildAt(0);
    cellSize = model.Size();
    HangFromStart(m_ScrollRect->Content());
    HangFromStart(model);
    model.SetActive(false);
    m_CellGameObject = &model;
    m_ScrollRect->onMoved.Add(this, [this] { UpdateSize(); });
    UpdateArrows();
}

bool LoopScroll::IsVertical() const {
    return m_ScrollRect->vertical;
}

// A node that hangs on the top left corner keeps its anchors.
void LoopScroll::HangFromStart(Node& node) const {
    const Vec2 size = node.Size();
    const Vec2 topLeft{0, 1};
    node.SetPivot({IsVertical() ? 0.5f : 0, 1});
    if (node.AnchorMin() != topLeft || node.AnchorMax() != topLeft)
        IsVertical() ? node.SetAnchors(topLeft, {1, 1}) : node.SetAnchors({}, topLeft);
    node.SetSize(size);
    node.SetPosition({});
}

float LoopScroll::LineStep() const {
    return (IsVertical() ? cellSize.y : cellSize.x) + m_Spacing;
}

int LoopScroll::Row() const {
    if (m_Row > 0)
        return m_Row;
    const float Vec2::* across = IsVertical() ? &Vec2::x : &Vec2::y;
    const float fitting = (GetNode().Size().*across + m_Spacing) / (cellSize.*across + m_Spacing);
    return std::max(1, static_cast<int>(fitting));
}

void LoopScroll::Update() {
    if (m_CellInfos.empty() || Row() == shownRow)
        return;
    for (CellInfo& cell : m_CellInfos)
        SetPoolsObj(cell);
    ShowList(static_cast<int>(m_CellInfos.size()), bottomRoom);
}

void LoopScroll::ShowList(int num, float bottomOffset) {
    const int row = shownRow = Row();
    bottomRoom = bottomOffset;
    length = LineStep() * ((num + row - 1) / row);
    Node& content = m_ScrollRect->Content();
    const Vec2 view = GetNode().Size();
    IsVertical() ? content.SetHeight(std::max(length, view.y) + bottomOffset)
                 : content.SetWidth(std::max(length, view.x));
    if (num != std::ssize(m_CellInfos))
        IsVertical() ? content.SetY(0) : content.SetX(0);

    for (size_t i = m_IsClearList ? 0 : num; i < m_CellInfos.size(); ++i)
        SetPoolsObj(m_CellInfos[i]);
    m_CellInfos.resize(num);
    for (int i = 0; i < num; ++i) {
        const float along = i / row, across = i % row - (m_Row > 0 ? 0 : (row - 1) / 2.f);
        m_CellInfos[i].pos =
            (IsVertical() ? Vec2{across, -along} : Vec2{along, -across}) * (cellSize + Vec2{m_Spacing, m_Spacing});
    }
    UpdateList();
    UpdateSize();
}

void LoopScroll::UpdateList() {
    for (int index = 1; index <= std::ssize(m_CellInfos); ++index)
        UpdateCell(index);
}

void LoopScroll::UpdateCell(int index) {
    if (const CellInfo& cell = m_CellInfos.at(index - 1); cell.obj && !IsOutRange(cell.pos))
        Invoke(m_FuncCallBackFunc, *cell.obj, index);
}

void LoopScroll::UpdateSize() {
    Refill();
    UpdateArrows();
}

bool LoopScroll::IsOutRange(Vec2 pos) const {
    const Vec2 p = m_ScrollRect->Content().Position() + pos;
    const Vec2 view = GetNode().Size();
    return IsVertical() ? p.y > cellSize.y || p.y < -view.y : p.x < -cellSize.x || p.x > view.x;
}

// All that have left go first, so that a leap needs no new cells.
void LoopScroll::Refill() {
    for (CellInfo& cell : m_CellInfos)
        if (cell.obj && IsOutRange(cell.pos))
            SetPoolsObj(cell);
    for (int i = 0; i < std::ssize(m_CellInfos); ++i)
        if (CellInfo& cell = m_CellInfos[i]; !cell.obj && !IsOutRange(cell.pos)) {
            cell.obj = &GetPoolsObj();
            cell.obj->SetPosition(cell.pos);
            cell.obj->name = Concat(i);
            UpdateCell(i + 1);
        }
}

void LoopScroll::UpdateArrows() {
    constexpr float shortestScroll = 10;
    const Vec2 view = GetNode().Size();
    const Vec2 position = m_ScrollRect->NormalizedPosition();
    const float p = IsVertical() ? position.y : position.x;
    const bool scrolls = length - (IsVertical() ? view.y : view.x) >= shortestScroll;
    const auto show = [&](const std::string& name, bool shown) {
        if (Node* arrow = name.empty() ? nullptr : GetNode().FindBelow(name))
            arrow->SetActive(scrolls && shown);
    };
    show(m_PointingFirstArrow, p < 0.9f);
    show(m_PointingEndArrow, p > 0.1f);
}

Node& LoopScroll::GetPoolsObj() {
    if (pool.empty())
        pool.push_back(&m_CellGameObject->Clone(m_ScrollRect->Content()));
    Node& cell = *pool.back();
    pool.pop_back();
    cell.SetActive(true);
    return cell;
}

void LoopScroll::SetPoolsObj(CellInfo& cell) {
    if (!cell.obj)
        return;
    cell.obj->SetActive(false);
    cell.obj->name = "Spare";
    pool.push_back(std::exchange(cell.obj, nullptr));
}

} // namespace vistrel::maps

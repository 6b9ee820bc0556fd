#include "shell/menu/bars/ViceTopMenu.h"

#include "core/base/KeyValueUtils.h"
#include "core/base/SystemDefine.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "host/MessageFlow.h"
#include "host/Schedulers.h"
#include "host/VexelAgent.h"
#include "shell/windows/GameUtility.h"

namespace vistrel {
namespace {

// The tab of a map has a dot until the map has been played.
struct MapDot {
    int panelID;
    ReddotType type;
    const char* seenKey;
};

constexpr MapDot mapDots[] = {
    {PanelID::BigMap, ReddotType::BigMap, "BigMapRedDotSaveKey"},
    {PanelID::AIFind, ReddotType::AIFind, "AIFindRedDotSaveKey"},
};

bool HasDot(int panelID) {
    const MapDot* dot = std::ranges::find(mapDots, panelID, &MapDot::panelID);
    return dot != std::end(mapDots) && !KeyValueUtils::HasKey(dot->seenKey);
}

float LongestWord(const Label& title) {
    float longest = 0;
    TextLayout layout;
    for (const std::string& word : Split(title.Text(), ' ')) {
        layout.SetText(word, title.style);
        longest = std::max(longest, layout.UnwrappedWidth());
    }
    return longest;
}

// The tabs share the bar equally, or, where a title would have to shrink for that, by their longest words. All titles
// have one size: the one that the longest of them needs.
void FitTitles(const std::vector<Node*>& tabs, float usualSize) {
    constexpr float margins = 50;
    std::vector<Label*> titles;
    for (const Node* tab : tabs)
        titles.push_back(tab->Child<Label>("Text"));
    const auto share = [&](const std::function<float(const Label&)>& partOf) {
        std::vector<float> edges{0};
        for (Label* title : titles) {
            title->style.size = usualSize;
            edges.push_back(edges.back() + partOf(*title));
        }
        float size = usualSize;
        for (size_t i = 0; i < tabs.size(); ++i) {
            tabs[i]->SetAnchors({edges[i] / edges.back(), 0}, {edges[i + 1] / edges.back(), 1});
            size = std::min(size, titles[i]->Layout().FittedSize());
        }
        return size;
    };
    float size = share([](const Label&) { return 1.f; });
    if (size < usualSize)
        size = share([](const Label& title) { return LongestWord(title) + margins; });
    for (Label* title : titles)
        title->style.size = size;
}

// At the end of the title's first line.
void PlaceDot(const Node& tab) {
    constexpr Vec2 fromCorner{24, -12};
    tab.Child("RedDot")->SetPosition(tab.Child<Label>("Text")->Layout().Bounds().Size() / 2 + fromCorner);
}

} // namespace

void ViceTopMenu::Wake() {
    m_Tab = Child("Tab");
    m_MoreGameTopBtn = Child("MoreGame");
    Child<Button>("MoreGame")->onClick.Add(this, [] { VexelAgent::SendMessage(SystemDefine::MoreGame, 0); });
    constexpr int notAnswered = 2;
    showsMoreGame = KeyValueUtils::GetInt(KeyValueUtils::HIDE_MORE_GAME, notAnswered) == 0;
    MessageFlow::Register(SystemDefine::HideMoreGame, this, Schedulers::MainFramelet());
    EventRegister::MMEventStartListening<ReddotEvent>(this);
}

void ViceTopMenu::Select(int panelID) {
    selected = panelID;
    Refresh();
}

void ViceTopMenu::Refresh() {
    const PanelRow* current = MenuPanels::Find(selected);
    const std::vector<int> ids = current ? MenuPanels::InFamily(current->family) : std::vector<int>();
    const bool hasMoreGame = showsMoreGame && current && current->family == ModeFamily::Decode;
    SetNodeActive(ids.size() + hasMoreGame > 1);
    for (const PanelRow& row : MenuPanels::Rows())
        if (Node* tab = GetNode().Find(Concat("Tab_", row.id)))
            tab->SetActive(std::ranges::count(ids, row.id) > 0);
    m_MoreGameTopBtn->SetActive(hasMoreGame);
    if (!GetNode().IsActiveSelf())
        return;

    std::vector<Node*> tabs;
    for (const int id : ids) {
        const PanelRow& row = *MenuPanels::Find(id);
        Node& tab = TabOf(row);
        tab.Child("Selected")->SetActive(id == selected);
        tab.Child("LockIcon")->SetActive(!MenuPanels::IsOpen(id));
        tab.Child("RedDot")->SetActive(HasDot(id));
        Label& title = *tab.Child<Label>("Text");
        title.SetText(GameUtility::GetText(row.titleKey));
        title.color = id == selected ? defaultTextColor : *Color::Parse("cream");
        tabs.push_back(&tab);
    }
    if (hasMoreGame)
        tabs.push_back(m_MoreGameTopBtn);
    fittedWidth = GetNode().Size().x;
    FitTitles(tabs, m_Tab->Child<Label>("Text")->style.size);
    for (const int id : ids)
        PlaceDot(TabOf(*MenuPanels::Find(id)));
}

void ViceTopMenu::Update() {
    if (GetNode().Size().x != fittedWidth)
        Refresh();
}

float ViceTopMenu::Height() const {
    return GetNode().IsActiveSelf() ? GetNode().Size().y : 0;
}

Node* ViceTopMenu::FindTab(int panelID) const {
    Node* tab = GetNode().Find(Concat("Tab_", panelID));
    return tab && tab->IsActive() ? tab : nullptr;
}

void ViceTopMenu::OnMessageReceived(const Message& msg) {
    showsMoreGame = msg.State == 0;
    Refresh();
    onResized.Emit();
}

Node& ViceTopMenu::TabOf(const PanelRow& row) {
    const std::string name = Concat("Tab_", row.id);
    if (Node* made = GetNode().Find(name))
        return *made;
    Node& tab = m_Tab->Clone(GetNode());
    tab.name = name;
    tab.SetActive(true);
    tab.Get<Button>()->onClick.Add(this, [this, id = row.id] { onChosen.Emit(id); });
    return tab;
}

void ViceTopMenu::OnMMEvent(const ReddotEvent& event) {
    const MapDot* dot = std::ranges::find(mapDots, event.type, &MapDot::type);
    if (dot == std::end(mapDots))
        return;
    if (!event.show)
        KeyValueUtils::SetInt(dot->seenKey, 1);
    if (const Node* tab = GetNode().Find(Concat("Tab_", dot->panelID)))
        tab->Child("RedDot")->SetActive(event.show);
    RedDotHelper::RedDotEvent::Trigger(RedDotHelper::FindItemRect);
}

// Spares: nothing in the game calls these.
bool ViceTopMenu::FirstEnterBlackWhite() {
    return !KeyValueUtils::HasKey("FindCatRedDotSaveKey");
}

} // namespace vistrel

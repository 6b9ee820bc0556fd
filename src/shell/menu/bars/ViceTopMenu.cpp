#include "shell/menu/bars/ViceTopMenu.h"

#include "core/base/ABTests.h"
#include "core/base/KeyValueUtils.h"
#include "core/base/SystemDefine.h"
#include "engine/data/Settings.h"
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

std::vector<int> TabsBeside(int panelID) {
    const PanelRow* row = MenuPanels::Find(panelID);
    const bool doorsAreOpen = Settings::I()["modes.openDoors"].AsBool();
    if (!row || (row->family == ModeFamily::Detective && !SystemDefine::IsOldPlayer() && !doorsAreOpen))
        return {};
    std::vector<int> ids = MenuPanels::InFamily(row->family);
    if (row->family == ModeFamily::Detective && !ABTest_030::IsOldDelFirst())
        std::ranges::reverse(ids);
    std::erase_if(ids, [](int id) {
        const auto isOffered = MenuPanels::Find(id)->isOffered;
        return isOffered && !isOffered();
    });
    if (!doorsAreOpen)
        for (const int map : {PanelID::BigMap, PanelID::FindCat, PanelID::AIFind})
            std::erase(ids, map);
    return ids;
}

} // namespace

bool ViceTopMenu::FirstEnterBlackWhite() {
    return !KeyValueUtils::HasKey("FindCatRedDotSaveKey");
}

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
    const std::vector<int> ids = TabsBeside(selected);
    const PanelRow* current = MenuPanels::Find(selected);
    const bool hasMoreGame = showsMoreGame && current && current->family == ModeFamily::Decode;
    const size_t count = ids.size() + hasMoreGame;
    SetNodeActive(count > 1);
    for (const PanelRow& row : MenuPanels::Rows())
        if (Node* tab = GetNode().Find(Concat("Tab_", row.id)))
            tab->SetActive(std::ranges::count(ids, row.id) > 0);
    if (count < 2)
        return;

    for (const int id : ids)
        TabOf(*MenuPanels::Find(id))
            .Child<Label>("Text")
            ->SetText(GameUtility::GetText(MenuPanels::Find(id)->titleKey));
    ShareWidth(ids, hasMoreGame);
    m_MoreGameTopBtn->SetActive(hasMoreGame);
    for (const int id : ids) {
        const PanelRow& row = *MenuPanels::Find(id);
        Node& tab = TabOf(row);
        tab.Child("Selected")->SetActive(row.id == selected);
        tab.Child("LockIcon")->SetActive(!MenuPanels::IsOpen(row.id));
        tab.Child("RedDot")->SetActive(HasDot(row.id));
        Label& title = *tab.Child<Label>("Text");
        title.color = row.id == selected ? defaultTextColor : *Color::Parse("cream");
    }
    GiveTitlesOneSize(ids);
}

// Each tab gets its share by its longest word, so that all titles can be large.
void ViceTopMenu::ShareWidth(const std::vector<int>& ids, bool hasMoreGame) {
    constexpr float margins = 50;
    std::vector<std::pair<Node*, float>> tabs;
    for (const int id : ids)
        tabs.emplace_back(&TabOf(*MenuPanels::Find(id)), 0);
    if (hasMoreGame)
        tabs.emplace_back(m_MoreGameTopBtn, 0);
    float sum = 0;
    for (auto& [tab, width] : tabs) {
        Label& title = *tab->Child<Label>("Text");
        const std::string text = title.Text();
        title.style.size = m_Tab->Child<Label>("Text")->style.size;
        for (const std::string& word : Split(text, ' ')) {
            title.SetText(word);
            width = std::max(width, title.PreferredWidth() + margins);
        }
        title.SetText(text);
        sum += width;
    }
    float left = 0;
    for (const auto& [tab, width] : tabs) {
        tab->SetAnchors({left / sum, 0}, {(left + width) / sum, 1});
        left += width;
    }
}

// The size that the longest one needs.
void ViceTopMenu::GiveTitlesOneSize(const std::vector<int>& ids) {
    std::vector<Label*> titles;
    for (const int id : ids)
        titles.push_back(TabOf(*MenuPanels::Find(id)).Child<Label>("Text"));
    const float usual = m_Tab->Child<Label>("Text")->style.size;
    float size = usual;
    for (Label* title : titles) {
        title->style.size = usual;
        size = std::min(size, title->Layout().FittedSize());
    }
    for (Label* title : titles)
        title->style.size = size;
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

} // namespace vistrel

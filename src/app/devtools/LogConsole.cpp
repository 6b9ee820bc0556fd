/*
 * Keeps the latest log entries and shows them in a list that can be filtered by kind. Add fills
 * the history, and each LateUpdate reads it anew to refresh the counts and the rows. There are
 * just enough rows to fill the view, and they are reused as the list scrolls. A click on a row
 * passes its entry's number to Select, which shows the whole message and the stack trace.
 */
#include "app/devtools/LogConsole.h"

#include "core/base/DateTime.h"
#include "engine/base/Time.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"

namespace vistrel {
namespace {

constexpr Color grey{0.5f, 0.5f, 0.5f, 1};
constexpr Color yellow{1, 0.92156863f, 0.015686275f, 1};
constexpr Color red{1, 0, 0, 1};

// By kind.
constexpr const char* kindNames[] = {"Info", "Warning", "Error", "Fatal"};
constexpr Color kindColors[] = {Color::White(), yellow, red, red};

LogHistory::Kind KindOf(LogType type) {
    switch (type) {
    case LogType::Info:
        return LogHistory::Info;
    case LogType::Warning:
        return LogHistory::Warning;
    case LogType::Assert:
        return LogHistory::Fatal;
    default:
        return LogHistory::Error;
    }
}

std::string LocalTime() {
    const int64_t utc = Clock::I().UtcMillis();
    const DateTime now = DateTime::FromMillis(utc).AddSeconds(Clock::I().UtcOffsetSeconds(utc));
    return Format("{0:00}:{1:00}:{2:00}", now.Hour(), now.Minute(), now.Second());
}

} // namespace

void LogHistory::Add(const LogEntry& entry) {
    // Drops the oldest entry at the limit but leaves the counts alone: after 2001 infos there are
    // 2000 entries and a count of 2001.
    if (entries.size() == mostEntries)
        entries.pop_front();
    entries.push_back({nextNumber++, KindOf(entry.type), LocalTime(), entry.text, entry.place});
    ++counts[entries.back().type];
}

void LogHistory::Clear() {
    entries.clear();
    // nextNumber goes on counting, because a row that met its old number again would keep its old
    // text.
    counts = {};
}

Color LogHistory::AlarmColor() const {
    return counts[Error] > 0 ? red : counts[Warning] > 0 ? yellow : Color::White();
}

void LogConsole::Wake() {
    m_list = Child("View/List");
    m_detail = Child<Label>("Detail/Text");
    for (size_t kind = 0; kind < m_filters.size(); ++kind)
        m_filters[kind] = Child<Toggle>(Concat("Bar/", kindNames[kind]));
    Child<Button>("Bar/Clear")->onClick.Add(this, [this] {
        history.Clear();
        Select(-1);
    });

    const Node& pattern = *Child("Row");
    // Two more than fit whole, since a scrolled view can cut a row at both ends: a view of 300
    // with rows of 40 gives 7 + 2 = 9.
    const int count = static_cast<int>(Child("View")->Size().y / pattern.Size().y) + 2;
    for (int i = 0; i < count; ++i) {
        rows.push_back({&pattern.Clone(*m_list)});
        rows.back().node->Get<Button>()->onClick.Add(this, [this, i] { Select(rows[i].number); });
    }
}

void LogConsole::LateUpdate() {
    ShowFilters();
    ShowRows();
}

void LogConsole::ShowFilters() {
    for (size_t kind = 0; kind < m_filters.size(); ++kind) {
        Label& label = *m_filters[kind]->GetNode().Child<Label>("Text");
        label.SetText(Concat(kindNames[kind], " [", history.counts[kind], "]"));
        label.color = m_filters[kind]->IsOn() ? Color::White() : grey;
    }
}

void LogConsole::ShowRows() {
    std::vector<const LogHistory::LogData*> listed;
    for (const LogHistory::LogData& entry : history.entries)
        if (m_filters[entry.type]->IsOn())
            listed.push_back(&entry);

    const float rowHeight = rows.front().node->Size().y;
    m_list->SetHeight(rowHeight * listed.size());
    // Scrolled by 100 with rows of 40, this gives 2, the first entry still partly in view. The max
    // holds it at 0 when the list is pulled past its top.
    const size_t first = static_cast<size_t>(std::max(0.f, m_list->Position().y / rowHeight));
    for (size_t index = first; index < first + rows.size(); ++index) {
        // With 9 rows and first at 2, entries 2 to 8 use rows 2 to 8, and entries 9 and 10 use
        // rows 0 and 1.
        Row& row = rows[index % rows.size()]; // so that a row keeps its entry, and its layout, while it is in view
        row.node->SetActive(index < listed.size());
        if (index >= listed.size())
            continue;
        const LogHistory::LogData& entry = *listed[index];
        row.node->SetY(-rowHeight * index);
        row.node->Child("Mark")->SetActive(entry.number == selected);
        if (std::exchange(row.number, entry.number) == entry.number)
            continue;
        Label& label = *row.node->Child<Label>("Text");
        label.SetText(Concat("[", kindNames[entry.type], "] [", entry.time, "] ", Split(entry.message, '\n').front()));
        label.color = kindColors[entry.type];
    }
}

void LogConsole::Select(int64_t number) {
    selected = number;
    // Numbers start at 0, so -1 finds nothing and empties the text, as does the number of an entry
    // that has been dropped.
    const auto entry = std::ranges::find(history.entries, number, &LogHistory::LogData::number);
    m_detail->SetText(entry == history.entries.end() ? "" : Concat(entry->message, "\r\n\r\n", entry->stackTrace));
}

} // namespace vistrel

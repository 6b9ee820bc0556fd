#pragma once

#include "engine/base/Log.h"
#include "engine/scene/Node.h"

#include <array>
#include <deque>

namespace vistrel {

class Label;
class Toggle;

// The latest entries of the log, and how many of each kind there have been.
struct LogHistory {
    enum Kind { Info, Warning, Error, Fatal, kindCount };
    static constexpr size_t mostEntries = 2000;

    struct LogData {
        int64_t number; // counts up for as long as the game runs
        Kind type;
        std::string time;
        std::string message;
        std::string stackTrace;
    };

    void Add(const LogEntry& entry);
    void Clear();
    // Red after an error, yellow after a warning.
    Color AlarmColor() const;

    std::deque<LogData> entries;
    std::array<int, kindCount> counts{};
    int64_t nextNumber = 0;
};

// The overlay's page that lists the log. It has only as many rows as are in view.
class LogConsole : public Component {
public:
    explicit LogConsole(LogHistory& history) : history(history) {}

    void Wake() override;
    void LateUpdate() override;

private:
    struct Row {
        Node* node;
        int64_t number = -1; // of the entry that it shows
    };

    void ShowFilters();
    void ShowRows();
    void Select(int64_t number);

    LogHistory& history;
    std::array<Toggle*, LogHistory::kindCount> m_filters{};
    Node* m_list = nullptr;
    Label* m_detail = nullptr;
    std::vector<Row> rows;
    int64_t selected = -1;
};

} // namespace vistrel

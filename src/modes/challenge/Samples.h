#pragma once

#include "core/config/ConfigurationManager.h"
#include "shell/windows/WindowData.h"

namespace vistrel::challenge {

// The sample context of a window that takes no record but lives on the tables, which a game that has not been started
// has yet to read.
inline WindowContext SampleWithTables() {
    if (ConfigurationManager& tables = ConfigurationManager::I(); tables.pvpLevelSet.empty())
        tables.ReadConfig();
    return {};
}

} // namespace vistrel::challenge

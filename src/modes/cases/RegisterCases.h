#pragma once

namespace vistrel::cases {

// The detective cases: their panel in the menu, their screens, their content check and their words for scripts.
void RegisterCases();
// Teaches scripts `level cases RESOURCE`, `solve`, `answer`, `miss`, and the values "cases.passed" and "cases.hearts".
void RegisterCaseCommands();

} // namespace vistrel::cases

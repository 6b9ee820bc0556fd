#pragma once

namespace vistrel::museum {

// Adds the windows of both staff systems, and these values for scripts:
//
//     staff.recruits          how many draws have been made
//     staff.level:ID          a member's level in the first system; it can be set
//     staff.supervisor:FLOOR  the id of that floor's supervisor, or 0
//     staff.state:ID          in the second system: 0 idle, 1 working, 2 resting, 3 here for good
void RegisterStaff();

} // namespace vistrel::museum

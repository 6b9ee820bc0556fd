#pragma once

namespace vistrel {

// Pays the video of the seven-day check-in.
void CheckInByVideo();

} // namespace vistrel

#pragma once

namespace vistrel {

// The reward of a museum task for which a video was asked last, a second time. Once, also after a restart.
void DoubleMuseumTaskByVideo();

} // namespace vistrel

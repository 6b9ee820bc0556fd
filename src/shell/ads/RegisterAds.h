#pragma once

namespace vistrel {

void RegisterAds();

} // namespace vistrel

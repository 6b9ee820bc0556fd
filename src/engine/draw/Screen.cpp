#include "engine/draw/Screen.h"

namespace vistrel {

template class Single<Screen>;

} // namespace vistrel

#pragma once

namespace vistrel {

// Moves what the inventory record still holds in its older form to where it is kept now. A fresh record holds a
// magnifier and a timer, so this is also how a new player comes by them.
struct TransitionHelper {
    static void Transition();
};

} // namespace vistrel

#pragma once

namespace vistrel {

// Lets templates name the components of the menu and of its lists.
void RegisterMenuComponents();

} // namespace vistrel

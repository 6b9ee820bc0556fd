#pragma once

namespace vistrel::museum {

// Adds the widgets and windows of the events. Scripts learn the command `greet`, which waits
// until the visitor of the moment is in reach, follows it from floor to floor and taps it once, and these values:
//
//     museum.event        rich, star, thief, hobo, dog, gift or none; setting it begins that event, on the page
//     museum.rate         the factor on all income, in percent
void RegisterEvents();

} // namespace vistrel::museum

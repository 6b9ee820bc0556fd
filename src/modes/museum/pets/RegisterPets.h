#pragma once

namespace vistrel::museum {

// Adds the pets' windows and components, and teaches scripts these commands and values:
//
//     stroke N        rubs the pet on the stage to and fro, N strokes in one press
//     feed            drags the first food of the open food bag onto the pet
//     museum.option   the letter of ABTest_022; follow a change with `restart`
//     pets            how many pets the player has in the system that is in force
//     pet.mood:N      the mood of the pet with that index, or in the second system with that id
//     pet.level:ID    the level of a pet of the second system, 0 while it is locked
void RegisterPets();

} // namespace vistrel::museum

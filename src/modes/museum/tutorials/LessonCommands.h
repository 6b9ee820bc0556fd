#pragma once

namespace vistrel {
class Pilot;
}

namespace vistrel::museum {

// Teaches scripts these commands, which touch only what a lesson's hand shows, and a value:
//
//     follow N        waits for that lesson, and follows it to its end
//     obey            waits until the lesson that runs asks for something, and does that
//     museum.lesson   the lesson that runs, or 0; setting it starts one
void RegisterLessonCommands();

// Does what `obey` does. False when the lesson has ended instead.
bool ObeyLesson(Pilot& pilot);

} // namespace vistrel::museum

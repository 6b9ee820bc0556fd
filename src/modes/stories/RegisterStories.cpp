#include "modes/stories/RegisterStories.h"

#include "engine/scene/Templates.h"
#include "modes/stories/Detective2Rect.h"
#include "modes/stories/StoryCommands.h"

namespace vistrel::stories {

void RegisterStories() {
    StoryProgress::ClaimSaves();
    Templates::I().Register<Detective2Rect>("Detective2Rect");
    RegisterStoryCommands();
}

} // namespace vistrel::stories

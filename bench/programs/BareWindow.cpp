// Opens a window and shows empty frames. It stops itself after the first, and again after some more.
#include "Stages.h"

#include <initializer_list>

int main() {
    SDL_Window* window = nullptr;
    SDL_Renderer* renderer = nullptr;
    if (SDL_CreateWindowAndRenderer(540, 960, SDL_WINDOW_OPENGL, &window, &renderer) != 0)
        return 1;
    for (const int frames : {1, 10})
        RunStage(frames, [&] {
            SDL_RenderClear(renderer);
            SDL_RenderPresent(renderer);
        });
}

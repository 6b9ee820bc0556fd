// Opens a window, shows one empty frame and leaves without tidying up.
#include <SDL.h>
#include <cstdlib>

int main() {
    SDL_Window* window = nullptr;
    SDL_Renderer* renderer = nullptr;
    if (SDL_CreateWindowAndRenderer(540, 960, SDL_WINDOW_OPENGL, &window, &renderer) != 0)
        return 1;
    SDL_RenderClear(renderer);
    SDL_RenderPresent(renderer);
    std::_Exit(0);
}

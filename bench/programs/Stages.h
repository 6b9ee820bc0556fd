#pragma once

#include <SDL.h>
#include <SDL_opengl.h>
#include <csignal>

// As a real window would have it. Off the screen the rasteriser hoards frames instead of drawing them.
inline void FinishFrame() {
    reinterpret_cast<decltype(&glFinish)>(SDL_GL_GetProcAddress("glFinish"))();
}

template <class Frame> void RunFrames(int frames, Frame frame) {
    for (int i = 0; i < frames; ++i) {
        frame();
        FinishFrame();
    }
}

// Runs the frames of one stage of the start-up benchmark, and stops the process for it to be measured.
template <class Frame> void RunStage(int frames, Frame frame) {
    RunFrames(frames, frame);
    std::raise(SIGSTOP);
}

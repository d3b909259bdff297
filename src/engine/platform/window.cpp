#include "engine/platform/window.h"

#include <SDL.h>

#include "engine/app/loop.h"
#include "engine/app/program.h"
#include "engine/time/clock.h"

Event<> Window::OnResized;
Event<const SDL_Event&> Window::OnSystemEvent;

namespace {

SDL_Window* window = nullptr;
int width = 0, height = 0;  // of the open window
int interval = -1;          // pictures of the screen from one present to the next

void Open() {
    const Options& options = Program::GetOptions();
    if (options.headless) return;
    auto check = [](bool good) {
        if (!good) throw StartError(std::string("no window can be opened (") + SDL_GetError() + "); --headless runs without one");
    };
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "0");
    check(SDL_InitSubSystem(SDL_INIT_VIDEO) == 0);
    // Where there is no screen, drivers step in whose windows nobody sees.
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    if (!std::getenv("SDL_VIDEODRIVER") && (driver == "offscreen" || driver == "dummy" || driver == "evdev"))
        throw StartError("there is no screen for a window; --headless runs without one");
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
    window = SDL_CreateWindow("Skarvolt", SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, options.width, options.height,
                              SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE);
    check(window && SDL_GL_CreateContext(window));
    SDL_GL_GetDrawableSize(window, &width, &height);
}

void Resize() {
    int nextWidth = 0, nextHeight = 0;
    SDL_GL_GetDrawableSize(window, &nextWidth, &nextHeight);
    if (nextWidth <= 0 || nextHeight <= 0 || (nextWidth == width && nextHeight == height)) return;
    width = nextWidth, height = nextHeight;
    Window::OnResized();
}

void Handle(const SDL_WindowEvent& event) {
    switch (event.event) {
        case SDL_WINDOWEVENT_SIZE_CHANGED: return Resize();
        case SDL_WINDOWEVENT_FOCUS_GAINED: return Loop::OnFocus(true);
        case SDL_WINDOWEVENT_FOCUS_LOST: return Loop::OnFocus(false);
        case SDL_WINDOWEVENT_MINIMIZED: return Loop::OnPause(true);
        case SDL_WINDOWEVENT_RESTORED: return Loop::OnPause(false);
        default: return;
    }
}

void ReadEvents() {
    if (!window) return;
    for (SDL_Event event; SDL_PollEvent(&event);) {
        if (event.type == SDL_QUIT) Loop::Quit();
        if (event.type == SDL_APP_LOWMEMORY) Loop::OnLowMemory();
        if (event.type == SDL_WINDOWEVENT) Handle(event.window);
        Window::OnSystemEvent(event);
    }
}

const AtStart open(StartMoment::BeforeFirstScene, Open, -1000);
const Loop::Part events(Phase::Input, ReadEvents, -1000);

}  // namespace

bool Window::IsOpen() { return window; }
int Window::Width() { return window ? width : Program::GetOptions().width; }
int Window::Height() { return window ? height : Program::GetOptions().height; }

void Window::Present(int frames) {
    if (!window) return;
    // A frame rate of its own, or none at all, does not wait for the screen.
    int wanted = Clocks::DrivenByHand() || Time::TargetFrameRate() > 0 ? 0 : frames;
    if (std::exchange(interval, wanted) != wanted) SDL_GL_SetSwapInterval(wanted);
    SDL_GL_SwapWindow(window);
}

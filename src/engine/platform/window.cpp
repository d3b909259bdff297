#include "engine/platform/window.h"

#include <SDL.h>
#include <dlfcn.h>

#include "engine/app/loop.h"
#include "engine/app/program.h"
#include "engine/storage/preferences.h"
#include "engine/time/clock.h"

Event<> Window::OnResized;
Event<const SDL_Event&> Window::OnSystemEvent;

namespace {

SDL_Window* window = nullptr;
int width = 0, height = 0;  // of the open window
int interval = -1;          // pictures of the screen from one present to the next
bool waitsForScreen = true;
bool playsOnWhenLeft = false;

constexpr std::string_view kFillsScreen = "window.fillsScreen";  // in the preferences
constexpr int kUsualRate = 60;

int ScreenRate() {
    SDL_DisplayMode mode;
    const bool known = SDL_GetCurrentDisplayMode(SDL_GetWindowDisplayIndex(window), &mode) == 0 && mode.refresh_rate > 0;
    return known ? mode.refresh_rate : kUsualRate;
}
int screenRate = kUsualRate;

// While one exists, an error of the X server is left to SDL, which tells of it. Xlib's own answer would end the program.
class PatienceWithX {
public:
    PatienceWithX() : library(dlopen("libX11.so.6", RTLD_NOW | RTLD_NOLOAD)) {
        if (library) setHandler = reinterpret_cast<SetHandler>(dlsym(library, "XSetErrorHandler"));
        if (setHandler) before = setHandler([](void*, void*) { return 0; });
    }
    ~PatienceWithX() {
        if (setHandler) setHandler(before);
        if (library) dlclose(library);
    }
    PatienceWithX(const PatienceWithX&) = delete;

private:
    using Handler = int (*)(void* display, void* error);
    using SetHandler = Handler (*)(Handler);
    void* library;  // none on other systems of windows
    SetHandler setHandler = nullptr;
    Handler before = nullptr;
};

void Open() {
    const Options& options = Program::GetOptions();
    if (options.headless) return;
    auto check = [](bool good) {
        if (!good) throw StartError(std::string("no window can be opened (") + SDL_GetError() + "); --headless runs without one");
    };
    SDL_SetHint(SDL_HINT_APP_NAME, "Skarvolt");  // in the desktop's mixer, and where it lists who keeps the screen awake
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "0");
    check(SDL_InitSubSystem(SDL_INIT_VIDEO) == 0);
    // Where there is no screen, drivers step in whose windows nobody sees.
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    if (!std::getenv("SDL_VIDEODRIVER") && (driver == "offscreen" || driver == "dummy" || driver == "evdev"))
        throw StartError("there is no screen for a window; --headless runs without one");
    const PatienceWithX patience;
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
    window = SDL_CreateWindow("Skarvolt", SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, options.width, options.height,
                              SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI |
                                  (Window::FillsScreen() ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0));
    check(window);
    if (!SDL_GL_CreateContext(window))
        throw StartError(std::string("the graphics driver does not offer OpenGL 3.3, which the game needs (") + SDL_GetError() + ")");
    SDL_GL_GetDrawableSize(window, &width, &height);
    screenRate = ScreenRate();
    // A game that is left keeps no screen awake, and no session unlocked.
    Loop::OnFocus += [](bool focused) { focused ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver(); };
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
        case SDL_WINDOWEVENT_DISPLAY_CHANGED: return void(screenRate = ScreenRate());
        case SDL_WINDOWEVENT_FOCUS_GAINED: return Loop::OnFocus(true);
        case SDL_WINDOWEVENT_FOCUS_LOST: return playsOnWhenLeft ? void() : Loop::OnFocus(false);
        case SDL_WINDOWEVENT_MINIMIZED: return playsOnWhenLeft ? void() : Loop::OnPause(true);
        case SDL_WINDOWEVENT_RESTORED: return Loop::OnPause(false);
        default: return;
    }
}

bool AsksForWholeScreen(const SDL_Keysym& key) { return key.sym == SDLK_F11 || (key.sym == SDLK_RETURN && (key.mod & KMOD_ALT)); }

void ReadEvents() {
    if (!window) return;
    for (SDL_Event event; SDL_PollEvent(&event);) {
        if (event.type == SDL_QUIT) Loop::Quit();
        if (event.type == SDL_APP_LOWMEMORY) Loop::OnLowMemory();
        if (event.type == SDL_WINDOWEVENT) Handle(event.window);
        if (event.type != SDL_KEYDOWN || !AsksForWholeScreen(event.key.keysym)) Window::OnSystemEvent(event);
        else if (!event.key.repeat) Window::SetFillsScreen(!Window::FillsScreen());
    }
}

const AtStart open(StartMoment::BeforeFirstScene, Open, -1000);
const Loop::Part events(Phase::Input, ReadEvents, -1000);

}  // namespace

bool Window::IsOpen() { return window; }
bool Window::IsSeen() {
    // Of a window that is maximised too, SDL forgets that it is minimised, but not that it is hidden.
    constexpr Uint32 kAway = SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN;
    return window && (playsOnWhenLeft || !(SDL_GetWindowFlags(window) & kAway));
}
int Window::Width() { return window ? width : Program::GetOptions().width; }
int Window::Height() { return window ? height : Program::GetOptions().height; }

Vector2 Window::ToPixels(Vector2 point) {
    int units = 0;
    if (window) SDL_GetWindowSize(window, &units, nullptr);
    return units > 0 ? point * (static_cast<float>(width) / static_cast<float>(units)) : point;
}

bool Window::FillsScreen() { return Preferences::GetInt(kFillsScreen) != 0; }
void Window::SetFillsScreen(bool on) {
    Preferences::SetInt(kFillsScreen, on);
    if (window) SDL_SetWindowFullscreen(window, on ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
}

int Window::PicturesPerFrame(int screenRate, int targetRate) {
    return targetRate > 0 ? std::max(1, (2 * screenRate + targetRate - 1) / (2 * targetRate)) : 1;
}

void Window::PlayOnWhenLeft() { playsOnWhenLeft = true; }
void Window::SetWaitsForScreen(bool on) { waitsForScreen = on; }

double Window::MostFramesPerSecond() {
    const int target = Time::TargetFrameRate();
    if (!waitsForScreen) return target > 0 ? target : std::numeric_limits<double>::infinity();
    if (!window) return target > 0 ? target : kUsualRate;
    constexpr double kAhead = 1.05;  // so that this limit never makes a frame miss its picture
    return kAhead * screenRate / PicturesPerFrame(screenRate, target);
}

void Window::Present(int frames) {
    if (!window) return;
    const int wanted = Clocks::DrivenByHand() || !waitsForScreen ? 0 : frames * PicturesPerFrame(screenRate, Time::TargetFrameRate());
    if (std::exchange(interval, wanted) != wanted) SDL_GL_SetSwapInterval(wanted);
    SDL_GL_SwapWindow(window);
}

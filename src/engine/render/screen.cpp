#include "engine/render/screen.h"

#include "engine/app/loop.h"
#include "engine/app/program.h"
#include "engine/platform/window.h"
#include "engine/render/gl.h"
#include "engine/render/quality.h"
#include "engine/time/clock.h"

namespace {

bool reading = false;  // somebody wants the frame although there is no window
bool watched = false;  // the same for all frames
bool covered = false;
int drawnFrame = -1;
int interval = 1;
Vector2 surface;

Ref<RenderTarget>& Shown() {
    static auto& target = *new Ref<RenderTarget>;
    return target;
}

void Present() {
    if (!Screen::IsDrawn()) return;
    drawnFrame = Time::Frame();
    if (!Window::IsOpen()) return;
    RenderTarget& target = Screen::Target();
    gl.BindFramebuffer(GL_READ_FRAMEBUFFER, target.Framebuffer());
    gl.BindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    gl.Disable(GL_SCISSOR_TEST);
    gl.BlitFramebuffer(0, 0, target.Width(), target.Height(), 0, 0, Window::Width(), Window::Height(), GL_COLOR_BUFFER_BIT,
                       GL_NEAREST);
    Window::Present(interval);
}

void WritePicture() {
    const std::string& file = Program::GetOptions().picture;
    if (file.empty()) return;
    try {
        if (Screen::Read().Save(file)) return;
    } catch (const std::exception& error) {
        throw StartError("the picture " + file + " cannot be made: " + error.what());
    }
    throw StartError("the picture " + file + " cannot be written");
}

void BeginScreen() {
    if (!Window::IsOpen()) return;
    NeedGl();
    if (DrawsInSoftware()) Quality::SetLevel(0);
}
const AtStart beginScreen(StartMoment::BeforeFirstScene, BeginScreen, -999);
const Loop::Part present(Phase::Picture, Present, 1000);
// Before the others hear of the end: some take their screens away then.
const AtStart picture(StartMoment::ResetStatics, [] { Loop::OnQuit += &WritePicture; }, -1000);

}  // namespace

bool Screen::IsWatched() { return watched || Window::IsSeen(); }
void Screen::SetWatched(bool on) { watched = on; }
bool Screen::IsCovered() { return covered; }
void Screen::SetCovered(bool on) { covered = on; }
bool Screen::IsDrawn() { return reading || (IsWatched() && Time::Frame() % interval == 0); }
int Screen::Interval() { return interval; }
void Screen::SetInterval(int frames) { interval = std::max(1, frames); }

RenderTarget& Screen::Target() {
    Ref<RenderTarget>& shown = Shown();
    if (!shown) shown = New<RenderTarget>(Window::Width(), Window::Height());
    shown->Resize(Window::Width(), Window::Height());
    return *shown;
}

void Screen::SetSurface(int width, int height) { surface = {static_cast<float>(width), static_cast<float>(height)}; }
float Screen::SurfaceShare() {
    if (surface.x <= 0 || surface.y <= 0) return 1;
    return std::min({1.f, surface.x / static_cast<float>(Window::Width()), surface.y / static_cast<float>(Window::Height())});
}

Image Screen::Read() {
    if (drawnFrame != Time::Frame()) {
        reading = true;
        Loop::DrawPicture();
        reading = false;
    }
    return Target().Read();
}

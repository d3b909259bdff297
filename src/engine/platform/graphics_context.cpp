#include "engine/platform/graphics_context.h"

#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <SDL.h>

#include "engine/app/program.h"
#include "engine/platform/window.h"

namespace {

bool inMemory = false;

EGLDisplay OpenDisplay() {
    auto open = reinterpret_cast<PFNEGLGETPLATFORMDISPLAYEXTPROC>(eglGetProcAddress("eglGetPlatformDisplayEXT"));
    EGLDisplay display = open ? open(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr) : EGL_NO_DISPLAY;
    if (display != EGL_NO_DISPLAY && eglInitialize(display, nullptr, nullptr)) return display;
    display = eglGetDisplay(EGL_DEFAULT_DISPLAY);
    if (display != EGL_NO_DISPLAY && eglInitialize(display, nullptr, nullptr)) return display;
    throw StartError("there is no graphics driver for a picture in memory");
}

// Pictures are drawn into targets of our own; the surface is only there for drivers that insist on one.
void OpenInMemory() {
    EGLDisplay display = OpenDisplay();
    const EGLint wanted[] = {EGL_SURFACE_TYPE, EGL_PBUFFER_BIT, EGL_RENDERABLE_TYPE, EGL_OPENGL_BIT, EGL_NONE};
    EGLConfig config = nullptr;
    EGLint count = 0;
    eglBindAPI(EGL_OPENGL_API);
    if (!eglChooseConfig(display, wanted, &config, 1, &count) || count == 0)
        throw StartError("the graphics driver has no format for a picture in memory");
    const EGLint version[] = {EGL_CONTEXT_MAJOR_VERSION, 3, EGL_CONTEXT_MINOR_VERSION, 3,
                              EGL_CONTEXT_OPENGL_PROFILE_MASK, EGL_CONTEXT_OPENGL_CORE_PROFILE_BIT, EGL_NONE};
    EGLContext context = eglCreateContext(display, config, EGL_NO_CONTEXT, version);
    const EGLint size[] = {EGL_WIDTH, 16, EGL_HEIGHT, 16, EGL_NONE};
    EGLSurface surface = eglCreatePbufferSurface(display, config, size);
    if (context == EGL_NO_CONTEXT || !eglMakeCurrent(display, surface, surface, context))
        throw StartError("the graphics driver does not know OpenGL 3.3");
    inMemory = true;
}

}  // namespace

void GraphicsContext::Need() {
    if (!Exists()) OpenInMemory();
}
bool GraphicsContext::Exists() { return Window::IsOpen() || inMemory; }

void* GraphicsContext::Function(const char* name) {
    return Window::IsOpen() ? SDL_GL_GetProcAddress(name) : reinterpret_cast<void*>(eglGetProcAddress(name));
}

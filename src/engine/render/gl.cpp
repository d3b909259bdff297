#include "engine/render/gl.h"

#include "engine/app/program.h"
#include "engine/platform/graphics_context.h"

GlFunctions gl;

void NeedGl() {
    if (HasGl()) return;
    GraphicsContext::Need();
    GlFunctions found;
#define X(type, name)                                                                        \
    found.name = reinterpret_cast<PFNGL##type##PROC>(GraphicsContext::Function("gl" #name)); \
    if (!found.name) throw StartError("the graphics driver has no gl" #name);
    GL_FUNCTIONS(X)
#undef X
    gl = found;
    gl.PixelStorei(GL_UNPACK_ALIGNMENT, 1);
    gl.PixelStorei(GL_PACK_ALIGNMENT, 1);
    gl.Enable(GL_TEXTURE_CUBE_MAP_SEAMLESS);
    gl.FrontFace(GL_CW);
}

bool DrawsInSoftware() {
    static const bool software = [] {
        const auto* name = reinterpret_cast<const char*>(gl.GetString(GL_RENDERER));
        return name && (std::strstr(name, "llvmpipe") || std::strstr(name, "softpipe"));
    }();
    return software;
}

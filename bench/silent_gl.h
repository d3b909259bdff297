/*
 * Replaces the global table of OpenGL functions with stubs on construction and puts the saved
 * table back on destruction.
 */
#pragma once

#include "engine/render/gl.h"

// While it exists, OpenGL does nothing: only our own work is measured.
class SilentGl {
public:
    SilentGl() : before(gl) {
        GlFunctions nothing;
#define X(type, name) Silence(nothing.name);
        // Writes 1 for whatever is queried, so that a check of compile or link status reads
        // success.
        GL_FUNCTIONS(X)
#undef X
        nothing.GetShaderiv = nothing.GetProgramiv = [](GLuint, GLenum, GLint* good) { *good = 1; };
        nothing.CheckFramebufferStatus = [](GLenum) -> GLenum { return GL_FRAMEBUFFER_COMPLETE; };
        gl = nothing;
    }
    ~SilentGl() { gl = before; }

private:
    template <class Result, class... Arguments>
    static void Silence(Result (*&function)(Arguments...)) {
        function = [](Arguments...) -> Result { return Result(); };
    }
    GlFunctions before;
};

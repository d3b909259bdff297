#pragma once

#include "engine/render/gl.h"

// While it exists, OpenGL does nothing: only our own work is measured.
class SilentGl {
public:
    SilentGl() : before(gl) {
        GlFunctions nothing;
#define X(type, name) Silence(nothing.name);
        GL_FUNCTIONS(X)
#undef X
        nothing.GetShaderiv = nothing.GetProgramiv = [](GLuint, GLenum, GLint* good) { *good = 1; };
        // Names for what is made, or it would be made again in every picture.
        nothing.GenTextures = nothing.GenBuffers = nothing.GenFramebuffers = nothing.GenRenderbuffers = nothing.GenVertexArrays =
            [](GLsizei count, GLuint* names) {
                static GLuint last = 0;
                for (GLsizei i = 0; i < count; ++i) names[i] = ++last;
            };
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

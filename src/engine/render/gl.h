// The functions of OpenGL 3.3 as one table: `gl.BindTexture(...)`. Empty until a context exists; a measurement may fill it
// with functions that do nothing.
#pragma once

#include <GL/glcorearb.h>

#include "engine/standard.h"

#define GL_FUNCTIONS(X)                                                                                                        \
    X(ACTIVETEXTURE, ActiveTexture) X(ATTACHSHADER, AttachShader) X(BEGINQUERY, BeginQuery) X(ENDQUERY, EndQuery)              \
    X(GENQUERIES, GenQueries) X(DELETEQUERIES, DeleteQueries) X(GETQUERYOBJECTIV, GetQueryObjectiv)                            \
    X(GETQUERYOBJECTUI64V, GetQueryObjectui64v) X(BINDBUFFER, BindBuffer) X(BINDBUFFERBASE, BindBufferBase)                    \
    X(BINDFRAMEBUFFER, BindFramebuffer) X(BINDTEXTURE, BindTexture) X(BINDVERTEXARRAY, BindVertexArray)                        \
    X(BLENDFUNCSEPARATE, BlendFuncSeparate) X(BLITFRAMEBUFFER, BlitFramebuffer) X(BUFFERDATA, BufferData)                      \
    X(BUFFERSUBDATA, BufferSubData) X(CHECKFRAMEBUFFERSTATUS, CheckFramebufferStatus) X(CLEAR, Clear)                          \
    X(CLEARCOLOR, ClearColor) X(COLORMASK, ColorMask) X(COMPILESHADER, CompileShader) X(CREATEPROGRAM, CreateProgram)          \
    X(CREATESHADER, CreateShader) X(CULLFACE, CullFace) X(DELETEBUFFERS, DeleteBuffers)                                        \
    X(DELETEFRAMEBUFFERS, DeleteFramebuffers) X(DELETEPROGRAM, DeleteProgram) X(DELETESHADER, DeleteShader)                    \
    X(DELETETEXTURES, DeleteTextures) X(DELETEVERTEXARRAYS, DeleteVertexArrays) X(DEPTHFUNC, DepthFunc)                        \
    X(DEPTHMASK, DepthMask) X(DISABLE, Disable) X(DRAWARRAYSINSTANCED, DrawArraysInstanced) X(DRAWBUFFER, DrawBuffer)          \
    X(DRAWELEMENTSINSTANCED, DrawElementsInstanced) X(ENABLE, Enable) X(ENABLEVERTEXATTRIBARRAY, EnableVertexAttribArray)      \
    X(FINISH, Finish) X(FRAMEBUFFERTEXTURE2D, FramebufferTexture2D) X(FLUSH, Flush) X(FRONTFACE, FrontFace)                    \
    X(GENBUFFERS, GenBuffers) X(GENFRAMEBUFFERS, GenFramebuffers) X(GENTEXTURES, GenTextures)                                  \
    X(GENVERTEXARRAYS, GenVertexArrays) X(GENERATEMIPMAP, GenerateMipmap) X(GETERROR, GetError) X(GETINTEGERV, GetIntegerv)    \
    X(GETPROGRAMINFOLOG, GetProgramInfoLog) X(GETPROGRAMIV, GetProgramiv) X(GETSHADERINFOLOG, GetShaderInfoLog)                \
    X(GETSHADERIV, GetShaderiv) X(GETSTRING, GetString) X(GETUNIFORMBLOCKINDEX, GetUniformBlockIndex)                          \
    X(GETUNIFORMLOCATION, GetUniformLocation) X(LINKPROGRAM, LinkProgram) X(PIXELSTOREI, PixelStorei)                          \
    X(POLYGONOFFSET, PolygonOffset) X(READBUFFER, ReadBuffer) X(READPIXELS, ReadPixels)                                        \
    X(RENDERBUFFERSTORAGEMULTISAMPLE, RenderbufferStorageMultisample) X(GENRENDERBUFFERS, GenRenderbuffers)                    \
    X(BINDRENDERBUFFER, BindRenderbuffer) X(DELETERENDERBUFFERS, DeleteRenderbuffers)                                          \
    X(FRAMEBUFFERRENDERBUFFER, FramebufferRenderbuffer) X(SCISSOR, Scissor) X(SHADERSOURCE, ShaderSource)                      \
    X(STENCILFUNC, StencilFunc) X(STENCILMASK, StencilMask) X(STENCILOP, StencilOp) X(TEXBUFFER, TexBuffer)                    \
    X(TEXIMAGE2D, TexImage2D) X(TEXPARAMETERF, TexParameterf) X(TEXPARAMETERI, TexParameteri)                                  \
    X(TEXSUBIMAGE2D, TexSubImage2D) X(UNIFORM1F, Uniform1f) X(UNIFORM1I, Uniform1i) X(UNIFORM4FV, Uniform4fv)                  \
    X(UNIFORMBLOCKBINDING, UniformBlockBinding) X(UNIFORMMATRIX4FV, UniformMatrix4fv) X(USEPROGRAM, UseProgram)                \
    X(VERTEXATTRIBPOINTER, VertexAttribPointer) X(VERTEXATTRIB4F, VertexAttrib4f) X(VIEWPORT, Viewport)

struct GlFunctions {
#define X(type, name) PFNGL##type##PROC name = nullptr;
    GL_FUNCTIONS(X)
#undef X
};
extern GlFunctions gl;

// Makes sure that OpenGL can be called; without a window a context in memory begins here. Only what needs pixels calls it.
void NeedGl();
// Whether the processor does the graphics card's work: some things are then too dear.
bool DrawsInSoftware();
inline bool HasGl() { return gl.Clear != nullptr; }

// What lies in the graphics memory: how many of each, and bytes.
struct GraphicsMemory {
    static inline int64_t textures = 0, textureBytes = 0, meshes = 0, meshBytes = 0, programs = 0;
};

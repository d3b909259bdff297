#include "engine/render/detail/uniform_block.h"

#include "engine/render/gl.h"

void UniformBlock::Set(const void* data, size_t size) {
    if (!buffer) gl.GenBuffers(1, &buffer);
    gl.BindBuffer(GL_UNIFORM_BUFFER, buffer);
    gl.BufferData(GL_UNIFORM_BUFFER, static_cast<ptrdiff_t>(size), data, GL_STREAM_DRAW);
    gl.BindBufferBase(GL_UNIFORM_BUFFER, place, buffer);
}

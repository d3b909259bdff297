#include "engine/render/detail/instances.h"

#include "engine/render/gl.h"
#include "engine/render/shader.h"

void Instances::Add(const Matrix& world, uint32_t userValue, float fade, bool shaded, uint32_t renderingLayers) {
    const float* m = world.m;
    rows.insert(rows.end(), {{m[0], m[4], m[8], m[12]},
                             {m[1], m[5], m[9], m[13]},
                             {m[2], m[6], m[10], m[14]},
                             {std::bit_cast<float>(userValue), fade, shaded ? 1.f : 0.f, static_cast<float>(renderingLayers & 0xffffff)}});
}

void Instances::Bind() {
    const bool isNew = !buffer;
    if (isNew) {
        gl.GenBuffers(1, &buffer);
        gl.GenTextures(1, &texture);
    }
    gl.BindBuffer(GL_TEXTURE_BUFFER, buffer);
    gl.BufferData(GL_TEXTURE_BUFFER, static_cast<ptrdiff_t>(rows.size() * sizeof(Vector4)), rows.data(), GL_STREAM_DRAW);
    gl.ActiveTexture(GL_TEXTURE0 + ShaderProgram::kFirstOwnUnit);
    gl.BindTexture(GL_TEXTURE_BUFFER, texture);
    if (isNew) gl.TexBuffer(GL_TEXTURE_BUFFER, GL_RGBA32F, buffer);
}

#include "engine/render/cube_texture.h"

#include "engine/render/gl.h"

Quaternion CubeTexture::FaceRotation(int face) {
    constexpr Vector3 kLooks[kFaces] = {{1, 0, 0}, {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}, {0, 0, 1}, {0, 0, -1}};
    const Vector3 look = kLooks[face];
    return Quaternion::LookRotation(look, look.y == 0 ? Vector3::Up() : Vector3{0, 0, -look.y});
}

const Ref<Texture>& CubeTexture::Empty() {
    static const auto& texture = *new Ref<Texture>(New<CubeTexture>(1));
    return texture;
}

CubeTexture::CubeTexture(int size) : Texture(size, size, PixelFormat::Rgba8, true) {}

// Texture takes off the memory of one face.
CubeTexture::~CubeTexture() {
    if (handle) GraphicsMemory::textureBytes -= Bytes() * (kFaces - 1);
}

void CubeTexture::Bind() {
    const unsigned own = Handle();
    gl.ActiveTexture(GL_TEXTURE0 + 15);  // so that what shaders are about to read stays in its place
    gl.BindTexture(GL_TEXTURE_CUBE_MAP, own);
}

unsigned CubeTexture::Handle() {
    if (handle) return handle;
    NeedGl();
    gl.GenTextures(1, &handle);
    ++GraphicsMemory::textures;
    GraphicsMemory::textureBytes += Bytes() * kFaces;
    gl.Enable(GL_TEXTURE_CUBE_MAP_SEAMLESS);
    for (int face = 0; face < kFaces; ++face) ClearFace(face);
    gl.TexParameteri(GL_TEXTURE_CUBE_MAP, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
    BuildMips();
    return handle;
}

void CubeTexture::ClearFace(int face) {
    Bind();
    const std::vector<uint8_t> clear(static_cast<size_t>(width) * width * 4);
    gl.TexImage2D(GL_TEXTURE_CUBE_MAP_POSITIVE_X + static_cast<unsigned>(face), 0, GL_RGBA8, width, width, 0, GL_RGBA,
                  GL_UNSIGNED_BYTE, clear.data());
}

void CubeTexture::SetFace(int face, RenderTarget& picture) {
    const unsigned from = picture.Framebuffer(), own = Handle();
    unsigned into = 0;
    gl.GenFramebuffers(1, &into);
    gl.BindFramebuffer(GL_FRAMEBUFFER, into);
    gl.FramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_CUBE_MAP_POSITIVE_X + static_cast<unsigned>(face),
                            own, 0);
    gl.BindFramebuffer(GL_READ_FRAMEBUFFER, from);
    // The rows of a face count from its top.
    gl.BlitFramebuffer(0, 0, picture.Width(), picture.Height(), 0, width, width, 0, GL_COLOR_BUFFER_BIT, GL_LINEAR);
    gl.BindFramebuffer(GL_FRAMEBUFFER, RenderTarget::Current() ? RenderTarget::Current()->Framebuffer() : 0);
    gl.DeleteFramebuffers(1, &into);
}

void CubeTexture::BuildMips() {
    Bind();
    gl.GenerateMipmap(GL_TEXTURE_CUBE_MAP);
}

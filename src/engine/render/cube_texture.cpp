#include "engine/render/cube_texture.h"

#include "engine/render/gl.h"
#include "engine/render/gpu_mesh.h"
#include "engine/render/material.h"

DESCRIBE(CubeTexture) {}

namespace {

// While it exists, one face of a cube is what is drawn into.
class FaceTarget {
public:
    FaceTarget(unsigned cube, int face, int mip) {
        gl.GenFramebuffers(1, &framebuffer);
        gl.BindFramebuffer(GL_FRAMEBUFFER, framebuffer);
        const unsigned side = GL_TEXTURE_CUBE_MAP_POSITIVE_X + static_cast<unsigned>(face);
        gl.FramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, side, cube, mip);
    }
    ~FaceTarget() {
        gl.DeleteFramebuffers(1, &framebuffer);
        if (RenderTarget* before = RenderTarget::Current()) before->Begin();
    }

private:
    unsigned framebuffer = 0;
};

}  // namespace

Quaternion CubeTexture::FaceRotation(int face) {
    constexpr Vector3 kLooks[kFaces] = {{1, 0, 0}, {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}, {0, 0, 1}, {0, 0, -1}};
    const Vector3 look = kLooks[face];
    return Quaternion::LookRotation(look, look.y == 0 ? Vector3::Up() : Vector3{0, 0, -look.y});
}

const Ref<Texture>& CubeTexture::Empty() {
    static const auto& texture = *new Ref<Texture>(New<CubeTexture>(1));
    return texture;
}

CubeTexture::CubeTexture(int size, PixelFormat format) : Texture(size, size, format, true) {}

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
    GraphicsMemory::textureBytes += Bytes();
    gl.Enable(GL_TEXTURE_CUBE_MAP_SEAMLESS);
    for (int face = 0; face < kFaces; ++face) ClearFace(face);
    gl.TexParameteri(GL_TEXTURE_CUBE_MAP, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
    BuildMips();
    return handle;
}

void CubeTexture::ClearFace(int face) {
    Bind();
    const std::vector<uint8_t> clear(static_cast<size_t>(width) * width * 4);
    gl.TexImage2D(GL_TEXTURE_CUBE_MAP_POSITIVE_X + static_cast<unsigned>(face), 0, InsideFormat(), width, width, 0, GL_RGBA,
                  GL_UNSIGNED_BYTE, clear.data());
}

void CubeTexture::SetFace(int face, RenderTarget& picture) {
    const unsigned from = picture.Framebuffer();
    const FaceTarget target(Handle(), face, 0);
    gl.BindFramebuffer(GL_READ_FRAMEBUFFER, from);
    // The rows of a face count from its top.
    gl.BlitFramebuffer(0, 0, picture.Width(), picture.Height(), 0, width, width, 0, GL_COLOR_BUFFER_BIT, GL_LINEAR);
}

void CubeTexture::DrawFace(int face, int mip, const Material& with) {
    const FaceTarget target(Handle(), face, mip);
    gl.Viewport(0, 0, std::max(width >> mip, 1), std::max(width >> mip, 1));
    const Shader::Pass& pass = with.GetShader()->Passes().front();
    with.Use(pass);
    pass.state.Use();
    GpuMesh::WholeTarget().Draw(0, 3);
}

void CubeTexture::BuildMips() {
    Bind();
    gl.GenerateMipmap(GL_TEXTURE_CUBE_MAP);
}

void CubeTexture::DrawWhenNeeded(FaceDrawer next) {
    drawer = std::move(next);
    nextFace = 0;
}

void CubeTexture::DrawNextFace() {
    if (IsPending()) drawer(*this, nextFace++);
}

void CubeTexture::Finish() {
    while (IsPending()) DrawNextFace();
}

void CubeTexture::Discard() {
    if (!drawer) return;
    FreeTexture();
    nextFace = 0;
}

#pragma once

#include "engine/render/texture.h"

class Material;

// What is seen from one place in all directions, with smaller copies for rough surfaces. Its faces look along +x, -x, +y, -y,
// +z and -z, and begin clear. A shader declares one with "@property texture _Name cube".
class CubeTexture : public Texture {
public:
    static constexpr int kFaces = 6;
    static Quaternion FaceRotation(int face);  // of a camera that sees it with 90 degrees
    static const Ref<Texture>& Empty();

    explicit CubeTexture(int size, PixelFormat format = PixelFormat::Rgba8);

    // What was drawn into before goes on after each of these.
    void SetFace(int face, RenderTarget& picture);
    void DrawFace(int face, int mip, const Material& with);  // its first pass, over the whole face
    void ClearFace(int face);
    void BuildMips();
    // The light that a texel stands for is x times its colour to the power of y.
    Vector4 DecodeValues() const { return {1, format == PixelFormat::Rgba8 ? 2.2f : 1, 0, 0}; }

    // Its faces are drawn only when a picture needs them, so never in a run without one.
    using FaceDrawer = std::function<void(CubeTexture& cube, int face)>;
    void DrawWhenNeeded(FaceDrawer next);
    void DrawAgain() { nextFace = 0; }  // because what its drawer reads has changed
    bool IsPending() const { return drawer && nextFace < kFaces; }
    void DrawNextFace();  // ahead of the need; neither of the two in the midst of a camera's picture
    void Finish();
    void Discard();       // one that can be drawn again returns its memory

    unsigned Handle() override;
    bool IsCube() const override { return true; }
    int64_t Bytes() const override { return Texture::Bytes() * kFaces; }
    ~CubeTexture() override { FreeTexture(); }

private:
    void Bind();

    FaceDrawer drawer;
    int nextFace = 0;
};

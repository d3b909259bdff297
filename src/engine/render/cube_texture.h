#pragma once

#include "engine/render/texture.h"

// What is seen from one place in all directions, with smaller copies for rough surfaces. Its faces look along +x, -x, +y, -y,
// +z and -z, and begin clear. A shader declares one with "@property texture _Name cube".
class CubeTexture : public Texture {
public:
    static constexpr int kFaces = 6;
    static Quaternion FaceRotation(int face);  // of a camera that sees it with 90 degrees
    static const Ref<Texture>& Empty();

    explicit CubeTexture(int size);

    // What was drawn into before goes on after each of these.
    void SetFace(int face, RenderTarget& picture);
    void ClearFace(int face);
    void BuildMips();
    int MipCount() const { return static_cast<int>(std::bit_width(static_cast<unsigned>(width))); }

    unsigned Handle() override;
    bool IsCube() const override { return true; }
    ~CubeTexture() override;

private:
    void Bind();
};

#include "engine/render/cube_capture.h"

#include "engine/render/camera.h"
#include "engine/render/detail/post.h"

Ref<CubeTexture> CubeCapture::MakeCube() const {
    const Ref<CubeTexture> cube = New<CubeTexture>(size, PixelFormat::Rg11B10F);
    cube->DrawWhenNeeded([*this](CubeTexture& into, int face) { DrawFace(into, face); });
    return cube;
}

void CubeCapture::DrawFace(CubeTexture& cube, int face) const {
    const Ref<Camera> camera = SceneObject::Make("Cube capture", nullptr, false)->Add<Camera>();
    camera->transform->SetPose(position, CubeTexture::FaceRotation(face));
    camera->kind = CameraKind::Reflection;
    camera->fieldOfView = 90;
    camera->near = near;
    camera->far = far;
    camera->cullingMask = cullingMask;
    camera->keepsLight = true;
    camera->drawsShadows = camera->usesReflectionProbes = false;

    const Ref<RenderTarget> picture = &Post::Kept(size, size, {.format = PixelFormat::Rg11B10F, .depth = false}, "face");
    camera->target = picture;
    camera->Render();
    DestroyNow(camera->object);
    cube.SetFace(face, *picture);
    if (face == CubeTexture::kFaces - 1) cube.BuildMips();
}

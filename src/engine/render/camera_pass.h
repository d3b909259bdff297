// What a part of the game adds to cameras' pictures, after the scene and before the effects over it:
//
//     static const CameraPass blur([](CameraPicture& picture) {
//         if (&picture.camera != Camera::Main().Get()) return;
//         RenderTarget& result = picture.Temporary(picture.Color().Width(), picture.Color().Height(), PixelFormat::Rgba16F);
//         Drawing::Blit(picture.Color(), result, *material);
//         picture.SetColor(result);
//     });
#pragma once

#include "engine/render/camera.h"
#include "engine/render/texture.h"

class DrawList;
class Material;
struct RenderView;

class CameraPicture {
public:
    CameraPicture(Camera& camera, const RenderView& view, DrawList& list, RenderTarget& scene)
        : camera(camera), view(view), list(list), scene(scene), color(&scene) {}
    Camera& camera;

    RenderTarget& Color() const { return *color; }
    void SetColor(RenderTarget& next) { color = &next; }  // what the picture is from here on
    // How far away things are: from now on shaders can ask with SceneDistance.
    Texture& Depth();
    // A target that belongs to this frame only; the name tells two of the same size apart.
    RenderTarget& Temporary(int width, int height, PixelFormat format, std::string_view name = {});
    // What the camera sees of these layers, with one material's pass in place of their own.
    void DrawObjects(RenderTarget& into, uint32_t layers, const Material& inPlaceOfAll, std::string_view pass);

private:
    const RenderView& view;
    DrawList& list;
    RenderTarget& scene;
    RenderTarget* color;
    Texture* depth = nullptr;
};

class CameraPass {
public:
    explicit CameraPass(std::function<void(CameraPicture&)> draw, int order = 0);
    ~CameraPass();
    CameraPass(const CameraPass&) = delete;

    static void DrawAll(CameraPicture& picture);

private:
    std::function<void(CameraPicture&)> draw;
    int order;
};

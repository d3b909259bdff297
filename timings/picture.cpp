/*
 * Times rendering one large static scene to a texture, first with the sun's shadows and then with
 * the shadow distance at zero. The shadowed time is the figure, and the other is printed beside
 * it. A count of drawn objects guards against timing an empty picture.
 */
#include "engine/assets/asset.h"
#include "engine/objects/scene.h"
#include "engine/render/camera.h"
#include "engine/render/quality.h"
#include "engine/render/renderer.h"
#include "engine/render/texture.h"
#include "measure.h"
#include "silent_gl.h"

namespace {

// 2,000 objects of 50 materials before the camera, with the sun's shadows.
MEASURE("draw") {
    const SilentGl silent;
    const Ref<Scene> scene = Scenes::Create("Draw");
    Clone(Assets::Load<SceneObject>("Daylight"));
    const Ref<Camera> camera = Clone(Assets::Load<SceneObject>("Camera"), {0, 0, -60}, {})->Get<Camera>();
    std::vector<Ref<Material>> materials;
    for (int i = 0; i < 50; ++i) materials.push_back(New<Material>("Lit"));
    const char* shapes[] = {"Box", "Sphere", "Cylinder"};
    for (int i = 0; i < 2000; ++i) {
        // A flat grid of 50 by 40 around the origin, with the camera 60 in front: object 1234 is
        // at x 9, y 4.
        const Vector3 place{static_cast<float>(i % 50 - 25), static_cast<float>(i / 50 - 20), 0};
        // Neighbours get different materials (0, 7, 14 and so on), and any 50 in a row use all 50,
        // as 7 and 50 share no factor.
        Clone(Assets::Load<SceneObject>(shapes[i % 3]), place, {})
            ->Get<Renderer>()
            ->SetSharedMaterials({materials[static_cast<size_t>(i * 7 % 50)]});
    }
    const Ref<RenderTarget> target = New<RenderTarget>(1280, 720);
    auto draw = [&] { return SecondsOf([&] { camera->Render(*target); }) * 1000; };
    const double all = draw();
    const int64_t drawn = DrawCounts::objects;
    Quality::Current().shadowDistance = 0;
    std::printf("draw-unshadowed: %.4g ms\n", draw());
    // The second round must have raised the count, or no object reached the drawing.
    if (DrawCounts::objects == drawn) std::printf("draw: nothing was seen\n");
    Scenes::Unload(scene);
    return {all, "ms"};
}

}  // namespace

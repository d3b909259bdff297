/*
 * Loads four roads in turn and times, for each, the copying of its scenery and the drawing of
 * pictures along it. Every road gets a scene of its own, made active before anything is cloned and
 * unloaded at the end of its turn, while one render target serves them all. The first picture and
 * the later ones go through the same helper, so their times can be compared. Only the load time
 * reaches the returned figure; the rest is printed.
 */
#include "engine/render/camera.h"
#include "engine/render/image.h"
#include "engine/render/quality.h"
#include "engine/render/texture.h"
#include "graphics/quality/resolved_graphics_settings.h"
#include "graphics/scenery/vista_applier.h"
#include "measure.h"
#include "roads/course/stretch.h"

namespace {

// Each road: until its first picture stands, and then its pictures in the plainest quality. The figure is the slowest load.
MEASURE("roads") {
    const int usualQuality = Quality::Level();
    Quality::SetLevel(0);
    const Ref<RenderTarget> target = New<RenderTarget>(1280, 720);
    double slowestLoad = 0;
    for (const char* name : {"GullwashLong0", "CinderLong0", "HollowpineLong0", "GlasswaterLong0"}) {
        const Ref<Scene> scene = Scenes::Create(name);
        Scenes::SetActive(scene);
        const Ref<Stretch> stretch = Assets::Load<Stretch>(name);
        const Ref<Camera> camera = Clone(Assets::Load<SceneObject>("Camera"))->Get<Camera>();
        VistaApplier::Apply(camera, {.detailDistance = 512, .vistaEnabled = true});
        auto drawAt = [&](float metres) {
            camera->transform->SetPose(stretch->OnLane(metres) + Vector3::Up() * 2, stretch->At(metres).Rotation());
            camera->Render(*target);
            target->Read();
        };
        const double made = ProcessorMsOf([&] { Clone(Assets::Load<SceneObject>(stretch->additiveScene)); });
        const double shown = ProcessorMsOf([&] { drawAt(0); });
        // Copying and first picture count together: 300 ms and 80 ms make a load of 380.
        slowestLoad = std::max(slowestLoad, made + shown);

        double all = 0, worst = 0, pictures = 0;
        int64_t mostTriangles = 0;
        // Starts at 0 again, now with the first picture already paid for. A length of 1000 gives
        // pictures at 0, 250, 500 and 750, so the mean divides by 4.
        for (float metres = 0; metres < stretch->length; metres += 250, ++pictures) {
            // The counter runs on from picture to picture, so only the difference belongs to this
            // one.
            const int64_t before = DrawCounts::triangles;
            const double ms = ProcessorMsOf([&] { drawAt(metres); });
            all += ms;
            worst = std::max(worst, ms);
            mostTriangles = std::max(mostTriangles, DrawCounts::triangles - before);
        }
        std::puts(Format("{0}: made in {1:0} ms, first picture {2:0} ms, then {3:0} ms, at worst {4:0} ms and {5} triangles",
                         name, made, shown, all / pictures, worst, mostTriangles)
                      .c_str());
        Scenes::Unload(scene);
    }
    VistaApplier::Apply(nullptr, {});
    Quality::SetLevel(usualQuality);
    return {slowestLoad, "ms"};
}

}  // namespace

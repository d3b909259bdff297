// A trial highway: what a step and a picture cost must not grow with the length of the road.
#include "engine/app/loop.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/render/texture.h"
#include "measure.h"
#include "silent_gl.h"
#include "vehicle/core/car_controller.h"

namespace {

// Lays a road along z, with a slab, two barriers and two trees every 4 units: 12,500 objects for
// 10 km and 50,000 for 40 km. The 50 obstacles, the five cars and the camera do not depend on the
// length and stay near the start, so only the amount of distant scenery differs.
void BuildHighway(int kilometres) {
    Scenes::SetActive(Scenes::Create("Highway"));
    auto block = [](Vector3 middle, Vector3 size) {
        const Ref<SceneObject> object = SceneObject::Make("Block");
        object->transform->SetPosition(middle);
        object->Add<BoxCollider>()->SetSize(size);
        return object;
    };
    for (float z = 0; z < static_cast<float>(kilometres) * 1000; z += 4) {
        block({0, -0.5f, z}, {30, 1, 4});
        for (const float side : {-1.f, 1.f}) {
            block({side * 15, 0.5f, z}, {0.5f, 1, 4});
            Clone(Assets::Load<SceneObject>("Fir"), {side * 25, 0, z}, {});
        }
    }
    for (int i = 0; i < 50; ++i) block({static_cast<float>(i % 3) * 3.5f, 0.75f, 30.f + static_cast<float>(i) * 12}, {1.8f, 1.5f, 4.4f})->Add<RigidBody>()->SetKinematic(true);
    for (int i = 0; i < 5; ++i) Clone(Assets::Load<SceneObject>("TrackCoupe"), {-5, 0, 10.f + static_cast<float>(i) * 8}, {})->SetActive(true);
    Clone(Assets::Load<SceneObject>("Daylight"));
    // A fixed view distance, so that a longer road does not put more of itself before the camera.
    Clone(Assets::Load<SceneObject>("Camera"), {0, 2, 0}, {})->Get<Camera>()->far = 600;
    for (int i = 0; i < 30; ++i) Loop::RunFrame();
}

// Builds a short and a long road in turn, times the same work on each and ends the scene before
// the next is made. A ratio near 1 means that the length does not matter; work that grew in step
// with the road would give about 4.
template <class Work>
Figure OnLongAndShort(Work work) {
    double seconds[2];
    for (const int i : {0, 1}) {
        BuildHighway(i == 0 ? 10 : 40);
        seconds[i] = SecondsOf(work);
        Scenes::EndAll();
        Loop::RunFrame();
    }
    return {seconds[1] * 1000, "ms on 40 km", seconds[1] / seconds[0], "the same on 10 km"};
}

}  // namespace

MEASURE("highway-frame") { return OnLongAndShort(Loop::RunFrame); }

MEASURE("highway-queries") {
    return OnLongAndShort([] {
        std::array<Ref<Collider>, 32> found;
        RayHit hit;
        // Fifty places, each with one box and four rays downwards, so the figure is for 50
        // overlaps and 200 rays together.
        for (float z = 0; z < 600; z += 12) {
            Physics::OverlapBox({0, 1, z}, {1, 2, 16}, {}, found);
            for (const float x : {-1.f, 0.f, 1.f, 2.f}) Physics::Raycast({{x, 3, z}, -Vector3::Up()}, hit, 6);
        }
    });
}

MEASURE("highway-find") {
    return OnLongAndShort([] { Scenes::FindAll<Torvex_CarController>(); });
}

MEASURE("highway-picture") {
    const SilentGl silent;
    const Ref<RenderTarget> target = New<RenderTarget>(1280, 720);
    // The main camera is looked up in each call, because each road brings its own.
    return OnLongAndShort([&] { Camera::Main()->Render(*target); });
}

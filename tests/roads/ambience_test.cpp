#include "engine/render/camera.h"
#include "engine/render/lens_flare.h"
#include "engine/render/texture.h"
#include "roads/ambience/scenery_parts.h"
#include "roads/ambience/sky.h"
#include "roads/ambience/vulture.h"
#include "support/engine_test.h"

TEST_F(EngineTest, TheSunsFlareStaysOnTheCamerasFarPlane) {
    const Ref<Camera> camera = Clone(Assets::Load<SceneObject>("Camera"), {5, 0, 0}, {})->Get<Camera>();
    camera->far = 1000;
    const Ref<SceneObject> sun = Clone(Assets::Load<SceneObject>("SunFlare"));
    sun->Get<SkarvoltSkyboxSunFlareAnchor>()->AimAt({0, 3, 4});
    RunFrames(2);
    EXPECT_LT(Distance(sun->transform->Position(), {5, 600, 800}), 0.05f);
    EXPECT_NEAR(sun->Get<LensFlare>()->occlusionOffset, 10, 0.01);
    EXPECT_NEAR(sun->Get<LensFlare>()->occlusionRadius, 34.9, 0.1);
    EXPECT_GE(sun->Get<LensFlare>()->maxAttenuationDistance, 1e6f);

    camera->layerDistances.fill(100);  // where nothing but the horizon is seen from afar
    camera->transform->LookAt(sun->transform->Position());
    camera->Render(*New<RenderTarget>(32, 32));
    EXPECT_TRUE(sun->Get<LensFlare>()->WasSeen());
}

TEST_F(EngineTest, AVultureCirclesNearWhereItStartedAndFlaps) {
    const Ref<Vulture> bird = Clone(Assets::Load<SceneObject>("Vulture"), {0, 30, 0}, {})->Get<Vulture>();
    float flown = 0, flapping = 0;
    for (int tick = 0; tick < 600; ++tick) {
        const Vector3 before = bird->transform->Position();
        RunSeconds(0.2);
        flown += Distance(before, bird->transform->Position());
        flapping += bird->anim->flap ? 0.2f : 0;
        ASSERT_LT(bird->transform->Position().Flat().Length(), 110);
        ASSERT_NEAR(bird->transform->Position().y, 35, 14);
    }
    EXPECT_GT(flown, 900);
    EXPECT_NEAR(flapping, 32, 10);
}

TEST_F(EngineTest, ATimerRunsUpToOneAndBeginsAgainAtNothing) {
    const Ref<Timer> timer = SceneObject::Make("Timer")->Add<Timer>();
    timer->timerMin = timer->timerMax = 4;
    List<float> told;
    timer->timerEvent += [&](float value) { told.push_back(value); };
    RunSeconds(4.1);
    EXPECT_NEAR(told[11] - told[10], 1 / 240.f, 1e-6);
    EXPECT_NEAR(told.IndexOf(0.f), 240, 1);
}

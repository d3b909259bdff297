/*
 * Drives a ParticleSystem through whole frames and looks at its live particles, its playing state
 * and a rendered picture. The fixture starts a system that emits 60 a second, and 12 frames yield
 * about 12, so a frame lasts 1/60 s. Lifetimes are fixed at 0.5 s, or 30 frames, which is what the
 * frame counts in the tests are built on.
 */
#include "engine/particles/particle_system.h"

#include "engine/render/camera.h"
#include "engine/render/texture.h"
#include "support/engine_test.h"

namespace {

class ParticleTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        system = SceneObject::Make("Smoke")->Add<ParticleSystem>();
        system->SetSharedMaterials({New<Material>("Particles")});
        system->rate = 60;
        system->lifetime = {0.5f, 0.5f};
        system->Play();
    }
    Ref<ParticleSystem> system;
};

TEST_F(ParticleTest, ThoseInTheAirLiveToTheirEndAfterAStop) {
    RunFrames(12);
    EXPECT_NEAR(static_cast<float>(system->Particles().size()), 12, 1);
    system->rateMultiplier = 2;
    RunFrames(10);
    EXPECT_NEAR(static_cast<float>(system->Particles().size()), 32, 1);
    // The youngest particles are born around frame 22 and live to about frame 52. The system must
    // therefore still play at frame 42 and be finished at frame 57.
    system->Stop();
    RunFrames(20);
    EXPECT_TRUE(system->IsPlaying());
    RunFrames(15);
    EXPECT_FALSE(system->IsPlaying());
}

TEST_F(ParticleTest, WithoutEmissionOnlyWhatIsAskedForBegins) {
    system->emits = false;
    RunFrames(5);
    EXPECT_EQ(system->Particles().size(), 0u);
    system->Emit(7);
    Particle own;
    own.position = {3, 0, 0};
    own.lifetime = 2;
    system->Emit(own);
    EXPECT_EQ(system->Particles().size(), 8u);
    // 40 frames are 0.67 s: the seven with the system's lifetime are gone, the one with its own 2
    // s is not.
    RunFrames(40);
    ASSERT_EQ(system->Particles().size(), 1u);
    EXPECT_EQ(system->Particles()[0].position, Vector3(3, 0, 0));
    EXPECT_TRUE(system->IsPlaying());
    system->maxParticles = 3;
    // One particle is still alive, so the limit of 3 leaves room for two of these ten.
    system->Emit(10);
    EXPECT_EQ(system->Particles().size(), 3u);
}

TEST_F(ParticleTest, AFastObjectLeavesATrailWithoutGaps) {
    system->rate = 0;
    system->rateOverDistance = 2;
    system->speed = {0, 0};
    for (int frame = 1; frame <= 5; ++frame) {
        // 2 units a frame at 2 particles a unit make 4 a frame, 20 in all. They lie 0.5 apart, the
        // first in the middle of its stretch at 0.25.
        system->transform->SetPosition({static_cast<float>(frame) * 2, 0, 0});
        RunFrames(1);
    }
    ASSERT_EQ(system->Particles().size(), 20u);
    for (size_t i = 0; i < 20; ++i) EXPECT_NEAR(system->Particles()[i].position.x, 0.25f + 0.5f * static_cast<float>(i), 0.01f);
}

TEST_F(ParticleTest, TheStartColourIsSeen) {
    Ref<Camera> camera = SceneObject::Make("Camera")->Add<Camera>();
    camera->transform->SetPosition({0, 0, -4});
    camera->clear = ClearMode::Color;
    camera->postEffects = false;
    Ref<RenderTarget> picture = New<RenderTarget>(64, 64);
    system->emits = false;
    system->size = {2, 2};
    system->speed = {0, 0};
    for (Color color : {Color{1, 0, 0, 1}, Color{0, 1, 0, 1}}) {
        system->Clear();
        system->SetStartColor(color);
        system->Emit(1);
        camera->Render(*picture);
        const Color seen = picture->Read().ColorAt(32, 32);
        EXPECT_NEAR(seen.r, color.r, 0.2f);  // the picture's own curve takes a little of the light
        EXPECT_NEAR(seen.g, color.g, 0.2f);
    }
    system->transform->SetPosition({50, 0, 0});  // what is in the air stays where it is
    RunFrames(1);
    camera->Render(*picture);
    EXPECT_GT(picture->Read().ColorAt(32, 32).g, 0.8f);
}

}  // namespace

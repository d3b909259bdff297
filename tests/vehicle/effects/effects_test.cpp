/*
 * Checks what a car leaves, throws and shows as it drives: tyre marks, slip smoke, exhaust flames,
 * sparks, debris, engine smoke, wheel blur and calipers. The chains of skid marks are tested bare,
 * without a car. The tyre tests drive a spawned car until the effect arises by itself, while the
 * CarEffectsTest ones take a floating car and write speed, revs and inputs into it by hand. In
 * those a part is added first and passed through Wake, and then the test changes the state, runs
 * frames and reads particle counts, colours or emission flags.
 */
#include "engine/particles/particle_system.h"
#include "engine/physics/collision.h"
#include "engine/render/light.h"
#include "engine/render/mesh_filter.h"
#include "vehicle/core/events.h"
#include "vehicle/damage_fx/damage/damage.h"
#include "vehicle/effects/caliper.h"
#include "vehicle/effects/exhaust.h"
#include "vehicle/effects/particles.h"
#include "vehicle/effects/skidmarks.h"
#include "vehicle/effects/wheel_blur.h"
#include "vehicle/effects/wheel_slip_particles.h"
#include "vehicle/floating_car.h"
#include "vehicle/test_car.h"

namespace {

// That can be seen.
int QuadsOf(const Component& marks) {
    // A quad has four vertices, so 8 visible colours make 2 quads. One mesh is read, so marks on
    // several grounds have to be counted child by child.
    const auto& colors = marks.GetInChildren<MeshFilter>()->SharedMesh()->Colors();
    return static_cast<int>(std::ranges::count_if(colors, [](Color color) { return color.a > 0; }) / 4);
}

using SkidmarksTest = EngineTest;

// AddSkidMark returns the number of the mark, which the caller hands back as last to extend the
// chain; -1 begins a new one. A quad joins two marks, so an unbroken chain of n marks shows n - 1
// quads.
TEST_F(SkidmarksTest, ChainsLieInARingThatForgetsTheOldest) {
    const Ref<Torvex_Skidmarks> marks = SceneObject::Make("Marks")->Add<Torvex_Skidmarks>();
    const auto add = [&](float z, int last, float intensity = 1.7f) {
        return marks->AddSkidMark({1, 0, z}, Vector3::Up(), intensity, 0.2f, last);
    };
    EXPECT_EQ(add(0, -1, -0.1f), -1);
    EXPECT_EQ(add(1, add(0, -1)), 1);
    EXPECT_EQ(add(1.15f, 1), 1) << "too near";
    // The marks at z = 0, 1 and 2 give two quads. The one at 12 is stored as well, but it is too
    // far from the mark before it to be joined to it.
    int last = add(12, add(2, 1));
    RunFrames(2);
    EXPECT_EQ(QuadsOf(*marks), 2) << "none across the jump";
    // Vertex 4 is the first one of mark 1, whose intensity of 1.7 has been limited to 1.
    EXPECT_EQ(marks->Get<MeshFilter>()->SharedMesh()->Colors()[4].a, 1);
    EXPECT_NEAR(marks->Get<MeshFilter>()->SharedMesh()->GetBounds().Size().x, 0.2f, 1e-4f);
    // These are 1987 further marks, more than the ring can show, so the count below proves that
    // old ones were overwritten.
    for (int z = 13; z < 2000; ++z) last = add(static_cast<float>(z), last);
    RunFrames(2);
    EXPECT_EQ(QuadsOf(*marks), 1022);
    marks->Clean();
    RunFrames(2);
    EXPECT_EQ(QuadsOf(*marks), 0);
}

using TyreEffectsTest = DriveTest;

TEST_F(TyreEffectsTest, WheelsOnDifferentGroundsEachLeaveTheirMarks) {
    Spawn("TrackCoupe");
    Torvex_SkidmarksManager& marks = *Torvex_SkidmarksManager::Instance();
    marks.CleanSkidmarks();
    int left = -1, right = -1;
    for (int step = 0; step < 10; ++step) {
        left = marks.AddSkidMark({-1, 0, static_cast<float>(step)}, Vector3::Up(), 1, 0.2f, left, 0);
        right = marks.AddSkidMark({1, 0, static_cast<float>(step)}, Vector3::Up(), 1, 0.2f, right, 1);
    }
    // The number in left belongs to ground 0. If ground 1 took it for one of its own, it would
    // show ten quads instead of nine.
    marks.AddSkidMark({1, 0, 10.5f}, Vector3::Up(), 1, 0.2f, left, 1);  // begins a new chain
    RunFrames(3);
    for (int ground : {0, 1}) EXPECT_EQ(QuadsOf(*marks.transform->Child(ground)), 9) << ground;
}

TEST_F(TyreEffectsTest, LockedWheelsSmokeAndLeaveMarks) {
    Spawn("TrackCoupe");
    SceneObject::Make("Particles", car->transform)->Add<Torvex_Particles>();
    Hold(0.4f);
    ASSERT_LT(Until([&] { return car->speed > 70; }), 30);
    const Ref<Torvex_WheelSlipParticles> smoke = car->RearAxle()->GetInChildren<Torvex_WheelSlipParticles>();
    EXPECT_FALSE(smoke->WheelParticles()->emits);
    Torvex_SkidmarksManager::Instance()->CleanSkidmarks();
    // The call with 99 has no expectation of its own; it just has to come through.
    Torvex_SkidmarksManager::Instance()->CleanSkidmarks(99);
    // The handbrake goes on before the throttle is released, so the car is still fast when its
    // rear wheels lock.
    driver->handbrakeInput = 1;
    Hold(0);
    RunSeconds(1);
    EXPECT_GT(smoke->contactPatchParticles->Particles().size(), 10u);
    EXPECT_GT(QuadsOf(*Torvex_SkidmarksManager::Instance()), 40);
}

class CarEffectsTest : public FloatingCarTest {
protected:
    // The car stands still, and its state is the test's.
    template <class T>
    Ref<T> Wake(const Ref<T>& part) {
        // The parts wake and run two frames with the controller on. After that it is switched off,
        // or it could overwrite the speed, revs and inputs that the tests set. Parts have to be
        // added before this call to wake together with the car.
        car->object->SetActive(true);
        RunFrames(2);
        car->SetEnabled(false);
        car->engineRunning = true;
        return part;
    }
    void SetUp() override {
        FloatingCarTest::SetUp();
        car = Make();
    }
};

TEST_F(CarEffectsTest, APipeSmokesWhileCreepingAndFlamesOnNitroAndBrieflyOnLiftingOff) {
    const Ref<Torvex_Exhaust> pipe = Wake(Clone(Assets::Load<SceneObject>("Tailpipe"), car->transform)->Get<Torvex_Exhaust>());
    // The limit for smoke lies between these two speeds: 25 still smokes, 26 does not.
    for (float kmh : {25.f, 26.f}) {
        car->speed = kmh;
        RunFrames();
        EXPECT_EQ(pipe->Get<ParticleSystem>()->emits, kmh == 25);
    }
    car->throttleInput_V = car->nosInput_V = 1;
    RunSeconds(0.3);
    EXPECT_FALSE(pipe->flame->Particles().empty());
    EXPECT_NEAR(pipe->flame->startColor.At(0).r, pipe->boostFlameColor.r, 1e-5f);

    pipe->flameOnCutOff = true;
    car->throttleInput_V = car->nosInput_V = 0;
    // With the throttle closed, 5600 is too high for a pop and 5200 is in range. The pop still
    // lasts 0.3 seconds after the change to 5200, and has ended 0.3 seconds later although the
    // revs stay the same.
    for (float rpm : {5600.f, 5200.f}) {
        car->engineRPM = rpm;
        RunSeconds(0.3);
        EXPECT_EQ(pipe->popping, rpm == 5200);
    }
    RunSeconds(0.3);
    EXPECT_FALSE(pipe->popping);
    EXPECT_FALSE(pipe->flame->emits);
}

TEST_F(CarEffectsTest, BlowsSparkAndFlashAndAScrapeGrows) {
    const Ref<Torvex_Particles> particles = Part<Torvex_Particles>(*car->object);
    particles->ResetToDefaults();
    particles->maximumContactSparkle = 1;
    Wake(particles);
    // The collisions point to this contact, so it has to outlive each of them.
    const ContactPoint touch;
    const auto at = [&](float speed) {
        return Collision{nullptr, nullptr, nullptr, car->object, {75000, 0, 0}, {speed, 0, 0}, {&touch, 1}};
    };
    const Ref<Light> flash = particles->GetInChildren<Light>();
    const Ref<ParticleSystem> sparks = flash->Get<ParticleSystem>(), scratch = particles->GetInChildren<ParticleSystem>();
    // A blow at 4.9 is too weak and one at 5 throws 60 sparks. The second blow at 5 leaves the
    // count at 60, because maximumContactSparkle allows one sparkle at a time and it is still in
    // use.
    for (float speed : {4.9f, 5.f, 5.f}) {
        particles->OnCollision(at(speed));
        EXPECT_EQ(sparks->Particles().size(), speed < 5 ? 0u : 60u);
    }
    EXPECT_EQ(flash->intensity, 4);
    // The rate of the scratch depends on how long the scrape goes on: 10 after 51 frames, 30 after
    // 250. Meanwhile the flash and its sparks run out, which the checks after the loop rely on.
    for (int frame = 0; frame < 250; ++frame) {
        particles->OnScrape(at(10));
        RunFrames();
        if (frame == 50) EXPECT_EQ(scratch->rate, 10);
    }
    EXPECT_EQ(scratch->rate, 30);
    EXPECT_FALSE(flash->IsEnabled());
    EXPECT_FALSE(sparks->IsPlaying()) << "free for the next blow";
    particles->OnScrape(at(0.7f));
    EXPECT_FALSE(scratch->emits);
}

TEST_F(TyreEffectsTest, ATyreBurstsOnceAndItsRimSparksAtSpeed) {
    Spawn("TrackCoupe");
    const auto particles = SceneObject::Make("Particles", car->transform)->Add<Torvex_Particles>();
    particles->ResetToDefaults();
    // The prefab has to be set before the first frames, in which the puff is made as the last
    // child.
    particles->blowoutBurstPrefab = Assets::Load<SceneObject>("BlowoutPuff");
    RunFrames(2);
    const Ref<ParticleSystem> puff = particles->transform->Children().back()->Get<ParticleSystem>();
    const Torvex_Particles::WheelParticles& front = particles->wheelParticles[0];
    EXPECT_TRUE(puff->Particles().empty());
    front.wheelCollider->Deflate();
    RunFrames(3);
    EXPECT_EQ(puff->Particles().size(), 14u);
    EXPECT_LT(Distance(puff->transform->Position(), front.wheelCollider->transform->Position()), 0.1f);
    EXPECT_FALSE(front.rimSparks->emits);

    // Now the car drives on its flat tyre until the rim sparks. That happens at about 250 rpm at
    // the wheel, and by then the puff is empty, so the burst was not repeated.
    Hold(0.5f);
    ASSERT_LT(Until([&] { return front.rimSparks->emits; }), 10);
    EXPECT_NEAR(front.wheelCollider->WheelCollider()->Rpm(), 250, 15);
    EXPECT_FALSE(particles->wheelParticles[1].rimSparks->emits);
    EXPECT_TRUE(puff->Particles().empty());
    particles->SetEnabled(false);
    EXPECT_FALSE(front.rimSparks->emits);
}

TEST_F(CarEffectsTest, OnlyItsOwnCarsWheelThrowsPieces) {
    const Ref<Torvex_Particles> particles = Part<Torvex_Particles>(*car->object);
    particles->detachDebrisPrefab = Assets::Load<SceneObject>("TornOffPieces");
    Wake(particles);
    // Both events name the same wheel, so the car is all that tells them apart. The other car
    // comes first, while the count must still be 0.
    for (const Ref<Torvex_CarController>& loser : {Make("Other"), car}) {
        Torvex_Events::OnTorvexWheelDetached(loser, car->AllWheelColliders()[0]);
        RunFrames(2);
        EXPECT_EQ(particles->GetInChildren<ParticleSystem>()->Particles().size(), loser == car ? 16u : 0u);
    }
}

TEST_F(CarEffectsTest, ADamagedEngineSmokes) {
    const Ref<Torvex_Damage> damage = Part<Torvex_Damage>(*car->object);
    damage->zoneHealth[0] = 70;
    const Ref<Torvex_Particles> particles = Part<Torvex_Particles>(*car->object);
    particles->enableDamageSmoke = true;
    Wake(particles);
    const Ref<ParticleSystem> smoke = car->transform->FindDeep("EngineSmoke")->Get<ParticleSystem>();
    EXPECT_GT(smoke->transform->Forward().y, 0.99f);
    EXPECT_FALSE(smoke->IsPlaying());
    // At a health of 70 there was no smoke. At 0 about 28 particles are in the air after a second,
    // and their colour is nearly black.
    damage->zoneHealth[0] = 0;
    RunSeconds(1);
    EXPECT_NEAR(static_cast<float>(smoke->Particles().size()), 28, 1);
    EXPECT_NEAR(smoke->startColor.At(0).r, 0.12f, 1e-5f);
}

TEST_F(TyreEffectsTest, DiscsBlurWithTheWheelsAndCalipersOnlySteer) {
    Spawn("TrackCoupe");
    const Ref<Torvex_WheelBlur> blur = SceneObject::Make("Blur", car->OtherAddonsManager()->transform)->Add<Torvex_WheelBlur>();
    const Ref<Torvex_WheelCollider> wheel = car->AllWheelColliders()[0];
    // Made inactive, so that the caliper knows its wheel before it wakes.
    const Ref<Torvex_Caliper> caliper = SceneObject::Make("Caliper", car->transform, false)->Add<Torvex_Caliper>();
    caliper->wheelCollider = wheel;
    caliper->object->SetActive(true);
    Hold(0.3f, 0, 0.5f);
    RunSeconds(3);
    // The steering angle is found on the parent, a pivot that turns with the wheel collider. The
    // caliper's own up axis stays upright, which it would not if it rolled with the wheel.
    EXPECT_NEAR(caliper->transform->Parent()->LocalAngles().y, wheel->WheelCollider()->steerAngle, 0.5f);
    EXPECT_GT(Dot(caliper->transform->Up(), car->transform->Up()), 0.99f);
    ASSERT_EQ(blur->Wheels().Count(), 4);
    const Ref<MeshRenderer> disc = blur->Wheels()[0].blurredWheel;
    // The blur grows with the speed of the wheel: 500 rpm gives 0.25.
    EXPECT_NEAR(disc->Values().Find("_BlurIntensity")->number.x, wheel->WheelCollider()->Rpm() / 2000, 0.01f);
    EXPECT_NEAR(Distance(disc->transform->Position(), wheel->wheelModel->Position()), 0.1f, 0.001f);
    blur->SetEnabled(false);
    EXPECT_EQ(disc->Values().Find("_BlurIntensity")->number.x, 0);
}

}  // namespace

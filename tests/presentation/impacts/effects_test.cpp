/*
 * Asks the impact effects system for bursts, scrapes, exhaust flames and pad vibration in a small
 * made-up scene, and checks what it shows or the reason for its refusal. Begin creates the camera,
 * the player and the system, so anything these must find on creation is set before it. Refusals
 * depend on distance, view, quality tier and budgets that recover with time, which is why frames
 * or seconds are run between calls. The system keeps part of its state in statics, and TearDown
 * resets them for the next test.
 */
#include "engine/app/loop.h"
#include "engine/particles/particle_system.h"
#include "engine/physics/collision.h"
#include "engine/render/camera.h"
#include "foundation/events/common.h"
#include "foundation/events/race_flow.h"
#include "presentation/impacts/impact_fx_system.h"
#include "support/engine_test.h"

namespace {

class ImpactFxTest : public EngineTest {
protected:
    using Type = ImpactFxType;
    using Reason = ImpactFxReject;
    // The camera stands at the origin and looks along z, so this point is near and in view.
    static constexpr Vector3 kAhead = {0, 0, 10};

    // The statics and the surface map are filled in before Ensure, so that the system has them
    // from the start. A higher tier allows more; 0 is the lowest.
    void Begin(int tier) {
        camera = SceneObject::Make("Camera")->Add<Camera>();
        ImpactFxSystem::Player = SceneObject::Make("Player")->transform;
        ImpactFxSystem::TierOverride = tier;
        settings->surfaceMap = New<CarImpactAudioProfile_SO>();
        fx = ImpactFxSystem::Ensure(settings, scene);
    }
    // The statics outlive the scene and would leak into the next test, so they are reset once the
    // base class has taken the scene down.
    void TearDown() override {
        EngineTest::TearDown();
        ImpactFxSystem::ResetStatics();
        ImpactHaptics::BackendOverride = {};
    }
    // Reason::None means that the burst was accepted, since a successful call also overwrites the
    // last reason.
    Reason Try(Type type, Vector3 point = kAhead, float countScale = 1) {
        fx->Burst(type, {.point = point}, countScale);
        return fx->LastReject;
    }
    // Point and normal are fixed, so two touches with the same surface count as the same blow even
    // if their intensity differs.
    static CarContactFx Touch(float intensity, ImpactSurface surface = ImpactSurface::Wall) {
        return {{.surface = surface, .point = kAhead, .normal = Vector3::Right()}, {}, {}, intensity, Color::White()};
    }
    // Without gravity the car stays where it was put while a test lets time pass.
    static Ref<RigidBody> Body(Vector3 position) {
        const Ref<SceneObject> object = SceneObject::Make("Car");
        object->layer = 20;
        object->transform->SetPosition(position);
        object->Add<BoxCollider>();
        const Ref<RigidBody> body = object->Add<RigidBody>();
        body->SetUsesGravity(false);
        return body;
    }

    Ref<ImpactFxSettings_SO> settings = New<ImpactFxSettings_SO>();
    Ref<Camera> camera;
    Ref<ImpactFxSystem> fx;
};

TEST_F(ImpactFxTest, OnlyWhatIsNearAndInViewIsShownWithinTheFramesParticles) {
    Begin(2);
    EXPECT_EQ(Try(Type::Sparks, {0, 0, 101}), Reason::Distance);
    EXPECT_EQ(Try(Type::Sparks, {0, 0, -5}), Reason::Frustum);
    // A point just behind the camera still counts as seen, unlike the one five metres back.
    EXPECT_EQ(Try(Type::Sparks, {0, 0, -1}, 10), Reason::None);
    EXPECT_EQ(fx->LiveParticles(Type::Sparks), 39);
    EXPECT_EQ(Try(Type::Sparks), Reason::None);
    // The second burst adds 25 particles to the 39. With 64 this frame's allowance is used up, so
    // not even a flash fits until the next frame.
    EXPECT_EQ(fx->LiveParticles(Type::Sparks), 64);
    EXPECT_EQ(Try(Type::Flash), Reason::EmitBudget);
    RunFrames();
    EXPECT_EQ(Try(Type::Flash), Reason::None);
}

TEST_F(ImpactFxTest, TheLowestTierHasFourBurstsAndNoSmoke) {
    Begin(0);
    EXPECT_EQ(Try(Type::Dust), Reason::Disabled);
    // The refused dust has used up nothing: four bursts still pass, and only the fifth meets the
    // limit, which lifts after a moment.
    for (int i = 0; i < 4; ++i) EXPECT_EQ(Try(Type::Flash), Reason::None);
    EXPECT_EQ(Try(Type::Flash), Reason::BurstBudget);
    RunSeconds(0.1);
    EXPECT_EQ(Try(Type::Flash), Reason::None);
}

TEST_F(ImpactFxTest, ALightBlowOnlySparksAndIsNotShownTwice) {
    Begin(4);
    EXPECT_TRUE(fx->CarBurst(Touch(0.11f, ImpactSurface::Car), Vector3::Forward(), true));
    EXPECT_EQ(fx->CurrentStats().bursts, 1);
    // The same blow is refused although it is far stronger this time; what counts is that it
    // follows too soon. After 0.2 s it is accepted and, being heavy, brings a flash and flakes as
    // well.
    EXPECT_FALSE(fx->CarBurst(Touch(1, ImpactSurface::Car), Vector3::Forward(), true));
    EXPECT_EQ(fx->LastReject, Reason::Duplicate);
    RunSeconds(0.2);
    EXPECT_TRUE(fx->CarBurst(Touch(1, ImpactSurface::Car), Vector3::Forward(), true));
    EXPECT_EQ(fx->LiveParticles(Type::Flash), 1);
    EXPECT_EQ(fx->LiveParticles(Type::Flakes), 6);
}

TEST_F(ImpactFxTest, DebrisBouncesOnTheGroundBelowTheBlow) {
    // Set before Begin, because the debris system is built from this prefab when the effects are
    // created.
    settings->debris.prefab = Assets::Load<SceneObject>("ImpactDebris");
    Begin(4);
    Try(Type::Debris);
    RunSeconds(0.8);
    const auto& pieces = fx->Particles().GetSystem(Type::Debris)->Particles();
    EXPECT_EQ(pieces.size(), 18u);
    // In 0.8 s a piece falling from rest would drop about 3.1 m, so this bound holds only if the
    // pieces are stopped.
    for (const Particle& piece : pieces) EXPECT_GT(piece.position.y, -0.46f);
}

TEST_F(ImpactFxTest, AScrapeStreamsWhileItIsUpdatedAndThenFreesItsSlot) {
    Begin(0);
    const ScrapeHandle first = fx->ScrapeBegin(ImpactFxSystem::Player, Touch(1));
    // The lowest tier has a single scrape slot, so another owner gets an invalid handle while the
    // first is being updated.
    EXPECT_FALSE(fx->ScrapeBegin(camera->transform, Touch(1)).IsValid());
    EXPECT_EQ(fx->LastReject, Reason::ScrapeBudget);
    for (int frame = 0; frame < 60; ++frame) {
        ASSERT_TRUE(fx->ScrapeUpdate(first, Touch(1)));
        RunFrames();
    }
    EXPECT_NEAR(fx->CurrentStats().emitted, 160 + 5 * 14, 60);
    RunSeconds(0.15);
    // After 0.15 s without an update the slot is given out again under the same index. The old
    // handle must still fail, or its owner would steer a scrape that is now someone else's.
    EXPECT_EQ(fx->ScrapeBegin(camera->transform, Touch(1)).Index, first.Index);
    EXPECT_FALSE(fx->ScrapeUpdate(first, Touch(1)));
}

TEST_F(ImpactFxTest, SparksTravelWithTheCameraButNotThroughACut) {
    Begin(2);
    for (int frame = 0; frame < 60; ++frame) {
        // Half a metre per frame at 60 frames a second is 30 m/s. The last step of 50 m is a cut
        // and must leave that velocity as it was. The expected force is -0.6 * 0.5 * 30 = -9.
        camera->transform->Translate({0, 0, frame < 59 ? 0.5f : 50});
        RunFrames();
    }
    EXPECT_NEAR(fx->Particles().FrameVelocity().z, 30, 0.1f);
    EXPECT_NEAR(fx->Particles().GetSystem(Type::Sparks)->force.z, -0.6f * 0.5f * 30, 0.1f);
}

TEST_F(ImpactFxTest, NothingIsSeenInsideTheCabinWhileTheCameraIsThere) {
    Begin(2);
    const auto clips = [] { return ShaderGlobals::Values().Find("_FxCabinClip")->number.x; };
    // A box of one metre around the origin, where the camera stands at first. Moving it to z = -5
    // puts it outside, and the shader value follows with the next frame.
    ImpactFxSystem::PlayerBody = Bounds{{}, Vector3::One()};
    RunFrames();
    EXPECT_EQ(clips(), 1);
    camera->transform->SetPosition({0, 0, -5});
    RunFrames();
    EXPECT_EQ(clips(), 0);
}

TEST_F(ImpactFxTest, OfTwoTrafficCarsNearThePlayerOneShowsTheCrash) {
    Begin(2);
    const Ref<RigidBody> first = Body(kAhead), second = Body(kAhead + Vector3::Right() * 2), far = Body({0, 0, 70});
    const ContactPoint touch{kAhead + Vector3::Right(), Vector3::Right()};
    const auto hit = [&](const Ref<RigidBody>& own, const Ref<RigidBody>& other) {
        return ImpactFxSystem::TrafficContact(own, {nullptr, nullptr, other.Get(), other->object, {}, {10, 0, 0}, {&touch, 1}},
                                              false);
    };
    EXPECT_EQ(hit(far, first), Reason::AiRule);
    // Both cars of a pair report the same crash, and only one may show it, or it would be seen
    // twice. The car 70 m away is turned down earlier, by the rule on distance for traffic.
    EXPECT_EQ(hit(second, first), Reason::NotOwner);
    EXPECT_EQ(hit(first, second), Reason::None);
    EXPECT_EQ(hit(first, second), Reason::Cooldown);
    RunSeconds(0.2);
    // With the cooldown over, the traffic car still gives way when the other one is the player's.
    second->object->tag = "Player";
    EXPECT_EQ(hit(first, second), Reason::NotOwner);
    first->SetVelocity({10, 0, 0});
    EXPECT_EQ(ImpactFxSystem::PolicePlow(first, second, touch.point), Reason::None);
    // One accepted traffic contact and one plough make two; the refused contacts are not counted.
    EXPECT_EQ(fx->CurrentStats().externalBursts, 2);
}

TEST_F(ImpactFxTest, ThreeRivalsFlameAtOnceAndThePlayerAlways) {
    Begin(4);
    // Each call makes a new car, so the limit is tested across rivals and not on one exhaust. The
    // player's flame passes even with the three places taken.
    const auto pop = [&](bool isPlayer) {
        return fx->ExhaustPop(Body(kAhead)->transform, nullptr, {0, 0, -2, 0.09f}, 1, isPlayer, false);
    };
    for (int rival = 0; rival < 4; ++rival) EXPECT_EQ(pop(false), rival < 3);
    EXPECT_EQ(fx->LastReject, Reason::BurstBudget);
    EXPECT_TRUE(pop(true));
    EXPECT_EQ(fx->LiveParticles(Type::ExhaustFlame), 16);
    RunSeconds(0.4);
    EXPECT_TRUE(pop(false));
}

TEST_F(ImpactFxTest, WarmsEverySystemUpAndCanBeSwitchedOff) {
    Begin(2);
    EXPECT_EQ(fx->WarmupEmit(kAhead, Vector3::Right()), 6);
    EXPECT_EQ(fx->WarmupState(), " Sparks=1 Flash=1 Debris=1 Dust=1 Flakes=1 ExhaustFlame=1");
    ImpactFxSystem::SetBenchDisabled(true);
    // The state lists each system with 1 or 0, so the absence of any '1' means that all are off.
    EXPECT_EQ(fx->WarmupState().find('1'), std::string::npos);
    EXPECT_EQ(Try(Type::Sparks), Reason::Disabled);
}

TEST_F(ImpactFxTest, ThePadIsStillInAPauseInTheBackgroundAndAfterTheRace) {
    namespace Common = Quenbrel::Common::EventManager;
    ImpactHaptics::BackendOverride = std::make_shared<CountingHapticsBackend>();
    Begin(2);
    Common::VibrationChanged(true);
    Common::GamePaused(true);
    Loop::OnFocus(false);
    // Pause and focus are kept apart: ending the pause in the background must not wake the pad,
    // which becomes active only when both allow it.
    Common::GamePaused(false);
    EXPECT_FALSE(fx->Haptics()->Active());
    Loop::OnFocus(true);
    EXPECT_TRUE(fx->Haptics()->Active());
    Quenbrel::InGameSystem::Events::EventManager::RaceEnd();
    EXPECT_FALSE(fx->Haptics()->Active());
}

}  // namespace

/*
 * Sends a floating box into road cones and follows each through its states: dormant without a
 * body, armed when a car is near, hit, despawned and dormant again. The trigger on the car makes
 * props near it ready and holds the budget of speed they may take, while the manager limits how
 * many have a body. Hits worth reporting arrive through the static PropHit event and are collected
 * in hits. Arming and returning take time, so the tests let some pass after moving the car.
 */
#include "engine/physics/physics.h"
#include "engine/render/renderer.h"
#include "foundation/events/subscriptions.h"
#include "presentation/impacts/props/impact_prop.h"
#include "presentation/impacts/props/impact_prop_car_trigger.h"
#include "presentation/impacts/props/prop_impact_events.h"
#include "presentation/impacts/props/prop_impact_manager.h"
#include "support/engine_test.h"

namespace {

// A box of a car's weight that floats along z over flat ground.
class PropTest : public EngineTest {
protected:
    // Gravity and damping are off, so a change of speed comes from the props. With its centre at
    // 0.7 m and a height of 1 m the box clears the ground by 0.2 m. The trigger's fields are set
    // before OnEnableInit, which puts it to work.
    void SetUp() override {
        EngineTest::SetUp();
        SceneObject::Make("Ground")->Add<GroundCollider>();
        const Ref<SceneObject> object = SceneObject::Make("Car");
        object->transform->SetPosition({0, 0.7f, 0});
        object->Add<BoxCollider>()->SetSize({1.8f, 1, 4});
        car = object->Add<RigidBody>();
        car->SetMass(1500);
        car->SetUsesGravity(false);
        car->SetLinearDamping(0);
        trigger = object->Add<ImpactPropCarTrigger>();
        trigger->IsPlayer = true;
        trigger->Body = car;
        trigger->OnEnableInit();
        listening.Add(PropImpactEvents::PropHit, [this](const PropImpactInfo& info) { hits.push_back(info); });
    }
    void TearDown() override {
        // The event is static and the handler holds this fixture, so it must be gone before the
        // fixture is.
        listening.Clear();
        EngineTest::TearDown();
    }
    Ref<ImpactProp> Cone(Vector3 position, Transform* parent = nullptr) {
        // Cloned inactive, so that position and profile are in place before the prop wakes and
        // registers.
        const Ref<SceneObject> object = CloneInactive(Assets::Load<SceneObject>("RoadCone"), parent);
        object->transform->SetPosition(position);
        object->Get<ImpactProp>()->profile = profile;
        object->SetActive(true);
        return object->Get<ImpactProp>();
    }
    void Drive(float kmh, double seconds) {
        // The speed is set once and not held, so collisions can lower it; 36 km/h become 10 m/s.
        car->SetVelocity({0, 0, kmh / 3.6f});
        RunSeconds(seconds);
    }
    void ParkAt(float z) {
        car->transform->SetPose({0, 0.7f, z}, {});
        car->SetAngularVelocity({});
        Drive(0, 0.25);
    }

    Ref<PropImpactProfile_SO> profile = New<PropImpactProfile_SO>();
    Ref<RigidBody> car;
    Ref<ImpactPropCarTrigger> trigger;
    std::vector<PropImpactInfo> hits;
    Subscriptions listening{nullptr};
};

TEST_F(PropTest, OnlySoManyNearACarHaveABody) {
    List<Ref<ImpactProp>> cones;
    // The row runs from x = 5 to 84.6 m, 40 cm apart. One frame arms 12 cones, which spreads the
    // cost, and two seconds later the ceiling of 128 is reached; the 1 is the car.
    for (int i = 0; i < 200; ++i) cones.push_back(Cone({5 + static_cast<float>(i) / 2.5f, 0, 0}));
    EXPECT_FALSE(PropImpactManager::IsPropCollider(*cones[0]->Get<Collider>()));
    RunFrames();
    EXPECT_EQ(PropImpactManager::ArmedPropCount(), 12);
    RunSeconds(2);
    EXPECT_EQ(Physics::CountBodies(), 1 + 128);
    EXPECT_TRUE(PropImpactManager::IsPropCollider(*cones[0]->Get<Collider>()));
    ParkAt(100);
    EXPECT_EQ(cones[0]->State, PropState::Armed);
    ParkAt(130);
    RunSeconds(2);
    EXPECT_EQ(Physics::CountBodies(), 1);
    DestroyNow(Ref<Object>(cones[3]->object));
    // Removing a prop moves the last one into its place, so the index it stores must be updated
    // with it.
    EXPECT_EQ(cones[199]->RegistryIndex, 3);
    // A negative cell coordinate must fill only its own 32 bits; with its sign extended it would
    // overwrite the other coordinate.
    EXPECT_EQ(PropImpactManager::CellKey(0, -1), 0xFFFFFFFFll);
}

TEST_F(PropTest, ARivalFarAheadFindsConesThatGiveWayToo) {
    const Ref<SceneObject> rival = SceneObject::Make("Rival");
    rival->transform->SetPosition({0, 0.7f, 150});
    rival->Add<ImpactPropCarTrigger>()->OnEnableInit();
    // The first cone is 10 m ahead of the rival, the second 40 m ahead of the player's car. The
    // third is 110 m ahead of the rival and stays out of reach of both.
    const Ref<ImpactProp> besideHim = Cone({3, 0, 160}), between = Cone({3, 0, 40}), beyond = Cone({3, 0, 260});
    RunFrames(2);
    EXPECT_EQ(besideHim->State, PropState::Armed);
    EXPECT_EQ(between->State, PropState::Armed);
    EXPECT_EQ(beyond->State, PropState::Dormant);
}

TEST_F(PropTest, AConeFliesOffAheadAndCostsALittleSpeed) {
    const Ref<ImpactProp> cone = Cone({0, 0, 20});
    car->SetVelocity({0, 0, 200 / 3.6f});
    for (int frame = 0; frame < 60 && hits.empty(); ++frame) RunFrames();
    ASSERT_EQ(hits.size(), 1u);
    EXPECT_NEAR(hits[0].AppliedPenaltyKmh, 4, 0.1f);
    EXPECT_NEAR(car->Velocity().z * 3.6f, 195.5f, 1);
    EXPECT_GT(cone->Get<RigidBody>()->Velocity().z, car->Velocity().z);
    EXPECT_GT(std::abs(cone->Get<RigidBody>()->Velocity().x), 10);
    RunSeconds(4);
    EXPECT_EQ(hits.size(), 1u);
    EXPECT_EQ(cone->State, PropState::Despawned) << "it was left behind";
}

TEST_F(PropTest, ASlowCarOrTrafficTopplesItWithoutAWord) {
    const Ref<ImpactProp> cone = Cone({0, 0, 2.5f});
    // At 7 km/h the front moves from 2 m to about 3.2 m and pushes the cone over without a report.
    // With the trigger off nothing arms the second cone, so the contact itself has to wake it.
    Drive(7, 0.6);
    EXPECT_GT(cone->transform->Position().z, 2.8f);
    trigger->OnDisableInit();
    const Ref<ImpactProp> dormant = Cone({0.6f, 0, 15});
    Drive(60, 1);
    EXPECT_EQ(dormant->State, PropState::Hit);
    EXPECT_TRUE(hits.empty());
}

TEST_F(PropTest, AllPropsTogetherTakeNoMoreThanTheBudget) {
    EXPECT_EQ(trigger->ConsumePenaltyBudget(40), 40);
    // The budget is 45 km/h: after 40 only 5 are left, and three seconds restore the whole of it
    // without going beyond.
    EXPECT_EQ(trigger->ConsumePenaltyBudget(40), 5);
    RunSeconds(3);
    EXPECT_EQ(trigger->ConsumePenaltyBudget(100), 45);
}

TEST_F(PropTest, WhatWasHitLeavesAndComesBackWhenAllCarsAreFar) {
    profile->lifetimeSeconds = 1;
    profile->damagedVariants = {Assets::Load<SceneObject>("RoadCone")};
    for (PropDespawnStyle style : {PropDespawnStyle::Sink, PropDespawnStyle::Hide}) {
        profile->despawnStyle = style;
        profile->anchorMode = style == PropDespawnStyle::Hide ? PropAnchorMode::TipOver : PropAnchorMode::Free;
        // The carried cone hangs 3 m up, above the car's roof at 1.2 m, so it can only be hit
        // through the cone it stands on.
        const Ref<ImpactProp> cone = Cone({0, 0, 4}), carried = Cone({0, 3, 4}, cone->transform);
        ParkAt(0);
        Drive(40, 0.3);
        EXPECT_EQ(carried->State, PropState::Hit);
        EXPECT_FALSE(cone->Get<Renderer>()->IsEnabled());
        // The carried cone was a child as well; a single child means that it has come loose and
        // the damaged look has taken its place.
        ASSERT_EQ(cone->transform->ChildCount(), 1) << "its damaged look";
        EXPECT_FALSE(cone->transform->Child(0)->Get<Collider>());
        Drive(0, 2);
        // At 200 m the prop stays away although its lifetime is over; only at 300 m does it return
        // to its old place. Both are destroyed at the end, or the next round would find two more
        // cones in the same spot.
        ParkAt(200);
        EXPECT_EQ(cone->State, PropState::Despawned);
        ParkAt(300);
        EXPECT_EQ(cone->State, PropState::Dormant);
        EXPECT_EQ(cone->transform->Position(), (Vector3{0, 0, 4}));
        EXPECT_TRUE(cone->Get<Renderer>()->IsEnabled());
        for (const Ref<ImpactProp>& prop : {cone, carried}) DestroyNow(Ref<Object>(prop->object));
    }
}

}  // namespace

/*
 * Follows a detachable part from locked over loose to broken off, and back through a repair.
 * Impulses add up across collisions, and the type of part decides how much each stage takes. Most
 * tests call OnCollision directly to set the stage exactly, then run time to see how the part
 * moves with the car, its leaning body or on its own. The last one leaves out the joint, without
 * which the part takes no damage.
 */
#include "engine/assets/content.h"
#include "vehicle/damageable_car.h"
#include "vehicle/extras/body_tilt.h"

namespace {

using DetachablePartTest = DamageableCarTest;
using PartType = Torvex_DetachablePart::DetachablePartType;

TEST_F(DetachablePartTest, EachTypeComesLooseAndBreaksOffAtItsOwnImpulse) {
    const Ref<Torvex_DetachablePart> part = AddPart(kNose);
    Wake();
    // The figure is needed once to come loose and once more to break off, so a hood goes loose at
    // 10 and falls off at 20.
    for (const auto [type, impulse] : {std::pair{PartType::Hood, 10.f}, {PartType::Bumper_F, 6.67f}, {PartType::Door, 12.5f}}) {
        part->partType = type;
        part->OnRepair();
        part->OnCollision(impulse - 0.1f);
        EXPECT_EQ(part->Joint()->angularXMotion, JointMotion::Locked);
        // 0.1 below the figure plus 0.11 is just past it, which pins the threshold to within a
        // tenth.
        part->OnCollision(0.11f);
        EXPECT_EQ(part->Joint()->angularXMotion, JointMotion::Free);
        EXPECT_EQ(part->Joint()->xMotion, JointMotion::Locked);
        part->OnCollision(impulse - 0.1f);
        EXPECT_FALSE(part->Broken());
        part->OnCollision(0.11f);
        // A hit on a part that is already off must not announce it again.
        part->OnCollision(5);
        // The name is that of the object, which stays "Hood" whatever the type.
        EXPECT_THAT(Heard(), testing::ElementsAre("lost Hood"));
    }
    part->OnRepair();
    part->isDetachable = false;
    part->OnCollision(100);
    // Strength still runs out on a part that can't be detached, but it stays on the car.
    EXPECT_EQ(part->strength, 0);
    EXPECT_FALSE(part->Broken());
}

TEST_F(DetachablePartTest, ItRidesAlongFallsOffIsHiddenAndComesBack) {
    const Ref<Torvex_DetachablePart> part = AddPart(kNose);
    const Transform& skin = *part->GetInChildren<MeshFilter>(true)->transform;
    const auto misplacement = [&] { return Distance(car->transform->ToLocal(skin.Position()), kNose); };
    // Set before waking, when the part's origin moves to the anchor: 2 - 0.5 = 1.5. The panel must
    // stay where it was seen.
    part->Joint()->anchor = {0, 0, -0.5f};
    Wake();
    EXPECT_LT(Distance(part->transform->LocalPosition(), {0, 0, 1.5f}), 1e-3f) << "it turns around its joint";
    EXPECT_EQ(skin.object->layer, LayerNamed("Torvex_DetachablePart"));
    Move({0, 0, 30});
    RunSeconds(1);
    EXPECT_LT(misplacement(), 0.01f);
    EXPECT_EQ(car->Rigid()->Velocity().y, 0) << "the car doesn't feel its weight";

    part->OnCollision(20);
    EXPECT_FALSE(part->transform->Parent());
    RunSeconds(4.9);
    EXPECT_GT(misplacement(), 50);
    EXPECT_TRUE(part->IsObjectActive());
    // 4.9 and 0.2 seconds bracket the moment, about five seconds after the loss, at which the part
    // is hidden.
    RunSeconds(0.2);
    EXPECT_FALSE(part->IsObjectActive());

    // A repair has to work without the old joint too and must build a new one.
    DestroyNow(part->Joint());
    part->OnRepair();
    RunSeconds(1);
    EXPECT_TRUE(part->IsObjectActive());
    EXPECT_EQ(part->strength, 100);
    EXPECT_LT(misplacement(), 0.01f);
    EXPECT_EQ(part->Rigid()->GetInterpolation(), Interpolation::None);
}

TEST_F(DetachablePartTest, TheWindTurnsALoosePart) {
    const Ref<Torvex_DetachablePart> part = AddPart(kNose);
    part->addTorqueAfterLoose = {-0.001f, 0, 0};
    Wake();
    Move({0, 0, 20});
    RunSeconds(0.5);
    // Still locked, so the wind has no effect yet. The 10 units below loosen the hood without
    // breaking it off.
    EXPECT_NEAR(part->Rigid()->AngularVelocity().x, 0, 0.01f);
    part->OnCollision(10);
    RunSeconds(0.5);
    EXPECT_LT(part->Rigid()->AngularVelocity().x, -0.1f);
}

TEST_F(DetachablePartTest, ItLeansWithTheBodyWhileItIsLocked) {
    const Ref<Torvex_BodyTilt> tilt = Part<Torvex_BodyTilt>(*car->OtherAddonsManager()->object);
    const Ref<Torvex_DetachablePart> part = AddPart({1, 0, 2});
    Wake();
    // Switched off, so that the angle set by hand isn't overwritten by the component's own
    // updates.
    tilt->SetEnabled(false);
    tilt->tiltRoot()->SetLocalAngles({0, 0, 5});
    RunFrames(3);
    EXPECT_LT(Distance(part->transform->Position(), tilt->tiltRoot()->ToWorld({1, 0, 2})), 1e-4f);
    EXPECT_LT(Angle(part->transform->Rotation(), tilt->tiltRoot()->Rotation()), 0.1f);
    part->OnCollision(20);
    RunSeconds(1);
    // Once off, it no longer follows the body but falls away from the floating car.
    EXPECT_LT(part->transform->Position().y, -2);
}

TEST_F(DetachablePartTest, OneWithoutAJointSaysSoAndTakesNoPart) {
    const Ref<Torvex_DetachablePart> part = SceneObject::Make("Door", car->transform)->Add<Torvex_DetachablePart>();
    part->transform->SetLocalPosition(kNose);
    // Captured before waking, which is when the missing joint is reported.
    LogCapture log;
    Wake();
    EXPECT_THAT(log.messages, testing::ElementsAre("Configurable Joint not found for Door!"));
    Hit(10);
    EXPECT_EQ(part->strength, 100);
    Repair();
    EXPECT_EQ(part->transform->Parent(), car->transform);
    // A part that never took part must not be moved or given another parent by the repair.
    EXPECT_EQ(part->transform->LocalPosition(), kNose);
}

}  // namespace

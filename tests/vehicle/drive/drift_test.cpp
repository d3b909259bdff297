#include "vehicle/core/settings.h"
#include "vehicle/test_car.h"

namespace {

TEST_F(DriveTest, ASlideLoosensTheRearInDriftModeOnly) {
    for (const bool driftMode : {false, true}) {
        Spawn("TrackCoupe", {driftMode ? 500.f : 0.f, 0, 0});
        car->GetVehicleBehaviorType()->driftMode = driftMode;
        Hold(1);
        RunSeconds(1);
        car->Rigid()->SetVelocity({12, 0, 20});
        RunSeconds(0.5);
        const float grip = car->RearAxle()->leftWheelCollider->driftSidewaysStiffnessMultiplier;
        if (driftMode) EXPECT_LT(grip, 0.95f);
        else EXPECT_EQ(grip, 1);
    }
}

}  // namespace

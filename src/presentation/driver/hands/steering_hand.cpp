/*
 * Keeps the state of one hand and sets it to its home grip. Configure and SetupOrder give the
 * fixed geometry, and AttachAtHome puts the hand on the rim.
 */
#include "presentation/driver/hands/steering_hand.h"

#include "engine/members/describe.h"

DESCRIBE_ENUM(SteeringHandState, Holding, Releasing, Traveling, Hovering, Landing, Shifting);
DESCRIBE(SteeringHandSettings) {
    FIELD(wheelMaxSpeed);
    FIELD(wheelAcceleration);
    FIELD(wheelResponse);
    FIELD(shoulderReach);
    FIELD(maxShoulderAngle);
    FIELD(maxStretch);
    FIELD(crossOverLift);
    FIELD(crossOverTowardDriver);
    FIELD(crossUnderTowardDriver);
    FIELD(crossUnderInward);
    FIELD(crossElbowUp);
    FIELD(armClearance);
    FIELD(crossElbowMax);
    FIELD(pullDownSpin);
    FIELD(tubeRadius);
    FIELD(rollLimit);
    FIELD(rollSmoothing);
    FIELD(wristLimit);
}

void SteeringHand::Configure(float home, float upSign) {
    Home = home;
    UpSign = upSign;
    Roll = 0;
}

void SteeringHand::AttachAtHome(float wheelAngle) {
    State = SteeringHandState::Holding;
    FingerOpen = OffsetToward = OffsetOutward = PathBump = 0;
    Path = CrossPath::None;
    overSide = false;
    Phi = Home;
    // Keeps Alpha = Phi + the wheel's angle: a home of 150 with the wheel at -40 holds the point
    // 110.
    Alpha = Home + wheelAngle;
}

void SteeringHand::SetupOrder(float bottomAngle, float otherHome) {
    // Must be set before OrderOf is called, since that counts both angles from the bottom.
    bottom = bottomAngle;
    homeOrder = OrderOf(Home, otherHome);
}

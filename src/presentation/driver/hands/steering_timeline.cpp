/*
 * Describes the timeline's data for loading and fills in a default one. Keys refer to grip points
 * and wait poses by their index, so changing the order of either list changes what the keys do.
 * Both key lists must stay sorted by the wheel's way from the middle, which SortKeys sees to after
 * loading; whoever edits them later has to call it again.
 */
#include "presentation/driver/hands/steering_timeline.h"

DESCRIBE_ENUM(DriverSteeringTimeline::ActionType, Keep, Grab, Wait);
DESCRIBE_ENUM(DriverSteeringTimeline::Route, Shortest, ViaTop, ViaBottom);
DESCRIBE_ENUM(DriverSteeringTimeline::ArmLayer, Auto, Over, Under, None);
DESCRIBE_ENUM(DriverSteeringTimeline::GearShiftTrigger, AllShifts, ManualAndReverse, Never);
DESCRIBE(DriverSteeringTimeline::GripPoint) {
    FIELD(name);
    FIELD(home);
    FIELD(clock);
}
DESCRIBE(DriverSteeringTimeline::WaitPose) {
    FIELD(name);
    FIELD(clock);
    FIELD(towardDriver);
    FIELD(outward);
}
DESCRIBE(DriverSteeringTimeline::HandAction) {
    FIELD(type);
    FIELD(target);
    FIELD(delay);
    FIELD(speed);
    FIELD(route);
    FIELD(layer);
    FIELD(arc);
    FIELD(poseSet);
}
DESCRIBE(DriverSteeringTimeline::Key) {
    FIELD(angle);
    FIELD(left);
    FIELD(right);
}
DESCRIBE(DriverSteeringTimeline::GearShift) {
    FIELD(trigger);
    FIELD(delay);
    FIELD(maxDefer);
    FIELD(travelSpeed);
    FIELD(minTravelTime);
    FIELD(holdTime);
    FIELD(arc);
    FIELD(maxWheelSpeed);
    FIELD(abortLag);
}
DESCRIBE(DriverSteeringTimeline) {
    FIELD(gripPoints);
    FIELD(waitPoses);
    FIELD(leftTurn);
    FIELD(mirrorRightTurn);
    FIELD(rightTurn);
    FIELD(travelSpeed);
    FIELD(minTravelTime);
    FIELD(releaseTime);
    FIELD(landTime);
    FIELD(arc);
    FIELD(hysteresis);
    FIELD(holdMargin);
    FIELD(gearShift);
}

Ref<DriverSteeringTimeline> DriverSteeringTimeline::CreateDefault() {
    const Ref<DriverSteeringTimeline> timeline = New<DriverSteeringTimeline>();
    timeline->name = "Default Steering Timeline";
    timeline->ResetToDefault();
    return timeline;
}

// Replaces points, poses and keys, but leaves speeds, times and the gear shift as they are.
void DriverSteeringTimeline::ResetToDefault() {
    using enum ActionType;
    gripPoints = {{"Home", true, 0},          {"2 o'clock", false, 60},   {"4 o'clock", false, 120},
                  {"10 o'clock", false, -60}, {"8 o'clock", false, -120}, {"12 o'clock", false, 0}};
    waitPoses = {{"Low left (8)", -130}, {"Low right (4)", 130}, {"Left (9)", -90}, {"Right (3)", 90}};
    // Already in falling order. At -40 the left hand lets go and waits low on the left, at -155 it
    // crosses over to 2 o'clock, and at -185 the right hand passes under it to 4 o'clock. Mirrored
    // for a right turn, the hands swap and 2 o'clock becomes 10 o'clock.
    leftTurn = {{.angle = -40, .left = {.type = Wait, .target = 0}},
                {.angle = -155, .left = {.type = Grab, .target = 1, .speed = 1.2f, .layer = ArmLayer::Over}},
                {.angle = -185, .right = {.type = Grab, .target = 2, .route = Route::ViaBottom, .layer = ArmLayer::Under}}};
    mirrorRightTurn = true;
    rightTurn.clear();
}

void DriverSteeringTimeline::SortKeys() {
    // Falling for the left and rising for the right, so the key that is reached first stands
    // first. Keys with equal angles may end up in either order.
    std::ranges::sort(leftTurn, std::greater(), &Key::angle);
    std::ranges::sort(rightTurn, std::less(), &Key::angle);
}

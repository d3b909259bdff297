/*
 * Adds accelerations that press the police car against the player, to the side in Crowd and along
 * the road or sideways in Ram. Apply does nothing without a player or while the car is misaligned
 * with its lane, and Ram also waits while the car backs off. Each push goes through Push, where
 * traffic clearance and driver assistance weaken it, and each fades with distance from the player.
 */
#include "race_ai/police/police_pushes.h"

#include "race_ai/core/rival_driver.h"

namespace RaceAI {

void PolicePushes::Apply() {
    const PoliceBehaviorProfileSO& profile = driver.Profile();
    if (!driver.player || driver.lanes.IsMisaligned()) return;
    if (profile.enableSideCrowding) Crowd();
    if ((profile.enableSidePush || profile.enableRamPushForce) && !driver.tactics.IsBackingOff()) Ram();
}

// Never into traffic, nor at a crawl, nor with wheels in the air. Answers the acceleration that is left of it.
float PolicePushes::Push(Vector3 direction, float acceleration, bool lifted) {
    // Beyond its range a fading force turns negative. This test drops it, so that the car is not
    // pulled away from the player.
    if (lifted || acceleration <= 0) return 0;
    acceleration *= driver.traffic.Clearance(direction) * driver.assist.FadeIn(driver.car.forward);
    driver.car.Accelerate(direction * acceleration);
    return acceleration;
}

void PolicePushes::Crowd() {
    constexpr float kAlongReach = 12, kClose = 3;  // m
    const PlayerView& player = driver.player;
    OwnCar& car = driver.car;
    const float aside = std::abs(player.aside);
    if (std::abs(player.lead) > kAlongReach || aside < 0.1f) return;
    const float pushed =
        Push(RightOf(car.ahead) * Sign(player.aside), driver.Police().crowdForce * (1 - aside / driver.Police().crowdDistance),
             driver.guards.IsSideLifted());
    // The forward part builds on what Push let through, so a blocked or lifted side push gives
    // none. With 4 left and the player 1.5 m aside, it is 4 / 2 * 0.5 = 1 before clearance.
    if (aside < kClose) car.Accelerate(car.forward * pushed / 2 * (1 - aside / kClose) * driver.traffic.Clearance(car.forward));
}

void PolicePushes::Ram() {
    constexpr float kAheadCosine = 0.35f;
    const PlayerView& player = driver.player;
    const bool fromBehind = driver.Profile().enableRamPushForce, fromTheSide = driver.tactics.MayPushSideways();
    const float distance = player.offset.Flat().Length();
    if (distance < 0.1f) return;
    const bool ahead = player.lead / distance > kAheadCosine;
    const bool beside = player.lead < player.HalfLengths() - 1 && std::abs(player.aside) > player.HalfWidths() - 0.3f;
    const bool linedUp = ahead && !beside;
    // A ramming car goes to the side only when it is not lined up and may push sideways.
    if (driver.tactics.ramming ? linedUp || !fromTheSide : linedUp && fromBehind) {
        if (fromBehind && ahead) PushFromBehind(distance);
    } else if (fromTheSide) {
        PushFromTheSide(distance, linedUp);
    }
}

void PolicePushes::PushFromBehind(float distance) {
    Push(driver.lanes.RoadForward(), driver.Profile().RearRamForce() * (1 - distance / driver.Police().rearRamDistance),
         driver.guards.IsFrontLifted());
}

void PolicePushes::PushFromTheSide(float distance, bool linedUp) {
    constexpr float kMostClosingSpeed = 6;
    const PlayerView& player = driver.player;
    const float acceleration = driver.Police().ramForce * (1 - distance / driver.Police().pitManeuverDistance);
    const Vector3 across = RightOf(driver.car.ahead) * Sign(player.aside);
    // The closing speed is measured across the car, so the side push stops once it nears the
    // player at 6 m/s.
    if (linedUp) Push(driver.lanes.RoadForward(), acceleration, driver.guards.IsFrontLifted());
    else if (std::abs(player.aside) >= 0.01f && Dot(driver.car.Velocity() - player.velocity, across) < kMostClosingSpeed)
        Push(across, acceleration, driver.guards.IsSideLifted());
}

}  // namespace RaceAI

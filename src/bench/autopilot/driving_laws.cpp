#include "bench/autopilot/driving_laws.h"

namespace {

constexpr float Wheelbase = 2.7f;         // m
constexpr float LateralAccel = 5;         // m/s² in a bend
constexpr float CrossTrackGain = 0.15f;   // of full lock for each metre beside the lane
constexpr float CrossTrackFullKmh = 125;  // beyond it that fades
constexpr float kMostCrossTrack = 10;     // degrees

}  // namespace

float LateralOffset::At(float distance) const {
    if (meters == 0 || distance < from || distance > to) return 0;
    return meters * Clamp01(std::min(distance - from, to - distance) / OffsetRampMeters);
}

float SteeringTowards(Vector3 aim, Vector3 lane, float kmh, float maxSteer) {
    const float pursuit = std::atan(2 * Wheelbase * aim.x / std::max(aim.x * aim.x + aim.z * aim.z, 1.f)) * kToDegrees;
    const float pace = std::max(std::abs(kmh), CrossTrackFullKmh) / CrossTrackFullKmh, fade = 1 / (pace * pace);
    const float back = Clamp(fade * lane.x * CrossTrackGain * maxSteer, -kMostCrossTrack * fade, kMostCrossTrack * fade);
    return Clamp((pursuit + back) / maxSteer, -1, 1);
}

float BendSpeed(float degrees) {
    const float curvature = degrees * kToRadians / 30;  // 1/m
    return curvature > 0.0001f ? std::sqrt(LateralAccel / curvature) * 3.6f : INFINITY;
}

float FollowSpeed(float target, float kmh, float leadKmh, float gap) {
    const float wantedGap = std::max(kmh, 0.f) / 3.6f * 1.4f + 10;
    return Clamp(leadKmh - 2.5f * std::max(wantedGap - gap, 0.f), 0, target);
}

DrivePedals PedalsFor(float target, float kmh, bool blocked) {
    const float missing = target - kmh;
    const bool tooFast = kmh > 20 && missing < -6;
    DrivePedals pedals{.throttle = Clamp01(0.08f * missing)};
    if (tooFast || (blocked && kmh > 3)) pedals.brake = Clamp01(std::max(blocked ? 0.6f : 0, -0.04f * missing));
    return pedals;
}

#include "engine/camera/parts/tracked_dolly.h"

#include "engine/camera/damping.h"

DESCRIBE(SmoothPath) { FIELD(waypoints); }

DESCRIBE(TrackedDolly) {
    FIELD(path);
    FIELD(pathPosition);
    FIELD(pathOffset);
}

Vector3 SmoothPath::PositionAt(float place) const {
    if (waypoints.empty()) return transform->Position();
    const int last = waypoints.Count() - 1;
    place = Clamp(place, 0, static_cast<float>(last));
    const int first = FloorToInt(place);
    const float t = place - static_cast<float>(first);
    const auto point = [&](int step) { return waypoints[Clamp(first + step, 0, last)]; };
    const Vector3 way = point(1) - point(0), leaving = (point(1) - point(-1)) / 2, arriving = (point(2) - point(0)) / 2;
    return transform->ToWorld(point(0) + leaving * t + (way * 3 - leaving * 2 - arriving) * (t * t) +
                              (leaving + arriving - way * 2) * (t * t * t));
}

void TrackedDolly::Move(VirtualCamera&, CameraState& state, const CameraFrame&) {
    if (!path) return;
    const float place = std::max(pathPosition, 0.f);
    const Vector3 along = path->PositionAt(place + 0.1f) - path->PositionAt(place - 0.1f);
    state.rawPosition = path->PositionAt(place) + Quaternion::Euler(0, YawOf(along), 0) * pathOffset;
}

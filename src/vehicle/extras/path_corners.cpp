/*
 * Walks a way leg by leg to find a point on it, the distance to where it comes nearest to a place,
 * or its tightest bend. All three count metres from the first corner, so the result of MetresUpTo
 * can be handed to PointAlong. A way of one corner has no legs and gives that corner, 0 m and 1000
 * m.
 */
#include "vehicle/extras/path_corners.h"

Vector3 PointAlong(const List<Vector3>& corners, float metres) {
    for (int i = 1; i < corners.Count(); ++i) {
        const float leg = Distance(corners[i - 1], corners[i]);
        // With legs of 3 and 7 m, 5 m lies 2/7 along the second.
        if (leg > metres) return Lerp(corners[i - 1], corners[i], metres / leg);
        metres -= leg;
    }
    return corners.back();
}

float MetresUpTo(const List<Vector3>& corners, Vector3 place) {
    float walked = 0, found = 0, nearest = INFINITY;
    for (int i = 1; i < corners.Count(); ++i) {
        const Vector3 leg = corners[i] - corners[i - 1];
        const float along = Clamp(Dot(place - corners[i - 1], leg.Normalized()), 0, leg.Length());
        if (const float away = Distance(corners[i - 1] + leg.Normalized() * along, place); away < nearest) {
            nearest = away;
            found = walked + along;
        }
        walked += leg.Length();
    }
    return found;
}

// A corner is taken on the arc that begins half way along its shorter leg.
float TightestRadius(const List<Vector3>& corners, float metres) {
    constexpr float kShortestLeg = 0.1f, kTightest = 5, kStraight = 1000;
    float tightest = kStraight;
    for (int i = 1; i + 1 < corners.Count(); ++i) {
        const Vector3 in = corners[i] - corners[i - 1], out = corners[i + 1] - corners[i];
        metres -= in.Length();
        if (metres < 0) break;
        const float shorter = std::min(in.Length(), out.Length());
        // Legs of 10 and 6 m at a right angle give 6 / 2 / tan 45° = 3 m, which the last line
        // raises to 5. A straight corner divides by zero, and the infinite result loses to 1000.
        if (std::min(shorter, (in + out).Length()) > kShortestLeg)
            tightest = std::min(tightest, shorter / 2 / std::abs(std::tan(Angle(in, out) * kToRadians / 2)));
    }
    return std::max(tightest, kTightest);
}

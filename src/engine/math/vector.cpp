#include "engine/math/vector.h"

#include "engine/math/detail/damping.h"

Vector3 MoveTowards(Vector3 current, Vector3 target, float maximumStep) {
    Vector3 way = target - current;
    float length = way.Length();
    return length <= maximumStep || length == 0 ? target : current + way * (maximumStep / length);
}

Vector3 SmoothDamp(Vector3 current, Vector3 target, Vector3& velocity, float smoothTime, float maximumSpeed, float seconds) {
    if (seconds <= 0) return current;
    smoothTime = std::max(0.0001f, smoothTime);
    const Vector3 change = ClampLength(current - target, maximumSpeed * smoothTime);
    Vector3 next = Damped(current, change, velocity, smoothTime, seconds);
    if (Dot(target - current, next - target) > 0) {
        next = target;
        velocity = {};
    }
    return next;
}

float Angle(Vector3 a, Vector3 b) {
    float lengths = std::sqrt(a.LengthSquared() * b.LengthSquared());
    return lengths < 1e-15f ? 0 : std::acos(Clamp(Dot(a, b) / lengths, -1, 1)) * kToDegrees;
}

float SignedAngle(Vector3 from, Vector3 to, Vector3 axis) { return Angle(from, to) * Sign(Dot(axis, Cross(from, to))); }

Vector3 ClampLength(Vector3 v, float maximum) {
    float square = v.LengthSquared();
    return square > maximum * maximum ? v * (maximum / std::sqrt(square)) : v;
}

Quaternion Quaternion::AngleAxis(float angle, Vector3 axis) {
    Vector3 unit = axis.Normalized();
    if (unit == Vector3{}) return {};
    float half = angle * kToRadians / 2;
    Vector3 v = unit * std::sin(half);
    return {v.x, v.y, v.z, std::cos(half)};
}

Quaternion Quaternion::Euler(float x, float y, float z) {
    return AngleAxis(y, Vector3::Up()) * AngleAxis(x, Vector3::Right()) * AngleAxis(z, Vector3::Forward());
}

namespace {
// The rotation whose axes are the given three, which are perpendicular and of length 1.
Quaternion FromAxes(Vector3 right, Vector3 up, Vector3 forward) {
    float trace = right.x + up.y + forward.z;
    if (trace > 0) {
        float s = std::sqrt(trace + 1) * 2;
        return {(up.z - forward.y) / s, (forward.x - right.z) / s, (right.y - up.x) / s, s / 4};
    }
    if (right.x > up.y && right.x > forward.z) {
        float s = std::sqrt(1 + right.x - up.y - forward.z) * 2;
        return {s / 4, (up.x + right.y) / s, (forward.x + right.z) / s, (up.z - forward.y) / s};
    }
    if (up.y > forward.z) {
        float s = std::sqrt(1 + up.y - right.x - forward.z) * 2;
        return {(up.x + right.y) / s, s / 4, (forward.y + up.z) / s, (forward.x - right.z) / s};
    }
    float s = std::sqrt(1 + forward.z - right.x - up.y) * 2;
    return {(forward.x + right.z) / s, (forward.y + up.z) / s, s / 4, (right.y - up.x) / s};
}
}  // namespace

Quaternion Quaternion::LookRotation(Vector3 forward, Vector3 up) {
    Vector3 ahead = forward.Normalized();
    if (ahead == Vector3{}) return {};
    Vector3 right = Cross(up, ahead).Normalized();
    if (right == Vector3{}) return FromTo(Vector3::Forward(), ahead);
    return FromAxes(right, Cross(ahead, right), ahead).Normalized();
}

Quaternion Quaternion::FromTo(Vector3 from, Vector3 to) {
    Vector3 a = from.Normalized(), b = to.Normalized();
    float dot = Dot(a, b);
    if (dot < -0.99999f) {
        Vector3 axis = Cross(Vector3::Right(), a);
        if (axis.LengthSquared() < 1e-6f) axis = Cross(Vector3::Up(), a);
        return AngleAxis(180, axis);
    }
    Vector3 axis = Cross(a, b);
    return Quaternion{axis.x, axis.y, axis.z, 1 + dot}.Normalized();
}

Vector3 Quaternion::EulerAngles() const {
    if (Dot(*this, *this) < kShortest * kShortest) return {};
    Quaternion q = Normalized();
    auto positive = [](float radians) {
        float angle = radians * kToDegrees;
        if (angle < 0) angle += 360;
        return angle >= 360 || std::abs(angle) < 1e-5f ? 0.f : angle;
    };
    float sine = 2 * (q.w * q.x - q.y * q.z);
    if (std::abs(sine) > 0.9999995f)  // nose straight up or down: the roll counts as yaw
        return {positive(std::copysign(kPi / 2, sine)), positive(2 * std::atan2(q.y, q.w)), 0};
    return {positive(std::asin(sine)),
            positive(std::atan2(2 * (q.w * q.y + q.x * q.z), 1 - 2 * (q.x * q.x + q.y * q.y))),
            positive(std::atan2(2 * (q.w * q.z + q.x * q.y), 1 - 2 * (q.x * q.x + q.z * q.z)))};
}

float Angle(Quaternion a, Quaternion b) {
    float dot = std::min(std::abs(Dot(a, b)), 1.f);
    return dot > 0.999999f ? 0 : std::acos(dot) * 2 * kToDegrees;
}

Quaternion Slerp(Quaternion a, Quaternion b, float t) { return SlerpUnclamped(a, b, Clamp01(t)); }

Quaternion SlerpUnclamped(Quaternion a, Quaternion b, float t) {
    float dot = Dot(a, b);
    if (dot < 0) b = {-b.x, -b.y, -b.z, -b.w}, dot = -dot;
    float from = 1 - t, to = t;
    if (dot < 0.9995f) {
        float angle = std::acos(dot), sine = std::sin(angle);
        from = std::sin(angle * (1 - t)) / sine;
        to = std::sin(angle * t) / sine;
    }
    return Quaternion{a.x * from + b.x * to, a.y * from + b.y * to, a.z * from + b.z * to, a.w * from + b.w * to}.Normalized();
}

Quaternion Lerp(Quaternion a, Quaternion b, float t) {
    t = Clamp01(t);
    float to = Dot(a, b) < 0 ? -t : t, from = 1 - t;
    return Quaternion{a.x * from + b.x * to, a.y * from + b.y * to, a.z * from + b.z * to, a.w * from + b.w * to}.Normalized();
}

Quaternion RotateTowards(Quaternion from, Quaternion to, float maximumAngle) {
    float angle = Angle(from, to);
    return angle == 0 ? to : SlerpUnclamped(from, to, std::min(1.f, maximumAngle / angle));
}

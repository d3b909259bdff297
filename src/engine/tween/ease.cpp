#include "engine/tween/ease.h"

#include "engine/math/numbers.h"
#include "engine/members/describe.h"

DESCRIBE_ENUM(Ease, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic, InQuart, OutQuart,
              InOutQuart, InQuint, OutQuint, InOutQuint, InExpo, OutExpo, InOutExpo, InCirc, OutCirc, InOutCirc, InElastic, OutElastic,
              InOutElastic, InBack, OutBack, InOutBack, InBounce, OutBounce, InOutBounce);

namespace {

// A ball that falls and comes to rest in three bounces.
float Bounce(float t) {
    struct Arc { float end, middle, low; };
    constexpr Arc kArcs[] = {{1, 0, 0}, {2, 1.5f, 0.75f}, {2.5f, 2.25f, 0.9375f}, {2.75f, 2.625f, 0.984375f}};
    constexpr float kWidth = 2.75f;
    const Arc* arc = kArcs;
    while (arc != std::end(kArcs) - 1 && t >= arc->end / kWidth) ++arc;
    t = t * kWidth - arc->middle;
    return t * t + arc->low;
}

// Each family by its In form; the other two are mirrored from it.
float In(int family, float t, float overshoot, float period) {
    switch (family) {
        case 0: return 1 - std::cos(t * kPi / 2);
        case 1: return t * t;
        case 2: return t * t * t;
        case 3: return t * t * t * t;
        case 4: return t * t * t * t * t;
        case 5: return t <= 0 ? 0 : std::exp2(10 * (t - 1));
        case 6: return 1 - std::sqrt(std::max(0.f, 1 - t * t));
        case 7: return t <= 0 ? 0 : t >= 1 ? 1 : -std::exp2(10 * (t - 1)) * std::sin((t - 1 - period / 4) * 2 * kPi / period);
        case 8: return t * t * ((overshoot + 1) * t - overshoot);
        default: return 1 - Bounce(1 - t);
    }
}

}  // namespace

float Evaluate(Ease ease, float t, float overshoot) {
    if (ease == Ease::Linear) return t;
    int number = static_cast<int>(ease) - 1, family = number / 3;
    constexpr float kPeriod = 0.3f;
    switch (number % 3) {
        case 0: return In(family, t, overshoot, kPeriod);
        case 1: return 1 - In(family, 1 - t, overshoot, kPeriod);
        default:
            overshoot *= 1.525f;  // half the way has half the room
            return t < 0.5f ? In(family, 2 * t, overshoot, kPeriod * 1.5f) / 2
                            : 1 - In(family, 2 - 2 * t, overshoot, kPeriod * 1.5f) / 2;
    }
}

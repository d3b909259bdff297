#include "engine/input/composite.h"
#include "engine/time/clock.h"

namespace {

// Two keys as an axis that grows while one of them is held: a tap steers a little. Let go, it is back at once.
struct HeldAxis : InputComposite {
    float first = 0.1f;    // where it begins
    float seconds = 0.2f;  // from nothing to fully moved

    std::span<const std::string_view> Parts() const override {
        static constexpr std::string_view parts[] = {"negative", "positive"};
        return parts;
    }
    InputValue Read(const CompositeParts& parts) const override {
        const float held = std::abs(parts.Axis(1)) - std::abs(parts.Axis(0));
        const bool goesOn = readInFrame >= Time::Frame() - 1 && value * held > 0;
        if (!goesOn) value = first * held;
        else if (readInFrame != Time::Frame()) value = MoveTowards(value, held, Time::Delta() / seconds);
        readInFrame = Time::Frame();
        return value;
    }
    float Magnitude(const CompositeParts& parts) const override { return 1; }

private:
    mutable float value = 0;
    mutable int readInFrame = -2;
};
DESCRIBE(HeldAxis) {
    FIELD(first);
    FIELD(seconds);
}
const InputComposite::Registration<HeldAxis> registered("HeldAxis");

}  // namespace

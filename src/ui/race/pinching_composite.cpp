// Two fingers that pinch or spread, as one axis.
#include "engine/input/composite.h"

namespace {

struct PinchingComposite : InputComposite {
    float negativeScale = 1, positiveScale = 1;   // for fingers that spread, and that come together

    std::span<const std::string_view> Parts() const override {
        static constexpr std::string_view parts[] = {"firstTouch", "secondTouch"};
        return parts;
    }

    InputValue Read(const CompositeParts& parts) const override {
        TouchState first = ReadTouch(parts, 0), second = ReadTouch(parts, 1);
        if (first.phase != TouchPhase::Moved || second.phase != TouchPhase::Moved) return {};
        float distance = Distance(first.position, second.position);
        if (distance == 0) return {};
        float change = Distance(first.startPosition, second.startPosition) / distance - 1;
        return change * (change < 0 ? negativeScale : positiveScale);
    }
    float Magnitude(const CompositeParts&) const override { return 1; }

private:
    // Of several touches, one that is under way counts.
    static TouchState ReadTouch(const CompositeParts& parts, size_t part) {
        TouchState best;
        for (const Control* control : parts.Controls(part))
            if (TouchState touch = control->Touch(); best.phase == TouchPhase::None) best = touch;
        return best;
    }
};
DESCRIBE(PinchingComposite) {
    FIELD(negativeScale);
    FIELD(positiveScale);
}
const InputComposite::Registration<PinchingComposite> pinching("Pinching");

}  // namespace

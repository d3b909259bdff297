// The tilt of a device as an axis.
#include "engine/input/composite.h"

namespace {

struct VectorToAxisComposite : InputComposite {
    std::span<const std::string_view> Parts() const override {
        static constexpr std::string_view parts[] = {"vector3Input"};
        return parts;
    }
    InputValue Read(const CompositeParts& parts) const override { return parts.Value(0).As<Vector3>().x; }
    float Magnitude(const CompositeParts&) const override { return 1; }
};
DESCRIBE(VectorToAxisComposite) {}
const InputComposite::Registration<VectorToAxisComposite> registered("VectorToAxis");

}  // namespace

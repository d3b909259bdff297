#include "engine/input/control.h"

#include "engine/input/device.h"
#include "engine/input/detail/control_path.h"
#include "engine/input/detail/input_frame.h"

namespace {

constexpr float kZoneBegins = 0.125f, kZoneEnds = 0.925f;

float Through(float value) {
    float size = std::abs(value);
    if (size <= kZoneBegins) return 0;
    return std::copysign(std::min((size - kZoneBegins) / (kZoneEnds - kZoneBegins), 1.f), value);
}

}  // namespace

InputValue Control::Value() const {
    if (!device->IsEnabled()) return {};
    if (channel >= 0) {
        float value = source->raw.at[static_cast<size_t>(channel)];
        if (half != 0) value = std::max(value * half, 0.f);
        return zone == Zone::Axis ? Through(value) : value;
    }
    InputValue value = source->raw;
    for (const Control* other : anyOf) value.at[0] = std::max(value.at[0], other->Value().at[0]);
    if (zone == Zone::None) return value;
    auto vector = value.As<Vector2>();
    float length = vector.Length();
    if (length == 0) return value;
    if (zone == Zone::Dpad) return vector / std::max(length, 1.f);
    return vector * (Through(length) / length);
}

bool Control::Write(const InputValue& value) {
    InputValue next = source->raw;
    if (channel < 0) {
        next = value;
    } else {
        float& number = next.at[static_cast<size_t>(channel)];
        if (half == 0) number = value.at[0];
        else if (value.at[0] != 0 || number * half > 0) number = value.at[0] * half;  // letting go keeps the other side
    }
    return std::exchange(source->raw, next) != next;
}

bool Control::IsNamed(std::string_view text) const {
    return MatchesName(text, name) || std::any_of(aliases.begin(), aliases.end(), [&](auto& alias) { return MatchesName(text, alias); });
}

bool Control::IsByMouse() const { return byMouse || (source->parent && source->parent->byMouse); }

TouchPhase Control::Phase() const {
    return static_cast<TouchPhase>(children[static_cast<size_t>(TouchPart::Phase)]->Read<int>());
}

TouchState Control::Touch() const {
    TouchState state;
    if (kind != ControlKind::Touch) return state;
    auto part = [&](TouchPart part) { return children[static_cast<size_t>(part)]; };
    state.id = part(TouchPart::Id)->Read<int>();
    state.phase = Phase();
    state.position = part(TouchPart::Position)->Read<Vector2>();
    state.startPosition = part(TouchPart::StartPosition)->Read<Vector2>();
    state.delta = part(TouchPart::Delta)->Read<Vector2>();
    state.byMouse = byMouse;
    return state;
}

#include "engine/input/processor.h"

#include "engine/input/detail/named_thing.h"

static NamedClasses& KnownProcessors() {
    static auto& known = *new NamedClasses;
    return known;
}

void InputProcessor::Register(std::string name, const std::type_info& type) { KnownProcessors().Add(std::move(name), type); }

std::vector<Ref<InputProcessor>> InputProcessor::Read(std::string_view text) {
    std::vector<Ref<InputProcessor>> processors;
    for (const NamedCall& call : ReadCalls(text))
        if (Ref<Object> made = KnownProcessors().Make(call)) processors.push_back(made.As<InputProcessor>());
    return processors;
}

namespace {

struct InvertProcessor : InputProcessor {
    InputValue Process(InputValue value) const override { return -value.As<float>(); }
};
struct InvertVector2Processor : InputProcessor {
    bool invertX = true, invertY = true;
    InputValue Process(InputValue value) const override {
        return Vector2{invertX ? -value.at[0] : value.at[0], invertY ? -value.at[1] : value.at[1]};
    }
};
struct ScaleProcessor : InputProcessor {
    float factor = 1;
    InputValue Process(InputValue value) const override { return value.As<float>() * factor; }
};
struct ScaleVector2Processor : InputProcessor {
    float x = 1, y = 1;
    InputValue Process(InputValue value) const override { return value.As<Vector2>() * Vector2{x, y}; }
};

// Nothing below min, all from max on.
struct DeadZoneProcessor : InputProcessor {
    float min = 0.125f, max = 0.925f;
    float Through(float size) const { return max > min ? Clamp01((size - min) / (max - min)) : size > min; }
};
struct AxisDeadzoneProcessor : DeadZoneProcessor {
    InputValue Process(InputValue value) const override { return std::copysign(Through(std::abs(value.at[0])), value.at[0]); }
};
struct StickDeadzoneProcessor : DeadZoneProcessor {
    InputValue Process(InputValue value) const override {
        auto stick = value.As<Vector2>();
        float length = stick.Length();
        return length > 0 ? stick * (Through(length) / length) : stick;
    }
};

DESCRIBE(InvertProcessor) {}
DESCRIBE(InvertVector2Processor) {
    FIELD(invertX);
    FIELD(invertY);
}
DESCRIBE(ScaleProcessor) { FIELD(factor); }
DESCRIBE(ScaleVector2Processor) {
    FIELD(x);
    FIELD(y);
}
DESCRIBE(DeadZoneProcessor) {
    FIELD(min);
    FIELD(max);
}
DESCRIBE(AxisDeadzoneProcessor) {}
DESCRIBE(StickDeadzoneProcessor) {}

const InputProcessor::Registration<InvertProcessor> invert("Invert");
const InputProcessor::Registration<InvertVector2Processor> invertVector2("InvertVector2");
const InputProcessor::Registration<ScaleProcessor> scale("Scale");
const InputProcessor::Registration<ScaleVector2Processor> scaleVector2("ScaleVector2");
const InputProcessor::Registration<AxisDeadzoneProcessor> axisDeadzone("AxisDeadzone");
const InputProcessor::Registration<StickDeadzoneProcessor> stickDeadzone("StickDeadzone");

}  // namespace

#include "engine/input/composite.h"

#include "engine/input/detail/named_thing.h"

static NamedClasses& KnownComposites() {
    static auto& known = *new NamedClasses;
    return known;
}

void InputComposite::Register(std::string name, const std::type_info& type) { KnownComposites().Add(std::move(name), type); }

Ref<InputComposite> InputComposite::Read(std::string_view text) {
    std::vector<NamedCall> calls = ReadCalls(text);
    return calls.empty() ? Ref<InputComposite>() : KnownComposites().Make(calls[0]).As<InputComposite>();
}

namespace {

// Two controls against each other; both held give nothing.
struct AxisComposite : InputComposite {
    enum { kNegative, kPositive };
    std::span<const std::string_view> Parts() const override {
        static constexpr std::string_view parts[] = {"negative", "positive"};
        return parts;
    }
    InputValue Read(const CompositeParts& parts) const override {
        return std::abs(parts.Axis(kPositive)) - std::abs(parts.Axis(kNegative));
    }
};

enum class VectorMode { DigitalNormalized, Digital, Analog };  // in the order of the numbers that documents hold

struct VectorComposite : InputComposite {
    VectorMode mode = VectorMode::DigitalNormalized;
    enum { kUp, kDown, kLeft, kRight };
    std::span<const std::string_view> Parts() const override {
        static constexpr std::string_view parts[] = {"up", "down", "left", "right"};
        return parts;
    }
    InputValue Read(const CompositeParts& parts) const override {
        auto read = [&](size_t part) { return mode == VectorMode::Analog ? parts.Axis(part) : parts.IsPressed(part) ? 1.f : 0.f; };
        Vector2 value{read(kRight) - read(kLeft), read(kUp) - read(kDown)};
        return mode == VectorMode::DigitalNormalized ? value.Normalized() : value;
    }
};

// The second control, but only while the first one is held.
struct ModifierComposite : InputComposite {
    int modifiersOrder = 0;  // 1: a button must go down after the modifier
    enum { kModifier, kBinding };
    std::span<const std::string_view> Parts() const override {
        static constexpr std::string_view parts[] = {"modifier", "binding"};
        return parts;
    }
    InputValue Read(const CompositeParts& parts) const override {
        if (!parts.IsPressed(kModifier)) return {};
        bool ordered = modifiersOrder == 1 && parts.IsButton(kBinding);
        return ordered && parts.PressedAt(kBinding) < parts.PressedAt(kModifier) ? InputValue() : parts.Value(kBinding);
    }
};

DESCRIBE_ENUM(VectorMode, DigitalNormalized, Digital, Analog);
DESCRIBE(AxisComposite) {}
DESCRIBE(VectorComposite) { FIELD(mode); }
DESCRIBE(ModifierComposite) { FIELD(modifiersOrder); }

const InputComposite::Registration<AxisComposite> axis("1DAxis");
const InputComposite::Registration<VectorComposite> vector("2DVector");
const InputComposite::Registration<ModifierComposite> modifier("OneModifier");

}  // namespace

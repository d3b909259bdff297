#include "engine/input/detail/bound_input.h"

#include "engine/core/log.h"
#include "engine/input/detail/control_path.h"
#include "engine/input/detail/named_thing.h"

static InputValue Processed(InputValue value, const BoundInput::Processors& processors) {
    for (const Ref<InputProcessor>& processor : processors) value = processor->Process(value);
    return value;
}

BoundInput::BoundInput(const InputBinding& binding) : processors(InputProcessor::Read(binding.EffectiveProcessors())) {
    if (binding.isComposite) composite = InputComposite::Read(binding.EffectivePath());
    parts.resize(composite ? composite->Parts().size() : binding.isComposite ? 0 : 1);
}

void BoundInput::AddControls(std::vector<Control*> found) {
    if (parts.empty()) return;
    parts[0].controls = std::move(found);
    parts[0].processors.resize(parts[0].controls.size());
}

void BoundInput::AddPart(const InputBinding& binding, std::vector<Control*> found) {
    if (!composite) return;
    auto names = composite->Parts();
    auto at = std::find_if(names.begin(), names.end(), [&](std::string_view name) { return SameText(name, binding.name); });
    if (at == names.end()) return LogWarning("The binding of " + binding.action + " has a part \"" + binding.name + "\" that its composite does not know");
    Part& part = parts[static_cast<size_t>(at - names.begin())];
    auto own = binding.EffectiveProcessors().empty() ? nullptr : std::make_shared<Processors>(InputProcessor::Read(binding.EffectiveProcessors()));
    for (Control* control : found) {
        part.controls.push_back(control);
        part.processors.push_back(own);
    }
}

std::optional<BoundInput::Press> BoundInput::ReadPress(const std::string& text) {
    std::optional<Press> press;
    for (const NamedCall& call : ReadCalls(text)) {
        if (!SameText(call.name, "Press")) {
            LogWarning("The input knows no interaction \"" + call.name + "\"");
            continue;
        }
        press = Press{call.parameters.Get("pressPoint", 0.f), call.parameters.Get("behavior", 0)};
        if (press->point <= 0) press->point = 0.5f;
    }
    return press;
}

const Control* BoundInput::Strongest(const Part& part) const {
    const Control* best = nullptr;
    float most = 0;
    for (const Control* control : part.controls) {
        float magnitude = Value(*control).Magnitude();
        if (magnitude > most) most = magnitude, best = control;
    }
    return best;
}

InputValue BoundInput::Value(size_t at) const {
    const Part& part = parts[at];
    const Control* strongest = Strongest(part);
    if (!strongest) return {};
    auto place = std::find(part.controls.begin(), part.controls.end(), strongest) - part.controls.begin();
    const auto& own = part.processors[static_cast<size_t>(place)];
    return own ? Processed(strongest->Value(), *own) : strongest->Value();
}

bool BoundInput::IsButton(size_t part) const {
    return std::any_of(parts[part].controls.begin(), parts[part].controls.end(), [](Control* c) { return c->kind == ControlKind::Button; });
}

int BoundInput::PressedAt(size_t part) const {
    int first = 0;
    for (const Control* control : parts[part].controls)
        if (int at = control->PressedAt(); at > 0 && (first == 0 || at < first)) first = at;
    return first;
}

InputValue BoundInput::Read() const {
    if (parts.empty()) return {};
    return Processed(composite ? composite->Read(*this) : Value(0), processors);
}

float BoundInput::Magnitude() const {
    if (parts.empty()) return 0;
    if (!composite) return Value(0).Magnitude();
    return composite->Read(*this) == InputValue() ? 0 : composite->Magnitude(*this);
}

const Control* BoundInput::Moved() const {
    for (const Part& part : parts)
        if (const Control* control = Strongest(part)) return control;
    return nullptr;
}

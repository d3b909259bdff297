/*
 * Turns the movement of controls into the phases and events of an action. Enabling resolves the
 * map's bindings into bound inputs and watches their controls; React then picks a rule by press or
 * type, and Raise sets the phase and calls the listeners. A listener may disable or rebind the
 * action in the midst of this, which destroys the bound inputs, so `generation` counts each such
 * loss and the code checks it before it goes on.
 */
#include "engine/input/action.h"

#include "engine/input/action_asset.h"
#include "engine/input/detail/bound_input.h"
#include "engine/input/detail/input_frame.h"
#include "engine/time/clock.h"

namespace {

constexpr float kPressPoint = 0.5f, kReleasePoint = 0.375f;  // apart, so that a trembling trigger presses once

std::vector<InputAction*>& Enabled() {
    static auto& actions = *new std::vector<InputAction*>;
    return actions;
}
// Holds references, so an action that ended while it waited here reads as empty and is passed
// over.
std::vector<Ref<InputAction>>& Unchecked() {
    static auto& actions = *new std::vector<Ref<InputAction>>;
    return actions;
}

}  // namespace

InputAction::InputAction(std::string name, InputActionType type) : name(std::move(name)), type(type) {}
InputAction::~InputAction() = default;

// --- enabling ---

void InputAction::Enable() {
    if (IsEnabled() || !map) return;
    phase = InputPhase::Waiting;
    Enabled().push_back(this);
    FindControls();
}

void InputAction::Disable() {
    if (!IsEnabled()) return;
    bool active = phase != InputPhase::Waiting;
    ForgetControls();
    std::erase(Enabled(), this);
    phase = InputPhase::Disabled;
    // Raised last, so that a listener finds the action already disabled and can enable it again.
    if (active) OnCancelled(InputContext{*this, InputPhase::Cancelled, nullptr, Time::UnscaledNow()});
}

// Unlike Disable, this raises no OnCancelled, even when the action was under way. Without a map,
// Enable does nothing.
void InputAction::LeaveMap() {
    ForgetControls();
    std::erase(Enabled(), this);
    phase = InputPhase::Disabled;
    map = nullptr;
}

void InputAction::ForgetControls() {
    for (auto& binding : bound) binding->ForEachControl([this](Control& control) { InputFrame::Unwatch(control, *this); });
    bound.clear();
    // The driver points into `bound`, which is gone now.
    driver = nullptr;
    ++generation;
}

void InputAction::FindControls() {
    std::vector<bool> pressed;
    // Carried over by position, so that a press held through the rebuild does not start a second
    // time.
    for (auto& binding : bound) pressed.push_back(binding->pressed);
    ForgetControls();
    const InputActionAsset* asset = map->Asset();
    auto find = [&](const InputBinding& binding) {
        std::vector<Control*> found;
        // A binding that the mask shuts out still gets its bound input, only without controls, so
        // the positions stay the same.
        if (asset && asset->BindingMask() && !asset->BindingMask()->Matches(binding)) return found;
        found = InputDevices::Find(binding.EffectivePath());
        if (asset && asset->Devices())
            std::erase_if(found, [&](Control* control) { return !asset->Devices()->Contains(Ref<InputDevice>(control->device)); });
        return found;
    };
    std::vector<Ref<InputProcessor>> ownProcessors = InputProcessor::Read(processors);
    for (const InputBinding& binding : map->Bindings()) {
        if (binding.action != name) continue;
        if (binding.isPartOfComposite) {
            // A part joins the composite made last, so it must follow it in the map's list.
            if (!bound.empty()) bound.back()->AddPart(binding, find(binding));
            continue;
        }
        auto& made = bound.emplace_back(std::make_unique<BoundInput>(binding));
        if (!binding.isComposite) made->AddControls(find(binding));
        made->SetActionProcessors(ownProcessors);
        // Interactions of the binding replace those of the action; they are not joined.
        made->press = BoundInput::ReadPress(binding.EffectiveInteractions().empty() ? interactions : binding.EffectiveInteractions());
    }
    bool hearsMouse = false;
    for (size_t i = 0; i < bound.size(); ++i)
        bound[i]->ForEachControl([&](Control& control) {
            InputFrame::Watch(control, this, i);
            hearsMouse |= control.device->layout == "Mouse";
        });
    // A second pass, since one mouse control in any binding sets the flag for all of them.
    for (size_t i = 0; i < bound.size(); ++i) {
        bound[i]->skipsMouseTouch = hearsMouse;
        bound[i]->pressed = i < pressed.size() && pressed[i];
    }
    if (!std::exchange(unchecked, true)) Unchecked().push_back(this);
}

void InputAction::FindControlsAgain() {
    std::vector<Ref<InputAction>> all(Enabled().begin(), Enabled().end());
    for (const Ref<InputAction>& action : all)
        if (action->IsEnabled()) action->FindControls();
}

void InputAction::CheckInitialStates() {
    if (Unchecked().empty()) return;
    // The list is taken out and the flag cleared before the check, so an action that a listener
    // rebinds now is queued for the next call.
    for (const Ref<InputAction>& action : std::exchange(Unchecked(), {}))
        if (action && std::exchange(action->unchecked, false) && action->IsEnabled()) action->CheckState();
}

// What is held already counts as moved now; what was under way and has lost its control ends.
void InputAction::CheckState() {
    if (phase != InputPhase::Waiting) {
        if (!Strongest()) {
            phase = InputPhase::Waiting;
            OnCancelled(InputContext{*this, InputPhase::Cancelled, nullptr, Time::UnscaledNow()});
        }
        return;
    }
    if (!initialStateCheck && type != InputActionType::Value) return;
    // React calls listeners, which may replace `bound`; the loop then stops.
    int begun = generation;
    for (size_t i = 0; i < bound.size() && generation == begun; ++i)
        if (const Control* control = bound[i]->Moved()) React(i, control);
}

// --- following the controls ---

void InputAction::React(size_t at, const Control* control) {
    if (at >= bound.size()) return;
    BoundInput& binding = *bound[at];
    if (binding.skipsMouseTouch && control->IsByMouse()) return;
    if (binding.press) return ReactByPress(binding, control);
    if (type == InputActionType::Value) return ReactAsValue(control);
    if (type == InputActionType::Button) return ReactAsButton(control);
    // For the remaining type each movement performs. A return to zero ends it without OnCancelled.
    driver = &binding;
    if (Raise(InputPhase::Performed, control) && binding.Magnitude() == 0) phase = InputPhase::Waiting;
}

// Null when nothing is above zero. A tie stays with the driver: of two at 0.7 the present driver
// is kept, so equal inputs do not take turns.
BoundInput* InputAction::Strongest() const {
    BoundInput* best = nullptr;
    float most = 0;
    for (auto& binding : bound) {
        float magnitude = binding->Magnitude();
        if (magnitude > most || (magnitude == most && magnitude > 0 && binding.get() == driver)) most = magnitude, best = binding.get();
    }
    return best;
}

void InputAction::ReactAsValue(const Control* control) {
    BoundInput* strongest = Strongest();
    if (!strongest) {
        if (phase != InputPhase::Waiting) Raise(InputPhase::Cancelled, control);
        return;
    }
    driver = strongest;
    InputValue value = driver->Read();
    bool begins = phase == InputPhase::Waiting;
    // The exchange stands first, so `last` is updated in every case. Motion counts as a change
    // even when its value equals the one before.
    bool changed = std::exchange(last, value) != value || control->IsMotion();
    if (begins && !Raise(InputPhase::Started, control)) return;
    if (begins || changed) Raise(InputPhase::Performed, control);
}

// With a magnitude of 0.6, then 0.4, then 0.3, the action starts and performs at 0.6, stays at
// 0.4, and is cancelled at 0.3.
void InputAction::ReactAsButton(const Control* control) {
    BoundInput* strongest = Strongest();
    float magnitude = strongest ? strongest->Magnitude() : 0;
    if (phase == InputPhase::Waiting && magnitude >= kPressPoint) {
        driver = strongest;
        if (Raise(InputPhase::Started, control)) Raise(InputPhase::Performed, control);
    } else if (phase != InputPhase::Waiting && magnitude < kReleasePoint) {
        Raise(InputPhase::Cancelled, control);
    }
}

// Keeps `pressed` for each binding instead of going by the phase. The release point is three
// quarters of the press point: 0.8 to press means below 0.6 to release. Behavior 0 performs on the
// press, 1 on the release, others on both.
void InputAction::ReactByPress(BoundInput& binding, const Control* control) {
    float magnitude = binding.Magnitude(), point = binding.press->point;
    int behavior = binding.press->behavior;
    if (!binding.pressed && magnitude >= point) {
        binding.pressed = true;
        driver = &binding;
        if (Raise(InputPhase::Started, control) && behavior != 1) Raise(InputPhase::Performed, control);
    } else if (binding.pressed && magnitude < point * (kReleasePoint / kPressPoint)) {
        binding.pressed = false;
        driver = &binding;
        if (behavior == 0 || Raise(InputPhase::Performed, control)) Raise(InputPhase::Cancelled, control);
    }
}

// False when a listener has disabled the action or rebuilt its bindings; the caller must then
// leave its bound inputs alone. Cancelled is only told to listeners: the phase itself goes back to
// Waiting.
bool InputAction::Raise(InputPhase next, const Control* control) {
    int before = generation;
    phase = next == InputPhase::Cancelled ? InputPhase::Waiting : next;
    auto& event = next == InputPhase::Started ? OnStarted : next == InputPhase::Performed ? OnPerformed : OnCancelled;
    event(InputContext{*this, next, control, Time::UnscaledNow()});
    return IsEnabled() && generation == before;
}

InputValue InputAction::Value() const { return driver ? driver->Read() : InputValue(); }
bool InputAction::IsPressed() const { return driver && driver->Magnitude() >= kPressPoint; }

// --- bindings ---

List<InputBinding> InputAction::Bindings() const {
    List<InputBinding> own;
    if (map) std::copy_if(map->bindings.begin(), map->bindings.end(), std::back_inserter(own), [&](auto& binding) { return binding.action == name; });
    return own;
}

// Counts only this action's bindings: in a map with fire, jump, fire, number 1 of fire is the
// third entry. Composites and their parts count singly.
InputBinding& InputAction::BindingAt(size_t binding) {
    if (map)
        for (InputBinding& candidate : map->bindings)
            if (candidate.action == name && binding-- == 0) return candidate;
    throw std::out_of_range("the action " + name + " has no such binding");
}

void InputAction::ApplyBindingOverride(size_t binding, std::string path) {
    BindingAt(binding).overridePath = std::move(path);
    // The watched controls came from the old path. A disabled action finds the new ones in Enable.
    if (IsEnabled()) FindControls();
}

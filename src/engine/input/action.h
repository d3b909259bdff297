// What the player can do, apart from the keys and sticks that do it:
//
//     controls->FindAction("Player/Gas")->ReadValue<float>();
//     action->OnPerformed += Bind<&Garage::OnClick>(this);     // void OnClick(const InputContext& context)
#pragma once

#include "engine/events/event.h"
#include "engine/input/binding.h"

class InputActionMap;
class InputActionAsset;
class BoundInput;
struct InputContext;

enum class InputActionType : uint8_t {
    Value,        // follows the control that is moved most: started, performed with each change, cancelled at rest
    Button,       // started and performed when it goes down, cancelled when it is let go
    PassThrough,  // performed with each change of any control
};

enum class InputPhase : uint8_t { Disabled, Waiting, Started, Performed, Cancelled };

class InputAction : public Object {
public:
    InputAction(std::string name, InputActionType type);
    ~InputAction() override;

    const std::string name;
    std::string id;
    const InputActionType type;
    std::string expectedControlType;      // "Vector2"
    std::string processors, interactions; // of all its bindings; a binding's own interactions count before these
    bool initialStateCheck = false;       // hears of what is held already when it is enabled; values always do
    std::string DisplayName() const override { return name; }

    Event<const InputContext&> OnStarted, OnPerformed, OnCancelled;

    bool IsEnabled() const { return phase != InputPhase::Disabled; }
    void Enable();
    void Disable();                       // cancels what is under way
    InputPhase Phase() const { return phase; }

    // Zero at rest and while disabled.
    template <class T>
    T ReadValue() const { return Value().As<T>(); }
    InputValue Value() const;
    bool IsPressed() const;               // moved by half or more

    // Its bindings, in the order of the document. The operations on bindings take places in this list.
    List<InputBinding> Bindings() const;
    void ApplyBindingOverride(size_t binding, std::string path);

    InputActionMap* Map() const { return map; }  // null when the document has ended

    // The engine's input uses what follows.
    void React(size_t binding, const Control* control);
    static void CheckInitialStates();     // of what was enabled since the last frame
    static void FindControlsAgain();      // devices came or went

private:
    friend class InputActionMap;
    friend class InputActionAsset;

    void FindControls();
    void ForgetControls();
    void CheckState();
    BoundInput* Strongest() const;        // null at rest
    void ReactAsValue(const Control* control);
    void ReactAsButton(const Control* control);
    void ReactByPress(BoundInput& binding, const Control* control);
    bool Raise(InputPhase next, const Control* control);  // answers whether the action still stands as before
    void LeaveMap();
    InputBinding& BindingAt(size_t binding);

    InputActionMap* map = nullptr;
    InputPhase phase = InputPhase::Disabled;
    std::vector<std::unique_ptr<BoundInput>> bound;
    BoundInput* driver = nullptr;         // the binding that it follows
    InputValue last;                      // that listeners have heard
    int generation = 0;                   // changes when the controls are found again
    bool unchecked = false;               // what is held already has not been looked at
};

// What a listener gets to know.
struct InputContext {
    InputAction& action;
    InputPhase phase;          // Started, Performed or Cancelled
    const Control* control;    // that caused it; null when none did
    double time;               // unscaled

    bool started() const { return phase == InputPhase::Started; }
    bool performed() const { return phase == InputPhase::Performed; }
    bool cancelled() const { return phase == InputPhase::Cancelled; }
    template <class T>
    T ReadValue() const { return action.ReadValue<T>(); }
};

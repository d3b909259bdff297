// The game's own input: the maps, actions and schemes of "InputCarController.bindings". Each instance has an action set of
// its own, in which nothing is enabled to begin with.
//
//     input->Player().Gas->ReadValue<float>();
//     input->Player().AddCallbacks(this);        // who is an IPlayerActions hears of all actions of that map
#pragma once

#include "engine/input/action_asset.h"

// What the maps of the wrapper have in common.
template <class Callbacks>
class InputMapActions {
public:
    const Ref<InputActionMap>& Get() const { return map; }
    // Lets the wrapper be passed wherever a reference to the map itself is wanted.
    operator const Ref<InputActionMap>&() const { return map; }
    void Enable() { map->Enable(); }
    void Disable() { map->Disable(); }
    bool enabled() const { return map->IsEnabled(); }

    // The instance hears when an action is started, performed and cancelled. It joins once, whoever asks again.
    void AddCallbacks(const Ref<Callbacks>& instance) {
        // Joining twice would add the handlers twice, and the instance would then hear each event
        // twice.
        if (!instance || callbacks.Contains(instance)) return;
        callbacks.push_back(instance);
        // One handler serves all three events of its action, so the listener has to tell from the
        // context which of them happened.
        for (auto& [action, handler] : HandlersOf(*instance))
            action->OnStarted += handler, action->OnPerformed += handler, action->OnCancelled += handler;
    }
    void RemoveCallbacks(const Ref<Callbacks>& instance) {
        // Handlers are taken off only if the instance was in the list, so removing a stranger does
        // nothing.
        if (callbacks.Remove(instance)) UnregisterCallbacks(instance);
    }
    // Leaves the callbacks list as it is, which is what allows SetCallbacks to call this while it
    // loops over that list.
    void UnregisterCallbacks(const Ref<Callbacks>& instance) {
        if (!instance) return;
        // These handlers are built afresh, not kept from AddCallbacks. Taking them off therefore
        // relies on two bindings of the same method and instance comparing equal.
        for (auto& [action, handler] : HandlersOf(*instance))
            action->OnStarted -= handler, action->OnPerformed -= handler, action->OnCancelled -= handler;
    }
    // In place of all that are registered.
    void SetCallbacks(const Ref<Callbacks>& instance) {
        // The handlers must come off before the list is cleared, because the list is the only
        // record of who is registered. With a null instance the map ends up without listeners, as
        // AddCallbacks then returns at once.
        for (const Ref<Callbacks>& registered : callbacks) UnregisterCallbacks(registered);
        callbacks.clear();
        AddCallbacks(instance);
    }

protected:
    using Handlers = std::vector<std::pair<Ref<InputAction>, Handler<const InputContext&>>>;
    // The base is built before the members of the derived class, so map is already set when their
    // initialisers look up the actions through it.
    explicit InputMapActions(Ref<InputActionMap> map) : map(std::move(map)) {}
    ~InputMapActions() = default;
    // Builds new pairs at each call. It must not be called from this class's constructor, where
    // the derived actions do not exist yet.
    virtual Handlers HandlersOf(Callbacks& instance) const = 0;  // in the order of the actions

    Ref<InputActionMap> map;
    List<Ref<Callbacks>> callbacks;
};

// A map's interface for listeners, IPlayerActions with a handler OnGas for each action, and its class PlayerActions.
#define INPUT_MAP(Map, ACTIONS)                                                                              \
    struct I##Map##Actions {                                                                                 \
        virtual ~I##Map##Actions() = default;                                                                \
        ACTIONS(INPUT_HANDLER)                                                                               \
    };                                                                                                       \
    class Map##Actions : public InputMapActions<I##Map##Actions> {                                           \
    public:                                                                                                  \
        explicit Map##Actions(const InputActionAsset& asset) : InputMapActions(asset.FindActionMap(#Map)) {} \
        ACTIONS(INPUT_ACTION)                                                                                \
    private:                                                                                                 \
        using Callbacks = I##Map##Actions;                                                                   \
        Handlers HandlersOf(Callbacks& instance) const override { return {ACTIONS(INPUT_BINDING)}; }         \
    };
// Turns Gas into a pure virtual OnGas, so a listener has to implement a handler for each action of
// its map. The text is not used here.
#define INPUT_HANDLER(Action, text) virtual void On##Action(const InputContext& context) = 0;
// The two adjacent literals join into one, so ShiftUp in the Player map is looked up as
// "Player/Shift Up". The map's name in front keeps apart actions that share a name, such as Point
// in UI and in BasicControl. The final true asks for an exception when the action is not found, so
// a mismatch with the bindings shows while the wrapper is being built.
#define INPUT_ACTION(Action, text) const Ref<InputAction> Action = map->Asset()->FindAction(map->name + "/" text, true);
// Makes one pair of the list that HandlersOf returns; the comma at the end separates it from the
// next. Callbacks is the alias that INPUT_MAP declares for the map's own interface.
#define INPUT_BINDING(Action, text) {Action, Bind<&Callbacks::On##Action>(&instance)},

// A list of actions that takes a macro and applies it to each row. INPUT_MAP runs it three times,
// for handlers, members and pairs, so a new row reaches all three, and listeners must then
// implement the new handler. The first entry is the C++ name and the second the name in the asset;
// they differ where the latter has a space, as in "Reset Car".
#define PLAYER_ACTIONS(ACTION)      \
    ACTION(Gas, "Gas")              \
    ACTION(Steering, "Steering")    \
    ACTION(Handbrake, "Handbrake")  \
    ACTION(NOS, "NOS")              \
    ACTION(ShiftUp, "Shift Up")     \
    ACTION(ShiftDown, "Shift Down") \
    ACTION(Escape, "Escape")        \
    ACTION(ResetCar, "Reset Car")   \
    ACTION(ChangeCamera, "Change Camera")
// Point, Click and ScrollWheel also stand in BASIC_CONTROL_ACTIONS. They are separate actions,
// found under "UI/" and "BasicControl/".
#define UI_ACTIONS(ACTION)                                       \
    ACTION(Navigate, "Navigate")                                 \
    ACTION(Submit, "Submit")                                     \
    ACTION(Cancel, "Cancel")                                     \
    ACTION(Point, "Point")                                       \
    ACTION(Click, "Click")                                       \
    ACTION(ScrollWheel, "ScrollWheel")                           \
    ACTION(MiddleClick, "MiddleClick")                           \
    ACTION(RightClick, "RightClick")                             \
    ACTION(TrackedDevicePosition, "TrackedDevicePosition")       \
    ACTION(TrackedDeviceOrientation, "TrackedDeviceOrientation") \
    ACTION(PointerMove, "PointerMove")                           \
    ACTION(Options, "Options")
#define BASIC_CONTROL_ACTIONS(ACTION)  \
    ACTION(MoveDelta, "MoveDelta")     \
    ACTION(Zoom, "Zoom")               \
    ACTION(DragMove, "DragMove")       \
    ACTION(Point, "Point")             \
    ACTION(Click, "Click")             \
    ACTION(PointerDown, "PointerDown") \
    ACTION(PointerUp, "PointerUp")     \
    ACTION(ScrollRect, "ScrollRect")   \
    ACTION(ScrollWheel, "ScrollWheel")
// MoveDelta is also an action of BasicControl, so a listener that implements both interfaces has
// one OnMoveDelta for the two.
#define DECAL_EDITOR_ACTIONS(ACTION) \
    ACTION(Move, "Move")             \
    ACTION(MoveDelta, "MoveDelta")   \
    ACTION(MovePress, "MovePress")

class InputCarController : public Object {
public:
    // Looks up the maps and their actions at once, so the wrappers' members are filled when it
    // returns.
    InputCarController();

    // The first argument is also the text by which the map is found in the asset: Player gives
    // "Player", IPlayerActions and PlayerActions. Renaming it here means renaming the map there.
    INPUT_MAP(Player, PLAYER_ACTIONS)
    INPUT_MAP(UI, UI_ACTIONS)
    INPUT_MAP(BasicControl, BASIC_CONTROL_ACTIONS)
    INPUT_MAP(DecalEditor, DECAL_EDITOR_ACTIONS)

    PlayerActions& Player() { return player; }
    UIActions& UI() { return ui; }
    BasicControlActions& BasicControl() { return basicControl; }
    DecalEditorActions& DecalEditor() { return decalEditor; }

    // Each scheme passes its own index member, so that one lookup does not overwrite another's.
    const InputControlScheme& KeyboardScheme() const { return Scheme("Keyboard", keyboardSchemeIndex); }
    const InputControlScheme& MobileScheme() const { return Scheme("Mobile", mobileSchemeIndex); }
    const InputControlScheme& GamePadScheme() const { return Scheme("GamePad", gamePadSchemeIndex); }
    const InputControlScheme& JoystickScheme() const { return Scheme("Joystick", joystickSchemeIndex); }

    // Has to stay declared before the four wrappers: members are built in the order of
    // declaration, and the wrappers' constructors read the asset.
    Ref<InputActionAsset> asset;
    void Enable() { asset->Enable(); }  // every map
    void Disable() { asset->Disable(); }
    void Dispose();  // ends the action set; nothing is left to use then

    List<Ref<InputAction>> Actions() const;
    List<InputBinding> Bindings() const;
    bool Contains(const InputAction& action) const { return asset->Contains(action); }
    // A bare name such as "Click" fits actions in two maps; "UI/Click" says which one is meant.
    Ref<InputAction> FindAction(std::string_view nameOrId, bool throwIfNotFound = false) const {
        return asset->FindAction(nameOrId, throwIfNotFound);
    }
    int FindBinding(const InputBinding& mask, Ref<InputAction>& action) const { return asset->FindBinding(mask, action); }
    const List<InputControlScheme>& ControlSchemes() const { return asset->ControlSchemes(); }
    const std::optional<InputBinding>& BindingMask() const { return asset->BindingMask(); }
    void SetBindingMask(std::optional<InputBinding> mask) { asset->SetBindingMask(std::move(mask)); }
    const std::optional<List<Ref<InputDevice>>>& Devices() const { return asset->Devices(); }
    void SetDevices(std::optional<List<Ref<InputDevice>>> devices) { asset->SetDevices(std::move(devices)); }

private:
    const InputControlScheme& Scheme(std::string_view name, int& index) const;

    PlayerActions player;
    UIActions ui;
    BasicControlActions basicControl;
    DecalEditorActions decalEditor;
    // Mutable because the const getters fill them on first use. They are not reset later, so they
    // count on the schemes keeping their order.
    mutable int keyboardSchemeIndex = -1, mobileSchemeIndex = -1, gamePadSchemeIndex = -1, joystickSchemeIndex = -1;
};

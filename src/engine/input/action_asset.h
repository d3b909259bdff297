// A bindings document: action maps, their actions and bindings, and the control schemes. Content holds them in files that end
// in ".bindings"; whoever wants a set of its own reads one from the text.
#pragma once

#include "engine/assets/asset.h"
#include "engine/input/action.h"

class InputActionMap : public Object {
public:
    ~InputActionMap() override;
    std::string name, id;
    std::string DisplayName() const override { return name; }
    const List<Ref<InputAction>>& Actions() const { return actions; }
    const List<InputBinding>& Bindings() const { return bindings; }
    Ref<InputAction> FindAction(std::string_view nameOrId) const;  // empty when there is none

    void Enable();
    void Disable();
    bool IsEnabled() const;   // any of its actions is

    InputActionAsset* Asset() const { return asset; }

private:
    friend class InputActionAsset;
    friend class InputAction;
    List<Ref<InputAction>> actions;
    List<InputBinding> bindings;
    InputActionAsset* asset = nullptr;
};

class InputActionAsset : public DataAsset {
public:
    ~InputActionAsset() override;
    // Throws JsonError when the text is no bindings document.
    static Ref<InputActionAsset> FromJson(std::string_view text);
    // An action set of one's own from the document of that name; throws when there is none.
    static Ref<InputActionAsset> Make(std::string_view documentName);

    const List<Ref<InputActionMap>>& Maps() const { return maps; }
    const List<InputControlScheme>& ControlSchemes() const { return controlSchemes; }
    Ref<InputActionMap> FindActionMap(std::string_view nameOrId) const;          // empty when there is none
    Ref<InputAction> FindAction(std::string_view nameOrId, bool throwIfNotFound = false) const;  // also "Map/Action"
    int FindControlSchemeIndex(std::string_view name) const;                     // -1 when there is none
    // The first binding that fits the mask: its place among the bindings of its action; -1 for none.
    int FindBinding(const InputBinding& mask, Ref<InputAction>& action) const;
    bool Contains(const InputAction& action) const;

    void Enable();
    void Disable();
    bool IsEnabled() const;   // any of its actions is

    // Only bindings that fit take part; a scheme's group restricts it to that scheme.
    const std::optional<InputBinding>& BindingMask() const { return bindingMask; }
    void SetBindingMask(std::optional<InputBinding> mask);
    // Only these devices take part; none: all.
    const std::optional<List<Ref<InputDevice>>>& Devices() const { return devices; }
    void SetDevices(std::optional<List<Ref<InputDevice>>> only);

    // The player's own choice of controls.
    std::string SaveBindingOverridesAsJson() const;
    void LoadBindingOverridesFromJson(std::string_view text);  // replaces those that there are; throws JsonError
    void RemoveAllBindingOverrides();

private:
    void FindControls();
    List<Ref<InputActionMap>> maps;
    List<InputControlScheme> controlSchemes;
    std::optional<InputBinding> bindingMask;
    std::optional<List<Ref<InputDevice>>> devices;
};

// An action that content refers to: { "asset": "@Controls", "action": "UI/Submit" }.
struct InputActionReference {
    Ref<InputActionAsset> asset;
    std::string action;
    Ref<InputAction> Get() const { return asset ? asset->FindAction(action) : nullptr; }
    bool operator==(const InputActionReference&) const = default;
};

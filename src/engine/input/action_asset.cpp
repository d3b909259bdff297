#include "engine/input/action_asset.h"

#include "engine/assets/content.h"
#include "engine/core/log.h"
#include "engine/input/detail/control_path.h"
#include "engine/storage/files.h"
#include "engine/text/words.h"

DESCRIBE(InputActionAsset) {}
DESCRIBE_ENUM(InputActionType, Value, Button, PassThrough);
DESCRIBE(InputActionReference) {
    FIELD(asset).MayBeEmpty();
    FIELD(action);
}

static Ref<InputActionAsset> ReadDocument(const std::string& path) {
    try {
        return InputActionAsset::FromJson(Files::Read(path).value_or(""));
    } catch (const JsonError& error) {
        throw ContentError(path + ":" + std::to_string(error.line) + ": " + error.what());
    }
}
static const Assets::Registration documents(".bindings", typeid(InputActionAsset), ReadDocument);

// --- bindings ---

static bool Shares(std::string_view groups, std::string_view others) {
    const List<std::string> known = Split(others, ";");
    return std::ranges::any_of(Split(groups, ";"), [&](const std::string& group) { return !group.empty() && known.Contains(group); });
}

bool InputBinding::Matches(const InputBinding& binding) const {
    auto fits = [](const std::string& wanted, const std::string& given) { return wanted.empty() || SameText(wanted, given); };
    return (groups.empty() || Shares(groups, binding.groups)) && fits(name, binding.name) && fits(id, binding.id) &&
           fits(path, binding.EffectivePath()) && fits(action, binding.action);
}

InputBinding InputBinding::MaskByGroup(std::string group) {
    InputBinding mask;
    mask.groups = std::move(group);
    return mask;
}

// --- maps ---

InputActionMap::~InputActionMap() {
    for (const Ref<InputAction>& action : actions) action->LeaveMap();
}

Ref<InputAction> InputActionMap::FindAction(std::string_view nameOrId) const {
    for (const Ref<InputAction>& action : actions)
        if (SameText(action->name, nameOrId) || action->id == nameOrId) return action;
    return {};
}

void InputActionMap::Enable() {
    for (const Ref<InputAction>& action : List(actions)) action->Enable();
}
void InputActionMap::Disable() {
    for (const Ref<InputAction>& action : List(actions)) action->Disable();
}
bool InputActionMap::IsEnabled() const {
    return std::any_of(actions.begin(), actions.end(), [](auto& action) { return action->IsEnabled(); });
}

// --- the document ---

static InputBinding ReadBinding(const Json& from) {
    InputBinding binding;
    binding.name = from.Get("name", "");
    binding.id = from.Get("id", "");
    binding.path = from.Get("path", "");
    binding.interactions = from.Get("interactions", "");
    binding.processors = from.Get("processors", "");
    binding.groups = from.Get("groups", "");
    binding.action = from.Get("action", "");
    binding.isComposite = from.Get("isComposite", false);
    binding.isPartOfComposite = from.Get("isPartOfComposite", false);
    return binding;
}

static Ref<InputAction> ReadAction(const Json& from) {
    std::string name = from.Get("name", ""), typeName = from.Get("type", "Value");
    auto type = EnumValue<InputActionType>(typeName);
    if (name.empty()) throw JsonError("an action has no name", from.Line());
    if (!type) throw JsonError("the action " + name + " has the unknown type \"" + typeName + '"', from.Line());
    auto action = New<InputAction>(name, *type);
    action->id = from.Get("id", "");
    action->expectedControlType = from.Get("expectedControlType", "");
    action->processors = from.Get("processors", "");
    action->interactions = from.Get("interactions", "");
    action->initialStateCheck = from.Get("initialStateCheck", false);
    return action;
}

static InputControlScheme ReadScheme(const Json& from) {
    InputControlScheme scheme{from.Get("name", ""), from.Get("bindingGroup", ""), {}};
    if (const Json* devices = from.Find("devices"))
        for (const Json& device : devices->Items()) scheme.devices.push_back({device.Get("devicePath", ""), device.Get("isOptional", false)});
    return scheme;
}

Ref<InputActionAsset> InputActionAsset::FromJson(std::string_view text) {
    Json document = Json::Parse(text, {.comments = true});
    const Json* maps = document.Find("maps");
    if (!maps) throw JsonError("a bindings document has \"maps\"", document.Line());
    auto asset = New<InputActionAsset>();
    asset->name = document.Get("name", "");
    for (const Json& from : maps->Items()) {
        auto map = New<InputActionMap>();
        map->name = from.Get("name", "");
        map->id = from.Get("id", "");
        if (const Json* actions = from.Find("actions"))
            for (const Json& action : actions->Items()) {
                map->actions.push_back(ReadAction(action));
                map->actions.back()->map = map.Get();
            }
        if (const Json* bindings = from.Find("bindings"))
            for (const Json& binding : bindings->Items()) {
                map->bindings.push_back(ReadBinding(binding));
                const std::string& action = map->bindings.back().action;
                if (!map->FindAction(action)) throw JsonError("a binding belongs to the missing action \"" + action + '"', binding.Line());
            }
        map->asset = asset.Get();
        asset->maps.push_back(std::move(map));
    }
    if (const Json* schemes = document.Find("controlSchemes"))
        for (const Json& scheme : schemes->Items()) asset->controlSchemes.push_back(ReadScheme(scheme));
    return asset;
}

Ref<InputActionAsset> InputActionAsset::Make(std::string_view documentName) {
    std::string path = Assets::FileOf(documentName, ".bindings");
    if (path.empty()) throw ContentError("there is no bindings document \"" + std::string(documentName) + '"');
    return ReadDocument(path);
}

InputActionAsset::~InputActionAsset() {
    for (const Ref<InputActionMap>& map : maps) {
        for (const Ref<InputAction>& action : map->actions) action->LeaveMap();
        map->asset = nullptr;
    }
}

Ref<InputActionMap> InputActionAsset::FindActionMap(std::string_view nameOrId) const {
    for (const Ref<InputActionMap>& map : maps)
        if (SameText(map->name, nameOrId) || map->id == nameOrId) return map;
    return {};
}

Ref<InputAction> InputActionAsset::FindAction(std::string_view nameOrId, bool throwIfNotFound) const {
    // An action's own name may hold a '/': "Start/Stop Engine".
    for (const Ref<InputActionMap>& map : maps) {
        if (Ref<InputAction> action = map->FindAction(nameOrId)) return action;
        size_t length = map->name.size();
        if (nameOrId.size() > length && nameOrId[length] == '/' && SameText(nameOrId.substr(0, length), map->name))
            if (Ref<InputAction> action = map->FindAction(nameOrId.substr(length + 1))) return action;
    }
    if (throwIfNotFound) throw std::invalid_argument(name + " has no action \"" + std::string(nameOrId) + '"');
    return {};
}

int InputActionAsset::FindControlSchemeIndex(std::string_view name) const {
    for (size_t i = 0; i < controlSchemes.size(); ++i)
        if (SameText(controlSchemes[i].name, name)) return static_cast<int>(i);
    return -1;
}

int InputActionAsset::FindBinding(const InputBinding& mask, Ref<InputAction>& action) const {
    for (const Ref<InputActionMap>& map : maps)
        for (const Ref<InputAction>& candidate : map->actions) {
            List<InputBinding> bindings = candidate->Bindings();
            for (size_t i = 0; i < bindings.size(); ++i)
                if (mask.Matches(bindings[i])) return action = candidate, static_cast<int>(i);
        }
    action = nullptr;
    return -1;
}

bool InputActionAsset::Contains(const InputAction& action) const { return action.Map() && action.Map()->Asset() == this; }

void InputActionAsset::Enable() {
    for (const Ref<InputActionMap>& map : List(maps)) map->Enable();
}
void InputActionAsset::Disable() {
    for (const Ref<InputActionMap>& map : List(maps)) map->Disable();
}
bool InputActionAsset::IsEnabled() const {
    return std::any_of(maps.begin(), maps.end(), [](auto& map) { return map->IsEnabled(); });
}

void InputActionAsset::SetBindingMask(std::optional<InputBinding> mask) {
    bindingMask = std::move(mask);
    FindControls();
}

void InputActionAsset::SetDevices(std::optional<List<Ref<InputDevice>>> only) {
    devices = std::move(only);
    FindControls();
}

void InputActionAsset::FindControls() {
    for (const Ref<InputActionMap>& map : maps)
        for (const Ref<InputAction>& action : map->actions)
            if (action->IsEnabled()) action->FindControls();
}

// --- the player's choice ---

std::string InputActionAsset::SaveBindingOverridesAsJson() const {
    Json::Array overrides;
    for (const Ref<InputActionMap>& map : maps)
        for (const InputBinding& binding : map->bindings) {
            if (!binding.overridePath && !binding.overrideInteractions && !binding.overrideProcessors) continue;
            Json entry = Json::MakeObject({{"action", map->name + '/' + binding.action}, {"id", binding.id}});
            if (binding.overridePath) entry.Set("path", *binding.overridePath);
            if (binding.overrideInteractions) entry.Set("interactions", *binding.overrideInteractions);
            if (binding.overrideProcessors) entry.Set("processors", *binding.overrideProcessors);
            overrides.push_back(std::move(entry));
        }
    return overrides.empty() ? "" : Json::MakeObject({{"bindings", std::move(overrides)}}).Text();
}

void InputActionAsset::RemoveAllBindingOverrides() {
    for (const Ref<InputActionMap>& map : maps)
        for (InputBinding& binding : map->bindings) binding.overridePath = binding.overrideInteractions = binding.overrideProcessors = std::nullopt;
    FindControls();
}

void InputActionAsset::LoadBindingOverridesFromJson(std::string_view text) {
    Json document = text.empty() ? Json() : Json::Parse(text);
    std::vector<std::pair<InputBinding*, const Json*>> found;
    if (const Json* overrides = document.Find("bindings"))
        for (const Json& entry : overrides->Items())
            for (const Ref<InputActionMap>& map : maps)
                for (InputBinding& binding : map->bindings)
                    if (!binding.id.empty() && binding.id == entry.Get("id", "")) found.emplace_back(&binding, &entry);
    RemoveAllBindingOverrides();
    for (auto [binding, entry] : found) {
        auto read = [entry = entry](const char* name) { return entry->Has(name) ? std::optional((*entry)[name].AsText()) : std::nullopt; };
        binding->overridePath = read("path");
        binding->overrideInteractions = read("interactions");
        binding->overrideProcessors = read("processors");
    }
    FindControls();
}

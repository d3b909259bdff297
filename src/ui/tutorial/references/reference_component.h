#pragma once

#include "engine/objects/scene_object.h"
#include "ui/tutorial/references/serializable_guid.h"

// Lets tutorials find its object while that is active: { "kind": "ReferenceComponent", "guid": "..." }.
class ReferenceComponent : public Component {
public:
    SerializableGuid id;

    void OnEnable();
    void OnDisable();
};

class TutorialComponentReferenceManager {
public:
    static void Register(const SerializableGuid& id, const Ref<ReferenceComponent>& component);  // in place of any other
    static void UnRegister(const SerializableGuid& id);                                          // whichever it is

    template <class T>
    static Ref<T> TryGetComponent(const SerializableGuid& id) {
        const auto found = _referenceComponents.find(id);
        return found != _referenceComponents.end() && found->second ? found->second->Get<T>() : nullptr;
    }

private:
    [[clang::no_destroy]] static inline std::map<SerializableGuid, Ref<ReferenceComponent>> _referenceComponents;
};

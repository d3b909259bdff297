/*
 * Enters a marker in a shared map under its GUID while it is enabled. The map holds one entry per
 * GUID, so markers enabled together need different ones.
 */
#include "ui/tutorial/references/reference_component.h"

DESCRIBE(ReferenceComponent) { Field("guid", &Self::id); }  // in content, "id" is a thing's name within its file

void ReferenceComponent::OnEnable() { TutorialComponentReferenceManager::Register(id, this); }
void ReferenceComponent::OnDisable() { TutorialComponentReferenceManager::UnRegister(id); }

void TutorialComponentReferenceManager::Register(const SerializableGuid& id, const Ref<ReferenceComponent>& component) {
    _referenceComponents[id] = component;
}

void TutorialComponentReferenceManager::UnRegister(const SerializableGuid& id) { _referenceComponents.erase(id); }

/*
 * Resolves the value behind a tutorial's reference, one method for each kind of source. The typed
 * field passes an Element: for a component it carries a lookup function, for other types a default
 * value that shows the wanted type. An empty TutorialValue means that nothing was found, and the
 * field then takes its type's default.
 */
#include "ui/tutorial/references/reference_kinds.h"

#include "engine/core/log.h"
#include "foundation/holders/global_variables_holder.h"
#include "ui/tutorial/graphs/step_graph.h"
#include "ui/tutorial/references/reference_component.h"

DESCRIBE(TutorialReference_Base) {}
DESCRIBE(TutorialReferenceDefaultValue) {}
DESCRIBE(HardTutorialReference) {
    FIELD(data);
    FIELD(component).MayBeEmpty();
}
DESCRIBE(RemoteTutorialReference) { FIELD(key); }
DESCRIBE(GraphDynamicTutorialReference) {
    FIELD(containerGraph);
    FIELD(dataKey);
}
DESCRIBE(GraphDynamicTutorialReferenceAllComponents) {}
DESCRIBE(GraphDynamicTutorialReferenceByAllComponents) {}
DESCRIBE(ChildButtonTutorialReference) {
    FIELD(indexReference);
    FIELD(transformReference);
}
DESCRIBE(ComponentTutorialReference) { Field("guid", &Self::id); }

namespace {
TutorialValue WantedOn(const SceneObject* object, const TutorialReference_Base::Element& wanted) {
    return object && wanted.on ? TutorialValue(wanted.on(*object)) : TutorialValue();
}
}  // namespace

Ref<TutorialReference_Base> TutorialReferenceSource::Literal(const Json& value) {
    const auto literal = New<HardTutorialReference>();
    literal->data = value;
    return literal;
}

void TutorialReferenceSource::ReportMissing(const std::type_info& wanted) {
    LogWarning("[Tutorial] The " + TypeName(wanted) + " that a step refers to is not in the scene");
}

TutorialValue HardTutorialReference::GetBaseObject(const Element& wanted) {
    // The lookup function is set only for component types, so it decides whether component or data
    // is read.
    return wanted.on ? WantedOn(component ? component->object : nullptr, wanted) : TutorialValueLike(wanted.none, data);
}

TutorialValue RemoteTutorialReference::GetBaseObject(const Element& wanted) {
    return std::visit(
        [this]<class T>(const T&) -> TutorialValue {
            // The visit serves only to learn the type held by wanted.none: an int reference looks
            // for a RemoteConfig_SO<int>. Texts and components are not arithmetic and get nothing.
            if constexpr (std::is_arithmetic_v<T>)
                if (const auto variable = GlobalVariablesHolder_SO::Instance()->GetRemoteVariable<RemoteConfig_SO<T>>(key))
                    return variable->GetValue();
            return {};
        },
        wanted.none);
}

TutorialValue GraphDynamicTutorialReference::GetBaseObject(const Element& wanted) {
    return containerGraph->GetData(dataKey, wanted.none);
}

TutorialValue GraphDynamicTutorialReferenceAllComponents::GetBaseObject(const Element& wanted) {
    const auto remembered = containerGraph->GetData<Ref<Component>>(dataKey);
    return WantedOn(remembered ? remembered->object : nullptr, wanted);
}

TutorialValue ChildButtonTutorialReference::GetBaseObject(const Element& wanted) {
    const Ref<Transform> parent = transformReference.GetObject();
    const int index = indexReference.GetObject();
    // With 3 children the indexes 0 to 2 are accepted; -1, 3 or a missing parent give an empty
    // value.
    const bool exists = parent && index >= 0 && index < parent->ChildCount();
    return WantedOn(exists ? parent->Child(index)->object : nullptr, wanted);
}

TutorialValue ComponentTutorialReference::GetBaseObject(const Element& wanted) {
    // The map lists markers only while they are enabled, so the first successful lookup has to
    // happen then. Until it does, each call tries again.
    if (!obj)
        if (const auto marker = TutorialComponentReferenceManager::TryGetComponent<ReferenceComponent>(id)) obj = marker->object;
    return WantedOn(obj.Get(), wanted);
}

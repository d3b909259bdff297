// Where the value of a TutorialReference can come from. Each kind serves every type.
#pragma once

#include "ui/tutorial/references/serializable_guid.h"
#include "ui/tutorial/references/tutorial_reference.h"

class TutorialStepGraph;

class TutorialReferenceDefaultValue : public TutorialReference_Base {
public:
    TutorialValue GetBaseObject(const Element&) override { return {}; }
};

class HardTutorialReference : public TutorialReference_Base {
public:
    Json data;                 // a number, a flag or a text
    Ref<Component> component;  // or this

    TutorialValue GetBaseObject(const Element& wanted) override;
};

// A number or a flag that can be changed from afar.
class RemoteTutorialReference : public TutorialReference_Base {
public:
    std::string key;

    TutorialValue GetBaseObject(const Element& wanted) override;
};

// What a graph of steps remembers.
class GraphDynamicTutorialReference : public TutorialReference_Base {
public:
    Ref<TutorialStepGraph> containerGraph;
    std::string dataKey;

    TutorialValue GetBaseObject(const Element& wanted) override;
};

// The wanted component beside the one that it remembers. Components are never saved, so both look in the same place.
class GraphDynamicTutorialReferenceAllComponents : public GraphDynamicTutorialReference {
public:
    TutorialValue GetBaseObject(const Element& wanted) override;
};
class GraphDynamicTutorialReferenceByAllComponents : public GraphDynamicTutorialReferenceAllComponents {};

class ChildButtonTutorialReference : public TutorialReference_Base {
public:
    TutorialReference<int> indexReference;
    TutorialReference<Transform> transformReference;

    TutorialValue GetBaseObject(const Element& wanted) override;
};

// On the object with the ReferenceComponent of that id.
class ComponentTutorialReference : public TutorialReference_Base {
public:
    SerializableGuid id;

    TutorialValue GetBaseObject(const Element& wanted) override;

private:
    Ref<SceneObject> obj;  // kept until it ends, also while it is switched off
};

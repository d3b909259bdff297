#pragma once

#include "engine/events/stored_event.h"
#include "engine/objects/scene_object.h"

// In place of an editor's buttons: gives its commands, in their order, when the scene starts.
//
//     { "kind": "AuthoringCommands", "commands": [{ "target": "#path", "call": "AddBezierPoint", "argument": { "z": 100 } }] }
class AuthoringCommands : public Component {
public:
    StoredEvent<> commands;
    Ref<SceneObject> thenActivate;  // what needs their work

    void Start();
};

// Content files: JSON with comments that people can read and change.
//
// A data asset:
//     { "kind": "GarageTable", "slots": 4, "first": "@SmallCar" }
//
// A template, and each object of a scene (NAME.scene: { "objects": [ ... ] }):
//     { "name": "Car", "active": false, "tag": "Player", "layer": "Torvex_Vehicle",
//       "position": [0, 1, 0], "rotation": [0, 90, 0], "scale": [1, 1, 1],
//       "components": [ { "kind": "Engine", "id": "engine", "idleRpm": 900 } ],
//       "children": [ { "template": "Wheel", "name": "Front left", "position": [-0.7, 0, 1.3], "set": { "Tyre/Mesh.radius": 0.3 } } ] }
//
// A child may say "within": "Frame/Buttons" to stand deeper in a template that was placed.
//
// "#engine" refers to the thing with that id in the same file, "@SmallCar" to an asset. An omitted reference to an object or
// component takes the child whose name is the member's. An object with "rect" has a place on the screen instead of in space.
#pragma once

#include "engine/objects/life.h"

// Throws ContentError, which names file, line and member.
Ref<Object> LoadContentFile(const std::string& path);                     // a data asset, or the root of a template
Ref<Object> MakeContent(Json json, const std::string& name);              // the same from what code has put together
std::vector<SceneObject*> LoadSceneFile(const std::string& path, Scene& scene);  // no hook has run

Json ReadContentJson(const std::string& path);

// A reference that was left empty and is not marked as one that may be. Tests ask for them.
struct EmptyReferenceIn {
    std::string where, member;
};
std::vector<EmptyReferenceIn> EmptyReferences(const SceneObject& root);

// Layers have names: content/layers.json tells them. 0 when there is none of that name, as for an object without one.
int LayerNamed(std::string_view name);
std::string LayerName(int layer);
uint32_t LayerMask(std::initializer_list<std::string_view> names);  // a missing one contributes no bit

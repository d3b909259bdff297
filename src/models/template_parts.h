// Puts templates together in code. No hook runs in them.
#pragma once

#include "engine/assets/asset.h"
#include "engine/objects/life.h"

SceneObject& BeginTemplate(std::string name);
SceneObject& AddPart(SceneObject& parent, std::string name, std::string_view layer = "Default");
SceneObject& AddCopy(SceneObject& parent, const SceneObject& original);
SceneObject& AddCopy(SceneObject& parent, const std::string& templateName, const Json& set = {});  // as content would place it
void AddTrigger(SceneObject& part, Vector3 center, Vector3 size);

// An asset that content has named. Throws ContentError when there is none.
template <class T>
Ref<T> NamedAsset(const std::string& name) {
    if (Ref<T> asset = Assets::Load<T>(name)) return asset;
    throw ContentError("there is no asset \"" + name + "\" of the class " + ClassTable::Of(typeid(T)).Name());
}

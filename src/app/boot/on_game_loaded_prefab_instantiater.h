#pragma once

#include "engine/assets/asset.h"
#include "engine/objects/scene_object.h"

// The objects that are there for the whole run, whatever the scene: they carry the managers.
class OnGameLoadedPrefabInstantiater : public DataAsset {
public:
    List<Ref<SceneObject>> list;                     // their templates, in the order in which they are made
    static const List<Ref<SceneObject>>& Objects();  // that were made

    static Routine InstantiatePrefabs();  // one a frame
    // Ends every scene and all of them, and begins the game anew.
    static Routine ReloadAllPrefabs(Handler<> onUnloaded);
    static Routine Exit();
};

#pragma once

#include "engine/objects/component.h"
#include "foundation/init/hooks.h"
#include "foundation/scenes/additive_scene_loader_controller.h"

// Loads the parts of the level that its owner manages. The common hub hears AdditiveScenesLoaded when they are there, or
// AdditiveScenesFailed when the level cannot be played.
class AdditiveSceneLoader : public Component, public ISubManager {
public:
    void InitAwake() override;
    void OnEnableInit() override {}
    void OnDisableInit() override { UnloadAdditiveScenes(); }
    void UnloadAdditiveScenes(Handler<> unloaded = {});

protected:
    virtual void InitSceneNames() = 0;  // fills sceneInfos
    virtual bool SpreadPrefabScenes() const { return false; }
    virtual void LoadAdditiveScenes();
    virtual void OnAdditiveScenesLoaded();
    virtual void OnAdditiveScenesFailed(std::string part);

    List<SceneInfo> sceneInfos;
    Ref<AdditiveSceneLoaderController> controller;

private:
    Routine Load();
    Routine TellLoaded();
};

// Those that the content names.
class ListAdditiveSceneLoader : public AdditiveSceneLoader {
public:
    List<SceneNames> sceneNamesToLoad;
    bool setActiveScene = false;
    SceneNames activeScene = SceneNames::Main_Menu;

protected:
    void InitSceneNames() override;
    void OnAdditiveScenesLoaded() override;
};

#pragma once

#include "foundation/scenes/additive_scene_loader.h"

// Brings the chosen track into the race scene: the scene in which it lies, and its own template.
class TrackLoadSceneManager : public AdditiveSceneLoader {
protected:
    void InitSceneNames() override;
    bool SpreadPrefabScenes() const override { return true; }
};

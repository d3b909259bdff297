#pragma once

#include "engine/assets/asset.h"

class AudioClip;
class PhysicsMaterial;
class SceneObject;

// How tyres behave on one kind of ground.
class GroundMaterialFrictions : public Object {
public:
    Ref<PhysicsMaterial> groundMaterial;  // of the colliders that this entry is for
    float forwardStiffness = 1;           // factors on the grip
    float sidewaysStiffness = 1;
    float slip = 0.25f;                // total slip from which a wheel skids
    float damp = 1;                    // N·m·s, what slows the turning wheel
    float volume = 1;                  // of the skid sound, 0 to 1
    Ref<SceneObject> groundParticles;  // templates
    Ref<AudioClip> groundSound;
    Ref<SceneObject> skidmark;
};

struct SplatmapIndexes {
    int index = 0;  // in `frictions`
};

// Which entries the texture layers of a terrain stand for.
class TerrainFrictions : public Object {
public:
    Ref<PhysicsMaterial> groundMaterial;  // of the terrain's collider
    List<SplatmapIndexes> splatmapIndexes;
};

// The kinds of ground: the asset "Torvex_GroundMaterials". The place in `frictions` is a ground's index, and the first entry
// holds wherever none fits.
class Torvex_GroundMaterials : public DataAsset {
public:
    static const Ref<Torvex_GroundMaterials>& Instance();  // empty when there is no such asset

    List<Ref<GroundMaterialFrictions>> frictions;
    List<Ref<TerrainFrictions>> terrainFrictions;

    // For authors: gives every particle template the component that wheels need.
    void CheckWheelPrefabsForMissingScript();
};

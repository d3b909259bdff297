#pragma once

#include "engine/assets/asset.h"
#include "engine/objects/component.h"

// Which textures a terrain shows where.
class TerrainData : public DataAsset {
public:
    Vector3 size;            // m
    int alphamapWidth = 0;   // cells along x
    int alphamapHeight = 0;  // cells along z
    List<float> alphamap;    // how much of each texture shows, 0 to 1: by z, then x, then texture
};

// Ground whose surface changes from place to place. Its corner of the smallest x and z stands at the object's position;
// the collider on the same object is what one drives on.
class Terrain : public Component {
public:
    Ref<TerrainData> terrainData;
};

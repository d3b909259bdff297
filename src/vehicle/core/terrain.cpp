/*
 * Lists the fields of terrains and their texture data.
 */
#include "vehicle/core/terrain.h"

DESCRIBE(TerrainData) {
    FIELD(size);
    FIELD(alphamapWidth);
    FIELD(alphamapHeight);
    FIELD(alphamap);
}
DESCRIBE(Terrain) { FIELD(terrainData); }

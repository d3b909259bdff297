#include "vehicle/core/terrain.h"

DESCRIBE(TerrainData) {
    Field("size", &TerrainData::size);
    Field("alphamapWidth", &TerrainData::alphamapWidth);
    Field("alphamapHeight", &TerrainData::alphamapHeight);
    Field("alphamap", &TerrainData::alphamap);
}
DESCRIBE(Terrain) { Field("terrainData", &Terrain::terrainData); }

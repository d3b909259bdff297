// The road itself, as shapes between two distances within one section.
#pragma once

#include "engine/core/object.h"

class CollisionMesh;
class Facets;
class Road;

// For the shader Highway: metres across and along, and in the colour how covered (red) and how lit (green) it is.
void AddAsphalt(Facets& facets, const Road& road, float from, float to);
void AddOutlines(Facets& facets, const Road& road, float from, float to);

// All the way round in one piece each, so that nothing catches on a seam.
Ref<CollisionMesh> MakeRoadSurface(const Road& road);
Ref<CollisionMesh> MakeRoadBarriers(const Road& road);

#pragma once

#include "engine/assets/layer_set.h"
#include "engine/objects/transform.h"

// Stands a display on the road below its parent, and stretches it from edge to edge.
class HologramRoadFit : public Component {
public:
    Ref<Transform> panel, floor;  // one metre wide as they are made
    LayerSet groundMask, roadSideMask;
    float groundProbeHeight = 4;       // m above the parent
    float groundProbeLength = 12;      // m
    float sideMargin = 0.6f;           // m left free at each edge
    Vector2 halfWidthRange = {3, 20};  // m: the least, and how far it looks
    float fallbackHalfWidth = 10.5f;   // m, where it finds no edge
    bool fitOnEnable = false;
    bool faceMainCamera = false;

    void Fit();
    float SideDistance(Vector3 origin, Vector3 direction) const;

    void OnEnable();
};

#pragma once

#include "engine/objects/scene_object.h"
#include "foundation/events/subscriptions.h"

class Camera;
class Renderer;

// Lets cameras see a road's whole land, and leaves out the props that have sunk into the distance.
class RoadView : public Component {
public:
    float viewDistance = 5000;         // m; 0: as far as the camera's own
    List<Ref<Renderer>> sinkingProps;  // their material's "_Reach" tells where they are gone

    void OnEnable();
    void OnDisable();

private:
    void OnBeforeRender(Camera& camera);

    bool hasMeshes = false;
    Subscriptions subscriptions{this};
};

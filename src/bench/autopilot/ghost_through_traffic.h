// Lets a car drive through the traffic, and gives back what it found.
#pragma once

#include "engine/physics/collider.h"

class GhostThroughTraffic {
public:
    void Begin(const SceneObject& car);
    void End();
    void LookForNewTraffic();  // now and then
    // For as long as it stands where it was put, rivals and police drive through it as well.
    void StepAside(const SceneObject& car);
    void StepBack();
    bool IsOn() const { return on; }
    int GhostedTraffic() const { return ghostedTraffic; }
    int DefaultLayerColliders() const { return defaultLayerColliders.Count(); }

private:
    void IgnorePairs(bool ignore) const;

    bool on = false;
    std::vector<int> layers;                    // that collided with the traffic's
    List<Ref<Collider>> defaultLayerColliders;  // the car's on other layers: pair by pair
    List<std::pair<Ref<SceneObject>, int>> aside;  // what has stepped aside, and the layer that it belongs to
    int ghostedTraffic = 0;                     // how many cars the pairs are made with
    double nextGhostCheck = 0;
};

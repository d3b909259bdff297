// What keeps the sky of a road alive.
#pragma once

#include "engine/objects/scene_object.h"
#include "foundation/events/subscriptions.h"

class Camera;

// Holds its object, and the lens flare on it, where a camera sees the sun: behind everything, against its own forward axis.
class SkarvoltSkyboxSunFlareAnchor : public Component {
public:
    Ref<Camera> targetCamera;               // none: the main one
    float occlusionOffsetFraction = 0.01f;  // of the camera's far distance
    float occlusionAngle = 2;               // degrees

    Vector3 SunDirection() const { return -transform->Forward(); }
    void SetTargetCamera(const Ref<Camera>& camera) { targetCamera = camera; }
    void AimAt(Vector3 directionToSun);
    Ref<Camera> ResolveCamera() const;
    void Track() { Track(ResolveCamera()); }
    void Track(const Ref<Camera>& camera);

    void OnEnable();
    void OnDisable();
    void LateUpdate() { Track(); }

private:
    void OnBeforeRender(Camera& camera);

    Subscriptions subscriptions{this};
};

// Lets the clouds and stars of the environment's sky go round.
class rotate_skybox : public Component {
public:
    float skySpeed = 0.05f;  // degrees a second

    void Update();
};

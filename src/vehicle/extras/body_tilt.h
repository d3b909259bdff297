#pragma once

#include "vehicle/core/component.h"

// Leans the visible body of a car in bends. The colliders of what leans are moved to objects that stay level.
class Torvex_BodyTilt : public Torvex_Component {
public:
    List<Ref<Transform>> tiltTargets;
    float maxTiltAngle = 7;  // degrees of roll; half of it for pitch
    float forwardTiltMultiplier = 5, sidewaysTiltMultiplier = 5;
    float tiltSmoothSpeed = 5;  // 1/s; 0: at once
    Vector3 currentTiltEuler;

    const Ref<Transform>& tiltRoot();

    void Start();
    void Update();

protected:
    bool JoinCar(Torvex_CarController& car) override;

private:
    void TransferColliders(const Transform& target);
    void SetLayers();

    Ref<Transform> tiltRootInstance;
};

#pragma once

#include "engine/camera/parts/orbital_follow.h"
#include "foundation/events/subscriptions.h"
#include "foundation/types/cars.h"

// On a close-up camera: once the player drags it, it becomes like the camera that goes round the whole car, so that it does not
// swing through the car. When its screen is chosen again it is a close-up again.
class CustomizationCamOrbitRecenter : public Component {
public:
    Ref<VirtualCamera> orbitLike;
    float blendTime = 0.6f;  // s for the whole way
    bool matchOrbitAndLens = false;

    float BlendWeight() const { return weight; }  // 0: the close-up
    // The rings through which a sphere's camera goes between two tilts, in degrees.
    static CameraOrbits RingsOfSphere(float radius, float lowestTilt, float highestTilt);

    void Awake();
    void OnEnable();
    void Update();
    void OnDisable();

private:
    struct Framing {
        Vector3 followOffset, aimOffset;
        Vector2 screenPosition;
        CameraOrbits orbits;
        float fieldOfView = 0;

        static Framing Of(const VirtualCamera& camera);
    };

    void OnScreenSelected(CustomizationCamState state);
    void Advance(float seconds);
    void Apply();
    void Restore();
    CameraOrbits TargetOrbits() const;

    Framing authored;
    Vector2 targetTiltRange;
    float weight = 0, targetWeight = 0;
    float blendFrom = 0, blendTo = 0, blendProgress = 1;
    Subscriptions subscriptions{this};
};

// Turns the camera beside it so that the nearest wheel stands at a point of what the screen's panels leave free.
class CustomizationCamWheelFraming : public CameraExtension {
public:
    Vector2 pointInFreeArea = {0.5f, 0.5f};  // from its lower left corner

    void PostPipelineStageCallback(VirtualCamera& camera, CameraStage stage, CameraState& state,
                                   const CameraFrame& frame) override;

private:
    void Pick(const Ref<Transform>& car, Vector3 eye);

    Ref<Transform> wheel;    // it stays the same while the camera is live
    Vector2 viewportTarget;  // 0 to 1
};

// On the plane under a car: hides it, and lays a blob on the ground in its place, which neither leans with the body nor follows
// it into the air. It finds the ground by the car's wheels, or without them by two rays.
#pragma once

#include "engine/objects/component.h"
#include "graphics/shadows/blob_shadow_renderer.h"

enum class BlobShadowMode;
class MeshRenderer;
class RigidBody;
class Shader;
class Torvex_WheelCollider;
class Transform;
struct RaycastCommand;
struct RayHit;

class BlobShadowGroundFit : public Component {
public:
    Ref<Material> groundFitTemplate;  // it takes picture and colour from the plane's material
    Ref<Shader> groundFitShader;      // without a template; empty: the usual one
    Vector2 footprintSize;            // m across and along the car; 0: as the plane, whose mesh is 10 by 10
    Vector2 footprintOffset;          // m, of its middle
    float lift = 0.02f;               // m above the ground
    float maxCurvatureLift = 0.15f;   // m that it bends
    float airborneFadeSpeed = 4;      // 1/s
    float fadeStartDistance = 100, fadeEndDistance = 120;  // m from the camera
    uint32_t groundMask = 0;                               // 0: Road
    float rayStartHeight = 1.5f, rayLength = 5;            // m
    float axleSampleFactor = 0.9f;                         // where the rays are cast; 1: at the footprint's ends

    Vector2 EffectiveFootprint() const;
    bool IsCulled() const;  // the first answer of a frame holds for all of it
    const std::optional<BlobShadowPose>& Pose() const { return pose; }
    float Alpha() const { return alpha; }  // with which it was drawn in this frame

    // For BlobShadowRaycastBatch.
    bool WantsRaycastSample() const;
    void BuildRayCommands(RaycastCommand& front, RaycastCommand& rear) const;
    void ApplyRaycastResults(const RayHit& front, const RayHit& rear);

    void Awake();
    void OnEnable();
    void OnDisable();
    void LateUpdate();

private:
    struct Ground {
        Vector3 point, normal;

        Vector3 Below(Vector3 place) const;
    };

    static std::optional<Ground> GroundOf(const Torvex_WheelCollider& wheel);
    bool ComputeCulled() const;
    void ResolveWheels();
    Ref<Material> Template() const;
    Ref<Material> BuildFitMaterial() const;
    void ApplyMode();
    float DistanceFade() const;
    bool Fit();  // whether it is on the ground
    BlobShadowPose PoseFromCarPlane() const;
    std::optional<BlobShadowPose> SampleFromWheels() const;
    std::optional<BlobShadowPose> SampleFromRaycasts() const;
    Vector3 PlanePointInCarRoot(Vector2 side) const;  // -1 to 1 across and along
    float Sagitta(Vector3 frontNormal, Vector3 rearNormal, Vector3 forward) const;

    Ref<MeshRenderer> plane;
    Ref<Material> fitMaterial;  // empty: the plane stays
    Ref<RigidBody> body;
    Ref<Transform> carRoot;
    float planeHeight = 0;  // these in the car's own space
    Quaternion planeRotation;
    Vector3 wheelsLow, wheelsHigh;
    std::array<Ref<Torvex_WheelCollider>, 4> wheels;  // in the order of the corners; all or none

    int appliedRevision = -1;
    BlobShadowMode appliedMode{};
    std::optional<BlobShadowPose> pose;
    std::optional<Ground> frontHit, rearHit;  // of the last rays
    mutable int cullFrame = -1;
    mutable bool culled = false;
    bool everGrounded = false;
    float grounding = 1, alpha = 0;
};
